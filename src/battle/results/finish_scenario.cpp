/*
 * Reports a scenario battle, shows its rewards and works out which scenario follows. ShowFinish
 * starts SendScenarioBattleEnd, and a successful reply goes through OnProcessBattleEnd to
 * OnPostEffect. CanPlayNextScenario doesn't just answer: it also stores
 * TheBattle().nextScenarioId, on which GoToChart and GoToNextScenario rely. Both of these tell the
 * server of that scenario first and change the scene only when it has agreed.
 */
#include "battle/results/finish_scenario.h"

#include "battle/field/battle_missions.h"
#include "battle/flow/control_flow.h"
#include "battle/results/finish_user_profile_exp.h"
#include "core/back_button.h"
#include "core/battle/scene_data_pipe.h"
#include "core/game_time.h"
#include "core/rounding.h"
#include "data/tables/items.h"
#include "data/tables/missions.h"
#include "data/tables/story.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "guild/missions/guild_missions.h"
#include "modes/pedlar_state_manager.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"
#include "world/storybook/need_unit_cond_checker.h"

COMPONENT(FinishScenario)

using EnumData::ScenarioModeLevel;

void FinishScenario::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("GoToNextScenario", &FinishScenario::GoToNextScenario);
    type.Operation("GoToChart", &FinishScenario::GoToChart);
}

void FinishScenario::UpdatePanelUI() {
    FinishBase::UpdatePanelUI();
    // Outside the scenario mode the food shown for a replay is 0.
    ShowReplayFood(TheBattle().isScenarioMode() ? GetReplayFood() : 0);
}

void FinishScenario::ShowFinish() {
    FinishBase::ShowFinish();
    BattleMissions& missions = BattleMissions::instance();
    // Both mission updates must come before GetVictoryGrade below, or the server would get a grade
    // that leaves them out.
    if (isWin()) missions.UpdateKillAllMission();
    missions.UpdateNoConsumablesMission(nullptr);
    // This is the grade on record from before the report. Without a record nothing is shown here.
    if (const auto& record = (*Mine().scenarios)[TheBattle().scenarioId])
        ShowVictoryGrade(record->GetVictoryGrade(TheBattle().scenarioModeLevel));
    StartRoutine(SendScenarioBattleEnd(missions.GetVictoryGrade()));
}

// ---- The report to the server

engine::Routine FinishScenario::SendScenarioBattleEnd(int victoryGrade) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/battle/scenarioBattleEnd", {{"scenarioId", TheBattle().scenarioId},
                                      {"isWin", isWin()},
                                      {"victoryGrade", victoryGrade},
                                      {"modeLevel", ToInt(TheBattle().scenarioModeLevel)},
                                      {"battlePlayTime", RoundToInt(runningBattle.used.battlePlayTime)},
                                      {"battleStartDateTime", TheBattle().battleStartDateTime},
                                      {"lockScenarioIds", TheBattle().lockScenarioIds},
                                      {"data", PrepareBattleResult(isWin(), false, false)},
                                      {"gainedItems", EventScenario::instance().SerializeGainedRewards()}});
    if (reply.success())
        OnProcessBattleEnd(reply);
    else
        co_await ShowResultFail(reply);
}

void FinishScenario::OnProcessBattleEnd(const Reply& reply) {
    // Comes before TakeResult, which closes the battle, because the guild report still reads the
    // picked heroes and the missions.
    if (isWin()) ReportVictory();
    const int addUserExp = TakeResult(reply, [&] {
        const JsonObject body = reply.body();
        UpdateGoods(body);
        SetRewardsGainedInThisBattle(reply.packet().Array("gainedItemsInBattle"));
        pedlarStoreOpened = body.Get("pedlarStoreOpened", false);
        UpdateRewardUI(body.Get("victoryGrade", 0), RewardInfo::Deserialize(body.Object("sealRewardItems")),
                       object().Find("Item/Scroll View/Grid"), true);
    });
    if (isWin()) GoOnWithStory();
    // The first end of a storybook opens its hard mode, which the chart of its scenarios tells.
    if (std::exchange(TheBattle().storybookFirstEndingId, 0) == 0) TheBattle().InitStoryBookFirstEnding();
    CommonMissionsDistribution::CheckMissions();
    StartRoutine(OnPostEffect(addUserExp));
}

// Treasures of tier 0 are ordinary, and don't count for the guild.
static bool CarriesTreasure(const UserUnit& hero) {
    // Each pair holds the number and the item of one slot. Number 0 is an empty slot and is passed
    // over. A number whose item can't be found counts as a treasure, so a doubtful case doesn't
    // fulfil the mission. A weapon of tier 0 with a kit of tier 2 gives true.
    for (const auto& [srl, item] : {std::pair(hero.weaponTre(), hero.weaponTreItem()),
                                    {hero.armorTre(), hero.armorTreItem()},
                                    {hero.kitTre(), hero.kitTreItem()}})
        if (srl != 0 && (!item || item->itemInfo->tier != 0)) return true;
    return false;
}
// Both updates are marked Manually, so that ReportVictory can send them together with one Flush.
static void ReportToGuild() {
    using enum EnumData::GuildMissionCheckType;
    // The guild counts levels one higher than the enum: value 0 is reported as 1.
    const int level = ToInt(TheBattle().scenarioModeLevel) + 1;
    const BattleMissions& missions = BattleMissions::instance();
    const int grade = missions.GetVictoryGrade();
    const auto heroes = TheBattle().GetPickedUserUnits();
    // When fewer heroes are found than were picked, nobody can tell what the missing ones carried,
    // so nothing is reported. Five picked and four found is such a case, and so is an empty list.
    if (!heroes.empty() && std::ssize(heroes) == std::ssize(TheBattle().pickedUnitSrls) &&
        std::ranges::none_of(heroes, [](const UserUnit* hero) { return CarriesTreasure(*hero); }))
        GuildMissions::OnUpdateMission(VICTORY_SCENARIO_NO_TREASURE, 1, GuildMissions::FlushType::Manually,
                                       {level, TheBattle().scenarioId, grade});
    // The fourth mission may be absent, and it counts only together with the full grade of 3. The
    // last value sent is the mission's row id, where the update above sends the grade.
    const BattleMission* const fourth = missions.mission4th();
    if (grade == 3 && fourth && fourth->IsSucceed())
        GuildMissions::OnUpdateMission(VICTORY_SCENARIO_4TH_STAMP, 1, GuildMissions::FlushType::Manually,
                                       {level, TheBattle().scenarioId, fourth->row->id});
}

void FinishScenario::ReportVictory() const {
    using enum EnumData::AchievementCheckType;
    const MyUserData& mine = Mine();
    const UserScenarios& scenarios = *mine.scenarios;
    const ScenarioModeLevel level = TheBattle().scenarioModeLevel;
    // The level picks the achievement, its mode number and the count that belongs to it: Hard
    // gives 2 and Classic 3. Any other level is counted as normal, with 1.
    const auto [victory, mode, victories] =
        level == ScenarioModeLevel::Hard
            ? std::tuple(VICTORY_SCENARIO_HARD, 2, scenarios.ScenarioHardVictoryCount())
        : level == ScenarioModeLevel::Classic
            ? std::tuple(VICTORY_SCENARIO_CLASSIC, 3, scenarios.ScenarioClassicVictoryCount())
            : std::tuple(VICTORY_SCENARIO_NORMAL, 1, scenarios.ScenarioNormalVictoryCount());
    UserAchievements& achievements = *mine.achievements;
    achievements.OnUpdateAchievement(VICTORY_SCENARIO, 0, 1);
    achievements.OnUpdateAchievement(VICTORY_SPECIFIC_MAP, TheBattle().battlemapID, 1);
    achievements.OnUpdateAchievement(victory, TheBattle().scenarioId, 1);
    // The calls above pass 1 for this victory. The two with true at the end pass a total taken
    // from the player's scenarios instead.
    achievements.OnUpdateAchievement(GET_SEAL, mode, scenarios.GetAllAchievedGradesCount(level), true);
    achievements.OnUpdateAchievement(SCENARIO_VICTORY, mode, victories, true);
    mine.commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::RELATION_SCENARIO_CLEAR,
                                               TheBattle().scenarioId, 1);
    ReportToGuild();
    // Needed because ReportToGuild leaves its updates unsent.
    GuildMissions::Flush();
}

// A scenario that was won has no story left to go on with, and the chart of scenarios opens with the next
// one.
void FinishScenario::GoOnWithStory() const {
    engine::Preferences& stored = engine::Stored();
    const std::string story = Util::GetScenarioSaveKey();
    // The underscore keeps ids apart: after winning scenario 12, a story saved as "12_..." is
    // cleared, while one beginning with "120_" stays.
    if (stored.GetText(story, "").starts_with(Format("{0}_", TheBattle().scenarioId)))
        stored.SetText(story, "");
    // This call also sets nextScenarioId, so it has to come before the id is read. When it returns
    // true, the record of the next scenario exists, which the lookup below needs.
    if (!CanPlayNextScenario()) return;
    const int next = TheBattle().nextScenarioId;
    const ScenarioModeLevel level = TheBattle().scenarioModeLevel;
    const UserScenarios& scenarios = *Mine().scenarios;
    // The chart moves on only to a scenario not yet won at this level. Replaying an old one
    // therefore doesn't pull the stored place back.
    if (scenarios[next]->GetVictoryCount(level) == 0 && scenarios.CanPlayScenarioNew(next, level))
        stored.SetInt(Util::GetLastPlayScenarioSaveKey(), next);
}

engine::Routine FinishScenario::OnPostEffect(int addUserExp) {
    if (isWin()) ShowStampingEffect();
    // The experience comes in with the bottom menu, and WaitForCelebrations below waits for what
    // it leads to.
    OnAppearBottomMenu(addUserExp);
    // A celebration takes the taps until it is over.
    if (!FinishUserProfileExp::willLevelUp) SetButtonsEnable(true);
    co_await WaitForCelebrations();
    co_await PedlarStateManager::CheckPedlarConditionAndProcess();
    co_await ShowPedlarInstanceEffect();
    // After a level-up this is the first time the buttons open. Otherwise they are already open,
    // and the call only works out the next scenario afresh.
    SetButtonsEnable(true);
}

// ---- Leaving the screen

// The first of the next scenarios that no script has shut; if none is left, still the first.
static int GetAvailableNextScenarioId(const Scenario& scenario) {
    const auto& branches = scenario.nextScenario;
    // The list may be shorter than the branches; a branch without an entry counts as open. With
    // branches 5 and 6 and a single entry that is true, 5 is shut and 6 is taken if it is
    // available.
    const auto& blocked = TheBattle().scenarioBlock;
    for (int i = 0; i < std::ssize(branches); ++i)
        if (!(i < std::ssize(blocked) && blocked[static_cast<std::size_t>(i)]) &&
            Util::IsAvailableScenario(branches[i], TheBattle().scenarioModeLevel))
            return branches[i];
    // 0 means that the story has no next scenario. A shut first branch is still returned, and
    // whether it can be played is for CanPlayNextScenario to decide.
    return branches.empty() ? 0 : branches[0];
}

bool FinishScenario::CanPlayNextScenario() const {
    const auto& scenarios = Rows<Scenario>();
    const Scenario* const current = scenarios[TheBattle().scenarioId];
    // After a defeat the next scenario is the one just fought, so GoToChart reports that one to
    // the server. The id is stored even when the answer below is false.
    TheBattle().nextScenarioId =
        isWin() ? (current ? GetAvailableNextScenarioId(*current) : 0) : TheBattle().scenarioId;
    const Scenario* const next = scenarios[TheBattle().nextScenarioId];
    if (!isWin() || !TheBattle().isScenarioMode() || !next || !(*Mine().scenarios)[next->id]) return false;
    // A date that can't be read becomes MinValue, which is always past, so the scenario counts as
    // open. MaxValue is let through as well and doesn't mean "never". Any other date is compared
    // with the server's time in GMT.
    const DateTime openDate = DateTime::Parse(next->openDate).value_or(DateTime::MinValue);
    return (openDate == DateTime::MaxValue || openDate <= Util::GetGMTTime(ServerTime::Now())) &&
           XmlImporter::CheckEventScipt(next->eventScript);
}

void FinishScenario::SetButtonsEnable(bool isEnable) const {
    for (const char* const name : {"BtnFlowChart", "BtnReplay", "BtnGoWorld"})
        Util::SetButtonEnable(object().Find("BottomMenu/" + std::string(name)), isEnable);
    // CanPlayNextScenario stands first on purpose: it runs even when isEnable is false and so
    // keeps nextScenarioId up to date. With the operands swapped, shutting the buttons would skip
    // it.
    Util::SetButtonEnable(object().Find("BottomMenu/BtnPlay"), CanPlayNextScenario() && isEnable);
}

void FinishScenario::RestartBattle() {
    // Has to be settled before the base class begins the battle again.
    TheBattle().SetScenarioClassicMode();
    FinishBase::RestartBattle();
}

void FinishScenario::GoToChart() { StartRoutine(SendSetRecentScenario("StageSelect", true)); }

void FinishScenario::GoToNextScenario() {
    const auto missing = NeedUnitCondChecker::GetMissingUnitIds(
        NeedUnitCondChecker::GetNeedUnitIdsFromScenario(TheBattle().nextScenarioId));
    // Checked before anything in TheBattle() is touched, so the player can be sent to the chart
    // with the state unchanged.
    if (!missing.empty()) {
        PanelPopup1BtnConfirm::ShowPopup(
            "필수 장수 부족",
            {"{0}\n{1}", "다음 장수가 없어 진행할 수 없습니다. 연대기로 이동합니다.",
             NeedUnitCondChecker::GetNames(missing)},
            {.onConfirm = {this, &FinishScenario::GoToChart}});
        return;
    }
    // SetScenarioClassicMode takes no argument, so the next id is put in place just for the call.
    // Going from 10 to 11, scenarioId is 11 during the call and 10 again afterwards, until the
    // server has agreed.
    const int current = std::exchange(TheBattle().scenarioId, TheBattle().nextScenarioId);
    TheBattle().SetScenarioClassicMode();
    TheBattle().scenarioId = current;
    StartRoutine(SendSetRecentScenario("ScenarioMap", false));
}

// The scene name is taken by value because the routine outlives the call: a reference to the
// caller's temporary would dangle after the wait.
engine::Routine FinishScenario::SendSetRecentScenario(std::string goSceneName, bool autoDestroy) {
    // Copied before the wait, so that the id sent and the id stored afterwards are the same.
    const int next = TheBattle().nextScenarioId;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/scenario/SetRecentScenario", {{"scenarioId", next}});
    // On failure scenarioId stays as it was and the player remains on this screen.
    if (!reply.success()) co_return;
    TheBattle().scenarioId = next;
    TheBattle().ClearInfo(false);
    ChangeScene(goSceneName, autoDestroy);
}
