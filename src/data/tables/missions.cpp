#include "data/tables/missions.h"

#include "core/enums/signs.h"
#include "data/permanent_data.h"

bool PermanentDataUtil::CheckCondition(const CommonMission& mission, int flagValue) {
    return EnumData::CheckCompare(mission.checkFlagVal, flagValue,
                                  EnumData::CompareSign(mission.checkCompare));
}

std::vector<const CommonMission*> PermanentDataUtil::GetCommonMissions(
    EnumData::CommonMissionCheckType checkType) {
    return Tables().commonMissions.Where(
        [&](const CommonMission& mission) { return mission.checkType == ToInt(checkType); });
}

std::vector<const CommonMission*> PermanentDataUtil::GetCommonMissionByType(
    EnumData::CommonMissionType missionType) {
    return Tables().commonMissions.Where(
        [&](const CommonMission& mission) { return mission.category == ToInt(missionType); });
}
