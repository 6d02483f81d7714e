#pragma once

#include "data/columns.h"

// A neutral ground on the world map that players occupy for an hourly yield.
struct BattleField {
    Text name;  // the field's name in the area information panel
    int id;
    int defUni;   // number of defence units the field takes in all
    Text prefab;  // sprite name of the field's world-map icon
    int isFlip;   // 1: the icon is mirrored left to right
    int state;    // the province (States id) the field lies in
    int cloud;
    int position_X;  // horizontal position of the icon on the world map, in pixels of the world map
    int position_Y;  // vertical position of the icon on the world map, in pixels of the world map
    int battleFieldDifficulty;  // difficulty shown as five stars in the area information panel
    int seizeTurn;              // full value of the occupation gauge of a battle-field battle
    int tacticCounts;
    int battleMap;  // the battle map (BattleMaps id) fought on when the field is reconnoitred
    Ints tileId;    // the field's terrain tiles (Tiles ids)
    int battleTime;
    int baseOccupation;    // shortest occupation, in seconds; the field's rule text shows it in minutes
    int maxOccupation;     // longest occupation, in seconds; the rule text shows it in hours
    int productionType0;   // first product of the field, EnumData::BattleFieldRewardType
    int productionValue0;  // amount of the first product per hour of occupation
    int productionType1;   // second product, as productionType0
    int productionValue1;  // amount of the second product per hour, as productionValue0
    Text npcName;          // the field's display name
    int npcRank, npcUnitLv, type0, reward0;
    COLUMNS(name, id, defUni, prefab, isFlip, state, cloud, position_X, position_Y, battleFieldDifficulty,
            seizeTurn, tacticCounts, battleMap, tileId, battleTime, baseOccupation, maxOccupation,
            productionType0, productionValue0, productionType1, productionValue1, npcName, npcRank, npcUnitLv,
            type0, reward0)
};

// Enemies that defend a part of a battle field.
struct BattleFieldNpcGroup {
    Text name;
    int id;
    int battleFieldId;  // the field (BattleFields id) the group belongs to
    int bfGroup;        // the group number the row serves
    int unitPosition1;  // cell of the first unit inside the group's placement rectangle
    int type1;          // kind of unit wanted at unitPosition1, EnumData::BattleFieldUnitType
    int unitPosition2;  // cell of the second unit, as unitPosition1
    int type2;          // kind of the second unit, as type1
    int unitPosition3;  // cell of the third unit
    int type3;          // kind of the third unit
    int unitPosition4;  // cell of the fourth unit
    int type4;          // kind of the fourth unit
    int unitPosition5;  // cell of the fifth unit
    int type5;          // kind of the fifth unit
    COLUMNS(name, id, battleFieldId, bfGroup, unitPosition1, type1, unitPosition2, type2, unitPosition3,
            type3, unitPosition4, type4, unitPosition5, type5)
};

// A layout of the enemies of a battle field.
struct BattleFieldNpcGroupType {
    Text name;
    int id;
    int battleFieldId;  // the field (BattleFields id) the layout belongs to
    int bfGroup0;       // defence group 0 of the layout: 0 leaves the group empty
    int bfGroup1;       // defence group 1, as bfGroup0
    int bfGroup2;       // defence group 2, as bfGroup0
    int bfGroup3;       // defence group 3, as bfGroup0
    int bfGroup4;       // defence group 4, as bfGroup0
    int bfGroup5;       // defence group 5, as bfGroup0
    int bfGroupTile_0;  // the tile (Tiles id) whose terrain advantage ranks the candidates for group 0
    int bfGroupTile_1;  // the same for group 1
    int bfGroupTile_2;  // the same for group 2
    int bfGroupTile_3;  // the same for group 3
    int bfGroupTile_4;  // the same for group 4
    int bfGroupTile_5;  // the same for group 5
    COLUMNS(name, id, battleFieldId, bfGroup0, bfGroup1, bfGroup2, bfGroup3, bfGroup4, bfGroup5,
            bfGroupTile_0, bfGroupTile_1, bfGroupTile_2, bfGroupTile_3, bfGroupTile_4, bfGroupTile_5)
};

struct BattleFieldNpcUnit {
    Text name;
    int id, type, unit_id, weapon_tr, armor_tr, kit_tr, passive1, passive2, passive3;
    COLUMNS(name, id, type, unit_id, weapon_tr, armor_tr, kit_tr, passive1, passive2, passive3)
};
