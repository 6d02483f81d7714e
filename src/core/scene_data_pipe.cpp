#include "core/scene_data_pipe.h"

#include "data/permanent_data.h"
#include "data/tables/battle_maps.h"
#include "player/my_user_data.h"
#include "player/opponent_user_data.h"
#include "player/user_towns.h"
#include "world/world_map_control_flow.h"

using EnumData::BattleMode;

void SceneDataPipe::SetBattleMode(BattleMode mode) {
    if (std::exchange(m_battleMode, mode) != mode) OnBattleModeChanged.Raise();
}

bool SceneDataPipe::isMultiplayMode() const {
    return m_battleMode == BattleMode::Competition_Annihilation ||
           m_battleMode == BattleMode::Competition_Brawl;
}

std::string SceneDataPipe::GetPickedUnitSrlsString() const { return NOT_BUILT("whom the player sends"); }

bool SceneDataPipe::isBattleSave() const {
    const GameModeRule* const rule = PermanentData::instance().gameModeRules[ToInt(m_battleMode)];
    if (m_battleMode == BattleMode::Raid) NOT_BUILT("which raids are a guild's: their battles are not kept");
    return rule && rule->canContinue == 1 && !isMultiplayMode();
}
void SceneDataPipe::WriteInvariants(OptimizedBinaryWriter&) const {
    NOT_BUILT("what a battle was begun with");
}
bool SceneDataPipe::ReadInvariants(OptimizedBinaryReader&) {
    return NOT_BUILT("what a battle was begun with");
}
std::string SceneDataPipe::ReadSavedAuthId(OptimizedBinaryReader&) { return NOT_BUILT("whose a battle is"); }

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

void SceneDataPipe::SetOpponentTown() {
    const int townId = WorldMapControlFlow::instance().controlTownId;
    const OpponentUserData& opponent = OpponentUserData::instance();
    const UserTowns& towns = *opponent.towns;
    const std::uint64_t uid = opponent.info->uid;
    const auto isOpponents = [uid](const UserTown& town) { return town.owner() == uid; };
    opponentTown = towns[townId];
    if (!opponentTown || !isOpponents(*opponentTown)) opponentTown = towns.GetCapital();
    if (!opponentTown) opponentTown = towns.First(isOpponents);
    if (!opponentTown && !towns.empty()) opponentTown = *towns.begin();

    const auto& known = (*MyUserData::instance().towns)[townId];
    if (m_battleMode == BattleMode::Siege && known && opponentTown)
        known->mayorUnitId = opponentTown->mayorUnitId;
}
