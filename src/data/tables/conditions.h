#pragma once

#include "data/table.h"

// A state that a unit can be in, such as poisoned.
struct Condition {
    Text name;
    int id;
    int conditionType;   // EnumData::ConditionType
    int buffType;        // 1: good for its carrier; 0: a debuff
    int isStack;         // 1: it counts how often it was applied, up to the length of stackVal
    int showIconInGame;  // 0: without an icon in battle
    int minEffect;       // turns for which it can't end by itself
    int cancelType;  // how the condition ends after minEffect; 2 also tells the conditions that change stats
    int cancelCondition;  // Conditions id of the opposite: where a unit carries it, the two cancel out
    int prevCondition;    // Conditions id of the weaker one that it replaces; 2100999: there is none
    int auraPassive;      // Passives id that an aura gives the units around its carrier
    Text icon;            // sprite name in the condition atlas
    Text color;
    Text prefab;        // "Prefabs/ConditionPrefabs/{0}"
    int triggerMarker;  // 1: the condition ends with the unit that caused it
    Text marker;
    int viewType;
    Texts markerName;  // marks on the unit; none are shown when viewLoc has another length
    Ints viewLoc;      // where each mark stands, EnumData::ConditionViewType
    Text castSE;       // "Sound/SE/{0}", when it begins
    Text clearSE;      // "Sound/SE/{0}", when the condition ends
    Text desc;         // {0} is the value of its count
    Ints stackVal;     // value of each count, from 1
    COLUMNS(name, id, conditionType, buffType, isStack, showIconInGame, minEffect, cancelType,
            cancelCondition, prevCondition, auraPassive, icon, color, prefab, triggerMarker, marker, viewType,
            markerName, viewLoc, castSE, clearSE, desc, stackVal)
};
