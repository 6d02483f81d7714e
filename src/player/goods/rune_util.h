// Texts and numbers that all screens with runes share.
#pragma once

#include "core/texts/localized_text.h"

struct Passive;
class UserUnit;

namespace RuneUtil {

// The best tier, of which composeCount runes become another one for ComposePrice silver.
constexpr int bestTier = 4, composeCount = 3, ComposePrice = 1'000'000;

// A rune's name with the prefix from its passive, in the order of the player's language.
std::string GetRuneNameWithPrefix(std::string_view name, std::string_view prefix);

}  // namespace RuneUtil

namespace Util {

// A rune gives the full value of its passive only to a hero with enough of the stat that the passive goes by.
// The next functions tell the value that is left for a hero, and the range with that value, also for a rune
// level.
float GetRunePassiveFixValue(const UserUnit& unit, const Passive& passive, int passiveValue);
std::string GetRunePassiveShortDesc(const UserUnit& unit, const Passive& passive, int passiveValue,
                                    int level = 0);
LocalizedText GetRunePassiveFullDesc(const UserUnit& unit, int passiveId, int passiveValue);

// The picture of a material that decomposed runes yield; empty for other items.
std::string_view GetRuneDecompositionSpriteName(int itemId);
// The error number that players see for a rune error of the server.
int GetRuneErrorCode(std::string_view errorType);

}  // namespace Util
