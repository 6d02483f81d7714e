// Commands of stories for the world map.

#include "core/battle/coordinate_system.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/battle_fields.h"
#include "engine/application.h"
#include "engine/drawing/renderer.h"
#include "engine/drawing/tint.h"
#include "engine/objects/tween.h"
#include "engine/widgets/scroll_view.h"
#include "net/http_request.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "script/event_scenario.h"
#include "ui/construction.h"
#include "ui/value_tweens.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_controller.h"
#include "world/storybook/scenario_lobby.h"

using Step = WorldMapController::WorldMapStep;
using Map = engine::Ref<WorldMapController>;

namespace {

// Opens the world map in place of the lobby; the script leads the camera from then on. No map in other
// scenes.
Map OpenMap() {
    // Callers get null in a scene without the map and must test for it.
    WorldMapController* const map = WorldMapController::instance();
    if (!map) return nullptr;
    // SwitchMode toggles between lobby and map, so it may be called only while the lobby is on;
    // otherwise it would close the map.
    if (map->isLobbyOn()) map->SwitchMode();
    map->isMovingCameraByClickTown = true;
    return map;
}
engine::Routine UntilReady(Map map) {
    // A map that disappears also ends the wait, so the script can't hang on it. Callers have to
    // test the map again afterwards.
    co_await engine::Until([map] { return !map || map->worldMapStep() == Step::StandBy; });
}
void LookAt(engine::Vec2 place, int zoomStep, float seconds) {
    // Without a camera controller the call does nothing.
    if (auto* const camera = WorldMapCameraController::instance())
        camera->ZoomAndMoveCamera(place, zoomStep, seconds);
}

// Instances open, and the player sees the first of them.
struct EventCmd212 final : EventCmdBase {
    COMMAND(EventCmd212, 212, "CreateInstance")
    std::vector<int> instanceIds;
    // The list is read here by hand, since COMMAND names no parameters for this command.
    void ImportXmlData(const ScriptElement& script) override {
        instanceIds = script.WholeNumbers("InstanceIds");
    }
    engine::Routine Run() override {
        const Map map = OpenMap();
        UserInstances& instances = *Mine().instances;
        std::vector<int> added = instanceIds;
        // An instance is left out only if it is both active and has its marker on the map. With
        // ids 5 and 6, where 5 is already open and shown, the server is asked about 6 alone.
        std::erase_if(added, [&](int id) { return instances[id] && instances[id]->active() && Marker(id); });
        // If nothing is new, the command ends with the map open and the camera where it was.
        if (added.empty()) co_return;
        const Reply reply = co_await instances.CheckInstances(added);
        if (!reply.success()) {
            // After a failed request no instance is presented; the history panel is shown instead
            // and the script goes on.
            if (map) map->AutoShowHistoryPanel();
            co_return;
        }
        co_await UntilReady(map);
        if (!map) co_return;
        map->ShowInstanceResult(false, false);
        // UntilReady returns at once while the map still stands by, so the pause gives the
        // presentation time to begin before the second wait.
        co_await engine::Seconds(0.3f);
        co_await UntilReady(map);
        // Goes through the full list, not just the added ids, so the camera may turn to an
        // instance that was open before. The first visible marker ends the routine.
        for (const int id : instanceIds)
            if (const engine::Object* const marker = Marker(id); marker && marker->IsActive())
                co_return LookAt(marker->position().xy(), 0, 1);
    }
    // Markers are found by name, the id in decimal digits: id 17 is the object "17". The map is
    // looked up anew each time, and null covers a missing map, list or marker.
    static engine::Object* Marker(int id) {
        const WorldMapController* const map = WorldMapController::instance();
        return map && map->instances() ? map->instances()->Find(std::to_string(id)) : nullptr;
    }
};

struct EventCmd216 final : EventCmdBase {
    COMMAND(EventCmd216, 216, "GotoChronicle")
    void Do() override { PanelPopupGoChronicle::GoChronicle(); }
};

// Scrolls a list on the screen, to one of its items if targetObjectPath names one.
struct EventCmd328 final : EventCmdBase {
    COMMAND(EventCmd328, 328, "MoveUICamera", targetScrollViewPath, targetObjectPath, x, y, aniTime,
            waitAnimFinish)
    std::string targetScrollViewPath, targetObjectPath;
    int x = 0, y = 0;
    int aniTime = 0;  // tenths of a second
    bool waitAnimFinish = true;
    engine::Routine Run() override {
        engine::Object* const object = Util::GetUIObjectOnRoot(targetScrollViewPath);
        const engine::Ref<engine::ScrollView> list = object ? object->Get<engine::ScrollView>() : nullptr;
        // A wrong path, or an object without a scroll view, ends the command without an effect.
        if (!list) co_return;
        engine::Vec2 way{static_cast<float>(x), static_cast<float>(y)};
        const engine::Object* const item =
            targetObjectPath.empty() ? nullptr : object->Find(targetObjectPath);
        // An item that is found replaces x and y. With the item at (300, -500), the list at (0,
        // -100) and a clip offset of (0, -50), the way is (300, -350). An item that isn't found
        // leaves x and y in force.
        if (item) way = item->position().xy() - object->position().xy() - list->panel().clipOffset;
        // The way is negated because the content moves against the direction of view: to see what
        // lies to the right, it slides left. An aniTime of 5 takes half a second.
        ScrollViewMoveTween::Apply(*list, {-way.x, -way.y}, static_cast<float>(aniTime) * 0.1f);
        // Without waiting, the script goes on while the list is still moving. The wait also ends
        // if the list is destroyed.
        if (waitAnimFinish)
            co_await engine::While([list] { return list && ScrollViewMoveTween::isPlaying(*list); });
    }
};

// Chooses a town as a tap does, or looks at a point of the map when townId is 0.
struct EventCmd329 final : EventCmdBase {
    COMMAND(EventCmd329, 329, "SelectCastle", townId, x, y)
    int townId = 0;
    int x = 0, y = 0;  // in the map's picture
    engine::Routine Run() override {
        const Map map = OpenMap();
        if (!map) co_return;
        float way = 0.5f;  // seconds
        if (townId == 0) {
            const auto* const camera = WorldMapCameraController::instance();
            // A hundred points of the picture make one unit of the map, and y is turned round
            // because it grows downwards in the picture. Point (6144, 4096) becomes the map's
            // origin, and (0, 0) becomes (-61.44, 40.96). The zoom stays as it is.
            LookAt({static_cast<float>(x) * 0.01f - 61.44f, 40.96f - static_cast<float>(y) * 0.01f},
                   camera ? camera->zoomStep() : 0, way);
            // The wait becomes 0.58 seconds, a little longer than the camera's move of 0.5.
            way += 0.08f;
        } else if (const engine::Object* const town = map->GetTownObj(townId)) {
            map->ClickTown(*town, townId);
        } else {
            // A town that is not on the map ends the command without a wait.
            co_return;
        }
        co_await EventScenario::Wait(way);
    }
};

// Chooses a battle field, and lets the markers of all battle fields fade in.
struct EventCmd334 final : EventCmdBase {
    COMMAND(EventCmd334, 334, "TownIconFade", battleFieldId)
    int battleFieldId = 0;
    engine::Routine Run() override {
        const Map map = OpenMap();
        const engine::Object* const chosen = map ? map->GetTownObj(battleFieldId) : nullptr;
        if (!chosen) co_return;
        std::vector<engine::Ref<engine::Object>> markers;
        // Fields without an object on the map are skipped, so the list holds only what can be
        // faded.
        for (const BattleField& field : Rows<BattleField>())
            if (engine::Object* const marker = map->GetTownObj(field.id)) markers.emplace_back(marker);
        // The markers must be invisible before the field is chosen, so that they don't show during
        // the wait that follows.
        for (const auto& marker : markers) engine::SetAlpha(*marker, 0);
        map->ClickBattleField(*chosen, battleFieldId, false);
        co_await EventScenario::Wait(0.8f);
        // A marker may have gone during the wait, hence the test. The fades take a second and are
        // not awaited, so the next command starts while they run.
        for (const auto& marker : markers)
            if (marker) engine::Tween::AlphaTo(*marker, 1, {.time = 1});
    }
};

// The story takes a town from the player.
struct EventCmd825 final : EventCmdBase {
    COMMAND(EventCmd825, 825, "LoseTown", townId)
    int townId = 0;
    engine::Routine Run() override {
        const Reply reply =
            co_await HttpRequest::SendAndWait("/battle/loseTownByEvent", {{"townId", townId}});
        // The server decides first. If it refuses, the command counts as failed and the town keeps
        // its look on the map.
        if (!reply.success()) {
            Fail();
            co_return;
        }
        WorldMapController* const map = WorldMapController::instance();
        const engine::Ref<engine::Object> town = map ? map->GetTownObj(townId) : nullptr;
        // In a scene without the map, or for a town not on it, the loss stands and only its
        // display is left out.
        if (!town) co_return;
        map->UpdateTaxIcons(town);
        LookAt(town->position().xy(), 0, 0.3f);
        // The wait outlasts the camera's move of 0.3 seconds, so the town is in view before its
        // colour changes. It may have been removed meanwhile, so it is tested again.
        co_await EventScenario::Wait(0.5f);
        if (!town) co_return;
        engine::Object* const picture = town->Find("Img");
        // A town without a picture to dye still gets the effect.
        if (auto* const drawn = picture ? picture->Get<engine::Renderer>() : nullptr)
            WorldMapController::DyeTownColor(*drawn, WorldMapController::enemyTownColor);
        Util::InstantiateOn(PrefabsLib::townLostEffect(), town, {.preserveLocalPosition = true});
        co_await EventScenario::Wait(0.5f);
    }
};

struct EventCmd827 final : EventCmdBase {
    COMMAND(EventCmd827, 827, "SwitchLobbyMap", target)
    int target = 0;  // 0: the lobby, 1: the map
    void Do() override {
        WorldMapController* const map = WorldMapController::instance();
        if (!map) return Fail();
        // Switches only if the wrong one is showing. With the lobby on, target 1 gives true ==
        // true and switches, while target 0 gives true == false and leaves it. Any other target
        // than 0 means the map.
        if (map->isLobbyOn() == (target != 0)) map->SwitchMode();
    }
};

// Waits until the world map has shown its news; the player can touch nothing until then.
struct EventCmd828 final : EventCmdBase {
    COMMAND(EventCmd828, 828, "WaitWorldMapStandby")
    engine::Routine Run() override {
        // Unlike the commands above, this one takes the map as it is and does not open it.
        const Map map = WorldMapController::instance();
        const auto isReady = [map] {
            // A map that vanishes counts as ready, so the wait ends. So does the Lobby step once
            // the lobby itself is off, where StandBy need not follow.
            return !map || map->worldMapStep() == Step::StandBy ||
                   (map->worldMapStep() == Step::Lobby && !map->isLobbyOn());
        };
        // A map missing from the start is a failure, whereas one that goes away during the wait is
        // not.
        if (!map) {
            Fail();
            co_return;
        }
        // Returns before the block is made, so input isn't interrupted when there is nothing to
        // wait for.
        if (isReady()) co_return;
        // The block lives in the routine's frame, so it is removed when the wait ends and also
        // when the routine is destroyed halfway.
        const Block block;
        co_await engine::Until(isReady);
    }

private:
    // Blocks the player's input until the scene or the script ends, whichever comes first.
    struct Block {
        Block() : object(Util::InstantiateOnUIRoot(PrefabsLib::loadingBlock())) {}
        ~Block() {
            // The scene may have destroyed the object already, so it is tested first.
            if (object) object->Destroy();
        }
        // A copy would destroy the same object a second time and could free the input too early.
        Block(const Block&) = delete;
        engine::Ref<engine::Object> object;
    };
};

}  // namespace
