// Bonuses of a player's research for the player's heroes; nothing when the player's data isn't loaded.
#pragma once

#include <cstdint>
#include <initializer_list>

struct Job;

namespace TechEffectJudgment {

int GetValue_2500002(std::uint64_t uid, int factor);                    // the highest cost of a deck
int GetValue_2501004(std::uint64_t uid, int energy);                    // the highest energy
int GetValue_2501010(int jobType, std::uint64_t uid);                   // additional hit points in percent
int GetValue_2500025(std::uint64_t uid, int jobType, int baseDefense);  // the defence on tiles
int GetIncreasedAtkAsTech(std::uint64_t uid, const Job& job, int atk);
// The effects of research in battles are in battle/rules/tech_effects.h.

bool IsNotNullUserData(std::uint64_t uid);
// The best value of technologies that don't add up.
int Best(std::uint64_t uid, std::initializer_list<int> techIds);

}  // namespace TechEffectJudgment
