// How a thing of the guild's store is split among members.
#pragma once

#include <cstdint>
#include <vector>

namespace PresentShares {

struct Share {
    int allowance = 0;  // the most that the member may still get
    int amount = 0;
    std::int64_t merit = 0;  // by which it can be split
};

// The greatest amount for each member, as far as each may get it, of which there is enough for all.
int FairLevel(const std::vector<Share>& shares, int total);
void SetFairAmount(std::vector<Share>& shares, int amount);
// In proportion to merit. What can't be split stays in the store. False when nobody has any.
bool SplitByMerit(std::vector<Share>& shares, int total);
int TotalAmount(const std::vector<Share>& shares);

}  // namespace PresentShares
