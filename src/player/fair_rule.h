// How far the strength that players have bought or built up counts, in modes where they meet on even terms.
#pragma once

#include "engine/log.h"

struct FairRule {
    int treasureEnhance = 12;          // highest level of enhancement that counts
    int treasureEnhancePassive = 12;   // … and up to which its passives do
    bool rune = true, runeSet = true;  // runes count, and what they give together
    int runeEnhance = 5;               // highest level of a rune that counts
};

namespace FairRuleManager {

// Of the current battle mode; one without limits where none is in force.
inline FairRule GetFairRule() { return NOT_BUILT("fair rules"); }

}  // namespace FairRuleManager
