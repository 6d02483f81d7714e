// The instances that have opened for the player, and those that may open.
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

    // ---- Known instances

    List GetNewUserInstances() const { return Where(&UserInstance::isNew); }
    List GetActiveUserInstances() const;   // instances that are open and that the player has seen
    List GetRemovedUserInstances() const;  // closed instances that the world map still shows
    // The same lists, with only the instances on the world map.
    List GetWorldmapNewUserInstances() const;
    List GetWorldmapActiveUserInstances() const;
    List GetWorldmapRemovedUserInstances() const;
    List GetSpecialUserInstances() const;
    // ignorePackman leaves out the pedlar's instances
    List GetLimitedUserInstances(bool ignorePackman) const;
    List GetExpeditionUserInstances() const { return Where(&UserInstance::IsAbleExpedition); }
    int GetEnableExpeditionCount() const { return Count(&UserInstance::IsAbleExpedition); }
    // The first instance of a state that can still be played today.
    Pointer GetAvailableInstanceOfState(int stateId) const;
    bool IsOnCoolTimeOnPedlarInstance() const;
    // The instance that takes a town's place on the world map.
    const Pointer& GetInstanceOverriding(int townId) const;

    // ---- Ids of instances that are open or may open. Only the server opens instances

    Ids GetIDsOnWorldMap();
    Ids GetIDsOnInstance();
    // Instances that aren't open; `forcibly` includes those that may not open.
    Ids GetNewInstanceIDs(int type, bool forcibly);
    bool IsNewInstanceValid(int instID);
    // Has the server open these instances, and those that may open because another's cool time has ended.
    engine::RoutineOf<Reply> CheckInstances(Ids newInstIDs, bool forcibly = false);

private:
    using InstanceRows = std::vector<const Instance*>;
    bool IsActive(int instID) const { return (*this)[instID] && (*this)[instID]->active(); }
    bool IsNewInstanceValid(const Instance& instance, const InstanceSeeker& player,
                            const InstanceRows& endingCoolTimes = {});
    template <class Matches>
    Ids GetOpenOrValidIDs(Matches matches);
};
