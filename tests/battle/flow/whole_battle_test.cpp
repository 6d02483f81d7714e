// Battles that the computer plays against itself, unseen. The same luck gives the same battle, whatever was
// taken back in between, and whether the client was left or not. BATTLES_OF_A_NIGHT plays so many more, with
// others.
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
                text += Format(" {0}", condition->conditionId);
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
    for (const int mapId : {4000001, 4000006}) {
        SCOPED_TRACE(mapId);
        Files save;
        std::string saved, next;
        {
            WholeBattle battle(mapId);
            battle.PlayTurn(2);
            saved = battle.State();
            save = battle.Save();
            battle.PlayTurn(3);
            next = battle.State();
            ASSERT_FALSE(battle.IsDecided());
            BattleRecorder::Manager::RevertOneTurn();
            battle.WaitForPlayer();
            EXPECT_EQ(battle.State(), saved);
            battle.PlayTurn(3);
            EXPECT_EQ(battle.State(), next);
        }
        WholeBattle again(mapId, save);
        EXPECT_EQ(again.State(), saved);
        again.PlayTurn(3);
        EXPECT_EQ(again.State(), next);
    }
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

// Whatever comes together in somebody: three of all passives there are, weak or strong.
TEST(WholeBattle, StandsAnyMixtureOfPassives) {
    const char* const wanted = std::getenv("BATTLES_OF_A_NIGHT");
    const int battles = wanted ? std::atoi(wanted) : 6;
    const char* const first = std::getenv("FIRST_OF_THE_NIGHT");
    std::vector<EnumData::spAction> passives;
    for (int id = ToInt(EnumData::spAction::NONE) + 1; id < ToInt(EnumData::spAction::NONE) + 1000; ++id) {
        const EnumData::spAction passive{id};  // that one names an item
        if (!EnumName(passive).empty() && passive != EnumData::spAction::AUTOUSE_ITEM)
            passives.push_back(passive);
    }
    const std::vector<int> maps{4000001, 4000002, 4000006};
    for (int night = first ? std::atoi(first) : 0, end = night + battles; night < end; ++night) {
        std::mt19937 luck(static_cast<unsigned>(night));
        std::string who;
        const int level = std::array{5, 40, 99}[luck() % 3];
        const auto mix = [&](UnitData& unit) {
            for (int i = 0; i < 3; ++i) {
                const EnumData::spAction passive = passives[luck() % passives.size()];
                const int value = std::array{1, 10, 30, 100}[luck() % 4];
                unit.userUnit().AddSpAction(ToInt(passive), value, SpActionBase::Origin::Cheat);
                who += Format("{0} {1}({2})\n", unit.ToString(), EnumName(passive), value);
            }
        };
        WholeBattle battle(maps[luck() % maps.size()], {}, BattleMode::Scenario, {level, mix});
        SCOPED_TRACE(Format("battle {0}\n{1}", night, who));
        for (int turn = 0; turn < 12 && !battle.IsDecided(); ++turn) battle.PlayTurn(night + turn);
        if (testing::Test::HasFailure()) return;
    }
}
