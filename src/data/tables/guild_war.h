#pragma once

#include "data/columns.h"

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
    Text name;  // the town's name (town information, war declaration messages, result screen, guild history)
    int id;
    int grade;  // size grade, 1 (smallest) to 5 (largest)
    int rewardRankPoint;
    Ints attackerAmount;  // maximum number of attacking corps per attacking guild
    Ints defenderAmount;  // maximum number of defending corps, by the same position as attackerAmount
    Text mapScript;       // name of the town's guild war map
    Ints mainTileType;    // GuildWarTileTypes ids describing the town's terrain
    Ints linkedTown;      // ids of the towns adjacent to this one; entries of 0 or less stand for no town
    int Reward0;          // Rewards id of the town's reward while the season step's reward grade is above 2
    int Reward1;          // Rewards id of the town's reward for reward grade 2
    int Reward2;          // Rewards id of the town's reward for reward grade 1
    int Reward3;          // Rewards id of the town's reward for reward grade 0 or below
    int ownerCheck;       // 1: without an owner, only a guild of a linked town can declare war on it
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
    int tileType;  // GuildWarTileTypes id of the tile
    int height;    // height level: 1 low, 2 middle, 3 high, 4 highest; 255 or more is shown as impassable
    int Texture, textureWithoutFloor;
    COLUMNS(name, id, tileType, height, Texture, textureWithoutFloor)
};

// A kind of terrain.
struct GuildWarTileType {
    Text name;  // the terrain name (tile information panel, town map preview)
    int id;
    int canFire;            // 0: no functions marked as fire
    int canWater;           // the same for functions marked as water (isWater 1)
    int canEarth;           // the same for functions marked as earth (isEarth 1)
    int canWind;            // the same for functions marked as wind (isWind 1)
    int canSetSiegeWeapon;  // 0: a corps standing on a tile of this type cannot mount a siege weapon
    int canRush;            // the same as canFire for functions marked as rush (isRush 1)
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
    Text tileEffectPrefab;  // name of the effect object drawn on the tile
    Ints guildWarPassiveList;
    int tileEffectDmgType, tileEffectDmgValue, tileEffectMinDmgRate, expireTime, isIgnited;
    COLUMNS(name, id, tileEffectPrefab, guildWarPassiveList, tileEffectDmgType, tileEffectDmgValue,
            tileEffectMinDmgRate, expireTime, isIgnited)
};

struct GuildWarBuilding {
    int id;
    Text name;  // the building's name (building information panel, selection panel, name on the map)
    int type, facilityType;
    Text buildingType;  // the building's kind, shown under its name in the information panels
    int rewardRankPoint;
    int corpsSpawnDistance;  // above 0: the player's guild can create corps at this building
    int buildingBattleData;  // id of the building's GuildWarBuildingBattleDatas row
    int repairTime, occupyPassiveTime;
    Ints occupyPassive;
    int faceHeroId;     // Heros id whose face is shown as the building's commander portrait
    int faceGradeType;  // frame of that portrait: 1 C, 2 B, 3 A, 4 S, otherwise D
    Texts prefab;       // map object names by town grade
    Text desc;          // the building's description (building information panel)
    COLUMNS(id, name, type, facilityType, buildingType, rewardRankPoint, corpsSpawnDistance,
            buildingBattleData, repairTime, occupyPassiveTime, occupyPassive, faceHeroId, faceGradeType,
            prefab, desc)
};

struct GuildWarBuildingBattleData {
    int id;
    int hP;    // maximum hit points
    int atk;   // attack
    int def;   // defence; shown like atk
    int inte;  // intelligence; shown like atk
    int agi;   // agility; shown like atk
    int mor;   // morale; shown like atk
    int baseDmg, sight;
    Ints passiveListId;
    int autoFunctionId, autoFunctionCoolTime;
    int autoMaxRange;  // range of the building's automatic attack
    int counterFunctionId, counterMaxRange;
    COLUMNS(id, hP, atk, def, inte, agi, mor, baseDmg, sight, passiveListId, autoFunctionId,
            autoFunctionCoolTime, autoMaxRange, counterFunctionId, counterMaxRange)
};

// A class of corps.
struct GuildWarCorpsJob {
    Text name;  // the job's name
    int id;
    Text corpsPrefab1;  // corps animation set of a corps of level 1 or 2
    Text corpsPrefab2;  // corps animation set of a corps of level 3 or 4
    Text corpsPrefab3;  // corps animation set of a corps of level 5
    Text shipPrefab;    // corps animation set of a corps without a siege weapon that stands on a water tile
    Text emblem;        // name of the job's emblem
    int corpsJobType;   // job type, a value of the enumeration GuildWarCorpsJobType
    int canCreate;      // 1: the job is offered on the corps creation screen
    int isShowList;     // 1: the jobs of the same type are listed beside it
    int orderNumber;    // sort key of the jobs within a type on the creation, information and help screens
    int defType;        // 2: a siege weapon corps
    int corpsJobRank;   // rank of the job, 1 upwards
    int maxCorpsLevel;  // highest level of a corps of this job; the creation screen shows it as "최대 LV.{0}"
    int upgradeJob;
    int maxCorpsHp;  // military power (strength) of a newly created corps
    int baseDmg;
    int baseAtk;              // base attack
    int baseDef;              // base defence; shown like baseAtk with corpsDefRate
    int baseInte;             // base intelligence; shown like baseAtk with corpsInteRate
    int baseAgi;              // base agility; shown like baseAtk with corpsAgiRate
    int baseMor;              // base morale; shown like baseAtk with corpsMorRate
    int corpsAtkRate;         // per cent of the base attack that a level-1 corps has
    int corpsDefRate;         // the same for defence
    int corpsInteRate;        // the same for intelligence
    int corpsAgiRate;         // the same for agility
    int corpsMorRate;         // the same for morale
    int corpsAtkRatePlus;     // per cent added to corpsAtkRate for each level above 1
    int corpsDefRatePlus;     // the same for defence
    int corpsInteRatePlus;    // the same for intelligence
    int corpsAgiRatePlus;     // the same for agility
    int corpsMorRatePlus;     // the same for morale
    int corpsMaxActionPoint;  // maximum action points of a corps of this job
    int actionPointRecoveryTime, actionPointRecoveryAmount, globalCoolTime, moveCoolTime, maxCorpsWoundedRate,
        sight;
    int move;            // movement points of one move
    Ints passiveListId;  // GuildWarPassiveLists ids shown as the job's passives
    int canDismiss, canMove, canMountSiegeWeapon, canDismountSiegeWeapon, counterFunctionId, counterMaxRange;
    int basicAttackFunctionId;  // id of the job's basic attack in GuildWarCombatActiveFunctions
    Ints functionId;            // ids of the job's further functions in GuildWarCombatActiveFunctions
    Text desc;                  // the job's description (creation, information and help screens)
    COLUMNS(name, id, corpsPrefab1, corpsPrefab2, corpsPrefab3, shipPrefab, emblem, corpsJobType, canCreate,
            isShowList, orderNumber, defType, corpsJobRank, maxCorpsLevel, upgradeJob, maxCorpsHp, baseDmg,
            baseAtk, baseDef, baseInte, baseAgi, baseMor, corpsAtkRate, corpsDefRate, corpsInteRate,
            corpsAgiRate, corpsMorRate, corpsAtkRatePlus, corpsDefRatePlus, corpsInteRatePlus,
            corpsAgiRatePlus, corpsMorRatePlus, corpsMaxActionPoint, actionPointRecoveryTime,
            actionPointRecoveryAmount, globalCoolTime, moveCoolTime, maxCorpsWoundedRate, sight, move,
            passiveListId, canDismiss, canMove, canMountSiegeWeapon, canDismountSiegeWeapon,
            counterFunctionId, counterMaxRange, basicAttackFunctionId, functionId, desc)
};

struct GuildWarSiegeWeapon {
    Text name;
    int id;
    Text temporaryPrefab;  // animations of the corps while the weapon is being assembled
    int corpsJobId, temporaryPassiveListId, productPassiveListId;
    Text atlas, icon, desc;
    COLUMNS(name, id, temporaryPrefab, corpsJobId, temporaryPassiveListId, productPassiveListId, atlas, icon,
            desc)
};

struct GuildWarCombatAction {
    int id;
    Text attackCheckPrefab;    // effect shown on the attacker
    Text attackEffectPrefab;   // effect shown on the attacker when a combat event with this action starts
    int attackEffectType;      // direction suffix added to attackEffectPrefab
    Text damagedEffectPrefab;  // effect shown on the hit corps or building
    int damagedEffectType;     // direction suffix added to damagedEffectPrefab
    Text damagedEffectPrefabOnWater;  // as damagedEffectPrefab
    int damagedEffectTypeOnWater;     // direction suffix of damagedEffectPrefabOnWater, as damagedEffectType
    int actionType, elementalType, damageType, isProjectile, canDouble, effectArea, isTargetCorps,
        isTargetBuilding, isTargetTile, effectAreaTarget, skillPower, minSkillPowerRate, providePassiveListId,
        tileEffectRate, provideTileEffect, canCounterAttack, damagedContributionPoint;
    COLUMNS(id, attackCheckPrefab, attackEffectPrefab, attackEffectType, damagedEffectPrefab,
            damagedEffectType, damagedEffectPrefabOnWater, damagedEffectTypeOnWater, actionType,
            elementalType, damageType, isProjectile, canDouble, effectArea, isTargetCorps, isTargetBuilding,
            isTargetTile, effectAreaTarget, skillPower, minSkillPowerRate, providePassiveListId,
            tileEffectRate, provideTileEffect, canCounterAttack, damagedContributionPoint)
};

struct GuildWarCombatActiveFunction {
    Text name;
    int id;
    int functionCategory;  // GuildWar.EFunctionCategory: 0 None, 1 Move, 2 Attack, 3 Skill, 4 Corps
    Ints actionId;         // GuildWarCombatActions ids that the function performs
    int targetRange;       // reach in hex tiles
    int targetType;        // what the player picks as target, GuildWar.EFunctionTargetType
    int effectArea;        // picture number of the function's effect area
    int isEscort;
    int isFire;   // 1: the function can only target a tile whose tile type allows fire
    int isWater;  // the same with canWater
    int isEarth;  // the same with canEarth
    int isWind;   // the same with canWind
    int isRush;   // the same with canRush
    int corpsExp, contributionPoint;
    int actionPoint;     // action points that one use costs, shown as "기력: {0}"
    int coolTime;        // cool-down in seconds
    int functionTypeId;  // StringDefines id of the function's type label
    Text atlas;  // name of the icon atlas: the UI atlas inside the object template "TextureAtlas/Magic/{0}"
    Text icon;   // sprite name of the function's icon in that atlas (function buttons, corps skill list)
    Text desc;   // the function's description (skill list, PopupGuildWarHelper, target-picking panel)
    COLUMNS(name, id, functionCategory, actionId, targetRange, targetType, effectArea, isEscort, isFire,
            isWater, isEarth, isWind, isRush, corpsExp, contributionPoint, actionPoint, coolTime,
            functionTypeId, atlas, icon, desc)
};

struct GuildWarInteractiveFunction {
    int id, corpsExp, contributionPoint;
    Ints actionId, isFire, isWater, isEarth, isWind;
    COLUMNS(id, corpsExp, contributionPoint, actionId, isFire, isWater, isEarth, isWind)
};

struct GuildWarCombatMessage {
    int id;
    Text name;
    int faceId;       // id of the face table whose portrait the battle notice shows
    Text allyDesc;    // format of the notice for players of the guild that the event belongs to
    Text globalDesc;  // the same for every other player, with the event's other parameters
    int coolTime;     // repeat lock in seconds, per message id and per the event's custom key
    COLUMNS(id, name, faceId, allyDesc, globalDesc, coolTime)
};

struct GuildWarPassive {
    int id;
    int passiveMarkerType;  // marker shown over a corps on the battlefield while it carries the effect
    int passiveType;        // GuildWar.EPassiveType: None 0, Buff 1, DeBuff 2
    int damageType, applyType;
    COLUMNS(id, passiveMarkerType, passiveType, damageType, applyType)
};

struct GuildWarPassiveAttribute {
    int id;
    Text passiveName;      // the attribute's name
    int passiveId;         // GuildWarPassives id of the effect that this attribute carries
    int accumulate;        // 1: the values of several passives add up
    int orderNumber;       // display order of the attribute groups in the passive lists
    int valueDisplayType;  // GuildWar.GuildWarValueDisplayType: None 0, TenThousandRate 1, Raw 2, TenRate 3
    Text atlas;            // name of the icon atlas
    Text icon;             // sprite name of the icon within atlas
    Text desc;             // the attribute's description, a format with {0} as for passiveName
    COLUMNS(id, passiveName, passiveId, accumulate, orderNumber, valueDisplayType, atlas, icon, desc)
};

struct GuildWarPassiveList {
    int id;
    int passiveAttributeId;  // GuildWarPassiveAttributes id of the passive's attribute
    int passiveValue;        // strength of the passive
    int durationTime;
    COLUMNS(id, passiveAttributeId, passiveValue, durationTime)
};

struct GuildWarLevelExp {
    int id;
    int corpsNeedExp;  // experience that a corps needs from the start of this level to the next
    int corpsExpSum;   // total corps experience at which this level begins
    COLUMNS(id, corpsNeedExp, corpsExpSum)
};

// A band of contribution and its reward.
struct GuildWarContributionReward {
    int id;
    int minContribution;  // lowest contribution of the band, included
    int maxContribution;  // highest contribution of the band, included
    int reward0;          // Rewards id for a member whose contribution lies in the band
    COLUMNS(id, minContribution, maxContribution, reward0)
};

// A number that rules the guild war, found by GuildWar::EGuildWarConstantsId.
struct GuildWarConstant {
    int id;
    int value;  // the constant's value; its unit and use depend on the id
    COLUMNS(id, value)
};

// A mark that players set on the map.
struct GuildWarPing {
    int id;
    Text pingPrefab;  // name of the ping's effect object, loaded from "Prefabs/EffectPrefabs/GuildWar/{0}"
    COLUMNS(id, pingPrefab)
};
