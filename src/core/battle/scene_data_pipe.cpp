/*
 * Swaps in the settings of the next battle, finds its turn limit, clears leftovers and answers
 * what the classic scenario shuts off. Both ways to change the mode store it before they raise the
 * event, so listeners already read the new one.
 */
#include "core/battle/scene_data_pipe.h"

#include "core/battle/running_battle.h"
#include "core/loaded_scene_check_util.h"
#include "data/tables/battle_maps.h"

using EnumData::BattleMode;

ComingBattle SceneDataPipe::Prepare(ComingBattle next) {
    // Only the ComingBattle part is exchanged; afterwards next holds the former settings, so
    // next.mode below is the old mode.
    std::swap(static_cast<ComingBattle&>(*this), next);
    if (next.mode != mode) OnBattleModeChanged.Raise();
    return next;
}

void SceneDataPipe::SetBattleMode(BattleMode next) {
    if (std::exchange(mode, next) != next) OnBattleModeChanged.Raise();
}

// ---- The place and the object of the battle

int SceneDataPipe::GetBattleLimitTurn() const {
    // In the battle scene extended turns count too: a limit of 20 with 5 more gives 25.
    if (LoadedSceneCheckUtil::isBattleMap()) return runningBattle.turnLimitation();
    const BattleMap* const row = Rows<BattleMap>()[battlemapID];
    return row ? row->turn : 0;
}

// ---- Clearing the data between battles

void SceneDataPipe::ClearInfo(bool restart) {
    isLoadedBattle = isRestartBattle = false;
    battleSrl = 0;
    battleRewardItems.clear();
    if (restart) return;
    pickedUnitSrls.Clear();
    spawnInfos.clear();
    for (auto* const units : {&pickedByScenarioEventUnits, &bannedByScenarioEventUnits, &deadUnits})
        units->clear();
}

bool SceneDataPipe::CanUseTech(int techId) const {
    return !isScenarioClassicMode() || !techIDsToRestrict.contains(techId);
}
bool SceneDataPipe::CanUseTreasure(EnumData::TreasureType treasureType, Zorvik::UnitSide unitSide) const {
    // A treasure is refused only if both its side and its type are listed, so one empty set lifts
    // the whole restriction.
    return !isScenarioClassicMode() || !treasureFilterUnitSideRestriction.contains(unitSide) ||
           !treasureFilterTypeRestriction.contains(treasureType);
}
bool SceneDataPipe::CanUseRune(Zorvik::UnitSide unitSide) const {
    return !isScenarioClassicMode() || !runeFilterUnitSideRestriction.contains(unitSide);
}
