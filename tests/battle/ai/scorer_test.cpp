/*
 * Checks the numbers that the scorer gives to tiles, attacks and healing. Each case builds a small
 * battle with just the weights under test, lets Choose run the search and reads the score from the
 * move, attack or skill it found, so a result can be traced to a few weights. Where a case depends
 * on table content, it hands the battle sheets with its own rows.
 */
#include "battle/ai/scorer.h"

#include <gtest/gtest.h>

#include "support/computer_battle.h"

using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitResType;
using Zorvik::UnitSide;
using Type = ComputerBattle::Type;
using Weights = ComputerBattle::Weights;

// Each case scores a tile by its weights alone, for a unit at 4,4 with a friend at 4,7 and an enemy at 9,4. A
// unit at distance 1 counts with the weight named "…Start", which changes by the other one with each further
// tile.
TEST(Scorer, WeighsTiles) {
    // In the first row, tile 6, 4 is 3 tiles from the enemy, so -10 changes twice by 2 and gives
    // -6. At 2, 4 the distance is 7, and -10 + 6 * 2 = 2 is cut to 0. With cOwnStart at 4 the
    // friend, 1 tile away, gives 4, and the unit's own place, 2 tiles away, gives 3.
    const struct {
        Weights weights;
        IntVector2 gridPos;
        float score;
    } cases[] = {
        {{{"cThreatStart", -10}, {"cThreat", 2}}, {6, 4}, -6},
        {{{"cThreatStart", -10}, {"cThreat", 2}}, {2, 4}, 0},  // a threat is never good
        {{{"cOwnStart", 4}, {"cOwn", -1}}, {4, 6}, 4 + 3},     // the unit itself is a friend too
        {{{"cOwnStart", -4}, {"cOwn", 0}}, {4, 6}, 0},         // a friend is never bad
        {{{"cMoveCostF", -50}}, {4, 7 - 1}, -1},
        {{{"cMove", 2}}, {4, 6}, 4},
        {{{"cTurn", 3}}, {4, 6}, 6},
        {{{"cTile", 50}}, {3, 4}, 10},  // a forest, in which the unit's class defends by a fifth better
        {{{"cTile", 50}}, {4, 4}, 0},
        {{{"cHpRecoverTile", 50}, {"cMpRecoverTile", 100}}, {3, 4}, 10 + 5},
        {{{"cHpRecoverTile", 50}, {"cConditionTile", -30}}, {5, 4}, -30},
        {{{"cTileScore", 3}}, {3, 4}, 21},
        {{{"cDistance", 2}}, {4, 6}, 2 * 255},  // the unit has no goal
    };
    for (const auto& [weights, gridPos, score] : cases) {
        // The hp and mp columns count as percentages of the weights: kind 2 has 20 and 5, so
        // weights of 50 and 100 give 10 and 5, and its tile score 7 times 3 gives 21. Kind 3 has
        // hp 20 as well but also sets a condition, and then the whole score is -30, not -20.
        ComputerBattle battle(
            weights, {}, {},
            {{"Tiles", ComputerBattle::Sheet(
                           "id:int hp:int mp:int tileScoreForAI:int setCondition:text effectRate:text\n"
                           "1 0 0 0 . .\n2 20 5 7 . .\n3 20 0 0 2100038 50")},
             {"TileJobCosts", ComputerBattle::Sheet("left:int right:int value:int\n7 1 1\n7 2 1\n7 3 1")}});
        std::vector<std::string> rows(8, "1111111111");
        // Row 4 has kind 2 at x 3 and kind 3 at x 5, on either side of the unit, which itself
        // stands on kind 1.
        rows[4] = "1112131111";
        battle.SetField(rows);
        UnitData& unit = battle.Add("unit", {4, 4});
        battle.Add("friend", {4, 7});
        battle.Add("enemy", {9, 4}, UnitSide::ENEMY);
        battle.Choose(unit);
        EXPECT_FLOAT_EQ(battle.ScoreAt(*battle.Find(Type::Move), gridPos), score)
            << weights.begin()->first << gridPos.ToString();
    }
}

TEST(Scorer, WeighsAttacks) {
    // The 7 of targetedScore is part of the attack's score. Taking it off leaves the share of the
    // weights, and shows at the same time that it is added once and unscaled.
    const auto score = [](const Weights& weights, int hp = 1000) {
        ComputerBattle battle(weights);
        UnitData& unit = battle.Add("unit", {1, 1});
        UnitData& enemy = battle.Add("enemy", {3, 1}, UnitSide::ENEMY);
        battle.SetHp(enemy, hp);
        enemy.aiOrders.targetedScore = 7;
        battle.Choose(unit);
        return battle.Find(Type::Attack, &enemy)->actionScore - 7;
    };
    EXPECT_FLOAT_EQ(score({{"cMinAtk", 30}}), 30);
    // A blow that defeats the target adds cDefeat to cMinAtk, 30 + 60 = 90. The limit lies between
    // 30 and 31 points: with 31 left the enemy is expected to survive.
    EXPECT_FLOAT_EQ(score({{"cMinAtk", 30}, {"cDefeat", 60}}, 30), 90);
    EXPECT_FLOAT_EQ(score({{"cMinAtk", 30}, {"cDefeat", 60}}, 31), 30);
    // cPrice1 is multiplied by a factor that depends on cPrice2 but doesn't follow it without end:
    // 8 gives 3, while 99 gives just 5 and -5 gives 0 instead of a loss.
    EXPECT_FLOAT_EQ(score({{"cPrice1", 4}, {"cPrice2", 8}}), 4 * 3) << "both units are of the same level";
    EXPECT_FLOAT_EQ(score({{"cPrice1", 4}, {"cPrice2", 99}}), 4 * 5);
    EXPECT_FLOAT_EQ(score({{"cPrice1", 4}, {"cPrice2", -5}}), 0);
    // The damage isn't pinned to a number here; it has to be positive and to grow in proportion to
    // cAtk.
    const float damage = score({{"cAtk", 100}});
    EXPECT_GT(damage, 0);
    EXPECT_FLOAT_EQ(score({{"cAtk", 200}}), 2 * damage);
}

TEST(Scorer, FearsWhatTheTargetDoesInReturn) {
    const auto score = [](int hp, IntVector2 from) {
        ComputerBattle battle({{"cDef", 10000}, {"cRetire", 40}}, {}, {},
                              {{"ExpandPassiveMelees", ComputerBattle::Sheet("id:int value:int\n1 7")}});
        UnitData& unit = battle.Add("unit", {1, 1});
        UnitData& enemy = battle.Add("enemy", {4, 1}, UnitSide::ENEMY);
        battle.SetHp(unit, hp);
        battle.Choose(unit);
        // The score is read for one given tile, since the answer to an attack can depend on where
        // it comes from; 3, 1 is right beside the enemy.
        return battle.ScoreAt(*battle.Find(Type::Attack, &enemy), from);
    };
    const float counter = score(1000, {3, 1});
    EXPECT_LT(counter, 0);
    // The damage part is the same at 1000 and at 300 points, so the two scores differ by cRetire
    // alone.
    EXPECT_FLOAT_EQ(score(300, {3, 1}), counter - 40) << "the unit would fall";
}

TEST(Scorer, WeighsHealing) {
    constexpr int heal = 2000040;
    ComputerBattle battle(
        {{"cMinHeal", 20}, {"cHealValid", 70}, {"cRecoverAd", 5}, {"cMp", 50}, {"cMaxMp", 3}}, {}, {},
        {{"Skills", ComputerBattle::Sheet(
                        "id:int mp:int targetType:int targetArea:int skillType:int healType:int "
                        "skillPower:int canSerenity:int canUseGameMode:text\n2000040 10 1 1 19 2 50 1 1")},
         {"GetSkills", ComputerBattle::Sheet("id:int skillId:ints lv:ints\n7 2000040 1")}});
    UnitData& healer = battle.Add("healer", {1, 1});
    UnitData& hurt = battle.Add("hurt", {4, 1});
    UnitData& healthy = battle.Add("healthy", {1, 3});
    UnitData& enemy = battle.Add("enemy", {3, 3}, UnitSide::ENEMY);
    // The enemy is hurt as well, so that missing points can't be what rules it out as a target.
    // healthy is left as it is and has nothing to heal.
    for (UnitData* const unit : {&hurt, &enemy}) battle.SetHp(*unit, 500);
    hurt.userUnit().aiType = 1;
    battle.Choose(healer);
    ASSERT_TRUE(battle.Find(Type::Skill, &hurt, heal));
    // cMinHeal gives the 20. For the cost of the skill just the 3 of cMaxMp is taken off, although
    // cMp is 50.
    EXPECT_FLOAT_EQ(battle.Find(Type::Skill, &hurt, heal)->actionScore, 20 - 3);
    EXPECT_EQ(battle.Find(Type::Skill, &healthy, heal), nullptr);
    EXPECT_EQ(battle.Find(Type::Skill, &enemy, heal), nullptr);
    // At 200 points the 5 of cRecoverAd comes on top, which 500 points didn't bring, so the limit
    // for it lies somewhere between the two.
    battle.SetHp(hurt, 200);
    battle.Choose(healer);
    EXPECT_FLOAT_EQ(battle.Find(Type::Skill, &hurt, heal)->actionScore, 20 - 3 + 5)
        << "a badly hurt unit asks for healing";
    // The sheet above sets the cost to 10, so 9 is one too few, and the skill leaves the list
    // rather than scoring low.
    healer.userUnit().res().Set(UnitResType::MP, 9);
    battle.Choose(healer);
    EXPECT_EQ(battle.Find(Type::Skill, &hurt, heal), nullptr);
}
