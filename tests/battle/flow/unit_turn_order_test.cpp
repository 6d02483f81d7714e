/*
 * Checks the order in which single units take turns when two parties alternate. Pairs switches a
 * TurnsBattle to the arena with ordered unit turns. The first test works on the order list alone,
 * while the others start the flow, step the application and write down the owner of each completed
 * turn. The resulting string shows who came when.
 */
#include "battle/flow/unit_turn_order.h"

#include "battle/flow/turns_battle.h"
#include "player/user_data_util.h"

using EnumData::BattleMode;
using EnumData::UnitResType;
using Zorvik::UnitSide;

namespace {

struct Pairs : TurnsBattle {
    explicit Pairs(const SampleData::Tables& own = {}) : TurnsBattle({}, own) {
        SceneDataPipe::instance().SetBattleMode(BattleMode::Arena);
        // Must follow the base constructor, which assigns the whole of runningBattle and would
        // reset this flag.
        runningBattle.isOrderedUnitTurn = true;
    }
    std::string Order() const {
        std::string names;
        for (const UnitData* const unit : UnitTurns().unitTurnOrder) names += unit->nickName;
        return names;
    }
};

}  // namespace

TEST(UnitTurnOrder, PairsUnitsOfBothParties) {
    Pairs battle;
    for (const char* const name : {"a", "b", "c"}) battle.Add(name, {1, 1});
    UnitData& slow = battle.Add("x", {8, 3}, UnitSide::ENEMY, 2);
    UnitTurns().InitUnitTurn();
    // Three units against one still make three pairs, xa, xb and xc, so x has a place in each.
    EXPECT_EQ(battle.Order(), "xaxbxc") << "the quicker one of each pair goes first";
    slow.specificCounts[ToInt(UnitData::SpecificCount::SwapSlot)] = 1;
    UnitTurns().InvalidateUnitTurnOrder();
    // Swapped by hand between invalidation and update: xaxbxc becomes axxbxc, and the update has
    // to leave it so while x has a SwapSlot count of 1.
    std::swap(UnitTurns().unitTurnOrder[0], UnitTurns().unitTurnOrder[1]);
    UnitTurns().UpdateUnitTurnOrder(true);
    EXPECT_EQ(battle.Order(), "axxbxc") << "units that were swapped stay so";
}

TEST(UnitTurnOrder, UnitsTakeTurnsOneByOne) {
    Pairs battle;
    UnitData& a = battle.Add("a", {1, 1});
    UnitData& b = battle.Add("b", {1, 3});
    UnitData& x = battle.Add("x", {8, 3}, UnitSide::ENEMY);
    UnitData& y = battle.Add("y", {8, 5}, UnitSide::ENEMY);
    std::string acted;
    // The owner is read inside the handler, while it is still the unit whose turn has ended.
    UnitTurns().OnUnitTurnCompleted.Add([&] { acted += UnitTurns().unitTurnOwner()->nickName; });
    // Done before the turns are set up, so y never acts and its place is passed over.
    y.userUnit().res().Set(UnitResType::HP, 0);
    battle.flow.InitializeTurn();
    battle.flow.BattleStart();
    battle.flow.StartFlow();
    EXPECT_TRUE(battle.app.StepUntil([&] { return acted.size() >= 5; }));
    EXPECT_EQ(acted, "axbax") << "y has fallen";
    // The first round was a, x, b and the second has begun with a, x.
    EXPECT_EQ(runningBattle.currentTurn, 1);
    // Each completed turn is counted once: two for a, one for b, two for x.
    EXPECT_EQ(a.actionTurn() + b.actionTurn() + x.actionTurn(), 5);
}

// Whoever belongs to the side that acts still has its turns with its own party.
TEST(UnitTurnOrder, ATurncoatKeepsItsPlace) {
    Pairs battle;
    UnitData& turncoat = battle.Add("a", {1, 1});
    turncoat.userUnit().uid = UserDataUtil::Side2UId(UnitSide::OWN);
    TurnsBattle::Give(turncoat, EnumData::spAction::HIDE_DEF);
    battle.Add("b", {1, 3});
    battle.Add("x", {8, 3}, UnitSide::ENEMY);
    battle.Add("y", {8, 5}, UnitSide::ENEMY);
    std::string acted;
    UnitTurns().OnUnitTurnCompleted.Add([&] {
        const UnitData& unit = *UnitTurns().unitTurnOwner();
        acted += unit.nickName + std::to_string(ToInt(unit.unitSide()));
    });
    battle.flow.InitializeTurn();
    battle.flow.BattleStart();
    battle.flow.StartFlow();
    // A turn adds two characters, the name and the digit of the side, so 16 of them are two rounds
    // of four units.
    EXPECT_TRUE(battle.app.StepUntil([&] { return acted.size() >= 16; })) << acted;
    // Side 0 is the player's and 2 the enemy's. In both rounds a reads as 0 and keeps its place
    // before x.
    EXPECT_EQ(acted, "a0x2b0y2a0x2b0y2");
}

TEST(UnitTurnOrder, AUnitThatFallsAsItsTurnBeginsDoesntHoldUpOthers) {
    // Tile 2 takes 20 hit points and tile 1 does nothing. The field has a single 2, at (0,0),
    // where the first unit stands.
    Pairs battle({{"Tiles", SampleBattle::Sheet("id:int hp:int mp:int setCondition:text effectRate:text\n"
                                                "1 0 0 . .\n2 -20 0 . .")}});
    battle.SetField({"2111", "1111"});
    UnitData& burning = battle.Add("a", {0, 0});
    battle.Add("b", {0, 1});
    battle.Add("x", {3, 0}, UnitSide::ENEMY);
    battle.Add("y", {3, 1}, UnitSide::ENEMY);
    // One hit point against a loss of 20, so the tile is sure to kill.
    burning.userUnit().res().Set(UnitResType::HP, 1);
    std::string acted;
    UnitTurns().OnUnitTurnCompleted.Add([&] { acted += UnitTurns().unitTurnOwner()->nickName; });
    battle.flow.InitializeTurn();
    battle.flow.BattleStart();
    battle.flow.StartFlow();
    // Only the number of turns counts here, not whose they were: the flow has to go on after the
    // death.
    EXPECT_TRUE(battle.app.StepUntil([&] { return acted.size() >= 4; })) << acted;
    EXPECT_TRUE(burning.IsDead());
}
