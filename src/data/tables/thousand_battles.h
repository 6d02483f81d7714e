#pragma once

#include "data/table.h"

// A stage of the thousand battle.
struct ThousandBattle {
    int id;
    int tileId;       // Tiles id: the stage's terrain tile
    int stage;        // from 0
    int battleMap;    // BattleMaps id: the stage's battle map
    Text miniMap;     // texture name of the stage's minimap
    Text gatePrefab;  // texture name of the stage's gate
    Text bgTexture;
    int needUpgrade;  // job level that each hero needs
    int type;         // 0: an ordinary stage
    int bossCount;
    Ints bossId;  // when not empty, the stage has a boss mark
    int eliteCount;
    Ints eliteId;
    int Type1;  // EnumData::RewardType
    int reward1;
    Ints SoldierId;
    int boss5, boss4, boss3, boss2, boss1, elite5, elite4, elite3, elite2, elite1;
    int goodsType;  // EnumData::GoodsType paid for a unit's recovery at this stage
    int price;      // amount of goodsType paid for a recovery
    int minUnits;
    int passSection;  // the player may pay to pass the stages up to this one
    int passPrice;    // the price of passing, in food
    COLUMNS(id, tileId, stage, battleMap, miniMap, gatePrefab, bgTexture, needUpgrade, type, bossCount,
            bossId, eliteCount, eliteId, Type1, reward1, SoldierId, boss5, boss4, boss3, boss2, boss1, elite5,
            elite4, elite3, elite2, elite1, goodsType, price, minUnits, passSection, passPrice)
};

// A passive that bosses and elites of a run can have.
struct ThousandPassive {
    Text name;
    int id;
    int PassiveId;  // Passives id: the special action the unit receives
    int value;
    int Type, Projectile, Magical, Melee, getType;
    Text desc;
    Ints exception, jobType;
    COLUMNS(name, id, PassiveId, value, Type, Projectile, Magical, Melee, getType, desc, exception, jobType)
};

// The ordinary enemies of a run.
struct ThousandSoldier {
    int id;
    Ints unitId;  // Units ids: the ordinary enemy units, in slot order
    COLUMNS(id, unitId)
};

// Equipment of a boss or elite of the thousand battle.
struct BossSetting {
    int id;  // the server's id of the boss
    int type;
    int unitid;  // Units id
    Ints weapon, armor, kit;
    COLUMNS(id, type, unitid, weapon, armor, kit)
};
