/*
 * Checks the rules by which a guild may declare war on a town or join a battle, without a server
 * or a screen. A JSON reply and two small tables set up one war, and further replies are read on
 * top of them, as the season would get them in play. CurrentDetail() picks the war for a moment,
 * and the other questions are put to that war for a given member. Rules that depend on the hour
 * get it as an argument, so the results don't hang on the real clock.
 */
#include "guildwar/lobby/season.h"

#include "guild/guild_data.h"
#include "sample_data.h"

namespace {

using TownState = GuildWarSeason::TownState;
using States = std::map<int, TownState>;

// Takes a time of day as "HH:MM:SS" and puts it on the day of war 7, where the windows of the
// fixture lie.
DateTime At(const char* time) { return *DateTime::Parse(std::string("2026-05-04 ") + time); }

// Towns 1 to 4 lie in a row; nobody holds 4, which only a neighbour can attack.
struct GuildWarSeasonTest : testing::Test {
    GuildWarSeasonTest() {
        // War 7 has windows of one hour: neighbours from 1, everyone from 2, first come from 3,
        // then an hour's gap, and combat from 5 to 6. War 8 has only a start. The groups put war 6
        // right before war 7, which the rule about repeated declarations needs. Guild 15 holds
        // town 2, between the two towns of guild 20.
        Read(
            R"({"schedules":[{"season_key":3,"season_start":"2026-05-01 00:00:00","season_end":"2026-06-01 00:00:00"}],
            "scheduleDetails":[{"season_key":3,"season_detail_key":7,"p_battleworld_id":1,
                "season_detail_start":"2026-05-04 00:00:00","season_detail_end":"2026-05-05 00:00:00",
                "adjacent_town_attend_start":"2026-05-04 01:00:00","adjacent_town_attend_end":"2026-05-04 02:00:00",
                "normal_attend_start":"2026-05-04 02:00:00","normal_attend_end":"2026-05-04 03:00:00",
                "first_come_attend_start":"2026-05-04 03:00:00","first_come_attend_end":"2026-05-04 04:00:00",
                "combat_start":"2026-05-04 05:00:00","combat_end":"2026-05-04 06:00:00"},
               {"season_key":3,"season_detail_key":8,"p_battleworld_id":1,"season_detail_start":"2026-05-05 00:00:00"}],
            "scheduleDetailGroups":[{"season_key":3,"group_index":1,"season_detail_key":6},
                {"season_key":3,"group_index":2,"season_detail_key":7}],
            "guildWarTowns":[{"season_key":3,"p_battleworld_id":1,"p_guildwar_town_id":1,"owner_guild_id":20},
                {"season_key":3,"p_battleworld_id":1,"p_guildwar_town_id":2,"owner_guild_id":15},
                {"season_key":3,"p_battleworld_id":1,"p_guildwar_town_id":3,"owner_guild_id":20}]})");
        guild.level = 5;
    }
    void Read(const char* guild_war) { season.Read(ParseJson(guild_war)); }
    // Looks the war up anew at each call, so a test may call Read() in between without holding on
    // to an old reference.
    const GuildWarScheduleDetail& War() { return *season.CurrentDetail(3, 1, At("01:30:00")); }

    // The tables are declared first, so they are in place before the season is built and its first
    // reply is read. The links form the chain 1-2-3-4, and town 4 alone has ownerCheck set.
    const SampleData data{{"GuildWarTowns",
                           "id:int\tlinkedTown:ints\townerCheck:int\tattackerAmount:ints\n"
                           "1\t2\t0\t9,9,9,9\n2\t1,3\t0\t9,9,9,9\n3\t2,4\t0\t9,9,9,9\n4\t3\t1\t9,9,9,9"},
                          {"GuildWarConstants", "id:int\tvalue:int\n15280001\t1000"}};
    // Both members below refer to this object and keep no copy. A test that changes it also
    // changes what the season sees through me, so it has to be declared before them.
    GuildInfo guild;
    GuildWarSeason season;
    // One member belongs to the guild that holds town 2; the other's guild 16 holds nothing, and
    // his rank is too low to declare war.
    const GuildWarMember me{15, EnumData::GuildJopType::Commander, guild},
        homeless{16, EnumData::GuildJopType::Admiral, guild};
};

}  // namespace

TEST_F(GuildWarSeasonTest, KnowsWhichWarIsOn) {
    EXPECT_EQ(season.GetCurrentSeasonKey(At("01:00:00")), 3);
    // The last second of combat still belongs to war 7. One second later war 8 is current,
    // although its own start is only at midnight: the end of combat decides, not the end of the
    // day.
    EXPECT_EQ(season.CurrentDetail(3, 1, At("06:00:00"))->seasonDetailKey, 7);
    EXPECT_EQ(season.CurrentDetail(3, 1, At("06:00:01"))->seasonDetailKey, 8) << "the next war has begun";
    // Battle world 2 has no schedule, so there is no war to find.
    EXPECT_FALSE(season.CurrentDetail(3, 2, At("06:00:00")));
    using enum GuildWar::GuildWarScheduleDetailDateType;
    // Times between two windows have a type of their own, such as combat_wait at 04:30. The exact
    // moment 05:00:00, where waiting ends and combat starts, belongs to neither and gives None.
    for (const auto& [time, type] : {std::pair{"00:30:00", armistice},
                                     {"01:30:00", adjacent_town},
                                     {"02:30:00", normal},
                                     {"03:30:00", first_come},
                                     {"04:30:00", combat_wait},
                                     {"05:30:00", combat},
                                     {"05:00:00", None},
                                     {"07:00:00", None}})
        EXPECT_EQ(War().DateTypeAt(At(time)), type) << time;
}

TEST_F(GuildWarSeasonTest, AGuildDeclaresWarOnItsNeighbours) {
    const DateTime now = At("01:30:00");
    // From town 2 the links lead to 1 and 3. The guild's own town and town 4, which is two steps
    // away, are left out.
    EXPECT_EQ(season.TownStates(War(), me, now),
              (States{{1, TownState::Attendable}, {3, TownState::Attendable}}));
    // A guild without a town has no neighbours and may choose any town that has an owner, but not
    // town 4.
    EXPECT_EQ(season.TownStates(War(), homeless, now),
              (States{{1, TownState::Attendable}, {2, TownState::Attendable}, {3, TownState::Attendable}}));
    EXPECT_TRUE(season.CheckDeclare(War(), 3, me).canApply());
    EXPECT_FALSE(season.CheckDeclare(War(), 4, me).ownsNeighbour);
    EXPECT_FALSE(season.CheckDeclare(War(), 3, homeless).hasGrade);

    // A guild can't declare war on the same neighbour twice in a row.
    guild.guildwar_adjacent_season_key = 3;
    // War 6 of group 1 comes directly before war 7 of group 2. Having attacked town 3 then, the
    // guild can't choose it now, and only town 1 is left.
    guild.guildwar_adjacent_season_detail_key = 6;
    guild.guildwar_adjacent_battleworld_id = 1;
    guild.guildwar_adjacent_town_id = 3;
    EXPECT_EQ(season.TownStates(War(), me, now), (States{{1, TownState::Attendable}}));

    Read(
        R"({"attendDatas":[{"guild_id":15,"p_battleworld_id":1,"attend_slot":0,"season_key":3,"season_detail_key":7,
             "p_guildwar_town_id":1,"status":2}]})");
    // One declaration uses up the guild's choice: town 3 is no longer offered, and isFree turns
    // false for it.
    EXPECT_EQ(season.TownStates(War(), me, now), (States{{1, TownState::Attended}}));
    EXPECT_FALSE(season.CheckDeclare(War(), 3, me).isFree);
    // In combat the same declaration reads as Attacking, and the guild's own town shows as
    // Defencing even though it has no attackers.
    EXPECT_EQ(season.TownStates(War(), me, At("05:30:00")),
              (States{{1, TownState::Attacking}, {2, TownState::Defencing}}));
    EXPECT_TRUE(season.CanJoin(War(), 1, me));
    EXPECT_FALSE(season.CanJoin(War(), 2, me)) << "nobody attacks town 2";
}

TEST_F(GuildWarSeasonTest, ThreeGuildsAttackATownAndTheWeakestCanBePushedOut) {
    constexpr const char* three = R"({"attendGuildPoints":[{"attendGuildId":31,"guildPoint":500},
        {"attendGuildId":32,"guildPoint":800},{"attendGuildId":33,"guildPoint":650}],
        "opponentAttendDatas":[
            {"guild_id":31,"p_battleworld_id":1,"season_detail_key":7,"p_guildwar_town_id":2,"is_adjacent_town":1},
            {"guild_id":32,"p_battleworld_id":1,"season_detail_key":7,"p_guildwar_town_id":2},
            {"guild_id":33,"p_battleworld_id":1,"season_detail_key":7,"p_guildwar_town_id":2}]})";
    // With no attackers there is nobody to outdo, so the minimum is 0.
    EXPECT_EQ(season.MinimumActivity(War(), 2, At("02:30:00")), 0u);
    Read(three);
    EXPECT_EQ(season.MinimumActivity(War(), 2, At("01:30:00")), 500u);
    // Guild 31 declared as a neighbour and is left out here, so the weakest of the others counts:
    // min(800, 650) = 650. An hour earlier its own 500 was the minimum.
    EXPECT_EQ(season.MinimumActivity(War(), 2, At("02:30:00")), 650u) << "neighbours keep their places";
    // In the first come window activity pushes nobody out, which is told by no value rather than
    // by 0.
    EXPECT_EQ(season.MinimumActivity(War(), 2, At("03:30:00")), std::nullopt);
    // The holder can join now, since its town has attackers.
    EXPECT_TRUE(season.CanJoin(War(), 2, me));
    // A reply tells all declarations on the towns that it names.
    Read(
        R"({"opponentAttendDatas":[{"guild_id":31,"p_battleworld_id":1,"season_detail_key":7,"p_guildwar_town_id":2}]})");
    // The three earlier declarations on town 2 are replaced and not added to, so one attacker
    // remains.
    EXPECT_EQ(season.AttackersOf(War(), 2).size(), 1u);
}
