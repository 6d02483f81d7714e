#pragma once

#include <span>
#include <vector>

#include "core/battle/rune_stat.h"
#include "core/enums/items.h"
#include "data/table.h"

// A kind of rune.
struct Rune {
    int id;
    Text name;
    int tier;      // stars
    int type;      // EnumData::RuneType
    int mainStat;  // EnumData::RuneMainStat
    Text atlas;    // folder of the rune's picture
    Text icon;     // name of the rune's picture
    int atk;
    int def;   // as atk, for the troop stat def
    int inte;  // as atk, for the troop stat inte
    int agi;   // as atk, for the troop stat agi
    int mor;   // as atk, for the troop stat mor
    int hp;
    int mp;
    int decomposeType;       // Items id of what the rune leaves when taken apart
    int decomposeAmount;     // how much the rune leaves when taken apart
    int reproductionAmount;  // raid steles that it costs to keep it
    int reinforceType;       // Items id of the material for reinforcing the rune
    int country;             // country mask
    Text desc;               // the rune's description (rune tooltips)
    RuneStat stat() const { return {atk, def, inte, agi, mor, hp, mp}; }
    COLUMNS(id, name, tier, type, mainStat, atlas, icon, atk, def, inte, agi, mor, hp, mp, decomposeType,
            decomposeAmount, reproductionAmount, reinforceType, country, desc)
};

// The passive that a rune carries.
struct RunePassive {
    Text name;
    int id;
    int passive;  // Passives
    Ints val;     // value at each level of the passive
    Ints rate;
    Text prefix;  // prefix of the rune's name
    int typeCode;
    int country;  // country mask
    int minTier;
    COLUMNS(name, id, passive, val, rate, prefix, typeCode, country, minTier)
};

// Experience and levels of the runes of one tier.
struct RunePassiveExp {
    int id;
    int tier;      // the rune tier that this curve serves
    Ints needEXP;  // by level, from 1
    Ints expSum;   // up to each level, from 1
    COLUMNS(id, tier, needEXP, expSum)
};

// Runes that give a passive when worn together.
struct RuneSet {
    int id;
    int unlock;     // 1: players always see what belongs to it
    Ints type;      // EnumData::RuneType of each rune in the set
    Ints mainStat;  // EnumData::RuneMainStat of each rune in the set
    int country;    // country mask
    int minTier;
    int passiveListId;  // PassiveLists id that a complete set gives
    Text filterName;
    COLUMNS(id, unlock, type, mainStat, country, minTier, passiveListId, filterName)
};

struct RuneBoxShop {
    Text name;
    int id, country;
    int boxType;  // order in lists
    Text perDesc;
    int goodType, cost;
    int needItemId;     // Items id of what the box is paid with
    int needItemCount;  // price of one box in that item
    Text icon;
    Text boxEffect;
    int getPlace;    // where the paying item is obtained, EnumData::ShortCutType
    Text desc;       // tells where the paying item is obtained
    Text bonusDesc;  // text beside the gauge of bonuses
    COLUMNS(name, id, country, boxType, perDesc, goodType, cost, needItemId, needItemCount, icon, boxEffect,
            getPlace, desc, bonusDesc)
};

// How much of a rune's experience goes over to the one that replaces it, by its tier.
struct RuneChangeRatio {
    int id;
    Ints dstTier;  // percent, for each tier of the new one
    COLUMNS(id, dstTier)
};

namespace PermanentDataUtil {

bool isRuneShopValid(int id);
Text GetRuneShopDesc(int id);
int GetRuneBoxPrice(const RuneBoxShop& box, int count);  // every eleventh box is free
// The rune of exactly this tier, and all from it upwards.
const Rune* GetRune(EnumData::RuneType runeType, EnumData::RuneMainStat mainStat, int minTier);
std::vector<const Rune*> GetRunes(EnumData::RuneType runeType, EnumData::RuneMainStat mainStat, int minTier);
// The set of the highest tier that the runes complete; of several the first.
const RuneSet* GetCompleteRuneSet(std::span<const int> runeIds);

// Whether players can get no rune of a higher tier.
bool IsMaxRuneTier(int tier);

// How much of a rune's experience the one that replaces it takes over, in thousandths; and that experience.
int GetRuneRestoreRatio(int sourceRuneId, int targetRuneId);
int GetRuneRestoreExp(int sourceRuneId, int targetRuneId, int exp);

}  // namespace PermanentDataUtil
