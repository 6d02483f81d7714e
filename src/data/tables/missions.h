#pragma once

#include <vector>

#include "core/enums/missions.h"
#include "data/table.h"

// A mission within one battle.
struct Mission {
    int id;
    int mission;       // kind of mission, EnumData::BattleMissionType
    int unitId01;      // Units id: the first hero that the mission names
    int unitId02;      // Units id: the second hero; 0 or less: none
    int unitId03;      // Units id: the third hero; 0 or less: none
    int forceType;     // the force whose units the mission counts, EnumData::ForceType
    int jobType;       // JobTypes id: the job type that the mission excludes
    int treasureType;  // an EnumData::ItemType
    int count;         // how many; the kind of mission says of what
    int limitTurn;
    COLUMNS(id, mission, unitId01, unitId02, unitId03, forceType, jobType, treasureType, count, limitTurn)
};

// A mission outside of battles.
struct CommonMission {
    Text name;
    int id;
    Text icon;         // in the atlas "Mission/Mission"
    int category;      // EnumData::CommonMissionType
    int subcategory;   // CommonMissiontitles id
    int order;         // order in lists and in the epic chain
    int minRank;       // lord level from which it is offered
    int maxRank;       // up to this level for daily and season pass missions, below it for others
    int checkFlag;     // SaveFlags id on which its opening depends; 0: none
    int checkFlagVal;  // stands on the left of the comparison with the flag
    int checkCompare;  // EnumData::CompareSign
    int saveFlag, saveFlagVal, difficulty;
    int checkType;  // the events that count, EnumData::CommonMissionCheckType
    int checkVal;   // a condition for the events, as checkType explains
    int countVal;   // the target, {0} of desc
    int rate;
    int quick;          // where its button leads, EnumData::ShortCutType; 0: it has none
    int quickdetail;    // the shop, town or other place to which quick leads
    int checkTutorId1;  // TutorialUIs id that can block the button
    int type0;          // read by the main mission panel only, others take reward0 as a Rewards id
    int reward0;
    Text desc;
    Text summary;       // short text for the epic chain
    int enableClassic;  // 1: goes on in the classic mode of scenarios
    int country;
    COLUMNS(name, id, icon, category, subcategory, order, minRank, maxRank, checkFlag, checkFlagVal,
            checkCompare, saveFlag, saveFlagVal, difficulty, checkType, checkVal, countVal, rate, quick,
            quickdetail, checkTutorId1, type0, reward0, desc, summary, enableClassic, country)
};

// A tab of the mission panel.
struct CommonMissiontitle {
    Text name;
    int id;
    int category;  // EnumData::CommonMissionType
    Text desc;
    COLUMNS(name, id, category, desc)
};

// An achievement; the rows of one group are its steps.
struct Achievement {
    Text name;
    int id;
    int group;  // steps of one achievement share it
    Text icon;  // in the atlas "Mission/Mission"
    int isStack;
    int isHidden;  // 1: not described until it is met
    int category;  // EnumData::AchievementCategory
    int checkId;
    int checkType;  // the events that count, EnumData::AchievementCheckType
    int checkVal;   // a condition for the events, as checkType explains
    int countVal;   // the target, {0} of desc
    int type0, reward0;
    Text desc;
    Texts gpgsId;       // the achievement's id at the phone's game services, by Util::GetCountryCodeIndex
    int enableClassic;  // 0: rests in the classic mode of scenarios
    int country;
    int showToast;  // not 0: the player is told when it is reached
    COLUMNS(name, id, group, icon, isStack, isHidden, category, checkId, checkType, checkVal, countVal, type0,
            reward0, desc, gpgsId, enableClassic, country, showToast)
};

namespace PermanentDataUtil {

// Whether the mission opens for a player whose save flag `checkFlag` has this value.
bool CheckCondition(const CommonMission& mission, int flagValue);

std::vector<const CommonMission*> GetCommonMissions(EnumData::CommonMissionCheckType checkType);
std::vector<const CommonMission*> GetCommonMissionByType(EnumData::CommonMissionType missionType);

}  // namespace PermanentDataUtil
