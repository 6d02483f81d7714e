/*
 * Puts the player's instances on the world map as markers, finds room for them among the towns,
 * and leads into their battles. Allocate clears the old marker, settles the position and builds a
 * new marker, whose tap runs Select. A marker is found again by its name, which is the instance's
 * id, so there is at most one for each. Instances that take a town's place also hide and show that
 * town's marker. Positions drawn at random are sent to the server.
 */
#include "world/map/world_map_instance.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/enums/shops.h"
#include "core/enums/world.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "engine/device/collider.h"
#include "net/http_request.h"
#include "player/missions/user_instance.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/event_place.h"
#include "world/map/instance_marker.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"

using engine::Vec2;
using EnumData::InstanceEntry;

namespace {

Vec2 PlaceOf(const Town& town) {
    return {static_cast<float>(town.position_X), static_cast<float>(town.position_Y)};
}

// Whether no marker stands within 50 pixels of the place. Markers are larger while the camera is far away.
bool IsFree(Vec2 place) {
    const engine::Vec3 middle = Util::GetScreenPosByPixelPos(place);
    const engine::Rect around{middle.x - 0.5f, middle.y - 0.5f, 1, 1};
    // The search only gives candidates. A box counts if its own area, moved to its object's
    // position, overlaps the small square too.
    return std::ranges::none_of(
        engine::BoxCollider::FindIn(around, "WorldMapObject"), [&](const engine::BoxCollider* box) {
            const engine::Rect own = box->Area();
            const engine::Vec3 at = box->object().position();
            return engine::Rect{at.x + own.x, at.y + own.y, own.width, own.height}.Overlaps(around);
        });
}

// Tells whether a place already suits the town: it must lie within the same distance, on both
// axes, of one of the base offsets that FindPlaceBeside starts from.
bool IsBeside(Vec2 place, const Town& town) {
    return std::ranges::any_of(ClientConst::INSTANCE_BOUND_BASE, [&](Vec2 offset) {
        const Vec2 distance = place - PlaceOf(town) - offset;
        const float most = ClientConst::INSTANCE_BOUND_X.y;
        return std::abs(distance.x) <= most && std::abs(distance.y) <= most;
    });
}
// Tries each base offset once, in random order. The extra shift is drawn once and shared by all
// tries, so if every shifted place is taken the result is empty.
std::optional<Vec2> FindPlaceBeside(const Town& town) {
    std::vector<Vec2> offsets(std::begin(ClientConst::INSTANCE_BOUND_BASE),
                              std::end(ClientConst::INSTANCE_BOUND_BASE));
    RandomGenerater::ShuffleList(offsets, true);
    const int x = RandomGenerater::Next(ClientConst::INSTANCE_BOUND_X, true);
    const int y = RandomGenerater::Next(ClientConst::INSTANCE_BOUND_Y, true);
    for (const Vec2 offset : offsets) {
        const Vec2 place = PlaceOf(town) + offset + Vec2{static_cast<float>(x), static_cast<float>(y)};
        if (IsFree(place)) return place;
    }
    return std::nullopt;
}

// Sent without waiting for a reply. The position always goes along, even when only the seen mark
// has changed.
void SetInstancePosition(const UserInstance& instance, bool isSeen = false) {
    HttpRequest::Send(
        "/instance/setInstancePosition",
        {{"instID", instance.instId}, {"posX", instance.posX}, {"posY", instance.posY}, {"seen", isSeen}});
}

}  // namespace

// The table's entry decides how the place is found. On false the instance keeps the position it
// had. The instance's own old marker must be gone before the call, or IsFree would take it for an
// obstacle.
bool WorldMapInstance::TrySetPosition(UserInstance& instance) {
    const ::Instance& row = *instance.instData;
    const auto entry = InstanceEntry{row.entry};
    // Kept to tell at the end whether the position has really changed.
    const std::pair before(instance.posX, instance.posY);
    const auto place = [&](Vec2 at) {
        instance.posX = static_cast<int>(at.x);
        instance.posY = static_cast<int>(at.y);
    };
    const auto& allTowns = Rows<Town>();
    if (entry == InstanceEntry::Fix) {
        const Vec2 own{static_cast<float>(row.x), static_cast<float>(row.y)};
        if (!IsFree(own)) return false;
        place(own);
    } else if (entry == InstanceEntry::Override) {
        // There is no test for free room, because the town's own marker stands here and will be
        // hidden.
        const Town* const town = allTowns[row.town];
        if (!town) return false;
        place(PlaceOf(*town));
    } else {
        // Bound gives the one town of the row, and Area all towns of its state. Any other entry
        // gives none, and the call then fails.
        const auto towns = allTowns.Where([&](const Town& town) {
            return entry == InstanceEntry::Bound ? town.id == row.town
                                                 : entry == InstanceEntry::Area && town.state == row.state;
        });
        const Vec2 last{static_cast<float>(instance.posX), static_cast<float>(instance.posY)};
        // A place that is still free and beside a fitting town is kept, so the marker does not
        // jump whenever it is built again.
        const bool canStay = IsFree(last) && std::ranges::any_of(towns, [&](const Town* town) {
                                 return IsBeside(last, *town);
                             });
        if (!canStay) {
            // The first town in the list with room wins; later ones are tried only when all places
            // beside it are taken.
            for (const Town* const town : towns) {
                const auto found = FindPlaceBeside(*town);
                if (!found) continue;
                place(*found);
                // A random place is reported even for an instance that is no longer new, since
                // nobody else could work it out.
                SetInstancePosition(instance);
                return true;
            }
            return false;
        }
    }
    // A new instance at (0, 0) whose row says (300, 200) is reported once; the next call finds the
    // same numbers and sends nothing.
    if (instance.isNew() && before != std::pair(instance.posX, instance.posY)) SetInstancePosition(instance);
    return true;
}

// ---- The instance's marker

static bool IsOnWorldMap(const UserInstance& instance) {
    // Instances of other event types get no marker: Allocate and Deallocate skip the map for them.
    return instance.instData->eventType == ToInt(EnumData::EventType::Tutorial);
}

engine::Object* WorldMapInstance::Find(int instanceId) {
    const WorldMapController* const map = WorldMapController::instance();
    return map && map->instances() ? map->instances()->Find(std::to_string(instanceId)) : nullptr;
}

// An instance with the entry "Override" stands in a town's place and hides the town. Another one may follow
// it there.
static void ShowOverriddenTown(int instanceId, bool isShown) {
    const WorldMapController* const map = WorldMapController::instance();
    const ::Instance* const row = Rows<Instance>()[instanceId];
    if (map && row && row->entry == ToInt(InstanceEntry::Override))
        Util::SetObjectVisible(map->GetTownObj(row->town),
                               isShown && !Mine().instances->GetInstanceOverriding(row->town));
}

// An instance is new until the player has looked at it.
static void MarkAsSeen(UserInstance& instance) {
    if (!instance.isNew()) return;
    // The value is put back after SetIsNew, so looking at an instance never changes whether its
    // marker waits for an update.
    const bool needsUpdate = instance.needUpdate;
    instance.SetIsNew(false);
    instance.needUpdate = needsUpdate;
    SetInstancePosition(instance, true);
}

// Does nothing while the camera is being dragged or when the marker is missing. The camera stops
// beside the marker to leave room for the panel, and the flag keeps news from moving it on.
void WorldMapInstance::Select(int instanceId) {
    auto* const camera = WorldMapCameraController::instance();
    WorldMapController* const map = WorldMapController::instance();
    const engine::Object* const marker = Find(instanceId);
    if (!camera || !map || !marker || camera->isPanning()) return;
    camera->ZoomAndMoveCamera(marker->position().xy() + Vec2{2.5f, 0.2f}, 1, 0.5f);
    map->isMovingCameraByClickTown = true;
    PanelAreaInfo::ShowInstance(instanceId);
    Util::SetObjectVisible(marker->Find("New"), false);
    if (const auto& instance = (*Mine().instances)[instanceId]) MarkAsSeen(*instance);
}

void WorldMapInstance::Allocate(UserInstance& instance, bool isNewInst) {
    WorldMapController* const map = WorldMapController::instance();
    if (!map || !IsOnWorldMap(instance)) return;
    // Takes the old marker away first, so that its name and its place are free for the new one.
    Deallocate(instance);
    // Deallocate has just switched the instance off. It stays active even if no place is found
    // below and no marker appears.
    instance.SetActive(true);
    if (!TrySetPosition(instance)) return;
    engine::Object* const marker = Util::InstantiateOn(PrefabsLib::worldMapInstance(), map->instances(),
                                                       {.targetName = std::to_string(instance.instId)});
    if (!marker) return;
    const Vec2 pixel{static_cast<float>(instance.posX), static_cast<float>(instance.posY)};
    marker->SetPosition(Util::GetScreenPosByPixelPos(pixel, marker->position().z));
    // The tap keeps the id rather than the instance, and looks the instance up again when it
    // comes.
    EventPlace::Show(*marker, instance.instData->name, instance.instData->prefab,
                     {marker, [id = instance.instId] { Select(id); }});
    // Comes before InstanceMarker, which may end the instance at once: hiding the town after that
    // would leave an empty place.
    ShowOverriddenTown(instance.instId, false);
    marker->GetOrAdd<InstanceMarker>()->Show(instance.instId);  // removes it at once when its time is over
    Util::SetObjectVisible(marker->Find("New"), isNewInst);
    instance.needUpdate = false;
    if (instance.instData->type == Instance::boss)
        Util::InstantiateOn(PrefabsLib::townBossAppearEffect(), marker, {.preserveLocalPosition = true});
}

// Handles only instances that replace a town. Active ones get a marker if they have none. For the
// others, isTold false hides the town early where a new instance may come, and isTold true shows
// it again.
void WorldMapInstance::CoverTowns(bool isTold) {
    UserInstances& instances = *Mine().instances;
    for (const ::Instance& row : Rows<Instance>()) {
        if (row.entry != ToInt(InstanceEntry::Override) ||
            row.eventType != ToInt(EnumData::EventType::Tutorial))
            continue;
        const auto& instance = instances[row.id];
        if (instance && instance->active()) {
            if (!Find(row.id)) Allocate(*instance, instance->isNew());
        } else if (isTold || instances.IsNewInstanceValid(row.id)) {
            ShowOverriddenTown(row.id, isTold);
        }
    }
}

// Switches the instance off whether or not it has a marker, and drops a waiting update, as nothing
// is left to redraw.
void WorldMapInstance::Deallocate(UserInstance& instance) {
    instance.SetActive(false);
    instance.needUpdate = false;
    if (IsOnWorldMap(instance)) Remove(instance.instId);
}
void WorldMapInstance::Remove(int instanceId) {
    // Destroyed at once, not later: Allocate builds a marker with the same name straight after,
    // and Find or IsFree could still meet the old one.
    if (engine::Object* const marker = Find(instanceId)) marker->DestroyNow();
    // Runs even when there was no marker, since CoverTowns may have hidden the town before the
    // instance came.
    ShowOverriddenTown(instanceId, true);
}

// ---- The way into an instance's battle

// The deck for the instance; none when the instance leads to a story scene.
static BattleDeck* BeginInstance(UserInstance& instance) {
    // Set for both ways on, the deck and the story scene.
    WorldMapControlFlow::instance().controlInstanceId = instance.instId;
    ComingBattle battle{.mode = EnumData::BattleMode::Instance,
                        .battlemapID = instance.instData->battlemap,
                        .oldInstanceStamp = instance.stamp};
    // Without a script the battle goes to the deck. With one it is prepared at once and the scene
    // changes, and the null result tells callers to show no deck.
    if (instance.instData->eventScript.empty()) return BattleDeck::Begin(std::move(battle));
    TheBattle().Prepare(std::move(battle));
    WorldMapControlFlow::ChangeScene("ScenarioMap", false);
    return nullptr;
}

// An instance whose time is over loses its marker instead of opening a deck.
void WorldMapInstance::EnterInstance(UserInstance& instance) {
    MarkAsSeen(instance);
    if (instance.isExpired()) return Deallocate(instance);
    if (!BeginInstance(instance)) return;
    if (WorldMapController* const map = WorldMapController::instance()) map->ShowBattleDeckUI(true, false);
}

// Unlike EnterInstance, this leaves an expired instance as it is, and the deck opens its own
// panel, so no world map is needed.
void WorldMapInstance::EnterRenewalInstance(UserInstance& instance) {
    MarkAsSeen(instance);
    if (instance.isExpired()) return;
    if (BattleDeck* const deck = BeginInstance(instance)) deck->ShowPanel();
}
