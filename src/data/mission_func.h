// The text of a battle's mission beside the victory.
#pragma once

#include "core/texts/localized_text.h"

namespace MissionFunc {

LocalizedText GetMissionString(int missionId);  // Missions id; empty when there is nothing to say

}  // namespace MissionFunc
