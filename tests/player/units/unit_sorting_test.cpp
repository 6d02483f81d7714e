/*
 * Checks the labels, values and comparators by which heroes are listed. A comparator takes two
 * heroes and returns a negative number if the first goes before the second, a positive one if it
 * goes after, and 0 for a tie. The second test adds the ground of the current stage, which is read
 * from the scene data, so the battle mode and the arena stage have to be set before the heroes are
 * compared.
 */
#include "player/units/unit_sorting.h"

#include "core/battle/scene_data_pipe.h"
#include "support/heroes.h"

using EnumData::BattleMode;
using Util::SortType;

TEST(UnitSorting, HasLabelsValuesAndOrders) {
    Heroes heroes;
    const UserUnit &a = heroes.Hero(1), &b = heroes.Hero(2);  // A is weaker, and has nothing on
    heroes.TakeHero(R"("weapon_tr":101)");
    const struct {
        SortType type;
        std::string_view label;
        std::string value;
        bool isBefore;  // a before b
    } cases[] = {
        {SortType::LEV, "레벨", "1", false},  {SortType::NAME, "이름", "A", false},
        {SortType::STR, "무력", "50", true},  {SortType::WEAPON_T, "보물1", "", true},
        {SortType::KIT, "보조구", "", false}, {SortType::TRAINING_POINT, "교본 사용", "0", false},
    };
    for (const auto& [type, label, value, isBefore] : cases) {
        EXPECT_EQ(Util::GetSortingLabel(type), label);
        EXPECT_EQ(Util::GetSortingValue(a, type), value) << label;
        // False stands for a tie as well as for a going after b.
        EXPECT_EQ(Util::GetSortingFunc(type)(a, b) < 0, isBefore) << label;
    }
    EXPECT_EQ(Util::GetSortingLabel(SortType::ENEMY_LEV), "적군 등장 LV");
    // This type has a label but no way to compare heroes, so asking for its comparator throws.
    EXPECT_THROW(Util::GetSortingFunc(SortType::ENEMY_LEV), std::invalid_argument);
    EXPECT_THROW(Util::GetSortingLabel(SortType::END), std::invalid_argument);
    EXPECT_EQ(Util::ItemSortTypeToSlotType(SortType::KIT_T), EnumData::ItemSlotType::KIT_TREASURE);
}

TEST(UnitSorting, PrefersHeroesThatTheGroundFavours) {
    Heroes heroes({2200037}, {{"Items",
                               "id:int\tslot:int\titemType:int\tpassive:ints\tpassiveVal:ints\n"
                               "13\t4\t1\t2200037\t1\n14\t4\t1\t\t"},
                              {"ArenaStages", "id:int\ttile:ints\n5\t3"}});
    heroes.TakeHero(R"("weapon_tr":101)");  // hero 1 is at home everywhere
    UserUnit &first = heroes.Hero(1), &second = heroes.Hero(2);
    const auto order = [&](bool reverse) {
        return Util::GetSortingTileJobDefensePositive(SortType::LEV, reverse)(first, second);
    };
    SceneDataPipe::instance().SetBattleMode(BattleMode::Scenario);
    // Equal levels, and a scenario brings no ground into the comparison, so the heroes tie.
    EXPECT_EQ(order(false), 0);
    SceneDataPipe::instance().SetBattleMode(BattleMode::Arena);
    SceneDataPipe::instance().arenaStageId = 5;
    EXPECT_LT(order(false), 0);
    // Reversing turns round the sort value only; the favoured hero stays in front among equals.
    EXPECT_LT(order(true), 0);
    // The level is compared before the ground: level 5 beats the favoured hero of level 1, and the
    // reversed order puts level 1 first.
    second.SetLevel(5);
    EXPECT_GT(order(false), 0) << "the highest level first";
    EXPECT_LT(order(true), 0);

    const auto byStrength = Util::GetSortingLevelAndTileJobDefensePositive(SortType::STR, false, 0);
    // The second hero goes first here although the ground favours the first one.
    EXPECT_GT(byStrength(first, second), 0);
    SceneDataPipe::instance().SetBattleMode(BattleMode::Scenario);
    // With equal levels and no arena ground, the strength is left to decide.
    second.SetLevel(1);
    EXPECT_GT(Util::GetSortingLevelAndTileJobDefensePositive(SortType::STR, false, 0)(first, second), 0)
        << "the first hero is stronger at the same level";
}
