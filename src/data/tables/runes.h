#pragma once

#include <vector>

#include "core/enums/items.h"
#include "data/columns.h"

// A kind of rune.
struct Rune {
    int id;
    Text name;
    int tier;             // tier (star grade) of the rune, from 1
    int type;             // colour type, EnumData::RuneType: 0 BLUE, 1 RED, 2 WHITE, 3 BLACK
    int mainStat;         // main stat, EnumData::RuneMainStat: 0 ATK, 1 DEF, 2 INT, 3 AGI, 4 MOR, 5 HP, 6 MP
    Text atlas;           // folder of the rune's picture
    Text icon;            // name of the rune's picture
    int atk;              // amount that an equipped rune adds to its unit's troop stat atk
    int def;              // as atk, for the troop stat def
    int inte;             // as atk, for the troop stat inte
    int agi;              // as atk, for the troop stat agi
    int mor;              // as atk, for the troop stat mor
    int hp;               // maximum HP that an equipped rune adds to its unit
    int mp;               // maximum MP that an equipped rune adds to its unit
    int decomposeType;    // Items id (a raid soul material) that decomposing the rune yields
    int decomposeAmount;  // how many of that item one rune yields
    int reproductionAmount;  // number of raid steles needed to keep the rune
    int reinforceType;       // Items id (a raid soul material) spent to reinforce the rune
    int country;             // country mask
    Text desc;               // the rune's description (rune tooltips)
    COLUMNS(id, name, tier, type, mainStat, atlas, icon, atk, def, inte, agi, mor, hp, mp, decomposeType,
            decomposeAmount, reproductionAmount, reinforceType, country, desc)
};

// The passive that a rune carries.
struct RunePassive {
    Text name;  // the passive's name (the rune list's passive filter, the message listing retrieved runes)
    int id;
    int passive;  // id of the special action (Passives row) that the rune gives its unit
    Ints val;     // value of that special action by the rune's passive level
    Ints rate;
    Text prefix;  // the prefix shown before the rune's name
    int typeCode;
    int country;  // country mask
    int minTier;
    COLUMNS(name, id, passive, val, rate, prefix, typeCode, country, minTier)
};

// Experience and levels of the runes of one tier.
struct RunePassiveExp {
    int id;
    int tier;      // the rune tier that this curve serves
    Ints needEXP;  // entry k: experience needed to go from level k + 1 to level k + 2
    Ints expSum;   // entry k: total experience at which level k + 1 begins
    COLUMNS(id, tier, needEXP, expSum)
};

// Runes that give a passive when worn together.
struct RuneSet {
    int id;
    int unlock;         // 1: the set list always shows the runes that the set asks for
    Ints type;          // the runes that the set asks for, index for index with mainStat
    Ints mainStat;      // see type
    int country;        // country mask
    int minTier;        // lowest tier of the runes that the set asks for
    int passiveListId;  // PassiveLists id that an active set gives its unit as a special action
    Text filterName;    // the set's button in the rune list's set filter
    COLUMNS(id, unlock, type, mainStat, country, minTier, passiveListId, filterName)
};

struct RuneBoxShop {
    Text name;
    int id, country;
    int boxType;   // order of the rune box list: by ascending boxType, then by ascending id
    Text perDesc;  // the text in the box's information tooltip
    int goodType, cost;
    int needItemId;     // Items id paid for the box; the price is shown with that item's icon
    int needItemCount;  // price of one box in that item
    Text icon;          // texture name of the box in the shop
    Text boxEffect;     // name of the box model shown while the box opens
    int getPlace;       // where the paying item is obtained, EnumData::ShortCutType
    Text desc;          // the text of that popup
    Text bonusDesc;     // the description beside the box's bonus gauge
    COLUMNS(name, id, country, boxType, perDesc, goodType, cost, needItemId, needItemCount, icon, boxEffect,
            getPlace, desc, bonusDesc)
};

// What replacing a rune can give, by its tier.
struct RuneChangeRatio {
    int id;
    Ints dstTier;  // entry k (counted from 0)
    COLUMNS(id, dstTier)
};

namespace PermanentDataUtil {

bool isRuneShopValid(int id);
Text GetRuneShopDesc(int id);
// The rune of exactly this tier, and all from it upwards.
const Rune* GetRune(EnumData::RuneType runeType, EnumData::RuneMainStat mainStat, int minTier);
std::vector<const Rune*> GetRunes(EnumData::RuneType runeType, EnumData::RuneMainStat mainStat, int minTier);

}  // namespace PermanentDataUtil
