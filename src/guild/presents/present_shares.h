// Splits a thing of the guild's store among members.
#pragma once

#include <cstdint>
#include <vector>

namespace PresentShares {

struct Share {
    int allowance = 0;  // the most that the member may still get
    int amount = 0;
    std::int64_t merit = 0;  // SplitByMerit goes by this
};

// The greatest equal amount for all members for which there is enough; nobody gets more than the own
// allowance.
int FairLevel(const std::vector<Share>& shares, int total);
void SetFairAmount(std::vector<Share>& shares, int amount);
// Splits the total in proportion to merit. A remainder stays in the store. False when nobody has any merit.
bool SplitByMerit(std::vector<Share>& shares, int total);
int TotalAmount(const std::vector<Share>& shares);

}  // namespace PresentShares
