#pragma once

#include "data/columns.h"

// A state that a unit can be in, such as poisoned.
struct Condition {
    Text name;  // the condition's name (the Korean text itself), shown in the condition icons, tooltips
    int id;
    int conditionType;   // class of the condition, EnumData::ConditionType: 0 AbnormalState, 1 Buff, 2 Debuff
    int buffType;        // 1: a buff (good for its carrier); 0: a debuff
    int isStack;         // 1: stackable
    int showIconInGame;  // 0: the condition gets no icon in the battle screens' condition lists
    int minEffect;       // minimum duration in turns: while the condition's turns left are above 0
    int cancelType;      // release rule once minEffect has run out
    int cancelCondition;  // the opposite: where a unit carries it, the two cancel out
    int prevCondition;    // the next-lower tier of the same chain; 2100999 (NO_CONDITION) for the lowest tier
    int auraPassive;      // Passives id that an aura gives the units around its carrier
    Text icon;            // sprite name in the condition atlas
    Text color;
    Text prefab;        // name of the effect object instantiated on the unit when the condition is applied
    int triggerMarker;  // 1: the condition ends when the unit that caused it dies
    Text marker;
    int viewType;
    Texts markerName;  // names of the condition's markers on the battle map, paired by position with viewLoc
    Ints viewLoc;      // where each marker of markerName goes, EnumData::ConditionViewType
    Text castSE;    // sound played when the condition is applied: the clip "Sound/SE/" followed by the name
    Text clearSE;   // sound played when the condition is removed
    Text desc;      // localisation key and format of the condition's description in its tooltip
    Ints stackVal;  // value of each stack level
    COLUMNS(name, id, conditionType, buffType, isStack, showIconInGame, minEffect, cancelType,
            cancelCondition, prevCondition, auraPassive, icon, color, prefab, triggerMarker, marker, viewType,
            markerName, viewLoc, castSE, clearSE, desc, stackVal)
};

struct EventCommand {
    Text name;
    int id;
    Text Code, oldName;
    int SkipOption;
    Text key;
    COLUMNS(name, id, Code, oldName, SkipOption, key)
};
