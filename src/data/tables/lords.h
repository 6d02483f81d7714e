#pragma once

#include "data/columns.h"

struct LordEffect {
    Text name;  // the effect's name
    int id;
    int type;         // kind of effect, EnumData::LeaderEffectKind: 0 Affair, shown as "내정"; 1 Battle
    int effectType;   // what the effect raises or lowers, EnumData::LeaderEffectType
    int effectRange;  // where the effect applies: EnumData::LeaderEffectRange or the States id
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

struct UserSpell {
    Text name;
    int id;             // spell id (key)
    int cost;           // spell points that casting costs; a spell the player cannot pay for is refused
    Ints effectTarget;  // for each target step, the side from which targets are picked
    Ints targetAmount;  // for each target step, the number of units the player picks; -1 in entry 0
    int effectFunc;     // the kind of spell, an EnumData::UserSpellType
    int effectValue;    // the strength of the spell; for ChangeHP a percentage of each target's maximum HP
    Text icon;
    Text desc;  // localization key of the description format, {0} being effectValue
    COLUMNS(name, id, cost, effectTarget, targetAmount, effectFunc, effectValue, icon, desc)
};

struct Vip {
    int id;             // the VIP level (key); levels are listed in ids order, which is ascending in the data
    int needVipPoint;   // VIP points from the start of this level to the next; -1 marks the top level
    int vipPointSum;    // the VIP points at which this level begins
    int achievementID;  // the achievement
    COLUMNS(id, needVipPoint, vipPointSum, achievementID)
};

struct VipFeature {
    Text name;  // the feature's name, by which the feature registry (Features.Manager) finds it
    int id;     // feature id (key)
    Text desc;  // localization key of a format whose {0} is the feature's value; empty
    Text alert;
    int descCountry;  // country digit mask
    Ints vipLV;       // the VIP levels, ascending, from which the feature's value changes
    Ints val;         // the value from the VIP level of the same index on
    COLUMNS(name, id, desc, alert, descCountry, vipLV, val)
};

struct Tech {
    Text name;
    int id;
    int country;  // country mask: a tech closed for the build's service zone is not shown
    int Tab;      // research tab of the tech: 0, 1 or 2
    Text icon;
    int group;  // effect group: the current-effect line of a tech's tooltip shows the highest effect value
    int positionX;  // column of the tech in its tab's grid
    int positionY;  // row of the tech in its tab's grid; the item stands at y = 117 × positionY − 376
    int previous;   // id of the prerequisite tech; 0 or less = none
    int maxLv;      // highest level of the tech
    Ints cType;     // per level: goods type (EnumData::GoodsType) paid to research the next level
    Ints cVal;      // per level: amount of cType paid to research the next level
    Ints needRank;  // per level: lowest player (lord) level needed to research the next level
    Ints val;       // per level: the tech's effect value once that level is reached
    int descType;   // 1 = the placeholder of effectDesc stands for the localised name of the Units row whose
    Text effectDesc;  // the effect text, a format with the placeholder {0}
    COLUMNS(name, id, country, Tab, icon, group, positionX, positionY, previous, maxLv, cType, cVal, needRank,
            val, descType, effectDesc)
};
