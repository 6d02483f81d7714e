// Rules of the classic scenario: all heroes fight at one level, without research and some treasures.
#include "core/battle/scene_data_pipe.h"
#include "core/restart.h"
#include "core/zorvik_load_indicator.h"
#include "data/march_price.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"

// The constant exists so that the step is registered while the program starts. Classic mode
// outlasts a change of scene only if both conditions hold: going to Duel from a scenario keeps it,
// going to Duel in a raid ends it.
static const bool leavesWithTheScene = Steps<SceneStep>::Fill(SceneStep::leaveClassicMode, [] {
    const std::string& to = ZorvikLoadIndicator::ActiveSceneName;
    const bool leadsOn = to == "BattleMap" || to == "ScenarioMap" || to == "Duel";
    const bool canDictateLevels = TheBattle().isScenarioMode() || TheBattle().isArenaMode();
    if (!leadsOn || !canDictateLevels) TheBattle().ResetScenarioClassicMode(true);
});
// A restart drops the restrictions but doesn't touch the heroes, unlike a change of scene.
static const bool leavesWithARestart = Steps<RestartStep>::Fill(
    RestartStep::leaveClassicMode, [] { TheBattle().ResetScenarioClassicMode(false); });

void SceneDataPipe::SetScenarioClassicMode() {
    using enum EnumData::TreasureType;
    if (!isScenarioClassicMode()) return;
    treasureFilterTypeRestriction = {NA, MULTIPLAY1, MULTIPLAY2, HERO_OWNED};
    treasureFilterUnitSideRestriction = runeFilterUnitSideRestriction = {Zorvik::UnitSide::OWN};
    // The range holds 28 ids, and the two erased below leave 26 restricted. Whoever widens the
    // range must keep these two exceptions after the loop.
    for (int id = 2500004; id <= 2500031; ++id) techIDsToRestrict.insert(id);
    techIDsToRestrict.erase(2500021);
    techIDsToRestrict.erase(2500022);

    const int level = Util::GetClassicLevel(scenarioId);
    // Without a level of its own the scenario still has the restrictions set above, but the heroes
    // keep their levels and filters.
    if (level == 0) return;
    defaultUnitCustomLevel = level;
    for (const auto& unit : *Mine().units) {
        unit->SetCustomLevelMode(defaultUnitCustomLevel);
        unit->SetCustomTreasureFilterMode();
        unit->SetCustomRuneFilterMode();
    }
}

// Undoes SetScenarioClassicMode, so whatever is added there has to be taken back here. It can be
// called when classic mode was never set.
void SceneDataPipe::ResetScenarioClassicMode(bool resetUnits) {
    treasureFilterTypeRestriction.clear();
    treasureFilterUnitSideRestriction.clear();
    runeFilterUnitSideRestriction.clear();
    techIDsToRestrict.clear();
    defaultUnitCustomLevel = 0;
    if (!resetUnits) return;
    for (const auto& unit : *Mine().units) {
        unit->ResetCustomLevelMode();
        unit->SetCustomTreasureFilterMode(false);
        unit->SetCustomRuneFilterMode(false);
    }
}
