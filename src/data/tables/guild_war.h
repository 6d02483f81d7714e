#pragma once

#include "data/table.h"

// A league in which a season is fought.
struct GuildWarWorld {
    Text name;
    int id, combatStartTime, combatEndTime, isFixedRewardKR, combatStartTimeKR, combatEndTimeKR,
        isFixedRewardWW, combatStartTimeWW, combatEndTimeWW;
    Ints castleAddPoint, battleAddPoint;
    COLUMNS(name, id, combatStartTime, combatEndTime, isFixedRewardKR, combatStartTimeKR, combatEndTimeKR,
            isFixedRewardWW, combatStartTimeWW, combatEndTimeWW, castleAddPoint, battleAddPoint)
};

// A town that guilds hold and declare war on.
struct GuildWarTown {
    Text name;
    int id;
    int grade;  // 1 (smallest) to 5
    int rewardRankPoint;
    Ints attackerAmount;  // corps that a guild can attack with: attackerAmount.Nearest(how many declared war)
    Ints defenderAmount;  // corps that can defend
    Text mapScript;
    Ints mainTileType;  // GuildWarTileTypes ids
    Ints linkedTown;    // GuildWarTowns ids of its neighbours; 0 or below: none
    int Reward0;        // Rewards id for a grade above 2
    int Reward1;        // Rewards id for grade 2
    int Reward2;        // Rewards id for grade 1
    int Reward3;        // Rewards id for a grade below 1
    int ownerCheck;     // 1: without an owner, only a guild of a linked town can declare war on it
    COLUMNS(name, id, grade, rewardRankPoint, attackerAmount, defenderAmount, mapScript, mainTileType,
            linkedTown, Reward0, Reward1, Reward2, Reward3, ownerCheck)
};

// A building site on a battlefield.
struct GuildWarPlace {
    Text name;
    int id, placeType, spawnPoint;
    int linkedTownPlace;  // not 0: offered first for a new corps
    int changeOwn;
    Ints buliding, ratio;
    COLUMNS(name, id, placeType, spawnPoint, linkedTownPlace, changeOwn, buliding, ratio)
};

// A kind of hex tile.
struct GuildWarTile {
    Text name;
    int id;
    int tileType;  // GuildWarTileTypes id
    int height;    // 1 to 4; 255 or more: impassable
    int Texture, textureWithoutFloor;
    COLUMNS(name, id, tileType, height, Texture, textureWithoutFloor)
};

// A kind of terrain.
struct GuildWarTileType {
    Text name;
    int id;
    int canFire;  // 0: no fire here (GuildWarCombatActiveFunction::isFire); so for the next three
    int canWater, canEarth, canWind;
    int canSetSiegeWeapon;  // 0: no siege weapons are mounted here
    int canRush;            // 0: no rushes here
    Ints tileEffect;
    int isWater;  // 1: corps take their ships
    int isIgnited, waterDefense, mountainDefense, desertDefense;
    COLUMNS(name, id, canFire, canWater, canEarth, canWind, canSetSiegeWeapon, canRush, tileEffect, isWater,
            isIgnited, waterDefense, mountainDefense, desertDefense)
};

// An effect that can lie on a tile.
struct GuildWarTileEffect {
    Text name;
    int id;
    Text tileEffectPrefab;  // "Prefabs/EffectPrefabs/GuildWar/{0}"
    Ints guildWarPassiveList;
    int tileEffectDmgType, tileEffectDmgValue, tileEffectMinDmgRate, expireTime, isIgnited;
    COLUMNS(name, id, tileEffectPrefab, guildWarPassiveList, tileEffectDmgType, tileEffectDmgValue,
            tileEffectMinDmgRate, expireTime, isIgnited)
};

// A kind of building.
struct GuildWarBuilding {
    int id;
    Text name;
    int type, facilityType;
    Text buildingType;  // the building's kind, as shown
    int rewardRankPoint;
    int corpsSpawnDistance;  // within so many tiles the owners can create corps; below 1: nowhere
    int buildingBattleData;  // GuildWarBuildingBattleDatas id
    int repairTime, occupyPassiveTime;
    Ints occupyPassive;
    int faceHeroId;     // Heros id of its commander
    int faceGradeType;  // shown as a letter: D, C, B, A, S
    Texts prefab;       // "Prefabs/GuildWar_MapObject/{0}" by grade of the town, from 1
    Text desc;
    COLUMNS(id, name, type, facilityType, buildingType, rewardRankPoint, corpsSpawnDistance,
            buildingBattleData, repairTime, occupyPassiveTime, occupyPassive, faceHeroId, faceGradeType,
            prefab, desc)
};

// How a building fights.
struct GuildWarBuildingBattleData {
    int id, hP, atk, def, inte, agi, mor, baseDmg, sight;
    Ints passiveListId;
    int autoFunctionId, autoFunctionCoolTime;
    int autoMaxRange;  // range of the building's automatic attack
    int counterFunctionId, counterMaxRange;
    COLUMNS(id, hP, atk, def, inte, agi, mor, baseDmg, sight, passiveListId, autoFunctionId,
            autoFunctionCoolTime, autoMaxRange, counterFunctionId, counterMaxRange)
};

// A class of corps.
struct GuildWarCorpsJob {
    Text name;
    int id;
    Text corpsPrefab1;  // the corps' look at levels 1 and 2, and with a siege weapon
    Text corpsPrefab2;  // the corps' look at levels 3 and 4
    Text corpsPrefab3;  // the corps' look at level 5
    Text shipPrefab;    // the corps' look on water, whatever the level
    Text emblem;
    int corpsJobType;  // GuildWarCorpsJobType
    int canCreate;     // 1: players can create it
    int isShowList;
    int orderNumber;   // order in the list of its type
    int defType;       // 2: a siege weapon corps
    int corpsJobRank;  // from 1
    int maxCorpsLevel, upgradeJob;
    int maxCorpsHp;  // strength of a new corps
    int baseDmg;
    int baseAtk;  // the player's own base counts when it is higher; so for the next four
    int baseDef, baseInte, baseAgi, baseMor;
    int corpsAtkRate;  // per cent of the base at level 1; so are the next four
    int corpsDefRate, corpsInteRate, corpsAgiRate, corpsMorRate;
    int corpsAtkRatePlus;  // per cent more for each further level; so are the next four
    int corpsDefRatePlus, corpsInteRatePlus, corpsAgiRatePlus, corpsMorRatePlus;
    int corpsMaxActionPoint, actionPointRecoveryTime, actionPointRecoveryAmount, globalCoolTime, moveCoolTime,
        maxCorpsWoundedRate, sight;
    int move;            // the highest total cost of a move's tiles (GuildWarTileCorpsCosts)
    Ints passiveListId;  // GuildWarPassiveLists ids
    int canDismiss, canMove, canMountSiegeWeapon, canDismountSiegeWeapon, counterFunctionId, counterMaxRange;
    int basicAttackFunctionId;  // GuildWarCombatActiveFunctions id
    Ints functionId;            // GuildWarCombatActiveFunctions ids; 0 or below: none
    Text desc;
    COLUMNS(name, id, corpsPrefab1, corpsPrefab2, corpsPrefab3, shipPrefab, emblem, corpsJobType, canCreate,
            isShowList, orderNumber, defType, corpsJobRank, maxCorpsLevel, upgradeJob, maxCorpsHp, baseDmg,
            baseAtk, baseDef, baseInte, baseAgi, baseMor, corpsAtkRate, corpsDefRate, corpsInteRate,
            corpsAgiRate, corpsMorRate, corpsAtkRatePlus, corpsDefRatePlus, corpsInteRatePlus,
            corpsAgiRatePlus, corpsMorRatePlus, corpsMaxActionPoint, actionPointRecoveryTime,
            actionPointRecoveryAmount, globalCoolTime, moveCoolTime, maxCorpsWoundedRate, sight, move,
            passiveListId, canDismiss, canMove, canMountSiegeWeapon, canDismountSiegeWeapon,
            counterFunctionId, counterMaxRange, basicAttackFunctionId, functionId, desc)
};

// A weapon that corps can mount.
struct GuildWarSiegeWeapon {
    Text name;
    int id;
    Text temporaryPrefab;  // look of the corps while it is assembled
    int corpsJobId, temporaryPassiveListId, productPassiveListId;
    Text atlas, icon, desc;
    COLUMNS(name, id, temporaryPrefab, corpsJobId, temporaryPassiveListId, productPassiveListId, atlas, icon,
            desc)
};

// The visible effects of a combat function.
struct GuildWarCombatAction {
    int id;
    Text attackCheckPrefab;           // effect on the attacker, for the owner of the target
    Text attackEffectPrefab;          // effect on the attacker
    int attackEffectType;             // 1, 2: its name ends with the direction, of two or six
    Text damagedEffectPrefab;         // effect on who is hit
    int damagedEffectType;            // as attackEffectType
    Text damagedEffectPrefabOnWater;  // effect on who is hit on water
    int damagedEffectTypeOnWater;
    int actionType, elementalType, damageType, isProjectile, canDouble, effectArea, isTargetCorps,
        isTargetBuilding, isTargetTile, effectAreaTarget, skillPower, minSkillPowerRate, providePassiveListId,
        tileEffectRate, provideTileEffect, canCounterAttack, damagedContributionPoint;
    COLUMNS(id, attackCheckPrefab, attackEffectPrefab, attackEffectType, damagedEffectPrefab,
            damagedEffectType, damagedEffectPrefabOnWater, damagedEffectTypeOnWater, actionType,
            elementalType, damageType, isProjectile, canDouble, effectArea, isTargetCorps, isTargetBuilding,
            isTargetTile, effectAreaTarget, skillPower, minSkillPowerRate, providePassiveListId,
            tileEffectRate, provideTileEffect, canCounterAttack, damagedContributionPoint)
};

// An attack, a skill or something else that a corps can do.
struct GuildWarCombatActiveFunction {
    Text name;
    int id;
    int functionCategory;  // GuildWar::EFunctionCategory
    Ints actionId;         // GuildWarCombatActions ids
    int targetRange;       // reach in tiles
    int targetType;        // GuildWar::EFunctionTargetType
    int effectArea;        // "TextureAtlas/Range/GE_TYPE{0:00}"
    int isEscort;
    int isFire;  // 1: needs a tile that allows it (GuildWarTileType::canFire); so for the next four
    int isWater, isEarth, isWind, isRush;
    int corpsExp, contributionPoint;
    int actionPoint;     // action points that a use costs
    int coolTime;        // seconds before the next use
    int functionTypeId;  // StringDefines id of its label
    Text atlas;          // "TextureAtlas/Magic/{0}"
    Text icon;           // a picture in atlas
    Text desc;
    COLUMNS(name, id, functionCategory, actionId, targetRange, targetType, effectArea, isEscort, isFire,
            isWater, isEarth, isWind, isRush, corpsExp, contributionPoint, actionPoint, coolTime,
            functionTypeId, atlas, icon, desc)
};

struct GuildWarInteractiveFunction {
    int id, corpsExp, contributionPoint;
    Ints actionId, isFire, isWater, isEarth, isWind;
    COLUMNS(id, corpsExp, contributionPoint, actionId, isFire, isWater, isEarth, isWind)
};

// News of the battle.
struct GuildWarCombatMessage {
    int id;
    Text name;
    int faceId;       // Faces id
    Text allyDesc;    // for the guild that it is about; empty: they aren't told
    Text globalDesc;  // for all others
    int coolTime;     // seconds before the same can be told again
    COLUMNS(id, name, faceId, allyDesc, globalDesc, coolTime)
};

// An effect on corps and buildings, found by GuildWar::EPassiveId.
struct GuildWarPassive {
    int id;
    int passiveMarkerType;  // mark over the corps, GuildWar::PassiveMarkerType
    int passiveType;        // GuildWar::EPassiveType
    int damageType, applyType;
    COLUMNS(id, passiveMarkerType, passiveType, damageType, applyType)
};

// How an effect is told, and how several of it combine.
struct GuildWarPassiveAttribute {
    int id;
    Text passiveName;      // a format text, {0} is the value
    int passiveId;         // GuildWarPassives id
    int accumulate;        // 1: the values of several add up; else the highest counts
    int orderNumber;       // order in lists, the highest first
    int valueDisplayType;  // how the value is shown, GuildWar::GuildWarValueDisplayType
    Text atlas;            // "TextureAtlas/Magic/{0}"
    Text icon;             // a picture in atlas
    Text desc;             // a format text, {0} is the value
    COLUMNS(id, passiveName, passiveId, accumulate, orderNumber, valueDisplayType, atlas, icon, desc)
};

// An effect with its value, as corps and buildings have it.
struct GuildWarPassiveList {
    int id;
    int passiveAttributeId;  // GuildWarPassiveAttributes id
    int passiveValue, durationTime;
    COLUMNS(id, passiveAttributeId, passiveValue, durationTime)
};

// A level of corps: its id.
struct GuildWarLevelExp {
    int id;
    int corpsNeedExp;  // from here to the next level
    int corpsExpSum;   // experience with which the level begins; 0 above level 1: the level isn't used
    COLUMNS(id, corpsNeedExp, corpsExpSum)
};

// A band of contribution and its reward.
struct GuildWarContributionReward {
    int id;
    int minContribution;  // inclusive, as is the highest
    int maxContribution;
    int reward0;  // Rewards id
    COLUMNS(id, minContribution, maxContribution, reward0)
};

// A number that rules the guild war, found by GuildWar::EGuildWarConstantsId.
struct GuildWarConstant {
    int id, value;
    COLUMNS(id, value)
};

// A mark that players set on the map.
struct GuildWarPing {
    int id;
    Text pingPrefab;  // "Prefabs/EffectPrefabs/GuildWar/{0}"; with "_Minimap" at its end on the minimap
    COLUMNS(id, pingPrefab)
};
