#pragma once

#include "data/columns.h"

// A class at one job level.
struct Job {
    Text name;  // the class name
    int id;
    int move;            // movement points of a troop of this class
    int targetArea;      // range of the normal attack
    int effectArea;      // area hit by the normal attack
    int isProjectile;    // 1: the class attacks with projectiles
    int isCatapult;      // 1: the class's projectiles are catapult shots
    int hpPlus;          // max HP for each level
    int mpPlus;          // max MP gained per hero level, for classes whose job type uses MP
    int skillFold;       // percent applied to the skill damage dealt by an attacker of this class
    int projectileFold;  // percent of a projectile attack's damage that a unit of this class takes
    int catapultFold;    // percent applied instead of projectileFold when the attacker is a catapult
    Ints passive;        // ids of the special actions (passives) that every hero of this class has
    Ints passiveVal;     // the value of each of those special actions: index k belongs to index k of passive
    int aiPriority;      // order in which the computer moves its units: lower values first
    int aiRole;          // AI role; it picks, at the same index, the AI set from the AI data's role list
    int aiType;          // the unit's default AI behaviour, EnumData::aiType
    int frontAdv;        // percent weight when the annihilation war fills its front line by itself
    int middleAdv;       // the same for middle positions
    int rearAdv;         // the same for rear positions
    int hasTurn;         // not 0: a computer's unit of this class acts in its turn unless told to stand by
    int fireResist;      // fire resistance in percent
    Ints itemType;       // item types (EnumData::ItemType) that heroes of this class can equip
    int canPincers;      // non-zero: units of this class can join a pincer attack
    int style;           // class style, shown as an icon: 0 "purple", 1 "red", 2 "blue", 3 and 4 "object"
    Text moveSE;         // name of the movement sound, loaded from "Sound/" followed by "SE/" and the name
    int selectSE;  // id of the voice played when a unit is selected, used when the unit's own row names none
    int eMoveSE, moveSpeed, atkDelay;
    Text desc;  // the class description shown in hero panels
    COLUMNS(name, id, move, targetArea, effectArea, isProjectile, isCatapult, hpPlus, mpPlus, skillFold,
            projectileFold, catapultFold, passive, passiveVal, aiPriority, aiRole, aiType, frontAdv,
            middleAdv, rearAdv, hasTurn, fireResist, itemType, canPincers, style, moveSE, selectSE, eMoveSE,
            moveSpeed, atkDelay, desc)
};

// A line of classes: the class of each job level, and how its heroes grow.
struct JobType {
    Text name;
    int id;
    Text battlePrefab;  // name part of the battle animation collection of the line
    int maxAtk;         // upper limit of the troop's attack
    int maxDef;         // upper limit of the troop's defence
    int maxInt;         // upper limit of the troop's intelligence
    int maxAgi;         // upper limit of the troop's agility
    int maxMor;         // upper limit of the troop's morale
    int maxHp;          // upper limit of max HP
    int maxMp;          // upper limit of max MP
    int dmgToObj;       // damage to targets that take a fixed amount from each class
    int resourceType;   // the resource that heroes of the line use besides HP, EnumData::UnitResType: 1 MP
    int atkLv;          // growth grade of the troop's attack
    int defLv;          // the same for defence
    int intLv;          // the same for intelligence
    int agiLv;          // the same for agility
    int morLv;          // the same for morale
    int hpLv, mpLv;
    int deckType;      // deck category, EnumData::DeckType: 0 etc, 1 general, 2 soldier
    Ints job;          // the class (Jobs id) of each job level, from job level 0
    Ints lv;           // index-paired with job: the highest hero level at that job level
    int autoWeaponId;  // AutoEquips id that gives a hero its weapon by level
    int autoArmorId;   // the same for armour
    int autoAccId;     // the same for the accessory (kit)
    int fShadow;       // shadow scale in percent when the unit faces front or back
    int lShadow;       // shadow scale in percent when the unit faces left or right
    int trailType;
    int fxOffset;  // height of effects shown on units of the line, in hundredths of a tile unit
    int tileInfo;  // non-zero: the tile information panel lists the line
    int npcCheck;  // non-zero: the line is shown to the player
    int supporter;
    COLUMNS(name, id, battlePrefab, maxAtk, maxDef, maxInt, maxAgi, maxMor, maxHp, maxMp, dmgToObj,
            resourceType, atkLv, defLv, intLv, agiLv, morLv, hpLv, mpLv, deckType, job, lv, autoWeaponId,
            autoArmorId, autoAccId, fShadow, lShadow, trailType, fxOffset, tileInfo, npcCheck, supporter)
};

// What the steps of a soldier's reinforcement give, by job type.
struct TierUp {
    Text name;
    int id;
    Ints tier;   // one entry per reinforcement step; its length is the job type's highest reinforcement level
    Ints atkUp;  // attack (atk) gained at each step; entry k belongs to step k + 1
    Ints defUp;  // defence (def) gained at each step
    Ints intUp;  // intelligence (inte) gained at each step
    Ints agiUp;  // agility (agi) gained at each step
    Ints morUp;  // morale (mor) gained at each step
    COLUMNS(name, id, tier, atkUp, defUp, intUp, agiUp, morUp)
};

// The skills that a class learns, and at which level.
struct GetSkill {
    int id;
    Ints skillId;  // Skills ids
    Ints lv;       // unit level from which each is known
    COLUMNS(id, skillId, lv)
};

// A level of players, heroes, weapons and armour: its id. A need of -1 marks the highest.
struct LevelExp {
    int id;              // the level
    int userNeedEXP;     // player experience needed from this level to the next; −1 at the top level
    int userExpSum;      // total player experience at which this level begins
    int soldierMaxLv;    // highest soldier level at this player level; research can raise it, never above 99
    int unitNeedEXP;     // hero experience needed from this level to the next; −1 at the top level
    int unitExpSum;      // total hero experience at which this level begins
    int unitExpHonor;    // price of one whole hero level at this level when levels are bought
    int weaponNeedEXP;   // weapon experience needed from this weapon level to the next; −1 at the top level
    int weaponExpSum;    // total weapon experience at which this weapon level begins
    int weaponExpHonor;  // price of one whole weapon level; a partly filled level costs its missing share
    int armorNeedEXP;    // armour experience needed from this armour level to the next; −1 at the top level
    int armorExpSum;     // total armour experience at which this armour level begins
    int armorExpHonor;   // price of one whole armour level, prorated like weaponExpHonor
    int foodLooting;     // food plundered from a town at this player level before the town's grade applies
    int silverLooting;   // silver plundered, computed the same way
    int npcCastleLV;
    int cureByLV;         // heal cost factor of a wounded hero of this level
    int lordChangeFood;   // food cost, at this player level, of changing the lord (king) unit
    int mayorChangeFood;  // food cost, at this player level, of changing a mayor
    int maxCost;  // deck cost limit at this player level, used when the game mode sets no limit of its own
    int upgradeCount, maxUnitLevel;
    int undoActionFood;      // food for taking back an action
    int autoEquipDesiredLv;  // item level of automatically equipped items for a hero of this level
    int needEnergy;          // energy that a hero of this level needs to go into battle
    int retreatEnergy;
    COLUMNS(id, userNeedEXP, userExpSum, soldierMaxLv, unitNeedEXP, unitExpSum, unitExpHonor, weaponNeedEXP,
            weaponExpSum, weaponExpHonor, armorNeedEXP, armorExpSum, armorExpHonor, foodLooting,
            silverLooting, npcCastleLV, cureByLV, lordChangeFood, mayorChangeFood, maxCost, upgradeCount,
            maxUnitLevel, undoActionFood, autoEquipDesiredLv, needEnergy, retreatEnergy)
};

// What a unit wears when the computer equips it, by level.
struct AutoEquip {
    Text name;
    int id, equipType;
    Ints Lv;     // unit levels; the last that is reached counts
    Ints equip;  // Items id for each
    COLUMNS(name, id, equipType, Lv, equip)
};
