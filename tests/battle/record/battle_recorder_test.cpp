/*
 * Checks that a battle can be recorded, taken back, replayed and saved. Moves, blows and finished
 * actions go into a shared history of turns, where markers show the points at which the player
 * decides. Undo runs the actions backwards to such a marker, and loading a save runs them forwards
 * on units in their starting state. The history is global, so each test begins a new recording by
 * building a RecordedBattle. The save tests also go through the files and the SceneDataPipe, which
 * holds the settings of the battle.
 */
#include "battle/record/battle_recorder.h"

#include <gtest/gtest.h>

#include "battle/effects/effect_integer.h"
#include "battle/record/battle_save.h"
#include "battle/record/undo.h"
#include "battle/record/unit_records.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/files/files.h"
#include "net/server_time.h"
#include "player/goods/reward_info.h"
#include "support/sample_battle.h"

using namespace BattleRecorder::Manager;
using EnumData::UnitResType;
using Zorvik::UnitDirection;
using Bytes = std::vector<std::uint8_t>;

namespace {

// A guard walks and strikes a thief, again and again.
struct RecordedBattle : SampleBattle {
    // The units are members and so are added before this body runs: recording starts with both of
    // them in place.
    RecordedBattle() : SampleBattle({spAction::REVENGE_ATK}) {
        runningBattle.isBattleStart = true;
        OnBattleStart();
    }
    // Going from moving back to idle is what lets the recorder mark a point of decision.
    void Wait() {
        OnControlFlowStatusChange(ControlStatus::MOVING);
        OnControlFlowStatusChange(ControlStatus::IDLE);
    }
    void Strike() {
        // The old position is kept, as the movement is recorded only after the guard has been
        // moved.
        const IntVector2 from = guard.gridPos();
        guard.SetGridPos(from + IntVector2(0, 1));
        RecordMovement(guard, from, guard.faceDirection);
        // No call here records the blow; applying the effect does that, which is why undoing also
        // gives the HP back.
        std::make_shared<EffectHP>(nullptr, guard, thief, -10)->Apply();
        OnUnitActionComplete(guard);
        OnUnitActionComplete(thief);
        Wait();
    }
    // Where the guard stands, and how many blows the thief has taken.
    std::string State() const {
        const UserUnit& hero = thief.userUnit();
        // The guard starts at y 2, and each strike adds 1 to y and takes 10 HP. So "20" is the
        // beginning and "53" the state after three strikes.
        return std::to_string(guard.gridPos().y) +
               std::to_string((hero.maxRes()[UnitResType::HP] - hero.res()[UnitResType::HP]) / 10);
    }

    UnitData& guard = Add("guard", {2, 2});
    UnitData& thief = Add("thief", {7, 7}, UnitSide::ENEMY);
};

// Gives the loading routine a component to run on and keeps the unit it returns. The tests look at
// the outcome right after starting it, so loading must finish within that call.
struct Loader : engine::Component {
    engine::Routine Load() { focus = co_await LoadHistoryAndApply(); }
    UnitData* focus = nullptr;
};

// Lets the tests compare elements by their written form.
Bytes BytesOf(const IWritable& element) {
    OptimizedBinaryWriter writer;
    writer.Write(element);
    return writer.Take();
}

}  // namespace

TEST(BattleRecorder, MarksWhereThePlayerDecides) {
    RecordedBattle battle;
    battle.Wait();
    battle.Wait();
    EXPECT_EQ(history.curTurn()->actions.size(), 1u) << "waiting twice marks one decision";
    // A marker alone is nothing to take back; that takes an action after it.
    EXPECT_FALSE(CanRevertHand());
    battle.Strike();
    battle.Strike();
    const auto timelines = GetTimelines();
    ASSERT_EQ(timelines.size(), 3u) << "an enemy's actions aren't the player's";
    EXPECT_EQ(timelines[1].completion->GetActor(), &battle.guard);
    // The last timeline is still open, since no unit has finished an action after its marker.
    EXPECT_EQ(timelines[2].completion, nullptr);
    EXPECT_TRUE(CanRevertHand());
    EXPECT_FALSE(CanRevertTurn());
    // Finished turns can be taken back only as a whole, so the single action is no longer offered.
    OnFinishTurn();
    EXPECT_FALSE(CanRevertHand());
    EXPECT_TRUE(CanRevertTurn());
    Delete();
    // After Delete nothing is recorded, and neither waiting nor hiding a unit may leave an action.
    battle.Wait();
    RecordHide(battle.guard);
    EXPECT_EQ(GetLastAction(), nullptr);
}

TEST(BattleRecorder, UndoesActionsAndTurns) {
    RecordedBattle battle;
    battle.Wait();
    for (int i = 0; i < 3; ++i) battle.Strike();
    ASSERT_EQ(battle.State(), "53");

    engine::LogCapture log;  // the test has no flow of turns
    // Taken once before any undo, so that the markers can be used to go forwards again as well as
    // back.
    const auto timelines = GetTimelines();
    OnOpenUI();
    EXPECT_EQ(NumUndoActions(timelines[0].marker), 3);
    ChangeTimeline(timelines[0].marker);
    EXPECT_EQ(battle.State(), "20");
    // Goes forwards from the beginning, doing two of the three strikes again.
    ChangeTimeline(timelines[2].marker);
    EXPECT_EQ(battle.State(), "42");
    // Until the undo is confirmed the later actions are kept, so cancelling leads back to the
    // third strike.
    OnCancelUndo();
    EXPECT_EQ(battle.State(), "53");
    EXPECT_FALSE(battle.guard.isCompleteMove()) << "the guard can act again, and move";
    ChangeTimeline(timelines[1].marker);
    // Confirming drops what came after the marker: only the first strike and the open timeline
    // remain.
    OnConfirmUndo(false);
    EXPECT_EQ(battle.State(), "31");
    EXPECT_EQ(GetTimelines().size(), 2u);

    OnFinishTurn();
    // A blow in the new turn, before any decision. Reverting must take it back together with the
    // whole turn before.
    std::make_shared<EffectHP>(nullptr, battle.guard, battle.thief, -10)->Apply();
    RevertOneTurn();
    EXPECT_EQ(battle.State(), "20");
    EXPECT_EQ(history.turns.size(), 1u);
    EXPECT_EQ(GetLastAction(), GetTimelines()[0].marker);
}

// A passive can have ended a unit's action before the player decided anything, in the second turn all that he
// had.
TEST(BattleRecorder, UndoesATurnFromItsFirstDecisionOn) {
    engine::LogCapture log;
    RecordedBattle battle;
    OnUnitActionComplete(battle.guard);
    battle.Wait();
    battle.Strike();
    OnFinishTurn();
    OnUnitActionComplete(battle.guard);
    battle.Wait();
    OnFinishTurn();
    // The second turn holds no decision to return to, so this has to reach back to the first
    // marker of the first turn, before the strike.
    RevertOneTurn();
    EXPECT_EQ(battle.State(), "20");
}

TEST(BattleRecorder, WhatUnitsDoCanBeTakenBack) {
    RecordedBattle battle;
    UnitData& guard = battle.guard;
    SpActionBase& passive = battle.Give(guard, SampleBattle::spAction::REVENGE_ATK);
    // Gathers all that the actions below change into one text, so that a single comparison shows
    // whether undo has missed something.
    const auto state = [&] {
        return std::to_string(ToInt(guard.faceDirection)) + EnumName(guard.unitSide()) +
               (guard.IsDead() ? " dead" : "") + std::to_string(passive.IntState("m_hitCount"));
    };
    const std::string before = state();
    // Turning to the direction the guard already faces must not be recorded.
    RecordChangeDirection(guard, guard.faceDirection);
    EXPECT_EQ(GetLastAction(), nullptr);
    RecordChangeDirection(guard, UnitDirection::right);
    RecordChangeUnitSide(guard, Zorvik::UnitSide::ALLY);
    // Isn't recorded by a call of its own, yet undo has to restore the count: setting the state
    // records itself.
    passive.SetIntState("m_hitCount", 2);
    guard.SetActive(false);
    RecordDeath(guard, true);
    const std::string after = state();
    EXPECT_EQ(after, "1ALLY dead2");

    // The actions do the same after they were written and read.
    const Bytes bytes = BytesOf(history);
    {
        const Replay replay;
        // Newest first, as each action expects the state that the one before it left behind.
        for (const auto& action : replay.history.turns[0]->actions | std::views::reverse) action->_Revert();
        EXPECT_EQ(state(), before);
        OptimizedBinaryReader reader(bytes);
        const auto read = reader.Read<BattleRecorder::History>();
        ASSERT_EQ(read->turns[0]->actions.size(), replay.history.turns[0]->actions.size());
        for (const auto& action : read->turns[0]->actions) action->Redo();
        EXPECT_EQ(state(), after);
        // Writing what was read must give the same bytes, or a battle would change each time it is
        // saved.
        EXPECT_EQ(BytesOf(*read), bytes);
    }

    const IntVector2 from = guard.gridPos();
    guard.SetGridPos({5, 5});
    // The last argument is the direction from before the move, and cancelling turns the guard back
    // to it.
    RecordMovement(guard, from, UnitDirection::left);
    CancelMovement();
    // The second call finds no movement left and must not take back anything else.
    CancelMovement();
    EXPECT_EQ(guard.gridPos(), from);
    EXPECT_EQ(guard.faceDirection, UnitDirection::left);
}

TEST(BattleRecorder, KeepsOrdersToTheComputer) {
    RecordedBattle battle;
    UnitData& thief = battle.thief;
    // Set directly and so not recorded. It is the value that undo has to bring back.
    thief.userUnit().aiType = 1;
    TargetInfo guard;
    guard.nick = "guard";
    SetUnitAiInfo(thief, 5, {guard, {3, 4}});
    AiOrders::Area area;
    area.rects = {IntRect(1, 2, 3, 4)};
    area.attackArea = 7;
    SetUnitAiMovableArea(thief, area);
    const Bytes bytes = BytesOf(history);
    const Replay replay;
    const auto& actions = replay.history.turns[0]->actions;
    // The two orders can be reverted oldest first because they don't touch the same fields.
    actions[0]->_Revert();
    actions[1]->_Revert();
    EXPECT_EQ(thief.userUnit().aiType, 1);
    EXPECT_EQ(thief.aiOrders.target.unit.GetUnit(), nullptr);
    EXPECT_TRUE(thief.aiOrders.area.rects.empty());
    OptimizedBinaryReader reader(bytes);
    const auto read = reader.Read<BattleRecorder::History>();
    for (const auto& action : read->turns[0]->actions) action->Redo();
    EXPECT_EQ(thief.userUnit().aiType, 5);
    // The order was given by nick, and after reading it has to lead to the same unit again.
    EXPECT_EQ(thief.aiOrders.target.unit.GetUnit(), &battle.guard);
    EXPECT_EQ(thief.aiOrders.target.position, IntVector2(3, 4));
    // The last two numbers of the rectangle are its size, not its far corner.
    EXPECT_EQ(thief.aiOrders.area.rects.at(0).size(), IntVector2(3, 4));
    EXPECT_EQ(thief.aiOrders.area.attackArea, 7);
}

TEST(BattleRecorder, KeepsItsFormat) {
    RecordedBattle battle;
    // The exact bytes are spelled out, so a change to what is written, or to its order, fails here
    // before it makes stored battles unreadable.
    EXPECT_EQ(BytesOf(history), (Bytes{2, 2, 3, 0}));
    EXPECT_EQ(BytesOf(BattleRecorder::UnitObject(&battle.thief)), (Bytes{1, 2}));
    EXPECT_EQ(BytesOf(BattleRecorder::TimelineMarker()), (Bytes{4, 0}));
    EXPECT_EQ(BytesOf(EffectHP(nullptr, battle.guard, battle.thief, -1)), (Bytes{10, 1, 1, 1, 2, 1}));
    EXPECT_EQ(BytesOf(TargetInfo()), (Bytes{44, 0, 1, 0, 0}));
    const Bytes unknown{3, 4, 250, 4, 0};  // an action that nobody knows, and a marker
    engine::LogCapture log;
    OptimizedBinaryReader reader(unknown);
    EXPECT_THROW(reader.Read<BattleRecorder::Turn>(), RecordError)
        << "the bytes behind an unknown action can't be read";
}

TEST(BattleSave, GoesOnFromWhereItWas) {
    engine::LogCapture log;  // the test has no event scripts
    RecordedBattle battle;
    battle.app.preferences().SetText("STORED_UID", "somebody");
    SceneDataPipe& pipe = SceneDataPipe::instance();
    // Fills the pipe with values that differ from an empty one, so that each can be recognised
    // after loading.
    pipe.battleSrl = 1234;
    pipe.battleStartDateTime = *DateTime::Parse("05/06/2024 07:08:09");
    pipe.pickedUnitSrls[3] = {.srl = 2, .unitID = 2, .forceOrManual = true, .order = 5};
    pipe.techIDsToRestrict = {7, 9};
    pipe.battleRewardItems = {
        {4, std::make_shared<std::vector<RewardInfo>>(1, RewardInfo{.id = 31, .count = 2})}};
    battle.Strike();
    OnFinishTurn();
    battle.Strike();
    ASSERT_EQ(battle.State(), "42");
    SaveStartBattle();

    // The client begins anew.
    const engine::Files& files = engine::Application::instance().files();
    EXPECT_EQ(ReadBattleSrl("somebody"), 1234u);
    // Empties the pipe, so that whatever is found in it below must come from the files.
    pipe.battleSrl = 0;
    pipe.battleStartDateTime = {};
    pipe.pickedUnitSrls.Clear();
    pipe.techIDsToRestrict.clear();
    pipe.battleRewardItems.clear();
    // Validating brings back only the number of the battle that is checked next; the other
    // settings are checked after LoadBattleSetting.
    EXPECT_TRUE(ValidateSaveFile());
    EXPECT_EQ(pipe.battleSrl, 1234u);
    EXPECT_TRUE(LoadBattleSetting());
    EXPECT_EQ(pipe.battleStartDateTime.ToString(), "05/06/2024 07:08:09");
    EXPECT_EQ(pipe.GetPickedUnitSrlsString(), "[2]");
    EXPECT_EQ(pipe.pickedUnitSrls[3].order, 5);
    EXPECT_EQ(pipe.techIDsToRestrict.size(), 2u);
    ASSERT_EQ(pipe.battleRewardItems.size(), 1u);
    EXPECT_EQ(pipe.battleRewardItems[0].rewardInfo->at(0).count, 2);

    // Loading does the recorded actions again from the start, so the units must first stand as
    // they did then. It also keeps the check from passing on the old state.
    battle.guard.SetGridPos({2, 2});
    battle.thief.userUnit().SetStat(true);
    Loader* const loader = battle.app.stage().Create("loader")->Add<Loader>();
    loader->StartRoutine(loader->Load());
    EXPECT_EQ(battle.State(), "42");
    EXPECT_EQ(loader->focus, &battle.guard);
    EXPECT_EQ(pipe.exceptionWhileLoading, "");
    EXPECT_EQ(history.turns.size(), 2u);

    // A damaged save is refused, begins the battle anew, or gives the same one.
    const std::string saved = *files.Read("zvonhist");
    // Flips one bit in each byte, with the bit moving along: bit 0 of byte 0, bit 1 of byte 1, bit
    // 0 again of byte 8.
    for (std::size_t i = 0; i < saved.size(); ++i) {
        std::string damaged = saved;
        damaged[i] ^= 1 << i % 8;
        ASSERT_TRUE(files.Write("zvonhist", damaged));
        // Each round needs the starting state again, because the load before it may have moved the
        // units.
        battle.guard.SetGridPos({2, 2});
        battle.thief.userUnit().SetStat(true);
        loader->StartRoutine(loader->Load());
        // Reading the flag with std::exchange also clears it, so that it can't count for a later
        // load.
        EXPECT_TRUE(!pipe.exceptionWhileLoading.empty() || std::exchange(hasContentChanged, false) ||
                    battle.State() == "42")
            << i;
    }
    // So does one of an earlier version, which doesn't tell its script.
    ASSERT_TRUE(files.Write("zvonhist", saved.substr(0, saved.size() - 3 * sizeof(std::uint64_t))));
    loader->StartRoutine(loader->Load());
    EXPECT_EQ(pipe.exceptionWhileLoading, "");
    EXPECT_TRUE(std::exchange(hasContentChanged, false) && history.turns.empty());
    ASSERT_TRUE(files.Write("zvonhist", saved));
    // The save belongs to another map now, so its actions must not be replayed although the file
    // itself is intact.
    const int map = std::exchange(GeoMan::instance().mapID, 4000002);  // an update has changed the map
    loader->StartRoutine(loader->Load());
    EXPECT_TRUE(std::exchange(hasContentChanged, false));
    GeoMan::instance().mapID = map;
    // With the right map the same save loads again, which gives the next case a battle to go on
    // with.
    loader->StartRoutine(loader->Load());

    // A save is loaded without its last action where that has left nobody to act.
    battle.guard.SetCompleteAction(true, EnumData::UnitActionChangeReason::turnComplete);
    battle.Strike();
    battle.guard.SetGridPos({2, 2});
    battle.thief.userUnit().SetStat(true);
    loader->StartRoutine(loader->Load());
    // Two strikes and not three: the last one was dropped, and the guard is free to act.
    EXPECT_EQ(battle.State(), "42");
    EXPECT_FALSE(battle.guard.isCompleteAction());

    ASSERT_TRUE(files.Write("zvonhist", "cut"));
    loader->StartRoutine(loader->Load());
    EXPECT_NE(pipe.exceptionWhileLoading, "");
    // An unreadable head makes the whole save useless, so validating removes the history as well.
    ASSERT_TRUE(files.Write("zvonhead", "not ours"));
    EXPECT_FALSE(ValidateSaveFile());
    EXPECT_FALSE(files.Exists("zvonhist"));
    // A siege goes on for a while, or when nobody knows its begin, since the server's answer got lost.
    ServerTime::Set(*DateTime::Make(2024, 5, 6));
    pipe.SetBattleMode(EnumData::BattleMode::Siege);
    // With the number 0 the siege counts as going on, while 1234 has run out at the server time
    // set above.
    for (const auto& [srl, goesOn] : {std::pair(0, true), {1234, false}}) {
        pipe.battleSrl = static_cast<std::uint64_t>(srl);
        SaveStartBattle();
        EXPECT_EQ(ValidateSaveFile(), goesOn);
    }
    // Writes the save anew, so that there is a head for the next call to refuse.
    SaveStartBattle();
    // Asking for another user's battle finds nothing and also deletes the head, so this read has a
    // lasting effect.
    EXPECT_EQ(ReadBattleSrl("somebody else"), std::nullopt);
    EXPECT_FALSE(files.Exists("zvonhead"));
}
