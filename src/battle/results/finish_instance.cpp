/*
 * Judges the missions of an instance battle, reports the outcome to the server and shows what the
 * reply brings. ShowFinish looks up the instance and starts SendInstanceBattleEnd. A successful
 * reply goes through OnProcessBattleEnd, where ShowResult reads it, to OnPostEffect, which plays
 * the effects one after another and opens the buttons last. All of these rely on m_instance, which
 * ShowFinish has to set first.
 */
#include "battle/results/finish_instance.h"

#include "battle/field/battle_missions.h"
#include "battle/units/troop_man.h"
#include "core/back_button.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/rounding.h"
#include "data/tables/instances.h"
#include "data/tables/relations.h"
#include "data/tables/towns.h"
#include "modes/instances/instance_missions.h"
#include "modes/instances/instance_run.h"
#include "modes/instances/instance_run_popups.h"
#include "modes/pedlar_state_manager.h"
#include "net/plugin_manager.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_relations.h"
#include "script/event_scenario.h"
#include "ui/widget_util.h"
#include "world/court/panel_select_mayor.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(FinishInstance)

void FinishInstance::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("Close", &FinishInstance::Close);
}

void FinishInstance::UpdatePanelUI() {
    FinishBase::UpdatePanelUI();
    ShowReplayFood(GetReplayFood());
}
void FinishInstance::SetButtonsEnable(bool isEnable) const {
    for (const char* const name : {"BtnClose", "BtnReplay", "BtnGoWorld"})
        Util::SetButtonEnable(object().Find("BottomMenu/" + std::string(name)), isEnable);
}

// The instance may stand for a castle, which then falls to the player.
static const Town* CastleOf(const Instance& instance) {
    // The town is looked up only for Override entries. Null stands both for no town and for a town
    // of another type, so callers need a single test.
    const Town* const town =
        instance.entry == ToInt(EnumData::InstanceEntry::Override) ? Rows<Town>()[instance.town] : nullptr;
    return town && town->type == 0 ? town : nullptr;
}
static bool IsOwn(int townId) {
    // A town without an entry among the player's towns counts as not owned.
    const auto& town = (*Mine().towns)[townId];
    return town && town->IsOwnTerritory();
}

void FinishInstance::ShowFinish() {
    FinishBase::ShowFinish();
    m_instance = Rows<Instance>()[WorldMapControlFlow::instance().controlInstanceId];
    // Without a row there is nothing to report, and the steps below need the instance, so the
    // screen leaves at once.
    if (!m_instance) return GoToWorldMap();
    // Noted before the report goes out. OnPostEffect compares it with the ownership after the
    // reply, to tell a castle just taken from one the player already held.
    m_wasOwnTerritory = IsOwn(m_instance->town);
    Util::SetObjectVisible(object().Find("BottomMenu/BtnReplay"), !isWin());

    BattleMissions& missions = BattleMissions::instance();
    // The missions are brought up to date before GetVictoryGrade is read, since that grade goes
    // both to the achievements and to the server.
    if (isWin()) missions.UpdateKillAllMission();
    missions.UpdateNoConsumablesMission(nullptr);
    ShowVictoryGrade(TheBattle().oldInstanceStamp);
    if (isWin()) ReportVictory(missions.GetVictoryGrade());
    StartRoutine(SendInstanceBattleEnd(missions.GetVictoryGrade()));
}

// Runs before the server has answered, so these counts are made whether or not the report is then
// taken.
void FinishInstance::ReportVictory(int grade) const {
    const MyUserData& mine = Mine();
    InstanceMissions::CountVictory(*m_instance);
    mine.achievements->OnUpdateAchievement(EnumData::AchievementCheckType::GET_SPECIFIC_SEAL, grade, 1);
    const auto hasFought = [](int unitId) {
        return TroopMan::instance().GetUnitID2Unit(unitId, "", Zorvik::UnitSide::OWN) != nullptr;
    };
    // A relation counts only when each of its heroes is found among the player's own units in this
    // battle. With heroes 3 and 7, fielding 3 alone isn't enough.
    for (const int id : mine.unitRelations->GetNotCompletedList())
        if (const RelationList* const relation = Rows<RelationList>()[id];
            relation && std::ranges::all_of(relation->unitId, hasFought))
            mine.commonMissions->OnUpdateCommonMission(
                EnumData::CommonMissionCheckType::RELATION_INSTANCE_CLEAR, id, 1);
}

// ---- The report to the server

engine::Routine FinishInstance::SendInstanceBattleEnd(int victoryGrade) {
    const Town* const castle = CastleOf(*m_instance);
    // The id is 0 both when the instance isn't a castle and when nobody is free. m_mayor then
    // keeps its default unless the decks have an entry for 0.
    const int mayor = castle ? GetTemporaryMayorUnitID(castle->id) : 0;
    if (const auto& defender = (*Mine().defenseDecks)[mayor]) m_mayor = *defender;
    // Injuries are set here, whereas a scenario or a relation battle passes false for them.
    const std::string result = PrepareBattleResult(isWin(), true, false);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/instance/instanceBattleEnd", {{"instID", m_instance->id},
                                        {"mayorUnitID", mayor},
                                        {"isWin", isWin()},
                                        {"stamp", victoryGrade},
                                        {"battlePlayTime", RoundToInt(runningBattle.used.battlePlayTime)},
                                        {"battleStartDateTime", TheBattle().battleStartDateTime},
                                        {"data", result},
                                        {"gainedItems", EventScenario::instance().SerializeGainedRewards()}});
    if (reply.success()) co_return OnProcessBattleEnd(reply);
    // The run is stopped before the failure is shown, as it can't go on from a battle that the
    // server hasn't taken.
    if (InstanceRun::IsOn()) InstanceRun::instance().Stop();
    co_await ShowResultFail(reply);
}

void FinishInstance::OnProcessBattleEnd(const Reply& reply) {
    if (!isWin()) InstanceRun::BattleLost();
    // ShowResult fills m_isStateLost and pedlarStoreOpened, so OnPostEffect starts only after
    // TakeResult has returned.
    const int addUserExp = TakeResult(reply, [&] { ShowResult(reply); });
    CommonMissionsDistribution::CheckMissions();
    StartRoutine(OnPostEffect(addUserExp));
}
void FinishInstance::ShowResult(const Reply& reply) {
    const JsonObject body = reply.body();
    Util::SetObjectVisible(object().Find("Bonus"), body.Get("isBonus", false));
    UpdateGoods(body);
    SetRewardsGainedInThisBattle(reply.packet().Array("gainedItemsInBattle"));
    // A won normal instance with state 3 and stateConquered false sets this. A reply without the
    // field counts as conquered, and so does state 0.
    m_isStateLost = isWin() && EnumData::EventType{m_instance->eventType} == EnumData::EventType::Normal &&
                    m_instance->state > 0 && !body.Get("stateConquered", true);
    pedlarStoreOpened = body.Get("pedlarStoreOpened", false);
    // The limit is replaced only when the reply carries one; otherwise the earlier value stays.
    if (pedlarStoreOpened && body.Find("packManLimitTime"))
        PedlarStateManager::packManShopLimit = body.Get("packManLimitTime", DateTime::MinValue);
    UpdateRewardUI(body.Get("victoryGrade", 0), RewardInfo::Deserialize(body.Object("sealRewardItems")),
                   object().Find("Item/Scroll View/Grid"), true);
}

engine::Routine FinishInstance::OnPostEffect(int addUserExp) {
    if (isWin()) ShowStampingEffect();
    co_await ShowCelebrations(addUserExp);
    const Town* const castle = CastleOf(*m_instance);
    if (isWin() && castle && !m_wasOwnTerritory && IsOwn(castle->id)) {
        // Show is handed only the proposed mayor, so the town is set beforehand.
        ActingTownId() = castle->id;
        PanelSelectMayor::Show(m_mayor);
        co_await WaitForConquest();
    }
    if (m_isStateLost) co_await InstanceRun::StateLost(m_instance->state);
    co_await PedlarStateManager::CheckPedlarConditionAndProcess();
    co_await ShowPedlarInstanceEffect();
    SetButtonsEnable(true);
    // During a run the screen closes itself once the popup has gone; otherwise the player leaves
    // by a button.
    co_await engine::While(InstanceRunCover::IsPopupOn);
    if (InstanceRun::IsOn()) Close();
}

// Instances of the tutorial are entered from the world map, and lead back there.
void FinishInstance::Close() {
    // m_instance is still null when ShowFinish found no row; such a screen is left like an
    // ordinary instance.
    if (m_instance && EnumData::EventType{m_instance->eventType} == EnumData::EventType::Tutorial)
        GoToWorldMap();
    else
        LeaveBattle("Instance", false);
}
