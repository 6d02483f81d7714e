/*
 * Lets a player browse guilds, look into one, and join it or withdraw a request. The list asks the
 * server for the guilds of a tab or for a search and fills a reused grid; a row opens the details
 * once the guild's members are loaded, and both offer the same Join and CancelJoining. Those
 * routines run on GuildDataSet, not on a popup. Their effect comes back through
 * deserializeMeCallback, which the list and the details add on opening and remove on closing, and
 * on which they close or redraw.
 */
#include "guild/guild_popup_recruit.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/guilds.h"
#include "engine/drawing/text.h"
#include "engine/widgets/text_input.h"
#include "guild/guild_manager.h"
#include "guild/guild_member_list_view.h"
#include "guild/guild_ui_mark_name.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(GuildPopupRecruitList)
COMPONENT(GuildUIRecruitListItem)
COMPONENT(GuildPopupRecruitInfo)
COMPONENT(GuildPopupRecruitMemberList)

using EnumData::GuildAcceptType;

// ---- Joining

// Joins a guild, or asks to join it. The routine outlives the popups, which close when the player has a
// guild.
static engine::Routine Join(std::shared_ptr<GuildData> guild) {
    const GuildInfo& info = guild->info;
    if (info.acceptType == GuildAcceptType::never) {
        PanelPopupCenterText::Show("가입 신청을 할 수 없습니다.", 2);
        co_return;
    }
    // A copy, so the closing message names the guild as the player confirmed it, even if its data
    // changes during the waits.
    const std::string name = text::AsWritten(info.name);
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("연합 가입");
    popup->SetLabel2({info.acceptType == GuildAcceptType::auto_ ? "[{0}] 연합에 가입하시겠습니까?"
                                                                : "[{0}] 연합에 가입 신청하시겠습니까?",
                      name});
    popup->SetYes("확인");
    popup->SetCancel("취소");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return;
    const Reply reply = co_await GuildManager::ApplyGuild(info.guildId);
    // A commander has admitted the player meanwhile.
    if (reply.errorType() == "guild_err_already_in") GuildManager::RequestMe();
    if (!reply.success()) co_return;
    // Membership after the reply decides the message, not acceptType, which may be out of date: a
    // player who is in by now has joined, anyone else has only applied.
    if (GuildManager::isGuildMember()) {
        PanelPopupCenterText::Show({"[{0}]연합에 가입하였습니다.", name}, 2);
        GuildManager::CountJoining();
    } else {
        PanelPopupCenterText::Show("가입 신청이 완료되었습니다.", 2);
    }
}

static engine::Routine CancelJoining() {
    const Reply reply = co_await GuildManager::CancelApplyGuild();
    if (reply.success()) PanelPopupCenterText::Show("가입 신청이 취소되었습니다.", 2);
    // A commander has admitted or refused the player meanwhile.
    if (reply.failed()) GuildManager::RequestMe();
}

static bool HasAppliedTo(const GuildData& guild) {
    // 0 means that no request is open; without the first test a guild whose id is 0 would count as
    // applied to.
    return GuildManager::appliedGuildId() != 0 && GuildManager::appliedGuildId() == guild.info.guildId;
}

// ---- The list

void GuildPopupRecruitList::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnSearchClicked", &GuildPopupRecruitList::OnSearchClicked);
}

void GuildPopupRecruitList::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<GuildPopupRecruitList>(PrefabsLib::popupGuildList()))
        popup->ShowPanel();
}

void GuildPopupRecruitList::ShowPanelImpl() {
    // Taken before the callback is added, so that OnUpdateMe compares with the state at opening.
    m_appliedGuild = GuildManager::appliedGuildId();
    MyGuildData::instance().deserializeMeCallback.Add({this, &GuildPopupRecruitList::OnUpdateMe});
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "AcceptTypes");
    if (!tabs) return;
    // The handler comes before SelectTab, so that choosing tab 0 can reach OnTabChanged, which
    // starts the first search.
    tabs->OnTabChanged.Add({this, &GuildPopupRecruitList::OnTabChanged});
    tabs->SelectTab(0);
}
void GuildPopupRecruitList::ClosePanelImpl() {
    MyGuildData::instance().deserializeMeCallback.Remove({this, &GuildPopupRecruitList::OnUpdateMe});
}

void GuildPopupRecruitList::OnTabChanged(ZorvikButton& tab) {
    // The tabs must stand in the order of the GuildAcceptType values. Clearing the text matters
    // too, since Fill ignores the tab when there is a search text.
    m_currentTab = GuildAcceptType{tab.object().siblingIndex()};
    if (auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "Search"))
        input->SetValue("");
    OnSearchClicked();
}

void GuildPopupRecruitList::OnSearchClicked() {
    const auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "Search");
    m_filling.Stop();  // only the last search counts
    m_filling = StartRoutine(Fill(input ? input->value() : ""));
}

// The text is taken by value because the routine outlives the caller's string. If the request
// fails, the old rows stay.
engine::Routine GuildPopupRecruitList::Fill(std::string search) {
    const Reply reply = co_await (search.empty() ? GuildManager::RequestRecruitingGuildList(m_currentTab)
                                                 : GuildManager::SearchRecruitGuildList(search));
    if (!reply.success()) co_return;
    m_guilds = GuildManager::ListedGuilds(reply);
    // The guild that the player has asked to join is the first.
    if (const auto applied = GuildDataSet::instance()[GuildManager::appliedGuildId()]) {
        // Erasing before inserting avoids a second row: [A, B, C] with a request to C becomes [C,
        // A, B], and a guild that the reply lacks is added. std::erase compares pointers, so it
        // finds only the very object held by GuildDataSet.
        std::erase(m_guilds, applied);
        m_guilds.insert(m_guilds.begin(), applied);
    }
    Util::SetObjectVisible(object().Find("Empty"), m_guilds.empty());
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) {
        grid->ChangeItem(m_guilds);
        grid->SetPostion(0);
    }
}

void GuildPopupRecruitList::OnUpdateMe() {
    // The exchange stores the new id and yields the old one. From 0 to 7 a request was just made
    // and the list closes; from 7 to 0 it is no longer open, and the rows are redrawn to switch
    // their buttons.
    const std::uint64_t before = std::exchange(m_appliedGuild, GuildManager::appliedGuildId());
    if (GuildManager::isGuildMember() || (m_appliedGuild != 0 && m_appliedGuild != before))
        return ClosePanel();
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(m_guilds);
}

// ---- A guild

void GuildUIRecruitListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnDetail", &GuildUIRecruitListItem::OnDetail);
    type.Operation("OnRequest", &GuildUIRecruitListItem::OnRequest);
    type.Operation("OnCancel", &GuildUIRecruitListItem::OnCancel);
}

void GuildUIRecruitListItem::UpdateData(const std::shared_ptr<GuildData>& guild) {
    m_guild = guild;
    const GuildInfo& info = guild->info;
    Util::ShowGuildMark(object().Find("Mark"), info.markTextureIndex(), info.guildwarRank());
    Util::SetUILabel(object().Find("Level"), {"LV.{0}", info.level});
    Util::SetUILabel(object().Find("Name"), {"{0}", text::AsWritten(info.name)});
    Util::SetUILabel(object().Find("RankLimit"), {"RANK {0}부터", std::max(info.rankLimit, 1)});
    // Level 3 reads the row at index 2; the clamp sends level 0 to the first row and a level
    // beyond the table to the last.
    const auto& levels = Rows<Guild>();
    if (!levels.empty())
        Util::SetUILabel(object().Find("PersonNum"),
                         {"{0} / {1}", info.userNum,
                          levels.begin()[std::clamp(info.level - 1, 0, levels.size() - 1)].maxUser});
    constexpr const char* terms[] = {"Free", "Review", "Impossible"};
    // The labels must follow the values 0 to 2 of GuildAcceptType; just the matching one is shown.
    for (int type = 0; type < 3; ++type)
        Util::SetObjectVisible(object().Find(terms[type]), type == ToInt(info.acceptType));
    const bool isApplied = HasAppliedTo(*guild);
    Util::SetObjectVisible(object().Find("Buttons/Request"), !isApplied);
    Util::SetObjectVisible(object().Find("Buttons/Cancel"), isApplied);
    // The grid reuses rows, so the former guild's owner is blanked and its request stopped before
    // the new one starts. This also stops a ShowDetails still waiting on the row.
    Util::SetUILabel(object().Find("Owner"), "");
    StopAllRoutines();
    StartRoutine(ShowOwner(guild));
}

// Only owners of visible rows are asked for.
engine::Routine GuildUIRecruitListItem::ShowOwner(std::shared_ptr<GuildData> guild) {
    const GuildSummary summary = co_await GuildManager::RequestGuildSummary(guild->info.owner);
    if (guild == m_guild && summary.member)
        Util::SetUILabel(object().Find("Owner"), {"{0}", text::AsWritten(summary.member->name)});
}

void GuildUIRecruitListItem::OnDetail() { StartRoutine(ShowDetails(m_guild)); }
engine::Routine GuildUIRecruitListItem::ShowDetails(std::shared_ptr<GuildData> guild) {
    // The members are loaded before the popup opens, as its member list reads them from the guild
    // without asking again.
    const Reply reply = co_await GuildManager::GetGuildMembersDetail(guild->info.guildId);
    if (reply.success()) GuildPopupRecruitInfo::Show(guild);
}
// Started on GuildDataSet because UpdateData stops the row's own routines, which would cut off the
// wait for an answer.
void GuildUIRecruitListItem::OnRequest() { GuildDataSet::instance().StartRoutine(Join(m_guild)); }
void GuildUIRecruitListItem::OnCancel() { GuildDataSet::instance().StartRoutine(CancelJoining()); }

// ---- GuildPopupRecruitInfo

void GuildPopupRecruitInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnApply", &GuildPopupRecruitInfo::OnApply);
    type.Operation("OnCancelApply", &GuildPopupRecruitInfo::OnCancelApply);
    type.Operation("OnShowMembers", &GuildPopupRecruitInfo::OnShowMembers);
}

void GuildPopupRecruitInfo::Show(std::shared_ptr<GuildData> guild) {
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupRecruitInfo>(PrefabsLib::popupApplyGuild());
    if (!popup) return;
    popup->m_guild = std::move(guild);
    popup->ShowPanel();
}

void GuildPopupRecruitInfo::ShowPanelImpl() {
    MyGuildData::instance().deserializeMeCallback.Add({this, &GuildPopupRecruitInfo::OnUpdateMe});
    if (auto* const head = object().GetInChildren<GuildUIRecruitListItem>(true)) head->UpdateData(m_guild);
    Util::SetUILabel(object().Find("RecruitMsg/Text"), {"{0}", text::AsWritten(m_guild->info.recruitMsg)});
    UpdateApplyButton();
}
void GuildPopupRecruitInfo::ClosePanelImpl() {
    MyGuildData::instance().deserializeMeCallback.Remove({this, &GuildPopupRecruitInfo::OnUpdateMe});
}

void GuildPopupRecruitInfo::OnUpdateMe() {
    // A request to this guild closes the popup; after a withdrawal it stays and the buttons switch
    // back.
    if (GuildManager::isGuildMember() || HasAppliedTo(*m_guild)) return ClosePanel();
    UpdateApplyButton();
}
void GuildPopupRecruitInfo::UpdateApplyButton() const {
    const bool isApplied = HasAppliedTo(*m_guild);
    Util::SetObjectVisible(object().Find("Apply"), !isApplied);
    Util::SetObjectVisible(object().Find("CancelApply"), isApplied);
}

void GuildPopupRecruitInfo::OnApply() { GuildDataSet::instance().StartRoutine(Join(m_guild)); }
void GuildPopupRecruitInfo::OnCancelApply() { GuildDataSet::instance().StartRoutine(CancelJoining()); }
void GuildPopupRecruitInfo::OnShowMembers() { GuildPopupRecruitMemberList::Show(*m_guild); }

void GuildPopupRecruitMemberList::Show(const GuildData& guild) {
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupRecruitMemberList>(PrefabsLib::popupRecruitGuildMemberList());
    if (!popup) return;
    popup->ShowPanel();
    // The popup keeps no reference to the guild: the list gets the members once, here, and nothing
    // in this class refreshes it later.
    if (auto* const list = popup->object().GetInChildren<GuildUIMemberListObject>(true))
        list->SetMembers({guild.members.begin(), guild.members.end()});
}
