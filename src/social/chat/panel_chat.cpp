/*
 * Runs the chat window, its channel list and the popup of blocked players, and sends what the
 * player types. New records arrive through Chatting's OnRecord in AddRecord, which keeps those
 * that fit the tab and marks the window dirty; OnUpdate then rebuilds the rows. Two choices are
 * kept apart: m_tabType decides which records are listed, m_chatType where the next text goes.
 * Send checks the text, routes it to a player, a room or everybody, and clears the field at the
 * end. Paying and blocking run as routines of Chatting, so that they can outlast the window.
 */
#include "social/chat/panel_chat.h"

#include "core/client_const.h"
#include "core/enum_field.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/localization.h"
#include "engine/drawing/text.h"
#include "engine/widgets/text_input.h"
#include "guild/board/panel_guild_board_list.h"
#include "guild/guild_manager.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "player/user_ban_contents.h"
#include "player/user_options.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/multiplay/replay.h"
#include "social/chat/popup_global_channel_setting.h"
#include "ui/application_popups.h"
#include "ui/construction.h"
#include "ui/messages/message_check.h"
#include "ui/messages/stickers.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "ui/popups/popup_sub_menu_buttons.h"
#include "ui/profile/popup_user_info.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/toggle_button_ui.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PanelChat)
COMPONENT(ChatListItem)
COMPONENT(ChatChannelListItem)
COMPONENT(PopupChatBlockList)
COMPONENT(ChatBlockListItem)

using EnumData::GoodsType;
using Kind = ChatRecord::Kind;
using Type = ChattingMessage::ChattingMessageType;
using InputType = ChattingMessage::ChattingMessageInputType;

static constexpr const char* notInGuild = "연합에 속해있지 않습니다.";

// OnBtnChatTab isn't registered here, because ShowPanelImpl adds it to the tabs' own event.
void PanelChat::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnBtnSend", &PanelChat::OnBtnSend);
    type.Operation("OnBtnChatType", &PanelChat::OnBtnChatType);
    type.Operation("OnBtnEmoticon", &PanelChat::OnBtnEmoticon);
    type.Operation("OnBtnChannelList", &PanelChat::OnBtnChannelList);
    type.Operation("OnBtnGlobalChannel", &PanelChat::OnBtnGlobalChannel);
    type.Operation("OnBtnBlockList", &PanelChat::OnBtnBlockList);
    type.Operation("OnBtnChatOption", &PanelChat::OnBtnChatOption);
    type.Operation("OnTappingOutSide", &PanelChat::OnTappingOutSide);
}

void PanelChat::OnAwake(bool awake) {
    ZorvikUIModalPopup::OnAwake(awake);
    // The window is kept when it closes, so the chosen tab, the kind of chat and a half-written
    // text are still there when it is shown again.
    if (awake) m_destoryWhenClose = false;
}

void PanelChat::ShowPanelImpl() {
    Chatting& chat = Chatting::instance();
    // Opening the window counts as reading: the flag is cleared first, so that listeners of OnRead
    // already see the new state.
    chat.hasUnread = false;
    chat.OnRead.Raise();
    // Removed before it is added, since a second showing without a close would otherwise register
    // the handler twice and list each new record twice.
    chat.OnRecord.Remove({this, &PanelChat::AddRecord});
    chat.OnRecord.Add({this, &PanelChat::AddRecord});
    auto& watches = Match().OnWatchMultiplayCallback;
    // The window makes way when a match is watched. ClosePanelImpl doesn't remove this handler, so
    // the Remove here is what keeps it single when the window is shown again.
    watches.Remove({this, &PanelChat::ClosePanel});
    watches.Add({this, &PanelChat::ClosePanel});
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) {
        // The event is emptied while SelectTab sets the tab, so this doesn't run OnBtnChatTab. The
        // records are read once, at the end of this method.
        tabs->OnTabChanged.Clear();
        SelectTab();
        tabs->OnTabChanged.Add({this, &PanelChat::OnBtnChatTab});
    }
    UserOptions& options = UserOptions::instance();
    // Both toggles work alike: each shows a field of UserOptions and writes it back on a click.
    // Marking the window dirty makes OnUpdate lay out the rows again under the new option.
    for (const auto& [name, option] : {std::pair("Options/OneLine", &UserOptions::chatOneLine),
                                       {"Options/Emoticon", &UserOptions::chatEmoticon}})
        if (auto* const toggle = Util::GetSpecificComponent<ToggleButtonUI>(&object(), name)) {
            toggle->SetIsOn(options.*option);
            toggle->OnClickHandler = {this, [this, option = option](bool isOn) {
                                          UserOptions::instance().*option = isOn;
                                          m_isDirty = true;
                                      }};
        }
    Util::SetObjectVisible(object().Find("Locale"), options.chatRoomLocaleEnabled);
    if (whisperName()) whisperName()->SetValue(*m_whisperToName);
    SetChatType(m_chatType);
    ReadRecords();
}
void PanelChat::ClosePanelImpl() {
    CloseLists();
    // Asks HasInstance first, because the window may be closed when Chatting no longer exists.
    if (Chatting::HasInstance()) Chatting::instance().OnRecord.Remove({this, &PanelChat::AddRecord});
}

// The back key first closes the list of channels and the options.
void PanelChat::OnTappingOutSide() {
    if (!CloseLists()) ClosePanel();
}
// Hides both lists and tells whether at least one was open. The loop doesn't stop at the first
// open one, so a single call closes both.
bool PanelChat::CloseLists() {
    bool wasOpen = false;
    for (const char* const name : {"Channels", "Options"}) {
        engine::Object* const list = object().Find(name);
        wasOpen |= list && list->IsActiveSelf();
        Util::SetObjectVisible(list, false);
    }
    return wasOpen;
}

// ---- Display

void PanelChat::SelectTab() {
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    // The player may have left the guild since the tab was chosen; the window then falls back to
    // the general tab.
    if (m_tabType == ChatType::Guild && !GuildManager::isGuildMember()) m_tabType = ChatType::Channel;
    if (tabs)
        tabs->SelectTab(m_tabType == ChatType::Whisper ? "BtnWhisper"
                        : m_tabType == ChatType::Guild ? "BtnGuild"
                                                       : "BtnAll");
}

// Changes the tab, and with it where the next text goes. The reverse doesn't hold: choosing a kind
// of chat through OnBtnChatType leaves the tab as it is.
void PanelChat::OnBtnChatTab(ZorvikButton& tab) {
    const std::string& name = tab.object().name();
    const bool isGuild = name == "BtnGuild" || name == "BtnGuildBoard";
    if (isGuild && !GuildManager::isGuildMember()) {
        PanelPopupCenterText::Show(notInGuild, 1);
        // The click has moved the highlight, so SelectTab puts it back to the tab whose records
        // are still listed.
        return SelectTab();
    }
    if (name == "BtnGuildBoard") {
        // The guild board is a window of its own and not a value of m_tabType, so the highlight
        // returns to the former tab before this window closes.
        SelectTab();
        if (!UserOptions::instance().guildBoardEnabled) return;
        GuildManager::RequestMyGuild();
        ClosePanel();
        return PanelGuildBoardList::Show(true, DepthGrade);
    }
    const ChatType type = isGuild                ? ChatType::Guild
                          : name == "BtnWhisper" ? ChatType::Whisper
                                                 : ChatType::Channel;
    // A click on the current tab changes nothing, so the scroll position and the chosen kind of
    // chat survive it.
    if (type == m_tabType) return;
    m_tabType = type;
    SetChatType(type);
    ReadRecords();
}

// Decides whether a new record belongs to the current tab. The general tab takes every message,
// whispers and guild talk included. The whisper and guild tabs take their own type and errors, so
// a message to everybody doesn't appear there. Notifications, joined channels and undelivered
// whispers fit each tab.
bool PanelChat::Fits(const ChatRecord& record) const {
    const bool isWhisper = record.message.Type == Type::Whisper;
    switch (record.kind) {
        // The player's own delivered whispers are left out of the guild tab alone.
        case Kind::Answer:
            return m_tabType != ChatType::Guild;
        case Kind::Message:
            return m_tabType == ChatType::Channel || record.message.Type == Type::Error ||
                   (m_tabType == ChatType::Whisper ? isWhisper : record.message.Type == Type::Guild);
        default:
            return true;
    }
}
// Replaces the listed records by the history of the current tab: the whisper inbox, the room of
// the player's guild or the room that gathers everything. It then scrolls to the newest row
// wherever the list stood before, unlike UpdateUI, which keeps a reader's place.
void PanelChat::ReadRecords() {
    Chatting& chat = Chatting::instance();
    m_records =
        chat.GetChatMsgs(m_tabType == ChatType::Whisper ? chat.inboxId()
                         : m_tabType == ChatType::Guild ? Chatting::GetGuildRoomId(GuildManager::myGuildId())
                                                        : Chatting::allRoomId);
    UpdateUI();
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Messages/Scroll View/Grid"))
        grid->SetPostion(grid->MaxCellData() - 1);
}
void PanelChat::AddRecord(const std::shared_ptr<const ChatRecord>& record) {
    // Gives the text of an undelivered whisper back to the player, but only while the whisper
    // field is in use and empty, so nothing newly typed is overwritten. The exchange empties
    // m_lastWhisper, so the same text can't come back twice.
    if (record->kind == Kind::NotFound && whisperName() && m_chatType == ChatType::Whisper &&
        input()->value().empty())
        input()->SetValue(std::exchange(m_lastWhisper, ""));
    if (!Fits(*record)) return;
    m_records.push_back(record);
    // At the limit, a new record pushes out the oldest one.
    if (m_records.size() > Chatting::mostRecords) m_records.pop_front();
    m_isDirty = true;
}
void PanelChat::OnUpdate() {
    // Several records that arrive between two updates cost a single rebuild.
    if (m_isDirty) UpdateUI();
}

// A list that was scrolled to its end stays at the end when messages are added.
void PanelChat::UpdateUI() {
    // Cleared before the early return below, so that a window without a grid doesn't try again on
    // every update.
    m_isDirty = false;
    UpdateChannelId();
    Util::SetButtonEnable(object().Find("BlockList"), !Chatting::instance().GetBlockList().empty());
    auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Messages/Scroll View/Grid");
    if (!grid) return;
    // Has to be asked before ChangeItem, while the last index still belongs to the old rows. An
    // empty list counts as being at the end, so the first messages scroll into view.
    const bool isAtEnd = grid->MaxCellData() == 0 || grid->CellOf(grid->MaxCellData() - 1);
    std::vector<ChatCellData> cells;
    // A record can give several rows, so the index of a row in the grid is not an index in
    // m_records.
    for (const auto& record : m_records)
        for (ChatLine& line : ChatLines::Of(record)) cells.push_back({std::move(line), this});
    // Has to come before ChangeItem, which takes the rows out of `cells`.
    Util::SetObjectVisible(object().Find("Empty"), cells.empty());
    grid->ChangeItem(std::move(cells));
    if (isAtEnd) grid->SetPostion(grid->MaxCellData() - 1);
}

// ---- Channels

void PanelChat::UpdateChannelId() {
    const Chatting& chat = Chatting::instance();
    const auto room = std::ranges::find(chat.Rooms(), chat.NormalChannelId(), &Chatting::Room::id);
    // Indexes count from 0 and labels from 1, so index 4 is shown as channel 5. When the current
    // channel isn't among the rooms, the label keeps its former text.
    if (room != chat.Rooms().end())
        Util::SetUILabel(object().Find("Channel/Label"), room->isWatchRoom
                                                             ? LocalizedText("관전 채널")
                                                             : LocalizedText("채널 {0}", room->index + 1));
}
void PanelChat::OnBtnChannelList() {
    engine::Object* const list = object().Find("Channels");
    if (!list) return;
    Util::SetObjectVisible(object().Find("Options"), false);  // both lists would overlap
    list->SetActive(!list->IsActiveSelf());
    auto* const grid = list->GetInChildren<UIReuseGrid>(true);
    // The rows are filled only when this click has opened the list; a click that closes it stops
    // here.
    if (!grid || !list->IsActiveSelf()) return;
    const Chatting& chat = Chatting::instance();
    std::vector<ChatChannelCellData> cells;
    for (const Chatting::Room& room : chat.Rooms()) cells.push_back({room, this});
    grid->ChangeItem(std::move(cells));
    // The rows stand in the order of Rooms(), so the distance from its beginning is also the row
    // to scroll to.
    const auto own = std::ranges::find(chat.Rooms(), chat.NormalChannelId(), &Chatting::Room::id);
    if (own != chat.Rooms().end()) grid->SetPostion(static_cast<int>(own - chat.Rooms().begin()));
}
void PanelChat::OnChannelClick(const std::string& roomId) {
    // This call toggles the list, and a click on a row comes from an open list, so here it closes
    // it.
    OnBtnChannelList();
    Chatting& chat = Chatting::instance();
    // Choosing the current channel only closes the list. Otherwise Chatting runs the change, which
    // therefore doesn't depend on this window.
    if (roomId != chat.NormalChannelId()) chat.StartRoutine(chat.ChooseChannel(chat.RoomLocale(), roomId));
}

void PanelChat::OnBtnGlobalChannel() { PopupGlobalChannelSetting::Show(DepthGrade); }

void PanelChat::OnBtnChatOption() {
    Util::SetObjectVisible(object().Find("Channels"), false);
    if (engine::Object* const options = object().Find("Options"))
        options->SetActive(!options->IsActiveSelf());
}

// ---- Writing

engine::TextInput* PanelChat::input() const {
    // Each kind of chat has its own field, found by the name of the enumerator: Whisper leads to
    // "Inputs/Whisper". A text typed for one kind therefore stays there while another is chosen.
    // The result follows m_chatType, so it must be asked for again after SetChatType.
    return Util::GetSpecificComponent<engine::TextInput>(&object(),
                                                         "Inputs/" + std::string(EnumName(*m_chatType)));
}
engine::TextInput* PanelChat::whisperName() const {
    return Util::GetSpecificComponent<engine::TextInput>(&object(), "Name");
}
StickerInput* PanelChat::stickers() const { return object().GetInChildren<StickerInput>(true); }

void PanelChat::SetChatType(ChatType type) {
    // Set first, because input() below looks for the field of this kind. The method also serves as
    // a refresh: OnBtnEmoticon and ClearInput call it with the unchanged kind to update which
    // fields are visible.
    m_chatType = type;
    // Indexed by the number of the ChatType, so the words must stand in the order of its
    // enumerators.
    constexpr const char* words[] = {"일반", "전체", "귓속말", "연합"};
    Util::SetUILabel(object().Find("ChatType/Label"), words[ToInt(type)]);
    const bool areStickers = stickers() && stickers()->isOpen();
    const auto* const place = input() ? input()->object().Get<engine::Widget>() : nullptr;
    auto* const field = stickers() ? stickers()->object().Get<engine::Widget>() : nullptr;
    if (place && field) {  // the sticker field takes the place of the text field
        field->SetSize(place->size());
        field->object().SetLocalPosition(place->object().localPosition());
    }
    // Shows the field of the chosen kind and hides the others; while the stickers are open, this
    // one is hidden too. The names must be those of the enumerators, since they are compared with
    // EnumName.
    for (const char* const each : {"Channel", "All", "Whisper", "Guild"})
        Util::SetObjectVisible(object().Find(std::string("Inputs/") + each),
                               !areStickers && each == EnumName(type));
    Util::SetObjectVisible(object().Find("Name"), type == ChatType::Whisper);
    // A message to everybody costs gold, so the button with the price replaces the plain one for
    // that kind.
    Util::SetObjectVisible(object().Find("Send"), type != ChatType::All);
    Util::SetObjectVisible(object().Find("SendGold"), type == ChatType::All);
    Price(GoodsType::Gold, ClientConst::ChattingAllSendCost).Show(object().Find("SendGold/Icon"));
}

void PanelChat::OnBtnChatType() {
    // Makes the callback for one entry of the menu. The type is copied into it, since the entry is
    // chosen after this method has returned.
    const auto offer = [this](ChatType type) {
        return engine::Callback<void()>(this, [this, type] { SetChatType(type); });
    };
    // Outside a guild the last entry gets an empty callback, so this menu can't switch such a
    // player to guild chat.
    PopupSubMenuButtons::Show(
        "받는 사람",
        {{"일반", offer(ChatType::Channel)},
         {"전체", offer(ChatType::All)},
         {"귓속말", offer(ChatType::Whisper)},
         {"연합", GuildManager::isGuildMember() ? offer(ChatType::Guild) : engine::Callback<void()>()}},
        DepthGrade);
}

void PanelChat::OnBtnEmoticon() {
    StickerInput* const input = stickers();
    if (!input) return;
    if (input->isOpen()) return input->Close();
    // Set before Open, so that the text field comes back however the stickers are closed. The
    // SetChatType below must follow Open, because it asks isOpen to decide what to hide.
    input->onClose = {this, [this] { SetChatType(m_chatType); }};
    input->Open(DepthGrade);
    SetChatType(m_chatType);
}

void PanelChat::ClearInput() {
    // What was sent came from the open stickers or else from the text field, so just that one is
    // reset. A text typed before the stickers were opened stays.
    if (stickers() && stickers()->isOpen())
        stickers()->Close();
    else if (input())
        input()->SetValue("");
    SetChatType(m_chatType);  // updates the price, since the player may have paid
}

static LocalizedText RankNeeded() {
    return {"전체 채팅은 군주 RANK {0}부터 이용 가능합니다.",
            static_cast<int>(ClientConst::ChattingAllSendMinLevel)};
}

// Asking has a visible effect: when the player isn't registered, a message about the lost
// connection appears. Callers just stop on false.
bool PanelChat::IsRegistered() {
    if (Chatting::instance().UserRegistered()) return true;
    PanelPopupCenterText::Show(
        "채팅 서버와 연결이 끊어졌습니다.\n자동으로 다시 연결되지 않으면 채팅 버튼을 클릭하십시오.", 2);
    return false;
}

// Sends a message that was paid for. When the line was lost meanwhile, the message waits for it.
static engine::Routine SendToAll(std::string message, InputType inputType) {
    // The text is a parameter by value, because this wait can outlast the routine that started it.
    co_await engine::Until([] { return Chatting::instance().UserRegistered(); });
    Chatting::instance().ChatToAll(message, Type::All, inputType);
}

// Pays for a message to everybody. Chatting runs the routine, since a battle can close the panel meanwhile.
static engine::Routine PayForAll(std::string message, InputType inputType, std::shared_ptr<bool> isPaid) {
    // Success needs two things: the request itself went through, and the packet doesn't say
    // "success": false. A packet without that member counts as a success.
    const Reply reply = co_await HttpRequest::SendAndWait("/chat/allSendChat", {});
    if (reply.success() && reply.packet().Get("success", true)) {
        *isPaid = true;
        // Started and not awaited, so PayForAll and the Send that waits for it finish at once,
        // even while the message still waits for the connection.
        Chatting::instance().StartRoutine(SendToAll(std::move(message), inputType));
        PluginManager::TrackCommodity(
            GoodsType::Gold, "전체(금전) 채팅",
            reply.packet().Get("cost", static_cast<int>(ClientConst::ChattingAllSendCost)), true);
        co_return;
    }
    // The texts are compared exactly as they stand below, spelling included. A request that didn't
    // succeed shows a message only if it also counts as failed; an errorType that matches no
    // branch shows nothing.
    const std::string error = reply.packet().Get("errorType", "");
    if (!reply.success()) {
        if (reply.failed()) PanelPopupCenterText::Show("전송에 실패했습니다.", 1);
    } else if (error == "Not enought Goods.") {
        PanelPopupCenterText::Show("금전이 부족합니다.", 1.6f);
    } else if (error == "Check User Rank.") {
        PanelPopupCenterText::Show(RankNeeded(), 1.6f);
    } else if (error == "ban_contents_user") {
        co_await Util::CheckBan(EnumData::BanContentsType::Chat);
    }
}

// Sends what was typed. A text that can't be sent stays in its field.
engine::Routine PanelChat::Send() {
    Chatting& chat = Chatting::instance();
    const UserData& player = Mine();
    if (!IsRegistered()) co_return;
    // A banned player is told so before the text is looked at.
    if (player.banContents->IsBan(EnumData::BanContentsType::Chat)) {
        Util::ShowPopupBan(EnumData::BanContentsType::Chat);
        co_return;
    }
    // The kind and the text are copied before the first wait. The player may change either while
    // the question about the payment is open, and what was there at the click is what gets sent.
    const ChatType type = m_chatType;
    const bool areStickers = stickers() && stickers()->isOpen();
    const std::string message = areStickers ? stickers()->message() : input() ? input()->value() : "";
    const InputType inputType = areStickers ? InputType::Emoticon : InputType::Text;
    // The limit holds for typed text. Stickers only have to be non-empty, since their ids joined
    // by "_" aren't counted as letters.
    constexpr int letters = 34;
    if (areStickers ? message.empty() : !Util::IsValidMessage(message, letters)) co_return;
    if (type == ChatType::Whisper) {
        // Kept in the member too, from where ShowPanelImpl restores the name.
        m_whisperToName = whisperName() ? whisperName()->value() : "";
        if (*m_whisperToName == player.info->nationName) {
            PanelPopupCenterText::Show("자신에게는 귓속말을 보낼 수 없습니다.", 1);
            co_return;
        }
        // Remembered because a failed whisper is known only later, by a NotFound record that makes
        // AddRecord put the text back. Stickers can't go back into a text field, so nothing is
        // remembered for them.
        m_lastWhisper = areStickers ? "" : message;
        chat.ChatToUser(m_whisperToName, message, inputType);
    } else if (type == ChatType::All) {
        if (!co_await AskToPayForAll()) co_return;
        // Shared with PayForAll, which runs on Chatting and may go on after this routine has ended
        // with the window. A reference to a local variable would then dangle.
        const auto isPaid = std::make_shared<bool>(false);
        co_await chat.StartRoutine(PayForAll(message, inputType, isPaid));
        // Without a payment nothing was sent, so the text stays for another try.
        if (!*isPaid) co_return;
    } else {
        const bool isGuild = type == ChatType::Guild;
        const std::string room =
            isGuild ? Chatting::GetGuildRoomId(GuildManager::myGuildId()) : chat.NormalChannelId();
        // The player can have left the guild while guild chat was still the chosen kind.
        if (isGuild && !GuildManager::isGuildMember()) {
            PanelPopupCenterText::Show(notInGuild, 1);
            co_return;
        }
        if (!chat.ChatToChannel(room, message, isGuild ? Type::Guild : Type::Channel, inputType)) co_return;
    }
    // The tabs of whispers and of the guild don't list other messages, and the player wants to see this one.
    if (m_tabType != ChatType::Channel && m_tabType != type) {
        // The general tab lists each kind of message. A whisper sent from the guild tab switches
        // to it, while one sent from the whisper tab stays there.
        m_tabType = ChatType::Channel;
        SelectTab();
        ReadRecords();
    }
    // Reached only when the message was handed on; the refusals above return earlier.
    ClearInput();
}

// Gives true when the player may pay and has agreed. The charge itself is made afterwards by
// PayForAll.
engine::RoutineOf<bool> PanelChat::AskToPayForAll() {
    const int cost = ClientConst::ChattingAllSendCost;
    const UserInfo& player = *Mine().info;
    // The required level itself is enough: with a minimum of 10, level 9 is refused and level 10
    // goes on.
    if (player.level() < ClientConst::ChattingAllSendMinLevel) {
        PanelPopupCenterText::Show(RankNeeded(), 1.6f);
        co_return false;
    }
    // In a battle or on a scenario map a lack of gold ends the attempt with a short notice.
    // Elsewhere the payment popup is opened without this check.
    const bool isInBattle = LoadedSceneCheckUtil::isBattleState() || LoadedSceneCheckUtil::isScenarioMap();
    if (isInBattle && !player.CanUseGoods(GoodsType::Gold, cost)) {
        PanelPopupCenterText::Show("금전이 부족합니다.", 1);
        co_return false;
    }
    const bool isConfirmed = co_await ConsumingGoodsPopupController::WaitForPayment(
        {.title = "전체 채팅",
         .text = "전체 채팅은 1회당 비용이 발생합니다.",
         .button = "입력",
         .depth = DepthGrade},
        {{GoodsType::Gold, cost}});
    co_return isConfirmed&& IsRegistered();  // the connection may have been lost while the player was asked
}

// ---- Other players

void PanelChat::OnChatItemClick(const ChattingMessage& message) {
    // The values are copied because the menu's callbacks run later, when the row may show another
    // message or the record may be gone.
    const std::uint64_t uid = message.senderId();
    const std::string name = message.FromUserName;
    const int index = message.MessageIndex;
    auto* const menu = PopupSubMenuButtons::Show(
        {"{0}", text::AsWritten(name)},
        {{"귓속말", {this, [this, name] { WhisperTo(name); }}},
         {"국가 정보",
          {this,
           [this, uid] {
               // Asked when the entry is chosen, not when the menu opens, so a battle that began
               // in between counts.
               if (LoadedSceneCheckUtil::isBattleMap())
                   return PanelPopupCenterText::Show("전투 중에는 불가능합니다.", 1,
                                                     PanelPopupCenterText::Color::red);
               PopupUserInfo::Show(uid, PopupUserInfo::Tab::Default, {}, DepthGrade);
           }}},
         {"차단", {this, [=, this] { Chatting::instance().StartRoutine(Block(this, uid, name, index)); }}}},
        DepthGrade);
    if (menu) menu->MoveToTouch();
}
void PanelChat::WhisperTo(const std::string& name) {
    m_whisperToName = name;
    if (whisperName()) whisperName()->SetValue(name);
    // Has to come before input() below, which otherwise would give the focus to the field of the
    // former kind.
    SetChatType(ChatType::Whisper);
    if (input()) input()->SetSelected(true);
}

// Chatting runs the routine, since the panel may be closed before the server has answered.
engine::Routine PanelChat::Block(engine::Ref<PanelChat> panel, std::uint64_t uid, std::string name,
                                 int messageIndex) {
    Chatting& chat = Chatting::instance();
    // Read before the first wait, while the window still exists. After a wait `panel` may be
    // empty, so it has to be tested before use.
    const DepthManager::Grade depth = panel->DepthGrade;
    const auto refuse = [depth](const char* text) {
        PanelPopupConfirm::ShowPopup("차단", text, {.depthGrade = depth});
    };
    constexpr const char* tooMany = "차단 가능한 인원수를 초과하였습니다.";
    // A list that is already full is refused without a question or a request. The server can still
    // answer that the limit is exceeded, which leads to the same text below.
    if (static_cast<int>(chat.GetBlockList().size()) >= ClientConst::ChattingBlockMaxUserValue) {
        refuse(tooMany);
        co_return;
    }
    if (!co_await PopupQuestion::Ask(
            {.title = "차단",
             .text = "선택하신 군주의 귓속말을 포함한 모든 채팅을 차단합니다.\n정말 차단하시겠습니까?",
             .yes = "예",
             .no = "아니오",
             .depth = depth}))
        co_return;
    std::vector<std::string> said;  // public messages, for the report
    // Gives one entry for each record. A public one becomes, for example, "[일반] A : hello";
    // whispers, guild talk and other types leave an empty string, so their content isn't sent
    // while the number of entries stays the same.
    for (const auto& record : chat.GetChatBlockMsgList(messageIndex)) {
        const ChattingMessage& message = record->message;
        const bool isPublic = message.Type == Type::Channel || message.Type == Type::All;
        const char* const word = message.Type == Type::All ? "전체" : "일반";
        said.push_back(isPublic ? Format("[{0}] {1} : {2}", Localization::Get(word), message.FromUserName,
                                         message.Message)
                                : "");
    }
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/chat/setBlock",
        {{"block_user_id", std::to_string(uid)}, {"block_nation_name", name}, {"chatmsg", said}},
        {.showNetworkIndicator = false});
    if (!reply.success()) co_return;
    // The error texts below contain no-break spaces (U+00A0). The same words with ordinary spaces
    // look alike but wouldn't match.
    const std::string error = reply.packet().Get("errorType", "");
    if (reply.packet().Get("success", true)) {
        for (const json::value& json : reply.packet().Array("ChatBlockList")) {
            Chatting::ChatBlockUser user;
            user.Read(json);
            chat.AddBlockUser(user);
        }
        PanelPopupCenterText::Show("차단이 완료되었습니다.", 2);
        // The block list in Chatting is already updated at this point, whether or not the window
        // still exists. UpdateUI also enables the button for the list, which is disabled while
        // nobody is blocked.
        if (panel) panel->UpdateUI();
    } else if (error == "blockList\u00a0max\u00a0count\u00a0over") {
        refuse(tooMany);
    } else if (error == "blockList\u00a0user\u00a0is\u00a0already") {
        refuse("이미 차단되어 있는 군주입니다.");
    }
}

// Refreshing on close disables the button again when the last player has been unblocked.
void PanelChat::OnBtnBlockList() { PopupChatBlockList::Show(DepthGrade, {this, &PanelChat::UpdateUI}); }

// ---- Rows

void ChatListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnMessage", &ChatListItem::OnBtnMessage);
    type.Operation("OnBtnPlaySharedBattle", &ChatListItem::OnBtnPlaySharedBattle);
}
// The grid reuses its rows, so each part is set or hidden anew; a part that was skipped would
// still show the former message.
void ChatListItem::UpdateData(const ChatCellData& data) {
    m_data = data;
    const ChatRecord* const record = data.line.record.get();
    // ReadNotice fills the notice of a message that isn't of type Notice only for a shared match,
    // so this combination identifies one.
    const bool isShare = record && record->message.isNotice() && record->message.Type != Type::Notice;
    Util::SetUILabel(object().Find("Text"), data.line.color, {"{0}", data.line.text});
    Util::SetObjectVisible(object().Find("Stickers"), !data.line.stickers.empty());
    Stickers::Show(object().Find("Stickers"), data.line.stickers);
    engine::Object* const pictures = object().Find("Stickers");
    const auto* const label = Util::GetSpecificComponent<engine::Label>(&object(), "Text");
    if (pictures && label) {         // stickers follow the sender's name
        constexpr float space = 52;  // from the end of the name to the middle of the first sticker
        // Needs the text that was set above, since the caret is measured behind its last letter.
        // With the label at x = 10 and the caret at 100, the first sticker is centred at 10 + 100
        // + 52 = 162.
        const float end = label->object().localPosition().x + label->CaretAt(label->text().size()).x;
        pictures->SetLocalPosition({end + space, pictures->localPosition().y});
    }
    Util::SetObjectVisible(object().Find("Share"), isShare);
    if (isShare)
        Util::SetUILabel(object().Find("Share/Label"),
                         record->message.shareMode == EnumData::MultiplayShareMode::Watch ? "관전" : "복기");
}
void ChatListItem::OnBtnMessage() {
    const ChatRecord* const record = m_data.line.record.get();
    // Rows without a record and the other kinds, such as answers and notifications, have no sender
    // to open a menu for.
    if (!record || record->kind != Kind::Message || !m_data.panel) return;
    const ChattingMessage& message = record->message;
    // The player's own messages open no menu, and neither do errors or messages without a name,
    // since the menu whispers to that name.
    const bool isOther = message.senderId() != Mine().info->uid;
    if (isOther && message.Type != Type::Error && !message.FromUserName.empty())
        m_data.panel->OnChatItemClick(message);
}
void ChatListItem::OnBtnPlaySharedBattle() {
    // Used without a test for null, because UpdateData shows the "Share" part only for a row that
    // has a record.
    const ChattingMessage& message = m_data.line.record->message;
    const auto refuse = [](const char* text) {
        PanelPopupCenterText::Show(text, 1.6f, PanelPopupCenterText::Color::red);
    };
    // The checks run in order and the first that applies gives the reason. A watched match is
    // refused when the player is its host; a replay is refused without a battle key, which
    // watching doesn't demand.
    if (message.shareMode == EnumData::MultiplayShareMode::Watch) {
        if (LoadedSceneCheckUtil::isBattleState()) return refuse("전투 중에는 관전할 수 없습니다.");
        if (message.hostUid == Mine().info->uid) return refuse("관전할 수 없습니다.");
        if (Match().isBusy()) return refuse("지금은 관전할 수 없습니다.");
        Match().RequestWatch(message.hostUid, message.sharedBattleKey);
    } else {
        if (LoadedSceneCheckUtil::isBattleState()) return refuse("전투 중에는 복기할 수 없습니다.");
        if (message.sharedBattleKey.empty()) return refuse("복기할 수 없는 대전입니다.");
        if (Match().isBusy()) return refuse("지금은 복기할 수 없습니다.");
        Multiplay::ShowReplay(message.hostUid, message.sharedBattleKey);
    }
}

void ChatChannelListItem::UpdateData(const ChatChannelCellData& data) {
    // Indexed by the number of the room's status, so the order must follow that enumeration.
    constexpr const char* crowds[] = {"[1DFF60FF](원활)[-]", "[FF0000FF](혼잡)[-]", "[FF0000FF](포화)[-]"};
    Util::SetUILabel(object().Find("Label"), data.room.isWatchRoom
                                                 ? LocalizedText("관전 채널")
                                                 : LocalizedText("채널 {0}", data.room.index + 1));
    Util::SetUILabel(object().Find("Status"), crowds[ToInt(data.room.status)]);
    // Replaced instead of added, because a reused row would otherwise still react for its former
    // channel. The id is copied, since `data` needn't outlive this call, and the panel is tested
    // at the click.
    Util::ReplaceButtonClick(&object(), {this, [panel = data.panel, id = data.room.id] {
                                             if (panel) panel->OnChannelClick(id);
                                         }});
}

// ---- PopupChatBlockList

void PopupChatBlockList::Show(DepthManager::Grade depth, engine::Callback<void()> onClose) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupChatBlockList>(PrefabsLib::chatBlockListPopup());
    if (!popup) return;
    popup->DepthGrade = depth;
    // Stored before ShowPanel, so that a close during the showing already finds the callback.
    popup->m_onClose = std::move(onClose);
    popup->ShowPanel();
}
void PopupChatBlockList::UpdateUI() {
    std::vector<ChatBlockCellData> cells;
    for (const Chatting::ChatBlockUser& user : Chatting::instance().GetBlockList())
        cells.push_back({user, this});
    // Has to come before the grid takes the cells, as it shows their number, such as (3/50) for 3
    // blocked players and a limit of 50.
    Util::SetUILabel(object().Find("Count"),
                     {"({0}/{1})", cells.size(), ClientConst::ChattingBlockMaxUserValue});
    // Unblocking the last player closes the popup instead of leaving an empty list.
    if (cells.empty()) return ClosePanel();
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(cells));
}
engine::Routine PopupChatBlockList::RequestRemoveBlock(std::uint64_t uid) {
    // ChatBlockListItem starts this routine on the popup itself, whereas Block runs on Chatting
    // and has to test whether its window still exists.
    const Reply reply = co_await HttpRequest::SendAndWait("/chat/removeBlock", {{"block_user_id", uid}});
    if (!reply.success()) co_return;
    if (reply.packet().Get("success", true)) {
        // Has to come before UpdateUI, which builds the rows from Chatting's list; in the other
        // order the removed player would still be shown.
        Chatting::instance().RemoveBlockUser(uid);
        UpdateUI();
    } else if (reply.packet().Get("errorType", "") == "not\u00a0block\u00a0user") {
        PanelPopupConfirm::ShowPopup("차단", "차단되어 있는 군주가 아닙니다.", {.depthGrade = DepthGrade});
    }
}
void ChatBlockListItem::UpdateData(const ChatBlockCellData& data) {
    Util::SetUILabel(object().Find("Label"), {"{0}", text::AsWritten(data.user.nationName)});
    // As with the channels, the former click is replaced, so that a reused row unblocks the player
    // it shows now. The id is copied for the later click.
    Util::ReplaceButtonClick(object().Find("Remove"),
                             {this, [popup = data.popup, uid = data.user.userId] {
                                  if (popup) popup->StartRoutine(popup->RequestRemoveBlock(uid));
                              }});
}
