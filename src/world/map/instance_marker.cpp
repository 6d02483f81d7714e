/*
 * Sets up an instance's marker once, then keeps its time label current through a central timer if
 * the instance has a time limit. The timer's tick also notices when the instance has gone or
 * expired, and has WorldMapInstance clear it away.
 */
#include "world/map/instance_marker.h"

#include "core/central_timer.h"
#include "core/enums/world.h"
#include "data/tables/instances.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"
#include "world/map/town_widgets.h"
#include "world/map/world_map_instance.h"

COMPONENT(InstanceMarker)

void InstanceMarker::Show(int instanceId) {
    m_instance = instanceId;
    const MyUserData& mine = Mine();
    // The instance must be among the player's when this is called, as its row is read at once.
    const Instance& row = *(*mine.instances)[instanceId]->instData;
    const bool isCapital =
        row.entry == ToInt(EnumData::InstanceEntry::Override) && row.town == mine.towns->GetCapitalTownId();
    Util::SetObjectVisible(object().Find("Capital"), isCapital);
    Util::SetObjectVisible(object().Find("Time"), row.expire >= 1);
    // An expire below 1 stands for no time limit: the label is hidden and no timer is needed.
    if (row.expire < 1) return;
    CentralTimer::instance().AddTimer(1, {this, &InstanceMarker::Tick});
    // The first tick is made by hand, so the label has its text before the timer first fires.
    Tick();
}

void InstanceMarker::Tick() {
    // The instance is looked up by id at each tick instead of being kept, because it can vanish
    // between two ticks.
    const auto instance = (*Mine().instances)[m_instance];
    if (!instance) return WorldMapInstance::Remove(m_instance);
    MapLabel::Show(object().Find("Time"), instance->remainedTimeString(), {1, 1, 1});
    if (instance->isExpired()) WorldMapInstance::Deallocate(*instance);
}
