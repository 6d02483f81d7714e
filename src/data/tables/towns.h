#pragma once

#include <vector>

#include "data/columns.h"

// A town of the world map.
struct Town {
    Text name;  // shown on the world map
    int id;
    int type;   // the kind of map point
    int grade;  // size, EnumData::TownGrade
    int towngrade;
    int defUni;        // number of unit slots of the town's defence deck
    Text prefab;       // sprite name of the town on the world map
    Text forcePrefab;  // sprite name of the town on the tactic map of its state
    int isFlip;        // 1 = the world-map sprite is mirrored horizontally
    int state;         // the state (province) the town lies in: a States id
    int cloud;         // the fog region of the world map the town belongs to
    int position_X;    // horizontal position of the town on the world map, in map pixels
    int position_Y;    // vertical position likewise
    Text eventScript;  // the event script that a siege or sham battle at the town runs
    int tacticCounts;
    int battleMap;  // the battle map on which the town is fought (siege, sham, recon and defence battles)
    int expConst;
    Text bgTexture;  // name of the background texture of the town view
    int bgFlip;      // 1 = the town view's background is mirrored horizontally
    int envType;     // climate of the town view, an EnumData::TownClimete value: BASIC 0, SNOW 1, DESERT 2
    int castleFunctionGroups;       // building function group of the town's castle (a TownFunctionGroups id)
    int castleMaxLV;                // highest level of the town's castle
    int foodPlantFunctionGroups;    // building function group of the town's food plant
    int foodPlantMaxLV;             // highest level of the food plant
    int silverPlantFunctionGroups;  // building function group of the town's silver plant
    int silverPlantMaxLV;           // highest level of the silver plant
    int foodStorageFunctionGroups;  // building function group of the town's food storage
    int foodStorageMaxLV;           // highest level of the food storage
    int silverStorageFunctionGroups;  // building function group of the town's silver storage
    int silverStorageMaxLV;           // highest level of the silver storage
    int safeFunctionGroups;           // building function group of the town's safe
    int safeMaxLV;                    // highest level of the safe
    int type0;                        // reward type of the first reward tied to the town
    int reward0;                      // reward id of the first reward
    int type1;                        // reward type of the second reward
    int reward1;                      // reward id of the second reward
    int popularityType;               // reward type of the town's popularity reward
    int popularityReward;             // reward id of the popularity reward
    COLUMNS(name, id, type, grade, towngrade, defUni, prefab, forcePrefab, isFlip, state, cloud, position_X,
            position_Y, eventScript, tacticCounts, battleMap, expConst, bgTexture, bgFlip, envType,
            castleFunctionGroups, castleMaxLV, foodPlantFunctionGroups, foodPlantMaxLV,
            silverPlantFunctionGroups, silverPlantMaxLV, foodStorageFunctionGroups, foodStorageMaxLV,
            silverStorageFunctionGroups, silverStorageMaxLV, safeFunctionGroups, safeMaxLV, type0, reward0,
            type1, reward1, popularityType, popularityReward)
};

// A province of the world map.
struct State {
    Text name;  // the state's name, shown on the world map, in the town, area and nation panels
    int id, occupationtype0, type0, reward0;
    int flag;         // SaveFlags id that records that the reward for the conquest was received
    int dailyMail;    // Mails id whose reward is the daily one of the state
    int cloud;        // cloud (Clouds id) of the state on the world map
    Text forceColor;  // colour of the force that holds the state
    int boss, pedlarFlag;
    Ints pedlarVal;
    int instanceMinLv;  // lowest level of the state's instance dungeons
    int instanceMaxLv;  // highest level of the state's instance dungeons
    Text riotEvent;
    COLUMNS(name, id, occupationtype0, type0, reward0, flag, dailyMail, cloud, forceColor, boss, pedlarFlag,
            pedlarVal, instanceMinLv, instanceMaxLv, riotEvent)
};

// Which towns adjoin a town.
struct Worldmap {
    int id;
    int edge;   // nonzero = the town lies on the edge of the world map
    Ints link;  // ids of the towns that adjoin this town
    COLUMNS(id, edge, link)
};

// A region of the world map that is covered until it is opened.
struct Cloud {
    int id;
    int posX;           // on the world map, in pixels
    int posY;           // likewise
    int needLordLevel;  // from which the player can open it
    int needSilver;     // for opening it
    COLUMNS(id, posX, posY, needLordLevel, needSilver)
};

// A kind of building, with the town function of each of its levels.
struct TownFunctionGroup {
    Text name;  // the building's name
    int id, groupType;
    Text icon;  // art keyword of the building: its sprite name in the building views
    int isCapital;
    int lv01Function;  // the town function (a TownFunctions id) of building level 1
    int lv02Function;  // the town function of level 2
    int lv03Function;  // level 3
    int lv04Function;  // level 4
    int lv05Function;  // level 5
    int lv06Function;  // level 6
    int lv07Function;  // level 7
    int lv08Function;  // level 8
    int lv09Function;  // level 9
    int lv10Function;  // level 10
    Text desc;         // building description
    COLUMNS(name, id, groupType, icon, isCapital, lv01Function, lv02Function, lv03Function, lv04Function,
            lv05Function, lv06Function, lv07Function, lv08Function, lv09Function, lv10Function, desc)
};

// What a level of a building costs and does.
struct TownFunction {
    int id;
    int needLordLV;     // lord level for the upgrade from the level that this row stands for
    int needCastleLV;   // the castle must be above this level for the upgrade
    int needSilver;     // silver for the upgrade
    int needFood;       // food for the upgrade
    int resultLordExp;  // lord experience that the upgrade gives
    int resultType;     // what the building does at its level, EnumData::TownResultType
    int resultValue;    // how much; for some a percentage
    COLUMNS(id, needLordLV, needCastleLV, needSilver, needFood, resultLordExp, resultType, resultValue)
};

// The buildings of the capital by level: its id.
struct CapitalFunctionGroup {
    int id;
    int foodFunction;    // TownFunctions id
    int silverFunction;  // TownFunctions id
    COLUMNS(id, foodFunction, silverFunction)
};

// Prices that depend on how many towns the player has: its id.
struct DigitValue {
    int id;
    int townAttackFood;    // for attacking an enemy's town
    int townReconFood;     // for scouting it
    int captialSilver;     // for moving the capital
    int userChangeSilver;  // for another opponent
    int attackedTime, attackedRate;
    COLUMNS(id, townAttackFood, townReconFood, captialSilver, userChangeSilver, attackedTime, attackedRate)
};

// Protection from attacks that is bought for a time.
struct Protect {
    int id;
    Text title;  // name of the protection
    Text icon;
    int gold;  // price in gold (goods type Gold)
    int protectTime;
    int coolTime;  // hours after a purchase before the same protection can be bought again
    COLUMNS(id, title, icon, gold, protectTime, coolTime)
};

namespace PermanentDataUtil {

// The states that have a place on the world map, by the levels of their instances.
std::vector<const State*> GetSortedStateList();

}  // namespace PermanentDataUtil
