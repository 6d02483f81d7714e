// The passives that treasures get by enhancement: one that grows with each level, and two that are drawn.
#pragma once

#include "core/texts/localized_text.h"
#include "data/columns.h"

struct TreasureEnhancePassive;

namespace Util {

// The level of enhancement that opens one of the two places; 0 for others.
int GetTreasurePassiveUnlockLevel(int index);

// By TreasureEnhancePassives id. One that isn't there is logged.
Text GetTreasureEnhancePassiveName(int passiveTriggerId);
std::string_view GetTreasureEnhancePassiveType(int passiveTriggerId);
LocalizedText GetTreasureEnhancePassiveDesc(int passiveTriggerId, bool useShortDesc = false);

// One for a place, as the game data has them drawn, but never `ignore`; none without any.
const TreasureEnhancePassive* GetRandomTreasureEnhancePassive(int tier, int enhanceType, int unlockLevel,
                                                              int ignore);

// What another level makes of the growing passive. Empty when there is nothing to compare.
LocalizedText GetTreasureGrowPassiveDeltaString(int itemTier, int enhanceType, int curLevel,
                                                int changedLevel);

}  // namespace Util
