// The instances that have opened for the player, and those that may open now.
#pragma once

#include "engine/objects/routine.h"
#include "player/missions/user_instance.h"
#include "player/records.h"

class Reply;
struct Instance;
struct InstanceSeeker;

class UserInstances : public Records<UserInstance, int> {
public:
    using List = std::vector<Pointer>;
    using Ids = std::vector<int>;

    UserInstances() : Records("instances", "instance_id") {}

    // ---- Those that the player knows

    List GetNewUserInstances() const { return Where(&UserInstance::isNew); }
    List GetActiveUserInstances() const;   // open, and seen
    List GetRemovedUserInstances() const;  // closed, which the world map doesn't show yet
    // The same of those that stand on the world map.
    List GetWorldmapNewUserInstances() const;
    List GetWorldmapActiveUserInstances() const;
    List GetWorldmapRemovedUserInstances() const;
    List GetSpecialUserInstances() const;
    List GetLimitedUserInstances(bool ignorePackman) const;  // without the pedlar's, if so
    List GetExpeditionUserInstances() const { return Where(&UserInstance::IsAbleExpedition); }
    int GetEnableExpeditionCount() const { return Count(&UserInstance::IsAbleExpedition); }
    // The first of a state that can still be played today.
    Pointer GetAvailableInstanceOfState(int stateId) const;
    bool IsOnCoolTimeOnPedlarInstance() const;
    const Pointer& GetInstanceOverriding(int townId) const;  // that stands in a town's place on the world map

    // ---- Those of the game data that are open, or may open now. It is the server that opens them.

    Ids GetIDsOnWorldMap();
    Ids GetIDsOnInstance();
    Ids GetNewInstanceIDs(int type, bool forcibly);  // not open yet; `forcibly`: whether they may open or not
    bool IsNewInstanceValid(int instID);
    // Has the server open these, and those for which the end of other instances' cool time makes the way
    // free.
    engine::RoutineOf<Reply> CheckInstances(Ids newInstIDs, bool forcibly = false);

private:
    using Rows = std::vector<const Instance*>;
    bool IsActive(int instID) const { return (*this)[instID] && (*this)[instID]->active(); }
    bool IsNewInstanceValid(const Instance& instance, const InstanceSeeker& player,
                            const Rows& endingCoolTimes = {});
    template <class Matches>
    Ids GetOpenOrValidIDs(Matches matches);
};
