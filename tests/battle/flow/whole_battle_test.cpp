// Battles that the computer plays against itself, unseen. The same luck gives the same battle, whatever was
// taken back in between, and whether the client was left or not.
#include <gtest/gtest.h>

#include "battle/effects/effect_integer.h"
#include "battle/record/unit_records.h"
#include "data/kinds.h"
#include "data/tables/skills.h"
#include "whole_battle.h"

namespace {

void ExpectToGoOnAlike(int mapId, const Troops& troops = {}) {
    SCOPED_TRACE(mapId);
    Files save;
    std::string saved, next;
    {
        WholeBattle battle(mapId, {}, BattleMode::Scenario, troops);
        battle.PlayTurn(2);
        saved = battle.State();
        save = battle.Save();
        if (battle.IsDecided()) return;
        battle.PlayTurn(3);
        next = battle.State();
        if (battle.IsDecided()) return;
        BattleRecorder::Manager::RevertOneTurn();
        battle.WaitForPlayer();
        EXPECT_EQ(battle.State(), saved);
        battle.PlayTurn(3);
        EXPECT_EQ(battle.State(), next);
    }
    WholeBattle again(mapId, save, BattleMode::Scenario, troops);
    EXPECT_EQ(again.State(), saved);
    again.PlayTurn(3);
    EXPECT_EQ(again.State(), next);
}

}  // namespace

// The maps have gates, towers, boats and fires of their own.
TEST(WholeBattle, IsPlayedToItsEndOnEveryMap) {
    std::vector<int> maps;
    for (const auto& file : std::filesystem::directory_iterator(SOURCE_FOLDER "/sample/Map"))
        if (const auto id = text::Parse<int>(file.path().stem().string())) maps.push_back(*id);
    ASSERT_GT(maps.size(), 10u);
    for (const int mapId : maps) {
        WholeBattle battle(mapId);
        constexpr int mostTurns = 40;
        for (int turn = 0; turn < mostTurns && !battle.IsDecided(); ++turn) battle.PlayTurn(mapId + turn);
        EXPECT_TRUE(battle.IsDecided()) << mapId << ' ' << battle.State();
    }
}

// The second map has fires that spread. In the last battle units keep the enemies beside them from acting.
TEST(WholeBattle, GoesOnAlikeAfterItWasLeftOrTakenBack) {
    for (const int mapId : {4000001, 4000006}) ExpectToGoOnAlike(mapId);
    const auto intimidate = [](UnitData& unit) {
        unit.userUnit().AddSpAction(ToInt(EnumData::spAction::CHECK_ACTION), 1, SpActionBase::Origin::Cheat);
    };
    ExpectToGoOnAlike(4000006, {.level = 99, .change = intimidate});
}

// Fast forward can be paid for while a unit strikes. Whoever comes back then has paid, and the unit has still
// to strike; so it is when the battle was left before.
TEST(WholeBattle, IsSavedAsItWasWhenSomethingIsPaidForInTheMidstOfAnAction) {
    Files save;
    std::string before;
    for (int times = 0; times < 3; ++times) {
        WholeBattle battle(4000001, save);
        if (times == 0) {
            before = battle.State();
            battle.Save();
        }
        ExpectState(battle.State(), before, "gone on with");
        EXPECT_EQ(runningBattle.used.turnExtended, times);
        UnitData& hero = *TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::OWN)[0];
        std::make_shared<EffectHP>(nullptr, hero, hero, -5, EffectHP::Kind{})->Apply();
        ++runningBattle.used.turnExtended;
        BattleRecorder::Manager::SaveUses();
        save = SavedBy(battle.app);
        BattleRecorder::Manager::DeleteSaveFile();  // the next client knows only the files
    }
}

static void Give(UnitData& unit, EnumData::spAction id) {
    unit.userUnit().AddSpAction(ToInt(id), 30, SpActionBase::Origin::Cheat);
}

// An enemy keeps heroes and their ally from acting as their turn begins.
TEST(WholeBattle, UnitsAreKeptFromActingAfterItWasLeftOrTakenBack) {
    constexpr int longBridge = 4000007, bandits = 1100120;
    for (const auto id : {EnumData::spAction::CHECK_ACTION, EnumData::spAction::DRAGON_SHOUT})
        ExpectToGoOnAlike(longBridge, {.change = [id](UnitData& unit) {
                              if (unit.unitId() == bandits) Give(unit, id);
                          }});
}

// The client is killed in the enemy's turn, after an enemy has kept the only hero from acting. The hero's
// turn begins anew, and whoever leaves that one, too, doesn't feel its start again.
TEST(WholeBattle, ATurnThatBeginsAnewBeginsOnce) {
    constexpr int map = 4000001;
    const Troops troops{.place = [] {
        using enum Zorvik::UnitSide;
        for (const auto& [unitId, side, at] :
             {std::tuple(1100001, OWN, IntVector2(8, 7)), {1100201, ENEMY, IntVector2(9, 7)}})
            MapLoader::instance().UnitSpawn(
                {.unitId = unitId, .nick = "", .unitSide = side, .deployPos = at, .aiType = 7},
                {.level = 50, .forceAbsoluteLevel = true});
    }};
    Files save;
    {
        WholeBattle battle(map, {}, BattleMode::Scenario, troops);
        UnitData& hero = *TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::OWN)[0];
        std::make_shared<EffectCondition>(hero, hero, EnumData::Conditions::POISON_ID)->Apply();
        Give(*TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY)[0],
             EnumData::spAction::CHECK_ACTION);
        battle.flow.OnStatusChanged.Add([&](ControlStatus status) {
            if (status == ControlStatus::IDLE && runningBattle.currentTurn == 1 &&
                runningBattle.currentTurnOwner == Zorvik::UnitSide::ENEMY)
                save = SavedBy(battle.app);
        });
        battle.flow.EndTurnSide();
        ASSERT_TRUE(battle.app.StepUntil([&] { return !save.empty(); }, 5000)) << battle.State();
    }
    std::string state;
    {
        WholeBattle battle(map, save, BattleMode::Scenario, troops);
        state = battle.State();
        save = battle.Save();
    }
    ExpectState(WholeBattle(map, save, BattleMode::Scenario, troops).State(), state, "gone on with");
}

// The ally has counted no archers; one comes over to its side later.
TEST(WholeBattle, ComradesStayCountedAfterItWasLeft) {
    const Troops troops{.change = [](UnitData& unit) { Give(unit, EnumData::spAction::ARCHERY_FORMATION); }};
    Files save;
    std::string saved;
    {
        WholeBattle battle(4000001, {}, BattleMode::Scenario, troops);
        constexpr int archers = 1100202;
        UnitData* const turncoat = TroopMan::instance().GetUnitID2Unit(archers, "", Zorvik::UnitSide::ENEMY);
        ASSERT_TRUE(turncoat);
        battle.State();
        BattleRecorder::Manager::RecordChangeUnitSide(*turncoat, Zorvik::UnitSide::ALLY);
        saved = battle.State();
        save = battle.Save();
    }
    ExpectState(WholeBattle(4000001, save, BattleMode::Scenario, troops).State(), saved, "gone on with");
}

// The passives change speeds and stats by whose turn it is, let units act twice, or keep others from acting.
TEST(WholeBattle, UnitsTakeTheirTurnsAlikeAfterItWasLeft) {
    using enum EnumData::spAction;
    const std::function<void(UnitData&)> changes[] = {
        [](UnitData&) {},
        [](UnitData& unit) {
            Give(unit, ELUSIVE);
            Give(unit, unit.unitIndex % 2 ? TURN_AGI_UP : TURN_RANGE_AGI_DOWN);
        },
        [](UnitData& unit) {
            Give(unit, ELUSIVE);
            Give(unit, GUERRILLA);
        },
        [](UnitData& unit) {
            if (unit.unitIndex % 4 == 2) Give(unit, CHECK_ACTION);
        }};
    for (const auto& change : changes) {
        const auto play = [&change](const Files& save) {
            WholeBattle battle(4000001, save, BattleMode::Arena, {.change = change});
            battle.app.StepUntil([] { return runningBattle.currentTurn > 2; }, 5000);
            return battle.unitTurns;
        };
        const auto all = play({});
        ASSERT_GT(all.size(), 14u);
        for (const int place : {1, 5, 8, 14}) {
            const auto& [left, then] = *std::next(all.begin(), place);
            SCOPED_TRACE(left);
            const auto rest = play(then.save);
            EXPECT_EQ(rest.begin()->first, left);
            for (const auto& [turn, now] : rest) EXPECT_EQ(now.state, all.at(turn).state) << turn;
        }
    }
}

// Heroes stand before a gate; the last enemy is outside. They leave the gate alone until a script makes it
// worth something.
TEST(WholeBattle, AGateThatBarsNoWayIsOnlyStruckAsAGoal) {
    const auto place = [] {
        using enum Zorvik::UnitSide;
        for (const auto& [unitId, side, at] : {std::tuple(1100001, OWN, IntVector2(8, 7)),
                                               {1100004, OWN, IntVector2(9, 7)},
                                               {1100201, ENEMY, IntVector2(1, 8)}})
            MapLoader::instance().UnitSpawn(
                {.unitId = unitId, .nick = "", .unitSide = side, .deployPos = at, .aiType = 7},
                {.level = 5, .forceAbsoluteLevel = true});
    };
    for (const int score : {0, 140}) {
        WholeBattle battle(4000020, {}, BattleMode::Siege, {.place = place});
        const auto& units = TroopMan::instance().allUnitData();
        const auto gate = std::ranges::find_if(
            units, [](const UnitData* unit) { return unit->userUnit().jobType() == Ids::gate; });
        ASSERT_NE(gate, units.end());
        (*gate)->aiOrders.targetedScore = score;
        for (int turn = 0; turn < 15 && !battle.IsDecided(); ++turn) battle.PlayTurn(turn);
        EXPECT_TRUE(battle.IsDecided());
        EXPECT_EQ((*gate)->userUnit().GetResPercentage(EnumData::UnitResType::HP) < 1, score > 0);
    }
}

// All units of a battle have the same passive. PASSIVES_OF_A_NIGHT tells how many passives are tried.
TEST(WholeBattle, GoesOnAlikeWhateverUnitsAreCapableOf) {
    const char* const wanted = std::getenv("PASSIVES_OF_A_NIGHT");
    const std::vector<EnumMember>& passives = TableOf<EnumData::spAction>().members();
    const std::size_t all = passives.size(),
                      step = all / (wanted ? text::Parse<std::size_t>(wanted).value() : 8);
    for (std::size_t i = 1; i < all; i += std::max(step, std::size_t{1})) {
        const auto& [name, id, order] = passives[i];
        // The value of the first is an item. When everybody has the second, nobody acts for hundreds of
        // turns.
        if (id == ToInt(EnumData::spAction::AUTOUSE_ITEM) || id == ToInt(EnumData::spAction::DRAGON_SHOUT))
            continue;
        SCOPED_TRACE(name);
        const int strength = id == ToInt(EnumData::spAction::GUARD_WEAKNESS) ? 1 : 30;
        const auto give = [id = id, strength](UnitData& unit) {
            unit.userUnit().AddSpAction(id, strength, SpActionBase::Origin::Cheat);
        };
        ExpectToGoOnAlike(std::array{4000001, 4000006, 4000002}[i % 3], {i % 2 ? 40 : 99, give});
    }
}

// The table of skills: the sample's as they are, and all others as plain ones, against enemies or for one's
// own side.
static std::string AllSkills(bool isForOwn) {
    const SampleData sample;
    std::string rows =
        "id:int\ttargetType:int\tskillPower:int\tdamageType:int\thealType:int\taccuType:int\tmaxAccu:int\t"
        "targetArea:int\teffectArea:int\tmp:int\tskillEffect:int\tskillType:int\tcanSerenity:int\tcanCloud:"
        "int\tcanRain:int\tcanSnow:int\tcanStorm:int\tcanFog:int\n";
    for (const auto& [name, id, order] : TableOf<EnumData::Skills>().members()) {
        if (id == 0) continue;
        const Skill* const own = Rows<Skill>()[id];
        rows += Format("{0}\t{1}\t40\t{2}\t{3}\t6\t100\t8\t{4}\t1\t{5}\t{6}\t1\t1\t1\t1\t1\t1\n", id,
                       isForOwn ? 1 : 0, isForOwn ? 0 : 1, isForOwn ? 2 : 0, id % 3,
                       own ? own->skillEffect : 0, own ? own->skillType : 1);
    }
    return rows;
}

// SKILLS_OF_A_NIGHT tells how many skills are tried.
TEST(WholeBattle, GoesOnAlikeWhateverIsCast) {
    using namespace BattleRecorder::Manager;
    const char* const wanted = std::getenv("SKILLS_OF_A_NIGHT");
    const std::vector<EnumMember>& skills = TableOf<EnumData::Skills>().members();
    const std::size_t step = skills.size() / (wanted ? text::Parse<std::size_t>(wanted).value() : 5);
    for (const bool isForOwn : {false, true}) {
        const Troops troops{.level = 50, .tables = {{"Skills", AllSkills(isForOwn)}}};
        for (std::size_t i = 1; i < skills.size(); i += std::max(step, std::size_t{1})) {
            const auto& [name, id, order] = skills[i];
            constexpr int nobodyCasts[] = {148, 149, 155, 159, 160, 161, 167, 168, 173, 179};
            if (id > ToInt(EnumData::Skills::SPAWN) || std::ranges::count(nobodyCasts, id - 2000000) > 0)
                continue;
            SCOPED_TRACE(Format("{0} for {1}", name, isForOwn ? "own" : "enemies"));
            std::string before, after, next;
            Files save;
            {
                WholeBattle battle(4000001, {}, BattleMode::Scenario, troops);
                battle.PlayTurn(2);
                before = battle.State();
                UnitData *caster = nullptr, *target = nullptr;
                for (UnitData* const unit : TroopMan::instance().allUnitData()) {
                    if (!unit->isAlive()) continue;
                    if (!caster)
                        caster = unit;
                    else if ((unit->unitSide() == Zorvik::UnitSide::ENEMY) != isForOwn && !target)
                        target = unit;
                }
                if (!caster || !target || caster->unitSide() != Zorvik::UnitSide::OWN) continue;
                battle.TryLuck(1);
                battle.flow.SetControllingUnit(caster);
                battle.flow.UseSkill(*caster, *target, id);
                battle.app.Step(5);
                battle.WaitForPlayer();
                after = battle.State();
                save = battle.Save();
                if (battle.IsDecided()) continue;
                OnOpenUI();
                ChangeTimeline(GetTimelines().front().marker);
                ExpectState(battle.State(), before, "looked back at");
                ChangeTimeline(nullptr);
                ExpectState(battle.State(), after, "and forth");
                battle.PlayTurn(3);
                next = battle.State();
                if (!battle.IsDecided()) {
                    RevertOneTurn();
                    battle.WaitForPlayer();
                    ExpectState(battle.State(), before, "taken back");
                }
            }
            WholeBattle battle(4000001, save, BattleMode::Scenario, troops);
            ExpectState(battle.State(), after, "gone on with");
            battle.PlayTurn(3);
            ExpectState(battle.State(), next, "after that");
        }
    }
}
