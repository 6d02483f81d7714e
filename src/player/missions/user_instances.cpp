/*
 * Sorts the player's instances into lists for the screens and finds out which others may open. The
 * lists filter the known records by event type, flags and times. For the rest, each Instances row
 * is tested against a snapshot of the player, built once for a whole scan. CheckInstances sends
 * the ids found to the server; nothing here opens an instance by itself.
 */
#include "player/missions/user_instances.h"

#include "core/build.h"
#include "core/enums/shops.h"
#include "core/enums/world.h"
#include "core/game_time.h"
#include "data/tables/instances.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/goods/user_items.h"
#include "player/land/user_states.h"
#include "player/land/user_towns.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_trees.h"
#include "player/units/user_units.h"
#include "player/user_data.h"

PLAYER_PART(UserInstances)

using EnumData::EventType;

namespace {

bool IsOf(const UserInstance& instance, EventType eventType) {
    return instance.instData->eventType == ToInt(eventType);
}
// Only tutorial instances are on the world map.
bool IsOnWorldMap(const UserInstance& instance) { return IsOf(instance, EventType::Tutorial); }
bool IsActiveAndSeen(const UserInstance& instance) { return instance.active() && !instance.isNew(); }
// The closed instance stays listed only as long as needUpdate is set, so whoever clears that flag
// must have taken it off the map before.
bool IsRemoved(const UserInstance& instance) { return !instance.active() && instance.needUpdate; }

// Gathers what the conditions of an instance may ask about. Numbers such as level and silver are
// copied now, while flags, towns, heroes and items are looked up when a condition asks for them.
InstanceSeeker Player() {
    const MyUserData& mine = Mine();
    InstanceSeeker player;
    player.level = mine.info->level();
    player.vipLevel = mine.info->vipLevel();
    player.unitCount = mine.units->size();
    player.openTreeCount =
        mine.unitTrees->Count([](const auto& tree) { return tree.status >= UnitTreeStatus::unlocked; });
    player.food = mine.info->food();
    player.silver = mine.info->silver();
    player.gold = mine.info->gold;
    player.stamps = mine.info->stamp();
    player.today = Util::CalcDayOfWeek(ServerTime::Now());
    player.saveFlag = [&mine](int flagId) {
        const auto& flag = (*mine.saveflags)[flagId];
        // A flag that was never saved gives nullopt, which differs from a saved 0.
        return flag ? std::optional(flag->saveValue) : std::nullopt;
    };
    player.townsOfState = [&mine](int stateId) {
        const auto& state = (*mine.states)[stateId];
        // A state without a record gives the default StateTowns instead of failing.
        if (!state) return InstanceSeeker::StateTowns();
        return InstanceSeeker::StateTowns{state->conqueredCount(), state->notConqueredCount(),
                                          state->isConquered};
    };
    player.ownsUnit = [&mine](int id) { return mine.units->GetUserUnitFromID(id) != nullptr; };
    player.hasItem = [&mine](int id) { return mine.items->HasItemByItemId(id); };
    player.ownsCloud = Util::IsValidCloud;
    return player;
}

}  // namespace

// ---- Known instances

UserInstances::List UserInstances::GetActiveUserInstances() const { return Where(IsActiveAndSeen); }
UserInstances::List UserInstances::GetRemovedUserInstances() const { return Where(IsRemoved); }
UserInstances::List UserInstances::GetWorldmapNewUserInstances() const {
    return Where([](const UserInstance& each) { return IsOnWorldMap(each) && each.isNew(); });
}
UserInstances::List UserInstances::GetWorldmapActiveUserInstances() const {
    return Where([](const UserInstance& each) { return IsOnWorldMap(each) && IsActiveAndSeen(each); });
}
UserInstances::List UserInstances::GetWorldmapRemovedUserInstances() const {
    return Where([](const UserInstance& each) { return IsOnWorldMap(each) && IsRemoved(each); });
}
UserInstances::List UserInstances::GetSpecialUserInstances() const {
    // Instances not seen yet are included here, unlike in GetActiveUserInstances.
    return Where([](const UserInstance& each) {
        return IsOf(each, EventType::Special) && each.active() && each.instData->canRepeat != 1;
    });
}
UserInstances::List UserInstances::GetLimitedUserInstances(bool ignorePackman) const {
    return Where([&](const UserInstance& each) {
        // An instance with a valid period is listed throughout it, even while it isn't active.
        // Without a period it has to be active. In both cases it drops out once its expire time
        // has passed or if the country doesn't offer it.
        return IsOf(each, EventType::Limited) &&
               (each.active() || (each.hasTimeLimit && each.isDateValid())) && !each.isExpired() &&
               !(ignorePackman && each.instData->type == Instance::pedlar) &&
               Util::OpenedContentByCountryCode(each.instData->country);
    });
}
// Automatic runs leave out instances with a story, which would wait for the player.
UserInstances::Pointer UserInstances::GetAvailableInstanceOfState(int stateId) const {
    // Being open isn't enough: with a limit of 3 battles a day, an instance already fought 3 times
    // is passed over.
    const List available = Where([&](const UserInstance& each) {
        return IsOf(each, EventType::Normal) && each.instData->state == stateId && each.active() &&
               each.dayCnt < each.instData->dayCnt && each.instData->eventScript.empty();
    });
    // The lowest idxAuto wins, and among equal ones the first in the list. The result is null when
    // nothing can be played.
    const auto first =
        std::ranges::min_element(available, {}, [](const Pointer& each) { return each->instData->idxAuto; });
    return first == available.end() ? nullptr : *first;
}
bool UserInstances::IsOnCoolTimeOnPedlarInstance() const {
    return Any([](const UserInstance& each) {
        return each.instData->type == Instance::pedlar && each.isOnCoolTime();
    });
}
// Only open tutorial instances can stand in for a town. Once such an instance closes, the town is
// no longer overridden.
const UserInstances::Pointer& UserInstances::GetInstanceOverriding(int townId) const {
    return First([&](const UserInstance& each) {
        return IsOnWorldMap(each) && each.active() && each.instData->town == townId &&
               each.instData->entry == ToInt(EnumData::InstanceEntry::Override);
    });
}

// ---- Instances that may open

bool UserInstances::IsNewInstanceValid(const Instance& instance, const InstanceSeeker& player,
                                       const InstanceRows& endingCoolTimes) {
    // The player may have no record of the instance yet, in which case there is no cool time to
    // check.
    const Pointer& record = (*this)[instance.id];
    if (!Util::OpenedContentByCountryCode(instance.country)) return false;
    if (record && record->isOnCoolTime()) {
        // This check changes data: a record still on its cool time is marked as closed, and if it
        // was active, needUpdate is set too. That is why the methods that look for ids aren't
        // const.
        record->SetActive(false);
        return false;
    }
    return PermanentDataUtil::CanAppear(instance, player, endingCoolTimes);
}
// An id without a row is not valid. Each call builds a new snapshot of the player, so scans over
// many rows use the private overload instead.
bool UserInstances::IsNewInstanceValid(int instID) {
    const Instance* const instance = Rows<Instance>()[instID];
    return instance && IsNewInstanceValid(*instance, Player());
}

// Instances that are already open are taken without testing their conditions again, so one stays
// in the list even if the player no longer meets them. Ids come in the order of the rows.
template <class Matches>
UserInstances::Ids UserInstances::GetOpenOrValidIDs(Matches matches) {
    const InstanceSeeker player = Player();
    Ids ids;
    for (const Instance& instance : Rows<Instance>())
        if (matches(EventType{instance.eventType}) &&
            (IsActive(instance.id) || IsNewInstanceValid(instance, player)))
            ids.push_back(instance.id);
    return ids;
}
UserInstances::Ids UserInstances::GetIDsOnWorldMap() {
    return GetOpenOrValidIDs(
        [](EventType type) { return type == EventType::Tutorial || type == EventType::Limited; });
}
UserInstances::Ids UserInstances::GetIDsOnInstance() {
    return GetOpenOrValidIDs([](EventType type) { return type != EventType::Tutorial; });
}
// With forcibly, the test is skipped altogether, including country and cool time, and so is its
// effect on the record. Open instances are left out either way.
UserInstances::Ids UserInstances::GetNewInstanceIDs(int type, bool forcibly) {
    const InstanceSeeker player = Player();
    Ids ids;
    for (const Instance& instance : Rows<Instance>())
        if (instance.type == type && !IsActive(instance.id) &&
            (forcibly || IsNewInstanceValid(instance, player)))
            ids.push_back(instance.id);
    return ids;
}

// Takes the ids by value because it adds to them before sending.
engine::RoutineOf<Reply> UserInstances::CheckInstances(Ids newInstIDs, bool forcibly) {
    const auto& instances = Rows<Instance>();
    InstanceRows endingCoolTimes;
    // These cool times are over, but their save flags don't show it yet.
    for (const Pointer& each : *this)
        if (each->NeedToUpdateCoolTimeFlag()) endingCoolTimes.push_back(each->instData);
    // Other instances may depend on those flags, so the rows are searched again with the ended
    // cool times taken into account. Without any, the search is skipped and just the given ids are
    // sent. The find keeps an id that the caller has already passed from being added twice.
    if (!endingCoolTimes.empty()) {
        const InstanceSeeker player = Player();
        for (const Instance& instance : instances)
            if (std::ranges::find(newInstIDs, instance.id) == newInstIDs.end() && !IsActive(instance.id) &&
                IsNewInstanceValid(instance, player, endingCoolTimes))
                newInstIDs.push_back(instance.id);
    }

    // The server takes the lists as texts. Instances in regions that the player doesn't know are left out.
    const auto text = [](const InstanceRows& rows) {
        JsonWriter writer;
        writer.BeginArray();
        for (const Instance* const row : rows)
            if (row->cloud < 1 || Util::IsValidCloud(row->cloud)) writer.Write(row->id);
        writer.EndArray();
        return writer.text();
    };
    InstanceRows opening;
    // Ids without a row are dropped. The request goes out even if both lists end up empty.
    for (const int id : newInstIDs)
        if (const Instance* const row = instances[id]) opening.push_back(row);
    return HttpRequest::SendAndWait(
        "/instance/checkInstances",
        {{"newInsts", text(opening)}, {"cooltimeInsts", text(endingCoolTimes)}, {"forcibly", forcibly}});
}
