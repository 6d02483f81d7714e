// The alarm of the management button shows that something waits for the player there: mission rewards,
// lineages that open for nothing, research within reach, new items and relations.
#pragma once

namespace Util {

bool CheckManagementBtnAlarm();
int CountStoryMissions();  // missions outside of the daily ones whose rewards wait

}  // namespace Util
