/*
 * Works out the war's numbers: levels, grades, stats, rewards, and whether an action can be taken
 * now. Thresholds and points come from rows of the static tables, many of them constants read by
 * id. The functions change no stored state, so a caller has to keep what At or
 * CalculateActionResource returns for the new points to take effect.
 */
#include "guildwar/entities/rules.h"

#include "core/enums/items.h"
#include "core/rounding.h"
#include "data/tables/guild_war.h"
#include "data/tables/items.h"

namespace GuildWar {

// A missing row reads as 0, which callers take as a normal value: a tresureMaxCount of 0, for
// instance, lets no treasure count.
int GetPermanentDataGuildWarConst(EGuildWarConstantsId id) {
    const GuildWarConstant* const row = Rows<GuildWarConstant>()[ToInt(id)];
    return row ? row->value : 0;
}

bool IsNpcGuild(std::uint64_t guildId) {
    return guildId >= static_cast<std::uint64_t>(
                          GetPermanentDataGuildWarConst(EGuildWarConstantsId::guildWarNPCGuildMinId));
}

// Looks at all rows, so their order doesn't matter, and skips those with a sum of 0. With sums of
// 100 for level 2 and 300 for level 3, 250 exp gives level 2, and 99 gives level 1.
int GetCorpsLevel(int exp) {
    int level = 1;
    for (const GuildWarLevelExp& row : Rows<GuildWarLevelExp>())
        if (row.corpsExpSum != 0 && row.corpsExpSum <= exp) level = std::max(level, row.id);
    return level;
}

// A threshold belongs to the higher grade: with 1000 and 3000, a power of 999 is grade 1, 1000 is
// 2 and 3000 is 3.
int GetCorpsSizeGrade(int militaryPower, bool isSiegeWeapon) {
    using enum EGuildWarConstantsId;
    if (militaryPower <
        GetPermanentDataGuildWarConst(isSiegeWeapon ? siegeWeaponSizeGrade1 : corpsSizeGrade1))
        return 1;
    const auto second = isSiegeWeapon ? siegeWeaponSizeGrade2 : corpsSizeGrade2;
    return militaryPower < GetPermanentDataGuildWarConst(second) ? 2 : 3;
}

// Level 1 has the plain statRate, and each further level adds statRatePlus. A base of 51 with rate
// 100 and plus 25 at level 3 gives 51 x 1.5 = 76.5, rounded down to 76.
int CalculateCorpsStat(int baseStat, int statRate, int statRatePlus, int level) {
    const auto rate = static_cast<float>(statRate + statRatePlus * (level - 1)) / 100;
    return FloorToInt(static_cast<float>(baseStat) * rate);
}

// PointsOfSupplies counts from leastSupply to find a level's constant, so the constants for these
// six levels have to follow one another in the enum.
constexpr int leastSupply = 7, bestSupply = 12;  // levels of treasures

bool IsSupply(const Item& treasure, int level) {
    using enum EnumData::TreasureType;
    constexpr int highestTier = 7;
    const EnumData::TreasureType type{treasure.tresureType};
    return level >= leastSupply &&
           (type == HERO_OWNED || type == MULTIPLAY2 || (type == MULTIPLAY1 && treasure.tier == highestTier));
}
int PointsOfSupplies(std::vector<int> levels) {
    using enum EGuildWarConstantsId;
    // Best levels first, so that the limit cuts off the lowest: of 7, 12 and 9 with a limit of 2,
    // only 12 and 9 count.
    std::ranges::sort(levels, std::greater());
    // A negative limit would become huge as size_t, hence the max with 0.
    const auto most = static_cast<std::size_t>(std::max(0, GetPermanentDataGuildWarConst(tresureMaxCount)));
    int points = 0;
    for (std::size_t i = 0; i < std::min(levels.size(), most); ++i)
        if (levels[i] >= leastSupply && levels[i] <= bestSupply)
            points += GetPermanentDataGuildWarConst(
                EGuildWarConstantsId{ToInt(s_userStatTreasureEnhancePoint7) + levels[i] - leastSupply});
    return points;
}

// The table tells how many corps a side may have, for each number of attackers from 0 on.
int MostAttackers(const GuildWarTown& town) { return town.attackerAmount.size() - 1; }

int RewardOfTown(const GuildWarTown& town, int rewardGrade) {
    // Grades run against the field numbers: 0 or less gives Reward3, and 3 or more gives Reward0.
    const int rewards[] = {town.Reward3, town.Reward2, town.Reward1, town.Reward0};
    return rewards[std::clamp(rewardGrade, 0, 3)];
}
int RewardFor(int contribution) {
    // Both ends of a row's range belong to it, and the first row that fits wins.
    for (const GuildWarContributionReward& row : Rows<GuildWarContributionReward>())
        if (row.minContribution <= contribution && contribution <= row.maxContribution) return row.reward0;
    return 0;
}

// With 2 of 10 points, 1 point per 60 seconds and 150 seconds gone, two periods are full: the
// result has 4 points, and its since moves on by 120 seconds. Points already above max are kept,
// not cut.
ActionPoints ActionPoints::At(std::int64_t now) const {
    ActionPoints then = *this;
    then.since = now;
    if (current >= max) return then;
    then.current = max;
    // Without a recovery time the points are full at once, and the division below never sees 0.
    if (recoveryTime <= 0) return then;
    const std::int64_t period = std::int64_t{recoveryTime} * 1000;
    const std::int64_t times = std::max<std::int64_t>(0, now - since) / period;
    const std::int64_t points = current + times * recoveryAmount;
    if (points >= max) return then;
    then.current = static_cast<int>(points);
    then.since = since + times * period;  // a recovery period that has begun goes on
    return then;
}

IActionResourceCalculated CalculateActionResource(std::int64_t now, std::int64_t sourceCooldownTime,
                                                  int cooldownSecs, int chargeActionPoint,
                                                  const ActionPoints& points) {
    // While the cooldown runs, only its end is filled in, and the points aren't worked out.
    if (now < sourceCooldownTime) return {.cooldown_time = sourceCooldownTime};
    const ActionPoints then = points.At(now);
    const int charge = std::max(0, chargeActionPoint);
    // An action that costs nothing needs no points. With 5 points a charge of 3 leaves 2; with 2
    // points it isn't available and nothing is taken.
    const bool available = charge == 0 || then.current >= charge;
    return {available, now + std::int64_t{cooldownSecs} * 1000, then.current - (available ? charge : 0),
            then.since};
}

CorpsCustomActionResource GetCorpsCustomActionResource(ECorpsCustomActionType type) {
    using enum ECorpsCustomActionType;
    switch (type) {
        case Move:
            return {.name = "이동", .category = EFunctionCategory::Move};
        case Dismiss:
            // The only cooldown set here, read from the constants at each call.
            return {.cooldownTime = GetPermanentDataGuildWarConst(EGuildWarConstantsId::corpsDismissCoolTime),
                    .name = "해산",
                    .category = EFunctionCategory::Corps};
        case MountSiegeWeapon:
            return {.name = "병기", .category = EFunctionCategory::Corps};
        case DismountSiegeWeapon:
            return {.name = "병기 해제", .category = EFunctionCategory::Corps};
        case GlobalCool:
            return {.name = "글로벌 쿨타임", .category = EFunctionCategory::Corps};
        default:
            return {};
    }
}

}  // namespace GuildWar
