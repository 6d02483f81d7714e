#pragma once

#include "data/columns.h"

// A special action: what it does is told by its number, id - 2200000.
struct Passive {
    Text name;  // the passive's name
    int id;
    int inheritId;    // when above 0: the passive borrows the behaviour of the special action with this id
    int triggerType;  // what triggers the passive, EnumData::PassiveTriggerType
    int triggerTileValue;   // when 1 or more: the tile (Tiles id) on which the passive acts
    int type;               // kind of passive, EnumData::PassiveType
    Text atlas;             // UI atlas that holds the passive's icon
    Text icon;              // sprite name of the passive's icon in that atlas
    Text iconDeco;          // marker laid over the icon of a triggered passive, "TextureAtlas/Magic/{0}"
    int groupingCriterion;  // what tells passives of the same id apart when treasure passives are grouped
    Text postFixEffect;     // ending added to the names of the hit effects on a unit that has the passive
    Text applyEffect;       // effect shown on the unit when the passive applies
    int waitApplyEffect;    // 1: the effect is shown together with the unit's other applied passives
    Text effect;
    int showIconInGame;  // non-zero: the passive's icon is shown in battle
    int aiTarget;        // score that the computer adds to actions against a unit that has this passive
    int displayType;
    int aiBonusType;  // which of the holder's actions earn atkVal in the computer's scoring
    int atkVal;       // score added to a matching action of a unit that has this passive active
    int tier, silver, gold;
    int mainBaseStat;   // hero stat the passive scales with, EnumData::PassiveBaseStat: 0 NONE, 1 STR, 2 CHA
    int divisorVal;     // divisor of the special action's value: a value v is stored as v / divisorVal
    Text shortestDesc;  // the short description, used where a short text is asked for
    Text desc;          // the description, a format text
    int accumulate;     // not 0: the values of a unit's passives with this id add up
    Ints passiveId;     // ids of the special actions that this passive overrides
    int triggerWeatherValue;  // weather id under which the passive's weather effect applies
    COLUMNS(name, id, inheritId, triggerType, triggerTileValue, type, atlas, icon, iconDeco,
            groupingCriterion, postFixEffect, applyEffect, waitApplyEffect, effect, showIconInGame, aiTarget,
            displayType, aiBonusType, atkVal, tier, silver, gold, mainBaseStat, divisorVal, shortestDesc,
            desc, accumulate, passiveId, triggerWeatherValue)
};

// A passive with its value, rate and conditions, as heroes and classes have it.
struct PassiveList {
    Text name;  // the entry's name; the editing tools' search matches it
    int id;
    int passive;           // the passive: a Passives id
    int val;               // value given to the special action made from the entry
    int triggerRateValue;  // trigger rate of the special action
    Ints conditionVal;     // up to two Conditions ids less 2100000; below 0 or missing, Get(i, -1): none
    int jobLv;             // job level from which a hero can equip the entry
    int lv;                // hero level from which it can be equipped
    int upgrade;
    int silver;  // silver amount; the equip list uses it only to order entries of equal lv
    int gold;
    int point;  // passive points that the equipped entry uses
    COLUMNS(name, id, passive, val, triggerRateValue, conditionVal, jobLv, lv, upgrade, silver, gold, point)
};

// The passives that a hero can learn.
struct UnitPassive {
    int id;
    Ints listId;  // PassiveLists ids that are the unit's own passives, in display order
    COLUMNS(id, listId)
};

// The attack types that a guarding unit is weak against.
struct WeakPassive {
    Text name;
    int id;
    Texts weakAttackType;  // patterns of weaknesses, digits 0 and 1
    Texts weakOpenType;    // for each pattern, the slots that are revealed from the start
    int conditionHarden;   // the guard condition (a Conditions id) put on the unit at setup
    int conditionSoften;   // the broken condition
    int maxArmor;          // armour maximum at the first setup
    int addArmor;          // armour added for every further setup
    int weakDamageRate;    // percent of the damage taken from attacks that hit a weakness, on guard
    int strongDamageRate;  // percent of the damage taken from any other attack, on guard
    int softenDuration;
    int softenDamageRate;  // percentage of damage taken while the broken condition is on it
    COLUMNS(name, id, weakAttackType, weakOpenType, conditionHarden, conditionSoften, maxArmor, addArmor,
            weakDamageRate, strongDamageRate, softenDuration, softenDamageRate)
};

// What a passive that extends attacks, skills, items or effects goes by: its value is the id of such a row.
struct ExpandPassive {
    int id;
    Text name;
    int value;   // number of the range's shape
    Text atlas;  // "TextureAtlas/Magic/{0}"
    Text icon;   // in that atlas
    Text desc;
    COLUMNS(id, name, value, atlas, icon, desc)
};
