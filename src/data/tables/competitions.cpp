/*
 * Finds the competition mode whose map list holds a map, and derives the battle mode from it.
 */
#include "data/tables/competitions.h"

const CompetitionMode* PermanentDataUtil::GetCompetitionModeByBattleMapId(int mapId) {
    return Rows<CompetitionMode>().First(
        [&](const CompetitionMode& mode) { return mode.battleMap.Contains(mapId); });
}

EnumData::BattleMode PermanentDataUtil::GetCompetitionBattleModeByBattleMapId(int mapId) {
    constexpr int brawlMode = 14000002;
    const CompetitionMode* const mode = GetCompetitionModeByBattleMapId(mapId);
    // A map that no mode lists counts as annihilation, as does every mode but 14000002.
    return mode && mode->id == brawlMode ? EnumData::BattleMode::Competition_Brawl
                                         : EnumData::BattleMode::Competition_Annihilation;
}
