/*
 * Puts two related heroes into a battle and raises control states by hand, as the flow of a turn
 * would. UnitRelationMan answers these states by giving or taking passives, which the tests read
 * from the heroes' HP and passives. One test adds the recorder, to see that going back in time
 * also takes back what the relation gave.
 */
#include "battle/units/unit_relations.h"

#include <gtest/gtest.h>

#include "battle/effects/effect_integer.h"
#include "battle/flow/control_flow.h"
#include "battle/record/undo.h"
#include "battle/record/unit_records.h"
#include "support/sample_battle.h"

using EnumData::spAction;
using EnumData::UnitResType;

namespace {

// Heroes 1 and 2 make each other stronger as they go into battle, when one has fallen, and side by side.
struct Bond : SampleBattle {
    // The lists run in parallel: passive 1 needs no unit count and has type 0, passives 2 and 3
    // need two units and have types 1 and 2. Hero 99 never joins the battle, and the relation
    // works without him.
    explicit Bond(const std::string& relation = "1,2,99 1,2,3 0,2,2 0,1,2 1,1,1")
        : SampleBattle(
              {spAction::ASS_HP, spAction::ASS_DEF_STAT, spAction::ASS_AGI_STAT},
              {{"RelationLists",
                Sheet(R"(id:int unitId:ints passive:ints passiveUnitCount:ints passiveType:ints isBuff:ints
1 )" + relation)},
               {"PassiveLists",
                Sheet("id:int passive:int val:int\n1 2200118 100\n2 2200111 5\n3 2200113 5")}}) {
        // The units are members with initializers, so both stand on the field before this body
        // runs. The relation is taken in before the battle starts.
        Take(R"({"unitRelations":{"upserted":[{"relation_id":1,"user_id":7,"status":2}]}})");
        UnitRelationMan::instance().onPassiveGiven.Add(
            [this](UnitData&, UnitRelationMan::Trigger, bool) { ++given; });
        ControlFlow::instance().BattleStart();
    }
    static void Go(ControlStatus status) { ControlFlow::instance().OnStatusChanged.Raise(status); }

    int given = 0;
    UnitData& a = Add("a", {1, 1});
    UnitData& b = Add("b", {4, 4}, UnitSide::OWN, 2);
};

}  // namespace

TEST(UnitRelations, StepsThatAreTakenBackHealNobody) {
    using namespace BattleRecorder::Manager;
    engine::LogCapture log;
    Bond bond("1,2 1 2 2 1");  // the relation counts side by side
    const auto hp = [&] { return bond.a.userUnit().res()[UnitResType::HP]; };
    const int full = hp();
    // Follows the order of a real move: the unit changes its tile, the relations react to MOVED,
    // and then the movement is recorded from the old tile.
    const auto walk = [&](IntVector2 to) {
        const IntVector2 from = bond.b.gridPos();
        bond.b.SetGridPos(to);
        bond.Go(ControlStatus::MOVED);
        RecordMovement(bond.b, from, bond.b.faceDirection);
    };
    // Ends an action, and gives the marker that the recorder has put last in its timeline. The
    // cast gives null if the last record is of another kind.
    const auto decide = [&] {
        bond.Go(ControlStatus::MOVING);
        bond.Go(ControlStatus::IDLE);
        return dynamic_cast<BattleRecorder::TimelineMarker*>(GetLastAction());
    };
    // Marks the moment when the heroes are still apart, at (1,1) and (4,4).
    const auto* const apart = decide();
    walk({2, 2});
    // (2,2) touches (1,1) at a corner, which is near enough: the passive raises HP by its 100.
    EXPECT_EQ(hp(), full + 100);
    CancelMovement();
    bond.Go(ControlStatus::SELECT_UNIT);
    EXPECT_EQ(hp(), full);

    walk({2, 2});
    const auto* const together = decide();
    walk({6, 6});
    // The cancelled step leads back to (2,2), where the heroes are together. HP must be the same
    // as before the step, with the 100 counted once.
    CancelMovement();
    bond.Go(ControlStatus::SELECT_UNIT);
    EXPECT_EQ(hp(), full + 100);
    // Damage after the second marker tells the present apart from it: 100 - 30 leaves 70 above the
    // start.
    std::make_shared<EffectHP>(nullptr, bond.b, bond.a, -30)->Apply();
    decide();
    OnOpenUI();
    ChangeTimeline(apart);
    EXPECT_EQ(hp(), full);
    ChangeTimeline(together);
    EXPECT_EQ(hp(), full + 100);
    // Looking at old moments is only a preview. Cancelling returns to the present, damage
    // included.
    OnCancelUndo();
    EXPECT_EQ(hp(), full + 70);
    ChangeTimeline(apart);
    // Confirming makes the chosen moment the present, so the passive is gone along with its HP.
    OnConfirmUndo(true);
    EXPECT_EQ(hp(), full);
    EXPECT_FALSE(bond.a.Has(spAction::ASS_HP));
}

TEST(UnitRelations, GiveTheirPassivesWhenTheirTimeHasCome) {
    Bond bond;
    const auto hp = [&] { return bond.a.userUnit().res()[UnitResType::HP]; };
    const int full = hp();
    bond.Go(ControlStatus::MOVED);
    EXPECT_FALSE(bond.a.Has(spAction::ASS_HP)) << "passives wait for the end of an action";
    bond.Go(ControlStatus::IDLE);
    EXPECT_TRUE(bond.a.Has(spAction::ASS_HP) && bond.b.Has(spAction::ASS_HP));
    EXPECT_EQ(hp(), full + 100);
    EXPECT_FALSE(bond.a.Has(spAction::ASS_DEF_STAT));
    // An HP far below the maximum would show if the passive's 100 were added once more.
    bond.a.userUnit().res().Set(UnitResType::HP, 50);
    ControlFlow::instance().OnActionReverted.Raise();
    EXPECT_TRUE(bond.a.Has(spAction::ASS_HP));
    EXPECT_EQ(hp(), 50) << "taking back an action heals nobody";

    bond.b.SetGridPos({2, 2});
    // Being side by side is judged at MOVED already, without waiting for IDLE, and also ends
    // there: (3,2) is two columns away from (1,1).
    bond.Go(ControlStatus::MOVED);
    EXPECT_TRUE(bond.a.Has(spAction::ASS_AGI_STAT) && bond.b.Has(spAction::ASS_AGI_STAT));
    bond.b.SetGridPos({3, 2});
    bond.Go(ControlStatus::MOVED);
    EXPECT_FALSE(bond.a.Has(spAction::ASS_AGI_STAT) || bond.b.Has(spAction::ASS_AGI_STAT));

    bond.b.userUnit().res().Set(UnitResType::HP, 0);
    // Neither unit is active now, but only b has no HP left. So a counts as living and gets the
    // passive for a fallen companion, while b gets nothing.
    for (UnitData* const unit : {&bond.a, &bond.b}) unit->SetActive(false);
    bond.Go(ControlStatus::IDLE);
    EXPECT_TRUE(bond.a.Has(spAction::ASS_DEF_STAT)) << "the fallen are mourned also by those still to come";
    EXPECT_FALSE(bond.b.Has(spAction::ASS_DEF_STAT));
}
