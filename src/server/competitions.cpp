// The ranked competition on the local game server. A season lasts a week; whoever has fought enough in it
// finds a reward in the next one.
#include "data/tables/competitions.h"
#include "core/client_const.h"
#include "data/permanent_data.h"
#include "data/tables/rankings.h"
#include "data/tables/seasons.h"
#include "server/goods.h"
#include "server/seasons.h"

namespace {

// Both collections hold one record for a week, recognized by its limit_day: the first has the
// points, the second the wins and losses.
constexpr const char* seasons = "competitionInfo";
constexpr const char* matches = "competitionStatSeason";
constexpr int firstPoints = 1000;

const PermanentData& Tables() { return PermanentData::instance(); }
// A week is named by its end, with the largest unit first and a fixed width, so comparing the
// names as strings compares the times.
std::string ThisWeek(World& world) { return EndOfWeek(world.Now()).ToString("yyyyMMddHH"); }
std::string WeekOf(const json::object& record) { return JsonObject(record).Get("limit_day", ""); }

// Of this week, or the last before it; none when the player hasn't been there.
const json::object* RecordOf(Holder& player, const char* collection, const std::string& week) {
    for (const auto& [key, record] : player[collection])
        if (WeekOf(record) == week) return &record;
    return nullptr;
}
// Takes the latest record before this week. It can be older than last week when the player stayed
// away in between.
const json::object* SeasonBefore(World& world, Holder& player) {
    const json::object* latest = nullptr;
    for (const auto& [key, record] : player[seasons])
        if (WeekOf(record) < ThisWeek(world) && (!latest || WeekOf(*latest) < WeekOf(record)))
            latest = &record;
    return latest;
}
int CountMatches(Holder& player, const std::string& week) {
    const json::object* const record = RecordOf(player, matches, week);
    return record ? Number(*record, "win") + Number(*record, "lose") : 0;
}

// Both bounds belong to the tier. Points outside of all tiers give null, which callers have to
// expect.
const Tier* TierOf(int points) {
    for (const Tier* const tier : PermanentDataUtil::GetCompetitionTiers())
        if (tier->minPoint <= points && points <= tier->maxPoint) return tier;
    return nullptr;
}
const Tier* TierOf(const json::object& season) { return TierOf(Number(season, "point")); }
// From 0, among all who are there in that week.
int PlaceOf(World& world, Holder& player, const std::string& week) {
    // Counts those with more points, so equal ones share a place: 1200, 1100, 1100 and 1000 give
    // 0, 1, 1 and 3. A player without a record in that week gets 0, too.
    const json::object* const own = RecordOf(player, seasons, week);
    return static_cast<int>(std::ranges::count_if(world.holders(), [&](auto& each) {
        const json::object* const other = RecordOf(each.second, seasons, week);
        return own && other && Number(*other, "point") > Number(*own, "point");
    }));
}

void GetInfo(Call& call) {
    // The first map is read below for warId, which needs a table with rows.
    Require(Tables().competitionMaps.size() > 0, "competitionScheduleChanged");
    const std::string week = ThisWeek(call.world);
    // Noted before the record is added, so the request that registers the player still gets
    // weekFirst as true.
    const bool isFirst = !RecordOf(call.player, seasons, week);
    // Without registerNewSeason the request just informs, and the player isn't entered for the
    // week.
    if (isFirst && call.arguments.Get("registerNewSeason", false)) {
        const Tier* const tier = TierOf(firstPoints);
        call.player[seasons].Add({{"limit_day", week},
                                  {"point", firstPoints},
                                  {"max_point", firstPoints},
                                  {"streak_win_cnt", 0},
                                  {"reward_recieved", 0},
                                  {"tier_grade", tier ? tier->tier : 1}});
    }
    const Season* const season = PermanentDataUtil::GetSeason(call.world.Now());
    call.reply["mmr"] = firstPoints + call.arguments.Get("calibratingPoint", 0);
    call.reply["warId"] = Tables().competitionMaps.begin()->id;
    call.reply["seasonEnd"] = DateOf(EndOfWeek(call.world.Now()));
    call.reply["weekFirst"] = isFirst;
    call.reply["seasonId"] = season ? season->id : 0;
}

// The reward of last week: that of the tier in which it ended.
const Tier* RewardOf(Call& call) {
    const json::object* const before = SeasonBefore(call.world, call.player);
    const json::object* const now = RecordOf(call.player, seasons, ThisWeek(call.world));
    // Whether the reward was taken is noted in this week's record, not in the one that earned it.
    // A player must therefore have registered this week before there is a reward. Too few matches
    // in the earlier season give none either.
    if (!before || !now || Number(*now, "reward_recieved") > 0 ||
        CountMatches(call.player, WeekOf(*before)) < ClientConst::competitionMinimumMatchesForReward)
        return nullptr;
    // Can be null as well, when no tier covers the points.
    return TierOf(*before);
}

// The place and the number of participants are worked out anew from the records of all holders.
// What concerns the earlier season is told just when there was one, and the reward just while it
// can still be claimed.
void GetStat(Call& call) {
    const std::string week = ThisWeek(call.world);
    call.packet["rank"] = PlaceOf(call.world, call.player, week);
    call.packet["participantCnt"] = std::ranges::count_if(
        call.world.holders(), [&](auto& each) { return RecordOf(each.second, seasons, week) != nullptr; });
    if (const json::object* const before = SeasonBefore(call.world, call.player)) {
        call.packet["prevWeekCompetitionInfo"] = *before;
        call.packet["prevWeekRank"] = PlaceOf(call.world, call.player, WeekOf(*before));
        call.packet["prevPlayCount"] = CountMatches(call.player, WeekOf(*before));
    }
    if (const Tier* const tier = RewardOf(call))
        call.packet["rewardByTier"] = {{"id", tier->id},
                                       {"name", tier->name},
                                       {"icon", tier->icon},
                                       {"minPoint", tier->minPoint},
                                       {"maxPoint", tier->maxPoint},
                                       {"type", tier->type},
                                       {"type0", tier->type0},
                                       {"reward0", tier->reward0}};
}

// Goes through the same check as GetStat, so what can be claimed is what was shown.
void ProvideReward(Call& call) {
    const Tier* const tier = RewardOf(call);
    Require(tier, "no reward");
    json::object rewards;
    GiveReward(call, EnumData::RewardType{tier->type0}, tier->reward0, rewards);
    call.packet["providedRewardByTier"] = std::move(rewards);
    // The record exists here, because RewardOf finds no tier without it.
    const json::object& now = *RecordOf(call.player, seasons, ThisWeek(call.world));
    // From now on RewardOf returns null for the rest of the week. The record of the next week
    // begins with 0 again.
    call.player[seasons].Change(call.player[seasons].KeyOf(now))["reward_recieved"] = 1;
}

const Serves competitions({{"/competition/getCompetitionInfo", GetInfo},
                           {"/competition/getCompetitionStat", GetStat},
                           {"/competition/getCompetitionDetailInfo", GetStat},
                           {"/competition/provideReward", ProvideReward}});

}  // namespace
