// The missions that guilds fulfil together in a week. "guildMissions" has an entry for each mission of a
// guild and a week.
#include "core/enums/items.h"
#include "core/game_time.h"
#include "data/tables/guilds.h"
#include "data/tables/items.h"
#include "data/tables/rewards.h"
#include "server/goods.h"
#include "server/guild/guild.h"

namespace {

using Key = ServerRecords::Key;

// Year, month and day in fixed width sort as text in the order of time. FormerMissions compares
// weeks with < and depends on that.
std::string WeekOf(DateTime monday) { return monday.ToString("yyyyMMdd"); }
DateTime LastMonday(const World& world) { return BeginOfGuildWeek(world) - TimeSpan::FromDays(7); }

ServerRecords& Missions(World& world) { return world.common()["guildMissions"]; }
// Returns keys instead of references, so callers may change, add or remove missions while they go
// through the result.
std::vector<Key> MissionsOf(World& world, std::uint64_t guildId, const std::string& week) {
    std::vector<Key> keys;
    for (const auto& [key, mission] : Missions(world))
        if (JsonObject(mission).Get("guild_id", std::uint64_t{0}) == guildId &&
            JsonObject(mission).Get("mondayOfWeek", "") == week)
            keys.push_back(key);
    return keys;
}

// Null when the table has no row for the mission's id; callers must check before using it.
const GuildWeeklyMission* RowOf(World& world, Key mission) {
    return Rows<GuildWeeklyMission>()[Number(Missions(world)[mission], "mission_id")];
}
// Compares with >= because the last contribution may carry the count beyond the goal.
bool IsCompleted(const json::object& mission, const GuildWeeklyMission& row) {
    return NumberOf(mission, "count") >= row.countVal;
}
std::vector<int> RewardsOfGuild(const GuildWeeklyMission& row) {
    return Util::GetRewardID(EnumData::RewardType{row.guildRewardType}, row.guildReward, {});
}
// The result points into the "members" array, so it must not be used after an entry has been added
// there. Null means that the member has done nothing yet.
json::value* FindContribution(json::object& mission, std::uint64_t uid) {
    json::array& members = mission["members"].as_array();
    const auto found = std::ranges::find_if(members, [&](const json::value& member) {
        return JsonObject(member).Get("user_id", std::uint64_t{0}) == uid;
    });
    return found == members.end() ? nullptr : found;
}
// `count` is the member's new total, not an addition, and a total can only rise. The mission's own
// count grows by the difference, which keeps it the sum of its members' counts: going from 3 to 5
// adds 2.
void SetContribution(World& world, json::object& mission, std::uint64_t uid, std::int64_t count) {
    json::value* const known = FindContribution(mission, uid);
    const std::int64_t before = known ? NumberOf(known->as_object(), "count") : 0;
    if (count <= before) return;
    json::value& contribution = known ? *known : mission["members"].as_array().emplace_back(nullptr);
    contribution = {{"user_id", uid}, {"count", count}, {"upd_date", DateOf(world.Now())}};
    mission["count"] = NumberOf(mission, "count") + count - before;
}

// A player's part in a mission brings points: `pointsOfMission` are for the whole of it.
void Contribute(World& world, Key key, std::uint64_t uid, int amount) {
    constexpr int pointsOfMission = 300, activityOfMission = 1000;
    const GuildWeeklyMission* const row = RowOf(world, key);
    // A completed mission takes no more contributions, and so brings no more points either.
    if (!row || NumberOf(Missions(world)[key], "count") >= row->countVal) return;
    json::object& mission = Missions(world).Change(key);
    const json::value* const known = FindContribution(mission, uid);
    const std::int64_t before = known ? NumberOf(known->as_object(), "count") : 0;
    // Here `amount` is added to what the member has done. The clamp turns a negative amount into 0
    // and cuts a huge one to the mission's goal; a maxCount of 0 means that there is no limit for
    // each member.
    std::int64_t after = before + std::clamp(amount, 0, row->countVal);
    if (row->maxCount != 0) after = std::min<std::int64_t>(after, row->maxCount);
    if (after <= before) return;
    SetContribution(world, mission, uid, after);
    // Takes the difference of two rounded totals instead of rounding each step, so that small
    // steps lose nothing. With a goal of 7 and 300 points, the first step brings 42 and the second
    // 85 - 42 = 43; seven single steps make exactly 300.
    const auto worth = [&](int whole) {
        return static_cast<int>(after * whole / row->countVal - before * whole / row->countVal);
    };
    GiveMerit(world, uid, worth(pointsOfMission), worth(activityOfMission));
}

// The computer's members do their part day by day: together about half of a mission that has no limit for
// each member.
void LetOthersContribute(World& world, std::uint64_t guildId, const std::vector<Key>& keys, int days) {
    std::vector<std::uint64_t> others;
    for (const auto& [uid, member] : world.common()["guildMembers"])
        if (member.contains("computer") && GuildOf(world, uid) == guildId) others.push_back(uid);
    if (others.empty()) return;
    for (const Key key : keys) {
        const GuildWeeklyMission* const row = RowOf(world, key);
        // "days" is the last day that the computer's members have worked for. Later requests on
        // the same day skip the mission, while a higher day tops it up.
        if (!row || NumberOf(Missions(world)[key], "days") >= days) continue;
        json::object& mission = Missions(world).Change(key);
        mission["days"] = days;
        // Without a limit for each member, the goal is split evenly among the computer's members,
        // and this is the most that one of them does in a week.
        const double most =
            row->maxCount != 0 ? row->maxCount : static_cast<double>(row->countVal) / std::ssize(others);
        // The uid gives each member a steady diligence from 1/7 to 7/7. With most = 70 and uid % 7
        // = 3, the total is 70 * 4/7 * 1/7, rounded to 6, on day 1 and 40 on day 7.
        // SetContribution takes such totals as they are and, unlike Contribute, gives no merit.
        for (const std::uint64_t uid : others)
            SetContribution(world, mission, uid,
                            std::lround(most * static_cast<double>(uid % 7 + 1) / 7 * days / 7));
    }
}

// Tells the guild's reward for a mission. The guild gets it only when the first member asks.
void GiveGuild(World& world, std::uint64_t guildId, int rewardId, bool isFirst, json::array& goods,
               json::array& items) {
    const Reward* const reward = Rows<Reward>()[rewardId];
    if (!reward) return;
    const SetGood* const given = Rows<SetGood>()[reward->setGood];
    // good and min are parallel lists, and the amount given is the minimum. The goods are told to
    // whoever asks, but stored only for the first.
    for (int i = 0; given && i < static_cast<int>(given->good.size()); ++i) {
        goods.push_back({{"goodsType", given->good[i]}, {"amount", given->min[i]}});
        if (isFirst) StoreInGuild(world, guildId, EnumData::GoodsType{given->good[i]}, 0, given->min[i]);
    }
    for (const int setId : reward->setItem) {
        const SetItem* const set = Rows<SetItem>()[setId];
        for (int i = 0; set && i < static_cast<int>(set->item.size()); ++i) {
            const Item* const item = Rows<Item>()[set->item[i]];
            if (!item) continue;
            items.push_back({{"itemID", item->id}, {"amount", set->min[i]}});
            if (!isFirst) continue;
            // Guild experience comes as an item, but it is used up at once and doesn't go into the
            // store.
            if (item->itemType == ToInt(EnumData::ItemType::EXP_GUILD))
                GiveGuildExp(world, guildId, set->min[i]);
            else
                StoreInGuild(world, guildId, EnumData::GoodsType::None, item->id, set->min[i]);
        }
    }
}

std::vector<Key> Begin(World& world, std::uint64_t guildId, const std::string& week) {
    // Slots count only the missions in use, so they have no gaps: if the second of three rows is
    // unused, the others get 0 and 1. Nothing here looks for existing entries, so callers must
    // make sure that the week has none.
    int slot = 0;
    for (const GuildWeeklyMission& row : Rows<GuildWeeklyMission>())
        if (row.isUsed != 0)
            Missions(world).Add({{"guild_id", guildId},
                                 {"mission_id", row.id},
                                 {"count", 0},
                                 {"slot", slot++},
                                 {"mondayOfWeek", week},
                                 {"members", json::array()}});
    return MissionsOf(world, guildId, week);
}

// The missions of the guild from before last week.
std::vector<Key> FormerMissions(World& world, std::uint64_t guildId) {
    const std::string lastWeek = WeekOf(LastMonday(world));
    std::vector<Key> former;
    for (const auto& [key, mission] : Missions(world))
        if (IdOf(mission, "guild_id") == guildId && JsonObject(mission).Get("mondayOfWeek", "") < lastWeek)
            former.push_back(key);
    return former;
}
// Last week's missions. The computer's members have worked on them while all players were away.
std::vector<Key> MissionsOfLastWeek(World& world, std::uint64_t guildId) {
    const std::string week = WeekOf(LastMonday(world));
    auto ended = MissionsOf(world, guildId, week);
    // No entries for last week means that nobody asked during it. Older missions prove that the
    // guild already had some by then, so the week is made up for; a guild without them gets
    // nothing for a week before its first.
    if (ended.empty() && !FormerMissions(world, guildId).empty()) ended = Begin(world, guildId, week);
    // Always the full seven days, because the last request of that week may have come on an
    // earlier day.
    LetOthersContribute(world, guildId, ended, 7);
    return ended;
}
// Gives the guild what nobody has asked for in the week after the missions, and forgets those.
void SettleFormerMissions(World& world, std::uint64_t guildId) {
    const auto former = FormerMissions(world, guildId);
    // The computer's members finish the week first, since this can complete a mission that is
    // judged below.
    LetOthersContribute(world, guildId, former, 7);
    for (const Key key : former) {
        const json::object& mission = Missions(world)[key];
        const GuildWeeklyMission* const row = RowOf(world, key);
        // Both lists are filled and dropped, because there is nobody to tell; what counts is what
        // GiveGuild puts into the store.
        json::array goods, items;
        // "rewarded" is set once a member has fetched the reward, so the guild doesn't get it a
        // second time.
        if (row && IsCompleted(mission, *row) && NumberOf(mission, "rewarded") == 0)
            for (const int reward : RewardsOfGuild(*row))
                GiveGuild(world, guildId, reward, true, goods, items);
        // Removed last, as `mission` refers to this record, and also when it wasn't completed or
        // has no row any more.
        Missions(world).Remove(key);
    }
}

// The guild's missions of this week, which are made when the first member asks.
std::vector<Key> MissionsOfThisWeek(World& world, std::uint64_t guildId) {
    const std::string week = WeekOf(BeginOfGuildWeek(world));
    auto missions = MissionsOf(world, guildId, week);
    if (missions.empty()) {
        // Must come before the next call: last week is made up only while older missions exist,
        // and SettleFormerMissions removes them.
        MissionsOfLastWeek(world, guildId);
        SettleFormerMissions(world, guildId);
        missions = Begin(world, guildId, week);
    }
    // Day 1 is Monday and day 7 is Sunday. The time is converted to GMT to match the begin of the
    // week.
    const int days = (Util::GetGMTTime(world.Now()) - BeginOfGuildWeek(world)).days() + 1;
    LetOthersContribute(world, guildId, missions, days);
    return missions;
}

void Tell(World& world, const std::vector<Key>& keys, json::object& packet, const char* missions,
          const char* contributions) {
    json::array told, byMember;
    for (const Key key : keys) {
        // A copy, so that moving the members out and erasing them leaves the stored mission whole.
        json::object mission = Missions(world)[key];
        for (json::value& member : mission["members"].as_array()) {
            json::object& contribution = member.as_object();
            // The contributions of all missions end up in one flat list, so each has to carry the
            // ids of its mission and guild.
            contribution["mission_id"] = mission["mission_id"];
            contribution["guild_id"] = mission["guild_id"];
            byMember.push_back(std::move(contribution));
        }
        mission.erase("members");
        told.push_back(std::move(mission));
    }
    packet[missions] = std::move(told);
    packet[contributions] = std::move(byMember);
}
void TellThisWeek(Call& call, std::uint64_t guildId) {
    Tell(call.world, MissionsOfThisWeek(call.world, guildId), call.packet, "guildMissions", "userMissions");
}

void GetMissions(Call& call) { TellThisWeek(call, OwnGuild(call)); }
void GetLastWeek(Call& call) {
    Tell(call.world, MissionsOfLastWeek(call.world, OwnGuild(call)), call.packet, "guildBeforeMissions",
         "userBeforeMissions");
}

void UpdateMissions(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    const auto keys = MissionsOfThisWeek(call.world, guildId);
    // The counts are additions to what the player has done. An id that isn't among this week's
    // missions matches nothing and is passed over.
    for (const JsonObject info : call.arguments.Array("missionUpdateInfos"))
        for (const Key key : keys)
            if (Number(Missions(call.world)[key], "mission_id") == info.Get("mission_id", 0))
                Contribute(call.world, key, call.player.uid, info.Get("count", 0));
    TellOwnGuild(call.world, call.player, call.packet);
    // Told after the loop, so that the packet has the new counts.
    TellThisWeek(call, guildId);
}

void TakeReward(Call& call) {
    using Office = EnumData::GuildJopType;
    const std::uint64_t guildId = OwnGuild(call);
    const json::object& member = call.world.common()["guildMembers"][call.player.uid];
    // Only those who were members before this week's Monday share in last week's reward. A record
    // without "join_date" reads as the earliest time and passes.
    Require(Util::GetGMTTime(JsonObject(member).Get("join_date", DateTime::MinValue)) <
                BeginOfGuildWeek(call.world),
            "joined in this week");
    const std::string week = WeekOf(LastMonday(call.world));
    // A single record, under key 1, holds the week last rewarded. It needs no reset, as another
    // Monday gives another text.
    json::object& note = call.player["_guildRewards"].ChangeOrAdd(1);
    Require(JsonObject(note).Get("week", "") != week, "already rewarded");
    note["week"] = week;

    const Office office = OfficeOf(call.world, call.player.uid);
    json::object mine;
    json::array goods, items;
    int completed = 0;
    for (const Key key : MissionsOfLastWeek(call.world, guildId)) {
        const json::object& mission = Missions(call.world)[key];
        const auto* const row = Rows<GuildWeeklyMission>()[Number(mission, "mission_id")];
        if (!row || !IsCompleted(mission, *row)) continue;
        ++completed;
        const auto give = [&](int type, int id) {
            // An id of 0 means that the mission has no personal reward for this office. All others
            // gather in `mine` across the missions.
            if (id != 0) GiveReward(call, EnumData::RewardType{type}, id, mine);
        };
        // The office held at the time of asking decides, not the one held in the week of the
        // mission.
        if (office == Office::Commander)
            give(row->masterRewardType, row->masterReward);
        else if (office == Office::Adviser || office == Office::General)
            give(row->adminRewardType, row->adminReward);
        else
            give(row->soloRewardType, row->soloReward);
        // Read once before the loop and marked only after it, so that the first member to ask
        // brings in all of the mission's guild rewards. Later members are told the same goods and
        // items, but nothing more is stored.
        const bool isFirst = NumberOf(mission, "rewarded") == 0;
        for (const int reward : RewardsOfGuild(*row))
            GiveGuild(call.world, guildId, reward, isFirst, goods, items);
        if (isFirst) Missions(call.world).Change(key)["rewarded"] = 1;
    }
    Require(completed > 0, "no target mission");
    call.packet["completed_mission_count"] = completed;
    call.packet["soloReward"] = std::move(mine);
    call.packet["guildReward"] = {{"goods", std::move(goods)}, {"items", std::move(items)}};
}

const Serves missions({{"/guild/get_mission_info", GetMissions},
                       {"/guild/get_before_week_mission_info", GetLastWeek},
                       {"/guild/update_mission", UpdateMissions},
                       {"/guild/request_mission_reward", TakeReward}});

}  // namespace

void CountForGuild(World& world, std::uint64_t uid, EnumData::GuildMissionCheckType what) {
    const std::uint64_t guildId = GuildOf(world, uid);
    if (guildId == 0) return;
    // Each call counts as one, for every mission of the week with this check type. It also starts
    // the week's missions if nobody has asked for them yet, so the deed isn't lost.
    for (const Key key : MissionsOfThisWeek(world, guildId))
        if (const auto* const row = RowOf(world, key); row && row->checkType == ToInt(what))
            Contribute(world, key, uid, 1);
}
