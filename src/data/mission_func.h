// What a battle asks of the player beside the victory, in a line.
#pragma once

#include "core/texts/localized_text.h"

namespace MissionFunc {

LocalizedText GetMissionString(int missionId);  // Missions id; empty when there is nothing to say

}  // namespace MissionFunc
