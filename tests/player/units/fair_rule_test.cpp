/*
 * Checks the rule that evens out heroes in a match: its list of limits, its JSON form and the
 * source it is taken from. The fixture loads a small rule table and holds the rule manager, a
 * singleton whose state carries on from step to step within a test, so the order of the calls
 * matters. An override goes before the rule told by the server, and that before the table. The
 * last test follows the chosen rule into the enhancement level that a worn treasure reports.
 */
#include "player/units/fair_rule.h"

#include <gmock/gmock.h>

#include "core/battle/scene_data_pipe.h"
#include "player/goods/user_items.h"
#include "support/heroes.h"

using EnumData::BattleMode;

// Collects the keys of the lines and not the finished text, so a placeholder such as {0} stays as
// it is and the expected strings hold for whatever number the rule has.
static std::vector<std::string> Limits(const FairRule& rule) {
    std::vector<std::string> keys;
    for (const LocalizedText& line : rule.Limits()) keys.push_back(line.key());
    return keys;
}

TEST(FairRule, TellsItsLimitsAndTravelsAsJson) {
    using testing::ElementsAre;
    EXPECT_THAT(Limits({}), ElementsAre("제한 없음"));
    EXPECT_THAT(Limits({.treasureEnhance = 7, .rune = false}),
                ElementsAre("보물 강화 제한 : +{0}", "보패 미적용"));
    EXPECT_THAT(Limits({.runeSet = false, .runeEnhance = 1}),
                ElementsAre("보패 조합 효과 미적용", "보패 강화 미적용"));

    // The fields that aren't set keep their defaults, 12 for treasureEnhance and 5 for
    // runeEnhance, and are still written out, which pins down the whole format and its order.
    const FairRule rule{.tier = 3, .treasureEnhancePassive = 6, .rune = false, .desc = "fair"};
    const std::string text = rule.ToString();
    EXPECT_EQ(text,
              R"({"tier":3,"treasureEnhance":12,"treasureEnhancePassive":6,"rune":false,"runeSet":true,)"
              R"("runeEnhance":5,"desc":"fair"})");
    FairRule read;
    read.Read(ParseJson(text));
    EXPECT_EQ(read.ToString(), text);
}

namespace {

// Row 14 serves the mode used here. Its lists have one entry per tier: 4 and "first" for tier 1, 8
// and "second" for tier 2. Row 0 has no limits.
struct FairRules : testing::Test {
    Heroes heroes{{},
                  {{"GameModeRules",
                    "id:int\tmultipleHPBase:int\tfairTreasureEnhance:ints\tfairTreasureEnhancePassive:ints\t"
                    "fairRune:ints\tfairRuneSet:ints\tfairRuneEnhance:ints\tfairDesc:texts\n"
                    "0\t10000\t\t\t\t\t\t\n14\t10000\t4,8\t0,6\t0,1\t0,1\t1,3\tfirst|second"}}};
    FairRuleManager& rules = FairRuleManager::instance();
    static constexpr BattleMode mode = BattleMode::Competition_Annihilation;
};

}  // namespace

TEST_F(FairRules, ComeFromTheGameDataTheServerOrTheMatch) {
    EXPECT_EQ(rules.GetFairRule(mode).treasureEnhance, 12) << "the rule is switched off";
    rules.SetApplyFairRule(mode, true);
    EXPECT_EQ(rules.GetFairRule(mode).treasureEnhance, 4);
    EXPECT_EQ(rules.GetFairRuleByTier(mode, 2).desc, "second");
    EXPECT_EQ(rules.GetFairRuleByTier(mode, 3).treasureEnhance, 12) << "tier 3 has no limits";
    EXPECT_EQ(rules.GetFairRuleByTier(BattleMode::Siege, 1).treasureEnhance, 12);

    const auto tell = [&](const std::string& rule) {
        rules.SetFairRulesByTier(mode, ParseJson(R"({"gameModeRule":)" + rule + "}"));
        return rules.GetFairRule(mode).treasureEnhance;
    };
    // Ends with the brace that closes the rule, so each caller opens the object itself and puts
    // the id first.
    const std::string limits = R"("fairTreasureEnhance":[9],"fairTreasureEnhancePassive":[6],"fairRune":[1],)"
                               R"("fairRuneSet":[1],"fairRuneEnhance":[5]})";
    EXPECT_EQ(tell(R"({"id":14,)" + limits), 9);
    EXPECT_EQ(tell(R"({"id":15,)" + limits), 9) << "rule 15 is for another mode";
    {
        engine::LogCapture log;
        // A rule that can't be read leaves the former one in force, hence still 9.
        EXPECT_EQ(tell(R"({"id":14,"fairTreasureEnhance":"?"})"), 9);
    }
    rules.OverrideFairRule(mode, {.treasureEnhance = 1});
    EXPECT_EQ(rules.GetFairRule(mode).treasureEnhance, 1);
    SceneDataPipe::instance().SetBattleMode(mode);
    EXPECT_EQ(rules.GetFairRule(mode).treasureEnhance, 9) << "the override was for one battle";
    rules.OverrideFairRule(mode, {.treasureEnhance = 1});
    EXPECT_EQ(tell(R"({"id":14,)" + limits), 9) << "a new rule of the server ends an override";
    rules.OverrideFairRule(mode, {.treasureEnhance = 1});
    // Empty JSON drops the server's rule together with the override, so the 4 of the table comes
    // back.
    rules.SetFairRulesByTier(mode, {});
    EXPECT_EQ(rules.GetFairRule(mode).treasureEnhance, 4);
}

TEST_F(FairRules, CountForTreasuresThatAreWorn) {
    heroes.Take(R"({"items":{"upserted":[{"srl":101,"item_id":13},{"srl":102,"item_id":14}],
        "enhances":{"upserted":[]}}})");
    for (const std::uint64_t srl : {101, 102}) (*heroes.mine.items)[srl]->ApplyEnhanceLevel(10, 10);
    heroes.TakeHero(R"("weapon_tr":101)");
    rules.SetApplyFairRule(mode, true);
    SceneDataPipe::instance().SetBattleMode(mode);
    // The limit is applied when the level is read and isn't stored: both treasures have level 10,
    // the worn one shows 4 during the match and 10 again in a scenario.
    EXPECT_EQ((*heroes.mine.items)[101]->EnhanceLevel(), 4);
    EXPECT_EQ((*heroes.mine.items)[102]->EnhanceLevel(), 10);
    SceneDataPipe::instance().SetBattleMode(BattleMode::Scenario);
    EXPECT_EQ((*heroes.mine.items)[101]->EnhanceLevel(), 10);
}
