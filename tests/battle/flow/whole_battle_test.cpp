// Battles that the computer plays against itself, unseen. The same luck gives the same battle, whatever was
// taken back in between, and whether the client was left or not.
#include <gtest/gtest.h>

#include "battle/effects/effect_condition.h"
#include "battle/field/battle_map_object.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_save.h"
#include "battle/record/undo.h"
#include "battle/units/troop_man.h"
#include "core/format.h"
#include "core/random_generater.h"
#include "core/scene_data_pipe.h"
#include "engine/files.h"
#include "support/known_player.h"
#include "support/sample_troops.h"

using EnumData::BattleMode;
using Zorvik::UnitGroup;

namespace {

using Files = std::vector<std::pair<std::string, std::string>>;

struct Loader : engine::Component {
    engine::Routine Load() { co_await BattleRecorder::Manager::LoadHistoryAndApply(); }
};

struct Troops {
    int level = 5;
    std::function<void(UnitData&)> change = [](UnitData&) {};
};

struct WholeBattle : KnownPlayer {
    explicit WholeBattle(int mapId, const Files& save = {}, BattleMode mode = BattleMode::Scenario,
                         const Troops& troops = {}) {
        Take(R"({"user":{"user_id":7}})");
        SceneDataPipe& battle = SceneDataPipe::instance();
        battle.SetBattleMode(mode);
        runningBattle.isOrderedUnitTurn = battle.isArenaMode();
        battle.battlemapID = mapId;
        battle.battleSrl = 1234;
        battle.isLoadedBattle = !save.empty();
        MapLoader::instance().Load(mapId);
        PlaceSampleTroops(troops.level);
        for (UnitData* const unit : TroopMan::instance().allUnitData()) troops.change(*unit);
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
        return troops.GetAliveUnitCnt(UnitGroup::OWNALLY) == 0 ||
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
        flow.TurnOnAIAtMyTurn();
        app.StepUntil([&] { return IsDecided() || runningBattle.currentTurn > turn; }, 5000);
        WaitForPlayer();
    }
    // What the computer thinks of comes from the same luck, too. Poison is felt as turns begin.
    void FollowUnitTurns() {
        if (!SceneDataPipe::instance().isLoadedBattle)
            for (UnitData* const unit : TroopMan::instance().allUnitData())
                std::make_shared<EffectCondition>(*unit, *unit, EnumData::Conditions::POISON_ID)->Apply();
        flow.OnStatusChanged.Add([this](ControlStatus status) {
            if (status != ControlStatus::IDLE) return;
            const int turn = runningBattle.currentTurn * 100 + runningBattle.currentUnitIdx;
            RandomGenerater::SetSeed(turn);
            if (const auto history = app.files().Read("zvonhist"))
                unitTurns[turn] = {State(),
                                   {{"zvonhead", *app.files().Read("zvonhead")}, {"zvonhist", *history}}};
        });
    }
    static std::string State() {
        std::string text = Format("turn {0} {1}", runningBattle.currentTurn, runningBattle.weather);
        for (const UnitData* const unit : TroopMan::instance().allUnitData()) {
            const auto& points = unit->userUnit().res();
            text += Format("\n{0} {1} {2}/{3}/{4}", unit->ToString(), unit->faceDirection,
                           points[EnumData::UnitResType::HP], points[EnumData::UnitResType::MP],
                           points[EnumData::UnitResType::EP]);
            for (const auto& condition : unit->userUnit().conditions())
                text += Format(" {0}x{1}", condition->conditionId, condition->StackCount());
        }
        for (const auto& object : GeoMan::instance().mapObjects())
            if (object->isActive())
                text += Format("\n{0} {1} {2}", object->mapObjectId(), object->pivotPos().ToString(),
                               object->currentState());
        return text;
    }
    Files Save() const {
        BattleRecorder::Manager::SaveStartBattle();
        return {{"zvonhead", *app.files().Read("zvonhead")}, {"zvonhist", *app.files().Read("zvonhist")}};
    }

    struct UnitTurn {
        std::string state;
        Files save;
    };
    std::map<int, UnitTurn> unitTurns;  // as each has begun
    ControlFlow& flow = ControlFlow::instance();
};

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

// Whoever stands there: gates, towers, boats, fires.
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

// The second map has fires that spread.
TEST(WholeBattle, GoesOnAlikeAfterItWasLeftOrTakenBack) {
    for (const int mapId : {4000001, 4000006}) ExpectToGoOnAlike(mapId);
}

TEST(WholeBattle, UnitsTakeTheirTurnsAlikeAfterItWasLeft) {
    const auto play = [](const Files& save) {
        WholeBattle battle(4000001, save, BattleMode::Arena);
        battle.app.StepUntil([] { return runningBattle.currentTurn > 2; }, 5000);
        return battle.unitTurns;
    };
    const auto all = play({});
    ASSERT_GT(all.size(), 15u);
    for (const int left : {1, 5, 101, 200}) {
        SCOPED_TRACE(left);
        ASSERT_TRUE(all.contains(left));
        const auto rest = play(all.at(left).save);
        EXPECT_EQ(rest.begin()->first, left);
        for (const auto& [turn, now] : rest) EXPECT_EQ(now.state, all.at(turn).state) << turn;
    }
}

// All who fight have the same passive. Some of them here; PASSIVES_OF_A_NIGHT tells how many.
TEST(WholeBattle, GoesOnAlikeWhateverUnitsAreCapableOf) {
    const char* const wanted = std::getenv("PASSIVES_OF_A_NIGHT");
    const std::vector<EnumMember>& passives = TableOf<EnumData::spAction>().members();
    const std::size_t all = passives.size(),
                      step = all / (wanted ? text::Parse<std::size_t>(wanted).value() : 8);
    for (std::size_t i = 1; i < all; i += std::max(step, std::size_t{1})) {
        const auto& [name, id, order] = passives[i];
        if (id == ToInt(EnumData::spAction::AUTOUSE_ITEM)) continue;  // its value is an item
        SCOPED_TRACE(name);
        const int strength = id == ToInt(EnumData::spAction::GUARD_WEAKNESS) ? 1 : 30;
        const auto give = [id = id, strength](UnitData& unit) {
            unit.userUnit().AddSpAction(id, strength, SpActionBase::Origin::Cheat);
        };
        ExpectToGoOnAlike(std::array{4000001, 4000006, 4000002}[i % 3], {i % 2 ? 40 : 99, give});
    }
}
