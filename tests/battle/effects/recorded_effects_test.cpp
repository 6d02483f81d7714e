// Whatever an effect changes comes back when it is undone, is the same when it is done again, and when a
// record of it is read.

#include <gtest/gtest.h>

#include "battle/effects/effect_charge_atk.h"
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_create_object.h"
#include "battle/effects/effect_exp.h"
#include "battle/effects/effect_sp_action.h"
#include "battle/effects/effect_turn.h"
#include "battle/effects/effect_use_item.h"
#include "battle/effects/effect_weakness.h"
#include "battle/effects/skill_effect.h"
#include "battle/effects/sp_action_attack.h"
#include "battle/field/battle_map_object.h"
#include "player/goods/user_items.h"
#include "support/effects_battle.h"

using EnumData::Conditions;
using EnumData::spAction;
using Origin = SpActionBase::Origin;
using BattleRecorder::Manager::history;

namespace {

// Flattens what the effects below can change into one text, so that equal texts stand for equal
// states. An effect whose change doesn't show here fails the EXPECT_NE in the test of the cases,
// so a new kind of value has to be added here first.
std::string Describe(UnitData& unit) {
    UserUnit& hero = unit.userUnit();
    std::ostringstream state;
    state << unit.gridPos().ToString() << " act" << unit.isCompleteAction() << " exp" << hero.exp() << ','
          << hero.weapon_exp() << ',' << (hero.weaponItem() ? hero.weaponItem()->exp() : 0) << " stat"
          << hero.buffStat().sum() << " guard" << hero.WeaknessInfo.Active() << " slots"
          << unit.specificCounts[0];
    for (const auto type : {EnumData::UnitResType::HP, EnumData::UnitResType::MP})
        state << ' ' << hero.res()[type];
    // The remainder keeps the text short: 2200999 would read as 999. The stack count is part of
    // the text, because undo has to restore the number of stacks and not just the condition.
    for (const auto& condition : hero.conditions())
        state << " c" << condition->conditionId % 1000 << 'x' << condition->StackCount();
    // Passives of other origins are left out, so a case that hands one over must use Origin::Cheat
    // to be noticed.
    for (const auto& passive : hero.spActions())
        if (passive->origin() == Origin::Cheat)
            state << " p" << passive->id() % 1000 << '(' << passive->term.remainedTurn
                  << passive->term.remainedCount << passive->triggerRateValue << ')';
    return state.str();
}

// make prepares the units and returns an effect that isn't applied yet. What it changes on the way
// belongs to the state before, since the test takes that state after calling it.
struct Case {
    const char* name;
    std::function<EffectBase::Pointer(UnitData& guard, UnitData& thief)> make;
};
const Case cases[] = {
    {"hit", [](auto& a, auto& b) { return std::make_shared<EffectHP>(nullptr, a, b, -10); }},
    {"magic", [](auto& a, auto& b) { return std::make_shared<EffectMP>(a, b, -3); }},
    {"silver", [](auto& a, auto&) { return std::make_shared<EffectCoin>(a, a, -50); }},
    {"push",
     [](auto& a, auto& b) {
         return std::make_shared<EffectChargeAtk>(nullptr, a, b, IntVector2(6, 6), -5, false);
     }},
    {"condition",
     [](auto& a, auto& b) { return std::make_shared<EffectCondition>(a, b, Conditions::ATK_DOWN); }},
    {"stacks",
     [](auto& a, auto& b) {
         return std::make_shared<EffectCondition>(a, b, Conditions::OVERCHARGED, 0,
                                                  EffectConditionOptions{.stackCount = 3});
     }},
    {"stronger",
     [](auto& a, auto& b) {
         // The weaker condition is there first, so undoing the stronger one has to bring it back
         // rather than leave the unit without either.
         std::make_shared<EffectCondition>(a, b, Conditions::ATK_DOWN)->Apply();
         return std::make_shared<EffectCondition>(a, b, Conditions::ATK_DOWN_2);
     }},
    {"cure",
     [](auto& a, auto& b) {
         // Gives the thief a plain condition and a stacked one; whatever the release takes away
         // has to return, with its stacks.
         std::make_shared<EffectCondition>(a, b, Conditions::BLINDNESS_ID)->Apply();
         std::make_shared<EffectCondition>(a, b, Conditions::OVERCHARGED, 0,
                                           EffectConditionOptions{.stackCount = 3})
             ->Apply();
         return std::make_shared<EffectReleaseAllConditions>(a, b, false, true, 2);
     }},
    {"experience", [](auto& a, auto&) { return std::make_shared<EffectUnitExp>(a, 250); }},
    {"weapon",
     [](auto& a, auto&) {
         // Describe shows 0 for the experience of a missing weapon, so a weapon has to be in place
         // before any can be gained.
         a.userUnit().SetPiece(UserUnit::EquipSlot::Weapon, 11);
         return std::make_shared<EffectWeaponExp>(a, 30);
     }},
    {"passive",
     [](auto& a, auto& b) {
         return std::make_shared<EffectGiveSpAction>(
             a, b, EffectGiveSpAction::Gift{spAction::ASS_ATK_STAT, 5, Origin::Cheat, 3, 2});
     }},
    {"rare passive",
     [](auto& a, auto& b) {
         // The rate of 40 appears in the text next to the remaining turns and uses, so it has to
         // survive the record as well.
         return std::make_shared<EffectGiveSpActionExp>(
             a, b, EffectGiveSpAction::Gift{spAction::ASS_ATK_STAT, 5, Origin::Cheat, 3, 2},
             EffectGiveSpActionExp::Terms{.triggerRateValue = 40});
     }},
    {"a turn less",
     [](auto& a, auto&) {
         SpActionBase& passive = SampleBattle::Give(a, spAction::ASS_ATK_STAT, 5);
         // The term is set before the state is described, so these are the numbers that undo has
         // to bring back.
         passive.term = {2, 1, 0, 0};
         return std::make_shared<EffectSpActionConsumeTurn>(a, passive);
     }},
    {"the last use",
     [](auto& a, auto&) {
         SpActionBase& passive = SampleBattle::Give(a, spAction::ASS_ATK_STAT, 5);
         passive.term = {0, 0, 2, 1};
         return std::make_shared<EffectSpActionConsumeCount>(a, passive);
     }},
    {"lost passive",
     [](auto& a, auto&) {
         SampleBattle::Give(a, spAction::ASS_ATK_STAT, 5);
         return std::make_shared<EffectRemoveSpAction>(a, a, spAction::ASS_ATK_STAT, 5);
     }},
    {"song",
     [](auto& a, auto&) {
         return std::make_shared<EffectConditionSong>(a, a, Conditions::ATK_DMG_DOWN_AREA, 92);
     }},
    {"lost stat", [](auto& a, auto& b) { return std::make_shared<SPActionStatRuinAtk>(a, b); }},
    {"lost levels",
     [](auto& a, auto& b) {
         // The weapon first gains 300, so that it has something to lose. The units are passed the
         // other way round than in most cases: the thief acts on the guard's weapon.
         a.userUnit().SetPiece(UserUnit::EquipSlot::Weapon, 11);
         std::make_shared<EffectWeaponExp>(a, 300)->Apply();
         return std::make_shared<SPActionItemRuinAtk>(b, a);
     }},
    {"guard", [](auto& a, auto&) { return EffectWeakness::Setup(a, 1); }},
    {"lost guard",
     [](auto& a, auto&) {
         // Set before the passive is given. The check below makes sure that the guard is really
         // up; otherwise the case could pass on the lost passive alone, without a guard to lose.
         runningBattle.isBattleStart = true;
         SampleBattle::Give(a, spAction::GUARD_WEAKNESS, 1);
         EXPECT_TRUE(a.Get(spAction::GUARD_WEAKNESS) && a.userUnit().WeaknessInfo.Active());
         return std::make_shared<EffectRemoveSpAction>(a, a, spAction::GUARD_WEAKNESS, 1);
     }},
    {"potion",
     [](auto& a, auto&) {
         // Low points leave room for healing. The potion that is used up belongs to the compared
         // state too, so undo has to return it.
         a.userUnit().res().Set(EnumData::UnitResType::HP, 100);
         return std::make_shared<EffectUseItem>(a, a, EffectsBattle::potion);
     }},
    {"another action",
     [](auto& a, auto& b) {
         // The thief has to be done already, or there would be no action to give back and the text
         // would stay the same.
         b.userUnit().isCompleteAction = true;
         return std::make_shared<SkillEffectReturn>(a, b, 0);
     }},
    {"swap",
     [](auto& a, auto&) {
         return std::make_shared<EffectUnitSpecificCount>(UnitData::SpecificCount::Pincer, a, 2);
     }},
};

}  // namespace

// Takes each case through the same steps: apply, undo and redo from the history, then redo and
// undo from a copy read back from bytes. Each result is compared with the text from before or
// after the first Apply.
TEST(RecordedEffects, AreUndoneAndDoneAgain) {
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        EffectsBattle battle;
        UnitData& guard = battle.Add("A", {2, 2});
        UnitData& thief = battle.Add("thief", {4, 2}, Zorvik::UnitSide::ENEMY);
        // Potions are counted among the player's items and not on a unit, so Describe can't show
        // them.
        const auto state = [&] {
            return Describe(guard) + " | " + Describe(thief) + " | " +
                   std::to_string(battle.mine.items->GetItemCount(EffectsBattle::potion));
        };
        const EffectBase::Pointer effect = each.make(guard, thief);
        // make may have applied effects of its own. Dropping their records leaves turns[0] with
        // just what the tested effect adds, and undo stops at the state described next.
        history.Reset();
        const std::string before = state();
        effect->Apply();
        const std::string after = state();
        // Without a visible change, the comparisons below would hold even if undo and redo did
        // nothing.
        EXPECT_NE(after, before);

        // Written before the first undo, so the bytes hold the record as Apply left it.
        OptimizedBinaryWriter written;
        written.Write(history);
        const BattleRecorder::Manager::Replay replay;
        const auto undo = [](const BattleRecorder::History& history) {
            // Newest first, because a later action may build on what an earlier one changed.
            for (const auto& action : history.turns[0]->actions | std::views::reverse) action->_Revert();
        };
        const auto redo = [](const BattleRecorder::History& history) {
            for (const auto& action : history.turns[0]->actions) action->Redo();
        };
        undo(replay.history);
        EXPECT_EQ(state(), before);
        redo(replay.history);
        EXPECT_EQ(state(), after);
        // The record read next begins with redo, so the battle has to stand at the state before
        // once more.
        undo(replay.history);

        OptimizedBinaryReader reader(written.bytes());
        const auto read = reader.Read<BattleRecorder::History>();
        redo(*read);
        EXPECT_EQ(state(), after) << "a record that was read back does the same";
        undo(*read);
        EXPECT_EQ(state(), before) << "a record that was read back is undone alike";
    }
}

// A passive that wards off the condition just some of the time makes the outcome random. Redo has
// to repeat what the first Apply settled instead of rolling again, from the history as well as
// from a record that was read back.
TEST(RecordedEffects, KeepWhatChanceHasSettled) {
    constexpr int borrowed = 2200999;  // has the behaviour of CONFUSE_IMMUNE
    // The sheet has two rows; the second names 2200187 as inheritId, which lends its behaviour to
    // the borrowed id.
    EffectsBattle battle({}, 1,
                         {{"Passives", SampleBattle::Sheet("id:int divisorVal:int inheritId:int\n"
                                                           "2200187 1 0\n2200999 1 2200187")}});
    UnitData& guard = battle.Add("A", {2, 2});
    UnitData& thief = battle.Add("thief", {4, 2}, Zorvik::UnitSide::ENEMY);
    // A middling rate, so that both outcomes turn up within the 40 tries.
    guard.userUnit().AddSpAction(borrowed, 1, Origin::Cheat)->triggerRateValue = 50;
    int landed = 0;
    for (int i = 0; i < 40; ++i) {
        history.Reset();
        std::make_shared<EffectCondition>(thief, guard, Conditions::CONFUSE_ID)->Apply();
        const std::string after = Describe(guard);
        landed += guard.HasConditions(Conditions::CONFUSE_ID);
        OptimizedBinaryWriter written;
        written.Write(history);
        OptimizedBinaryReader reader(written.bytes());
        const BattleRecorder::Manager::Replay replay;
        const auto& done = replay.history.turns[0]->actions;
        // Three rounds make luck less likely: at an even chance, a redo that rolled again would
        // still match each time in one of eight tries.
        for (int again = 0; again < 3; ++again) {
            for (const auto& action : done) action->_Revert();
            for (const auto& action : done) action->Redo();
            EXPECT_EQ(Describe(guard), after);
        }
        for (const auto& action : done) action->_Revert();
        const auto read = reader.Read<BattleRecorder::History>();
        for (const auto& action : read->turns[0]->actions) action->Redo();
        EXPECT_EQ(Describe(guard), after);
        // Takes the condition off again, so that the next try doesn't start with a unit that is
        // already confused.
        for (const auto& action : read->turns[0]->actions) action->_Revert();
    }
    // Both outcomes must have occurred, or the loop would have checked one of them alone. With
    // independent tries at an even chance, 40 equal results come about once in 2^39 runs.
    EXPECT_GT(landed, 0);
    EXPECT_LT(landed, 40);
}

// The unit hasn't acted yet when its action is returned. Undo has to restore that flag as it was,
// not simply mark the unit as done.
TEST(RecordedEffects, LeaveUnitsTheirActionWhenTheyAreUndone) {
    EffectsBattle battle;
    UnitData& guard = battle.Add("A", {2, 2});
    SkillEffectReturn again(guard, guard, 0);
    again._Apply();
    again._Revert();
    EXPECT_FALSE(guard.isCompleteAction());
}

TEST(RecordedEffects, TurnsAndChance) {
    EffectsBattle battle;
    // Starts below turn 0, so that undoing the first turn has an earlier value to return to.
    runningBattle.currentTurn = -1;
    const auto turn = std::make_shared<EffectTurn>(0);
    turn->Apply();
    EXPECT_EQ(runningBattle.currentTurn, 0);
    turn->_Revert();
    EXPECT_EQ(runningBattle.currentTurn, -1);

    const auto table = std::make_shared<EffectSetRandomTable>();
    table->Apply();
    const int first = RandomGenerater::Next(1000, false);
    // Keeps the place after one draw, which is where second comes from.
    const EffectStoreRandomTableIndex place;
    const int second = RandomGenerater::Next(1000, false);
    OptimizedBinaryWriter writer;
    writer.Write(*table);
    writer.Write(place);
    // The reads follow the order of the writes, first the table and then the place.
    OptimizedBinaryReader reader(writer.bytes());
    reader.Read<EffectSetRandomTable>()->_Apply();
    EXPECT_EQ(RandomGenerater::Next(1000, false), first);
    // Moves one draw further, past the place of second, so that the stored index is needed to get
    // back there.
    RandomGenerater::Next(1000, false);
    reader.Read<EffectStoreRandomTableIndex>()->_Apply();
    EXPECT_EQ(RandomGenerater::Next(1000, false), second);
    // Setting a table can't be undone, and trying to is reported as a logic error.
    EXPECT_THROW(table->_Revert(), std::logic_error);
    const std::uint8_t empty[] = {66, 0};
    EXPECT_THROW(OptimizedBinaryReader(empty).Read<EffectSetRandomTable>(), RecordError);
}

TEST(EffectCreateObject, BringsBackWhatStoodThere) {
    EffectsBattle battle;
    UnitData& guard = battle.Add("A", {2, 2});
    // A missing object and an inactive one both count as no fire, so the check holds whichever way
    // undo puts it out.
    const auto fireAt = [&](IntVector2 gridPos) {
        const BattleMapObject* const fire =
            GeoMan::instance().GetMapObjectByGridPos(EffectCreateObject::fire, gridPos);
        return fire && fire->isActive();
    };
    const auto ignite = [&](IntVector2 gridPos) {
        auto effect = std::make_shared<EffectCreateObject>(guard, guard, gridPos, EffectCreateObject::fire);
        effect->Apply();
        return effect;
    };
    const auto fire = ignite({3, 3});
    EXPECT_TRUE(fireAt({3, 3}));
    fire->_Revert();
    EXPECT_FALSE(fireAt({3, 3}));
    fire->Redo();
    EXPECT_TRUE(fireAt({3, 3}));
    // Redo must not leave a second object on the tile next to the first.
    EXPECT_EQ(GeoMan::instance().GetMapObjectsByGridPos({3, 3}).size(), 1u);
    // The new field has two rows of four tiles, so {1, 1} lies inside it and the fire fails
    // because of the ground, not the border.
    EffectsBattle::SetField({"3333", "3333"});
    ignite({1, 1});
    EXPECT_FALSE(fireAt({1, 1})) << "rocks don't burn";
}

TEST(EffectCreateObject, ProtectsUnitsOnSacredGround) {
    EffectsBattle battle;
    UnitData& guard = battle.Add("A", {2, 2});
    // Placed right under the guard, who gains the condition without having to move.
    std::make_shared<EffectCreateObject>(guard, guard, IntVector2{2, 2}, EffectCreateObject::sacredGround)
        ->Apply();
    EXPECT_TRUE(guard.HasConditions(EnumData::Conditions::SACRED_DEF_CONDITION));
    guard.SetGridPos({3, 2});
    // Looks at the tile the unit stands on now, so it has to follow the move; the condition ends
    // here.
    CheckBattleMapObject(guard);
    EXPECT_FALSE(guard.HasConditions(EnumData::Conditions::SACRED_DEF_CONDITION))
        << "the tile has no sacred ground";
}
