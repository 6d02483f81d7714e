// How battles end when the computer leads both sides, a line each. scripts/measure-battles plays them many
// times.
#include <cstdlib>

#include "data/tables/instances.h"
#include "modes/played_mode.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_scenarios.h"
#include "script/story_battles.h"
#include "server/call.h"
#include "server/people/beginnings.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_instance.h"

using EnumData::ScenarioModeLevel;

namespace {

// MEASURED_BATTLES is the name of a battle's script, or a part that several have in common.
bool IsMeasured(std::string_view battle = {}) {
    const char* const wanted = std::getenv("MEASURED_BATTLES");
    return wanted && (battle.empty() || battle.find(wanted) != battle.npos);
}

// The average level of a side.
int LevelOf(Zorvik::UnitGroup group) {
    int sum = 0, count = 0;
    for (const UnitData* const unit : TroopMan::instance().GetUnitsByGroup(group)) {
        if (unit->isExtraTile()) continue;
        sum += unit->userUnit().level();
        ++count;
    }
    return count > 0 ? sum / count : 0;
}
// BATTLE won|lost TURNS LEVEL FOES'_LEVEL
void Tell(const std::string& battle) {
    std::printf("MEASURED %s %s %d %d %d\n", battle.c_str(), TheBattle().isWin() ? "won" : "lost",
                runningBattle.currentTurn, LevelOf(Zorvik::UnitGroup::OWNALLY),
                LevelOf(Zorvik::UnitGroup::ENEMYALLY));
    std::fflush(stdout);
}

const Serves test{{"/test/raise", [](Call& call) {
                       BeginWith(call.player, {.unitLevel = call.arguments.Get("level", 1),
                                               .heroes = call.arguments.Get("heroes", 1000)});
                   }}};

void Ask(TestApplication& app, const char* path, RequestArguments arguments) {
    bool isAnswered = false;
    HttpRequest::Send(path, std::move(arguments), [&](const Reply&) { isAnswered = true; });
    ASSERT_TRUE(app.WaitUntil([&] { return isAnswered; }));
}

struct MeasuredStory : StoryBattles {
    using StoryBattles::StoryBattles;

    void Play(const Scenario& scenario, bool waits = false) {
        battle.storybookId = scenario.StorybookId;
        Begin(scenario.id, scenario.BattlemapId);
        Fight(waits ? EndTurn : LeaveToComputer);
        Tell(Format("{0} {1}", Rows<BattleMap>()[scenario.BattlemapId]->eventScript,
                    waits ? "Waiting" : EnumName(battle.scenarioModeLevel)));
    }
};

// Incidents and sieges are entered from the map, with the heroes whom the deck chooses.
struct MeasuredMap : PlayedMode {
    void TestBody() override {}

    // The deck is open.
    void Play(const std::string& name, void (*takeTurn)() = LeaveToComputer) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(Tap("Battle_Deck/BottomButtons/BtnAutoAssign") && Tap("Battle_Deck/BtnGoBattle") &&
                    TapUntilIn("BattleMap", "2btn/btn_yes"));
        ASSERT_TRUE(PlayToEnd(app, takeTurn));
        ASSERT_TRUE(app.WaitUntil([] { return TheBattle().battleSrl == 0; }));
        Tell(name);
        ZorvikLoadIndicator::instance().LoadScene("WorldMap", false);
        ASSERT_TRUE(app.WaitUntil([this] {
            return app.activeScene() == "WorldMap" && !ZorvikLoadIndicator::instance().isLoading() &&
                   Util::GetInputState();
        }));
        app.Step(60);
    }
};

}  // namespace

// Newcomers fight through all books with whoever has joined them, each battle until it is won. Then they come
// back for the hard mode, with heroes of the level that the chart names for the enemy.
TEST(MeasuredBattles, OfNewcomers) {
    if (!IsMeasured()) GTEST_SKIP();
    MeasuredStory story("30002");
    for (const Scenario& scenario : Rows<Scenario>()) {
        if (scenario.BattlemapId == 0) continue;
        if (!(*story.mine.scenarios)[scenario.id])
            Ask(story.app, "/storybook/purchaseStorybook", {{"storybookId", scenario.StorybookId}});
        if (IsMeasured(Rows<BattleMap>()[scenario.BattlemapId]->eventScript)) story.Play(scenario, true);
        do story.Play(scenario);
        while (!story.battle.isWin() && !testing::Test::HasFailure());
    }
    story.battle.scenarioModeLevel = ScenarioModeLevel::Hard;
    for (const Scenario& scenario : Rows<Scenario>()) {
        const BattleMap* const map = Rows<BattleMap>()[scenario.BattlemapId];
        if (!map || !IsMeasured(map->eventScript)) continue;
        constexpr int harder = 20;
        Ask(story.app, "/test/raise", {{"level", map->minLv + harder}});
        story.Play(scenario);
    }
}

// The classic mode is played by lords who have everything.
TEST(MeasuredBattles, OfLords) {
    if (!IsMeasured()) GTEST_SKIP();
    ::setenv("CLIENT_BEGINNING", "lord", 1);
    MeasuredStory story("20007");
    ::unsetenv("CLIENT_BEGINNING");
    story.battle.scenarioModeLevel = ScenarioModeLevel::Classic;
    for (const Scenario& scenario : Rows<Scenario>())
        if (const BattleMap* const map = Rows<BattleMap>()[scenario.BattlemapId];
            map && IsMeasured(map->eventScript) &&
            PermanentDataUtil::IsStorybookClassicModeOpened(scenario.StorybookId))
            story.Play(scenario);
}

// Newcomers meet incidents after the first storybook.
static void PlayIncidents(const char* name, void (*takeTurn)()) {
    MeasuredMap map;
    map.Enter();
    Ask(map.app, "/test/raise", {{"level", 7}, {"heroes", 8}});
    Ask(map.app, "/instance/checkInstances",
        {{"newInsts", std::string("[4700007]")}, {"cooltimeInsts", std::string("[]")}, {"forcibly", false}});
    std::set<std::string_view> played;
    for (const auto& instance : map.player.instances->Where(&UserInstance::active)) {
        const std::string_view script = Rows<BattleMap>()[instance->instData->battlemap]->eventScript;
        if (!IsMeasured(script) || !played.insert(script).second) continue;
        WorldMapInstance::EnterInstance(*instance);
        map.Play(Format("{0} {1}", script, name), takeTurn);
    }
}
TEST(MeasuredBattles, OfIncidents) {
    if (!IsMeasured()) GTEST_SKIP();
    PlayIncidents("Incident", LeaveToComputer);
    PlayIncidents("Waiting", EndTurn);
}

// A lord's heroes are as strong as those of the nation that he meets, who hold the gate or wait within the
// walls.
static void PlaySiege(const char* name, EnumData::TacticsType plan) {
    MeasuredMap map;
    map.Enter("lord");
    Ask(map.app, "/test/raise", {{"level", 85}});
    const auto town = map.player.towns->First([&](const UserTown& each) {
        return !each.IsOwnTerritory() && !each.isCastle() && map.player.towns->IsBorder(each.id);
    });
    ASSERT_TRUE(town);
    WorldMapControlFlow::instance().controlTownId = town->id;
    WorldMapControlFlow::instance().AttackTown();
    ASSERT_TRUE(map.app.WaitUntil([] { return TheBattle().opponentTown != nullptr; }));
    TheBattle().opponentTown->tacticType = plan;
    map.Play(name);
}
TEST(MeasuredBattles, OfSieges) {
    if (!IsMeasured("Battle_Siege")) GTEST_SKIP();
    PlaySiege("Battle_Siege Gate", EnumData::TacticsType::A);
    PlaySiege("Battle_Siege Walls", EnumData::TacticsType::B);
}
