#pragma once

#include "core/enums/guild.h"
#include "data/table.h"

// A place for a facility around the siege town.
struct GuildSiegeSlot {
    int id;
    int slotNo;  // EnumData::GuildSiegeFacilitySlot
    int slotType;
    Ints linkedSlot;
    int defaultFacility;
    COLUMNS(id, slotNo, slotType, linkedSlot, defaultFacility)
};

// A facility of the siege town; its levels are GuildSiegeTownFacilityByLVs.
struct GuildSiegeTownFacility {
    Text name;
    int id;
    int facilityType;    // EnumData::GuildFacilityType
    int slotType;        // EnumData::GuildSiegeFacilitySlotType
    int linkedFacility;  // GuildSiegeTownFacilities id that belongs to a fortress
    Text thumbnail;      // sprite name of the facility's picture
    int canReinforce, captureEffect;
    int battleMapId;  // BattleMaps id
    int needGuildLv;  // of the guild that builds it
    int costType;
    int costValue;  // guild money for building it
    int type0, reward0, type1, reward1;
    Text desc, caputreDesc;
    Ints byLv;  // GuildSiegeTownFacilityByLVs ids, from level 1
    COLUMNS(name, id, facilityType, slotType, linkedFacility, thumbnail, canReinforce, captureEffect,
            battleMapId, needGuildLv, costType, costValue, type0, reward0, type1, reward1, desc, caputreDesc,
            byLv)
};

// A level of a facility, with what defends it.
struct GuildSiegeTownFacilityByLV {
    int id, facilityLv;
    int needGuildLv;  // of the guild that has it at this level
    int expNeeded;    // from here to the next level; -1: the last
    int expSum;       // experience with which the level begins
    Ints tower;       // GuildSiegeObjectByLVs ids of what can be placed; so are the next two
    Ints obstacle, spawner;
    Ints spawnerSet;    // SpawnerSets id, the first counts
    int spcObject;      // GuildSiegeObjectByLVs id of what the map's script places
    int spcSpawnerSet;  // SpawnerSets id for special spawners; below 1: spawnerSet
    int commander;      // GuildSiegeCommanders id
    Ints battleRule;    // BattleRules ids
    Ints defenderNPC;
    COLUMNS(id, facilityLv, needGuildLv, expNeeded, expSum, tower, obstacle, spawner, spawnerSet, spcObject,
            spcSpawnerSet, commander, battleRule, defenderNPC)
};

// An object that defends, at a certain strength.
struct GuildSiegeObjectByLV {
    int id;
    int objectType;  // EnumData::GuildSiegeObjectType
    int targetUnit;  // Units id
    int unitLv;
    int addStr;  // training of the unit; so are the next four
    int addCha, addWis, addDex, addLuck;
    Ints passiveList;  // PassiveLists ids
    COLUMNS(id, objectType, targetUnit, unitLv, addStr, addCha, addWis, addDex, addLuck, passiveList)
};

struct GuildSiegeNPCSetting {
    int id;
    Ints unit, equip;
    COLUMNS(id, unit, equip)
};

// Equipment of a defender that the computer leads.
struct GuildSiegeNPCEquipSetting {
    int id;
    int weaponTreasure;  // Items id; 0: none
    int weaponLv;        // its enhancement
    int armorTreasure, armorLv, kitTreasure, kitLv;
    COLUMNS(id, weaponTreasure, weaponLv, armorTreasure, armorLv, kitTreasure, kitLv)
};

// The bonus that a commander gives the defenders.
struct GuildSiegeCommander {
    int id;
    Ints target;      // JobTypes ids of the defenders who profit
    Ints passiveId;   // Passives ids that they get
    Ints passiveVal;  // value of each
    Text desc;        // {0} and {1} are the second and third value
    COLUMNS(id, target, passiveId, passiveVal, desc)
};

// Places from which units join a battle.
struct SpawnerSet {
    int id;
    Ints unitId;  // GuildSiegeObjectByLVs ids, one per spawn index
    COLUMNS(id, unitId)
};

namespace PermanentDataUtil {

const GuildSiegeSlot* GetGuildSiegeSlotBySlotNo(EnumData::GuildSiegeFacilitySlot slot);

}  // namespace PermanentDataUtil
