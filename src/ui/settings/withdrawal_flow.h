// Leaving the game for good: asks three times, then closes the account. It can be had back for a week.
#pragma once

namespace WithdrawalFlow {

void StartFlow();  // nothing happens while it is running

}  // namespace WithdrawalFlow
