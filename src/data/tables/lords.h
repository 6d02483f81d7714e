#pragma once

#include "data/columns.h"

// What a hero brings as the player's lord.
struct LordEffect {
    Text name;  // the effect's name
    int id;
    int type;         // kind of effect, EnumData::LeaderEffectKind: 0 Affair, shown as "내정"; 1 Battle
    int effectType;   // what the effect raises or lowers, EnumData::LeaderEffectType
    int effectRange;  // where it applies: EnumData::LeaderEffectRange or a States id
    Text icon;
    Text desc;   // the description, a format text whose "{0}" receives the effect value at the hero's level
    Ints level;  // hero levels from which the entries of the other lists apply
    Ints effectVal;   // effect value per level entry, a percentage, shown as "{0}%"
    Ints effectTime;  // seconds that a use of the effect lasts, per level entry; shown as hours and minutes
    Ints coolTime;    // seconds after the end of a use before the effect can be used again, per level entry
    Ints silver;      // silver (goods type Silver) that a use costs, per level entry
    COLUMNS(name, id, type, effectType, effectRange, icon, desc, level, effectVal, effectTime, coolTime,
            silver)
};

// What a hero brings as the mayor of a town.
struct MayorEffect {
    Text name;
    int id;
    int type;         // kind of effect, EnumData::LeaderEffectKind, shown as for lord effects
    int effectType;   // what the effect raises or lowers, EnumData::LeaderEffectType
    int effectRange;  // where the effect applies, as for lord effects
    Text icon;
    Text desc;       // the description, a format text whose "{0}" receives the effect value
    Ints level;      // hero levels from which the entries of effectVal apply
    Ints effectVal;  // effect value per level entry, a percentage, shown as "{0}%"
    COLUMNS(name, id, type, effectType, effectRange, icon, desc, level, effectVal)
};

// A VIP level: its id.
struct Vip {
    int id;
    int needVipPoint;   // VIP points from the start of this level to the next; -1 marks the top level
    int vipPointSum;    // the VIP points at which this level begins
    int achievementID;  // Achievements id whose reward is the level's
    COLUMNS(id, needVipPoint, vipPointSum, achievementID)
};

// Something that VIP levels open.
struct VipFeature {
    Text name;  // what features are found by
    int id;
    Text desc;  // localization key of a format whose {0} is the feature's value
    Text alert;
    int descCountry;  // country mask: where the feature exists
    Ints vipLV;       // the VIP levels, ascending, from which the feature's value changes
    Ints val;         // the value from the VIP level of the same index on
    COLUMNS(name, id, desc, alert, descCountry, vipLV, val)
};

// A technology. Features are found by its name.
struct Tech {
    Text name;
    int id, country;
    int Tab;  // research tab of the tech: 0, 1 or 2
    Text icon;
    int group;        // techs whose effects are compared: the highest value counts as the current one
    int positionX;    // column of the tech in its tab's grid
    int positionY;    // row of the tech in its tab's grid; the item stands at y = 117 × positionY − 376
    int previous;     // id of the prerequisite tech; 0 or less = none
    int maxLv;        // highest level of the tech
    Ints cType;       // per level: goods type (EnumData::GoodsType) paid to research the next level
    Ints cVal;        // per level: amount of cType paid to research the next level
    Ints needRank;    // per level: lowest player (lord) level needed to research the next level
    Ints val;         // per level: the tech's effect value once that level is reached
    int descType;     // 1: effectDesc has a place for the name of the unit whose id is the effect value
    Text effectDesc;  // the effect text, a format with the placeholder {0}
    COLUMNS(name, id, country, Tab, icon, group, positionX, positionY, previous, maxLv, cType, cVal, needRank,
            val, descType, effectDesc)
};
