/*
 * Enters the world map as a logged-in player and checks what it shows and how it answers fingers,
 * the wheel, taps and scripts. Tests call Enter, or LogIn where the scene has to be watched while
 * it comes up. They act by input or through WorldMapControlFlow and step the app until a reply has
 * changed the player's data or the scene. The flow's controlTownId names the town that is acted
 * on, and SceneDataPipe holds the opponent and battle map that an attack leads to.
 */
#include "world/map/world_map_controller.h"

#include <gmock/gmock.h>

#include "core/battle/scene_data_pipe.h"
#include "data/tables/towns.h"
#include "engine/files/files.h"
#include "engine/log.h"
#include "net/server_time.h"
#include "player/land/user_towns.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "server/game_server.h"
#include "support/battle_player.h"
#include "ui/ui_components.h"
#include "world/entered_world_map.h"
#include "world/map/occupied_rate_ui.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_instance.h"

using engine::Object;
using engine::Vec2;

namespace {

constexpr int capital = 4500001, gate = 4500003;

struct WorldMapTest : EnteredWorldMap {
    // Dereferences the instance unchecked, so this and CameraPlace need a map scene that has been
    // loaded.
    static WorldMapCameraController& Camera() { return *WorldMapCameraController::instance(); }
    static Vec2 CameraPlace() { return Camera().object().position().xy(); }
};

// Another camp may stand in the village's place much later.
struct VillageOfTwoCamps : WorldMapTest {
    static std::string Instances() {
        std::string table = engine::ReadFile(SOURCE_FOLDER "/sample/PermanentData/Instances.asset").value();
        // Cuts out the whole row that holds the first 4700015: from behind the line break before
        // it up to and including the one after it.
        const std::size_t id = table.find("4700015"), begin = table.rfind('\n', id) + 1;
        std::string later = table.substr(begin, table.find('\n', id) + 1 - begin);
        later.replace(later.find("4700015"), 7, "4700099");
        constexpr std::string_view noRank = "\t\t3031";
        // Inserts 99 between the two tabs, so that the empty column before 3031 gets a value and
        // the other columns keep their places. The new row goes right behind the table, which
        // therefore has to end with a line break.
        return table + later.insert(later.find(noRank) + 1, "99");
    }
    // A member, so the table with both camps is in place before the test's body logs in.
    const SampleData withBoth = {{"Instances", Instances()}};
};

}  // namespace

TEST_F(WorldMapTest, ShowsWhatIsThePlayersAndWhatCanBeTaken) {
    Enter();
    app.SavePicture("world_map");
    EXPECT_TRUE(Marker(capital).Find("Capital")->IsActive());
    EXPECT_TRUE(Marker(capital).Find("TaxIcons")->IsActive());
    EXPECT_FALSE(Marker(capital).Find("Fx_TownAttackAvailable"));
    EXPECT_TRUE(Marker(gate).Find("Fx_TownAttackAvailable"));
    EXPECT_FALSE(Map()->GetTownObj(4500004)) << "the town lies beneath a cloud";
    Camera().SetZoomStep(4);
    app.Step(5);
    app.SavePicture("world_map_far");
    const std::string share = "UI Root/World_OccupInfo/";
    EXPECT_TRUE(app.Get(share + "world/rate").IsActive());
    // Sent straight to the first state collider that is found, so the test needs no place on the
    // screen where a state lies free of towns.
    app.stage().FindComponent<StateCollider>()->object().Send("OnPointerClick", 1);
    app.Step(60);
    app.SavePicture("world_map_state");
    EXPECT_TRUE(app.Get(share + "state/name").IsActive());

    const Object& light = *Marker(gate).Find("TownEffect");
    EXPECT_TRUE(light.IsActive());
    (*player.towns)[gate]->SetOwner(player.info->uid);
    // The owner was changed in the client's data alone, without a request, so the marker has to be
    // refreshed by hand.
    Map()->UpdateTownObj(&Marker(gate), gate);
    EXPECT_FALSE(light.IsActive()) << "nobody has to be led to his own gate";
}

// Bandits hold a village when a newcomer comes to the map for the first time.
TEST_F(VillageOfTwoCamps, IsNeverSeenBeforeTheCampInItsPlace) {
    constexpr int village = 4500002, camp = 4700015;
    // Gathered over every poll of enter, because even a short glimpse of the village counts as a
    // failure. A look at the end would miss it.
    bool wasSeen = false;
    LogIn();
    // Polls from the moment of login, when there may be no map yet, and leaves the lobby as soon
    // as it is on. The wait ends when the camp stands on the map.
    const auto enter = [&] {
        return app.WaitUntil([&] {
            const Object* const town = Map() ? Map()->GetTownObj(village) : nullptr;
            wasSeen |= town && town->IsActive();
            if (Map() && Map()->isLobbyOn()) Map()->SwitchMode();
            return WorldMapInstance::Find(camp) != nullptr;
        });
    };
    EXPECT_TRUE(enter());
    // The second visit differs from the first in that the camp is known beforehand, so two steps
    // have to be enough for it to stand there.
    app.LoadScene("WorldMap");
    app.Step(2);
    EXPECT_TRUE(WorldMapInstance::Find(camp)) << "the player knows it already";
    EXPECT_FALSE(wasSeen || Marker(village).IsActive());
    Map()->ShowInstanceResult(false, false);
    app.Step(5);
    EXPECT_FALSE(Marker(village).IsActive()) << "the camp still stands there";
}

TEST_F(WorldMapTest, FollowsFingersAndTheWheelWithinTheMap) {
    Enter();
    const auto size = [] { return engine::Camera::Main()->size(); };
    const Vec2 before = CameraPlace();
    engine::Input& input = app.input();
    using enum engine::TouchPhase;
    const auto touch = [&](int finger, engine::TouchPhase phase, Vec2 at) {
        input.PushTouch(finger, phase, at);
    };

    // A tap that is really a drag chooses nothing.
    touch(1, began, app.PlaceOf(Marker(capital)));
    app.Step();
    // A drag of 100 pixels to the left moves the camera one unit to the right, as if the finger
    // held the land.
    touch(1, moved, app.PlaceOf(Marker(capital)) + Vec2{-100, 0});
    app.Step();
    EXPECT_NEAR(CameraPlace().x, before.x + 1, 0.01f);
    EXPECT_TRUE(Camera().isPanning());
    // The finger is lifted on the very marker where it came down, so nothing but the drag in
    // between keeps this from choosing the town.
    touch(1, ended, app.PlaceOf(Marker(capital)));
    app.Step(2);
    EXPECT_FALSE(Camera().isPanning());
    EXPECT_EQ(WorldMapControlFlow::instance().controlTownId, 0);

    // Two fingers zoom the camera beyond the range in which it rests, and it comes back.
    for (const auto& [phase, half] : {std::pair{began, 300.f}, {moved, 20.f}, {ended, 20.f}}) {
        // Both fingers are pushed before the step, so one frame sees the pair. They stand on both
        // sides of x = 640, at first 600 pixels apart and then 40, which zooms out.
        touch(1, phase, {640 - half, 480});
        touch(2, phase, {640 + half, 480});
        app.Step();
        // While the fingers are down, the size may go 5% beyond its resting limit. The 100 steps
        // after the loop bring it back to exactly that limit.
        if (phase == moved) EXPECT_FLOAT_EQ(size(), 17.353125f * 1.05f);
    }
    app.Step(100);
    EXPECT_FLOAT_EQ(size(), 17.353125f);
    EXPECT_EQ(CameraPlace().x, 0) << "all of the land's width is seen";
    EXPECT_EQ(Camera().zoomStep(), 4);

    input.PushMouseMove({500, 500});
    input.PushWheel(3);
    // Taken before the step that handles the wheel. Afterwards the same pixel has to show the same
    // x, which means that the camera zooms towards the pointer and not towards the middle.
    const Vec2 pointed = engine::Camera::Main()->ScreenToWorld({500, 500});
    app.Step();
    EXPECT_LT(size(), 17);
    EXPECT_NEAR(engine::Camera::Main()->ScreenToWorld({500, 500}).x, pointed.x, 0.01f);
}

TEST_F(WorldMapTest, OpensARegionForSilver) {
    Enter();
    const Object& offer = app.Get("WorldMap/OpenRegionButtons/02");
    // The offer has to be in view before it can be tapped in the world.
    Camera().MoveCamera(offer.position().xy(), 0.02f);
    app.Step(5);
    app.SavePicture("world_map_region");
    const int silver = player.info->silver();
    TapInWorld(offer);
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("2btn/btn_yes") != nullptr; }));
    app.Step(20);
    app.Tap("2btn/btn_yes");
    // GetTownObj gives null for a town beneath a cloud, so the town's appearance tells that the
    // region is open. The steps that follow leave time for the cloud and the button to go.
    ASSERT_TRUE(app.WaitUntil([] { return Map()->GetTownObj(4500009) != nullptr; }));
    app.Step(100);
    EXPECT_EQ(player.info->silver(), silver - 3000);
    EXPECT_FALSE(app.stage().Find("WorldMap/Clouds/02"));
    EXPECT_FALSE(app.stage().Find("WorldMap/OpenRegionButtons/02"));
    app.SavePicture("world_map_opened");
}

TEST_F(WorldMapTest, TaxesATownThatIsFull) {
    Enter();
    const int food = player.info->food();
    // A reference to the flow's own field and not a copy, so the check after the harvest sees
    // whether taxing the capital has changed the choice.
    int& chosen = WorldMapControlFlow::instance().controlTownId = gate;
    TapInWorld(*Marker(capital).Find("TaxIcons"));
    ASSERT_TRUE(app.WaitUntil([&] { return player.info->food() > food; }));
    EXPECT_EQ(chosen, gate) << "the panel goes on with the town that it shows";
    app.Step(20);
    app.SavePicture("world_map_taxed");
    EXPECT_FALSE(Marker(capital).Find("TaxIcons")->IsActive());
}

TEST_F(WorldMapTest, FindsSomebodyToAttack) {
    Enter("lord");
    app.SavePicture("world_map_lord");
    WorldMapControlFlow& flow = WorldMapControlFlow::instance();
    // Looks for a castle that isn't the player's own but borders on his land.
    const auto target = player.towns->First([&](const UserTown& town) {
        return !town.IsOwnTerritory() && town.isCastle() && player.towns->IsBorder(town.id);
    });
    ASSERT_TRUE(target);
    TapInWorld(Marker(target->id));
    app.Step(60);
    // Set by hand, so that the attack doesn't depend on what the tap has chosen.
    flow.controlTownId = target->id;
    flow.AttackTown();
    // The opponent's data is what the attack waits for; the battle map and mode are compared after
    // it has come.
    ASSERT_TRUE(app.WaitUntil([] { return !SceneDataPipe::instance().opponentData.is_null(); }));
    EXPECT_NE(target->owner(), 0);
    EXPECT_EQ(SceneDataPipe::instance().battlemapID, Rows<Town>()[target->id]->battleMap);
    EXPECT_EQ(SceneDataPipe::instance().battleMode(), EnumData::BattleMode::Siege);
}

TEST_F(WorldMapTest, LooksForNobodyOnceThePlayerHasLeft) {
    Enter("lord");
    const auto target = player.towns->First(
        [&](const UserTown& town) { return !town.IsOwnTerritory() && player.towns->IsBorder(town.id); });
    ASSERT_TRUE(target);
    WorldMapControlFlow::instance().ReconTown(target->id);
    // Leaves right after the search was started, without waiting for its result.
    WorldMapControlFlow::ChangeScene("ThousandBattle", false);
    ASSERT_TRUE(app.WaitUntil([&] {
        return app.activeScene() == "ThousandBattle" && !ZorvikLoadIndicator::instance().isLoading();
    }));
    // Gives a late result time to do harm: it must neither change the scene nor leave an opponent
    // or a chosen town behind.
    app.Step(60);
    EXPECT_EQ(app.activeScene(), "ThousandBattle");
    EXPECT_EQ(WorldMapControlFlow::instance().controlTownId, 0);
    EXPECT_TRUE(SceneDataPipe::instance().opponentData.is_null());
}

TEST_F(WorldMapTest, IsReadyEvenWhenItsRequestsFail) {
    // The failing answers have to be set before Enter, because these requests belong to the map's
    // start. Both fail, and the map must still come up with its towns.
    for (const char* const path : {"/state/requestWorldmapInfo", "/instance/checkInstances"})
        app.server().Answer(path, [](const JsonObject&) { return json::value{{"success", false}}; });
    Enter();
    EXPECT_TRUE(Marker(capital).IsActive());
}

TEST_F(WorldMapTest, SortsAndTaxesAllCastles) {
    ::setenv("CLIENT_BEGINNING_STORED", "0", 1);  // as players begin
    // The variable is set just for the time of Enter, since the environment is shared by all tests
    // of the process.
    Enter("lord");
    ::unsetenv("CLIENT_BEGINNING_STORED");
    WorldMapControlFlow& flow = WorldMapControlFlow::instance();
    using enum WorldMapControlFlow::sortType;
    const auto names = flow.GetSortedTownList(townName, false),
               reversed = flow.GetSortedTownList(townName, true);
    // With a single town the first and the last would be the same, and the comparison below would
    // prove nothing.
    ASSERT_GT(names.size(), 3u);
    EXPECT_EQ(names.front(), reversed.back());
    for (const auto& town : flow.GetSortedTownList(popularity, true)) EXPECT_TRUE(town->IsOwnCastle());

    const int food = player.info->food();
    EXPECT_LE(flow.GetHarvestWaitTime(), 0) << "this device has not harvested yet";
    // The lambda is gone once this statement ends, while its routine may run on. It captures
    // nothing, so the routine loses nothing with it.
    flow.StartRoutine([]() -> engine::Routine { co_await WorldMapControlFlow::HarvestAll(); }());
    app.WaitUntil([&] { return flow.sumFood + flow.sumSilver > 0 || flow.GetHarvestWaitTime() > 0; });
    EXPECT_GT(flow.GetHarvestWaitTime(), 500);
    EXPECT_GT(player.info->food(), food) << "a lord's stores have room for taxes";
    // The stored harvest now lies nine hours in the future. A plain difference would make the
    // player wait for hours, but the flow has to allow a harvest at once.
    ServerTime::Set(ServerTime::Now() - TimeSpan::FromHours(9));
    EXPECT_LE(flow.GetHarvestWaitTime(), 0) << "the clock was put back";
}

// Scripts on the world map can show speakers, ask, and lead the player to a place.
TEST_F(WorldMapTest, TeachesNewcomersByScripts) {
    Enter("lord");
    EventScenario& script = EventScenario::instance();
    // Three commands run one after another: a speech that waits, a question with two answers, and
    // a guide whose UIPath points at the capital's marker.
    script.help.scenes = XmlImporter::Read(
        "<Event><Cmd ID='1'><Cmd ID='510'><TargetUnitInfo><UnitID>1100004</UnitID></TargetUnitInfo>"
        "<Waiting>true</Waiting><Dialog>우리 성입니다.</Dialog></Cmd>"
        "<Cmd ID='204'><UnitID>1100004</UnitID><Selection>예\n아니오</Selection></Cmd>"
        "<Cmd ID='431'><PrefabName>TutorialGuide</PrefabName><Text>눌러 보십시오.</Text><Arrow>4</Arrow>"
        "<UICameraEventOn>true</UICameraEventOn><UIPath>WorldMap/Towns/4500001</UIPath></Cmd></Cmd></Event>");
    script.RunHelp();
    app.Step(40);
    app.SavePicture("world_map_taught");
    EXPECT_TRUE(app.stage().Find("UI Root/PopUpDialogWindowLeft"));
    // Reads on through the speech, the question and the guide until the help has ended. The first
    // answer is taken on the way, hence selection 0 below.
    EXPECT_TRUE(BattlePlayer(app).ReadUntil([] { return !runningScript.isHelpRunning; }));
    EXPECT_EQ(script.lastSelectionVar, 0);
    app.Step(40);
    app.SavePicture("world_map_guided");
    // The area tooltip tells that the guide has led the player to the town.
    EXPECT_TRUE(UIComponents::instance().IsActiveSelf("Tooltip_AreaInfo"));
}
