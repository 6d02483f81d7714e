// The rules of the war that the client works out itself: action points, cool-downs, levels. Dates are
// milliseconds since the war began, other times seconds.
#pragma once

#include <cstdint>
#include <vector>

#include "core/enums/guild_war.h"

struct GuildWarTown;
struct Item;

namespace GuildWar {

int GetPermanentDataGuildWarConst(EGuildWarConstantsId id);  // 0 when the tables lack the constant
bool IsNpcGuild(std::uint64_t guildId);                      // whether the computer plays the guild

int GetCorpsLevel(int exp);                                    // from 1
int GetCorpsSizeGrade(int militaryPower, bool isSiegeWeapon);  // 1 to 3
// The bonus of a lord's stat for a corps; the rates are percents, the second for each further level.
int CalculateCorpsStat(int baseStat, int statRate, int statRatePlus, int level);

int MostAttackers(const GuildWarTown& town);  // how many guilds can attack it

// Whether a treasure that is enhanced to this level supplies its lord's corps; and what the best of such
// treasures add to each base stat, by their levels.
bool IsSupply(const Item& treasure, int level);
int PointsOfSupplies(std::vector<int> levels);

// Rewards ids: what a town yields to its victor, and the reward for a contribution; 0: nothing.
int RewardOfTown(const GuildWarTown& town, int rewardGrade);
int RewardFor(int contribution);

struct ActionPoints {
    int current = 0, max = 0, recoveryTime = 0, recoveryAmount = 0;
    std::int64_t since = 0;  // when the running recovery period began

    ActionPoints At(std::int64_t now) const;
};

struct IActionResourceCalculated {
    bool available = false;
    std::int64_t cooldown_time = 0;  // when the running cool-down ends, or one that would begin now
    int action_point = 0;            // the points that would be left
    std::int64_t lastest_action_point_date = 0;
};
IActionResourceCalculated CalculateActionResource(std::int64_t now, std::int64_t sourceCooldownTime,
                                                  int cooldownSecs, int chargeActionPoint,
                                                  const ActionPoints& points);

// The costs of what corps do besides their functions.
struct CorpsCustomActionResource {
    int cooldownTime = 0, actionPoint = 0;
    const char* name = "";
    EFunctionCategory category = EFunctionCategory::None;
};
CorpsCustomActionResource GetCorpsCustomActionResource(ECorpsCustomActionType type);

}  // namespace GuildWar
