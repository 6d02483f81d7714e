#pragma once

#include <span>

#include "data/columns.h"

// A bond between heroes that gives its members stats and passives.
struct RelationList {
    Text name;
    int id;
    int order;             // sort key (ascending) of relations in the relation book
    int tier;              // grade of the relation, shown as that many lit marks
    int needStringCount;   // number of relation items (the item with id 3100207) spent to start the relation
    Ints unitId;           // the member heroes (Units ids)
    int unitLevel;         // level that every member must reach to complete the relation
    Ints mission;          // ids of the common missions (CommonMissions) that must be completed
    int missionStoryBook;  // when above 0: an achievement (storybook) id that must be completed as well
    Ints baseStatType;  // stats that a completed relation raises on every member, EnumData::StatType: 0 ATK
    Ints baseStatVal;   // the amount added to the stat at the same index
    Ints isBuff;        // per battle passive: non-zero marks it as a buff; index-paired with passive
    Ints passiveType;   // per battle passive: when it acts, EnumData::UnitRelationPassiveTriggerType
    Ints passiveUnitCount;  // per battle passive: members needed on the same side of the battlefield
    Ints passive;           // the battle passives: PassiveLists ids
    Text scenarioName;      // the name of the relation's story battle
    Text scenarioImage;     // picture of the story start screen, used when eventScript is set
    Text eventScript;       // event script run for the relation's story
    int battleMapId;        // battle map of the relation's battle
    Text battleImage;       // picture of the battle-map start screen, used when eventScript is empty
    Text country;
    Text desc;  // the relation's description, shown in the relation detail and on the start screens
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
