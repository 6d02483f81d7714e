// Counts instances for achievements, common missions and the guild's missions.
#pragma once

struct Instance;

namespace InstanceMissions {

void CountAttempt(const Instance& instance);  // counts whatever the battle's outcome is
void CountVictory(const Instance& instance);

}  // namespace InstanceMissions
