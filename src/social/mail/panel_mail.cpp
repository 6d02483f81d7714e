/*
 * Runs the mail window, whose parts List, Read and Write take turns under Show. Load fills
 * m_mails, and UpdateUI sorts it and gives the grid its rows, which call back into the panel with
 * their letter. The list, the rows and m_read share the same letter objects, so a request that
 * succeeds sets flags in place and the next UpdateUI shows them. What is being written goes to
 * s_drafts whenever the part changes or the panel closes, and returns when a letter with the same
 * key is begun.
 */
#include "social/mail/panel_mail.h"

#include "commerce/time_boxes/time_box_open.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/filter_manager.h"
#include "core/looks/prefabs_lib.h"
#include "core/outside_pages.h"
#include "core/scene_util.h"
#include "data/tables/items.h"
#include "engine/application.h"
#include "engine/device/input.h"
#include "engine/device/preferences.h"
#include "engine/drawing/text.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_input.h"
#include "guild/guild_errors.h"
#include "guild/guild_manager.h"
#include "heroes/growth/level_ticket.h"
#include "heroes/runes/popup_rune_reward.h"
#include "heroes/treasures/popup_treasure_select.h"
#include "heroes/treasures/ticket_choice.h"
#include "player/land/user_retrieve_datas.h"
#include "player/my_user_data.h"
#include "player/user_data_set.h"
#include "social/mail/mail_checker.h"
#include "social/mail/mail_view.h"
#include "social/stages/panel_ambition.h"
#include "ui/construction.h"
#include "ui/key_events.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/popups/popup_question.h"
#include "ui/widget_util.h"

COMPONENT(PanelMail)
COMPONENT(MailListItem)

using EnumData::StringValidation;
using MailType = MailData::MailType;

static constexpr const char* hideKey = "hideItemReceivedMail";

void PanelMail::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnHideButtonClicked", &PanelMail::OnHideButtonClicked);
    type.Operation("ShowList", &PanelMail::ShowList);
    type.Operation("PrevMail", &PanelMail::PrevMail);
    type.Operation("NextMail", &PanelMail::NextMail);
    type.Operation("OnBtnGetItems", &PanelMail::OnBtnGetItems);
    type.Operation("OnBtnRemove", &PanelMail::OnBtnRemove);
    type.Operation("GoToCustomerCenter", &PanelMail::OnBtnCustomerCenter);
    type.Operation("WriteMail", &PanelMail::WriteMail);
    type.Operation("ReplyMail", &PanelMail::ReplyMail);
    type.Operation("OnBtnSend", &PanelMail::OnBtnSend);
}

void PanelMail::ShowMailPanel() {
    if (auto* const panel = Util::InstantiateOnUIRoot<PanelMail>(PrefabsLib::mailPanel())) panel->ShowPanel();
}

void PanelMail::WriteTo(const std::string& nationName, DepthManager::Grade depth) {
    auto* const panel = Util::InstantiateOnUIRoot<PanelMail>(PrefabsLib::mailPanel());
    if (!panel) return;
    panel->DepthGrade = depth;
    // Set before ShowPanel, because ShowPanelImpl reads it to leave out loading and the clock.
    // Write has to come after ShowPanel, which would otherwise put the list in front of the
    // letter.
    panel->m_isOnlyToWrite = true;
    panel->ShowPanel();
    MailData letter;
    letter.senderId = Mine().info->uid;
    letter.receiverName = nationName;
    panel->Write(letter, false);
}

void PanelMail::ShowPanelImpl() {
    // Without a stored choice, letters that are done with are hidden.
    m_hideItemReceivedMail = engine::Stored().GetBool(hideKey, true);
    Util::SetObjectVisible(object().Find("List/Hide/Box/Mark"), m_hideItemReceivedMail);
    MailChecker::instance().CheckNewMail(false);
    if (const PanelAmbition* const gauge = PanelAmbition::instance()) gauge->HideEffects();
    Show("List");
    if (m_isOnlyToWrite) return;
    StartRoutine(Load());
    StartRoutine(WatchTime());
}
void PanelMail::ClosePanelImpl() {
    KeepDraft();
    if (MailChecker::HasInstance()) MailChecker::instance().CheckNewMail(false);
    if (const PanelAmbition* const gauge = PanelAmbition::instance()) gauge->ShowEffects();
}
// The back key returns from a letter to the list before it closes the mail.
void PanelMail::OnTappingOutSide() {
    if (object().Find("List") && object().Find("List")->IsActiveSelf()) return ClosePanel();
    // From Read and Write this leads back to the list, but ShowList closes a panel that was opened
    // only to write.
    ShowList();
}
void PanelMail::Show(const char* part) {
    // Has to happen before the parts are switched, because KeepDraft stores the text only while
    // the Write part is still active.
    KeepDraft();
    for (const std::string_view each : {"List", "Read", "Write"})
        Util::SetObjectVisible(object().Find(each), each == part);
}

// ---- The list

engine::Routine PanelMail::Load() {
    const Reply reply = co_await HttpRequest::SendAndWait("/mail/getMails", {{"uid", Mine().info->uid}});
    if (!reply.success()) co_return;
    // The old list is dropped only once a good answer is there, so a failed request leaves the
    // shown letters alone.
    m_mails.clear();
    for (const json::value& json : reply.body().Array("mails")) {
        auto mail = std::make_shared<MailData>();
        // The try block stands inside the loop, so that one bad letter is skipped and those after
        // it are still read.
        try {
            mail->Read(json);
        } catch (const JsonError& error) {
            engine::LogWarning("a letter that can't be read: " + std::string(error.what()));
            continue;
        }
        if (!mail->isExpired()) m_mails.push_back(std::move(mail));
    }
    UpdateUI();
}

void PanelMail::UpdateUI() {
    // Letters that compare equal keep their places, so rows don't jump when the list is drawn
    // again. Turn follows this order, too.
    std::ranges::stable_sort(m_mails, [](const Mail& a, const Mail& b) { return ComesBefore(*a, *b); });
    // The mark on the button counts the whole mail, whatever the list hides. A letter that was
    // read but still holds a reward isn't done and keeps the mark lit.
    TopMailButton::SetExistNewMail(
        std::ranges::any_of(m_mails, [](const Mail& mail) { return !mail->isDone(); }));
    std::vector<MailCellData> cells;
    for (const Mail& mail : m_mails)
        if (!m_hideItemReceivedMail || !mail->isDone()) cells.push_back({mail, this});
    Util::SetObjectVisible(object().Find("List/Empty"), cells.empty());
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(cells));
}

void PanelMail::OnHideButtonClicked() {
    m_hideItemReceivedMail = !m_hideItemReceivedMail;
    engine::Stored().SetBool(hideKey, m_hideItemReceivedMail);
    Util::SetObjectVisible(object().Find("List/Hide/Box/Mark"), m_hideItemReceivedMail);
    UpdateUI();
}

// Removes letters that expire while the mail is open.
engine::Routine PanelMail::WatchTime() {
    while (true) {
        co_await engine::RealSeconds(1);
        for (auto* const view : object().GetAllInChildren<MailView>()) view->UpdateLeftTime();
        // The open letter is spared even when its time is over, because Turn has to find it in
        // m_mails to know its neighbours. Once ShowList has cleared m_read, the next second
        // removes it.
        if (std::erase_if(m_mails, [this](const Mail& mail) { return mail->isExpired() && mail != m_read; }) >
            0)
            UpdateUI();
    }
}

// ---- Reading

void PanelMail::ShowList() {
    if (m_isOnlyToWrite) return ClosePanel();
    // Clearing m_read gives the letter free for removal by WatchTime, and makes a late
    // UpdateReadUI do nothing.
    m_read = nullptr;
    Show("List");
    UpdateUI();
}

void PanelMail::ReadMail(const Mail& mail) {
    // Set before UpdateReadUI, which draws m_read and not an argument.
    m_read = mail;
    Show("Read");
    Util::SetUILabel(object().Find("Read/Page/Scroll View/Text"), {"{0}", mail->shownMessage()});
    // Without this a new letter would open at the place to which the former one was scrolled.
    if (auto* const page = Util::GetSpecificComponent<engine::ScrollView>(&object(), "Read/Page/Scroll View"))
        page->ResetPosition();
    UpdateReadUI();
    // Runs beside the reading, so the letter is shown without waiting for the server.
    StartRoutine(MarkRead(mail));
}
void PanelMail::UpdateReadUI() {
    engine::Object* const view = object().Find("Read");
    // Receive calls this after its request, when the player may have gone back to the list and
    // m_read is null.
    if (!view || !m_read) return;
    if (auto* const head = view->Get<MailView>()) head->SetMail(m_read);
    Util::SetObjectVisible(view->Find("GetItems"), m_read->type != MailType::Kiv);
    // The button stays in view but can't be pressed when there is nothing to take or it has been
    // taken.
    Util::SetButtonEnable(view->Find("GetItems"), !m_read->rewards.empty() && !m_read->didGotItem);
    for (const char* const button : {"Delete", "Reply"})
        Util::SetObjectVisible(view->Find(button), m_read->type == MailType::Normal);
}
// The letter is passed by value, so this routine shares ownership and can set the flag even if the
// list has dropped the letter during the request.
engine::Routine PanelMail::MarkRead(Mail mail) {
    const Reply reply = co_await HttpRequest::SendAndWait("/mail/readMail", {{"srl", mail->srl}});
    if (!reply.success()) co_return;
    mail->didRead = true;
    UpdateUI();
    if (mail->type == MailType::UPDATE_USER_NOTI) Mine().RefreshUserData();
}

// Turns to the next letter, also to those that the list hides.
void PanelMail::Turn(int places) {
    // A letter that is no longer in the list gives a place equal to count, and then nothing
    // happens.
    const auto place = std::ranges::find(m_mails, m_read) - m_mails.begin();
    const auto count = std::ssize(m_mails);
    // Adding count keeps the sum from going negative when turning back. With 5 letters, one step
    // back from place 0 gives (0 - 1 + 5) % 5 = 4, the last letter, and one step on from place 4
    // gives 10 % 5 = 0.
    if (place < count) ReadMail(m_mails[static_cast<std::size_t>((place + places + count) % count)]);
}

void PanelMail::GoToCustomerCenter(const Mail& mail) {
    Util::ShowQNA();
    // A row can lead here without ReadMail, so the letter is marked as read here as well.
    if (mail && !mail->didRead) StartRoutine(MarkRead(mail));
}

// ---- Rewards in letters

void PanelMail::GetItems(const Mail& mail) {
    // One routine handle serves the whole panel: while one letter's rewards are on their way, taps
    // on other letters are ignored, too.
    if (mail && !mail->didGotItem && !mail->rewards.empty() && !m_receiving.IsRunning())
        m_receiving = StartRoutine(Receive(mail));
}
// Treasures, runes and boxes have popups of their own. Mixed rewards are listed in one popup.
static void ShowReceived(const MailData& mail, const std::vector<RewardInfo>& received) {
    using enum EnumData::ItemType;
    // This is true of an empty list as well, and front() below needs an element, so callers must
    // pass at least one reward.
    const auto areAll = [&](RewardInfo::Type type) {
        return std::ranges::count(received, type, &RewardInfo::type) == std::ssize(received);
    };
    // Looks into the letter and not into what was received, because a ticket lies in the letter
    // while the answer holds what came of it. A letter with TICKET_RAND_TIER_RUNE, for example, is
    // answered with runes.
    const auto has = [&](std::initializer_list<EnumData::ItemType> tickets) {
        return std::ranges::any_of(mail.rewards, [&](const RewardInfo& reward) {
            const Item* const item =
                reward.type == RewardInfo::Type::Item ? Rows<Item>()[reward.id] : nullptr;
            return item && std::ranges::count(tickets, EnumData::ItemType{item->itemType}) > 0;
        });
    };
    // If the box popup answers false, neither of the next two cases fits and the rewards go to the
    // common popup.
    if (areAll(RewardInfo::Type::TimeBox) && TimeBoxOpen::Show(received.front().slotIndex)) return;
    if (areAll(RewardInfo::Type::Item) &&
        has({TICKET_RAND_TIER_ITEM, TICKET_SPEC_TIER_ITEM, TICKET_RAND_UNIQUE}))
        PopupTreasureSelectDirect::Show(received);
    else if (areAll(RewardInfo::Type::Rune) && has({TICKET_RAND_TIER_RUNE}))
        PopupRuneCreate::Show(received);
    else
        PopupGetReward::Show(received);
}

engine::Routine PanelMail::Receive(Mail mail) {
    if (LoadedSceneCheckUtil::isBattleState()) {
        PanelPopupCenterText::Show("전투 중에는 아이템 받기가 불가능합니다.", 1.6f,
                                   PanelPopupCenterText::Color::red);
        co_return;
    }
    // Items that are given back come as they were: there is nothing to choose.
    const UserData& player = Mine();
    const bool isGivenBack = std::ranges::any_of(mail->rewards, [&](const RewardInfo& reward) {
        return reward.type == RewardInfo::Type::Item && player.userRetrieveDatas->HaveRetrieveItem(reward.id);
    });
    // There are three outcomes: no value ends the routine without a request, 0 means that no
    // choice is sent, and another number goes to the server as selectedId.
    const auto chosen = isGivenBack ? std::optional(0)
                                    : co_await TicketChoice::Ask(
                                          mail->rewards, "보패 보유량을 초과하여\n서신을 받을 수 없습니다.");
    if (!chosen) co_return;
    RequestArguments arguments{{"srl", mail->srl}};
    if (*chosen != 0) arguments.emplace_back("selectedId", *chosen);
    const Reply reply = co_await HttpRequest::SendAndWait("/mail/reuqestItemsFromMail", arguments);
    // Comes before the test below, which keeps silent about errors that have a guild message of
    // their own.
    GuildManager::OnGuildResponse(reply);
    if (reply.failed() && GetGuildErrorMsg(reply.errorType()).empty())  // those of guilds were told above
        PanelPopupCenterText::Show(reply.body().Get("expired", false)
                                       ? "서신의 유효 기간이 지나 받을 수 없습니다."
                                       : "요청이 실패했습니다.",
                                   PanelPopupCenterText::toRead);
    if (!reply.success()) co_return;
    // Both flags are set only after success, so a refused letter can be tried again. The letter
    // then counts as done, and UpdateUI leaves it out if such letters are hidden.
    mail->didRead = mail->didGotItem = true;
    UpdateUI();
    UpdateReadUI();
    // The popup shows what the answer lists, not what the letter promised. With an empty list no
    // popup opens.
    const auto rewards = RewardInfo::Deserialize(reply.body().Object("rewardSet"));
    if (!rewards.empty()) isGivenBack ? PopupGetReward::Show(rewards) : ShowReceived(*mail, rewards);
}

void PanelMail::ShowBattleDeck(int itemId, const Mail& mail) {
    if (LevelTicket::ChooseHero(itemId, mail->srl)) ClosePanel();
}

engine::Routine PanelMail::Remove(Mail mail) {
    // Letters of these two types are kept whatever button leads here. The test for null comes
    // first because the next ones read the letter.
    if (!mail || mail->type == MailType::GM || mail->type == MailType::Refund) co_return;
    const bool hasSomething = !mail->rewards.empty() && !mail->didGotItem;
    // The question is put only when a reward would be lost; other letters are removed without
    // asking.
    if (hasSomething &&
        !co_await PopupQuestion::Ask(
            {.title = "삭제",
             .text = "아직 수령하지 않은 물품이 존재합니다.\n첨부된 물품을 수령하지 않고,\n서신을 "
                     "삭제하시겠습니까?\n(삭제된 물품은 복수할 수 없습니다.)",
             .yes = "삭제"}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/mail/removeMail", {{"srl", mail->srl}});
    if (!reply.success()) co_return;
    // Erases by pointer, so nothing happens if WatchTime has taken the letter out during the
    // request. It has to precede ShowList, which builds the rows anew from m_mails.
    std::erase(m_mails, mail);
    ShowList();
    PanelPopupCenterText::Show("서신을 삭제하였습니다.", 1.6f);
}

// ---- Writing

void PanelMail::WriteMail() {
    MailData letter;
    letter.senderId = Mine().info->uid;
    Write(letter, false);
}
void PanelMail::ReplyMail() {
    if (!m_read || m_read->type == MailType::GM || m_read->type == MailType::Refund) return;
    MailData letter;
    letter.senderId = Mine().info->uid;
    letter.receiverId = m_read->senderId;
    // The name can be empty, and Write then lets the player type it although this is a reply.
    letter.receiverName = UserDataSet::instance().RegisterUserInfo(m_read->senderId).nationName;
    letter.title = "Re : " + m_read->title;
    Write(letter, true);
}

void PanelMail::Write(MailData letter, bool isReply) {
    // Called while m_draft and the fields still belong to the former letter. If one was being
    // written, KeepDraft files it under its own key before the new key is made.
    Show("Write");
    // Some players have no name, so the id counts, too.
    m_draft = Format("{0}\n{1}\n{2}", letter.receiverId, letter.receiverName, letter.title);
    // The key comes from the letter's first values, so typing doesn't change it. A blank letter
    // has "0\n\n", which gives all blank letters one common draft, while a reply to player 7
    // begins with "7\n" and has its own. A draft replaces the whole letter, ids included.
    if (const auto draft = s_drafts->find(m_draft); draft != s_drafts->end()) letter = draft->second;
    // Keeps what has no text field, such as the ids and the type, for Typed to build on.
    m_letter = letter;
    m_isSendChosen = false;
    for (const auto& [field, value] : {std::pair("Write/To", &MailData::receiverName),
                                       {"Write/Name", &MailData::title},
                                       {"Write/Content", &MailData::message}})
        if (auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), field))
            input->SetValue(letter.*value);
    if (engine::Object* const to = object().Find("Write/To"))
        if (auto* const input = to->Get<engine::TextInput>())
            input->SetEnabled(!isReply || letter.receiverName.empty());
}

// The tabulator goes from field to field and then to the button, which the return key presses.
void PanelMail::OnUpdate() {
    engine::Object* const letter = object().Find("Write");
    const engine::Input& keys = engine::Application::instance().input();
    // The keys below are heeded only while the Write part is in view.
    if (!letter || !letter->IsActiveSelf()) return;
    KeyEventListenerBase::Rest();
    if (keys.WentDown(engine::Key::Tab)) {
        const auto fields = letter->GetAllInChildren<engine::TextInput>();
        // With the three fields in order, Tab goes from To to Name to Content and then past the
        // end, which chooses the button. No field is selected after that, so the next Tab finds
        // none and begins again at the first.
        auto next = std::ranges::find(fields, engine::TextInput::selected());
        next = next == fields.end() ? fields.begin() : std::next(next);
        m_isSendChosen = next == fields.end();
        if (m_isSendChosen)
            fields.back()->SetSelected(false);
        else
            (*next)->SetSelected(true);
    } else if (m_isSendChosen && keys.WentDown(engine::Key::Return)) {
        OnBtnSend();
    }
}

MailData PanelMail::Typed() const {
    const auto typed = [this](const char* field) {
        const auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), field);
        return input ? input->value() : std::string();
    };
    // Starts from m_letter, so that the ids and the type survive and only the three typed texts
    // are replaced.
    MailData letter = m_letter;
    letter.receiverName = typed("Write/To");
    letter.title = typed("Write/Name");
    letter.message = typed("Write/Content");
    return letter;
}

void PanelMail::KeepDraft() {
    const engine::Object* const letter = object().Find("Write");
    // The fields keep old text after the part is hidden, so only a visible letter is stored, and
    // it replaces an earlier draft with the same key.
    if (letter && letter->IsActiveSelf()) s_drafts->insert_or_assign(m_draft, Typed());
}

// The fields keep the letter until the server has taken it.
engine::Routine PanelMail::SendMail() {
    // A copy is taken once, so the text that was checked is the text that is sent, even if the
    // player types on during the request.
    const MailData letter = Typed();
    const auto refuse = [](const char* text) { PanelPopupCenterText::ShowInputIgnored(text, 1.6f); };
    if (letter.receiverName.empty()) {
        refuse("받는 사람의 닉네임을 입력해주세요.");
        co_return;
    }
    // text only refers to a string of letter, which lives longer than the loop.
    struct Faults {
        const std::string& text;
        int width;
        const char *empty, *invalid, *tooLong;
    };
    // The title is checked before the message, and the first fault ends the sending with its own
    // text. By the title's text a Hangul letter takes up two of the width and a Latin one takes up
    // one, so 32 Hangul letters fill the 64.
    for (const Faults& part :
         {Faults{letter.title, 64, "제목을 입력해 주세요.", "제목에 부적절한 단어가 포함되어 있습니다.",
                 "제목을 한글 32자 / 영어 64자 이내로 입력해 주세요."},
          Faults{letter.message, 512, "내용을 입력해 주세요.", "내용에 부적절한 단어가 포함되어 있습니다.",
                 "내용을 한글 264자 / 영어 512자 이내로 입력해 주세요."}}) {
        // A result other than these three yields no fault text and lets the part pass.
        const StringValidation result = Util::CheckString(part.text, part.width, false);
        const char* const fault = result == StringValidation::Empty       ? part.empty
                                  : result == StringValidation::Invalid   ? part.invalid
                                  : result == StringValidation::OverRange ? part.tooLong
                                                                          : nullptr;
        if (!fault) continue;
        refuse(fault);
        co_return;
    }
    JsonWriter writer;
    writer.Write(letter);
    const Reply reply = co_await HttpRequest::SendAndWait("/mail/sendMail", {{"mailData", writer.text()}});
    if (reply.success()) {
        PanelPopupCenterText::ShowCenterMiddle("서신을 전송하였습니다.", 1.6f);
        // Hiding the Write part makes KeepDraft store the text that was just sent, so the draft is
        // erased after this call and not before.
        ShowList();
        s_drafts->erase(m_draft);
    } else if (reply.body().Get("targetInvalid", false)) {
        PanelPopupCenterText::Show("받는 사람의 ID를 확인해주세요.", 1.6f, PanelPopupCenterText::Color::red);
        // An answer's receiver can be corrected, too.
        if (auto* const to = Util::GetSpecificComponent<engine::TextInput>(&object(), "Write/To"))
            to->SetEnabled(true);
    } else if (reply.failed()) {
        PanelPopupCenterText::Show("전송에 실패했습니다.", 1.6f, PanelPopupCenterText::Color::red);
    }
}

// ---- A row

void MailListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OpenMail", &MailListItem::OpenMail);
    type.Operation("GetItems", &MailListItem::GetItems);
    type.Operation("GoToCustomerCenter", &MailListItem::GoToCustomerCenter);
}
// Ends a line that is too long for its label with an ellipsis.
static void Shorten(engine::Label& label) {
    const engine::Rect area = label.Bounds();
    // Measures the text as it is set now, so the label must have its new text before this is
    // called.
    if (label.PrintedArea().width <= area.width) return;
    constexpr float ellipsis = 20;
    // The cut lies 20 units before the right edge: in an area 300 wide that starts at x 0, it is
    // looked up at x 280, halfway down the line. The place is a byte offset, as substr needs.
    const std::size_t end = label.ByteAt({area.x + area.width - ellipsis, area.y + area.height / 2});
    label.SetText(label.text().substr(0, end) + "…");
}
void MailListItem::UpdateData(const MailCellData& data) {
    m_data = data;
    constexpr int rewardsInARow = 3;
    if (auto* const view = object().Get<MailView>()) view->SetMail(data.mail, rewardsInARow);
    // Line breaks become spaces, because Shorten looks for its cut on a single line.
    Util::SetUILabel(object().Find("Message"), {"{0}", text::Replace(data.mail->shownMessage(), "\n", " ")});
    if (auto* const message = Util::GetSpecificComponent<engine::Label>(&object(), "Message"))
        Shorten(*message);
    Util::SetObjectVisible(object().Find("Dim"), data.mail->didRead);
    Util::SetObjectVisible(object().Find("GetItems"),
                           !data.mail->rewards.empty() && data.mail->type != MailType::Kiv);
    // Goes by didGotItem while the dimming above goes by didRead, so a letter that was read stays
    // dim but its reward can still be taken.
    Util::SetButtonEnable(object().Find("GetItems"), !data.mail->didGotItem);
}
void MailListItem::OpenMail() {
    // A row whose panel is unset ignores the tap, and so do the two methods below.
    if (m_data.panel) m_data.panel->ReadMail(m_data.mail);
}
void MailListItem::GetItems() {
    if (m_data.panel) m_data.panel->GetItems(m_data.mail);
}
void MailListItem::GoToCustomerCenter() {
    if (m_data.panel) m_data.panel->GoToCustomerCenter(m_data.mail);
}
