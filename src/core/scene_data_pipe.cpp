#include "core/scene_data_pipe.h"

using EnumData::BattleMode;

void SceneDataPipe::SetBattleMode(BattleMode mode) {
    if (std::exchange(m_battleMode, mode) != mode) OnBattleModeChanged.Raise();
}

bool SceneDataPipe::isMultiplayMode() const {
    return m_battleMode == BattleMode::Competition_Annihilation ||
           m_battleMode == BattleMode::Competition_Brawl;
}

bool SceneDataPipe::CanUseTech(int techId) const {
    return !isScenarioClassicMode() || !techIDsToRestrict.contains(techId);
}
bool SceneDataPipe::CanUseTreasure(EnumData::TreasureType treasureType, Zorvik::UnitSide unitSide) const {
    return !isScenarioClassicMode() || !treasureFilterUnitSideRestriction.contains(unitSide) ||
           !treasureFilterTypeRestriction.contains(treasureType);
}
bool SceneDataPipe::CanUseRune(Zorvik::UnitSide unitSide) const {
    return !isScenarioClassicMode() || !runeFilterUnitSideRestriction.contains(unitSide);
}
