/*
 * Casts skills from a small table of its own and checks what they cost, whom they strike and in
 * which order, and what passives make of the blow. A cast pays, strikes and records its actions
 * within a single call, and the returned process tells about attacks, targets and effects. As in
 * any battle the units keep what happened to them, so later casts in a test start from there.
 * Draws come from a prepared list, and a test that depends on particular chances replaces it.
 */
#include "battle/rules/skill_process.h"

#include <gtest/gtest.h>

#include "battle/effects/effect_integer.h"
#include "support/effects_battle.h"

using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitResType;
using UnitSide = Zorvik::UnitSide;

namespace {

// Skills that never fail and cost 10 MP: one for a single target, one for everybody on the map that can be
// cast again at once, one that strikes anybody five times, and a heal.
enum { bolt = 2000001, storm = 2000005, dragon = 2000065, heal = 2000041, shout = 2000175 };

// The passives and the table go to the base, which must know them before the two units are added.
struct Cast : EffectsBattle {
    explicit Cast(std::initializer_list<spAction> passives = {})
        : EffectsBattle(
              passives, 1,
              {{"Skills",
                Sheet(
                    R"(id:int skillType:int targetType:int damageType:int healType:int skillPower:int accuType:int effectArea:int canStreakCast:int mp:int resourceType:int
2000001 4 0 1 0 100 6 0 0 10 1
2000005 4 0 1 0 100 6 9 1 10 1
2000065 25 0 4 0 100 6 9 0 10 1
2000175 25 0 1 0 100 6 9 0 10 1
2000041 19 1 0 2 0 6 0 0 10 1)")}}) {
        Draw({99});  // nothing happens that has a chance of less than 100 percent
        // Enough for five casts at 10 each; a test that casts more often has to refill it.
        caster.userUnit().res().Set(UnitResType::MP, 50);
    }
    std::unique_ptr<SkillProcess> Use(int skillId, UnitData& target) {
        return UnitCommonFunc::CaculateSkillProcess(caster, target, skillId);
    }
    static int Hp(const UnitData& unit) { return unit.userUnit().res()[UnitResType::HP]; }
    int mp() const { return caster.userUnit().res()[UnitResType::MP]; }

    UnitData& caster = Add("caster", {2, 2});
    UnitData& thief = Add("thief", {0, 1}, UnitSide::ENEMY);
};

}  // namespace

TEST(SkillProcess, IsPaidStrikesAndCanBeUndone) {
    Cast cast;
    const int full = cast.Hp(cast.thief);
    const auto process = cast.Use(bolt, cast.thief);
    EXPECT_EQ(cast.mp(), 40);
    ASSERT_EQ(process->attacks.size(), 1u);
    const ResultPerUnit& result = *process->attacks[0].GetFirstResultPerUnit(cast.thief);
    EXPECT_EQ(result.skillID, bolt);
    EXPECT_LT(cast.Hp(cast.thief), full);
    EXPECT_EQ(process->CountEffects().hits, 1);

    auto& done = BattleRecorder::Manager::history.curTurn()->actions;
    // The payment is among the recorded actions too, so undoing them from the last to the first
    // gives back the magic points as well as the hit points.
    for (const auto& action : done | std::views::reverse) action->_Revert();
    EXPECT_EQ(cast.Hp(cast.thief), full);
    EXPECT_EQ(cast.mp(), 50);

    // The caster is wounded first, so that the healing has something to restore.
    cast.caster.userUnit().res().Set(UnitResType::HP, 500);
    cast.Use(heal, cast.caster);
    EXPECT_GT(cast.Hp(cast.caster), 500);
}

TEST(SkillProcess, GoesFromNeighbourToNeighbourAndMaybeOnceMore) {
    Cast cast;
    // The far enemy is added before the near one, so the expected order thief, near, far can only
    // come from their places.
    UnitData& far = cast.Add("far", {8, 1}, UnitSide::ENEMY);
    UnitData& near = cast.Add("near", {4, 1}, UnitSide::ENEMY);
    EXPECT_EQ(cast.Use(storm, cast.thief)->targetUnitDatas, (std::vector{&cast.thief, &near, &far}));

    far.userUnit().res().Set(UnitResType::HP, 1);
    // A draw of 0 lets anything happen that has some chance, here the second cast and the great
    // hits. Three targets in the first cast and two in the second make five great hits.
    cast.Draw({0});
    const auto process = cast.Use(storm, cast.thief);
    ASSERT_EQ(process->attacks.size(), 2u);
    EXPECT_EQ(process->attacks[0].resultPerUnit.size(), 3u);
    EXPECT_EQ(process->attacks[1].resultPerUnit.size(), 2u) << "the far enemy has fallen";
    EXPECT_EQ(process->CountEffects().criticals, 5);

    // This condition makes the cast fail: there are no attacks, but the cost is taken.
    cast.caster.AddUnitCondition(0, ToInt(Conditions::NOART_ID), &cast.thief);
    const int before = cast.mp();
    EXPECT_TRUE(cast.Use(storm, cast.thief)->attacks.empty());
    EXPECT_EQ(cast.mp(), before - 10) << "a skill that fails is paid all the same";
}

// A skill draws first whether there is a second cast; then, for each target, whether it is a great hit, how
// hard it is, and whether it hits.
TEST(SkillProcess, DrawsInItsOrder) {
    Cast cast;
    // The leading 99 denies the second cast and the 0 makes the great hit. The list is longer than
    // needed, so the index shows how many numbers were really taken: five.
    cast.Draw({99, 0, 99, 99, 99, 99, 99, 99});
    const auto process = cast.Use(storm, cast.thief);
    EXPECT_EQ(process->attacks.size(), 1u);
    EXPECT_EQ(process->CountEffects().criticals, 1);
    EXPECT_EQ(RandomGenerater::randomIdx(), 5);
}

TEST(SkillProcess, StrikesAnybodySeveralTimes) {
    Cast cast;
    UnitData& other = cast.Add("other", {4, 1}, UnitSide::ENEMY);
    // The other enemy would fall at the first strike on it, and still the full five castings have
    // to be counted.
    other.userUnit().res().Set(UnitResType::HP, 1);
    const auto process = cast.Use(dragon, cast.thief);
    ASSERT_EQ(process->attacks.size(), 1u);
    EXPECT_EQ(process->CountEffects().castings, 5);
}

TEST(SkillProcess, PassivesDriveSaveAndSteal) {
    Cast cast({spAction::DIFFUSION_ARTIFICE, spAction::NARROW_ESCAPE, spAction::COIN_STEAL});
    cast.Give(cast.caster, spAction::DIFFUSION_ARTIFICE);
    cast.Give(cast.caster, spAction::COIN_STEAL, 3);
    cast.Give(cast.thief, spAction::NARROW_ESCAPE, 1);
    // Puts the thief directly to the right of the caster at 2, 2, so that the push goes to 4, 2.
    cast.thief.SetGridPos({3, 2});
    cast.thief.AddUnitCondition(0, ToInt(Conditions::BIRD_PUSH_READY_ID), &cast.thief);
    cast.thief.userUnit().res().Set(UnitResType::HP, 1);
    const auto process = cast.Use(bolt, cast.thief);
    const auto& effects = process->attacks[0].GetFirstResultPerUnit(cast.thief)->targetEffects;
    // The effects are kept behind pointers to their base, so the stolen silver has to be picked
    // out by its type. Its amount equals the passive's strength of 3.
    EXPECT_TRUE(std::ranges::any_of(effects, [](const EffectBase::Pointer& effect) {
        const auto* const silver = dynamic_cast<EffectCoin*>(effect.get());
        return silver && silver->delta() == 3;
    }));
    EXPECT_EQ(cast.thief.gridPos(), IntVector2(4, 2)) << "the bolt pushes the thief";
    EXPECT_EQ(cast.Hp(cast.thief), 1) << "the thief escapes death once in a battle";
    EXPECT_FALSE(cast.thief.HasConditions(Conditions::BIRD_PUSH_READY_ID));
    EXPECT_TRUE(cast.thief.HasConditions(Conditions::CONFUSE_ID))
        << "the blow disturbs the thief's preparation";
    // The single escape is used up, so the same bolt now kills.
    cast.Use(bolt, cast.thief);
    EXPECT_TRUE(cast.thief.isDead());
}

// The shout takes lives apart from its strike.
TEST(SkillProcess, AShoutSparesWhomAPassiveSaves) {
    Cast cast({spAction::NARROW_ESCAPE});
    cast.Give(cast.thief, spAction::NARROW_ESCAPE, 1);
    cast.Use(shout, cast.thief);
    EXPECT_EQ(cast.Hp(cast.thief), 1);
}

TEST(SkillProcess, AnEnemyThatFallsBesideTheCasterHurtsIt) {
    Cast cast({spAction::RETRIBUTION});
    cast.Give(cast.thief, spAction::RETRIBUTION, 20);
    const int full = cast.Hp(cast.caster);
    // The distant place comes first because the caster isn't healed in between: it must have lost
    // nothing there, and a fifth of the thief's greatest hit points at 3, 3, which touches it at a
    // corner. Setting the hit points to 1 also brings the thief back for the second round.
    for (const IntVector2 place : {IntVector2(0, 1), IntVector2(3, 3)}) {
        cast.thief.SetGridPos(place);
        cast.thief.userUnit().res().Set(UnitResType::HP, 1);
        cast.Use(bolt, cast.thief);
        EXPECT_EQ(full - cast.Hp(cast.caster),
                  place.x == 0 ? 0 : cast.thief.userUnit().maxRes()[UnitResType::HP] / 5);
    }
}

TEST(SkillProcess, PassivesShareThrowBackAndSpread) {
    Cast cast({spAction::BOND, spAction::TURN_THE_TABLE_IMPUTE_DAMAGE, spAction::FIRE_SWORD_ARTIFICE});
    UnitData& beside = cast.Add("beside", {0, 2}, UnitSide::ENEMY);
    const int full = cast.Hp(cast.caster);
    // Refills all three units, casts once and returns what thief, neighbour and caster have lost,
    // in that order. Each call costs 10 magic points, so the four calls below fit into the
    // caster's 50.
    const auto damage = [&] {
        for (UnitData* const unit : {&cast.caster, &cast.thief, &beside})
            unit->userUnit().res().Set(UnitResType::HP, full);
        cast.Use(bolt, cast.thief);
        return std::array{full - cast.Hp(cast.thief), full - cast.Hp(beside), full - cast.Hp(cast.caster)};
    };
    const int whole = damage()[0];
    for (UnitData* const unit : {&cast.thief, &beside}) cast.Give(*unit, spAction::BOND, 20);
    // The bond takes off 20 percent and splits the rest between the two: a blow of 100 costs each
    // of them 40.
    const int part = RoundToInt(static_cast<float>(whole) * 0.8f / 2);
    EXPECT_EQ(damage(), (std::array{part, part, 0}));
    // The thief loses its earlier passive before it gets the next, so that each one is measured
    // alone. The neighbour keeps its bond, but without a partner it has no effect.
    cast.thief.userUnit().RemoveSpAction(SpActionBase::Origin::Cheat);
    cast.Give(cast.thief, spAction::TURN_THE_TABLE_IMPUTE_DAMAGE, 50);
    // Half of the blow goes back: of 100 the thief bears 50 and the caster 50.
    const int back = RoundToInt(static_cast<float>(whole) * 0.5f);
    EXPECT_EQ(damage(), (std::array{whole - back, 0, back}));
    cast.thief.userUnit().RemoveSpAction(SpActionBase::Origin::Cheat);
    cast.Give(cast.caster, spAction::FIRE_SWORD_ARTIFICE, 10);
    // The sword adds a tenth to the blow and deals the same tenth to the neighbour: 100 becomes
    // 110 for the thief and 10 for the one beside it.
    const int more = RoundToInt(static_cast<float>(whole) * 0.1f);
    EXPECT_EQ(damage(), (std::array{whole + more, more, 0}));
    EXPECT_TRUE(beside.HasConditions(Conditions::MARK_OF_FLAME_ID));
}
