#include "player/units/compare_func.h"

#include <gtest/gtest.h>

#include "data/tables/jobs.h"
#include "player/units/pick_score.h"

namespace {

struct Weapon {
    struct Info {
        int tier;
    };
    std::optional<Info> itemInfo;
    int id = 1;
};

// The values of a hero that the comparisons read.
struct Fighter {
    std::string name;
    int tier = 0;  // of the weapon; 0: none
    std::string m_defenseTownName = {};
    bool m_isMayorCached = false;

    const std::string& localizedName() const { return name; }
    int level() const { return tier; }
    std::optional<Weapon> weaponItem() const {
        return tier ? std::optional(Weapon{Weapon::Info{tier}}) : std::nullopt;
    }
};

template <class Comparison>
std::string Sorted(std::vector<Fighter> heroes, Comparison comparison) {
    // The pointers refer to the by-value parameter, so the names must be collected before the
    // function returns.
    std::vector<const Fighter*> list;
    for (const Fighter& hero : heroes) list.push_back(&hero);
    CompareFunc::Sort(list, comparison);
    std::string names;
    for (const Fighter* hero : list) names += hero->name + " ";
    return names;
}

}  // namespace

TEST(CompareFunc, OrdersHeroes) {
    using namespace CompareFunc;
    // Descending and without regard to case; by plain character codes "B" would come after "a".
    EXPECT_EQ(Sorted({{"a"}, {"B"}, {"c"}}, ByUserUnitName), "c B a ");
    // Tiers ascend, and heroes without a weapon go last in the order in which they were given.
    EXPECT_EQ(Sorted({{"none"}, {"great", 3}, {"none too"}, {"small", 1}}, ByUserUnitWeapon),
              "small great none none too ");
    // Town and office come before level: the free hero leads despite level 9, then the mayor, then
    // the others by level, 2 before 5.
    EXPECT_EQ(Sorted({{"guard", 5, "Wu"}, {"mayor", 1, "Wu", true}, {"free", 9}, {"recruit", 2, "Wu"}},
                     SortDefenseUnits(ByUserUnitLevel)),
              "free mayor recruit guard ");
}

TEST(PickScore, PrefersTheKindThatTheDeckAsksFor) {
    struct {
        JobType job{};
        int level() const { return 50; }
        int unitConsumptionCost() const { return 5; }
        const JobType* jobDesc() const { return &job; }
    } fighter;
    fighter.job.deckType = 1;
    using EnumData::BattleOwnTeamDeckType;
    EXPECT_FLOAT_EQ(Extensions::GetScoreForPick(fighter, BattleOwnTeamDeckType::NONE), 50);
    // The matching deckType lifts the score from 50 to 65. Efficiency divides that by the cost: 65
    // / 5 = 13.
    EXPECT_FLOAT_EQ(Extensions::GetScoreForPick(fighter, BattleOwnTeamDeckType::MELEE), 65);
    EXPECT_FLOAT_EQ(Extensions::GetEfficiencyForPick(fighter, BattleOwnTeamDeckType::MELEE), 13);
    EXPECT_THROW(Extensions::GetJobTypeBonus(4, BattleOwnTeamDeckType::MELEE), std::out_of_range);
}
