#pragma once

#include "data/table.h"

// A class at one job level.
struct Job {
    Text name;  // the class name
    int id;
    int move;
    int targetArea;      // range of the normal attack
    int effectArea;      // area hit by the normal attack
    int isProjectile;    // 1: the class attacks with projectiles
    int isCatapult;      // 1: what it shoots flies like a catapult's
    int hpPlus;          // max HP for each level
    int mpPlus;          // max MP for each level
    int skillFold;       // percent of the damage that skills of the class's units do
    int projectileFold;  // percent of a projectile attack's damage that a unit of this class takes
    int catapultFold;    // percent, in place of projectileFold
    Ints passive;        // Passives ids of the class
    Ints passiveVal;     // value of each passive
    int aiPriority;      // order in the computer's turn, the lowest first
    int aiRole;          // a place in the lists of AI sets
    int aiType;          // EnumData::aiType
    int frontAdv;        // percent weight when the annihilation war fills its front line by itself
    int middleAdv;       // the same for middle positions
    int rearAdv;         // the same for rear positions
    int hasTurn;         // 0: units of the class have no turn when the computer leads them
    int fireResist;      // fire resistance in percent
    Ints itemType;       // EnumData::ItemType of the equipment that the class can wear
    int canPincers;
    int style;     // colour of its sign: 0 purple, 1 red, 2 blue, else that of objects
    Text moveSE;   // below "Sound/SE/"
    int selectSE;  // SoundGroups id for selected units without a sound of their own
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
    Text battlePrefab;
    int maxAtk;        // upper limit of the troop's attack
    int maxDef;        // upper limit of the troop's defence
    int maxInt;        // upper limit of the troop's intelligence
    int maxAgi;        // upper limit of the troop's agility
    int maxMor;        // upper limit of the troop's morale
    int maxHp;         // upper limit of max HP
    int maxMp;         // upper limit of max MP
    int dmgToObj;      // damage to targets that take a fixed amount from each class
    int resourceType;  // EnumData::UnitResType of the points besides HP
    int atkLv;         // growth grade of the troop's attack
    int defLv;         // the same for defence
    int intLv;         // the same for intelligence
    int agiLv;         // the same for agility
    int morLv;         // the same for morale
    int hpLv, mpLv;
    int deckType;      // EnumData::DeckType
    Ints job;          // Jobs ids, by job level
    Ints lv;           // unit level at which each class ends
    int autoWeaponId;  // AutoEquips id that gives a hero its weapon by level
    int autoArmorId;   // the same for armour
    int autoAccId;     // the same for the accessory (kit)
    int fShadow;       // size of the shadow in percent, seen from the front or back
    int lShadow;       // size of the shadow in percent, seen from the side
    int trailType;
    int fxOffset;  // how much higher effects stand over a unit, in hundredths of a tile
    int tileInfo;
    int npcCheck;  // 0: players don't see it
    int supporter;
    COLUMNS(name, id, battlePrefab, maxAtk, maxDef, maxInt, maxAgi, maxMor, maxHp, maxMp, dmgToObj,
            resourceType, atkLv, defLv, intLv, agiLv, morLv, hpLv, mpLv, deckType, job, lv, autoWeaponId,
            autoArmorId, autoAccId, fShadow, lShadow, trailType, fxOffset, tileInfo, npcCheck, supporter)
};

// The bonuses of each step of a soldier's reinforcement, by job type.
struct TierUp {
    Text name;
    int id;
    Ints tier;   // the steps, of which only the number counts
    Ints atkUp;  // attack gained at each step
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
    int userNeedEXP;     // to the next level; -1: there is none
    int userExpSum;      // experience up to this level
    int soldierMaxLv;    // highest level of soldiers, before research
    int unitNeedEXP;     // to the next level; -1: there is none
    int unitExpSum;      // experience up to this level
    int unitExpHonor;    // stamps for the whole level
    int weaponNeedEXP;   // to the next level; -1: there is none
    int weaponExpSum;    // experience up to this level
    int weaponExpHonor;  // stamps for the whole level, or for what is missing
    int armorNeedEXP;    // to the next level; -1: there is none
    int armorExpSum;     // experience up to this level
    int armorExpHonor;   // stamps for the whole level, or for what is missing
    int foodLooting;     // food plundered from a town of the lowest grade
    int silverLooting;   // silver plundered, computed the same way
    int npcCastleLV;
    int cureByLV;         // a factor in the price of healing a hero
    int lordChangeFood;   // food that a new king costs
    int mayorChangeFood;  // food that a new mayor costs
    int maxCost;          // highest cost of a deck, unless the battle mode has its own
    int upgradeCount, maxUnitLevel;
    int undoActionFood;  // food for taking back an action
    int autoEquipDesiredLv;
    int needEnergy;  // energy that a battle costs a hero of this level
    int retreatEnergy;
    COLUMNS(id, userNeedEXP, userExpSum, soldierMaxLv, unitNeedEXP, unitExpSum, unitExpHonor, weaponNeedEXP,
            weaponExpSum, weaponExpHonor, armorNeedEXP, armorExpSum, armorExpHonor, foodLooting,
            silverLooting, npcCastleLV, cureByLV, lordChangeFood, mayorChangeFood, maxCost, upgradeCount,
            maxUnitLevel, undoActionFood, autoEquipDesiredLv, needEnergy, retreatEnergy)
};

// The items of a unit that the computer equips, by level.
struct AutoEquip {
    Text name;
    int id, equipType;
    Ints Lv;     // unit levels; the last that is reached counts
    Ints equip;  // Items id for each
    COLUMNS(name, id, equipType, Lv, equip)
};
