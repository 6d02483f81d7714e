/*
 * Answers from the tables which passives the running battle's mode bars and which maps are of a
 * given type.
 */
#include "data/tables/battle_maps.h"

#include "core/battle/scene_data_pipe.h"

bool PermanentDataUtil::IsBlacklistPassive(int spAction) {
    const EnumData::BattleMode battleMode = TheBattle().battleMode();
    // Rows are found by the mode's number; a mode without one bars nothing.
    const GameModeRule* const rule = Rows<GameModeRule>()[ToInt(battleMode)];
    return rule && rule->blackListPassive.Contains(spAction);
}

std::vector<int> PermanentDataUtil::GetBattleMapsByMode(EnumData::BattleMapType mapType) {
    std::vector<int> ids;
    for (const BattleMap& map : Rows<BattleMap>())
        if (map.mapType == ToInt(mapType)) ids.push_back(map.id);
    return ids;
}
