/*
 * Runs the panel for practice battles, with one tab for castles and one for rewards. Show opens it
 * with the data at hand and then requests fresh infos, after which the tab is chosen and the
 * labels are updated. A tab change sets m_showsRewards, which decides which list is filled and
 * which texts are visible, while a timer keeps the times and the number of ready castles current.
 * Rows reach back to the panel through their parents to mark a reward, and taking the waiting
 * reward ends with a new request for infos.
 */
#include "world/recon/panel_sham_battle.h"

#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "data/tables/rankings.h"
#include "data/tables/towns.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/goods/goods.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "world/map/world_map_control_flow.h"
#include "world/menu/panel_user_info.h"
#include "world/menu/panel_world_map_main.h"
#include "world/town/town_display.h"

COMPONENT(PanelShamBattle)
COMPONENT(ShamTownListItem)
COMPONENT(ShamRewardListItem)

using EnumData::GoodsType;

static constexpr int shamRanking = ClientConst::RANK_SHAM;

void PanelShamBattle::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("towns", &PanelShamBattle::m_towns);
    type.Field("rewards", &PanelShamBattle::m_rewards);
    type.Operation("RequestReward", &PanelShamBattle::RequestReward);
}

void PanelShamBattle::Show() {
    auto* const panel = Util::InstantiateOnUIRoot<PanelShamBattle>(PrefabsLib::shamBattlePopup(),
                                                                   {.targetName = "PanelShamBattle"});
    if (!panel) return;
    panel->ShowPanel();
    // The handle is kept in m_request, which RequestReward also checks, so no reward can be
    // requested while these first infos are loading.
    panel->m_request = panel->StartRoutine(panel->RequestShamInfos());
}

void PanelShamBattle::ShowPanelImpl() {
    // Both parts of the main screen are hidden here and must be shown again in ClosePanelImpl;
    // keep the two methods in step.
    PanelUserInfo::Toggle(false);
    PanelWorldMapMain::Toggle(false);
    CentralTimer::instance().AddTimer(1, {this, &PanelShamBattle::UpdateTowns});
    engine::Object* const strip = object().Find("Tabs");
    if (auto* const tabs = strip ? strip->Get<ZorvikTabButtons>() : nullptr) {
        // The handler is added before the first tab is selected, so it is in place for that
        // selection too.
        tabs->OnTabChanged.Add({this, &PanelShamBattle::OnTabChanged});
        tabs->SelectTab("Towns");
    }
}
void PanelShamBattle::ClosePanelImpl() {
    PanelUserInfo::Toggle(true);
    PanelWorldMapMain::Toggle(true);
    // Leaving the panel sets the mode to Siege, so the practice mode does not carry over into
    // later battles.
    TheBattle().SetBattleMode(EnumData::BattleMode::Siege);
}

// The tab of rewards opens first when a reward waits.
engine::Routine PanelShamBattle::RequestShamInfos() {
    const Reply reply = co_await HttpRequest::SendAndWait("/sham/requestShamInfos", {});
    engine::Object* const strip = object().Find("Tabs");
    // After a failed request tabs is null and the current tab stays. UpdateUI still runs and shows
    // what the client already has.
    if (auto* const tabs = strip && reply.success() ? strip->Get<ZorvikTabButtons>() : nullptr)
        tabs->SelectTab(Mine().info->shamReward > 0 ? "Rewards" : "Towns");
    UpdateUI();
}

void PanelShamBattle::OnTabChanged(ZorvikButton& tab) {
    // The tab is recognised by its object's name, so the names "Towns" and "Rewards" in the prefab
    // belong to this code.
    m_showsRewards = tab.object().name() == "Rewards";
    // The list is filled first because UpdateUI may refresh the rows of m_towns.
    FillList();
    UpdateUI();
}

// ---- Contents

void PanelShamBattle::UpdateUI() {
    UpdateCommonUI();
    UpdateTowns();
    const int reward = Mine().info->shamReward;
    // Exactly one of these three objects is visible: the waiting reward, the description of the
    // rewards when none waits, or the description of the castles. With shamReward at 0 on the
    // reward tab, RewardsDesc is the one.
    Util::SetObjectVisible(object().Find("Reward"), m_showsRewards && reward > 0);
    Util::SetObjectVisible(object().Find("RewardsDesc"), m_showsRewards && reward <= 0);
    Util::SetObjectVisible(object().Find("TownsDesc"), !m_showsRewards);
    Util::SetUILabel(object().Find("Reward/RightText"),
                     Util::Commify(Util::GetGoodFromReward(reward, GoodsType::Fame)));
}

void PanelShamBattle::UpdateCommonUI() {
    const UserInfo& player = *Mine().info;
    Util::SetUILabel(object().Find("Score/Value"), Util::Commify(player.shamPoint));
    Util::SetUILabel(object().Find("Rate/Value"), {"{0:##0.00}%", player.shamWinningRate()});
    Util::SetUILabel(object().Find("Wins/Value"), Util::Commify(player.shamWin));
    Util::SetUILabel(object().Find("Losses/Value"), Util::Commify(player.shamLose));
    const Ranking* const ranking = Rows<Ranking>()[shamRanking];
    // Without a ranking row there is no reset day or hour, so that label keeps its text while the
    // score labels above are already set.
    if (!ranking) return;
    const DayOfWeek day{ranking->updateDay};
    // The hour is padded to two digits: an updateHour of 5 reads 05:00.
    Util::SetUILabel(
        object().Find("ResetTime"),
        {"{0} {1} {2:00}:00에 초기화됩니다.",
         LocalizedText(Util::GetRankDurationString(EnumData::rankUpdateType{ranking->updateType})).Build(),
         LocalizedText(Util::GetDayOfWeekFullString(day)).Build(), ranking->updateHour});
}

void PanelShamBattle::UpdateTowns() {
    if (const Ranking* const ranking = Rows<Ranking>()[shamRanking])
        Util::SetUILabel(object().Find("RemainedResetTime"),
                         Util::GetRemainingTime(ServerTime::GetRemainedTimeSpanTo(
                             DayOfWeek{ranking->updateDay}, ranking->updateHour)));
    // Counts the castles whose cool time is over. The lookup is dereferenced without a test, so it
    // relies on GetMyCastleIDs returning only ids that the player's towns contain.
    const int ready = static_cast<int>(std::ranges::count_if(
        Mine().towns->GetMyCastleIDs(), [](int id) { return !(*Mine().towns)[id]->isOnCoolTime(); }));
    Util::SetObjectVisible(object().Find("Tabs/Towns/Count"), ready > 0);
    Util::SetUILabel(object().Find("Tabs/Towns/Count/Label"), {"{0}", ready});
    // Refreshing the rows updates their cool times and brings up the start button once a castle is
    // ready. On the reward tab this list is hidden, so the work is skipped.
    if (!m_showsRewards) m_towns->Refresh();
}

void PanelShamBattle::FillList() {
    Util::SetObjectVisible(object().Find("List"), !m_showsRewards);
    Util::SetObjectVisible(object().Find("RewardList"), m_showsRewards);
    // The reward list holds only the tiers of the practice ranking, since the table covers other
    // rankings by rankingsID as well.
    if (m_showsRewards)
        m_rewards->ChangeItem(Rows<RankingReward>().Where(
            [](const RankingReward& tier) { return tier.rankingsID == shamRanking; }));
    else
        m_towns->ChangeItem(Mine().towns->GetMyCastleIDs());
}

// Rows read the marked reward from the panel when they are filled, so the refresh is what moves
// the mark from the old row to the new one.
void PanelShamBattle::SelectReward(const RankingReward* reward) {
    m_selectedReward = reward;
    m_rewards->Refresh();
}

// ---- Rows of the lists

void ShamTownListItem::Describe(engine::ComponentClass& type) {
    type.Operation("ReconTown", &ShamTownListItem::ReconTown);
}
void ShamTownListItem::UpdateData(const int& townId) {
    m_townId = townId;
    object().SetName(std::to_string(townId));
    const auto& town = (*Mine().towns)[townId];
    // m_townId is already set at this point, but the widgets keep their state if the player has no
    // such town.
    if (!town) return;
    TownDisplay::ShowPicture(object().Find("Picture"), *town);
    Util::SetUILabel(object().Find("Label"), town->townInfo->name);
    // The button and the cool time exclude each other, so a castle can be started only when its
    // time is over.
    Util::SetObjectVisible(object().Find("BtnStart"), !town->isOnCoolTime());
    Util::SetObjectVisible(object().Find("CoolTime"), town->isOnCoolTime());
    Util::SetUILabel(object().Find("CoolTime"), Util::GetRemainingTime(town->shamBattleCoolTime(), 2));
}
void ShamTownListItem::ReconTown() { WorldMapControlFlow::instance().ReconTownOnShamBattle(m_townId); }

void ShamRewardListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &ShamRewardListItem::Select);
}
void ShamRewardListItem::UpdateData(const RankingReward* const& reward) {
    m_reward = reward;
    const auto* const panel = object().GetInParents<PanelShamBattle>();
    // The mark is decided by comparing addresses, so the panel must hold the same row pointer that
    // the list handed out. Outside a PanelShamBattle the mark stays hidden.
    Util::SetObjectVisible(object().Find("Select"), panel && panel->selectedReward() == reward);
    Util::SetUILabel(object().Find("Label"), {"{0} 이상", Util::Commify(reward->minVal)});
    Util::SetUILabel(object().Find("Fame"),
                     Util::Commify(Util::GetGoodFromReward(reward->reward0, GoodsType::Fame)));
}

void ShamRewardListItem::Select() {
    if (auto* const panel = object().GetInParents<PanelShamBattle>()) panel->SelectReward(m_reward);
}

// ---- The reward of the previous week

void PanelShamBattle::RequestReward() {
    // One handle covers both the opening request and this one, so repeated presses or a press
    // during loading start nothing.
    if (!m_request.IsRunning()) m_request = StartRoutine(TakeReward());
}
engine::Routine PanelShamBattle::TakeReward() {
    const Reply reply = co_await HttpRequest::SendAndWait("/sham/requestReward", {});
    if (!reply.success()) co_return;
    // A successful reply may carry no reward; a missing rewardID counts as 0 and shows no message.
    if (reply.body().Get("rewardID", 0) > 0) PanelPopupCenterText::Show("보상을 수령하였습니다.", 1.6f);
    // Infos are requested again even when nothing was paid out. That also picks the tab anew: if
    // shamReward is then 0, the panel goes to the castles.
    co_await RequestShamInfos();
}
