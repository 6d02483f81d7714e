// A battle on a small field of plain tiles, for the rules alone: nothing is shown and no frame passes.
//
//     SampleBattle battle;
//     UnitData& guard = battle.Add("guard", {2, 2});
//     UnitData& thief = battle.Add("thief", {2, 3}, Zorvik::UnitSide::ENEMY);
#pragma once

#include "battle/field/geo_man.h"
#include "battle/record/battle_recorder.h"
#include "battle/rules/attack_result.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "support/heroes.h"

// Sets up a battle as global state, so that the rules can be called directly with chosen units,
// tiles and random numbers. The base is built first, from the ids of the passives and the merged
// tables; then the constructor resets the running battle, the attack count and the history, and
// lays a plain field. Tests then place units with Add, hand them passives with Give, and fix the
// chances with Draw. As this state belongs to singletons and globals rather than to the object,
// only one such battle may live at a time, and the destructor puts part of it back for whatever
// runs next.
struct SampleBattle : Heroes {
    using UnitSide = Zorvik::UnitSide;
    using spAction = EnumData::spAction;
    // The same ids stand in the right column of TileJobCosts and TileJobDefenses below; a new kind
    // of tile needs its rows there and in Tiles.
    static constexpr int plain = 1, forest = 2,
                         rock = 3;  // Tiles ids; they cost 1, 2 and more than anybody has

    // `passives` are those that the test gives to its units.
    explicit SampleBattle(std::initializer_list<spAction> passives = {}, const SampleData::Tables& own = {})
        : Heroes(Ids(passives), With(own)) {
        runningBattle = {
            .controlStatus = ControlStatus::IDLE, .currentTurnOwner = UnitSide::OWN, .currentTurn = 0};
        UnitCommonFunc::currentAttackCount = 0;
        BattleRecorder::Manager::history = {};
        // Turn 0 gets its record at once, so that the history is not empty when the first action
        // happens.
        BattleRecorder::Manager::history.turns.push_back(std::make_unique<BattleRecorder::Turn>());
        SetField(std::vector<std::string>(8, "1111111111"));
    }
    ~SampleBattle() {
        runningBattle = {};
        SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Scenario);
        // Without this the fixed numbers of Draw would carry on into the next test.
        RandomGenerater::ClearList();
    }
    // The next draws out of a hundred give these numbers, over and over.
    static void Draw(std::initializer_list<int> numbers) {
        std::vector<int> list;
        // Aims at the middle of each hundredth, so that rounding down cannot slip to the number
        // below: with a MaxValue of 10000, 30 would become 3050.
        for (const int number : numbers)
            list.push_back(number * RandomGenerater::MaxValue / 100 + RandomGenerater::MaxValue / 200);
        RandomGenerater::SetRandomList(list);
        RandomGenerater::SetRandomIndex(0);
    }

    // The digits of the rows are Tiles ids.
    static void SetField(const std::vector<std::string>& rows) {
        // Cells go in row by row, and the width is that of the first row, so there must be at
        // least one row and all must be equally long. The constructor's eight rows of ten give a
        // field of 10 by 8.
        std::vector<GeoMan::Cell> cells;
        for (const std::string& row : rows)
            for (const char tile : row) cells.push_back({.terrain = tile - '0'});
        GeoMan::instance().SetTiles({static_cast<int>(rows[0].size()), static_cast<int>(rows.size())}, cells);
    }

    // Everyone who is not OWN, allies too, belongs to account 8. TroopMan takes over the unit, and
    // the reference leads to the one it keeps.
    UnitData& Add(std::string name, IntVector2 at, UnitSide side = UnitSide::OWN, int unitId = 1) {
        auto hero = std::make_shared<UserUnit>(UserUnit::Description{.uid = side == UnitSide::OWN ? 7u : 8u,
                                                                     .srl = ++m_srl,
                                                                     .id = unitId,
                                                                     .nickName = std::move(name)});
        hero->SetId(unitId);
        hero->SetLevel(10);
        auto unit = std::make_unique<UnitData>(std::move(hero), side, at);
        unit->userUnit().SetStat(true);
        return TroopMan::instance().Add(std::move(unit));
    }
    static SpActionBase& Give(UnitData& unit, spAction id, int value = 0) {
        return *unit.userUnit().AddSpAction(ToInt(id), value, SpActionBase::Origin::Cheat);
    }

private:
    static std::set<int> Ids(std::initializer_list<spAction> passives) {
        std::set<int> ids;
        for (const spAction id : passives) ids.insert(ToInt(id));
        return ids;
    }
    static SampleData::Tables With(SampleData::Tables tables) {
        // merge keeps what is already there, so a table that the test brings replaces the one of
        // that name here as a whole, not row by row.
        tables.merge(SampleData::Tables{
            {"Jobs",
             Sheet(
                 R"(id:int move:int style:int hpPlus:int itemType:ints targetArea:int canPincers:int skillFold:int projectileFold:int catapultFold:int
70 5 1 10 1,9 1 1 100 80 50)")},
            {"JobRelations", Sheet("left:int right:int value:int\n7 7 100")},
            {"ExpandPassiveMelees", Sheet("id:int value:int\n0 0\n1 1\n2 2\n7 7")},
            {"ExpandPassiveSkills", Sheet("id:int value:int\n0 0\n1 1\n2 2\n7 7\n13 13")},
            {"ExpandPassiveDamages", Sheet("id:int value:int\n0 0\n1 1\n2 2\n3 3\n9 9")},
            {"GameModeRules",
             Sheet(
                 R"(id:int multipleHPBase:int toughFightRange:int pRawDmg:int sRawDmg:int randDmg:int multipleDmg:int multipleHeal:int
0 10000 50 10000 10000 1 10000 10000)")},
            {"Tiles", Sheet("id:int\n1\n2\n3")},
            {"TileJobCosts", Sheet("left:int right:int value:int\n7 1 1\n7 2 2\n7 3 255")},
            {"TileJobDefenses", Sheet("left:int right:int value:int\n7 1 100\n7 2 120\n7 3 100")},
        });
        return tables;
    }

    // Raised before use: the first unit gets 1001, and no two units of a battle share a number.
    std::uint64_t m_srl = 1000;
};
