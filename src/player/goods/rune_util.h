// What all that shows runes shares.
#pragma once

#include "core/texts/localized_text.h"

struct Passive;
class UserUnit;

namespace RuneUtil {

// The name with what the rune's passive puts before it, in the order of the player's language.
std::string GetRuneNameWithPrefix(std::string_view name, std::string_view prefix);

}  // namespace RuneUtil

namespace Util {

// Runes give all of a passive only to heroes who are strong enough in the stat that it goes by. What is left
// of it for one; and told as a range with that, also for a level of the rune.
float GetRunePassiveFixValue(const UserUnit& unit, const Passive& passive, int passiveValue);
std::string GetRunePassiveShortDesc(const UserUnit& unit, const Passive& passive, int passiveValue,
                                    int level = 0);
LocalizedText GetRunePassiveFullDesc(const UserUnit& unit, int passiveId, int passiveValue);

// What decomposing runes yields; empty for other items.
std::string_view GetRuneDecompositionSpriteName(int itemId);
// The number that players are told for an error of the server.
int GetRuneErrorCode(std::string_view errorType);

}  // namespace Util
