#include "guild/presents/present_shares.h"

#include <algorithm>
#include <numeric>

namespace PresentShares {

int FairLevel(const std::vector<Share>& shares, int total) {
    std::vector<int> allowances;
    for (const Share& share : shares)
        if (share.allowance > 0) allowances.push_back(share.allowance);
    std::ranges::sort(allowances);
    std::int64_t given = 0;
    int level = 0;
    for (std::size_t i = 0; i < allowances.size(); ++i) {
        const auto rest = static_cast<std::int64_t>(allowances.size() - i);
        const std::int64_t next = given + (allowances[i] - level) * rest;
        if (next >= total)
            return static_cast<int>(std::min<std::int64_t>(allowances[i], level + (total - given) / rest));
        level = allowances[i];
        given = next;
    }
    return level;
}

void SetFairAmount(std::vector<Share>& shares, int amount) {
    for (Share& share : shares) share.amount = std::min(share.allowance, amount);
}

bool SplitByMerit(std::vector<Share>& shares, int total) {
    std::int64_t all = 0;
    for (const Share& share : shares)
        if (share.allowance > 0) all += share.merit;
    if (all < 1) return false;
    for (Share& share : shares)
        share.amount =
            share.allowance > 0
                ? static_cast<int>(std::min<std::int64_t>(share.allowance, total * share.merit / all))
                : 0;
    return true;
}

int TotalAmount(const std::vector<Share>& shares) {
    return std::accumulate(shares.begin(), shares.end(), 0,
                           [](int sum, const Share& share) { return sum + share.amount; });
}

}  // namespace PresentShares
