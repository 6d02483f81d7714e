/*
 * Matches what the player did against the guild's weekly missions and sends the progress to the
 * server. A report goes through OnUpdateMission to Count, which adds it to the waiting counts, and
 * Flush starts Send to post them. While the missions are unknown, reports are held and Fetch asks
 * for the missions, then counts what was held. Read takes over the server's lists and lets Restore
 * count again what the device had stored. All of this shares `state`, where at most one Fetch and
 * one Send run at a time.
 */
#include "guild/missions/guild_missions.h"

#include <charconv>

#include "core/battle/scene_data_pipe.h"
#include "core/enums/signs.h"
#include "core/game_time.h"
#include "data/tables/guilds.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "guild/guild_manager.h"
#include "net/server_time.h"

using Type = EnumData::GuildMissionCheckType;

// ---- Missions

void GuildMission::Contribution::Read(const JsonObject& json) {
    json.Read("user_id", userId);
    json.Read("count", count);
    json.Read("upd_date", updDate);
}

void GuildMission::Read(const JsonObject& json) {
    json.Read("guild_id", guildId);
    json.Read("mission_id", missionId);
    json.Read("count", count);
    json.Read("mondayOfWeek", mondayOfWeek);
}

const GuildWeeklyMission* GuildMission::row() const { return Rows<GuildWeeklyMission>()[missionId]; }
// A mission whose row is unknown has no target and counts as incomplete.
bool GuildMission::IsComplete() const { return row() && count >= row()->countVal; }
int GuildMission::GetContributionCount(std::uint64_t userId) const {
    const auto mine = std::ranges::find(contributions, userId, &Contribution::userId);
    return mine == contributions.end() ? 0 : mine->count;
}

namespace GuildMissions {
namespace {

// One call of OnUpdateMission, kept whole so that it can be matched later against missions that
// aren't known yet.
struct Report {
    Type checkType;
    int amount;
    std::vector<int> values;
};

// Add merges by mission, so state.counted holds at most one entry for each.
struct Counted {
    int missionId, count;
};

struct State {
    Missions thisWeek, lastWeek;
    std::vector<Report> held;      // reports that wait until the week's missions are known
    std::vector<Counted> counted;  // counts that wait until they are sent
    engine::RoutineHandle fetching, sending;
} state;

// Progress of a mission to which each member can add once is stored until the server has it: "5,9,200309" are
// the values and the day in the game's zone, where weeks begin.
std::string KeyOf(int missionId) {
    // The player's uid is part of the key, so players who share a device don't take over each
    // other's progress.
    return "GuildMission_" + std::to_string(GuildManager::myInfo() ? GuildManager::myInfo()->uid : 0) + '_' +
           std::to_string(missionId);
}
// Without values the text is just the day, such as "200309", which Restore can read as well.
void Remember(int missionId, const std::vector<int>& values) {
    std::string text;
    for (const int value : values) text += std::to_string(value) + ',';
    engine::Stored().SetText(KeyOf(missionId), text + Util::GetGMTTime(ServerTime::Now()).ToString("yyMMdd"));
}

bool Matches(const GuildWeeklyMission& row, const std::vector<int>& values) {
    // A row without conditions matches anything, and so does a report whose number of values
    // differs from the row's.
    if (row.checkVal.empty() || values.size() != static_cast<std::size_t>(row.checkVal.size())) return true;
    // A 0 in checkVal leaves its place unchecked. With checkVal {0, 3} and values {7, 3}, the 7 is
    // ignored and the second pair is compared by the sign in checkCompare[1].
    for (int i = 0; i < static_cast<int>(values.size()); ++i)
        if (row.checkVal[i] != 0 &&
            !EnumData::CheckCompare(values[static_cast<std::size_t>(i)], row.checkVal[i],
                                    EnumData::CompareSign{row.checkCompare[i]}))
            return false;
    return true;
}

void Add(const Counted& more) {
    const auto counted = std::ranges::find(state.counted, more.missionId, &Counted::missionId);
    if (counted != state.counted.end())
        counted->count += more.count;
    else
        state.counted.push_back(more);
}

// Counts a report for all missions that match it. Returns whether there are any.
bool Count(const Report& report, bool isRemembered = false) {
    // Needs myInfo(), so callers make sure that the player's own entry is there. One report can
    // count for several missions.
    bool matches = false;
    const std::uint64_t me = GuildManager::myInfo()->uid;
    for (const GuildMission& mission : state.thisWeek) {
        const GuildWeeklyMission* const row = mission.row();
        if (!row || row->checkType != ToInt(report.checkType)) continue;
        if (row->enableClassic == 0 && TheBattle().isScenarioClassicMode()) continue;
        // A maxCount of 0 means no limit. Otherwise the player's contribution, as last told by the
        // server, is held against it.
        if (row->maxCount != 0 && mission.GetContributionCount(me) >= row->maxCount) continue;
        if (!Matches(*row, report.values)) continue;
        // A restored report isn't stored again, as that would replace the day on which it was done
        // with today.
        if (row->maxCount == 1 && !isRemembered) Remember(row->id, report.values);
        matches = true;
        // A complete mission still makes the result true, but adds nothing to send.
        if (!mission.IsComplete()) Add({row->id, report.amount});
    }
    return matches;
}

// Sends what was counted. Counts that arrive meanwhile go with the next request, as do those that got no
// answer.
engine::Routine Send() {
    // Looks again after each request, since reports may have come in during the wait. Leaving the
    // guild ends the loop.
    while (!state.counted.empty() && GuildManager::isGuildMember()) {
        json::array infos;
        // Emptied before the wait, so that new counts gather in a fresh list and aren't mixed with
        // those on their way.
        const auto sent = std::exchange(state.counted, {});
        for (const Counted& counted : sent)
            infos.push_back({{"mission_id", counted.missionId}, {"count", counted.count}});
        const Reply reply = co_await GuildManager::SendHttpRequest(
            "/guild/update_mission", {{"guildId", GuildManager::myGuildId()}, {"missionUpdateInfos", infos}},
            {.showNetworkIndicator = false});
        // Without an answer the counts go back and merge with newer ones: 2 sent and 1 new make 3.
        // They wait for the next Flush instead of being tried at once.
        if (!reply) {
            std::ranges::for_each(sent, Add);
            co_return;
        }
        // Counts that the server refuses aren't put back, but their stored entries stay, and
        // Restore may count them again.
        if (!reply.success()) continue;
        for (const json::value& info : infos)
            engine::Stored().DeleteKey(KeyOf(JsonObject(info).Get("mission_id", 0)));
    }
}

// Asks for the week's missions. A player who has only asked to join may be a member by now.
engine::Routine Fetch() {
    if (GuildManager::isApplicant()) co_await GuildManager::RequestMe(false);
    // The pause doubles up to a minute: 3, 6, 12, 24, 48 and then 60 seconds. Leaving the guild
    // ends the loop.
    for (float pause = 3; GuildManager::isGuildMember(); pause = std::min(2 * pause, 60.0f)) {
        const Reply reply = co_await GuildManager::RequestGuildMissions(false);
        // A failed request isn't repeated here; the next report starts a new Fetch.
        if (!reply.success()) break;
        if (isValid()) {
            // The list is emptied before counting. The flush type of held reports isn't kept, so
            // all of them are sent by the Flush below.
            for (const Report& report : std::exchange(state.held, {})) Count(report);
            Flush();
            co_return;
        }
        // The server may not have begun the new week yet, or has no missions for the guild. A screen that
        // asks as well may hear of them first.
        const engine::Time& time = engine::Application::instance().time();
        const double end = time.sinceStart + pause;
        co_await engine::Until([&time, end] { return isValid() || time.sinceStart >= end; });
    }
    // Reached when a request failed or the player is no member. The held reports are given up,
    // since there are no missions to match them with.
    state.held.clear();
}

void ReadMissions(const json::array& told, Missions& missions) {
    missions.clear();
    for (const json::value& mission : told) ReadJson(mission, missions.emplace_back());
    // Missions follow the order in their rows; those without a row go to the end. The sort is
    // stable, so equal places keep the server's order.
    std::ranges::stable_sort(missions, {}, [](const GuildMission& mission) {
        return mission.row() ? mission.row()->order : INT_MAX;
    });
}
void ReadContributions(const json::array& told, Missions& missions) {
    for (GuildMission& mission : missions) {
        for (const json::value& each : told) {
            const JsonObject json(each);
            // An entry without a guild id is taken as one of this guild.
            if (json.Get("mission_id", 0) == mission.missionId &&
                json.Get("guild_id", mission.guildId) == mission.guildId)
                ReadJson(each, mission.contributions.emplace_back());
        }
        // At equal counts, whoever got there earlier stands first: 5 on Monday comes before 5 on
        // Tuesday.
        std::ranges::stable_sort(mission.contributions, [](const auto& one, const auto& other) {
            return one.count != other.count ? one.count > other.count : one.updDate < other.updDate;
        });
    }
}

// Counts again what was stored in this week and hasn't reached the server.
void Restore() {
    // Without a valid week there is no Monday to judge the stored day by, and without myInfo() no
    // key for the player.
    if (!isValid() || !GuildManager::myInfo()) return;
    for (const GuildMission& mission : state.thisWeek) {
        const std::string key = KeyOf(mission.missionId);
        const std::string stored = engine::Stored().GetText(key);
        const GuildWeeklyMission* const row = mission.row();
        if (stored.empty() || !row) continue;
        std::vector<int> parts;
        // "5,9,200309" gives 5, 9 and 200309. The text isn't empty here, so there is at least one
        // part and back() is allowed.
        for (const auto part : std::views::split(std::string_view(stored), ',')) {
            int number = 0;
            std::from_chars(part.data(), part.data() + part.size(), number);
            parts.push_back(number);
        }
        const int day = parts.back();
        parts.pop_back();
        // 200309 is taken apart into 2000 + 20, 3 and 9, which is 9 March 2020.
        const auto done = DateTime::Make(2000 + day / 10000, day / 100 % 100, day % 100);
        // An entry is dropped when the server already knows a contribution, when its day can't be
        // read, or when it was done before this week's Monday.
        if (mission.GetContributionCount(GuildManager::myInfo()->uid) > 0 || !done ||
            *done < mondayOfWeek().date()) {
            engine::Stored().DeleteKey(key);
        } else if (std::ranges::find(state.counted, row->id, &Counted::missionId) == state.counted.end()) {
            // The amount is 1, because Count stores just missions to which a member can add once.
            // An entry already waiting in state.counted is left as it is, so that it isn't
            // doubled.
            Count({Type{row->checkType}, 1, std::move(parts)}, true);
        }
    }
    Flush();
}

}  // namespace

void OnUpdateMission(Type checkType, int amount, FlushType flush, std::initializer_list<int> values) {
    // Applicants may report too: their guild may have accepted them meanwhile, which Fetch finds
    // out.
    if (amount <= 0 || (!GuildManager::isGuildMember() && !GuildManager::isApplicant())) return;
    Report report{checkType, amount, values};
    // While Fetch runs, reports are held even if the missions have become valid, as Fetch will
    // count the whole list. A report that finds no Fetch running starts one.
    if (state.fetching.IsRunning() || !GuildManager::isGuildMember() || !isValid()) {
        state.held.push_back(std::move(report));
        if (!state.fetching.IsRunning()) state.fetching = GuildDataSet::instance().StartRoutine(Fetch());
    } else if (Count(report) && flush == FlushType::Immediately) {
        Flush();
    }
}

// A running Send picks up new counts by itself before it ends, so a second one isn't started.
void Flush() {
    if (!state.counted.empty() && !state.sending.IsRunning())
        state.sending = GuildDataSet::instance().StartRoutine(Send());
}

const Missions& thisWeek() { return state.thisWeek; }
const Missions& lastWeek() { return state.lastWeek; }

// The server's date in the first mission goes first. If there is none or it can't be read, the
// Monday is worked out from the server's time.
DateTime mondayOfWeek() {
    const auto told = state.thisWeek.empty()
                          ? std::nullopt
                          : DateTime::ParseExact(state.thisWeek.front().mondayOfWeek, "yyyyMMdd");
    return told.value_or(Util::BeginOfWeek(Util::GetGMTTime(ServerTime::Now()), DayOfWeek::Monday));
}
// Missions that began on Monday, 9 March hold until 16 March. After that the list is still there,
// but is no longer this week's.
bool isValid() {
    return !state.thisWeek.empty() &&
           mondayOfWeek() >= Util::GetGMTTime(ServerTime::Now()) - TimeSpan::FromDays(7);
}
int CompletedCount(const Missions& missions) {
    return static_cast<int>(std::ranges::count_if(missions, &GuildMission::IsComplete));
}
const GuildWeeklyMission* Get4thStampMission() {
    for (const GuildMission& mission : state.thisWeek)
        if (mission.row() && mission.row()->checkType == ToInt(Type::VICTORY_SCENARIO_4TH_STAMP))
            return mission.row();
    return nullptr;
}

MissionReward MissionReward::Read(const JsonObject& packet) {
    const auto read = [&](const char* whose) {
        return RewardInfo::DistinctRewards(RewardInfo::Deserialize(packet.Object(whose)));
    };
    return {packet.Get("completed_mission_count", 0), read("soloReward"), read("guildReward")};
}

// Contributions are attached to missions, so the missions are read first. Restore comes after
// both, because it looks at the contributions to see what has reached the server. A week that the
// packet doesn't name keeps its list.
void Read(const JsonObject& packet) {
    if (packet.Find("guildMissions")) {
        ReadMissions(packet.Array("guildMissions"), state.thisWeek);
        ReadContributions(packet.Array("userMissions"), state.thisWeek);
        deserializeCallback.Raise();
        Restore();
    }
    if (packet.Find("guildBeforeMissions")) {
        ReadMissions(packet.Array("guildBeforeMissions"), state.lastWeek);
        ReadContributions(packet.Array("userBeforeMissions"), state.lastWeek);
        deserializeBeforeWeekMission.Raise();
    }
}

void Clear() {
    // The routines are stopped before the state is emptied; otherwise a Send without an answer
    // would put counts for the old guild into the new state.
    state.fetching.Stop();
    state.sending.Stop();
    state = {};
}

}  // namespace GuildMissions
