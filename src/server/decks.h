// Whom a player of the local game server sends into battle.
#pragma once

#include "core/enums/battle.h"
#include "server/call.h"

// The food for those whom the request names ("unitSrls"), of which they grow tired. A story's battle costs more;
// its id is 0 for others. Answers what it was.
int PayMarch(Call& call, EnumData::BattleMode mode, int scenarioId, int modeLevel, bool isFree);

// What the client tells of those who fought ("data"). A battle only teaches, and only uses things up.
void TakeOver(Call& call, const JsonObject& data);

// Of a hero's record.
int LevelOf(const json::object& unit);
int CostOf(const json::object& unit);

// Heroes rest by and by.
constexpr int maxEnergy = 100;
int EnergyOf(const Call& call, const json::object& unit);
void SetEnergy(Call& call, ServerRecords::Key unitSrl, int energy);
