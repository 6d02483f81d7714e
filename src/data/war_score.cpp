/*
 * Splits the points for a victory into a base, a part for the difference in points, and a capped
 * streak.
 */
#include "data/war_score.h"

#include "core/client_const.h"

WarScore WarScore::OfVictory(bool isOverNpc, int pointsAhead, int victoriesInARow) {
    constexpr int overNpc = 5, mostOfStreak = 10;
    constexpr float mostExponent = 5;
    if (isOverNpc) return {.base = overNpc};
    constexpr int base = ClientConst::annihilationWar_eloWinFactor;
    // An even match gives exponent 0 and so the base itself. The cap keeps a huge lead from
    // outgrowing an int before the clamp.
    const float exponent = std::min(
        mostExponent, static_cast<float>(pointsAhead) / ClientConst::annihilationWar_eloWinningPercentage);
    const int score = static_cast<int>(base * std::pow(10.0f, exponent));
    return {
        base,
        std::clamp(score, ClientConst::annihilationWar_eloWinMin, ClientConst::annihilationWar_eloWinMax) -
            base,
        std::min(mostOfStreak, victoriesInARow)};
}
