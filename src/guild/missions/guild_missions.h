// The weekly missions of the player's guild. Features report here what the player has done; progress in a
// mission goes to the server, which adds up that of all members.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "core/enums/missions.h"
#include "core/json.h"
#include "engine/objects/callback.h"
#include "player/goods/reward_info.h"

struct GuildWeeklyMission;

struct GuildMission {
    struct Contribution {
        std::uint64_t userId = 0;
        int count = 0;
        DateTime updDate = DateTime::MinValue;  // date of the latest contribution
        void Read(const JsonObject& json);
    };

    void Read(const JsonObject& json);
    std::uint64_t guildId = 0;
    int missionId = 0, count = 0;
    std::string mondayOfWeek;                 // in the form "20200309"
    std::vector<Contribution> contributions;  // the largest first

    const GuildWeeklyMission* row() const;  // none for an unknown mission
    bool IsComplete() const;
    int GetContributionCount(std::uint64_t userId) const;
};

namespace GuildMissions {

using Missions = std::vector<GuildMission>;

// ---- Reports from features

// The time at which the server hears of a report: at once, or with the next Flush.
enum class FlushType { Immediately, Manually };

// Reports what the player has done. The values name what it is about: an item, a class, goods. Reports wait
// while the week's missions aren't known.
void OnUpdateMission(EnumData::GuildMissionCheckType checkType, int amount, FlushType flush,
                     std::initializer_list<int> values = {});
void Flush();

// ---- The missions of this week and of the last one

const Missions& thisWeek();  // in the order of the screen
const Missions& lastWeek();
bool isValid();  // whether thisWeek() really is this week's
int CompletedCount(const Missions& missions);
DateTime mondayOfWeek();  // when this week's missions begin, by the game's wall clock
// The mission that gives a scenario a fourth stamp, or none.
const GuildWeeklyMission* Get4thStampMission();

inline engine::Event<> deserializeCallback, deserializeBeforeWeekMission;

// The rewards of a week's missions, each kind added up.
struct MissionReward {
    int completed = 0;
    std::vector<RewardInfo> mine, guilds;
    static MissionReward Read(const JsonObject& packet);
};

// Takes over the missions from the packet of a guild's reply.
void Read(const JsonObject& packet);
void Clear();  // for a change of the guild

}  // namespace GuildMissions
