#pragma once

#include "data/table.h"

// The bonuses of a hero as the player's lord.
struct LordEffect {
    Text name;  // the effect's name
    int id;
    int type;         // EnumData::LeaderEffectKind
    int effectType;   // the value that the effect changes, EnumData::LeaderEffectType
    int effectRange;  // where it applies: EnumData::LeaderEffectRange or a States id
    Text icon;
    Text desc;        // {0}: the value
    Ints level;       // each entry of the lists below needs a hero of this level
    Ints effectVal;   // percent
    Ints effectTime;  // seconds
    Ints coolTime;    // seconds, from the end of the last use
    Ints silver;      // silver that a use of the effect costs
    COLUMNS(name, id, type, effectType, effectRange, icon, desc, level, effectVal, effectTime, coolTime,
            silver)
};

// The bonuses of a hero as the mayor of a town.
struct MayorEffect {
    Text name;
    int id;
    int type;        // kind of effect, EnumData::LeaderEffectKind, shown as for lord effects
    int effectType;  // the value that the effect changes, EnumData::LeaderEffectType
    int effectRange;
    Text icon;
    Text desc;       // {0}: the value
    Ints level;      // each entry of effectVal needs a hero of this level
    Ints effectVal;  // percent
    COLUMNS(name, id, type, effectType, effectRange, icon, desc, level, effectVal)
};

// A VIP level: its id.
struct Vip {
    int id;
    int needVipPoint;   // to the next level; -1: there is none
    int vipPointSum;    // points up to this level
    int achievementID;  // Achievements id whose reward is the level's
    COLUMNS(id, needVipPoint, vipPointSum, achievementID)
};

// Something that VIP levels open.
struct VipFeature {
    Text name;  // features are found by this name
    int id;
    Text desc;  // {0}: the value
    Text alert;
    int descCountry;  // country mask: where the feature exists
    Ints vipLV;       // the VIP levels from which the values beside them count
    Ints val;
    COLUMNS(name, id, desc, alert, descCountry, vipLV, val)
};

// A technology. Features are found by its name.
struct Tech {
    Text name;
    int id, country;
    int Tab;  // tab of the research screen, 0 to 2
    Text icon;
    int group;      // techs whose effects are compared: the highest value counts as the current one
    int positionX;  // place in the tab's grid
    int positionY;
    int previous;     // Teches id of what must be researched first; 0: none
    int maxLv;        // highest level of the tech
    Ints cType;       // EnumData::GoodsType of the price, by level
    Ints cVal;        // amount of the price, by level
    Ints needRank;    // lord level that is needed, by level
    Ints val;         // value of the effect, by level
    int descType;     // 1: the value is a unit, and the text names it
    Text effectDesc;  // {0}: the value
    COLUMNS(name, id, country, Tab, icon, group, positionX, positionY, previous, maxLv, cType, cVal, needRank,
            val, descType, effectDesc)
};
