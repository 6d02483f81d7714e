// Names, icons and descriptions of passives. Names are keys. For a passive that extends attacks, skills,
// items or effects, its value decides. An unknown passive has empty texts.
#pragma once

#include "core/enums/skills.h"
#include "core/texts/localized_text.h"
#include "data/columns.h"

struct ArenaPassiveList;
struct Passive;

namespace Util {

Text GetPassiveName(const Passive* passive, int val);
Text GetPassiveName(int passiveId, int val);
// a format with places for the value, tile, rate and conditions
Text GetPassiveDesc(const Passive* passive, int val);
Text GetPassiveDesc(int passiveId, int val);
Text GetPassiveIcon(const Passive* passive, int val);
Text GetPassiveIcon(int passiveId, int val);

// A passive with the numbers of its owner.
struct PassiveInUse {
    int passiveId = 0, val = 0;
    int triggerRateValue = 0;                    // percent
    int conditionVal1 = -1, conditionVal2 = -1;  // Conditions ids less 2100000
    bool isOfTreasure = false;
};
PassiveInUse InUse(const ArenaPassiveList& entry);
// The description of a passive, with its value, tile, rate and conditions in their places. With showHandicap,
// a value below 0 is red.
LocalizedText GetPassiveDesc(const PassiveInUse& passive, bool useShortDesc = false,
                             bool showHandicap = false);

// The texts of a PassiveLists row. A missing row is logged.
Text GetPassiveNameByList(int passiveListId);
LocalizedText GetPassiveDescByList(int passiveListId, bool useShortDesc = false);
std::string_view GetPassiveType(int passiveListId);

std::string_view GetPassiveTypeString(EnumData::PassiveType type);  // empty for conditional ones
std::string_view GetPassiveBaseStatString(EnumData::PassiveBaseStat statType);

// Where heroes get a passive, counted from 0; -1 for nowhere: the first job level of a class that has it, and
// the level and job level at which a hero can learn it.
int GetMinJobLvToGetPassive(int passiveId, int jobTypeId);
int GetPassiveNeedLv(int passiveId, int unitId);
int GetPassiveNeedJobLv(int passiveId, int unitId);

int GetPassivePointExchangeGold(int lackPoint);

}  // namespace Util
