// The weekly missions of the player's guild. Features report here what the player has done; what counts goes
// to the server, where the guild's members add up.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "core/enums/items.h"
#include "core/enums/missions.h"
#include "core/json.h"
#include "engine/objects/callback.h"

struct GuildWeeklyMission;

struct GuildMission {
    struct Contribution {
        std::uint64_t userId = 0;
        int count = 0;
        DateTime updDate = DateTime::MinValue;  // of the last one
        void Read(const JsonObject& json);
    };

    void Read(const JsonObject& json);
    std::uint64_t guildId = 0;
    int missionId = 0, count = 0;
    std::string mondayOfWeek;                 // "20200309"
    std::vector<Contribution> contributions;  // the most first

    const GuildWeeklyMission* row() const;  // none for an unknown one
    bool IsComplete() const;
    int GetContributionCount(std::uint64_t userId) const;
};

namespace GuildMissions {

using Missions = std::vector<GuildMission>;

// ---- What features report

// When the server hears of it: at once, or with the next Flush.
enum class FlushType { Immediately, Manually };

// The values say what it is about: an item, a class, goods. While the week's missions aren't known, reports
// wait.
void OnUpdateMission(EnumData::GuildMissionCheckType checkType, int amount, FlushType flush,
                     std::initializer_list<int> values = {});
void Flush();

// ---- What is known of them

const Missions& thisWeek();  // in their order
const Missions& lastWeek();
bool isValid();  // thisWeek really is this week's
int CompletedCount(const Missions& missions);
DateTime mondayOfWeek();  // when this week's begin, in server time
// The one that gives a scenario a fourth stamp, if there is one.
const GuildWeeklyMission* Get4thStampMission();

inline engine::Event<> deserializeCallback, deserializeBeforeWeekMission;

// What a week's missions have brought.
struct MissionReward {
    struct Good {
        EnumData::GoodsType type{};
        int amount = 0;
    };
    struct Item {
        int id = 0, amount = 0;
    };
    int completed = 0;
    std::vector<Good> mine, guilds;
    std::vector<Item> guildItems;
    static MissionReward Read(const JsonObject& packet);
};

// Takes over what the packet of a guild's reply tells of them.
void Read(const JsonObject& packet);
void Clear();  // the player is in another guild

}  // namespace GuildMissions
