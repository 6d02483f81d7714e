#include "world/recon/panel_sham_battle.h"

#include "core/central_timer.h"
#include "core/number_util.h"
#include "core/prefabs_lib.h"
#include "core/scene_data_pipe.h"
#include "core/time_texts.h"
#include "data/permanent_data.h"
#include "data/tables/rankings.h"
#include "data/tables/towns.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/goods.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "player/user_towns.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/zorvik_tab_buttons.h"
#include "world/map/world_map_control_flow.h"
#include "world/menu/panel_user_info.h"
#include "world/menu/panel_world_map_main.h"

COMPONENT(PanelShamBattle)

using EnumData::GoodsType;

static constexpr int shamRanking = 7300003;
static const MyUserData& Player() { return MyUserData::instance(); }

void PanelShamBattle::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("RequestReward", &PanelShamBattle::RequestReward);
}

void PanelShamBattle::Show() {
    auto* const panel = Util::InstantiateOnUIRoot<PanelShamBattle>(PrefabsLib::shamBattlePopup(),
                                                                   {.targetName = "PanelShamBattle"});
    if (!panel) return;
    panel->ShowPanel();
    panel->m_request = panel->StartRoutine(panel->RequestShamInfos());
}

void PanelShamBattle::ShowPanelImpl() {
    PanelUserInfo::Toggle(false);
    PanelWorldMapMain::Toggle(false);
    CentralTimer::instance().AddTimer(1, {this, &PanelShamBattle::UpdateTowns});
    engine::Object* const strip = object().Find("Tabs");
    if (auto* const tabs = strip ? strip->Get<ZorvikTabButtons>() : nullptr) {
        tabs->OnTabChanged.Add({this, &PanelShamBattle::OnTabChanged});
        tabs->SelectTab("Towns");
    }
}
void PanelShamBattle::ClosePanelImpl() {
    PanelUserInfo::Toggle(true);
    PanelWorldMapMain::Toggle(true);
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Siege);
}

// A reward that waits is shown first.
engine::Routine PanelShamBattle::RequestShamInfos() {
    const Reply reply = co_await HttpRequest::SendAndWait("/sham/requestShamInfos", {});
    engine::Object* const strip = object().Find("Tabs");
    if (auto* const tabs = strip && reply.success() ? strip->Get<ZorvikTabButtons>() : nullptr)
        tabs->SelectTab(Player().info->shamReward > 0 ? "Rewards" : "Towns");
    UpdateUI();
}

void PanelShamBattle::OnTabChanged(ZorvikButton& tab) {
    m_showsRewards = tab.object().name() == "Rewards";
    CreateRows();
    UpdateUI();
}

// ---- What is shown

void PanelShamBattle::UpdateUI() {
    UpdateCommonUI();
    UpdateTowns();
    const int reward = Player().info->shamReward;
    Util::SetObjectVisible(object().Find("Reward"), m_showsRewards && reward > 0);
    Util::SetUILabel(object().Find("Reward/RightText"),
                     Util::Commify(Util::GetGoodFromReward(reward, GoodsType::Fame)));
}

void PanelShamBattle::UpdateCommonUI() {
    const UserInfo& player = *Player().info;
    Util::SetUILabel(object().Find("Score/Value"), Util::Commify(player.shamPoint));
    Util::SetUILabel(object().Find("Rate/Value"), {"{0:##0.00}%", player.shamWinningRate()});
    Util::SetUILabel(object().Find("Wins/Value"), Util::Commify(player.shamWin));
    Util::SetUILabel(object().Find("Losses/Value"), Util::Commify(player.shamLose));
    const Ranking* const ranking = PermanentData::instance().rankings[shamRanking];
    if (!ranking) return;
    const DayOfWeek day{ranking->updateDay};
    Util::SetUILabel(
        object().Find("ResetTime"),
        {"{0} {1} {2:00}:00에 초기화됩니다.",
         LocalizedText(Util::GetRankDurationString(EnumData::rankUpdateType{ranking->updateType})).Build(),
         LocalizedText(Util::GetDayOfWeekFullString(day)).Build(), ranking->updateHour});
}

void PanelShamBattle::UpdateTowns() {
    if (const Ranking* const ranking = PermanentData::instance().rankings[shamRanking])
        Util::SetUILabel(
            object().Find("RemainedResetTime"),
            {"{0} 남음",
             Util::GetRemainingTime(
                 ServerTime::GetRemainedTimeSpanTo(DayOfWeek{ranking->updateDay}, ranking->updateHour), 3)});
    int ready = 0;
    for (const int townId : Player().towns->GetMyCastleIDs()) {
        const auto& town = (*Player().towns)[townId];
        const bool isResting = town->isOnCoolTime();
        ready += !isResting;
        engine::Object* const row =
            m_showsRewards ? nullptr : object().Find("List/Scroll View/Grid/" + std::to_string(townId));
        if (!row) continue;
        Util::SetObjectVisible(row->Find("BtnStart"), !isResting);
        Util::SetObjectVisible(row->Find("CoolTime"), isResting);
        if (isResting)
            Util::SetUILabel(row->Find("CoolTime"), Util::GetRemainingTime(town->shamBattleCoolTime(), 2));
    }
    Util::SetObjectVisible(object().Find("Tabs/Towns/Count"), ready > 0);
    Util::SetUILabel(object().Find("Tabs/Towns/Count/Label"), {"{0}", ready});
}

static void Fight(int townId) {
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Sham);
    WorldMapControlFlow::instance().controlTownId = townId;
    WorldMapControlFlow::instance().ReconTownOnShamBattle();
}

void PanelShamBattle::CreateRows() {
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!grid) return;
    while (grid->childCount() > 0) grid->Child(0)->DestroyNow();
    if (m_showsRewards) {
        for (const RankingReward& tier : PermanentData::instance().rankingRewards) {
            if (tier.rankingsID != shamRanking) continue;
            engine::Object* const row = Util::InstantiateOn(PrefabsLib::shamRewardListItem(), grid);
            if (!row) continue;
            Util::SetUILabel(row->Find("Label"), {"{0} 이상", Util::Commify(tier.minVal)});
            Util::SetUILabel(row->Find("Fame"),
                             Util::Commify(Util::GetGoodFromReward(tier.reward0, GoodsType::Fame)));
        }
    } else {
        for (const int townId : Player().towns->GetMyCastleIDs()) {
            engine::Object* const row = Util::InstantiateOn(PrefabsLib::shamTownListItem(), grid,
                                                            {.targetName = std::to_string(townId)});
            if (!row) continue;
            Util::SetUILabel(row->Find("Label"), (*Player().towns)[townId]->townInfo->name);
            Util::SetButtonClick(row->Find("BtnStart"), [townId] { Fight(townId); });
        }
    }
    if (auto* const rows = grid->Get<engine::Grid>()) rows->Reposition();
}

// ---- The reward of the week before

void PanelShamBattle::RequestReward() {
    if (!m_request.IsRunning()) m_request = StartRoutine(TakeReward());
}
engine::Routine PanelShamBattle::TakeReward() {
    const Reply reply = co_await HttpRequest::SendAndWait("/sham/requestReward", {});
    if (!reply.success()) co_return;
    if (reply.body().Get("rewardID", 0) > 0) PanelPopupCenterText::Show("보상을 수령하였습니다.", 1.6f);
    co_await RequestShamInfos();
}
