// Leaving the game for good: asks three times, then closes the account. The player can have the account back
// for a week.
#pragma once

namespace WithdrawalFlow {

void StartFlow();  // does nothing while the flow is running

}  // namespace WithdrawalFlow
