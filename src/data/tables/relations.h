#pragma once

#include <span>

#include "data/table.h"

// A bond between heroes that gives its members stats and passives.
struct RelationList {
    Text name;
    int id;
    int order;
    int tier;               // number of lit marks
    int needStringCount;    // how many items 3100207 it takes to begin the relation
    Ints unitId;            // the member heroes (Units ids)
    int unitLevel;          // level that each member needs
    Ints mission;           // CommonMissions ids, which must all be complete
    int missionStoryBook;   // an achievement; 0: none
    Ints baseStatType;      // EnumData::StatType, for each member
    Ints baseStatVal;       // value of each stat in baseStatType
    Ints isBuff;            // for each passive: 1 when it is good for its unit
    Ints passiveType;       // EnumData::UnitRelationPassiveTriggerType of each passive
    Ints passiveUnitCount;  // per battle passive: members needed on the same side of the battlefield
    Ints passive;           // the battle passives: PassiveLists ids
    Text scenarioName;
    Text scenarioImage;  // shown when the relation has a story
    Text eventScript;
    int battleMapId;   // battle map of the relation's battle
    Text battleImage;  // shown when the relation has no story
    Text country;
    Text desc;
    COLUMNS(name, id, order, tier, needStringCount, unitId, unitLevel, mission, missionStoryBook,
            baseStatType, baseStatVal, isBuff, passiveType, passiveUnitCount, passive, scenarioName,
            scenarioImage, eventScript, battleMapId, battleImage, country, desc)
};

struct RelationMission {
    int id, checkType, checkDetail, checkCompare, checkVal, quick, quickDetail;
    Text desc;
    COLUMNS(id, checkType, checkDetail, checkCompare, checkVal, quick, quickDetail, desc)
};

namespace PermanentDataUtil {

bool IsOpenRelation(const RelationList& relation);  // in this build's country
// The relations that a unit belongs to, in their order.
std::span<const RelationList* const> GetRelationList(int unitId);
bool IsRelationUnit(int unitId);
bool IsRelationUnit(int unitId, int relationId);

}  // namespace PermanentDataUtil
