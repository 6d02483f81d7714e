/*
 * Checks the objects on a battle map: how they change state, what that does to the tiles and units
 * on them, and how a change is recorded and undone. Changes come from direct calls, or from events
 * such as a completed action, a new turn or other weather, which the tests raise themselves. The
 * tests share global singletons, so each begins with a Field that resets the battle, its history
 * and the map.
 */
#include "battle/field/battle_map_object.h"

#include <gtest/gtest.h>

#include "battle/field/battle_weather.h"
#include "battle/field/map_loader.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_recorder.h"
#include "battle/units/troop_man.h"
#include "data/tables/map_objects.h"
#include "support/known_player.h"

using Result = BattleMapObject::ChangeResult;

namespace {

constexpr int castle = 4300001, gate = 4300010, fence = 4300020, bonfire = 4300516;
constexpr int plain = 4200001, wall = 4200019;

struct Field : KnownPlayer {
    // The history outlives a test, so its old turns are dropped. One fresh turn has to be there,
    // because curTurn() and LastRecord() need a turn to look into.
    Field() {
        runningBattle = {.currentTurnOwner = Zorvik::UnitSide::OWN};
        BattleRecorder::Manager::history.turns.clear();
        BattleRecorder::Manager::history.turns.push_back(std::make_unique<BattleRecorder::Turn>());
        map.SetTiles({6, 6}, std::vector<GeoMan::Cell>(36, {.terrain = plain}));
    }
    static BattleRecorder::Action& LastRecord() {
        return *BattleRecorder::Manager::history.curTurn()->actions.back();
    }
    // Being a member with an initializer, it is set before the constructor's body runs, which
    // already lays the tiles through it.
    GeoMan& map = GeoMan::instance();
};

}  // namespace

TEST(BattleMapObject, ChangesTheTilesBelow) {
    Field field;
    BattleMapObject& object = field.map.CreateNewMapObject({.id = fence, .pivotPos = {2, 3}});
    EXPECT_EQ(field.map.GetMapObjectByGridPos(fence, {2, 3}), &object);
    EXPECT_EQ(field.map.GetTileByGridPos({2, 3}), wall);
    // The tile with x and y exchanged stays plain, which would show a mix-up of the two.
    EXPECT_EQ(field.map.GetTileByGridPos({3, 2}), plain);
    // Three refusals, each with its own result: a type that doesn't fit, a value that isn't known,
    // and a state that the object doesn't have.
    EXPECT_EQ(object.ChangeStatus("HP", "0", false), Result::WRONG_TYPE);
    EXPECT_EQ(object.ChangeStatus("event", "paint", false), Result::WRONG_VALUE);
    EXPECT_EQ(object.ChangeStatus(7, false), Result::NOT_IMPLEMENTED_STATUS_ID);
    EXPECT_EQ(object.ChangeStatus("event", "break", true), Result::SUCCEED);
    EXPECT_FALSE(object.isActive());
    EXPECT_EQ(field.map.GetTileByGridPos({2, 3}), plain);

    // The record can be taken back, also once it was read from a saved battle.
    OptimizedBinaryWriter writer;
    // Written before the undo, so that the record can be applied again from its bytes below.
    writer.Write(field.LastRecord());
    field.LastRecord()._Revert();
    EXPECT_TRUE(object.isActive());
    EXPECT_EQ(field.map.GetTileByGridPos({2, 3}), wall);
    const auto record = OptimizedBinaryReader(writer.bytes()).Read<BattleRecorder::Action>();
    record->_Apply();
    EXPECT_FALSE(object.isActive());
    record->_Revert();
    EXPECT_TRUE(object.isActive());
}

TEST(BattleMapObject, LeavesTheGroundAsItWas) {
    Field field;
    BattleMapObject& object = field.map.CreateNewMapObject({.id = fence, .pivotPos = {2, 3}});
    // The call returns the state that was left: 1 here, and destroyStatusId when the object is
    // brought back below.
    EXPECT_EQ(object.ChangeStatusByEvent(BattleMapObject::destroyStatusId), 1);
    EXPECT_EQ(field.map.GetTileByGridPos({2, 3}), plain);
    for (const int state : {1, 0}) {  // by undo, and by a script that names no state
        EXPECT_EQ(object.ChangeStatusByEvent(state), BattleMapObject::destroyStatusId);
        EXPECT_TRUE(object.isActive());
        EXPECT_EQ(field.map.GetTileByGridPos({2, 3}), wall);
        // Destroys the object again, so that the second round starts from the same state as the
        // first.
        EXPECT_EQ(object.ChangeStatusByEvent(BattleMapObject::destroyStatusId), 1);
    }
}

TEST(BattleMapObject, FallsWithItsUnit) {
    Field field;
    BattleMapObject& object =
        field.map.CreateNewMapObject({.id = gate, .pivotPos = {1, 1}, .isUnit = true, .levelCorrect = 5});
    ASSERT_TRUE(object.unitData);
    UserUnit& hero = object.unitData->userUnit();
    EXPECT_EQ(hero.level(), 5);
    EXPECT_EQ(object.owner(), Zorvik::UnitSide::ENEMY);
    EXPECT_TRUE(TroopMan::instance().FindUnitOnGrid({1, 1}));
    // The gate covers more than its pivot, so its unit has to be found on the neighbouring tile
    // too.
    EXPECT_TRUE(TroopMan::instance().FindUnitOnGrid({2, 1}));
    // Sets the points to a share of the maximum and raises the event that ends an action, upon
    // which the object picks its state. 70 percent gives 1, 40 and 45 give 2, and 60 leads back to
    // 1, so the state follows healing as well.
    const auto leave = [&](int percent) {
        const int most = hero.maxRes()[EnumData::UnitResType::HP];
        hero.res().Set(EnumData::UnitResType::HP, most * percent / 100);
        ControlFlow::instance().OnUnitActionCompleted.Raise();
        return object.currentState();
    };
    EXPECT_EQ(leave(70), 1);
    EXPECT_EQ(leave(40), 2);
    EXPECT_EQ(leave(45), 2);
    EXPECT_EQ(leave(60), 1);

    // Undo has taken back the last change, and left the loss.
    const std::size_t records = BattleRecorder::Manager::history.curTurn()->actions.size();
    leave(40);
    field.LastRecord()._Revert();
    EXPECT_EQ(object.currentState(), 1);
    // The points still stand at 40 percent although the state went back to 1. The event makes the
    // object match them again, without adding another record: the count is still just one higher
    // than before leave(40).
    BattleRecorder::Manager::OnTimelineChange.Raise();
    EXPECT_EQ(object.currentState(), 2);
    EXPECT_EQ(BattleRecorder::Manager::history.curTurn()->actions.size(), records + 1);
    EXPECT_EQ(leave(0), 3);
    EXPECT_FALSE(object.isActive());
}

TEST(BattleMapObject, IsCaptured) {
    Field field;
    BattleMapObject& object = field.map.CreateNewMapObject({.id = castle, .pivotPos = {1, 1}});
    // The castle covers two by two tiles from {1, 1}, so a unit on {2, 2} stands on it without
    // being on its pivot.
    const UnitData& unit = MapLoader::instance().InstantiateNewUnit(
        {.unitId = 1100004, .unitSide = Zorvik::UnitSide::OWN, .deployPos = {2, 2}});
    BattleMapObject::CaptureBattleMapObjects(unit);
    EXPECT_EQ(object.owner(), Zorvik::UnitSide::OWN);
    // The castle already belongs to the unit's side, so the second capture must not record
    // anything.
    BattleMapObject::CaptureBattleMapObjects(unit);
    EXPECT_EQ(BattleRecorder::Manager::history.curTurn()->actions.size(), 1u);
    field.LastRecord()._Revert();
    EXPECT_EQ(object.owner(), Zorvik::UnitSide::ENEMY);
}

TEST(BattleMapObject, FollowsTheWeather) {
    Field field;
    BattleMapObject& object = field.map.CreateNewMapObject({.id = bonfire, .pivotPos = {0, 0}});
    BattleWeather& weather = BattleWeather::instance();
    weather.SetWeather(Zorvik::Weather::rain);
    EXPECT_EQ(object.currentState(), 2);
    weather.SetWeather(Zorvik::Weather::cloud);
    // Clouds change nothing: the bonfire that the rain put into state 2 stays there until the
    // weather is serene.
    EXPECT_EQ(object.currentState(), 2);
    weather.SetWeather(Zorvik::Weather::serenity);
    EXPECT_EQ(object.currentState(), 1);
    EXPECT_EQ(object.ChangeStatusByEvent(BattleMapObject::destroyStatusId), 1);
    weather.SetWeather(Zorvik::Weather::rain);
    EXPECT_EQ(object.currentState(), BattleMapObject::destroyStatusId)
        << "a destroyed object ignores the weather";
}

TEST(BattleMapObject, CountsTurnsSinceItCame) {
    Field field;
    // After two turns the object goes to state 3, which destroys it.
    const MapObjectProperty property = ReadMapObjectProperty(R"(<ObjectProperty>
        <ChangesProperty><Condition Type="Turn"><Status Value="2">3</Status></Condition></ChangesProperty>
        <StatusProperty><Status ID="1"/><Status ID="3"><SetDestroy>true</SetDestroy></Status></StatusProperty>
    </ObjectProperty>)");
    const MapObject row{};
    BattleMapObject fire(row, property, {.id = bonfire}, {{0, 0}});
    const auto isThereIn = [&](int turn) {
        runningBattle.currentTurn = turn;
        ControlFlow::instance().OnTurnCycleCompleted.Raise();
        return fire.isActive();
    };
    // The count starts at turn 0, so the fire still burns on turn 1 and is gone on turn 2.
    runningBattle.currentTurn = 0;
    fire.Start();
    EXPECT_TRUE(isThereIn(1));
    EXPECT_FALSE(isThereIn(2));
    // Brought back for an earlier turn, the fire keeps its old count from turn 0 and goes out on
    // turn 2 again.
    fire.ChangeStatusByEvent(1);  // undo calls this too
    EXPECT_TRUE(isThereIn(1));
    EXPECT_FALSE(isThereIn(2));
    // Now the count begins anew at turn 5: turn 6 is one turn later, turn 7 two.
    runningBattle.currentTurn = 5;
    fire.ChangeStatusByEvent(1);
    EXPECT_TRUE(isThereIn(6));
    EXPECT_FALSE(isThereIn(7)) << "the fire ends two turns after a script has brought it back";
}

TEST(BattleMapObject, NeedsRoom) {
    Field field;
    // Two by two tiles from {4, 4} reach {5, 5}, the last tile of the six by six field, so this
    // just fits. A pivot at {6, 0} is already outside.
    BattleMapObject& object = field.map.CreateNewMapObject({.id = castle, .pivotPos = {4, 4}});
    EXPECT_EQ(object.cells().size(), 4u);
    EXPECT_THROW(field.map.CreateNewMapObject({.id = castle, .pivotPos = {6, 0}}), std::invalid_argument);
    EXPECT_THROW(field.map.CreateNewMapObject({.id = 1}), std::invalid_argument);
}

// A MapObjectProperty tells how the states of its object follow each other.
TEST(MapObjectProperty, FollowsItsStates) {
    const MapObjectProperty property = ReadMapObjectProperty(R"(<ObjectProperty><StatusProperty>
        <Status ID="1"><NextStatus>2</NextStatus></Status>
        <Status ID="2" isLoop="True"><NextStatus>3</NextStatus><Tiles x="1" y="0" from="5"/></Status>
        <Status ID="3"/>
        <Status ID="4"><NextStatus>5</NextStatus></Status>
        <Status ID="5"><NextStatus>4</NextStatus></Status>
    </StatusProperty></ObjectProperty>)");
    // Follows NextStatus from 1 to 2 to 3, which names no further state. A state that isn't
    // listed, such as 9, is its own end.
    EXPECT_EQ(property.GetLastStatusFrom(1), 3);
    EXPECT_EQ(property.GetLastStatusFrom(9), 9);
    // States 4 and 5 name each other, so what matters is that the search ends at all.
    EXPECT_TRUE(property.GetLastStatusFrom(4) == 4 || property.GetLastStatusFrom(4) == 5)
        << "a ring of states ends anywhere";
    EXPECT_EQ(property.GetStatus(2)->changeTiles[0].fromTileId, 5);
    // A state without an ID can't be referred to, so reading fails.
    EXPECT_THROW(
        ReadMapObjectProperty("<ObjectProperty><StatusProperty><Status/></StatusProperty></ObjectProperty>"),
        MapFileError);
}
