#pragma once

#include "core/enums/battle.h"
#include "data/columns.h"

// A kind of competition.
struct CompetitionMode {
    Text name;
    int id;
    int countUnit;       // number of units each player picks for a match
    int countHoldUnit;   // the first this-many picked units (by pick order) are held units
    int countBanUnit;    // number of the opponent's units each player bans before the battle
    int countQueueUnit;  // Units that wait in the queue
    Ints battleMap;      // the competition maps (CompetitionMaps ids) that belong to the mode
    int ranking;         // the ranking (Rankings id) the mode's season is ranked in
    Text description;
    COLUMNS(name, id, countUnit, countHoldUnit, countBanUnit, countQueueUnit, battleMap, ranking, description)
};

// A map of the competition.
struct CompetitionMap {
    Text name;
    int id;
    Text displayMode;     // the mode name shown with the map
    int battleMapId;      // the battle map (BattleMaps id) the match is fought on
    Text battleMapImage;  // name of the map's picture
    int battleMode;       // the battle mode of matches on this map
    Ints tileId;          // terrain tiles of the map (Tiles ids)
    Text description;
    Ints jobtype;  // recommended job types (JobTypes ids)
    int axisX;     // column of the origin of the brawl placement preview on the battle map
    int axisY;     // row of that origin
    COLUMNS(name, id, displayMode, battleMapId, battleMapImage, battleMode, tileId, description, jobtype,
            axisX, axisY)
};

// Which classes may take part in a brawl.
struct BrawlRotation {
    int id;
    int isAllWhite;  // 1: every job type is allowed (the label reads "모든 병종")
    Ints whiteList;  // the allowed job types (JobTypes ids); the label lists their names joined by ", "
    int nextId;
    COLUMNS(id, isAllWhite, whiteList, nextId)
};

// The opponent met at a town while a save flag has a certain value.
struct MatchPreset {
    int id;
    int town;         // town id (Towns) that the preset applies to
    int saveflagId;   // save flag id (SaveFlags) whose value in the player's save flags selects the preset
    int value;        // the preset applies while that save flag's value equals this value
    int castleLv;     // castle level given to the opponent's town
    Text nationName;  // nation name of the opponent
    int lordUnitId;   // unit id (Units) made the opponent's lord
    int mayorUnitId;  // unit id made the town's mayor
    Ints unitId;      // Units of the town's defence deck, in order
    Ints unitLv;      // level of the unit at the same index of unitId
    Ints slot;        // battle-formation slot of the unit at the same index of unitId
    Ints soldierId;   // Soldiers of the opponent, each added when missing
    Ints soldierLv;   // level of the soldier at the same index of soldierId
    COLUMNS(id, town, saveflagId, value, castleLv, nationName, lordUnitId, mayorUnitId, unitId, unitLv, slot,
            soldierId, soldierLv)
};

// A map of the annihilation war.
struct AnnihilationWar {
    Text name;
    int id;
    int BattlemapId;      // BattleMaps id of the war's battle
    Text battleMapImage;  // texture name of the map picture
    int unitCount;        // number of units of a battle of this war
    int tileId1;          // first featured terrain tile (Tiles id): listed in the tile-attribute panel
    int tileId2;          // second featured terrain tile, used like tileId1
    int type0, reward0, type1, reward1;
    Text description;
    Ints jobtype;  // recommended job types (JobTypes ids)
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

// By the id of a CompetitionMaps row.
const CompetitionMode* GetCompetitionModeByBattleMapId(int mapId);
EnumData::BattleMode GetCompetitionBattleModeByBattleMapId(int mapId);

}  // namespace PermanentDataUtil
