/*
 * Translates between experience and levels and works out how far heroes, soldiers, guilds,
 * facilities and runes can grow. Users, heroes, weapons, armor, VIP points and siege facilities
 * share one binary search, FindBand, over rows that hold the sum at which a level begins and the
 * need up to the next. Guilds, classes and runes keep their levels in other shapes and are
 * searched by loops of their own. Where a missing row counts as broken game data, the call throws
 * instead of guessing a level.
 */
#include "data/level_util.h"

#include "core/features.h"
#include "data/kinds.h"
#include "data/tables/guild_siege.h"
#include "data/tables/guilds.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/runes.h"
#include "player/user_data.h"
#include "player/user_info.h"

namespace {

// A level begins with a sum of experience and needs some more to the next one; the highest needs -1.
bool IsInBand(std::int64_t amount, std::int64_t need, std::int64_t sum) {
    // The band is half open: with sum 100 and need 50 it covers 100 to 149, and 150 belongs to the
    // next level. A need of -1 accepts every amount, even one below the sum, so callers must rule
    // out the lower levels first. The 64-bit parameters keep sum + need from overflowing.
    return need == -1 || (sum <= amount && amount < sum + need);
}

// The level that covers an amount: its row, a pointer to it, or none. Levels stand in ascending order.
template <class Rows, class Column>
auto FindBand(const Rows& rows, int amount, Column need, Column sum) {
    // std::invoke reads a column from a row as well as from a pointer to one, so tables and lists
    // of pointers both work.
    auto first = rows.begin(), last = rows.end();
    while (first != last) {
        // Rounding down matters: the last row is probed only when it is the only one left. Its
        // need of -1 would otherwise match amounts that belong to lower levels. With three rows
        // the search probes the second, and the third only after the amount has proved too high
        // for the second.
        const auto middle = first + (last - first - 1) / 2;
        const int levelSum = std::invoke(sum, *middle);
        if (IsInBand(amount, std::invoke(need, *middle), levelSum)) return middle;
        if (amount < levelSum)
            last = middle;
        else
            first = middle + 1;
    }
    return rows.end();
}

// The row's id is the level itself, so the ids of these tables have to be levels.
template <class Row>
int LevelOf(const Table<Row>& table, int amount, int Row::*need, int Row::*sum) {
    const auto row = FindBand(table, amount, need, sum);
    if (row == table.end())
        throw std::runtime_error(
            "LevelUtil::GetUnitLevel 레벨을 찾을 수가 없습니다. PermanentData 확인이 필요합니다.");
    return row->id;
}

int ExpSumOf(int level, int LevelExp::*sum) {
    const auto& levels = Rows<LevelExp>();
    // The number of rows serves as the highest level, which relies on ids running from 1 without
    // gaps. With 100 rows, level 130 reads row 100 and level 0 reads row 1.
    const LevelExp* const row = levels[std::max(std::min(level, levels.size()), 1)];
    if (!row)
        throw std::runtime_error(
            "LevelUtil::GetUserExpSum 레벨을 찾을 수가 없습니다. PermanentData 확인이 필요합니다.");
    return row->*sum;
}

int GuildColumn(int level, int Guild::*column) {
    const auto& guilds = Rows<Guild>();
    // Rows are taken by position, not by id: level 1 is the first row, and levels outside the
    // table use its nearest end.
    return guilds.empty() ? 0 : guilds.begin()[std::clamp(level - 1, 0, guilds.size() - 1)].*column;
}

int SoldierLevelLimit(int userLevel, std::uint64_t uid, const char* missing) {
    const LevelExp* const row = Rows<LevelExp>()[userLevel];
    if (!row) throw std::runtime_error(missing);
    // Research adds to the limit of the user level, but the total stops at 99: 95 + 6 gives 99.
    return std::min(row->soldierMaxLv + Features::Manager::GetValue(Ids::soldierTraining, uid),
                    LevelUtil::highestSoldierLevel);
}

std::vector<const GuildSiegeTownFacilityByLV*> FacilityLevels(int facilityId) {
    const GuildSiegeTownFacility* const facility = Rows<GuildSiegeTownFacility>()[facilityId];
    if (!facility)
        throw std::runtime_error("LevelUtil::GetGuildFacilityLevel Facility Data를 찾을 수가 없습니다.");
    std::vector<const GuildSiegeTownFacilityByLV*> levels;
    // Ids without a row are skipped. The order of byLv is kept, and FindBand depends on it being
    // ascending.
    for (const int id : facility->byLv)
        if (const auto* level = Rows<GuildSiegeTownFacilityByLV>()[id]) levels.push_back(level);
    return levels;
}

}  // namespace

namespace LevelUtil {

int GetUserLevel(int exp) {
    return LevelOf(Rows<LevelExp>(), exp, &LevelExp::userNeedEXP, &LevelExp::userExpSum);
}
int GetUnitLevel(int exp) {
    const auto& levels = Rows<LevelExp>();
    const auto row = FindBand(levels, exp, &LevelExp::unitNeedEXP, &LevelExp::unitExpSum);
    // Unlike the other levels found through LevelOf, a hero's level falls back to 1 rather than
    // throwing, for instance when the experience is negative.
    return row == levels.end() ? 1 : row->id;
}
int GetWeaponLevel(int exp) {
    return LevelOf(Rows<LevelExp>(), exp, &LevelExp::weaponNeedEXP, &LevelExp::weaponExpSum);
}
int GetArmorLevel(int exp) {
    return LevelOf(Rows<LevelExp>(), exp, &LevelExp::armorNeedEXP, &LevelExp::armorExpSum);
}
int GetVipLevel(int point) { return LevelOf(Rows<Vip>(), point, &Vip::needVipPoint, &Vip::vipPointSum); }

int GetUserExpSum(int lev) { return ExpSumOf(lev, &LevelExp::userExpSum); }
int GetUnitExpSum(int lev) { return ExpSumOf(lev, &LevelExp::unitExpSum); }
int GetWeaponExpSum(int lev) { return ExpSumOf(lev, &LevelExp::weaponExpSum); }
int GetArmorExpSum(int lev) { return ExpSumOf(lev, &LevelExp::armorExpSum); }

int GetGuildLevel(int exp) {
    const auto& guilds = Rows<Guild>();
    // Searches from the top for the first sum that is reached. The lowest row isn't tested, since
    // the answer is 1 anyway when no higher one fits; an empty table ends there too.
    for (int i = guilds.size() - 1; i >= 1; --i)
        if (const Guild& guild = guilds.begin()[i]; guild.expSum <= exp)
            return std::min(guild.level, guilds.end()[-1].level);
    return 1;
}
int GetGuildNeedExp(int level) { return GuildColumn(level, &Guild::needExp); }
int GetGuildExpSum(int level) { return GuildColumn(level, &Guild::expSum); }

int GetJobLevelFromUnitLevel(int jobTypeId, int unitLevel) {
    const JobType* const jobType = Rows<JobType>()[jobTypeId];
    if (!jobType) return 0;
    // Each entry of lv is the level at which its class ends. With {20, 40, 60}, level 19 falls in
    // job level 0 and level 20 in 1. Level 65 finds no limit and would give 3, so the result is
    // capped at 2.
    const auto next = std::ranges::find_if(jobType->lv, [&](int limit) { return limit > unitLevel; });
    return std::min(static_cast<int>(next - jobType->lv.begin()), GetMaxJobLevel(jobType));
}
int GetJobLevelThatReaches(int jobTypeId, int unitLevel) {
    // One level less makes a limit count for the class that ends there: with a first limit of 20,
    // level 20 is still reached by job level 0.
    return GetJobLevelFromUnitLevel(jobTypeId, unitLevel - 1);
}
int GetMaxLevel(int jobType) {
    const JobType* const row = Rows<JobType>()[jobType];
    return GetMaxLevel(row, GetMaxJobLevel(row));
}
int GetMaxLevel(const JobType* jobType, int jobLevel) {
    if (!jobType) return 0;
    return jobLevel < 0 ? 1 : jobType->lv.Nearest(jobLevel);
}
int GetMaxJobLevel(const JobType* jobType) { return jobType ? std::max(jobType->lv.size() - 1, 0) : 0; }
int GetMaxReinforceLevel(int jobType) {
    const TierUp* const row = Rows<TierUp>()[jobType];
    return row ? row->tier.size() : 0;
}

int GetMaxSoldierLevel(std::uint64_t uid) {
    const UserData* const player = UserData::Of();
    // The user level is that of the player who plays here; uid only selects whose research counts.
    return SoldierLevelLimit(player ? player->info->level() : 0, uid,
                             "levelExps::레벨 테이블을 찾을 수가 없습니다. PermanentData 확인이 필요합니다.");
}
int GetLimitedSoldierLevel(std::uint64_t uid, int userLevel) {
    return SoldierLevelLimit(userLevel, uid,
                             "levelExps::레벨을 찾을 수가 없습니다. PermanentData 확인이 필요합니다.");
}
// The steps of the line's automatic weapon come first, searched from the highest down. Without
// such a weapon, or below its lowest step, every seven levels make a step, up to the number of
// tiers: level 30 gives 30 / 7 = 4.
int GetSoldierReinforce(int level, int jobTypeId) {
    const JobType* const jobType = Rows<JobType>()[jobTypeId];
    if (const AutoEquip* const equip = jobType ? Rows<AutoEquip>()[jobType->autoWeaponId] : nullptr)
        for (int step = equip->Lv.size() - 1; step >= 0; --step)
            if (equip->Lv[step] <= level) return step;
    const TierUp* const tierUp = Rows<TierUp>()[jobTypeId];
    if (!tierUp)
        throw std::runtime_error("tierUp 정보를 찾을 수가 없습니다. PermanentData 확인이 필요합니다.");
    return std::min(level / 7, tierUp->tier.size());
}

FacilityLevel GetGuildSiegeLevelUpInfo(int facilityId, int curExp) {
    using Level = GuildSiegeTownFacilityByLV;
    const auto levels = FacilityLevels(facilityId);
    const auto found = FindBand(levels, curExp, &Level::expNeeded, &Level::expSum);
    // Experience that fits no band gives the defaults of FacilityLevel, which describe level 1.
    if (found == levels.end()) return {};
    const Level& level = **found;
    return {level.facilityLv, level.expNeeded, level.expSum, level.needGuildLv};
}
int GetGuildFacilityLevel(int facilityId, int exp) { return GetGuildSiegeLevelUpInfo(facilityId, exp).lv; }
int GetGuildSiegeMaxLevelByGuildLevel(int facilityId, int guildLv) {
    int highest = 1;
    for (const GuildSiegeTownFacilityByLV* level : FacilityLevels(facilityId))
        if (level->needGuildLv <= guildLv) highest = std::max(highest, level->facilityLv);
    return highest;
}

int GetRunePassiveLevel(int exp, int tier) {
    const auto& rows = Rows<RunePassiveExp>();
    // A known tier starts at 0 and the loop raises it; an unknown tier stays at 1. With sums {0,
    // 10, 30} and needs {10, 20, -1}, experience 15 fails the first band and fits the second, so
    // the level is 2.
    int level = rows.First(&RunePassiveExp::tier, tier) ? 0 : 1;
    for (const RunePassiveExp& row : rows) {
        if (row.tier != tier) continue;
        for (int i = 0; i < row.expSum.size(); ++i) {
            level = i + 1;
            if (IsInBand(exp, row.needEXP[i], row.expSum[i])) break;
        }
    }
    return level;
}
int GetRuneMaxLevel(int tier) {
    // The entry with need -1 is the highest level, and levels count from 1: {10, 20, -1} gives 3.
    for (const RunePassiveExp& row : Rows<RunePassiveExp>())
        if (row.tier == tier && row.needEXP.Contains(-1)) return row.needEXP.IndexOf(-1) + 1;
    return 1;
}
const RunePassiveExp* GetCurrentRuneExpPd(int exp, int tier) {
    const RunePassiveExp* last = nullptr;
    for (const RunePassiveExp& row : Rows<RunePassiveExp>()) {
        if (row.tier != tier) continue;
        last = &row;
        // Here the upper end of a band still belongs to it, unlike in IsInBand, so experience that
        // just completes a row's last need stays with that row. Beyond all bands the tier's last
        // row is returned, and null if the tier has none.
        for (int i = 0; i < row.needEXP.size() && row.needEXP[i] != -1; ++i)
            if (row.expSum[i] <= exp && exp <= std::int64_t{row.expSum[i]} + row.needEXP[i]) return &row;
    }
    return last;
}
int GetRunePassiveExp(int level, int tier) {
    const RunePassiveExp* const row = Rows<RunePassiveExp>().First(&RunePassiveExp::tier, tier);
    return row ? row->expSum.Get(static_cast<std::size_t>(level) - 1, 1) : 1;
}

}  // namespace LevelUtil
