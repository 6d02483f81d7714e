#pragma once

#include "data/table.h"

// A neutral ground on the world map that players occupy for an hourly yield.
struct BattleField {
    Text name;
    int id;
    int defUni;   // how many units can defend the field
    Text prefab;  // the field's sprite on the world map
    int isFlip;   // 1: mirrored
    int state;    // States id
    int cloud;
    int position_X;             // on the world map, in pixels
    int position_Y;             // on the world map, in pixels
    int battleFieldDifficulty;  // 0 to 4, shown as one star more
    int seizeTurn;              // full value of the occupation gauge in its battle
    int tacticCounts;
    int battleMap;  // BattleMaps id
    Ints tileId;    // Tiles ids, four of them
    int battleTime;
    int baseOccupation;    // shortest occupation, in seconds
    int maxOccupation;     // longest occupation, in seconds; the yield stops there
    int productionType0;   // EnumData::BattleFieldRewardType
    int productionValue0;  // for each hour
    int productionType1;   // a second yield
    int productionValue1;
    Text npcName;  // the name shown on the world map
    int npcRank, npcUnitLv, type0, reward0;
    COLUMNS(name, id, defUni, prefab, isFlip, state, cloud, position_X, position_Y, battleFieldDifficulty,
            seizeTurn, tacticCounts, battleMap, tileId, battleTime, baseOccupation, maxOccupation,
            productionType0, productionValue0, productionType1, productionValue1, npcName, npcRank, npcUnitLv,
            type0, reward0)
};

// The places in a group when the player's defence of a battle field is arranged by itself.
struct BattleFieldNpcGroup {
    Text name;
    int id;
    int battleFieldId;  // BattleFields id
    int bfGroup;        // 0 to 5
    int unitPosition1;  // cell within the group's rectangle, row by row
    int type1;          // the kind of unit for the place, EnumData::BattleFieldUnitType
    int unitPosition2, type2, unitPosition3, type3, unitPosition4, type4, unitPosition5, type5;
    COLUMNS(name, id, battleFieldId, bfGroup, unitPosition1, type1, unitPosition2, type2, unitPosition3,
            type3, unitPosition4, type4, unitPosition5, type5)
};

// The groups of the player's defence of a battle field.
struct BattleFieldNpcGroupType {
    Text name;
    int id;
    int battleFieldId;  // BattleFields id
    int bfGroup0;       // 0: the group stays empty
    int bfGroup1, bfGroup2, bfGroup3, bfGroup4, bfGroup5;
    int bfGroupTile_0;  // Tiles id: who defends well there comes first
    int bfGroupTile_1, bfGroupTile_2, bfGroupTile_3, bfGroupTile_4, bfGroupTile_5;
    COLUMNS(name, id, battleFieldId, bfGroup0, bfGroup1, bfGroup2, bfGroup3, bfGroup4, bfGroup5,
            bfGroupTile_0, bfGroupTile_1, bfGroupTile_2, bfGroupTile_3, bfGroupTile_4, bfGroupTile_5)
};

struct BattleFieldNpcUnit {
    Text name;
    int id, type, unit_id, weapon_tr, armor_tr, kit_tr, passive1, passive2, passive3;
    COLUMNS(name, id, type, unit_id, weapon_tr, armor_tr, kit_tr, passive1, passive2, passive3)
};
