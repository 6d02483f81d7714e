/*
 * Shows a guild's weekly missions, who contributed to each and what the finished week earned. The
 * mission popup redraws from GuildMissions whenever its events say that a list was read, and a
 * countdown asks for new missions once the week is over. Its rows hold copies of their missions
 * and open the list of contributions from them. The reward popup stands apart and is filled from
 * the MissionReward that its caller passes in.
 */
#include "guild/missions/guild_popup_mission.h"

#include "core/game_time.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/format.h"
#include "core/texts/number_util.h"
#include "data/tables/guilds.h"
#include "data/tables/items.h"
#include "data/tables/rewards.h"
#include "engine/drawing/text.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "guild/guild_manager.h"
#include "guild/guild_member_list_view.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_data_set.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(GuildPopupMission)
COMPONENT(GuildPopupContributionList)
COMPONENT(GuildUIMissionListItem)
COMPONENT(GuildPopupMissionReward)

using MissionType = GuildPopupMission::MissionType;

// 3 of 8 gives "37.5%", and 12 of 8 gives "150.0%", as nothing caps the share. A target of 0 gives
// "0.0%" instead of a division by zero.
static std::string PercentOf(int count, int target) {
    const float percent = target > 0 ? static_cast<float>(count) / static_cast<float>(target) * 100 : 0;
    return Format("{0:F1}%", percent);
}

// ---- The missions

void GuildPopupMission::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickBtnMissionType", &GuildPopupMission::OnClickBtnMissionType);
}

void GuildPopupMission::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<GuildPopupMission>(PrefabsLib::popupGuildMission()))
        popup->ShowPanel();
}

void GuildPopupMission::ShowPanelImpl() {
    using Handler = engine::Event<>::Handler;
    // The handlers are added before the requests go out, so that the replies redraw the popup.
    // Until then OnUpdateGuildMissions shows the missions already known.
    GuildMissions::deserializeCallback.Add(Handler(this, &GuildPopupMission::OnUpdateGuildMissions));
    GuildMissions::deserializeBeforeWeekMission.Add(Handler(this, &GuildPopupMission::OnUpdateGuildMissions));
    GuildManager::OnGuildError.Add({this, &GuildPopupMission::OnGuildError});
    OnUpdateGuildMissions();
    GuildManager::RequestGuildMissions();
    GuildManager::RequestBeforeWeekMissionInfo();
}
void GuildPopupMission::ClosePanelImpl() {
    using Handler = engine::Event<>::Handler;
    // Mirrors ShowPanelImpl: a handler added there has to be removed here, or it would be called
    // for a closed popup.
    GuildMissions::deserializeCallback.Remove(Handler(this, &GuildPopupMission::OnUpdateGuildMissions));
    GuildMissions::deserializeBeforeWeekMission.Remove(
        Handler(this, &GuildPopupMission::OnUpdateGuildMissions));
    GuildManager::OnGuildError.Remove({this, &GuildPopupMission::OnGuildError});
}

void GuildPopupMission::OnGuildError(const std::string& errorType, bool& isHandled) {
    // A player who is no longer in the guild has no missions to look at, so the popup closes.
    if (errorType == "guild_err_not_in_guild") return ClosePanel();
    // Marks errors as handled just while the countdown asks by itself at the end of the week.
    // Errors of the requests made on opening are left to others.
    if (m_isAskingAgain) isHandled = true;
}

const GuildMissions::Missions& GuildPopupMission::missions() const {
    return m_curMissionType == MissionType::Weekly ? GuildMissions::thisWeek() : GuildMissions::lastWeek();
}

// Runs for both events, for the button and on opening, and redraws everything for the chosen week.
void GuildPopupMission::OnUpdateGuildMissions() {
    const bool isThisWeek = m_curMissionType == MissionType::Weekly;
    // The button leads to the other week, so it bears that week's name and is disabled while no
    // missions of it are known.
    const auto& others = isThisWeek ? GuildMissions::lastWeek() : GuildMissions::thisWeek();
    engine::Object* const change = object().Find("BtnMissionType");
    constexpr const char *now = "현재 정보", *before = "지난 주 정보";
    Util::SetUILabel(object().Find("MissionType"), isThisWeek ? now : before);
    Util::SetUILabel(change ? change->Find("Label") : nullptr, isThisWeek ? before : now);
    Util::SetButtonEnable(change, !others.empty());
    UpdateMissionUI();
    // Reset here because the countdown is stopped next: when it was waiting for a reply, it never
    // reaches the line that would reset the flag.
    m_isAskingAgain = false;
    m_countdown.Stop();
    // Started anew so that it takes its end from the missions just read. Last week has nothing to
    // count down.
    if (isThisWeek)
        m_countdown = StartRoutine(UpdateRemainTime());
    else
        Util::SetUILabel(object().Find("RemainTime"), "임무 시간 종료");
}

void GuildPopupMission::OnClickBtnMissionType() {
    m_curMissionType =
        m_curMissionType == MissionType::Weekly ? MissionType::PrevWeekly : MissionType::Weekly;
    OnUpdateGuildMissions();
}

// Without missions the rows already shown stay. Otherwise they are all replaced; the old ones go
// with DestroyNow, because the loop finds them by name and would meet a row again if it outlived
// the call.
void GuildPopupMission::UpdateMissionUI() const {
    auto* const grid = object().GetInChildren<engine::Grid>(true);
    if (!grid || missions().empty()) return;
    Util::SetUILabel(object().Find("MissionNum"),
                     {"{0}/{1}", GuildMissions::CompletedCount(missions()), missions().size()});
    while (engine::Object* const row = grid->object().Find("GuildMissionListItem")) row->DestroyNow();
    for (const GuildMission& mission : missions()) {
        // UpdateUI reads the row without a check, so a mission that has none is left out here.
        if (!mission.row()) continue;
        auto* const item = Util::InstantiateOn<GuildUIMissionListItem>(
            PrefabsLib::popupGuildMissionListItem(), &grid->object());
        if (item) item->UpdateUI(mission, m_curMissionType);
    }
    grid->Reposition();
}

// Once the week is over, asks for the next one's missions until they are there.
engine::Routine GuildPopupMission::UpdateRemainTime() {
    // Worked out once for the whole routine. A new week takes effect when OnUpdateGuildMissions
    // starts the routine again.
    const DateTime end = GuildMissions::mondayOfWeek() + TimeSpan::FromDays(7);
    while (true) {
        // Held at zero, so that no negative time is shown between the end of the week and the
        // arrival of the next missions.
        const TimeSpan left = std::max(end - Util::GetGMTTime(ServerTime::Now()), TimeSpan());
        Util::SetUILabel(object().Find("RemainTime"),
                         {"{0}일 {1}시간 {2}분 남음", left.days(), left.hours(), left.minutes()});
        // The label counts in minutes, so ten seconds are fine enough. The same pause also
        // separates the requests after the end of the week.
        co_await engine::Seconds(10);
        if (Util::GetGMTTime(ServerTime::Now()) < end) continue;
        m_isAskingAgain = true;
        // The week that just ended is now the last one, so its list is out of date as well. This
        // request isn't waited for.
        GuildManager::RequestBeforeWeekMissionInfo();
        co_await GuildManager::RequestGuildMissions();
        // Reached when no update came in during the wait, as after a failed request; the loop then
        // tries again. An update stops this routine and resets the flag itself.
        m_isAskingAgain = false;
    }
}

// ---- GuildUIMissionListItem

void GuildUIMissionListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnContributionClicked", &GuildUIMissionListItem::OnContributionClicked);
}

// The mission has to have a row. It is copied, because the lists in GuildMissions are replaced by
// later replies while the row can still be clicked.
void GuildUIMissionListItem::UpdateUI(const GuildMission& mission, MissionType week) {
    m_mission = mission;
    m_week = week;
    const GuildWeeklyMission& row = *mission.row();
    Util::SetUILabel(object().Find("Title"), row.name);
    const LocalizedText task(row.desc, row.countVal);
    // A maxCount of 0 means no limit, so the task stands alone. With 3, a note is added that one
    // person counts up to 3 times.
    Util::SetUILabel(
        object().Find("Desc"),
        row.maxCount == 0 ? task : LocalizedText("{0} (한 사람당 {1}번까지)", task.Build(), row.maxCount));
    Util::SetUILabel(object().Find("Gauge/Label"),
                     {"{0} / {1}", Util::Commify(mission.count), Util::Commify(row.countVal)});
    // The target is raised to at least 1, so that a row with a target of 0 doesn't divide by zero.
    if (auto* const gauge = object().GetInChildren<engine::ProgressBar>(true))
        gauge->SetValue(static_cast<float>(mission.count) / static_cast<float>(std::max(row.countVal, 1)));
    Util::SetObjectVisible(object().Find("Complete"), mission.IsComplete());

    // Without an own entry in the guild, the reward is looked up as for a player without a guild.
    const auto job =
        GuildManager::myInfo() ? GuildManager::myInfo()->guildJob : EnumData::GuildJopType::Independent;
    std::vector<RewardInfo> mine, guilds;
    const UserInfo& me = *Mine().info;
    const RewardLevels levels{.lord = me.level(), .vip = me.vipLevel()};
    // The player's own reward depends on job, level and VIP level, so two members can see
    // different icons for one mission.
    if (const Reward* const reward = PermanentDataUtil::GetGuildWeeklyMissionUserReward(row, job, levels))
        mine = RewardInfo::GetRewardInfos(reward->id, EnumData::RewardType::Normal);
    // Each reward is marked with the job for which it was looked up.
    for (RewardInfo& info : mine) info.guildJopType = job;
    if (row.guildReward != 0)
        guilds = RewardInfo::GetRewardInfos(row.guildReward, EnumData::RewardType{row.guildRewardType});
    // A guild's experience is an item, but it is told in words.
    const auto experience = std::ranges::find_if(guilds, [](const RewardInfo& info) {
        const Item* const item = info.type == RewardInfo::Type::Item ? Rows<Item>()[info.id] : nullptr;
        return item && item->itemType == ToInt(EnumData::ItemType::EXP_GUILD);
    });
    Util::SetObjectVisible(object().Find("Exp"), experience != guilds.end());
    // The amount is read before the entry is erased, since erasing makes the iterator unusable.
    // Erasing keeps the experience from also appearing among the icons.
    if (experience != guilds.end()) {
        Util::SetUILabel(object().Find("Exp"), {"연합 EXP : {0}", experience->amountToShow()});
        guilds.erase(experience);
    }
    const Util::RewardIcons icons{.scale = 0.78f, .depth = 2, .showFirstOne = true};
    Util::AddRewardUI(object().Find("Mine/Grid"), mine, icons);
    Util::AddRewardUI(object().Find("Guild/Grid"), guilds, icons);
    StartRoutine(ShowContributors());
}

// Names the members who have done most. Players who have left the guild aren't named.
engine::Routine GuildUIMissionListItem::ShowContributors() {
    constexpr std::size_t places = 3;
    for (std::size_t i = 0; i < places; ++i) {
        engine::Object* const place = object().Find("Contributor" + std::to_string(i + 1));
        // A template with fewer places simply ends the list early.
        if (!place) co_return;
        // The contributions are sorted with the largest first, so their first three fill the
        // places.
        const bool isThere = i < m_mission.contributions.size();
        Util::SetUILabel(
            place->Find("Share"),
            isThere ? PercentOf(m_mission.contributions[i].count, m_mission.row()->countVal) : "0%");
        // Stands for an empty place and for a former member, and until the name of a member is
        // known. With two contributors, the third place shows "-" and "0%" in gray.
        Util::SetUILabel(place->Find("Name"), "-");
        if (!isThere) {
            for (const char* const part : {"Name", "Share"})
                Util::SetLabelColor(place->Find(part), Util::ToColor(Util::gray));
            continue;
        }
        GuildMember* const member = MyGuildData::instance().GetMember(m_mission.contributions[i].userId);
        if (!member) continue;
        // A name already in the member list needs no request.
        if (!member->name.empty()) {
            Util::SetUILabel(place->Find("Name"), {"{0}", text::AsWritten(member->name)});
            continue;
        }
        // Held as a Ref, because UpdateMissionUI may have destroyed this row before the answer is
        // there.
        const engine::Ref<engine::Object> label = place->Find("Name");
        UserDataSet::instance().GetUserInfoAsync(
            member->uid, {this, [label](UserInfo& info) {
                              Util::SetUILabel(label, {"{0}", text::AsWritten(info.nationName)});
                          }});
        // Leaves a frame between requests, so that the names of several rows' members aren't all
        // asked for in one go.
        co_await engine::NextFrame();
    }
}

// With no contributions a short message takes the place of the list, which would show 0 for
// everyone.
void GuildUIMissionListItem::OnContributionClicked() {
    if (m_mission.contributions.empty())
        PanelPopupCenterText::Show("기여한 연합원이 없습니다.", 2);
    else
        GuildPopupContributionList::Show(m_mission, m_week);
}

// ---- GuildPopupContributionList

void GuildPopupContributionList::Show(const GuildMission& mission, MissionType week) {
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupContributionList>(PrefabsLib::popupGuildContribution());
    if (!popup) return;
    popup->ShowPanel();
    Util::SetUILabel(popup->object().Find("Time"), week == MissionType::Weekly ? "이번 주" : "지난 주");
    auto* const list = popup->object().GetInChildren<GuildUIMemberListObject>(true);
    const GuildWeeklyMission* const row = mission.row();
    if (!list || !row) return;
    // Captures a copy of the mission, since the list keeps these functions after Show has
    // returned. A member who did nothing gets an empty contribution: count 0 and the earliest
    // date.
    const auto contributionOf = [mission](const GuildMember& member) {
        const auto found =
            std::ranges::find(mission.contributions, member.uid, &GuildMission::Contribution::userId);
        return found == mission.contributions.end() ? GuildMission::Contribution() : *found;
    };
    // The column shows a member's share of the target, but is sorted by the count and date behind
    // it, not by the rounded text.
    list->customColumns = {{.text =
                                [=](const GuildMember& member) {
                                    return PercentOf(contributionOf(member).count, row->countVal);
                                },
                            .compare =
                                [=](const GuildMember& one, const GuildMember& other) {
                                    // Sorts from small to large: 2 against 5 gives -1. At equal
                                    // counts the later date is the smaller one, so in descending
                                    // order whoever got there first stands on top, as in the
                                    // mission's own list.
                                    const auto a = contributionOf(one), b = contributionOf(other);
                                    if (a.count != b.count) return a.count < b.count ? -1 : 1;
                                    return a.updDate == b.updDate ? 0 : a.updDate > b.updDate ? -1 : 1;
                                }}};
    const GuildMembers& members = MyGuildData::instance().members;
    // All present members are listed, with or without a contribution. Contributors who have left
    // the guild don't appear.
    list->SetMembers({members.begin(), members.end()});
}

// ---- GuildPopupMissionReward

GuildPopupMissionReward* GuildPopupMissionReward::Show(const GuildMissions::MissionReward& reward) {
    // Null means that there is nothing to show or no popup could be made; callers have to check
    // for it before they wait for the popup to close.
    if (reward.completed <= 0) return nullptr;
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupMissionReward>(PrefabsLib::popupGuildMissionReward());
    if (!popup) return nullptr;
    popup->ShowPanel();
    Util::SetUILabel(popup->object().Find("CompleteNum"), {"{0}개", reward.completed});
    Util::AddRewardUI(popup->object().Find("Mine/Grid"), reward.mine, {.scale = 0.9f, .depth = 3});
    Util::AddRewardUI(popup->object().Find("Guild/Grid"), reward.guilds, {.scale = 0.9f, .depth = 3});
    // Handed back so that a caller can wait until the player has closed it, as
    // CheckGuildWeeklyMission does.
    return popup;
}
