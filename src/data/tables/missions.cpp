#include "data/tables/missions.h"

#include "data/permanent_data.h"

std::vector<const CommonMission*> PermanentDataUtil::GetCommonMissions(
    EnumData::CommonMissionCheckType checkType) {
    return PermanentData::instance().commonMissions.Where(
        [&](const CommonMission& mission) { return mission.checkType == ToInt(checkType); });
}

std::vector<const CommonMission*> PermanentDataUtil::GetCommonMissionByType(
    EnumData::CommonMissionType missionType) {
    return PermanentData::instance().commonMissions.Where(
        [&](const CommonMission& mission) { return mission.category == ToInt(missionType); });
}
