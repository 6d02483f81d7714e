/*
 * Checks the names, descriptions and learning levels of passives, and the passives that treasures
 * gain as they are enhanced. The tests share one fixture whose tables refer to each other: a unit
 * or treasure row names a PassiveLists row, which names the passive and supplies the values for
 * its text. Missing rows lead to empty texts, null or a marker number, in some cases with an error
 * in the log.
 */
#include "data/passive_util.h"

#include "core/texts/localization.h"
#include "data/tables/treasures.h"
#include "data/treasure_passives.h"
#include "engine/log.h"
#include "sample_data.h"
#include "support/test_application.h"

class PassiveTexts : public testing::Test {
protected:
    // Members are built in order, so the tables are in place before the application is made and
    // outlive it.
    const SampleData data = {
        {"Passives",
         "id:int\tinheritId:int\tname:text\ttype:int\ttriggerTileValue:int\tshortestDesc:text\tdesc:text\n"
         "1\t0\tThorns\t0\t5\t{0}%\t{0}% on {1}, rate {2}, {3}/{4}\n"
         "2\t0\tReach\t5\t0\t\t\n"
         "3\t2200402\tStorm\t2\t0\t\t{0}\n"
         "4\t2200258\tSeal\t2\t0\t\tNever {0}"},
        {"ExpandPassiveMelees", "id:int\tname:text\tdesc:text\ticon:text\n7\tLong Spear\tReaches 2\tspear"},
        {"Tiles", "id:int\tname:text\n5\tForest"},
        {"Conditions", "id:int\tname:text\n2100005\tPoisoned"},
        {"Skills",
         "id:int\tname:text\tdamageType:int\tskillPower:"
         "int\n1\tFire\t1\t10\n2\tFlood\t1\t33\n3\tHeal\t0\t99"},
        {"PassiveLists",
         "id:int\tpassive:int\tval:int\ttriggerRateValue:int\tconditionVal:ints\tlv:int\tjobLv:int\n"
         "10\t1\t10\t50\t5\t20\t1\n11\t1\t15\t50\t\t0\t0\n12\t2\t7\t0\t\t30\t2\n13\t99\t0\t0\t\t0\t0"},
        {"UnitPassives", "id:int\tlistId:ints\n6\t10,12"},
        {"TreasureEnhances",
         "id:int\titemTier:int\tenhanceType:int\tenhanceLv:int\tgrowPassiveListId:int\n"
         "1\t1\t1\t1\t10\n2\t1\t1\t2\t11\n3\t1\t1\t3\t12"},
        {"TreasureEnhancePassives",
         "id:int\tenhanceType:int\titemTier:int\tenhanceLv:int\tpassiveListId:int\trate:int\n"
         "1\t1\t1\t6\t10\t0\n2\t1\t1\t6\t11\t30\n3\t1\t1\t12\t12\t70"}};
    const TestApplication app;
};

TEST_F(PassiveTexts, GoByTheValueWhereItNamesARange) {
    EXPECT_EQ(Util::GetPassiveName(1, 7), "Thorns");
    // Passive 2 is of type 5, so its value picks the row of ExpandPassiveMelees that gives name,
    // icon and description. Value 8 has no such row, hence the empty description below.
    EXPECT_EQ(Util::GetPassiveName(2, 7), "Long Spear");
    EXPECT_EQ(Util::GetPassiveIcon(2, 7), "spear");
    EXPECT_EQ(Util::GetPassiveDesc(2, 8), "");
    EXPECT_EQ(Util::GetPassiveName(99, 7), "");
}

TEST_F(PassiveTexts, AreFilledFromTheirOwner) {
    // The numbers in the list row become names: tile 5 is Forest, and condition 5 is found as row
    // 2100005. The row has one condition, so the last placeholder stays empty.
    EXPECT_EQ(Util::GetPassiveDescByList(10).Build(), "10% on Forest, rate 50, Poisoned/");
    EXPECT_EQ(Util::GetPassiveDescByList(10, true).Build(), "10%");
    const Util::PassiveInUse handicap{.passiveId = 1, .val = -3};
    EXPECT_EQ(Util::GetPassiveDesc(handicap, true).Build(), "-3%");
    // The third argument colours the negative value, leaving the percent sign outside the colour.
    EXPECT_EQ(Util::GetPassiveDesc(handicap, true, true).Build(), "[FF0000]-3[-]%");
    // Half of the powers 10 and 33 is 5 and 16.5, shown as 17. Heal has damageType 0 and is left
    // out, or the range would reach 50.
    EXPECT_EQ(Util::GetPassiveDesc({.passiveId = 3, .val = 50}).Build(), "5~17")
        << "percent of skills' power";
    // For this inheritId the value is a skill's id, shown as the skill's name.
    EXPECT_EQ(Util::GetPassiveDesc({.passiveId = 4, .val = 2}).Build(), "Never Flood");

    engine::LogCapture log;
    EXPECT_EQ(Util::GetPassiveNameByList(13), "");
    EXPECT_TRUE(Util::GetPassiveDescByList(14).IsEmpty());
    EXPECT_TRUE(log.Has("Can't find passive 99"));
    EXPECT_TRUE(log.Has("Can't find passive list 14"));
}

TEST_F(PassiveTexts, TellWhenAHeroCanLearnThem) {
    // Row 6 of UnitPassives leads to lists 10 and 12, and the latter holds passive 2 with level
    // 30. A passive the unit doesn't learn, or a unit without a row, gives -1.
    EXPECT_EQ(Util::GetPassiveNeedLv(2, 6), 30);
    EXPECT_EQ(Util::GetPassiveNeedJobLv(1, 6), 1);
    EXPECT_EQ(Util::GetPassiveNeedLv(3, 6), -1);
    EXPECT_EQ(Util::GetPassiveNeedLv(1, 7), -1);
}

TEST_F(PassiveTexts, CompareTheLevelsOfATreasure) {
    const auto compare = [](int from, int to) {
        return Util::GetTreasureGrowPassiveDeltaString(1, 1, from, to).Build();
    };
    // Levels 1 and 2 lead to lists 10 and 11, both of passive 1, with values 10 and 15. The text
    // shows the target's value and then the difference with its arrow.
    EXPECT_EQ(compare(1, 2), "Thorns 15[D60000FF](▲5)");
    EXPECT_EQ(compare(2, 1), "Thorns 10[0075FFFF](▼5)");
    EXPECT_EQ(compare(1, 1), "Thorns 10[FFFFFFFF](-)");
    EXPECT_EQ(compare(1, 3), "") << "level 3 has another passive";
    // A target level without a row gives the word for "none", but if the starting level has no row
    // either, the text is empty.
    EXPECT_EQ(compare(1, 4), Localization::Get("없음"));
    EXPECT_EQ(compare(5, 4), "");
    EXPECT_EQ(Util::GetTreasureNextGrowLevel(1, 1, 1), 2);
    EXPECT_EQ(Util::GetTreasureNextGrowLevel(1, 1, 3), 0);
}

TEST_F(PassiveTexts, AreDrawnForTreasuresByTheirRate) {
    // At level 6, row 1 has rate 0, so row 2 has to come out of each draw; repeating it makes a
    // wrong pick likelier to show.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Util::GetRandomTreasureEnhancePassive(1, 1, 6, 0)->id, 2);
    // Passing 2, the id of that row, rules it out, and a row of rate 0 isn't taken in its place.
    EXPECT_EQ(Util::GetRandomTreasureEnhancePassive(1, 1, 6, 2), nullptr);
}
