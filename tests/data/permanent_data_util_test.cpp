/*
 * Checks the lookups that join, filter and sort table rows for instances, raids, shops,
 * storybooks, rewards, skins and the arena. Each test fills the tables it needs with a few rows,
 * among them near misses such as closed countries, duplicates and dangling ids, and compares the
 * ids that come back. Order is part of most of these checks, because the lists are compared
 * element by element. Some lookups also read shared state, such as the battle mode, and
 * CorrectStoryBooks changes loaded rows, so the steps within those tests can't be reordered
 * freely.
 */
#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/game_time.h"
#include "core/json.h"
#include "data/tables/arena.h"
#include "data/tables/battle_formations.h"
#include "data/tables/battle_maps.h"
#include "data/tables/competitions.h"
#include "data/tables/guilds.h"
#include "data/tables/instances.h"
#include "data/tables/raids.h"
#include "data/tables/rankings.h"
#include "data/tables/relations.h"
#include "data/tables/rewards.h"
#include "data/tables/runes.h"
#include "data/tables/shops.h"
#include "data/tables/story.h"
#include "data/tables/time_boxes.h"
#include "data/tables/towns.h"
#include "data/tables/treasures.h"
#include "data/tables/units.h"
#include "data/tables/world_boss.h"
#include "engine/log.h"
#include "sample_data.h"
#include "support/test_application.h"

using namespace PermanentDataUtil;

namespace {

constexpr auto idOf = [](const auto* row) { return row->id; };

// Takes a range of row pointers and keeps its order, so one comparison covers both choice and
// sorting.
std::vector<int> Ids(const auto& rows) {
    std::vector<int> ids;
    std::ranges::transform(rows, std::back_inserter(ids), idOf);
    return ids;
}

using IdList = std::vector<int>;

TEST(PermanentDataUtil, GroupsInstancesAndStates) {
    const SampleData data = {
        {"Instances",
         "id:int\teventType:int\tstate:int\tidxAuto:int\tspecialType:int\tweekday:int\n"
         "1\t0\t5\t2\t0\t1\n2\t0\t5\t1\t0\t1000001\n3\t1\t5\t0\t8\t0\n4\t0\t6\t0\t0\t0\n5\t1\t0\t0\t8\t0"},
        {"States",
         "id:int\tcloud:int\tinstanceMinLv:int\tinstanceMaxLv:"
         "int\n1\t1\t1\t9\n2\t0\t1\t2\n3\t1\t1\t9\n4\t1\t5\t8"}};
    // Both rows are of state 5 and eventType 0, and idxAuto puts 2 before 1. Instance 3 has the
    // same state but another eventType.
    EXPECT_EQ(Ids(GetNormalInstancesByStateId(5)), (IdList{2, 1}));
    EXPECT_EQ(Ids(GetNormalInstancesByStateId(7)), IdList());
    EXPECT_EQ(Ids(GetSpecialIntancesByType(8)), (IdList{3, 5}));
    // State 2 has cloud 0 and is dropped. States 1 and 3 have equal levels, and the later row
    // comes first.
    EXPECT_EQ(Ids(GetSortedStateList()), (IdList{4, 3, 1}));
    const Instance& saturday = *Rows<Instance>()[1];
    const Instance& weekend = *Rows<Instance>()[2];
    for (int day = 0; day < 7; ++day) {
        // The weekday number has a decimal digit for each day, from Sunday on the left to Saturday
        // on the right: 1 stands for 0000001, and 1000001 sets both ends.
        EXPECT_EQ(CheckInstanceWeekday(saturday, DayOfWeek(day)), day == 6);
        EXPECT_EQ(CheckInstanceWeekday(weekend, DayOfWeek(day)), day == 0 || day == 6);
    }
}

TEST(PermanentDataUtil, FindsRaidsAndEnhancements) {
    const SampleData data = {
        {"Raids", "id:int\traidType:int\tuseType:int\tdifficulty:int\n1\t2\t0\t1\n2\t2\t0\t3\n3\t2\t0\t1"},
        {"TreasureEnhances",
         "id:int\titemTier:int\tenhanceType:int\tenhanceLv:int\n1\t7\t1\t4\n2\t7\t1\t4\n3\t6\t1\t9"}};
    engine::LogCapture log;
    // Raids 1 and 3 share a difficulty; the first wins and the other is reported.
    EXPECT_EQ(GetRaidData(2, 0, 1)->id, 1);
    EXPECT_TRUE(log.Has("Duplicated difficulty. id:3, difficulty:1"));
    EXPECT_EQ(GetRaidData(2, 1, 1), nullptr);
    // Still the one error from the duplicate: finding no raid isn't logged.
    EXPECT_EQ(log.Count(engine::LogLevel::error), 1);
    EXPECT_EQ(GetRaidHighestDifficulty(2, 0), 3);
    EXPECT_EQ(GetTreasureEnhanceData(7, 1, 4)->id, 1);
    EXPECT_EQ(GetTreasureEnhanceData(7, 2, 4), nullptr);
    // The highest level is taken over all item tiers, so it comes from row 3 of tier 6.
    EXPECT_EQ(MaxTreasureEnhanceLevel(), 9);
}

TEST(PermanentDataUtil, FindsRowsInTheOrderOfTheirTable) {
    const SampleData data = {
        {"Runes", "id:int\ttype:int\tmainStat:int\ttier:int\n1\t1\t2\t4\n2\t1\t2\t3\n3\t1\t2\t3\n4\t0\t2\t3"},
        {"TimeBoxes", "id:int\torder:int\n7\t2\n9\t1\n3\t2"},
        {"Tiers", "id:int\ttype:int\ttier:int\ticon:text\n1\t0\t2\tiron\n2\t2\t2\tsilver\n3\t2\t2\tgold"},
        {"CompetitionModes", "id:int\tbattleMap:ints\n14000001\t1,2\n14000002\t2,3"},
        {"BattleFormationFuncs", "id:int\tformationId:int\n5\t7\n2\t8\n1\t7\n5\t8"},
        {"WorldBossDmgRewards", "id:int\tbossId:int\tneedDamage:int\n1\t1\t50\n2\t2\t10\n3\t1\t20"}};
    using enum EnumData::RuneType;
    using enum EnumData::RuneMainStat;
    EXPECT_EQ(GetRune(RED, INT, 3)->id, 2) << "only a rune of exactly this tier counts";
    // Here the tier is a lower bound, so rune 1 of tier 4 is included. Rune 4 is of another type.
    EXPECT_EQ(Ids(GetRunes(RED, INT, 3)), (IdList{1, 2, 3}));
    // Boxes 3 and 7 share order 2, and the one later in the table comes first.
    EXPECT_EQ(Ids(GetSortedTimeBoxList()), (IdList{9, 3, 7}));
    EXPECT_EQ(Ids(GetCompetitionTiers()), (IdList{2, 3}));
    EXPECT_EQ(GetCompetitionTierIconByTierGrade(2), "silver");
    // Both modes list map 2, and the first row wins.
    EXPECT_EQ(GetCompetitionModeByBattleMapId(2)->id, 14000001);
    using enum EnumData::BattleMode;
    // Map 4 belongs to no mode and falls back to Competition_Annihilation.
    for (const auto& [map, mode] :
         {std::pair(2, Competition_Annihilation), {3, Competition_Brawl}, {4, Competition_Annihilation}})
        EXPECT_EQ(GetCompetitionBattleModeByBattleMapId(map), mode) << map;
    // The rows keep their table order and aren't sorted by id. The second row with id 5 is dropped
    // in favour of the first, so formation 8 gets just row 2.
    EXPECT_EQ(Ids(GetBattleFormationFuncs(7)), (IdList{5, 1}));
    EXPECT_EQ(Ids(GetBattleFormationFuncs(8)), (IdList{2}));
    // Sorted by the damage needed: 20 comes before 50.
    EXPECT_EQ(Ids(GetWorldbossDmgRewardList(1)), (IdList{3, 1}));
}

TEST(PermanentDataUtil, BarsPassivesByTheBattleMode) {
    const SampleData data = {{"GameModeRules", "id:int\tblackListPassive:ints\n15\t5,6"}};
    TestApplication app;
    // Passive 5 is on the list of row 15, but that row doesn't apply until the battle mode is set
    // below.
    EXPECT_FALSE(IsBlacklistPassive(5));
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Competition_Brawl);
    EXPECT_TRUE(IsBlacklistPassive(6));
    EXPECT_FALSE(IsBlacklistPassive(7));
}

TEST(PermanentDataUtil, ServersCorrectStorybooks) {
    // A country number is read by its digits, and the leftmost of five decides here: 10000 and
    // 11111 are open, 1000 and 1111 closed.
    const SampleData data = {
        {"Storybooks",
         "id:int\tcountry:int\tclassicCountry:int\tclassicModeFlag:int\tlanguage:int\n"
         "1\t11111\t10000\t1\t5\n2\t1000\t11111\t1\t5\n3\t10000\t1111\t1\t5"},
        {"Scenarios",
         "id:int\tStorybookId:int\tBattlemapId:int\teventScript:text\topenDate:text\n"
         "1\t1\t0\tStory/Fire.xml\t\n2\t2\t0\tx\t\n3\t1\t9\ty\t2020-05-06 07:08:09\n4\t1\t0\tSnow\tsoon"},
        {"BattleMaps", "id:int\teventScript:text\n9\tBattle\\\\Fire.xml"}};
    EXPECT_EQ(Ids(*GetScenarioListInStorybook(1)), (IdList{1, 3, 4}));
    // An open storybook without scenarios gives an empty list, a closed one null, so callers have
    // to check before they dereference.
    EXPECT_EQ(Ids(*GetScenarioListInStorybook(3)), IdList());
    EXPECT_EQ(GetScenarioListInStorybook(2), nullptr) << "not open in this country";
    EXPECT_TRUE(IsStorybookClassicModeOpened(1));
    // Its classicCountry is open but the storybook itself is closed; with storybook 3 it's the
    // other way round. Both have to be open.
    EXPECT_FALSE(IsStorybookClassicModeOpened(2));
    EXPECT_FALSE(IsStorybookClassicModeOpened(3));

    // The correction opens storybook 2. For 3, a country of -1 leaves the old 10000 in place while
    // the language changes. Entries without an id or with an unknown one are passed over, as is a
    // reply without the list.
    CorrectStoryBooks(ParseJson(R"({"storybooks": [
        {"id": 2, "country": 10000}, {"id": 3, "country": -1, "language": 7}, {"country": 0}, {"id": 99}]})"));
    EXPECT_EQ(Ids(*GetScenarioListInStorybook(2)), (IdList{2}));
    const Storybook& third = *Rows<Storybook>()[3];
    EXPECT_EQ(std::tuple(third.country, third.language), std::tuple(10000, 7));
    CorrectStoryBooks(ParseJson("{}"));

    // Folder, extension and letter case don't count in the comparison. Scenario 1 also has this
    // script but no date; the date comes from scenario 3, whose own script is "y" but whose battle
    // map 9 uses the script.
    EXPECT_EQ(GetOpenDateByEventScriptName("fire"), DateTime::Make(2020, 5, 6, 7, 8, 9));
    // A date that can't be parsed gives the same result as an unknown script.
    EXPECT_EQ(GetOpenDateByEventScriptName("Snow"), DateTime::MinValue);
    EXPECT_EQ(GetOpenDateByEventScriptName("Rain"), DateTime::MinValue);
}

TEST(PermanentDataUtil, ResolvesRewardsByLevel) {
    const SampleData data = {{"RewardRanks", "id:int\trank:ints\treward:ints\n1\t1,10,20\t5,6,7"},
                             {"RewardLvs", "id:int\tlv:ints\treward:ints\n1\t1,10,20\t5,6,7"},
                             {"Rewards", "id:int\n5\n6\n8"}};
    using enum EnumData::RewardType;
    const RewardLevels levels = {.lord = 15, .vip = 3, .averageUnit = 15};
    EXPECT_EQ(Util::GetRewardID(Normal, 4, levels), IdList{4});
    // Level 15 has reached the steps 1 and 10 but not 20, so the second reward, 6, applies. Below
    // the first step there is none.
    EXPECT_EQ(Util::GetRewardID(UserLev, 1, levels), IdList{6});
    EXPECT_EQ(Util::GetRewardID(UserLev, 1, {.lord = 0}), IdList());
    // The average level yields the rewards of all the steps reached, highest first.
    EXPECT_EQ(Util::GetRewardID(AvgUnitLev, 1, levels), (IdList{6, 5}));
    EXPECT_EQ(Util::GetRewardID(Vip, 1, levels), IdList()) << "no row is for this level";

    GuildWeeklyMission mission{};
    mission.soloReward = 8;
    mission.masterRewardType = ToInt(UserLev);
    mission.masterReward = 1;
    using enum EnumData::GuildJopType;
    EXPECT_EQ(GetGuildWeeklyMissionUserReward(mission, Commander, levels)->id, 6);
    // The mission sets no reward for this post, so the solo reward is given.
    EXPECT_EQ(GetGuildWeeklyMissionUserReward(mission, Admiral, levels)->id, 8);
    EXPECT_EQ(GetGuildWeeklyMissionUserReward(mission, Adviser, levels), nullptr);
    mission.adminRewardType = ToInt(AvgUnitLev);
    mission.adminReward = 1;
    // The average comes from the player's own units, not from the levels passed in: 1 reaches just
    // the first step, while 15 would have put 6 first.
    EXPECT_EQ(GetGuildWeeklyMissionUserReward(mission, General, levels)->id, 5)
        << "no units, whose average is 1";
    EXPECT_THROW(GetGuildWeeklyMissionUserReward(mission, EnumData::GuildJopType(7), levels),
                 std::out_of_range);
}

TEST(PermanentDataUtil, FindsFacesAndSkins) {
    // Items 11 and 12 are the complete cases. Item 10 is closed in this country, 13 has another
    // slot, and 14 names a skin that has no row.
    const SampleData data = {
        {"Units", "id:int\theroId:int\n1\t3\n2\t0"},
        {"Heros", "id:int\tfaceId:int\n3\t30\n0\t99"},
        {"Skins", "id:int\tunitId:int\tface:int\n5\t1\t50\n6\t2\t60"},
        {"Items",
         "id:int\tslot:int\tskinId:int\tcountry:int\n"
         "10\t17\t5\t1111\n11\t17\t5\t10000\n12\t17\t6\t10000\n13\t1\t5\t10000\n14\t17\t9\t10000"}};
    EXPECT_EQ(GetSkinItemIDs(), (IdList{11, 12}));
    EXPECT_EQ(GetUnitSkins(1), (IdList{11}));
    EXPECT_EQ(GetSkinItemID(6), 12);
    EXPECT_EQ(GetSkinItemID(9), 0);
    EXPECT_EQ(GetFaceIdFromUnitIdAndSkinItemId(1, 13), 50) << "whatever the slot of the item";
    // Item 12 has a skin of unit 2, so unit 1 keeps the face of its hero.
    EXPECT_EQ(GetFaceIdFromUnitIdAndSkinItemId(1, 12), 30) << "a skin of another unit";
    EXPECT_EQ(GetFaceIdFromUnitIdAndSkinId(1, 7), 30);
    // A heroId of 0 means no hero, even though the table has a row 0 with face 99.
    EXPECT_EQ(GetFaceIdFromUnitId(2), 0);
}

TEST(PermanentDataUtil, TellsWhatIsOnSale) {
    const auto at = [](int day, int second) { return *DateTime::Make(2020, 1, day, 0, 0, second); };
    // The dates of a box are in local time while the check expects GMT, so each moment is
    // converted first.
    const auto now = [](DateTime local) { return Util::GetGMTTime(local); };
    BoxShop box{};
    box.startDate = "2020-01-02 00:00:10";
    box.endDate = "2020-01-03 00:00:10";
    EXPECT_FALSE(IsOnTreasureBox(now(at(2, 9)), &box));
    EXPECT_TRUE(IsOnTreasureBox(now(at(2, 10)), &box));
    // Both ends belong to the sale: it is still on at the exact end and off a second later.
    EXPECT_TRUE(IsOnTreasureBox(now(at(3, 10)), &box));
    EXPECT_FALSE(IsOnTreasureBox(now(at(3, 11)), &box));
    box.startDate = "";
    // An empty date leaves that side without a limit.
    EXPECT_TRUE(IsOnTreasureBox(now(at(1, 0)), &box));
    box.endDate = "";
    EXPECT_TRUE(IsOnTreasureBox(now(at(9, 0)), &box));
    EXPECT_FALSE(IsOnTreasureBox(now(at(9, 0)), nullptr));
    engine::LogCapture log;
    box.endDate = "never";
    EXPECT_FALSE(IsOnTreasureBox(now(at(1, 0)), &box));
    EXPECT_FALSE(IsOnTreasureBox(now(at(1, 0)), &box));
    // Two calls with the same unreadable date log one error.
    EXPECT_EQ(log.Count(engine::LogLevel::error), 1);
}

TEST(PermanentDataUtil, ListsRelationsOfUnits) {
    const SampleData data = {{"RelationLists",
                              "id:int\torder:int\tunitId:ints\tcountry:text\n1\t2\t0,5\t11111\n2\t1\t5,"
                              "6\t10000\n3\t0\t5\t1000\n4\t0\t5\tall"}};
    // Sorted by order, 1 before 2. Row 3 is closed here, and "all" doesn't count as an open
    // country.
    EXPECT_EQ(Ids(GetRelationList(5)), (IdList{2, 1}));
    EXPECT_TRUE(IsRelationUnit(6));
    // Row 1 does list 0, but as a filler and not as a unit.
    EXPECT_FALSE(IsRelationUnit(0));
    // The second argument limits the search to one relation; unit 6 is just in relation 2.
    EXPECT_TRUE(IsRelationUnit(5, 1));
    EXPECT_FALSE(IsRelationUnit(6, 1));
}

TEST(PermanentDataUtil, FollowsArenaSynergies) {
    // Synergies: two levels that need a unit of type 1 each; a chain that leads back into itself; one of
    // types 2 and 3.
    const SampleData data = {{"ArenaSynergyLists",
                              "id:int\tprevSynergy:int\tnextSynergy:int\tsynergy:ints\n"
                              "1\t0\t2\t1\n2\t1\t0\t1\n"
                              "3\t0\t4\t1\n4\t3\t3\t1\n"
                              "5\t0\t6\t2,3\n6\t5\t99\t1"}};
    EXPECT_EQ(Ids(GetUnitSynergy(IdList{1})), IdList{1});
    // Each level uses up a unit of its own, so the second level needs two of type 1. Without the
    // flag, just the highest level reached in a chain is returned.
    EXPECT_EQ(Ids(GetUnitSynergy(IdList{1, 1})), IdList{2});
    EXPECT_EQ(Ids(GetUnitSynergy(IdList{1, 1}, true)), (IdList{1, 2}));
    // Types 2 and 3 meet synergy 5 and type 1 then meets 6, whose next id 99 has no row and ends
    // the chain. The same unit also counts for synergy 1, as chains don't compete for units. The
    // circular chain of 3 and 4 yields nothing.
    EXPECT_EQ(Ids(GetUnitSynergy(IdList{3, 1, 2})), (IdList{1, 6}));
    EXPECT_EQ(Ids(GetUnitSynergy(IdList{2, 2})), IdList());
    EXPECT_EQ(Ids(GetSynergyLists(1)), (IdList{1, 2, 6}));
    // Synergy 6 lists just type 1 itself but builds on 5, so it depends on type 3 too.
    EXPECT_EQ(Ids(GetSynergyLists(3)), (IdList{5, 6}));
}

TEST(PermanentDataUtil, ChoosesArenaDialogs) {
    const SampleData data = {{"ArenaDialogs",
                              "id:int\tscenario:int\tspeechType:int\ttheme:int\tlevel:int\n"
                              "1\t1\t1\t7\t3\n2\t1\t1\t0\t3\n3\t1\t1\t7\t0\n4\t1\t1\t0\t0\n5\t1\t2\t7\t4"}};
    const auto dialog = [](int theme, int level) {
        const ArenaDialog* row = GetArenaDialog(1, EnumData::ArenaSpeechType::BattleStart, theme, level);
        return row ? row->id : 0;
    };
    // Rows 1 and 2 both fit level 3, and theme 0 goes before the matching theme.
    EXPECT_EQ(dialog(7, 3), 2) << "lines for every theme come first";
    // No row of this speech type has level 4, so level 0 is tried, and there the theme has to
    // match exactly: 7 finds row 3, while 8 finds nothing despite row 4 with theme 0.
    EXPECT_EQ(dialog(7, 4), 3);
    EXPECT_EQ(dialog(8, 4), 0);
    EXPECT_EQ(dialog(0, 4), 4);
}

}  // namespace
