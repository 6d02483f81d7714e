// What instances count for among achievements, missions and the guild's missions.
#pragma once

struct Instance;

namespace InstanceMissions {

void CountAttempt(const Instance& instance);  // whatever its outcome
void CountVictory(const Instance& instance);

}  // namespace InstanceMissions
