#pragma once

#include "core/enums/battle.h"
#include "data/table.h"

// A kind of competition.
struct CompetitionMode {
    Text name;
    int id;
    int countUnit;       // units that each player picks
    int countHoldUnit;   // the number of first picks that can't be banned
    int countBanUnit;    // units that each player bans
    int countQueueUnit;  // units that wait to take the place of others
    Ints battleMap;      // CompetitionMaps ids
    int ranking;         // Rankings id
    Text description;
    COLUMNS(name, id, countUnit, countHoldUnit, countBanUnit, countQueueUnit, battleMap, ranking, description)
};

// A map of the competition.
struct CompetitionMap {
    Text name;
    int id;
    Text displayMode;     // name of the mode
    int battleMapId;      // BattleMaps id
    Text battleMapImage;  // "TextureAtlas/UI/PVP/BattleMapImages/{0}"
    int battleMode;       // EnumData::BattleMode
    Ints tileId;          // Tiles ids of its featured terrain
    Text description;
    Ints jobtype;  // JobTypes ids that are recommended
    int axisX;     // where the preview of a brawl's placement begins
    int axisY;     // where the preview of a brawl's placement begins
    COLUMNS(name, id, displayMode, battleMapId, battleMapImage, battleMode, tileId, description, jobtype,
            axisX, axisY)
};

// The classes that may command in a brawl. The server tells the place of a row, counting on from the first
// after the last; without any row, all classes may.
struct BrawlRotation {
    int id;
    int isAllWhite;  // 1: all classes may
    Ints whiteList;  // JobTypes ids of the classes that may, unless isAllWhite is 1
    int nextId;
    COLUMNS(id, isAllWhite, whiteList, nextId)
};

// The opponent met at a town while a save flag has a certain value.
struct MatchPreset {
    int id;
    int town;        // Towns
    int saveflagId;  // SaveFlags id of the flag by which the row counts
    int value;       // the row counts while the player's flag has this value
    int castleLv;
    Text nationName;  // nation name of the opponent
    int lordUnitId;   // Units
    int mayorUnitId;  // unit id made the town's mayor
    Ints unitId;      // Units ids of the heroes who defend the town
    Ints unitLv;      // level of each unit
    Ints slot;        // place of each unit
    Ints soldierId;   // Soldiers
    Ints soldierLv;   // level of each soldier
    COLUMNS(id, town, saveflagId, value, castleLv, nationName, lordUnitId, mayorUnitId, unitId, unitLv, slot,
            soldierId, soldierLv)
};

// A map of the annihilation war.
struct AnnihilationWar {
    Text name;
    int id;
    int BattlemapId;      // BattleMaps id
    Text battleMapImage;  // "TextureAtlas/UI/PVP/BattleMapImages/{0}"
    int unitCount;        // units in a battle
    int tileId1;          // Tiles id of its featured terrain
    int tileId2;          // Tiles id of its featured terrain
    int type0, reward0, type1, reward1;
    Text description;
    Ints jobtype;  // JobTypes ids that are recommended
    COLUMNS(name, id, BattlemapId, battleMapImage, unitCount, tileId1, tileId2, type0, reward0, type1,
            reward1, description, jobtype)
};

struct NPCSetting {
    int id;
    Ints setUnitLv, setUnitLvNum;
    int treasureEnhanceLv, unitPassiveNum, battleFormationLv, trainNum;
    COLUMNS(id, setUnitLv, setUnitLvNum, treasureEnhanceLv, unitPassiveNum, battleFormationLv, trainNum)
};

struct NPCTreasureSetting {
    int id;
    int npcSettingId;  // NPCSettings id
    int itemType, itemId;
    COLUMNS(id, npcSettingId, itemType, itemId)
};

struct NPCName {
    int id, stringType;
    Text stringData;
    COLUMNS(id, stringType, stringData)
};

namespace PermanentDataUtil {

// The mode that is fought on a map (CompetitionMaps id).
const CompetitionMode* GetCompetitionModeByBattleMapId(int mapId);
EnumData::BattleMode GetCompetitionBattleModeByBattleMapId(int mapId);

}  // namespace PermanentDataUtil
