// The passives that treasures get by enhancement: one that grows with each level, and two that are drawn.
#pragma once

#include "core/texts/localized_text.h"
#include "data/columns.h"

struct TreasureEnhancePassive;

namespace Util {

// The level of enhancement that opens one of the two places; 0 for others.
int GetTreasurePassiveUnlockLevel(int index);

// The texts of a TreasureEnhancePassives row. A missing row is logged.
Text GetTreasureEnhancePassiveName(int passiveTriggerId);
std::string_view GetTreasureEnhancePassiveType(int passiveTriggerId);
LocalizedText GetTreasureEnhancePassiveDesc(int passiveTriggerId, bool useShortDesc = false);

// Draws a passive for a place, as the game data has them drawn, but never `ignore`; none when there is no
// other.
const TreasureEnhancePassive* GetRandomTreasureEnhancePassive(int tier, int enhanceType, int unlockLevel,
                                                              int ignore);

// The change of the growing passive between two enhancement levels. The text is empty when the passives
// differ.
LocalizedText GetTreasureGrowPassiveDeltaString(int itemTier, int enhanceType, int curLevel,
                                                int changedLevel);
// The level of enhancement at which the growing passive changes next; 0 for none.
int GetTreasureNextGrowLevel(int itemTier, int enhanceType, int level);

}  // namespace Util
