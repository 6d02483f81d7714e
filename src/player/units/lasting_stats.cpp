/*
 * Computes stats from table rows and from point counts that the caller passes in. Points are
 * capped before they turn into a bonus, and guild war stats are capped once more at the job type's
 * maximum. A missing table row adds nothing.
 */
#include "player/units/lasting_stats.h"

#include "core/client_const.h"
#include "core/rounding.h"
#include "data/tables/guild_war.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/goods/rune_util.h"
#include "player/units/user_unit.h"

GeneralStat Util::GetBasicStat(const Unit& unit, const GeneralStat& training, int mostPoints) {
    // Each stat is trained with an item of its own.
    const auto trained = [&](int stat, int points, int itemId) {
        const Item* const item = Rows<Item>()[itemId];
        // With mostPoints at 100 and an effectValue of 2, 120 points count as 100 and add 200.
        return stat + (item ? std::min(points, mostPoints) * item->effectValue : 0);
    };
    return {trained(unit.str, training.str, ClientConst::ITEM_STR_UP),
            trained(unit.cha, training.cha, ClientConst::ITEM_CHA_UP),
            trained(unit.wis, training.wis, ClientConst::ITEM_WIS_UP),
            trained(unit.dex, training.dex, ClientConst::ITEM_DEX_UP),
            trained(unit.luck, training.luck, ClientConst::ITEM_LUCK_UP)};
}

TroopStat Util::GetMostTroopStat(const JobType& jobType) {
    // INT32_MAX leaves the sixth stat without a cap when Min is taken.
    return {jobType.maxAtk, jobType.maxDef, jobType.maxInt, jobType.maxAgi, jobType.maxMor, INT32_MAX};
}

TroopStat Util::GetGuildWarTroopStat(const TroopStat& plain, const JobType& jobType, int passivePoints,
                                     int runePoints) {
    const auto share = [](int points) {
        return std::floor(static_cast<float>(points) / UserUnit::pointsOfOnePercent) / 100;
    };
    // Each kind of points is capped by itself and rounded down to whole percents before the two
    // are added. If 10 points made one percent, 57 and 38 would give 0.05 + 0.03 = 0.08, not 0.09.
    const float bonus = share(std::min(passivePoints, UserUnit::mostPassivePoints)) +
                        share(std::min(runePoints, UserUnit::mostRunePoints));
    const auto part = [=](int stat) { return FloorToInt(bonus * static_cast<float>(stat)); };
    return TroopStat::Min(GetMostTroopStat(jobType),
                          plain + TroopStat(part(plain.atk), part(plain.def), part(plain.inte),
                                            part(plain.agi), part(plain.mor), 0));
}
int Util::GetGuildWarRunePoint(int tier, int level) {
    constexpr int beforeFirstLevel = 15280037;
    // The rows follow one another by level, level 3 being row 15280040, so a level out of range
    // must not get as far as the lookup.
    if (tier < RuneUtil::bestTier || level < 1 || level > ClientConst::maxRuneEnhanceLevel) return 0;
    const auto* const worth = Rows<GuildWarConstant>()[beforeFirstLevel + level];
    return worth ? worth->value : 0;
}
