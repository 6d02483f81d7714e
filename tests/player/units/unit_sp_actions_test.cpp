/*
 * Checks which of a hero's passives count when several of a kind come from different origins, and
 * when the classes behind them are told. Passives are added with an id, a value and an origin, and
 * removed by origin. From these the hero works out the active ones, which conditions, battle modes
 * and other passives can change. Chronicler stands in for a passive with behaviour of its own and
 * writes down each call it gets.
 */
#include "player/units/unit_sp_actions.h"

#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "support/heroes.h"

using EnumData::spAction;
using Origin = SpActionBase::Origin;

namespace {

struct Chronicler : SpActionBase {
    void OnActive() override { told += "on "; }
    void OnActiveOnce() override { told += "new "; }
    void OnDeactive() override { told += "off "; }
    void OnAddSkills(UserUnit& userUnit) override { userUnit.AddSkill(77); }
    // Static, because the hero makes the object from the id and the test never holds it; a test
    // has to clear the text before it starts.
    static inline std::string told;
};
// Initialising this constant ties Chronicler to its id before the tests run; the value itself
// isn't needed.
const bool offered = SpActionBase::Offer<Chronicler>(2200901);

}  // namespace

TEST(UnitSpActions, TheStrongestCounts) {
    Heroes player({2200001});
    UserUnit& hero = player.Hero(1);
    const auto weak = hero.AddSpAction(2200001, 10, Origin::Unit0);
    const auto strong = hero.AddSpAction(2200001, 20, Origin::KitTreasure);
    hero.AddSpAction(2200001, 20, Origin::Job);
    // Two passives have the value 20, and the one added first keeps its place.
    EXPECT_EQ(hero.GetActiveSpAction(spAction::INDIRECT_ATK), strong.get());
    EXPECT_EQ(hero.GetActiveSpActions(spAction::INDIRECT_ATK).size(), 1u);
    // The job's passive has to go, or its 20 would take over once the treasure is shut off, and
    // the weak one would never show.
    hero.RemoveSpAction(Origin::Job);
    hero.AddUnitCondition(ToInt(EnumData::Conditions::DRAGON_EYE_ID), {});
    hero.InvalidateSpAction();
    EXPECT_EQ(hero.GetActiveSpAction(spAction::INDIRECT_ATK), weak.get())
        << "the dragon's eye shuts off the treasure's passive";
    EXPECT_EQ(hero.GetHighestSpActionValue(2200001), 10);
    EXPECT_EQ(hero.AddSpAction(9999999, 1, Origin::Event), nullptr);

    hero.ResetStatesforBattleStart();
    EXPECT_EQ(hero.GetActiveSpAction(spAction::INDIRECT_ATK), strong.get());
}

TEST(UnitSpActions, BorrowBehavioursAndPutOthersOutOfForce) {
    Heroes player(
        {}, {{"Passives", Heroes::Sheet(R"(id:int divisorVal:int inheritId:int passiveId:ints accumulate:int
2200006 1 0 . 1
2200500 2 2200006 . 0
2200600 1 0 2200006 0)")}});
    UserUnit& hero = player.Hero(1);
    // The value 11 divided by 2 gives 5, the fraction being dropped. The id reported is that of
    // the passive whose behaviour is borrowed.
    const auto borrowing = hero.AddSpAction(2200500, 11, Origin::Unit0);
    const auto own = hero.AddSpAction(2200006, 3, Origin::Unit1);
    hero.AddSpAction(2200006, 4, Origin::Unit2);
    EXPECT_EQ(borrowing->id(), 2200006);
    EXPECT_EQ(borrowing->rawSpActionValue(), 5) << "the passive's divisor halves the value";
    EXPECT_EQ(hero.GetActiveSpAction(spAction::REVENGE_ATK), borrowing.get());
    EXPECT_NE(hero.GetOwnSpAction(spAction::REVENGE_ATK), borrowing.get());
    // Only the hero's own two count here, 3 and 4, without the borrowed 5.
    EXPECT_EQ(hero.GetOwnSpAction(spAction::REVENGE_ATK)->spActionValue(), 7)
        << "the values of equal passives add up";
    // This passive names 2200006 in its list, which shuts off the hero's own ones and the one that
    // borrows from it.
    hero.AddSpAction(2200600, 1, Origin::Job);
    EXPECT_FALSE(hero.HasActiveSpAction(spAction::REVENGE_ATK));
}

TEST(UnitSpActions, TellTheirClasses) {
    Heroes player({2200901});
    UserUnit& hero = player.Hero(1);
    Chronicler::told.clear();
    hero.AddSpAction(2200901, 1, Origin::Event);
    hero.spActions();
    hero.InvalidateSpAction();
    hero.InvalidateSkillArr();
    EXPECT_EQ(hero.skillArr(), (std::vector{77, 91}));
    hero.RemoveSpAction(Origin::Event);
    // The first activation tells "on" and "new". After the invalidation the passive is activated
    // again with "on" alone, and its removal tells "off".
    EXPECT_EQ(Chronicler::told, "on new on off ");
}

TEST(UnitSpActions, AreBarredByBattleModes) {
    Heroes player;
    UserUnit& hero = player.Hero(1);
    hero.AddSpAction(2200107, 5, Origin::Job);
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Instance);
    hero.RemoveBlacklistSpActions();
    EXPECT_FALSE(hero.HasActiveSpAction(spAction::ASS_ATK_STAT));
    // A passive that is added while the bar stands is held back too.
    hero.AddSpAction(2200107, 5, Origin::Event);
    EXPECT_FALSE(hero.HasActiveSpAction(spAction::ASS_ATK_STAT));
    // The mode is still the same, so it is this call that lifts the bar and not a change of mode.
    hero.RestoreBlacklistSpActions();
    EXPECT_TRUE(hero.HasActiveSpAction(spAction::ASS_ATK_STAT));
}
