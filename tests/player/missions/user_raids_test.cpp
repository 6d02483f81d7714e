/*
 * Feeds a player's raid records with server replies and a set clock, then checks what they tell of
 * the boss, the time left and the weekly appointments. The tables given to the player hold the
 * durations, Take merges a reply into the records, and SetTime moves the clock against which they
 * are judged. Replies within a test build on one another, so the order of Take, SetTime and the
 * checks matters. The first test fills its raid records by hand instead.
 */
#include "player/missions/user_raids.h"

#include <gmock/gmock.h>

#include "support/known_player.h"

using EnumData::RaidType;
using EnumData::UnitResType;
using testing::ElementsAre;

namespace {

struct UserRaidsTest : testing::Test {
    // Blue dragons of both kinds go after eight hours; a guild's stays open for two at least.
    KnownPlayer player{
        {"Raids",
         "id:int\traidType:int\tuseType:int\tdifficulty:int\texpireTime:int\tminActiveTime:ints\t"
         "entCost:int\trecallCount:int\n"
         "1\t1\t0\t2\t28800\t\t0\t1\n2\t1\t1\t2\t28800\t0,0,0,0,7200\t500\t0\n"}};
    // Bound once, before any reply: Take changes this same object, so the checks see the newest
    // state without fetching it again.
    const UserRaidInfos& raids = *player.mine.raidInfos;
};

}  // namespace

TEST_F(UserRaidsTest, ShowHowFarTheBossIs) {
    // The dragon shows the hp that is left and counts down to 0. The tiger shows what was taken
    // off, 1000 - 400 = 600, and counts up to MaxHp. A battle against an untouched tiger starts at
    // 1, not 0.
    const struct {
        RaidType type;
        int hp, shown, goal, battleStart, guildBattleStart;
    } cases[] = {
        {RaidType::BLUE_DRAGON, 1000, 1000, 0, 1000, 1000},
        {RaidType::BLUE_DRAGON, 400, 400, 0, 400, 1000},
        {RaidType::WHITE_TIGER, 1000, 0, 1000, 1, 1},
        {RaidType::WHITE_TIGER, 400, 600, 1000, 600, 1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(EnumName(each.type) + std::string(" with ") + std::to_string(each.hp));
        UserRaidInfo raid;
        UserRaidAwakenInfo guildRaid;
        // Both kinds of raid answer these three questions alike, so they are asked through the
        // shared base; only the start of a battle differs.
        for (IRaidInfo* const info : std::initializer_list<IRaidInfo*>{&raid, &guildRaid}) {
            info->RaidType = ToInt(each.type);
            info->Hp = each.hp;
            info->MaxHp = 1000;
            EXPECT_EQ(info->GetRes(UnitResType::HP), each.shown);
            EXPECT_EQ(info->GetGoalValue(), each.goal);
            EXPECT_EQ(info->GetMaxRes(UnitResType::EP), 0);
        }
        // A player's own raid goes on from the hp that the last battle left, while a guild's
        // battle starts afresh: with 400 hp left the dragon has 400 here and 1000 there.
        EXPECT_EQ(raid.GetBattleStartRes(UnitResType::HP), each.battleStart);
        EXPECT_EQ(guildRaid.GetBattleStartRes(UnitResType::HP), each.guildBattleStart);
    }
}

TEST_F(UserRaidsTest, OfThePlayerEndWithTheBossOrTheTime) {
    EXPECT_TRUE(raids.IsEnableResummon()) << "no boss was summoned yet";
    // Summoned at 20:00:00 with an expireTime of 28800 seconds, the raid lasts until 04:00:00 on
    // the next day. The used_units come as a string that holds a JSON list of its own; "x" is
    // passed over and "205" is read as a number.
    player.Take(
        R"({"raidInfos":{"upserted":[{"srl":1,"raid_type":1,"cur_difficulty":2,"hp":5,"summon_count":2,
        "summon_refresh_count":1,"last_summon_date":"2020-03-09 20:00:00","used_units":"[101,\"x\",\"205\"]"}]}})");
    const auto raid = raids[1];
    EXPECT_THAT(raid->Units, ElementsAre(101, 205));
    player.SetTime("2020-03-10 04:00:00");
    EXPECT_EQ(raids.GetCurrentSummonRaidType(), ToInt(RaidType::BLUE_DRAGON))
        << "the raid lasts to its last moment";
    EXPECT_FALSE(raids.IsEnableResummon());
    player.SetTime("2020-03-10 04:00:01");
    EXPECT_EQ(raids.GetCurrentSummonRaidType(), 0);
    EXPECT_TRUE(raids.IsEnableResummon());

    // Only the hp is sent, so the summon date stays 9 March while the clock stands at 10 March.
    player.Take(R"({"raidInfos":{"upserted":[{"srl":1,"hp":0}]}})");
    EXPECT_FALSE(raids.IsCleardToday()) << "the boss was summoned yesterday";
    EXPECT_TRUE(raid->Units.empty());
    // Back on the day of the summons the fallen boss counts as cleared. The raid is not active,
    // though its eight hours still run, because no hp is left.
    player.SetTime("2020-03-09 23:00:00");
    EXPECT_EQ(raids.GetCleardRaidInfo(), raid);
    EXPECT_FALSE(raid->IsActive());
}

TEST_F(UserRaidsTest, OfAGuildStayOpenForAWhileThoughTheBossHasFallen) {
    // The boss is dead from the start, so only the 7200 seconds of minActiveTime keep the raid
    // open: from 10:00:00 up to and including 12:00:00. The clear counts as early just before that
    // moment, no longer at it.
    player.Take(R"({"raidAwakenInfos":{"upserted":[{"srl":1,"guild_id":7,"raid_type":1,"difficulty":2,"hp":0,
        "rage":500,"cleard_vb":3,"last_summon_date":"2020-03-09 10:00:00"}]}})");
    const UserRaidAwakenInfos& guildRaids = *player.mine.raidAwakenInfos;
    const auto raid = guildRaids.GetRaidAwakenInfo(7);
    const struct {
        const char* now;
        bool isActive, isEarlyClear;
    } cases[] = {{"2020-03-09 11:00:00", true, true},
                 {"2020-03-09 12:00:00", true, false},
                 {"2020-03-09 12:00:01", false, false}};
    for (const auto& [now, isActive, isEarlyClear] : cases) {
        player.SetTime(now);
        EXPECT_EQ(raid->IsActive(), isActive) << now;
        EXPECT_EQ(raid->IsEalryClear(), isEarlyClear) << now;
    }
    // Answered from cleard_vb in the reply; type 5, for which the reply brings no count, gives 0.
    EXPECT_EQ(raid->GetHighestDifficulty(ToInt(RaidType::VERMILION_BIRD)), 3);
    EXPECT_EQ(raid->GetHighestDifficulty(5), 0);
    EXPECT_TRUE(guildRaids.HasSummonableRaidAwaken(7));
    EXPECT_EQ(guildRaids.GetActiveOrSummonableCount(7, false), 0);
    EXPECT_EQ(guildRaids.GetActiveOrSummonableCount(8, true), 0);
    // At 12:00:01 the shorter time is over but the eight hours are not, so a boss with any hp left
    // makes the raid active again.
    raid->Hp = 1;
    EXPECT_TRUE(guildRaids.HasActiveRaidAwaken(7));
}

TEST_F(UserRaidsTest, AreSummonedAtTheirTimeInTheWeek) {
    const UserRaidAwakenReserves& reserves = *player.mine.raidAwakenReserves;
    EXPECT_FALSE(reserves.CheckCalibrateEnabled());
    player.Take(R"({"raidAwakenReserves":{"upserted":[{"srl":4,"idx":0,"dayofweek":2,"hour":20},
        {"srl":3,"idx":1,"dayofweek":0,"hour":1,"deleted":1},{"srl":2,"idx":2,"dayofweek":2,"hour":20},
        {"srl":1,"idx":3,"dayofweek":0,"hour":22,"calibrate":1}]}})");
    std::vector<std::uint64_t> order;
    for (const auto& reserve : reserves) order.push_back(reserve->Srl);
    // The walk follows day and hour, not arrival. Serials 2 and 4 share Tuesday at 20 and fall
    // back to the smaller serial, and the deleted 3 goes last although its hour is the earliest.
    EXPECT_THAT(order, ElementsAre(1, 2, 4, 3));
    EXPECT_TRUE(reserves.CheckCalibrateEnabled());
    // Places 0, 2 and 3 are taken; the deleted reserve no longer holds place 1.
    EXPECT_EQ(reserves.GetEmptyIndex(), 1);
    EXPECT_TRUE(reserves.CheckDuplicatedDayOfWeek(2));

    const auto dueAt = [&](const char* now) {  // 10 March 2020 was a Tuesday
        player.SetTime(now);
        const auto& reserve = reserves.GetValidReserve();
        return reserve ? reserve->Srl : 0;
    };
    EXPECT_EQ(dueAt("2020-03-10 19:59:59"), 0u);
    // A reserve is due from its hour until one hour later, both ends included. Of the two for this
    // hour, the first in the walk is given.
    EXPECT_EQ(dueAt("2020-03-10 21:00:00"), 2u);
    EXPECT_EQ(dueAt("2020-03-10 21:00:01"), 0u);
    player.Take(
        R"({"raidAwakenReserves":{"upserted":[{"srl":2,"last_summon_date":"2020-03-10 20:00:00"}]}})");
    EXPECT_EQ(dueAt("2020-03-10 20:00:00"), 4u) << "each raid is due once";
}
