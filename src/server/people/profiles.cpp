// Public data of players of the local game server: profiles, and runs through the arena.
#include "core/client_const.h"
#include "core/enums/modes.h"
#include "data/tables/story.h"
#include "server/call.h"
#include "server/contests/seasons.h"
#include "server/guild/guild.h"
#include "server/people/accounts.h"
#include "server/people/beginnings.h"

namespace {

using Key = ServerRecords::Key;

// The computer's players get their heroes only when a player looks at them.
Holder& FindPlayer(Call& call, Holder* found) {
    if (!found || found->uid == 0) throw Refusal("Not exist user");
    if (found->uid != call.player.uid && found->user().contains("exp") && (*found)["units"].size() == 0) {
        const int level = LordLevel(*found);
        BeginWith(*found, {.lordLevel = level, .unitLevel = level, .heroes = 5});
    }
    return *found;
}
Holder& Searched(Call& call) {
    return FindPlayer(call, call.world.Find(call.arguments.Get("search_user_id", std::uint64_t{0})));
}

json::object Account(Holder& player) {
    const json::object* const auth = player["auth"].Find(0);
    return auth ? *auth : json::object();
}

int CountFollowers(World& world, std::uint64_t uid) {
    int count = 0;
    for (auto& [follower, holder] : world.holders()) count += holder["followUsers"].Find(uid) != nullptr;
    return count;
}

// ---- The shown parts of a profile

constexpr std::pair<const char*, const char*> shownParts[] = {{"unit", "unit_info"},
                                                              {"nation", "nation_info"},
                                                              {"battlemap", "battlemap_info"},
                                                              {"competition", "competition_info"},
                                                              {"arena", "arena_info"}};

json::object Privacy(Holder& player) {
    const json::object* const chosen = player["_privacy"].Find(1);
    return chosen ? *chosen : json::object();
}
void GetPrivacyInfo(Call& call) { call.packet["privacy_info"] = Privacy(call.player); }
void UpdatePrivacyInfo(Call& call) {
    for (const auto& [argument, member] : shownParts) {
        const int range = call.arguments.Get(argument, 0);
        Require(range >= 0 && range <= 2, "invalid range");
        call.player["_privacy"].ChangeOrAdd(1)[member] = range;
    }
}

bool IsOpen(Call& call, Holder& player, const char* member) {
    const EnumData::UserInfoOpenRange range{Number(Privacy(player), member)};
    const std::uint64_t guild = GuildOf(call.world, player.uid);
    return player.uid == call.player.uid || range == EnumData::UserInfoOpenRange::All ||
           (range == EnumData::UserInfoOpenRange::Guild && guild != 0 &&
            guild == GuildOf(call.world, call.player.uid));
}
void RequireOpen(Call& call, Holder& player, const char* member) {
    Require(IsOpen(call, player, member), "not open");
}

// ---- The first page

json::object CountStamps(Holder& player, int storybookId) {
    std::int64_t normal = 0, hard = 0;
    for (const auto& [id, played] : player["scenarios"]) {
        const Scenario* const row = Rows<Scenario>()[static_cast<int>(id)];
        if (!row || (storybookId != 0 && row->StorybookId != storybookId) ||
            EnumData::ScenarioKind{row->scenarioKind} == EnumData::ScenarioKind::Ending)
            continue;
        normal += NumberOf(played, "victorygrade");
        hard += NumberOf(played, "victorygrade_h");
    }
    return {{"normal", normal}, {"hard", hard}};
}

// The heroes whom the player has chosen to show, or else the most experienced.
json::array Representatives(Holder& player) {
    constexpr std::size_t most = ClientConst::RepresentUnitCount;
    const json::object* const group = player["unitGroups"].Find(IdOf(player.user(), "represent_group"));
    if (group && group->contains("unit_list")) {
        const json::value list = JsonObject(*group).Nested("unit_list");
        if (list.is_array() && !list.get_array().empty()) return list.get_array();
    }
    // Units ids with their experience, which is negative so that the most experienced come first.
    std::vector<std::pair<std::int64_t, std::int64_t>> heroes;
    for (const auto& [srl, hero] : player["units"])
        heroes.emplace_back(-NumberOf(hero, "exp"), NumberOf(hero, "unit_id"));
    std::ranges::sort(heroes);
    json::array list;
    for (std::size_t i = 0; i < std::min(most, heroes.size()); ++i) list.push_back({{"u", heroes[i].second}});
    return list;
}

// The best gate is the farther one of this week's and last week's.
json::object ThousandBattleOf(Holder& player) {
    const json::object* const season = player["_thousandBattle"].Find(1);
    const auto best = season ? std::max(NumberOf(*season, "current_id"), NumberOf(*season, "before")) : 0;
    return {{"complete", 0}, {"best", best}};
}

// How the player stands in this season, and the most points of all seasons.
json::object RecordOf(World& world, Holder& player, const char* seasons) {
    json::object record;
    if (const auto standing = StandingOf(world, player, seasons, SeasonNow(world))) {
        record["point"] = standing->points;
        record["rank"] = PlaceOf(world, *standing, seasons, SeasonNow(world)).place + 1;
    }
    std::int64_t best = 0;
    for (const auto& [key, season] : player[seasons]) best = std::max(best, NumberOf(season, "max_point"));
    record["best_point"] = best;
    return record;
}

void GetDefaultInfo(Call& call) {
    const std::string name = call.arguments.Get("search_nation_name", "");
    Holder& player = name.empty() ? Searched(call) : FindPlayer(call, FindByName(call.world, name));
    const json::object account = Account(player);
    json::object user{{"user_id", player.uid}, {"nation_name", JsonObject(account).Get("nation_name", "")}};
    for (const char* const shown : {"exp", "king_unit", "face_unit_id", "skinitem_id", "recommend_cnt"})
        user[shown] = NumberOf(player.user(), shown);
    user["follow_cnt"] = CountFollowers(call.world, player.uid);
    const auto seen = call.world.lastSeen.find(player.uid);
    if (seen != call.world.lastSeen.end()) user["last_played"] = DateOf(seen->second);
    call.reply["user"] = std::move(user);

    json::object open;
    for (const auto& [argument, member] : shownParts)
        open["open_" + std::string(member)] = IsOpen(call, player, member) ? 1 : 0;
    call.reply["privacy_open_info"] = std::move(open);

    json::object info{{"battle_point", CombatPowerOf(player)},
                      {"scenario_stamp", CountStamps(player, 0)},
                      {"thousand", ThousandBattleOf(player)},
                      {"raid", {0, 0, 0, 0}},
                      {"pvp_record", RecordOf(call.world, player, annihilationSeasons)},
                      {"competition_record", RecordOf(call.world, player, competitionSeasons)},
                      {"represent_unit_group", Representatives(player)}};
    json::object all = player.All();
    for (const char* const part : {"units", "items", "treasureSockets", "runeItems", "runeSlots"})
        if (const auto found = all.find(part); found != all.end()) info[part] = found->value();
    call.reply["default_info"] = ToJson(info);
}

// ---- The other pages

json::object ArenaOf(Holder& player) {
    std::int64_t level = 0, stamp = 0, clear = 0;
    for (const auto& [id, run] : player["userArenaScenarios"]) {
        level = std::max(level, NumberOf(run, "best_level"));
        stamp = std::max(stamp, NumberOf(run, "best_stamp"));
        clear += NumberOf(run, "clear_cnt");
    }
    return {{"level", level}, {"stamp", stamp}, {"clear", clear}};
}

void GetNationInfo(Call& call) {
    Holder& player = Searched(call);
    RequireOpen(call, player, "nation_info");
    int towns = 0;
    for (const auto& [id, town] : player["towns"]) towns += IdOf(town, "owner") == player.uid;
    // The oldest accounts have no "reg_date".
    const std::string founded = JsonObject(Account(player)).Get("reg_date", "2025-03-01 00:00:00");
    call.reply["nation_info"] = ToJson(json::object{{"user", {{"reg_date", founded}}},
                                                    {"town_cnt", towns},
                                                    {"thousand", ThousandBattleOf(player)},
                                                    {"battlefield", json::object()},
                                                    {"raid", {0, 0, 0, 0}},
                                                    {"raid_awaken", json::array()},
                                                    {"arena", ArenaOf(player)}});
}

void GetStorybookInfo(Call& call) {
    Holder& player = Searched(call);
    RequireOpen(call, player, "nation_info");
    json::object stories;
    for (const auto& [id, played] : player["scenarios"])
        if (const Scenario* const row = Rows<Scenario>()[static_cast<int>(id)])
            if (const std::string key = std::to_string(row->StorybookId); !stories.contains(key))
                stories[key] = CountStamps(player, row->StorybookId);
    call.reply["storybook_info"] = ToJson(json::object{{"storybook", std::move(stories)}});
}

// ---- Battles against players

// Counts of a season and of all times, on each field and together. Only the annihilation war counts attacks
// and defences apart.
json::object ScoresOf(Holder& player, const std::string& stats) {
    const auto count = [](const json::object& stat, const std::string& result) {
        return NumberOf(stat, result) + NumberOf(stat, "attack_" + result) +
               NumberOf(stat, "defense_" + result);
    };
    const auto together = [&](const std::string& part) {
        std::int64_t win = 0, lose = 0;
        for (const auto& [srl, stat] : player[part]) {
            win += count(stat, "win");
            lose += count(stat, "lose");
        }
        return json::object{{"win", win}, {"lose", lose}};
    };
    json::object scores{{"week", together(stats + "Season")}, {"total", together(stats)}};
    for (const auto& [part, prefix] : {std::pair("Battlemap", ""), std::pair("SeasonBattlemap", "week_")})
        for (const auto& [srl, stat] : player[stats + part]) {
            json::value& field = scores[std::to_string(NumberOf(stat, "battlemap_id"))];
            if (!field.is_object()) field.emplace_object();
            for (const char* const result : {"win", "lose"})
                field.get_object()[std::string(prefix) + result] = count(stat, result);
        }
    return scores;
}
void GetPvpMapInfo(Call& call) {
    Holder& player = Searched(call);
    RequireOpen(call, player, "battlemap_info");
    call.reply["pvp_map_info"] =
        ToJson(json::object{{"competition_info", ScoresOf(player, "competitionStat")},
                            {"pvp_info", ScoresOf(player, "pvpStat")}});
}

// ---- Runs through the arena

json::array ListOf(const ServerRecords& records) {
    json::array list;
    for (const auto& [srl, record] : records) list.push_back(record);
    return list;
}
void GetArenaInfo(Call& call) {
    Holder& player = Searched(call);
    RequireOpen(call, player, "arena_info");
    call.reply["arena_info"] = ToJson(json::object{{"records", ListOf(player["userArenaRecords"])},
                                                   {"scenarios", ListOf(player["userArenaScenarios"])}});
}
void GetArenaRecords(Call&) {}  // the login has told the records, and so does each change
void SetKeepRecord(Call& call) {
    const auto srl = call.arguments.Get("record_srl", std::uint64_t{0});
    call.player["userArenaRecords"].Change(srl)["is_lock"] = call.arguments.Get("lock", false) ? 1 : 0;
}

const Serves profiles({{"/user/getUserDefaultInfo", GetDefaultInfo},
                       {"/user/getPrivacyInfo", GetPrivacyInfo},
                       {"/user/updatePrivacyInfo", UpdatePrivacyInfo},
                       {"/user/getUserNationInfo", GetNationInfo},
                       {"/user/getUserStorybookInfo", GetStorybookInfo},
                       {"/user/getUserPvpMapStatInfo", GetPvpMapInfo},
                       {"/user/getUserArenaInfo", GetArenaInfo},
                       {"/arena/getRecords", GetArenaRecords},
                       {"/arena/setKeepRecord", SetKeepRecord}});

}  // namespace
