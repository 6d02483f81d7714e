#pragma once

#include <vector>

#include "core/enums/missions.h"
#include "data/columns.h"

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
    int count;         // the mission's number: heroes, duels, units or cost, by kind
    int limitTurn;     // turns within which the mission must be fulfilled
    COLUMNS(id, mission, unitId01, unitId02, unitId03, forceType, jobType, treasureType, count, limitTurn)
};

// A mission outside of battles.
struct CommonMission {
    Text name;  // title of the mission, a localisation key shown on every mission screen
    int id;
    Text icon;         // sprite name in the atlas "Mission/Mission"
    int category;      // mission kind, EnumData::CommonMissionType
    int subcategory;   // the mission panel tab the row is listed under
    int order;         // sort key: lists of missions are sorted by ascending order
    int minRank;       // lowest player level at which the mission is offered
    int maxRank;       // highest player level of the mission's window
    int checkFlag;     // save flag id (table SaveFlags) of the opening condition; 0 means no condition
    int checkFlagVal;  // what the flag is compared with
    int checkCompare;  // comparison of the opening condition, EnumData::CompareSign
    int saveFlag, saveFlagVal, difficulty;
    int checkType;  // the game event that counts toward the mission, EnumData::CommonMissionCheckType
    int checkVal;   // parameter that a counted event must match, by check type
    int countVal;   // target
    int rate;
    int quick;          // shortcut of the mission's "move" button, EnumData::ShortCutType (0 to 43)
    int quickdetail;    // argument of the shortcut
    int checkTutorId1;  // tutorial UI id (table TutorialUIs) that can block the shortcut
    int type0;          // EnumData::RewardType of reward0; read only by the main mission panel
    int reward0;        // reward id of the mission (a Rewards id for kind Normal)
    Text desc;          // a format text; {0} is replaced by countVal
    Text summary;       // short text shown on the entries of the epic chain list
    int enableClassic;  // 1: events count also while the scenario classic mode is on
    int country;
    COLUMNS(name, id, icon, category, subcategory, order, minRank, maxRank, checkFlag, checkFlagVal,
            checkCompare, saveFlag, saveFlagVal, difficulty, checkType, checkVal, countVal, rate, quick,
            quickdetail, checkTutorId1, type0, reward0, desc, summary, enableClassic, country)
};

// A tab of the mission panel.
struct CommonMissiontitle {
    Text name;  // tab and page title
    int id;
    int category;  // EnumData::CommonMissionType of the missions the tab lists
    Text desc;     // page subtitle
    COLUMNS(name, id, category, desc)
};

// An achievement; those of one group are the steps of one.
struct Achievement {
    Text name;  // the title
    int id;
    int group;  // steps of one achievement share it
    Text icon;  // sprite name of the icon, in the atlas "Mission/Mission"
    int isStack;
    int isHidden;  // 1: not described until it is met
    int category;  // EnumData::AchievementCategory
    int checkId;
    int checkType;      // the game event that counts toward the achievement, EnumData::AchievementCheckType
    int checkVal;       // parameter that a counted event must match
    int countVal;       // target
    int type0;          // reward kind of reward0 (EnumData::RewardType)
    int reward0;        // reward id
    Text desc;          // a format text; {0} is replaced by countVal
    Texts gpgsId;       // achievement ids of the phone platform's game services, one per zone position
    int enableClassic;  // 0: events do not count while the scenario classic mode is on
    int country;
    int showToast;  // not 0: when a record becomes complete its id is queued for the completion notice
    COLUMNS(name, id, group, icon, isStack, isHidden, category, checkId, checkType, checkVal, countVal, type0,
            reward0, desc, gpgsId, enableClassic, country, showToast)
};

namespace PermanentDataUtil {

std::vector<const CommonMission*> GetCommonMissions(EnumData::CommonMissionCheckType checkType);
std::vector<const CommonMission*> GetCommonMissionByType(EnumData::CommonMissionType missionType);

}  // namespace PermanentDataUtil
