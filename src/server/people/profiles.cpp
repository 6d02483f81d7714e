// Public data of players of the local game server: profiles, and runs through the arena.
#include "core/client_const.h"
#include "core/enums/modes.h"
#include "data/tables/story.h"
#include "server/contests/matches.h"
#include "server/contests/seasons.h"
#include "server/guild/guild.h"
#include "server/people/accounts.h"
#include "server/people/beginnings.h"

namespace {

using Key = ServerRecords::Key;

// The computer's players get their heroes only when a player looks at them.
Holder& FindPlayer(Call& call, Holder* found) {
    // A missing holder and one with uid 0 are refused alike, before anything else is read from it.
    if (!found || found->uid == 0) throw Refusal("Not exist user");
    // This is a change made while reading: looking at such a player deals the heroes. The check
    // for empty "units" keeps a later look from dealing them again, and the caller's own account
    // is left as it is even when it has no heroes.
    if (found->uid != call.player.uid && found->user().contains("exp") && (*found)["units"].size() == 0) {
        const int level = LordLevel(*found);
        // The lord's level serves for the heroes too: a lord of level 30 gets five heroes of level
        // 30.
        BeginWith(*found, {.lordLevel = level, .unitLevel = level, .heroes = 5});
    }
    return *found;
}
// Most pages find their player here. A request without "search_user_id" asks for 0, which
// FindPlayer refuses.
Holder& Searched(Call& call) {
    return FindPlayer(call, call.world.Find(call.arguments.Get("search_user_id", std::uint64_t{0})));
}

// The account lies under the key 0 of "auth". The result is a copy, and empty if there is none, so
// callers read from it with defaults and can't change the account through it.
json::object Account(Holder& player) {
    const json::object* const auth = player["auth"].Find(0);
    return auth ? *auth : json::object();
}

// Who follows whom is kept with the follower, keyed by the uid of the followed. So the count has
// to go through all holders, and costs more the more of them the world has.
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

// The choices are one record under the key 1, the same that UpdatePrivacyInfo writes. Whoever has
// not chosen yet has none and gets an empty object.
json::object Privacy(Holder& player) {
    const json::object* const chosen = player["_privacy"].Find(1);
    return chosen ? *chosen : json::object();
}
void GetPrivacyInfo(Call& call) { call.packet["privacy_info"] = Privacy(call.player); }
void UpdatePrivacyInfo(Call& call) {
    for (const auto& [argument, member] : shownParts) {
        // Arguments bear the short names, "unit" for the member "unit_info". One that is missing
        // counts as 0, so a request has to name all five parts: those it leaves out are set to 0
        // and do not keep their old range.
        const int range = call.arguments.Get(argument, 0);
        Require(range >= 0 && range <= 2, "invalid range");
        call.player["_privacy"].ChangeOrAdd(1)[member] = range;
    }
}

// Decides for one part of a profile whether the caller may see it. Players see all of their own;
// others need the range All, or the range Guild and the same guild.
bool IsOpen(Call& call, Holder& player, const char* member) {
    const EnumData::UserInfoOpenRange range{Number(Privacy(player), member)};
    // 0 means no guild. It is ruled out below because two players without a guild would otherwise
    // count as members of the same one.
    const std::uint64_t guild = GuildOf(call.world, player.uid);
    // From publicTier upwards the competition is open to everybody, whatever the player has
    // chosen. The comparison of the name comes first, so that the rating is looked up for this
    // part alone.
    const bool isPublic = std::string_view(member) == "competition_info" &&
                          MatchServer::RatingOf(call.world, player).tierGrade >= publicTier;
    return player.uid == call.player.uid || range == EnumData::UserInfoOpenRange::All || isPublic ||
           (range == EnumData::UserInfoOpenRange::Guild && guild != 0 &&
            guild == GuildOf(call.world, call.player.uid));
}
// The pages below call this before they tell anything. GetDefaultInfo calls IsOpen instead and
// tells the answers as flags, without refusing.
void RequireOpen(Call& call, Holder& player, const char* member) {
    Require(IsOpen(call, player, member), "not open");
}

// ---- The first page

json::object CountStamps(Holder& player, int storybookId) {
    std::int64_t normal = 0, hard = 0;
    for (const auto& [id, played] : player["scenarios"]) {
        const Scenario* const row = Rows<Scenario>()[static_cast<int>(id)];
        // Played scenarios without a row in the tables are passed over, and so are endings. The
        // storybookId 0 takes all storybooks together, as the first page needs it;
        // GetStorybookInfo asks for one at a time.
        if (!row || (storybookId != 0 && row->StorybookId != storybookId) ||
            EnumData::ScenarioKind{row->scenarioKind} == EnumData::ScenarioKind::Ending)
            continue;
        // Grades are added up, not scenarios: one with grade 3 in normal and 2 in hard adds 3 and
        // 2.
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
        // An empty list, or a value that is no array, falls through to the choice by experience. A
        // list that the player has chosen is returned whole; the limit holds for the other choice.
        const json::value list = JsonObject(*group).Nested("unit_list");
        if (list.is_array() && !list.get_array().empty()) return list.get_array();
    }
    // Units ids with their experience, which is negative so that the most experienced come first.
    std::vector<std::pair<std::int64_t, std::int64_t>> heroes;
    for (const auto& [srl, hero] : player["units"])
        heroes.emplace_back(-NumberOf(hero, "exp"), NumberOf(hero, "unit_id"));
    // Pairs are compared by their first member and then by the second, so the lower unit id wins
    // among equals. Unit 7 with 500 and units 12 and 3 with 900 each come out as 3, 12, 7.
    std::ranges::sort(heroes);
    json::array list;
    // A player may have fewer heroes than the limit, hence the min. Each entry has the form {"u":
    // unit id}, which TellHeroes reads again.
    for (std::size_t i = 0; i < std::min(most, heroes.size()); ++i) list.push_back({{"u", heroes[i].second}});
    return list;
}

json::object ThousandBattleOf(Holder& player) {
    const json::object* const season = player["_thousandBattle"].Find(1);
    if (!season) return {{"complete", 0}, {"best", 0}};
    // The current run counts for the best before "best" has caught up: with a current_id of 40 and
    // a best of 35 the profile shows 40.
    return {{"complete", NumberOf(*season, "complete")},
            {"best", std::max(NumberOf(*season, "current_id"), NumberOf(*season, "best"))}};
}

// The hardest boss of each kind that the player has felled alone, from 1; 0: none.
json::array RaidsOf(Holder& player) {
    json::array felled;
    for (const ServerRecords::Key kind : {1, 2, 3, 4}) {
        const json::object* const info = player["raidInfos"].Find(kind);
        // Clients can tell the kind by the position alone, so a kind without a record still adds
        // its 0 and the others don't move up.
        felled.push_back(info ? NumberOf(*info, "highest_difficulty") : 0);
    }
    return felled;
}
// What the player has done to the hardest boss of each kind in raids of guilds.
json::array GuildRaidsOf(World& world, const Holder& player) {
    // Each kind has a pair of difficulty and damage, and pairs compare by difficulty first. An
    // attack of 100 on difficulty 3 beats one of 900 on difficulty 2; on equal difficulty the
    // greater damage wins. Attacks are compared one by one and not added up.
    std::array<std::pair<std::int64_t, std::int64_t>, 4> best;
    // The difficulty -1 lies below that of a real attack, so even one on difficulty 0 replaces it.
    // Kinds that the player has not hit are told as -1 with a damage of 0.
    best.fill({-1, 0});
    for (const auto& [srl, attack] : world.common()["raidAwakenAttackInfos"]) {
        const std::int64_t damage = NumberOf(attack, "damage") + NumberOf(attack, "damage_aft_killed");
        // Raid types 1 to 4 become the indices 0 to 3. A type of 0 wraps around to a huge number
        // in the unsigned comparison below, and so fails the check of the size instead of reaching
        // outside the array.
        const auto kind = IdOf(attack, "raid_type") - 1;
        if (IdOf(attack, "user_id") == player.uid && damage > 0 && kind < best.size())
            best[kind] = std::max(best[kind], std::pair(NumberOf(attack, "difficulty"), damage));
    }
    json::array raids;
    for (const auto& [difficulty, damage] : best)
        raids.push_back({{"difficulty", difficulty}, {"damage", damage}});
    return raids;
}
json::object BattleFieldsOf(Holder& player) {
    json::object fields;
    for (const auto& [id, deeds] : player["_battleFieldDeeds"]) fields[std::to_string(id)] = deeds;
    return fields;
}

// How the player stands in this season, and the most points and the best place of all seasons.
json::object RecordOf(World& world, Holder& player, const char* seasons) {
    std::int64_t point = 0, bestPoint = 0;
    int rank = 0, bestRank = 0;
    // Returns the place in a season counted from 1, or 0 without a standing. It also leaves the
    // points of that season in `point`, on which the order of the steps below depends.
    const auto placeIn = [&](const std::string& season) {
        const auto standing = StandingOf(world, player, seasons, season);
        if (!standing) return 0;
        point = standing->points;
        return PlaceOf(world, *standing, seasons, season).place + 1;
    };
    for (const auto& [key, season] : player[seasons]) {
        bestPoint = std::max(bestPoint, NumberOf(season, "max_point"));
        const int place = placeIn(JsonObject(season).Get("limit_day", ""));
        bestRank = bestRank == 0 ? place : std::min(bestRank, place);
    }
    // The loop has left the points of some earlier season here. Without this reset a player who
    // has no standing in the present season would be shown with those.
    point = 0;
    rank = placeIn(SeasonNow(world));
    // The present points count for the best as well: a max_point of 1200 and 1250 points now give
    // a best of 1250. The present rank stands in for the best one if the loop has found none.
    return {{"point", point},
            {"rank", rank},
            {"best_point", std::max(point, bestPoint)},
            {"best_rank", bestRank == 0 ? rank : bestRank}};
}

// Adds the heroes whom the profile shows, with what they wear.
void TellHeroes(Holder& player, const json::array& shown, json::object& info) {
    // First the unit ids of the shown heroes are gathered, then the treasures in their three
    // places. Both sets must be full before the tables are gone through.
    std::set<std::int64_t> heroes, treasures;
    for (const json::value& hero : shown) heroes.insert(NumberOf(hero.as_object(), "u"));
    for (const auto& [srl, hero] : player["units"])
        if (heroes.contains(NumberOf(hero, "unit_id")))
            for (const char* const place : {"weapon_tr", "armor_tr", "kit_tr"})
                treasures.insert(NumberOf(hero, place));
    // Each table is searched by the column that links it to one of the sets. A shown hero 12 who
    // wears the weapon 501 brings the rows of unit 12 in "units" and "runeSlots", the item 501,
    // and the enhancements and sockets whose item_srl is 501.
    for (const auto& [part, column, wanted] : {std::tuple("units", "unit_id", &heroes),
                                               {"runeSlots", "unit_id", &heroes},
                                               {"items", "srl", &treasures},
                                               {"treasureEnhances", "item_srl", &treasures},
                                               {"treasureSockets", "item_srl", &treasures}}) {
        json::array rows;
        for (const auto& [srl, record] : player[part])
            if (wanted->contains(NumberOf(record, column))) rows.push_back(record);
        // A table without a match is still told, with an empty list.
        info[part] = {{"upserted", std::move(rows)}};
    }
}

void GetDefaultInfo(Call& call) {
    const std::string name = call.arguments.Get("search_nation_name", "");
    // A name goes before an id: "search_user_id" is read only if no name is given. Both ways lead
    // through FindPlayer, so an unknown name is refused like an unknown id.
    Holder& player = name.empty() ? Searched(call) : FindPlayer(call, FindByName(call.world, name));
    const json::object account = Account(player);
    json::object user{{"user_id", player.uid}, {"nation_name", JsonObject(account).Get("nation_name", "")}};
    for (const char* const shown : {"exp", "king_unit", "face_unit_id", "skinitem_id", "recommend_cnt"})
        user[shown] = NumberOf(player.user(), shown);
    user["follow_cnt"] = CountFollowers(call.world, player.uid);
    // Players whom the world has not seen yet have no "last_played" at all, rather than a made-up
    // date.
    const auto seen = call.world.lastSeen.find(player.uid);
    if (seen != call.world.lastSeen.end()) user["last_played"] = DateOf(seen->second);
    call.reply["user"] = std::move(user);

    json::object open;
    // The flags are named after the members, such as "open_unit_info". On the caller's own profile
    // they are all 1.
    for (const auto& [argument, member] : shownParts)
        open["open_" + std::string(member)] = IsOpen(call, player, member) ? 1 : 0;
    call.reply["privacy_open_info"] = std::move(open);

    call.reply["competition_matching"] =
        MatchServer::MatchOf(MatchServer::RoomsIn(call.world), player.uid) != nullptr;

    const json::array shownHeroes = Representatives(player);
    json::object info{{"battle_point", CombatPowerOf(player)},
                      {"scenario_stamp", CountStamps(player, 0)},
                      {"thousand", ThousandBattleOf(player)},
                      {"raid", RaidsOf(player)},
                      {"pvp_record", RecordOf(call.world, player, annihilationSeasons)},
                      {"competition_record", RecordOf(call.world, player, competitionSeasons)},
                      {"represent_unit_group", shownHeroes}};
    TellHeroes(player, shownHeroes, info);
    // ToJson makes a text of it, so clients get JSON within JSON here, unlike "user" above.
    // TellHeroes has to add its tables before this.
    call.reply["default_info"] = ToJson(info);
}

// ---- The other pages

json::object ArenaOf(Holder& player) {
    // Level and stamp are the highest of all scenarios and may come from different ones, while
    // clears are added up. Runs with level 5, stamp 2, 3 clears and level 3, stamp 4, 1 clear give
    // 5, 4 and 4.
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
    // A record in "towns" is not enough, as it may name another owner or none.
    for (const auto& [id, town] : player["towns"]) towns += IdOf(town, "owner") == player.uid;
    // The oldest accounts have no "reg_date".
    const std::string founded = JsonObject(Account(player)).Get("reg_date", "2025-03-01 00:00:00");
    call.reply["nation_info"] = ToJson(json::object{{"user", {{"reg_date", founded}}},
                                                    {"town_cnt", towns},
                                                    {"thousand", ThousandBattleOf(player)},
                                                    {"battlefield", BattleFieldsOf(player)},
                                                    {"raid", RaidsOf(player)},
                                                    {"raid_awaken", GuildRaidsOf(call.world, player)},
                                                    {"arena", ArenaOf(player)}});
}

void GetStorybookInfo(Call& call) {
    Holder& player = Searched(call);
    // Storybooks have no range of their own; they follow that of the nation page.
    RequireOpen(call, player, "nation_info");
    json::object stories;
    // The first played scenario of a storybook has CountStamps count the whole book, and the check
    // of the key skips the book for the rest. A book of which only an ending was played still
    // appears, with zeros.
    for (const auto& [id, played] : player["scenarios"])
        if (const Scenario* const row = Rows<Scenario>()[static_cast<int>(id)])
            if (const std::string key = std::to_string(row->StorybookId); !stories.contains(key))
                stories[key] = CountStamps(player, row->StorybookId);
    call.reply["storybook_info"] = ToJson(json::object{{"storybook", std::move(stories)}});
}

// ---- Battles against players

// Counts of this season and of all times, on each field and together. Only the annihilation war counts
// attacks and defences apart; its records of the season have no date, and begin anew with the player's
// season.
json::object ScoresOf(World& world, Holder& player, const char* seasons, const std::string& stats) {
    const std::string season = SeasonNow(world);
    const auto isOfSeason = [&season](const auto& each) {
        return JsonObject(each.second).Get("limit_day", "") == season;
    };
    // Whether the player has a record of the present season at all. It decides for those
    // statistics that have no date of their own.
    const bool isIn = std::ranges::any_of(player[seasons], isOfSeason);
    // Parts that don't begin with "Season" count for all times and pass. The others pass by their
    // own "limit_day" if they have one, or else by isIn.
    const auto counts = [&](const std::string& part, const auto& each) {
        return !part.starts_with("Season") || (each.second.contains("limit_day") ? isOfSeason(each) : isIn);
    };
    // One sum serves both kinds of battle: an attack_win of 3 and a defense_win of 2 make 5, and a
    // plain win of 5 is 5 too. This relies on names that a record lacks counting as 0.
    const auto count = [](const json::object& stat, const std::string& result) {
        return NumberOf(stat, result) + NumberOf(stat, "attack_" + result) +
               NumberOf(stat, "defense_" + result);
    };
    const auto together = [&](const std::string& part) {
        std::int64_t win = 0, lose = 0;
        for (const auto& each : player[stats + part]) {
            if (!counts(part, each)) continue;
            win += count(each.second, "win");
            lose += count(each.second, "lose");
        }
        return json::object{{"win", win}, {"lose", lose}};
    };
    json::object scores{{"week", together("Season")}, {"total", together("")}};
    // Both passes write into the same object of a field: the first "win" and "lose", the second
    // "week_win" and "week_lose". The fields stand beside "week" and "total", under their ids as
    // text.
    for (const auto& [part, prefix] : {std::pair("Battlemap", ""), std::pair("SeasonBattlemap", "week_")})
        for (const auto& each : player[stats + part]) {
            // Checked before the field is looked up, since the lookup adds it: records of past
            // seasons would otherwise leave empty fields behind.
            if (!counts(part, each)) continue;
            const json::object& stat = each.second;
            json::value& field = scores[std::to_string(NumberOf(stat, "battlemap_id"))];
            if (!field.is_object()) field.emplace_object();
            for (const char* const result : {"win", "lose"})
                field.get_object()[std::string(prefix) + result] = count(stat, result);
        }
    return scores;
}
void GetPvpMapInfo(Call& call) {
    Holder& player = Searched(call);
    // One range covers both kinds of battle on this page; that of "competition_info" is not asked
    // for.
    RequireOpen(call, player, "battlemap_info");
    call.reply["pvp_map_info"] = ToJson(json::object{
        {"competition_info", ScoresOf(call.world, player, competitionSeasons, "competitionStat")},
        {"pvp_info", ScoresOf(call.world, player, annihilationSeasons, "pvpStat")}});
}

// ---- Runs through the arena

json::array ListOf(const ServerRecords& records) {
    // The keys are dropped and the records alone are told, in their order.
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
    // The record is looked for among the caller's own, so nobody can lock those of others. The
    // lock is kept as 1 or 0, not as a boolean.
    call.player["userArenaRecords"].Change(srl)["is_lock"] = call.arguments.Get("lock", false) ? 1 : 0;
}

// The handlers have no names outside this file, so a new one can be reached only if it gets a line
// here.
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
