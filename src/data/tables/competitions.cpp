#include "data/tables/competitions.h"

#include "data/permanent_data.h"

const CompetitionMode* PermanentDataUtil::GetCompetitionModeByBattleMapId(int mapId) {
    return Tables().competitionModes.First(
        [&](const CompetitionMode& mode) { return mode.battleMap.Contains(mapId); });
}

EnumData::BattleMode PermanentDataUtil::GetCompetitionBattleModeByBattleMapId(int mapId) {
    constexpr int brawlMode = 14000002;
    const CompetitionMode* const mode = GetCompetitionModeByBattleMapId(mapId);
    return mode && mode->id == brawlMode ? EnumData::BattleMode::Competition_Brawl
                                         : EnumData::BattleMode::Competition_Annihilation;
}
