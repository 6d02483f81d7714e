/*
 * Decides whether a mission opens for a save flag's value, and picks missions from the table by
 * the events that count for them or by category.
 */
#include "data/tables/missions.h"

#include "core/enums/signs.h"

bool PermanentDataUtil::CheckCondition(const CommonMission& mission, int flagValue) {
    // The mission's value is the left operand; swapping the two would turn greater and less
    // around.
    return EnumData::CheckCompare(mission.checkFlagVal, flagValue,
                                  EnumData::CompareSign(mission.checkCompare));
}

std::vector<const CommonMission*> PermanentDataUtil::GetCommonMissions(
    EnumData::CommonMissionCheckType checkType) {
    return Rows<CommonMission>().Where(
        [&](const CommonMission& mission) { return mission.checkType == ToInt(checkType); });
}

std::vector<const CommonMission*> PermanentDataUtil::GetCommonMissionByType(
    EnumData::CommonMissionType missionType) {
    return Rows<CommonMission>().Where(
        [&](const CommonMission& mission) { return mission.category == ToInt(missionType); });
}
