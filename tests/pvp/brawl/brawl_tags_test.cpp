/*
 * Tests how a brawl keeps its field manned: a fallen hero gives the place to one who was waiting
 * hidden. The fixture puts the play data of both players into the MultiplayManager singleton, then
 * places their units and prepares them for tagging. The tests fell heroes by hand, ask
 * UnitAutoTagAction for a substitute and let SetAutoTagUnitDatas finish the entrance. The current
 * turn decides how many standing heroes are enough.
 */
#include "pvp/brawl/brawl_tags.h"

#include <gtest/gtest.h>

#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "support/sample_battle.h"

using EnumData::Brawl_Unit_State;
using Zorvik::UnitSide;

namespace {

// Both players send seven heroes: units 1 to 7.
struct Brawl : SampleBattle {
    static constexpr int count = 7;

    // The order matters: Place looks its heroes up in battlePlayData, so the mode and that data
    // have to be set before the second loop.
    Brawl() : SampleBattle({spAction::NONAGGRESSION}, {{"Units", Rows()}}) {
        SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Competition_Brawl);
        json::array units, users;
        for (int id = 1; id <= count; ++id) units.push_back({{"srl", id}, {"unitId", id}, {"jobLevel", 0}});
        for (const int uid : {7, 8}) users.push_back({{"uid", uid}, {"slot", uid - 7}, {"units", units}});
        MultiplayManager::instance().battlePlayData = std::make_shared<BattlePlay::BattlePlayData>(
            7, JsonObject(json::object{{"id", 14010002}, {"users", users}}));
        for (int id = 1; id <= count; ++id) {
            own.push_back(&Place(7, id, {2, id}));
            enemy.push_back(&Place(8, id, {7, id}));
        }
    }
    // The play data lives in a singleton and would otherwise outlast this battle.
    ~Brawl() { MultiplayManager::DestroyInstance(); }

    // TroopMan takes over the unit, and the returned reference points to the one it holds. Prepare
    // comes last, when the unit is already in the troop.
    UnitData& Place(std::uint64_t uid, int id, IntVector2 at) {
        const auto hero = (*MultiplayManager::instance().battlePlayData)[uid]->GetUserUnit(id);
        auto unit = std::make_unique<UnitData>(hero, uid == 7 ? UnitSide::OWN : UnitSide::ENEMY, at);
        unit->userUnit().SetStat(true);
        UnitData& placed = TroopMan::instance().Add(std::move(unit));
        BrawlTags::Prepare(placed);
        return placed;
    }
    // Pass own heroes here: both sides use the ids 1 to 7, and the host is asked by id alone, so
    // an enemy would get the answer for the host's hero.
    Brawl_Unit_State State(const UnitData& unit) const {
        return BrawlTags::host()->GetBrawlUnitState(unit.unitId());
    }
    static void Fell(UnitData& unit) {
        unit.userUnit().res().Set(EnumData::UnitResType::HP, 0);
        unit.SetActive(false);
    }

    std::vector<UnitData*> own, enemy;
    BrawlTags& tags = BrawlTags::instance();

private:
    // Static, since its result goes to the base class before this object's own members exist.
    static std::string Rows() {
        std::string rows = "id:int\tname:text\tjobType:int\tstr:int\thp:int\tmp:int";
        for (int id = 1; id <= count; ++id) {
            const std::string number = std::to_string(id);
            rows += '\n' + number + "\tU" + number + "\t7\t50\t1000\t100";
        }
        return rows;
    }
};

}  // namespace

TEST(BrawlTags, ReplaceFallenHeroes) {
    Brawl battle;
    for (int i = 0; i < Brawl::count; ++i)
        EXPECT_EQ(battle.own[static_cast<std::size_t>(i)]->isHiddenByEvent(), i >= 3 && i < 6) << i;
    UnitData &fallen = *battle.own[1], &next = *battle.own[3], &enemy = *battle.enemy[0],
             &peaceful = *battle.enemy[6];
    const IntVector2 place = fallen.gridPos();
    enemy.SetGridPos(place + IntVector2(1, 1));
    peaceful.SetGridPos(place + IntVector2(1, 0));
    EXPECT_EQ(battle.tags.UnitAutoTagAction(fallen), nullptr) << "the fallen unit still lives";
    Brawl::Fell(fallen);
    ASSERT_EQ(battle.tags.UnitAutoTagAction(fallen), &next);
    EXPECT_EQ(next.gridPos(), place);
    EXPECT_FALSE(next.isHiddenByEvent());
    EXPECT_EQ(battle.State(next), Brawl_Unit_State::Fight);
    EXPECT_EQ(battle.State(fallen), Brawl_Unit_State::Queue_Rest);
    // The entrance pushes enemies away: from (3, 3), diagonal to the hero at (2, 2), the first
    // enemy goes one step on to (4, 4). The seventh, at (3, 2), keeps its place.
    battle.tags.SetAutoTagUnitDatas({&next});
    EXPECT_EQ(enemy.gridPos(), place + IntVector2(2, 2)) << "the enemy was pushed back";
    EXPECT_EQ(peaceful.gridPos(), place + IntVector2(1, 0));
    battle.tags.FinishQueueRest();
    EXPECT_EQ(battle.State(fallen), Brawl_Unit_State::Queue);
}

TEST(BrawlTags, TheLastHeroStandsByUntilTheFourthTurn) {
    Brawl battle;
    UnitData& support = *battle.own[6];
    for (const int turn : {0, 1, 2, 3}) {
        runningBattle.currentTurn = turn;
        battle.tags.CheckReleaseNonAggression();
        EXPECT_EQ(support.userUnit().isNonAggressionUnit(), turn < 3) << turn;
        EXPECT_EQ(BrawlTags::CanBeChanged(support), turn == 3);
        EXPECT_TRUE(BrawlTags::IsLeader(support));
    }
    // From the fourth turn on three standing heroes are enough: the first who falls isn't replaced.
    Brawl::Fell(*battle.own[0]);
    // Units 2, 3 and 7 still stand, which makes three. Once unit 2 falls as well, two are left,
    // and the same question about unit 1 brings in unit 4, the first who was hidden.
    EXPECT_EQ(battle.tags.UnitAutoTagAction(*battle.own[0]), nullptr);
    Brawl::Fell(*battle.own[1]);
    EXPECT_EQ(battle.tags.UnitAutoTagAction(*battle.own[0]), battle.own[3]);
}
