// Whether anything waits for the player behind the button of the management screens: rewards of missions,
// lineages that open for nothing, research within reach, new items and bonds.
#pragma once

namespace Util {

bool CheckManagementBtnAlarm();

}  // namespace Util
