/*
 * Reads member records from JSON under a set clock and checks what GuildMember and the sorting
 * helpers make of them. Make completes a basic record with the fields a test cares about. Weekly
 * and daily figures are stored with the date they belong to, so the same record gives other
 * results once the clock moves on.
 */
#include "guild/guild_member.h"

#include "guild/guild_member_sorting.h"
#include "support/known_player.h"

using EnumData::GuildMemberSortType;

namespace {

// Members of a guild on a Monday. The player joined long ago.
struct GuildMembers : testing::Test {
    GuildMembers() { player.SetTime("2020-03-09 12:00:00"); }
    // The text in more follows the basic fields and has to begin with a comma. It may name a field
    // a second time, and the later value then counts, which is how tests change the office.
    static GuildMember Make(const std::string& more) {
        GuildMember member;
        member.Read(
            ParseJson(R"({"user_id":7,"guild_id":1,"guild_point":1234,"name":"B","exp":0,"guild_job":"2",
            "total_contribution":5,"total_activity_point":6,"join_date":"2020-01-01 00:00:00")" +
                      more + "}"));
        return member;
    }
    KnownPlayer player{{"LevelExps", "id:int\tuserNeedEXP:int\tuserExpSum:int\n1\t-1\t0"}};
};

}  // namespace

TEST_F(GuildMembers, FiguresCountForTheWeekInWhichTheyWereEarned) {
    // The 8 belongs to the week of 2 March, which on the 9th is already the week before. So this
    // week has 0, last week has 8, and the stored 9 from 24 February is too old to count.
    const GuildMember member = Make(R"(,"weekly_contribution":8,"weekly_contribution_mow":"20200302",
        "before_weekly_contribution":9,"before_weekly_contribution_mow":"20200224",
        "weekly_raid_rage":3,"weekly_raid_rage_mow":"20200309","before_weekly_raid_rage":4,
        "before_weekly_raid_rage_mow":"20200302","weekly_competition_point":5,
        "weekly_competition_point_wow":"20200304","daily_raid_rage":2,"rage_added_date":"2020-03-09 01:00:00")");
    EXPECT_EQ(member.weeklyContribution(), 0);
    EXPECT_EQ(member.beforeWeeklyContribution(), 8)
        << "the week before has the figure that nobody has moved on";
    EXPECT_EQ(member.weeklyRaidRage(), 3);
    EXPECT_EQ(member.beforeWeeklyRaidRage(), 4);
    // Weeks of competitions start on a Wednesday: the one from the 4th still runs on Monday the
    // 9th and ends when the 11th begins.
    EXPECT_EQ(member.weeklyCompetitionPoint(), 5);
    EXPECT_EQ(member.dailyRaidRage(), 2);
    player.SetTime("2020-03-11 12:00:00");
    EXPECT_EQ(member.weeklyCompetitionPoint(), 0) << "a new week of competitions has begun";
    // The rage was added on the 9th, so by the 11th it is no longer of the day.
    EXPECT_EQ(member.dailyRaidRage(), 0);
}

TEST_F(GuildMembers, ApplicantsAreKnownByTheirOfficeAndIncompleteRecordsRefused) {
    EXPECT_TRUE(Make("").isGuildMember());
    EXPECT_TRUE(Make(R"(,"guild_job":"Z")").isApplicant());
    // A record with nothing but a user_id has to throw instead of giving a half-filled member.
    EXPECT_THROW(GuildMember().Read(ParseJson(R"({"user_id":7})")), JsonError);
}

TEST_F(GuildMembers, AreSortedAndShownByOneFigure) {
    // The two differ in name, office and points: a has office 2 and 1234 points, b has office 1
    // and 5 points. A negative result puts a before b.
    GuildMember a = Make(""), b = Make(R"(,"guild_job":"1","guild_point":5)");
    a.name = "A";
    const auto order = [&](GuildMemberSortType type) { return Util::GetGuildMemberSortingFunc(type)(a, b); };
    EXPECT_LT(order(GuildMemberSortType::Name), 0);
    EXPECT_LT(order(GuildMemberSortType::Job), 0) << "the highest office comes last";
    EXPECT_GT(order(GuildMemberSortType::Point), 0);
    // Types without a comparison of their own make all members equal, even a value outside the
    // enum, so sorting by them does no harm to the order.
    EXPECT_EQ(order(GuildMemberSortType::Custom), 0);
    EXPECT_EQ(order(GuildMemberSortType{99}), 0);

    const auto cell = [&](GuildMemberSortType type) {
        return Util::GetGuildMemberSortingValue(a, type).text;
    };
    EXPECT_EQ(cell(GuildMemberSortType::Job), "참모");
    EXPECT_EQ(cell(GuildMemberSortType::Point), "1,234");
    // The record has no battle points and no date of action, which is shown as a dash, whereas
    // missing weekly activity counts as 0.
    EXPECT_EQ(cell(GuildMemberSortType::BattlePoint), "-");
    EXPECT_EQ(cell(GuildMemberSortType::ActionDate), "-");
    EXPECT_EQ(cell(GuildMemberSortType::WeeklyActivityPoint), "0");
    // Joining on this very Monday makes the member new, and a word takes the place of the weekly
    // figure.
    a.joinDate = *DateTime::Parse("2020-03-09 01:00:00");
    EXPECT_EQ(cell(GuildMemberSortType::WeeklyActivityPoint), "신규");
    // Unlike the comparison, the cell text has no fallback for a type it doesn't know how to show.
    EXPECT_THROW(cell(GuildMemberSortType::CompetitionRank), std::invalid_argument);
}
