/*
 * Checks how the value of a battle formation is put together from its table row and the row of its
 * current level, and how records follow the server's replies. Formations are found by name, so an
 * unknown name has to give zeros instead of failing. A second test covers the texts and passives
 * that belong to formation targets and attributes.
 */
#include "player/contests/user_battle_formations.h"

#include <gmock/gmock.h>

#include "data/tables/battle_formations.h"
#include "support/known_player.h"

TEST(UserBattleFormations, GetStrongerWithTheirLevel) {
    KnownPlayer player{{"BattleFormations",
                        "name:text\tid:int\teffectType:ints\teffectValue:ints\n"
                        "학익진\t1\t0,2\t500,300\n"
                        "어린진\t2\t0\t100\n"},
                       {"BattleFormationFuncs",
                        "id:int\tlv:int\tformationId:int\teffectType:ints\teffectVal:ints\n"
                        "1\t0\t1\t0\t0\n2\t1\t1\t0\t50\n3\t2\t1\t0,3\t70,70\n"}};
    player.Take(R"({"battleFormations":{"upserted":[{"srl":4,"formation_name":"학익진","lv":2},
        {"srl":5,"formation_name":"없는 진"}]}})");
    const UserBattleFormations& formations = *player.mine.battleFormations;
    const UserBattleFormation& formation = *formations[4];
    EXPECT_EQ(formations.GetSrl("학익진"), 4u);
    // The table knows this formation but the player has no record of it, which counts as level 0.
    EXPECT_EQ(formations.GetLevel("어린진"), 0);
    EXPECT_EQ(formation.GetMaxLevel(), 2);
    using enum EnumData::BattleFormationEffectType;
    // The base value 500 and the 70 of level 2 give 570. Levels don't add up, or the 50 of level 1
    // would be in it too.
    EXPECT_EQ(formation.GetEffectValue(BattleFormationAdvantage), 570);
    // No row exists for level 9, so the base value remains.
    EXPECT_EQ(formation.GetEffectValue(BattleFormationAdvantage, 9), 500);
    EXPECT_EQ(formation.GetEffectValue(Front), 300);
    EXPECT_EQ(formation.GetEffectValue(Middle), 0)
        << "the row has no such effect, and only its levels know the value";
    EXPECT_EQ(formations[5]->GetEffectValue(Front) + formations[5]->GetMaxLevel(), 0);

    UserBattleFormation other;
    // A deck carries the level along with the formation, so another record can take it over.
    other.ApplyDeck(*formation.battleFormation());
    EXPECT_EQ(other.level, 2);
    // A reply without name and level keeps the name but sets the level back to 0.
    player.Take(R"({"battleFormations":{"upserted":[{"srl":4}]}})");
    EXPECT_EQ(formation.formationName, "학익진");
    EXPECT_EQ(formation.level, 0);
}

TEST(BattleFormations, SayWhatTheirEffectsAreAbout) {
    using enum EnumData::BattleFormationAttribute;
    using enum EnumData::spAction;
    EXPECT_EQ(Util::GetBattleFormationTargetString(EnumData::BattleFormationTarget::Melee), "근접 공격 무장");
    EXPECT_EQ(Util::GetBattleFormationAttributeString(HitRate), "전 명중률(%)");
    EXPECT_THAT(
        Util::GetPassivesForBattleFormationAttribute(DefenseDamage),
        testing::ElementsAre(ANNIHILATION_DEFENSE_PHYSICAL_DAMAGE, ANNIHILATION_DEFENSE_SKILL_DAMAGE));
    EXPECT_THAT(Util::GetPassivesForBattleFormationAttribute(Move), testing::ElementsAre(ANNIHILATION_MOVE));
    // Numbers outside the enum throw instead of giving some default text.
    EXPECT_THROW(Util::GetBattleFormationAttributeString(static_cast<EnumData::BattleFormationAttribute>(8)),
                 std::invalid_argument);
    EXPECT_THROW(Util::GetBattleFormationTargetString(static_cast<EnumData::BattleFormationTarget>(7)),
                 std::invalid_argument);
}
