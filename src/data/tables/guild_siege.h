#pragma once

#include "core/enums/guild.h"
#include "data/columns.h"

// A place for a facility around the siege town.
struct GuildSiegeSlot {
    int id;
    int slotNo;  // the slot the row describes, an EnumData::GuildSiegeFacilitySlot value
    int slotType;
    Ints linkedSlot;
    int defaultFacility;
    COLUMNS(id, slotNo, slotType, linkedSlot, defaultFacility)
};

// A facility of the siege town; its levels are GuildSiegeTownFacilityByLVs.
struct GuildSiegeTownFacility {
    Text name;  // the facility's name
    int id;
    int facilityType;    // EnumData::GuildFacilityType
    int slotType;        // EnumData::GuildSiegeFacilitySlotType of the slots the facility stands in
    int linkedFacility;  // for a fortress: the id of the facility that belongs to it
    Text thumbnail;      // sprite name of the facility's picture
    int canReinforce, captureEffect;
    int battleMapId;  // BattleMaps id of the facility's battlefield
    int needGuildLv;  // guild level needed to construct the facility
    int costType;
    int costValue;  // construction cost in guild funds
    int type0, reward0, type1, reward1;
    Text desc;  // the facility's description, shown in the construction popup
    Text caputreDesc;
    Ints byLv;  // the facility's level rows, GuildSiegeTownFacilityByLVs ids in level order
    COLUMNS(name, id, facilityType, slotType, linkedFacility, thumbnail, canReinforce, captureEffect,
            battleMapId, needGuildLv, costType, costValue, type0, reward0, type1, reward1, desc, caputreDesc,
            byLv)
};

struct GuildSiegeTownFacilityByLV {
    int id;
    int facilityLv;     // the facility level the row stands for, equal to its position in byLv plus 1
    int needGuildLv;    // guild level needed for the facility to stand at this level
    int expNeeded;      // facility experience needed from this level to the next. −1 marks the last level
    int expSum;         // total facility experience at which this level begins
    Ints tower;         // GuildSiegeObjectByLVs ids of the towers that the defender can place at this level
    Ints obstacle;      // the obstacles, like tower
    Ints spawner;       // the barracks, like tower
    Ints spawnerSet;    // its first entry is the SpawnerSets id of the defence's spawners
    int spcObject;      // GuildSiegeObjectByLVs id of the object placed at a defence slot
    int spcSpawnerSet;  // SpawnerSets id of the defence's special spawners
    int commander;      // GuildSiegeCommanders id of the commander of this level
    Ints battleRule;    // BattleRules ids that apply while the facility is defended at this level
    Ints defenderNPC;
    COLUMNS(id, facilityLv, needGuildLv, expNeeded, expSum, tower, obstacle, spawner, spawnerSet, spcObject,
            spcSpawnerSet, commander, battleRule, defenderNPC)
};

// An object that defends, at a certain strength.
struct GuildSiegeObjectByLV {
    int id;
    int objectType;    // EnumData::GuildSiegeObjectType of the object
    int targetUnit;    // Units id of the unit that stands for the object on the battle map
    int unitLv;        // level of that unit
    int addStr;        // added to the unit's general stat str as a training stat
    int addCha;        // added to cha likewise
    int addWis;        // added to wis likewise
    int addDex;        // added to dex likewise
    int addLuck;       // added to luck likewise
    Ints passiveList;  // PassiveLists ids whose passives the object's unit receives
    COLUMNS(id, objectType, targetUnit, unitLv, addStr, addCha, addWis, addDex, addLuck, passiveList)
};

struct GuildSiegeNPCSetting {
    int id;
    Ints unit;
    Ints equip;
    COLUMNS(id, unit, equip)
};

// Equipment of a defender that the computer leads.
struct GuildSiegeNPCEquipSetting {
    int id;
    int weaponTreasure;  // item id (Items) of the weapon treasure the NPC unit wears
    int weaponLv;        // enhancement level of that weapon treasure
    int armorTreasure;   // item id of the armour treasure, like weaponTreasure
    int armorLv;         // enhancement level of the armour treasure
    int kitTreasure;     // item id of the kit treasure, like weaponTreasure
    int kitLv;           // enhancement level of the kit treasure
    COLUMNS(id, weaponTreasure, weaponLv, armorTreasure, armorLv, kitTreasure, kitLv)
};

struct GuildSiegeCommander {
    int id;
    Ints target;      // JobTypes ids of the defenders that receive the commander's passives
    Ints passiveId;   // Passives ids that such defenders get
    Ints passiveVal;  // value of the special action at the same position of passiveId, as long as passiveId
    Text desc;        // the effect's description
    COLUMNS(id, target, passiveId, passiveVal, desc)
};

namespace PermanentDataUtil {

const GuildSiegeSlot* GetGuildSiegeSlotBySlotNo(EnumData::GuildSiegeFacilitySlot slot);

}  // namespace PermanentDataUtil
