// A battle that the computer plays against itself, unseen. The same luck gives the same battle.
//
//     WholeBattle battle(4000001);
//     battle.PlayTurn(2);
#pragma once

#include <sstream>

#include "battle/ai/ai_manager.h"
#include "battle/effects/effect_condition.h"
#include "battle/field/battle_map_object.h"
#include "battle/field/battle_weather.h"
#include "battle/flow/ai_turns.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/orders.h"
#include "battle/record/battle_save.h"
#include "battle/record/undo.h"
#include "battle/rules/attack_targets.h"
#include "battle/rules/expected_results.h"
#include "battle/rules/sides.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/format.h"
#include "engine/files/files.h"
#include "player/goods/user_items.h"
#include "support/known_player.h"
#include "support/sample_troops.h"

using EnumData::BattleMode;
using Zorvik::UnitGroup;

using Files = std::vector<std::pair<std::string, std::string>>;

// The battle that lies on the disk.
inline Files SavedBy(const TestApplication& app) {
    const auto head = app.files().Read("zvonhead"), history = app.files().Read("zvonhist");
    return head && history ? Files{{"zvonhead", *head}, {"zvonhist", *history}} : Files();
}

struct Loader : engine::Component {
    engine::Routine Load() { co_await BattleRecorder::Manager::LoadHistoryAndApply(); }
};

struct Troops {
    int level = 5;
    std::function<void(UnitData&)> change = [](UnitData&) {};
    std::function<void()> place = {};  // places other troops than the sample's
    SampleData::Tables tables = {};
};

struct WholeBattle : KnownPlayer {
    explicit WholeBattle(int mapId, const Files& save = {}, BattleMode mode = BattleMode::Scenario,
                         const Troops& troops = {})
        : KnownPlayer(troops.tables) {
        Take(R"({"user":{"user_id":7}})");
        SceneDataPipe& battle = SceneDataPipe::instance();
        battle.SetBattleMode(mode);
        runningBattle.isOrderedUnitTurn = battle.isArenaMode();
        battle.battlemapID = mapId;
        battle.battleSrl = 1234;
        battle.isLoadedBattle = !save.empty();
        MapLoader::instance().Load(mapId);
        BattleWeather::instance().InitWeather();
        troops.place ? troops.place() : PlaceSampleTroops(troops.level);
        for (UnitData* const unit : TroopMan::instance().allUnitData()) {
            if (battle.isArenaMode() && unit->unitSide() == Zorvik::UnitSide::OWN)
                unit->userUnit().uid = ownArenaTroop;  // the uid decides between equals
            troops.change(*unit);
        }
        for (const auto& [name, content] : save) EXPECT_TRUE(app.files().Write(name, content));
        TryLuck(1);
        BattleRecorder::Manager::OnBattleStart();
        if (battle.isLoadedBattle) {
            Loader* const loader = app.stage().Create("loader")->Add<Loader>();
            const engine::RoutineHandle load = loader->StartRoutine(loader->Load());
            EXPECT_TRUE(app.StepUntil([&] { return !load.IsRunning(); }));
            EXPECT_EQ(battle.exceptionWhileLoading, "");
        }
        flow.InitializeTurn();
        if (battle.isArenaMode()) FollowUnitTurns();
        flow.BattleStart();
        flow.StartFlow();
        if (!battle.isArenaMode()) WaitForPlayer();
    }
    ~WholeBattle() {
        RandomGenerater::ClearList();
        SceneDataPipe::instance().isLoadedBattle = false;
        runningBattle = {};
    }
    static void TryLuck(int seed) {
        std::vector<int> list;
        for (int i = 0; i < 997; ++i) list.push_back((i * 7919 + seed * 104729) % RandomGenerater::MaxValue);
        RandomGenerater::SetRandomList(list);
        RandomGenerater::SetRandomIndex(0);
        RandomGenerater::SetSeed(seed);
    }
    static bool IsDecided() {
        const TroopMan& troops = TroopMan::instance();
        return troops.GetAliveUnitCnt(Zorvik::UnitSide::OWN) == 0 ||
               troops.GetAliveUnitCnt(UnitGroup::ENEMYALLY) == 0;
    }
    void WaitForPlayer() {
        EXPECT_TRUE(app.StepUntil(
            [] {
                return IsDecided() ||
                       (runningBattle.isUserMode() && runningBattle.controlStatus == ControlStatus::IDLE &&
                        runningBattle.canTouchUnits);
            },
            5000))
            << SceneDataPipe::instance().battlemapID << " " << State();
    }
    // The player leaves a turn to the computer, which then has its own.
    void PlayTurn(int seed) {
        TryLuck(seed);
        const int turn = runningBattle.currentTurn;
        AiTurns::instance().TurnOnAIAtMyTurn();
        app.StepUntil([&] { return IsDecided() || runningBattle.currentTurn > turn; }, 5000);
        WaitForPlayer();
    }
    // The player leaves a single unit to the computer. False when the turn is over.
    bool PlayAction(int seed) {
        TryLuck(seed);
        const int turn = runningBattle.currentTurn, done = runningBattle.ownerActionCount;
        AiTurns::instance().TurnOnAIAtMyTurn();
        app.StepUntil(
            [&] {
                return IsDecided() || runningBattle.currentTurn > turn ||
                       runningBattle.ownerActionCount > done;
            },
            5000);
        AiTurns::instance().TurnOffAI();
        nAI::AiManager::ResetOnTurnStart();  // whom the computer led last is no state of the battle
        WaitForPlayer();
        return runningBattle.currentTurn == turn && !IsDecided();
    }
    // Gives each unit's turn a luck of its own, and keeps its state and its save in `unitTurns`. All units
    // are poisoned, which they feel as turns begin.
    void FollowUnitTurns() {
        if (!SceneDataPipe::instance().isLoadedBattle)
            for (UnitData* const unit : TroopMan::instance().allUnitData())
                std::make_shared<EffectCondition>(*unit, *unit, EnumData::Conditions::POISON_ID)->Apply();
        flow.OnStatusChanged.Add([this](ControlStatus status) {
            if (status != ControlStatus::IDLE) return;
            const int turn = runningBattle.currentTurn * 100 + runningBattle.currentUnitIdx;
            // The seed goes by `unitInTurn`, since of a pair one may have died and stand on either place.
            RandomGenerater::SetSeed(runningBattle.currentTurn * 100 + runningBattle.unitInTurn);
            if (Files save = SavedBy(app); !save.empty()) unitTurns[turn] = {State(), std::move(save)};
        });
    }
    // The player's present decision: the turn and the place in it.
    static int Decision() {
        return runningBattle.currentTurn * 100 +
               static_cast<int>(BattleRecorder::Manager::GetTimelines().size());
    }
    // Keeps what lies on the disk whenever that changes, each with the decision that it leads back to: a
    // client that is killed comes back with one of these saves.
    void FollowSaves() {
        flow.OnStatusChanged.Add([this, decision = std::make_shared<int>(Decision())](ControlStatus status) {
            if (status != ControlStatus::IDLE) return;
            if (runningBattle.currentTurnOwner == Zorvik::UnitSide::OWN) *decision = Decision();
            // A turn in which the player's units were kept from acting begins anew, with other luck.
            if (*decision / 100 < runningBattle.currentTurn) return;
            if (Files save = SavedBy(app); !save.empty()) saves.push_back({*decision, std::move(save)});
        });
    }
    // Asks whatever the player sees by looking around.
    static void LookAround() {
        const auto& units = TroopMan::instance().allUnitData();
        for (UnitData* const unit : units) {
            if (!unit->isAlive() || unit->isExtraTile()) continue;
            unit->userUnit().InvalidateStat();
            const std::vector<int> skills = unit->userUnit().skillArr();
            for (UnitData* const target : units) {
                if (!target->isAlive() || target->isExtraTile()) continue;
                const bool isEnemy = UnitCommonFunc::IsHostile(unit->unitSide(), target->unitSide());
                if (isEnemy)
                    UnitCommonFunc::GetExpectAtkInfo(*unit, *target, *target,
                                                     EnumData::AttackType::normalAttack, 1, 0, false);
                if (isEnemy) Orders::WhyNot({.deed = Order::Deed::Attack, .unit = *unit, .target = target});
                for (const int skillId : skills) {
                    UnitCommonFunc::GetExpectArtInfo(*unit, *target, skillId);
                    Orders::WhyNot(
                        {.deed = Order::Deed::Skill, .unit = *unit, .target = target, .skillId = skillId});
                }
            }
        }
    }
    static std::string State() {
        std::string text =
            Format("turn {0} {1} actions {2}", runningBattle.currentTurn, runningBattle.weather,
                   runningBattle.isOrderedUnitTurn ? 0 : runningBattle.ownerActionCount);
        for (const UnitData* const unit : TroopMan::instance().allUnitData()) {
            const UserUnit& hero = unit->userUnit();
            text += Format("\n{0} {1} side {2} {3}/{4}/{5}", unit->ToString(), unit->faceDirection,
                           ToInt(unit->unitSide()), hero.res()[EnumData::UnitResType::HP],
                           hero.res()[EnumData::UnitResType::MP], hero.res()[EnumData::UnitResType::EP]);
            text += Format(" exp {0} skill {1} orders {2} wanted {3}", hero.exp(), unit->lastUsedSkillId,
                           hero.aiType, unit->aiOrders.targetedScore);
            if (!unit->isActive()) text += " away";
            if (unit->isAlive()) {
                if (unit->isCompleteAction())
                    text += " done";
                else if (unit->isCompleteMove() && unit->unitSide() == Zorvik::UnitSide::OWN)
                    text += " moved";
                const TroopStat& stat = hero.troopStat();
                text += Format(" {0},{1},{2},{3},{4}", stat.atk, stat.def, stat.inte, stat.agi, stat.mor);
            }
            for (const auto& condition : hero.conditions())
                text += Format(" {0}x{1}", condition->conditionId, condition->StackCount());
        }
        for (const auto& object : GeoMan::instance().mapObjects())
            if (object->isActive())
                text += Format("\n{0} {1} {2}", object->mapObjectId(), object->pivotPos().ToString(),
                               object->currentState());
        for (const auto& pile : MyUserData::instance().items->GetConsumables())
            text += Format("\n{0} of {1}", pile->count, pile->id);
        return text;
    }
    Files Save() const {
        BattleRecorder::Manager::SaveStartBattle();
        return SavedBy(app);
    }

    struct UnitTurn {
        std::string state;
        Files save;
    };
    std::map<int, UnitTurn> unitTurns;         // the state in which each unit's turn has begun
    std::vector<std::pair<int, Files>> saves;  // see FollowSaves
    ControlFlow& flow = ControlFlow::instance();
};

// Tells only the lines that differ.
inline void ExpectState(const std::string& now, const std::string& then, std::string_view when) {
    if (now == then) return;
    std::istringstream a(now), b(then);
    std::string text, left, right;
    while (std::getline(a, left)) {
        if (!std::getline(b, right)) right.clear();
        if (left != right) text += Format("now  {0}\nthen {1}\n", left, right);
    }
    ADD_FAILURE() << when << '\n' << text;
}
