/*
 * Fills and runs a window with four tabs on the player's guild, together with the rows of its
 * history and the popup that gives a member another office. Switching a tab first draws what
 * MyGuildData already holds and then requests that tab's data through GuildManager; the events of
 * MyGuildData redraw the window when new data is read. The buttons act on the member selected in
 * the table of the current tab. Actions that change the guild are routines: they wait for the
 * request and report a success in a popup.
 */
#include "guild/guild_panel_information.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "data/tables/rankings.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_member_sorting.h"
#include "guild/guild_permission.h"
#include "guild/guild_texts.h"
#include "guildwar/lobby/popup_guild_war_battle_history.h"
#include "modes/raids/guild_raid.h"
#include "player/user_data_set.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "ui/profile/popup_user_info.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(GuildPanelInformation)
COMPONENT(GuildUIGuildHistoryMultiListItem)
COMPONENT(GuildPopupChangePosition)

namespace {

std::string NameOf(const GuildMember& member) { return text::AsWritten(member.name); }
std::string TitleOf(EnumData::GuildJopType job) { return Localization::Get(Util::GetGuildJobDesc(job)); }

engine::RoutineOf<bool> AskWhether(LocalizedText question) {
    return PopupQuestion::Ask({.text = std::move(question), .yes = "예", .no = "아니오"});
}

// Also guards PlaceIn, which reads competitionUserInfo without a test of its own: a member who
// took part must have that info.
bool IsAbsent(const GuildMember& member) { return !member.didParticipateCompetition(); }
// A member without competition info is treated as grade 1. The result can still be null when no
// tier matches, so callers need a fallback.
const Tier* TierOf(const GuildMember& member) {
    const auto& info = member.competitionUserInfo;
    return Util::GetTierByGrade(EnumData::TierType::Competition, info ? info->tier_grade : 1);
}
// Members who haven't fought yet begin in the first class, with its points.
std::string PlaceIn(const GuildMember& member) {
    return IsAbsent(member) ? LocalizedText("{0}위", "-").Build()
                            : LocalizedText("{0}위", member.competitionUserInfo->rank).Build();
}
std::string ClassOf(const GuildMember& member) {
    const Tier* const tier = TierOf(member);
    return tier ? Localization::Get(tier->name) : "-";
}
// Takes the first value there is: the member's own points, else the starting points of the tier
// from TierOf, else 0. A newcomer without info thus shows the initPoint of grade 1, not 0.
std::string PointsOf(const GuildMember& member) {
    const Tier* const tier = TierOf(member);
    return Util::Commify(member.competitionUserInfo ? member.competitionUserInfo->point
                         : tier                     ? tier->initPoint
                                                    : 0);
}
// Unlike the total, the week's points have no starting value, so a member without info shows 0.
std::string PointsOfWeek(const GuildMember& member) {
    return Util::Commify(member.competitionUserInfo ? member.weeklyCompetitionPoint() : 0);
}

}  // namespace

void GuildPanelInformation::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnBtnUserInfo", &GuildPanelInformation::OnBtnUserInfo);
    type.Operation("OnBanClicked", &GuildPanelInformation::OnBanClicked);
    type.Operation("OnChangeJobClicked", &GuildPanelInformation::OnChangeJobClicked);
    type.Operation("OnApplyClicked", &GuildPanelInformation::OnApplyClicked);
    type.Operation("OnRejectClicked", &GuildPanelInformation::OnRejectClicked);
    type.Operation("OnRejectAllClicked", &GuildPanelInformation::OnRejectAllClicked);
}

// Each call creates a new window; none is kept for the next time. If the prefab can't be created,
// nothing is shown.
void GuildPanelInformation::Show() {
    auto* const panel = Util::InstantiateOnUIRoot<GuildPanelInformation>(PrefabsLib::panelGuildInfomation());
    if (panel) panel->ShowPanel();
}

// Connects the window in a fixed order: data events first, then the tables, then the tabs.
// Selecting the first tab comes last because it leads to SwitchTab, which draws and sends the
// first request, and by then handlers and columns must be in place.
void GuildPanelInformation::ShowPanelImpl() {
    MyGuildData& guild = MyGuildData::instance();
    using Handler = engine::Event<>::Handler;
    // These events share one handler, since UpdateUI redraws from the current data whatever has
    // changed. ClosePanelImpl goes through the same list, so an event added here has to be added
    // there too.
    for (auto* const event :
         {&guild.members.deserializeCallback, &guild.applicants.deserializeCallback,
          &guild.members.deserializeCompetitionInfoCallback, &guild.deserializeMeCallback})
        event->Add(Handler(this, &GuildPanelInformation::UpdateUI));
    guild.histories.deserializeCallback.Add({this, [this](int last) {
                                                 m_lastSrl = last;
                                                 UpdateHistoryUI();
                                             }});
    GuildManager::OnGuildError.Add({this, &GuildPanelInformation::OnGuildError});

    for (auto* const table : object().GetAllInChildren<GuildUIMemberListObject>(true))
        table->onSelectedItem = {this, &GuildPanelInformation::ShowButtons};
    using Order = EnumData::GuildMemberSortType;
    // Each column pairs the text of a cell with the comparison for sorting it, as the shown text
    // would sort badly: "1,000" stands before "900" as text. IsAbsent goes along as isLast,
    // because members who haven't taken part have only placeholders to compare.
    if (auto* const ranking =
            Util::GetSpecificComponent<GuildUIMemberListObject>(&object(), "Ranking/MemberTable"))
        for (const auto& [text, order] : {std::pair(&PlaceIn, Order::CompetitionRank),
                                          {&ClassOf, Order::CompetitionTierName},
                                          {&PointsOf, Order::CompetitionPoint},
                                          {&PointsOfWeek, Order::CompetitionWinningPoint}})
            ranking->customColumns.push_back(
                {.text = text, .compare = Util::GetGuildMemberSortingFunc(order), .isLast = IsAbsent});
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) {
        tabs->OnTabChanged.Add({this, &GuildPanelInformation::SwitchTab});
        tabs->SelectTab(0);
    }
}

// Without a data set there is no guild data to detach from, so the method ends before it asks for
// the instance.
void GuildPanelInformation::ClosePanelImpl() {
    if (!GuildDataSet::HasInstance()) return;
    MyGuildData& guild = MyGuildData::instance();
    using Handler = engine::Event<>::Handler;
    // A handler is found again by its object and method, so an equal one built here removes the
    // one added in ShowPanelImpl.
    for (auto* const event :
         {&guild.members.deserializeCallback, &guild.applicants.deserializeCallback,
          &guild.members.deserializeCompetitionInfoCallback, &guild.deserializeMeCallback})
        event->Remove(Handler(this, &GuildPanelInformation::UpdateUI));
    GuildManager::OnGuildError.Remove({this, &GuildPanelInformation::OnGuildError});
}

// Reacts only to the error that the player is no longer in a guild. Other errors are ignored here,
// and isHandled stays as it was.
void GuildPanelInformation::OnGuildError(const std::string& errorType, bool& /*isHandled*/) {
    if (errorType == "guild_err_not_in_guild") ClosePanel();
}

void GuildPanelInformation::SwitchTab(ZorvikButton& tab) {
    // The position of the tab button is the value of Tab. The buttons in the prefab, the enum, the
    // contents below and the tables in list() must therefore keep the same order: the third button
    // has index 2, which is the ranking.
    m_currentTab = Tab{tab.object().siblingIndex()};
    constexpr const char* contents[] = {"Members", "History", "Ranking", "Applicants"};
    for (int i = 0; i < 4; ++i) Util::SetObjectVisible(object().Find(contents[i]), i == ToInt(m_currentTab));
    // Draws the known data at once, so the tab isn't empty or stale in its buttons while the
    // request below is under way.
    UpdateUI();
    switch (m_currentTab) {
        case Tab::Member:
            GuildManager::GetGuildMembersDetail(GuildManager::myGuildId());
            break;
        case Tab::History:
            // With 0 the grid's callback for the next page does nothing, so no older page is
            // requested from the previous position before the first page has arrived.
            m_lastSrl = 0;
            GuildManager::GetGuildHistoryLog(0);
            break;
        case Tab::CompetititonRanking:
            GuildManager::GetGuildCompetitionRanking(GuildManager::myGuildId());
            break;
        case Tab::Applicant:
            GuildManager::RequestApplicants();
            break;
    }
}

// Redraws everything except the history, which has its own UpdateHistoryUI. It may close the
// window: a player who has left the guild has nothing to see here.
void GuildPanelInformation::UpdateUI() {
    const MyGuildData& guild = MyGuildData::instance();
    if (!GuildManager::isGuildMember()) return ClosePanel();
    const bool mayAccept = GuildPermission::HasPermission(GuildPermission::AcceptJoin);
    engine::Object* const tab = object().Find("Tabs/Applicants");
    Util::SetObjectVisible(tab, mayAccept);
    Util::SetObjectVisible(tab ? tab->Find("Badge") : nullptr, guild.applicants.size() > 0);
    Util::SetUILabel(tab ? tab->Find("Badge/Label") : nullptr, std::to_string(guild.applicants.size()));
    // For the history tab this picks the members too, but list() is null there, so they aren't
    // used.
    const GuildMembers& shown = m_currentTab == Tab::Applicant ? guild.applicants : guild.members;
    if (GuildUIMemberListObject* const table = list()) table->SetMembers({shown.begin(), shown.end()});
    Util::SetObjectVisible(object().Find("Applicants/Empty"), guild.applicants.size() == 0);
    // Has to follow SetMembers, as the buttons depend on what is selected in the table.
    ShowButtons();
}

// Null on the history tab, whose empty name stands for "no table", and when the table isn't found.
// Callers must check.
GuildUIMemberListObject* GuildPanelInformation::list() const {
    constexpr const char* tables[] = {"Members/MemberTable", "", "Ranking/MemberTable",
                                      "Applicants/MemberTable"};
    const char* const name = tables[ToInt(m_currentTab)];
    return *name ? Util::GetSpecificComponent<GuildUIMemberListObject>(&object(), name) : nullptr;
}
GuildMember* GuildPanelInformation::selected() const { return list() ? list()->selected() : nullptr; }

// Decides for each button whether it is visible, which depends on the tab and the player's office,
// and whether it can be pressed, which depends on the selection. Called after each redraw and each
// time a row is selected.
void GuildPanelInformation::ShowButtons() {
    const GuildMember* const me = GuildManager::myInfo();
    const GuildMember* const other = selected();
    // When this is true, both pointers are set and the selected member isn't the player; the
    // comparison of offices below relies on that.
    const bool isOther = me && other && other->uid != me->uid;
    const bool isMember = m_currentTab == Tab::Member;
    const auto offer = [this](const char* name, bool isThere, bool isOpen) {
        Util::SetObjectVisible(object().Find(name), isThere);
        Util::SetButtonEnable(object().Find(name), isOpen);
    };
    offer("Buttons/UserInfo", m_currentTab != Tab::History, other != nullptr);
    // A smaller job value is a higher office. A player with '2' can ban a member with '3', but not
    // another '2' or a '1'.
    offer("Buttons/Ban", isMember && GuildPermission::HasPermission(GuildPermission::Ban),
          isOther && me->guildJob < other->guildJob);
    offer("Buttons/ChangeJob", isMember && me && me->isCommander(), isOther);
    const bool isApplicant = m_currentTab == Tab::Applicant;
    for (const char* const name : {"Buttons/Apply", "Buttons/Reject", "Buttons/RejectAll"})
        offer(name, isApplicant, other != nullptr);
}

// Turns the days and their entries into one flat list of rows and rebuilds it from all days held
// so far, not just from the page that came last.
void GuildPanelInformation::UpdateHistoryUI() {
    auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "History/Scroll View/Grid");
    if (!grid) return;
    std::vector<GuildHistoryCellData> cells;
    for (const GuildHistories::Day& day : MyGuildData::instance().histories.days) {
        // An index, not an iterator, marks where the day starts, because push_back may move the
        // vector's storage.
        const std::size_t begin = cells.size();
        for (const GuildHistory& entry : day.entries)
            if (!entry.Text().IsEmpty()) cells.push_back({.date = entry.regDate, .history = entry});
        // The heading goes in afterwards, once it is clear that the day has a visible entry. Three
        // entries of which one has no text give three rows, the heading and two entries; a day
        // without any text gives none.
        if (cells.size() > begin) cells.insert(cells.begin() + begin, {.date = day.date, .history = {}});
    }
    // Reads m_lastSrl when the grid asks, not now, so it uses the position of the latest page. A
    // value of 0 means there is nothing further to request.
    grid->callBackNextLoading = {this, [this] {
                                     if (m_lastSrl > 0) GuildManager::GetGuildHistoryLog(m_lastSrl);
                                 }};
    grid->ChangeItem(std::move(cells));
}

void GuildPanelInformation::OnBtnUserInfo() {
    if (const GuildMember* const member = selected()) PopupUserInfo::Show(member->uid);
}

// ---- Members

engine::Routine GuildPanelInformation::Ban() {
    const GuildMember* const member = selected();
    if (!member) co_return;
    // Copies what is needed after the waits: the list may be refreshed while the question is open,
    // and the member would then no longer be a valid thing to read.
    const std::uint64_t uid = member->uid;
    const std::string name = NameOf(*member);
    if (!co_await AskWhether({"{0}을(를) 추방하시겠습니까?", name})) co_return;
    const Reply reply = co_await GuildManager::KickMember(uid);
    if (reply.success()) PanelPopup1BtnConfirm::ShowPopup("알림", {"{0}을(를) 추방하였습니다.", name});
}

void GuildPanelInformation::OnChangeJobClicked() {
    if (const GuildMember* const member = selected()) GuildPopupChangePosition::Show(*member);
}

// ---- Applicants

engine::Routine GuildPanelInformation::Answer(bool accept) {
    const GuildMember* const applicant = selected();
    if (!applicant) co_return;
    // The name is copied before the request, since the applicant may have left the list when the
    // reply comes.
    const std::string name = NameOf(*applicant);
    const Reply reply = co_await GuildManager::ProcessApplicant(applicant->uid, accept);
    if (reply.success())
        PanelPopup1BtnConfirm::ShowPopup(
            "알림",
            {accept ? "{0}의 가입 신청을 승인하였습니다." : "{0}의 가입 신청을 거절하였습니다.", name});
    else if (reply.failed())
        GuildManager::RequestApplicants();  // another officer was faster
}

// Rejects all known applicants; players who ask to join meanwhile stay on the list.
engine::Routine GuildPanelInformation::RejectAll() {
    // The ids are copied first, because the applicants may change during each wait in the loop
    // below.
    std::vector<std::uint64_t> applicants;
    for (const auto& applicant : MyGuildData::instance().applicants) applicants.push_back(applicant->uid);
    // A single applicant takes the ordinary way, so the message names the player. That way works
    // on the selected row and does nothing without one.
    if (applicants.size() < 2) {
        OnRejectClicked();
        co_return;
    }
    // Sends one request at a time and stops at the first that doesn't succeed. If the third of
    // five fails, the first two stay rejected, the last two are never sent, and the list is
    // requested again instead of showing the message.
    for (const std::uint64_t uid : applicants) {
        const Reply reply = co_await GuildManager::ProcessApplicant(uid, false);
        if (reply.success()) continue;
        GuildManager::RequestApplicants();
        co_return;
    }
    PanelPopup1BtnConfirm::ShowPopup("알림", "모든 가입 신청을 거절하였습니다.");
}

// ---- The history

static bool IsWarResult(const GuildHistory& history) { return history.how == "guildWarResult"; }

void GuildUIGuildHistoryMultiListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnRaidRankingBtnClicked", &GuildUIGuildHistoryMultiListItem::OnRaidRankingBtnClicked);
}
// Rows are reused while scrolling, so both parts are switched each time; otherwise a former
// heading would still show its day. The entry is kept for the button.
void GuildUIGuildHistoryMultiListItem::UpdateData(const GuildHistoryCellData& data) {
    m_history = data.history;
    // UpdateHistoryUI gives headings an empty history, so an empty "how" marks a day.
    const bool isDay = data.history.how.empty();
    Util::SetObjectVisible(object().Find("Day"), isDay);
    Util::SetObjectVisible(object().Find("Entry"), !isDay);
    if (isDay) {
        // The date pattern is itself a translated text, so each language can order year, month and
        // day in its own way.
        Util::SetUILabel(object().Find("Day/Label"),
                         {"{0}", data.date.ToString(Localization::Get("yyyy년 MM월 dd일"))});
    } else {
        Util::SetUILabel(object().Find("Entry/Time"), data.date.ToLocalTime().ToString("HH:mm"));
        Util::SetUILabel(object().Find("Entry/Text"), data.history.Text());
        Util::SetObjectVisible(object().Find("Entry/Details"),
                               IsWarResult(m_history) || m_history.ShowRaidRankingButton());
        // The label is right whenever the button is visible: what isn't a war result must then be
        // an entry with a raid ranking.
        Util::SetUILabel(object().Find("Entry/Details/Label"),
                         IsWarResult(m_history) ? "전투 기록 보기" : "토벌 정보 보기");
    }
}

// The fields of the entry mean different things for each kind. A war result also needs the number
// kept as text in param, which atoi turns into 0 if it isn't one.
void GuildUIGuildHistoryMultiListItem::OnRaidRankingBtnClicked() {
    if (IsWarResult(m_history))
        PopupGuildWarBattleHistory::OutGameShow(static_cast<int>(m_history.who),
                                                std::atoi(m_history.param.c_str()),
                                                static_cast<int>(m_history.what), GuildManager::myGuildId());
    else
        RaidRankingPopup::Show(static_cast<int>(m_history.who), GuildManager::myGuildId(), m_history.what);
}

// ---- GuildPopupChangePosition

void GuildPopupChangePosition::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnChangeClicked", &GuildPopupChangePosition::OnChangeClicked);
}

// Offices are characters counted from '1', tabs are counted from 0: '1' gives 0 and '3' gives 2.
// OnChangedPosition does the reverse, so the tabs must stand in the order of the offices.
static constexpr int indexOf(EnumData::GuildJopType job) { return ToInt(job) - '1'; }

// Copies id, name and office into the popup, so that it doesn't depend on the member after this
// call.
void GuildPopupChangePosition::Show(const GuildMember& member) {
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupChangePosition>(PrefabsLib::popupGuildMemberPosition());
    if (!popup) return;
    popup->m_uid = member.uid;
    popup->m_name = NameOf(member);
    popup->m_now = member.guildJob;
    popup->ShowPanel();
    engine::Object& object = popup->object();
    Util::SetUILabel(object.Find("Rank"), {"LV.{0}", member.rank});
    Util::SetUILabel(object.Find("Name"), {"{0}", popup->m_name});
    Util::SetUILabel(object.Find("Job"), Util::GetGuildJobDesc(member.guildJob));
    // The face arrives through a callback; the popup is already visible by then.
    UserDataSet::instance().GetUserInfoAsync(
        member.uid, {popup, [popup](UserInfo& info) {
                         Util::SetUITexture(popup->object().Find("Face"),
                                            SpritesLib::GetUserVisibleFaceUnitTexture(&info));
                     }});
    if (auto* const tabs = object.GetInChildren<ZorvikTabButtons>(true)) {
        tabs->OnTabChanged.Add({popup, &GuildPopupChangePosition::OnChangedPosition});
        // Starts on the member's present office, with the handler already attached, so m_chosen
        // and the permission marks are set. Without tabs m_chosen stays Independent, and Change
        // ends at once.
        tabs->SelectTab(indexOf(member.guildJob));
    }
}

void GuildPopupChangePosition::OnChangedPosition(ZorvikButton& tab) {
    m_chosen = Job{static_cast<char>('1' + tab.object().siblingIndex())};
    engine::Object* const marks = object().Find("Permissions");
    for (int i = 0; marks && i < marks->childCount(); ++i) {
        engine::Object& mark = *marks->Child(i);
        // The marks are matched by name: each child is named like a value of GuildPermission. A
        // child with another name gets no check.
        const auto right = ParseEnum<EnumData::GuildPermission>(mark.name());
        Util::SetObjectVisible(mark.Find("Check"), right && GuildPermission::GetPermission(m_chosen, *right));
    }
}

engine::Routine GuildPopupChangePosition::Change() {
    const GuildMember* const me = GuildManager::myInfo();
    // Tested again here, as the player's own office may have changed since the popup opened. The
    // player must stand above the member's office, which means a smaller value.
    if (!me || me->guildJob >= m_now || m_chosen == Job::Independent) co_return;
    if (m_chosen == m_now) {
        PanelPopupCenterText::Show("동일한 직위로 변경할 수 없습니다.", 2);
        co_return;
    }
    // An office without a maximum can be given freely. Command is exempt because it passes from
    // one member to another and doesn't add a holder.
    const auto most = GuildPermission::GetMaxJobMemberNum(m_chosen);
    if (m_chosen != Job::Commander && most && MyGuildData::instance().members.CountJob(m_chosen) >= *most) {
        PanelPopup1BtnConfirm::ShowPopup(
            "알림", {"{0}을(를) {1}명 이상 임명할 수 없습니다.", TitleOf(m_chosen), *most + 1});
        // The text says "not {1} or more", hence the 1 on top: with a maximum of 2 and two holders
        // it tells that 3 or more can't be appointed.
        co_return;
    }
    // Handing over command costs the player the own office, so that question also names the office
    // the player gets instead.
    const LocalizedText question =
        m_chosen == Job::Commander
            ? LocalizedText("{0}에게 {1}을(를) 위임하시겠습니까?\n(자신은 {2}으(로) 직위가 변경됩니다.)",
                            m_name, TitleOf(Job::Commander), TitleOf(Job::Admiral))
            : LocalizedText("{0}을(를) {1}으(로) 임명하시겠습니까?", m_name, TitleOf(m_chosen));
    if (!co_await AskWhether(question)) co_return;
    const Reply reply = co_await GuildManager::ChangeMemberJob(m_uid, m_chosen);
    // Also closes if the player has left the guild meanwhile. After any other failure the popup
    // stays open for another choice.
    if (reply.success() || !GuildManager::isGuildMember()) ClosePanel();
}
