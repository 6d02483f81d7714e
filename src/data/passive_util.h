// What passives are called, what they look like and what they do. Names are keys. What a passive that extends
// attacks, skills, items or effects goes by, its value decides. Without a row all is empty.
#pragma once

#include "core/enums/skills.h"
#include "core/texts/localized_text.h"
#include "data/columns.h"

struct ArenaPassiveList;
struct Passive;

namespace Util {

Text GetPassiveName(const Passive* passive, int val);
Text GetPassiveName(int passiveId, int val);
Text GetPassiveDesc(const Passive* passive, int val);  // a format with the places that are told below
Text GetPassiveDesc(int passiveId, int val);
Text GetPassiveIcon(const Passive* passive, int val);
Text GetPassiveIcon(int passiveId, int val);

// A passive as somebody has it.
struct PassiveInUse {
    int passiveId = 0, val = 0;
    int triggerRateValue = 0;                    // percent
    int conditionVal1 = -1, conditionVal2 = -1;  // Conditions ids less 2100000
    bool isOfTreasure = false;
};
PassiveInUse InUse(const ArenaPassiveList& entry);
// What it does: its value, tile, rate and conditions in their places. As a handicap, it is red below 0.
LocalizedText GetPassiveDesc(const PassiveInUse& passive, bool useShortDesc = false,
                             bool showHandicap = false);

// Of an entry of PassiveLists. One that isn't there is logged.
Text GetPassiveNameByList(int passiveListId);
LocalizedText GetPassiveDescByList(int passiveListId, bool useShortDesc = false);
std::string_view GetPassiveType(int passiveListId);

std::string_view GetPassiveTypeString(EnumData::PassiveType type);  // empty for conditional ones
std::string_view GetPassiveBaseStatString(EnumData::PassiveBaseStat statType);

// Where heroes get it, from 0; -1 for nowhere: the first job level of a class that has it, and the level and
// job level at which a hero can learn it.
int GetMinJobLvToGetPassive(int passiveId, int jobTypeId);
int GetPassiveNeedLv(int passiveId, int unitId);
int GetPassiveNeedJobLv(int passiveId, int unitId);

int GetPassivePointExchangeGold(int lackPoint);

}  // namespace Util
