// What a player's research does to the numbers of that player's heroes. Without the player's data: nothing.
#pragma once

#include <cstdint>

struct Job;

namespace TechEffectJudgment {

int GetValue_2500002(std::uint64_t uid, int factor);                    // what a deck may cost
int GetValue_2501004(std::uint64_t uid, int energy);                    // highest energy
int GetValue_2501010(int jobType, std::uint64_t uid);                   // percent of hit points
int GetValue_2500025(std::uint64_t uid, int jobType, int baseDefense);  // defence on tiles
int GetIncreasedAtkAsTech(std::uint64_t uid, const Job& job, int atk);

}  // namespace TechEffectJudgment
