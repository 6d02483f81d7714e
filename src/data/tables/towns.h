#pragma once

#include <vector>

#include "data/table.h"

// A town of the world map.
struct Town {
    Text name;  // shown on the world map
    int id;
    int type;   // the kind of map point
    int grade;  // size, EnumData::TownGrade
    int towngrade;
    int defUni;        // how many heroes can defend the town
    Text prefab;       // the town's picture on the world map
    Text forcePrefab;  // the town's picture on the map of its state
    int isFlip;        // 1: mirrored
    int state;         // States
    int cloud;         // Clouds id of the fog over the town
    int position_X;    // place on the world map, in pixels
    int position_Y;
    Text eventScript;
    int tacticCounts;
    int battleMap;  // BattleMaps
    int expConst;
    Text bgTexture;
    int bgFlip;
    int envType;               // EnumData::TownClimete
    int castleFunctionGroups;  // TownFunctionGroups id of the castle; so are the next columns for other
                               // buildings
    int castleMaxLV;           // highest level of the town's castle
    int foodPlantFunctionGroups;
    int foodPlantMaxLV;  // highest level of the food plant
    int silverPlantFunctionGroups;
    int silverPlantMaxLV;  // highest level of the silver plant
    int foodStorageFunctionGroups;
    int foodStorageMaxLV;  // highest level of the food storage
    int silverStorageFunctionGroups;
    int silverStorageMaxLV;  // highest level of the silver storage
    int safeFunctionGroups;
    int safeMaxLV;  // highest level of the safe
    int type0;
    int reward0;  // reward id of the first reward
    int type1;    // reward type of the second reward
    int reward1;  // reward id of the second reward
    int popularityType;
    int popularityReward;  // reward id of the popularity reward
    COLUMNS(name, id, type, grade, towngrade, defUni, prefab, forcePrefab, isFlip, state, cloud, position_X,
            position_Y, eventScript, tacticCounts, battleMap, expConst, bgTexture, bgFlip, envType,
            castleFunctionGroups, castleMaxLV, foodPlantFunctionGroups, foodPlantMaxLV,
            silverPlantFunctionGroups, silverPlantMaxLV, foodStorageFunctionGroups, foodStorageMaxLV,
            silverStorageFunctionGroups, silverStorageMaxLV, safeFunctionGroups, safeMaxLV, type0, reward0,
            type1, reward1, popularityType, popularityReward)
};

// A province of the world map.
struct State {
    Text name;
    int id, occupationtype0, type0, reward0;
    int flag;       // SaveFlags: its reward has been paid
    int dailyMail;  // Mails id whose reward is the daily one of the state
    int cloud;      // Clouds
    Text forceColor;
    int boss, pedlarFlag;
    Ints pedlarVal;
    int instanceMinLv;  // lowest level of the state's instances
    int instanceMaxLv;
    Text riotEvent;
    COLUMNS(name, id, occupationtype0, type0, reward0, flag, dailyMail, cloud, forceColor, boss, pedlarFlag,
            pedlarVal, instanceMinLv, instanceMaxLv, riotEvent)
};

// The neighbours of a town.
struct Worldmap {
    int id;
    int edge;   // 1: at the rim of the map
    Ints link;  // Towns beside it
    COLUMNS(id, edge, link)
};

// A region of the world map that is covered until it is opened.
struct Cloud {
    int id;
    int posX;           // on the world map, in pixels
    int posY;           // on the world map, in pixels
    int needLordLevel;  // lord level from which the player can open the region
    int needSilver;     // silver for opening the region
    COLUMNS(id, posX, posY, needLordLevel, needSilver)
};

// A kind of building, with the town function of each of its levels.
struct TownFunctionGroup {
    Text name;  // the building's name
    int id, groupType;
    Text icon;
    int isCapital;
    int lv01Function;  // TownFunctions, level by level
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

// The price and the effect of a building's level.
struct TownFunction {
    int id;
    int needLordLV;     // lord level for the upgrade from the level that this row stands for
    int needCastleLV;   // the castle must be above this level for the upgrade
    int needSilver;     // silver for the upgrade
    int needFood;       // food for the upgrade
    int resultLordExp;  // lord experience that the upgrade gives
    int resultType;     // the building's effect at its level, EnumData::TownResultType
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
    int coolTime;  // hours until the protection can be bought again
    COLUMNS(id, title, icon, gold, protectTime, coolTime)
};

namespace PermanentDataUtil {

// The states that have a place on the world map, by the levels of their instances.
std::vector<const State*> GetSortedStateList();

}  // namespace PermanentDataUtil
