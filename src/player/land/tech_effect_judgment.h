// What a player's research does to the numbers of that player's heroes. Without the player's data: nothing.
#pragma once

#include <cstdint>
#include <initializer_list>

struct Job;

namespace TechEffectJudgment {

int GetValue_2500002(std::uint64_t uid, int factor);                    // what a deck may cost
int GetValue_2501004(std::uint64_t uid, int energy);                    // highest energy
int GetValue_2501010(int jobType, std::uint64_t uid);                   // percent of hit points
int GetValue_2500025(std::uint64_t uid, int jobType, int baseDefense);  // defence on tiles
int GetIncreasedAtkAsTech(std::uint64_t uid, const Job& job, int atk);
// What it does in battles stands in battle/rules/tech_effects.h.

bool IsNotNullUserData(std::uint64_t uid);
// The best of several that don't add up.
int Best(std::uint64_t uid, std::initializer_list<int> techIds);

}  // namespace TechEffectJudgment
