/*
 * Chooses where an instance stands on the world map and reports a new choice to the server.
 * TrySetPosition decides by the entry kind of the instance: a place of its own, the place of a
 * town, or a free spot beside one of the towns that qualify. For the last kind it keeps the former
 * spot if that still fits, and otherwise tries the surroundings of town after town. The position
 * is written to the instance only on success, so a false answer leaves it as it was.
 */
#include "world/world_map_instance.h"

#include "core/client_const.h"
#include "core/coordinate_system.h"
#include "core/enums/world.h"
#include "core/random_generater.h"
#include "data/permanent_data.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "engine/collider.h"
#include "net/http_request.h"
#include "player/user_instance.h"

using engine::Vec2;
using EnumData::InstanceEntry;

namespace {

Vec2 PlaceOf(const Town& town) {
    return {static_cast<float>(town.position_X), static_cast<float>(town.position_Y)};
}

// Whether nothing stands within 50 pixels.
bool IsFree(Vec2 place) {
    const engine::Vec3 middle = Util::GetScreenPosByPixelPos(place);
    // The box begins half a unit before the middle, which centres it: a middle of (3, 2) covers
    // 2.5 to 3.5 and 1.5 to 2.5.
    return engine::BoxCollider::FindIn({middle.x - 0.5f, middle.y - 0.5f, 1, 1}, "WorldMapObject").empty();
}

// True when the place lies near one of the base offsets around the town. With a limit of 20, a
// town at (500, 300) and an offset of (100, 0), the place (615, 290) is 15 and -10 off and passes.
bool IsBeside(Vec2 place, const Town& town) {
    return std::ranges::any_of(ClientConst::INSTANCE_BOUND_BASE, [&](Vec2 offset) {
        const Vec2 distance = place - PlaceOf(town) - offset;
        const float most = ClientConst::INSTANCE_BOUND_X.y;
        return std::abs(distance.x) <= most && std::abs(distance.y) <= most;
    });
}
// Tries the base offsets in random order and takes the first free spot. One random shift is drawn
// for the whole search, so the candidates differ only in their offset. Empty when all of them are
// taken.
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

// Sends the position stored in the instance, so it must be written beforehand.
void SetInstancePosition(const UserInstance& instance) {
    HttpRequest::Send("/instance/setInstancePosition",
                      {{"instID", instance.instId}, {"posX", instance.posX}, {"posY", instance.posY}});
}

}  // namespace

bool WorldMapInstance::TrySetPosition(UserInstance& instance) {
    const ::Instance& row = *instance.instData;
    const auto entry = InstanceEntry{row.entry};
    const auto place = [&](Vec2 at) {
        instance.posX = static_cast<int>(at.x);
        instance.posY = static_cast<int>(at.y);
    };
    const auto& allTowns = PermanentData::instance().towns;
    if (entry == InstanceEntry::Fix) {
        const Vec2 own{static_cast<float>(row.x), static_cast<float>(row.y)};
        if (!IsFree(own)) return false;
        place(own);
    } else if (entry == InstanceEntry::Override) {
        // The instance takes the town's own place, so there is no test for a free spot.
        const Town* const town = allTowns[row.town];
        if (!town) return false;
        place(PlaceOf(*town));
    } else {
        // Bound admits the one town of the row, Area the towns of its state. Another entry kind
        // matches none and ends in false.
        const auto towns = allTowns.Where([&](const Town& town) {
            return entry == InstanceEntry::Bound ? town.id == row.town
                                                 : entry == InstanceEntry::Area && town.state == row.state;
        });
        const Vec2 last{static_cast<float>(instance.posX), static_cast<float>(instance.posY)};
        // Staying needs a free spot that is still beside a qualifying town. This keeps an instance
        // from jumping at each call.
        const bool canStay = IsFree(last) && std::ranges::any_of(towns, [&](const Town* town) {
                                 return IsBeside(last, *town);
                             });
        if (!canStay) {
            for (const Town* const town : towns) {
                const auto found = FindPlaceBeside(*town);
                if (!found) continue;
                place(*found);
                // A newly found spot is sent even for a known instance; returning here avoids
                // sending it a second time below.
                SetInstancePosition(instance);
                return true;
            }
            return false;
        }
    }
    // For the remaining cases the server needs the position only if the instance is new.
    if (instance.isNew()) SetInstancePosition(instance);
    return true;
}

void WorldMapInstance::Allocate(UserInstance&, bool) { NOT_BUILT("instances on the world map"); }
void WorldMapInstance::Deallocate(UserInstance&) { NOT_BUILT("instances on the world map"); }
void WorldMapInstance::EnterInstance(UserInstance&) { NOT_BUILT("battles of instances"); }
void WorldMapInstance::EnterRenewalInstance(UserInstance&) { NOT_BUILT("battles of instances"); }
