#pragma once

#include "data/table.h"

// A special action: what it does is told by its number, id - 2200000.
struct Passive {
    Text name;  // the passive's name
    int id;
    int inheritId;         // a special action whose behaviour it has; 0: its own
    int triggerType;       // the passive's trigger, EnumData::PassiveTriggerType
    int triggerTileValue;  // Tiles: it works only there; 0: anywhere
    int type;              // kind of passive, EnumData::PassiveType
    Text atlas;
    Text icon;
    Text iconDeco;          // laid over the icon, from TextureAtlas/Magic
    int groupingCriterion;  // the difference between two passives with the same id
    Text postFixEffect;     // ending of the names of a hit's effects on the passive's holder
    Text applyEffect;
    int waitApplyEffect;  // 1: the effect is shown together with the unit's other applied passives
    Text effect;
    int showIconInGame;
    int aiTarget;  // score that the computer adds to actions against a unit that has this passive
    int displayType;
    int aiBonusType;  // to which actions atkVal belongs
    int atkVal;       // the score of the actions of aiBonusType
    int tier, silver, gold;
    int mainBaseStat;  // EnumData::PassiveBaseStat, with which it grows
    int divisorVal;    // the value counts in parts of this
    Text shortestDesc;
    Text desc;                // the description, a format text
    int accumulate;           // not 0: the values of a unit's passives with this id add up
    Ints passiveId;           // special actions that give way to it
    int triggerWeatherValue;  // 0: any weather
    COLUMNS(name, id, inheritId, triggerType, triggerTileValue, type, atlas, icon, iconDeco,
            groupingCriterion, postFixEffect, applyEffect, waitApplyEffect, effect, showIconInGame, aiTarget,
            displayType, aiBonusType, atkVal, tier, silver, gold, mainBaseStat, divisorVal, shortestDesc,
            desc, accumulate, passiveId, triggerWeatherValue)
};

// A passive with its value, rate and conditions, as heroes and classes have it.
struct PassiveList {
    Text name;
    int id;
    int passive;           // the passive: a Passives id
    int val;               // for its special action
    int triggerRateValue;  // trigger rate of the special action
    Ints conditionVal;     // up to two Conditions ids less 2100000; below 0 or missing, Get(i, -1): none
    int jobLv;             // job level from which the passive can be equipped
    int lv;                // hero level from which it can be equipped
    int upgrade;
    int silver;  // only sorts the list
    int gold;
    int point;  // passive points that the equipped entry uses
    COLUMNS(name, id, passive, val, triggerRateValue, conditionVal, jobLv, lv, upgrade, silver, gold, point)
};

// The passives that a hero can learn.
struct UnitPassive {
    int id;
    Ints listId;  // PassiveLists ids, in the order in which they are shown
    COLUMNS(id, listId)
};

// The attack types that a guarding unit is weak against.
struct WeakPassive {
    Text name;
    int id;
    Texts weakAttackType;  // patterns of weaknesses, digits 0 and 1
    Texts weakOpenType;    // for each pattern, the slots that are revealed from the start
    int conditionHarden;   // Conditions id that shows the unbroken guard
    int conditionSoften;   // Conditions id that shows the broken guard
    int maxArmor;          // armour maximum at the first setup
    int addArmor;          // armour added for every further setup
    int weakDamageRate;    // percent of the damage taken from attacks that hit a weakness, on guard
    int strongDamageRate;  // percent of the damage taken from any other attack, on guard
    int softenDuration;
    int softenDamageRate;  // percent of all damage while the guard is broken
    COLUMNS(name, id, weakAttackType, weakOpenType, conditionHarden, conditionSoften, maxArmor, addArmor,
            weakDamageRate, strongDamageRate, softenDuration, softenDamageRate)
};

// The rule of a passive that extends attacks, skills, items or effects: the passive's value is the id of such
// a row.
struct ExpandPassive {
    int id;
    Text name;
    int value;   // number of the range's shape
    Text atlas;  // "TextureAtlas/Magic/{0}"
    Text icon;   // a picture in atlas
    Text desc;
    COLUMNS(id, name, value, atlas, icon, desc)
};
