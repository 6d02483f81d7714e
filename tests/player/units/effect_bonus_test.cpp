/*
 * Checks what lords and mayors add to a town, first for the sample's own effects and then as a
 * ranking of candidates. The first test makes one lord after another the player's king; the second
 * replaces the tables and compares the sort values for both offices.
 */
#include "player/units/effect_bonus.h"

#include <gtest/gtest.h>

#include "data/leader_effect.h"
#include "data/tables/lords.h"
#include "data/tables/units.h"
#include "player/units/user_unit.h"
#include "player/user_data.h"
#include "support/known_player.h"

// Each of the sample's effects changes one of the numbers that towns and marches ask for.
TEST(EffectBonus, SampleLordsBringWhatTheySay) {
    constexpr int town = 4500001;
    KnownPlayer player;
    for (const LordEffect& effect : Rows<LordEffect>()) {
        const Unit* const lord = Rows<Unit>().First(&Unit::lordSkill, effect.id);
        // Stops the test here, since lord is dereferenced in the next line.
        ASSERT_TRUE(lord) << effect.name;
        const std::string id = std::to_string(lord->id);
        player.Take(R"({"user":{"user_id":7,"king_unit":)" + id + R"(},"units":{"upserted":[{"srl":)" + id +
                    R"(,"user_id":7,"unit_id":)" + id + "}]}}");
        // An effect touches just one of these three numbers and the others stay 0, so the sum
        // equals its value whichever it is.
        const int bonus = player.mine.GetFoodHarvestBonus(town) + player.mine.GetFoodPlunderBonus(town) +
                          LeaderEffect::OfLord(lord->id, 1).ThriftInBattle();
        EXPECT_EQ(bonus, effect.effectVal[0]) << effect.name;
    }
}

TEST(EffectBonus, RanksCandidatesByWhatServesTheTownMost) {
    const char* const effects =
        "id:int\teffectType:int\teffectRange:int\tlevel:ints\teffectVal:ints\n"
        "1\t3\t10009\t1\t5\n2\t1\t4600000\t1\t6\n3\t7\t100\t1\t7\n4\t10\t100\t1\t8\n"
        "5\t10\t200\t1\t9\n6\t15\t4\t1\t10";
    // Both offices get the same effects, so any difference between the two columns below comes
    // from how each office is ranked.
    const KnownPlayer player{
        {"Units",
         "id:int\tlordSkill:int\tmayorSkill:int\n1\t1\t1\n2\t2\t2\n3\t3\t3\n4\t4\t4\n5\t5\t5\n6\t6\t6\n7"},
        {"LordEffects", effects},
        {"MayorEffects", effects},
        {"Towns", "id:int\tstate:int\tfoodPlantFunctionGroups:int\n1\t100\t3"},
        {"TownFunctionGroups", "id:int\ticon:text\n3\tPig"}};
    // A sort value is the effect's value plus a step for its rank: 1006 is 1000 + 6, 107 is 100 +
    // 7, and 8 has no step. An effect of higher rank thus wins over a larger value of lower rank.
    const struct {
        int unit, asMayor, asLord;
    } cases[] = {{1, 1005, 5},  // hero 1 helps the town's own plant, which is not everywhere
                 {2, 1006, 1006}, {3, 107, 7}, {4, 8, 8}, {5, 0, 9},  // hero 5 helps another state
                 {6, 0, 110},     {7, 0, 0}};
    for (const auto& [id, asMayor, asLord] : cases) {
        const UserUnit unit({.id = id});
        EXPECT_EQ(Util::SortTownMayorEffectBonusValue(1, unit), asMayor) << id;
        EXPECT_EQ(Util::SortLordEffectBonusValue(unit), asLord) << id;
    }
}
