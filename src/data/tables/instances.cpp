#include "data/tables/instances.h"

#include "core/enums/shops.h"
#include "core/game_time.h"
#include "data/derived.h"
#include "data/permanent_data.h"

namespace {

RowGroups<Instance> InstancesOf(EnumData::EventType eventType, int Instance::*column) {
    RowGroups<Instance> groups;
    for (const Instance& instance : PermanentData::instance().instances)
        if (instance.eventType == ToInt(eventType)) groups.Add(instance.*column, instance);
    return groups;
}

}  // namespace

std::span<const Instance* const> PermanentDataUtil::GetNormalInstancesByStateId(int stateId) {
    static Derived byState([] {
        auto groups = InstancesOf(EnumData::EventType::Normal, &Instance::state);
        groups.SortBy(&Instance::idxAuto);
        return groups;
    });
    return (*byState)[stateId];
}

std::span<const Instance* const> PermanentDataUtil::GetSpecialIntancesByType(int type) {
    static Derived byCategory(
        [] { return InstancesOf(EnumData::EventType::Special, &Instance::specialType); });
    return (*byCategory)[type];
}

bool PermanentDataUtil::CheckInstanceWeekday(const Instance& inst, DayOfWeek dayOfWeek) {
    return Util::IsValidWeekDay(dayOfWeek, inst.weekday);
}
