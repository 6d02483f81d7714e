// What the match server has kept of the matches that were fought: lists of them, and each to be seen again.

#include "core/gzip.h"
#include "engine/text.h"
#include "server/call.h"
#include "server/guild.h"
#include "server/matches.h"

using Match = MatchRooms::Match;

namespace {

// The pointers lead into the lists of the world, so they are good for the present call and must
// not be kept. Friendly matches, unfinished ones and those without recorded controls are left out.
std::vector<const Match*> Fought(World& world) {
    std::vector<const Match*> fought;
    if (!world.matches) return fought;
    // Matches that are over may still stand in `matches`. They are taken after the finished ones,
    // so that the reversal puts them in front.
    for (const std::list<Match>* const list : {&world.matches->finished, &world.matches->matches})
        for (const Match& match : *list)
            if (match.isOver && !match.isFriendly && !match.controls.empty()) fought.push_back(&match);
    std::ranges::reverse(fought);  // the latest first
    return fought;
}

void GetData(Call& call) {
    const std::string key = call.arguments.Get("battleKey", "");
    // The search goes through Fought, so a right key is refused as well if its match is unfinished
    // or friendly.
    for (const Match* const match : Fought(call.world)) {
        if (match->key != key) continue;
        json::array data;
        // Bytes have to be told as 0 to 255, but char may be signed: the second byte of a gzip
        // stream, 0x8b, would become -117 instead of 139 without the cast.
        for (const char byte : GzipCompress(ToJson(MatchServer::RecordOf(*match))))
            data.emplace_back(static_cast<unsigned char>(byte));
        // This is the form in which Node.js writes a Buffer as JSON.
        call.reply["replayData"] = {{"type", "Buffer"}, {"data", std::move(data)}};
        return;
    }
    throw Refusal("invalid battle data");
}

// As the first player has seen it who belongs to those who are asked for.
void List(Call& call, const std::function<bool(std::uint64_t)>& isAskedFor) {
    json::array replays, users;
    std::set<std::uint64_t> told;
    std::uint64_t srl = 0;
    for (const Match* const match : Fought(call.world)) {
        // Counted before the filter, so a match has the same number in every list at a given time:
        // if the first and third of three matches are asked for, they are told as 1 and 3. A newer
        // match shifts the numbers; the battle_key doesn't change.
        ++srl;
        const auto host = std::ranges::find_if(
            match->players, [&](const MatchRooms::Player& player) { return isAskedFor(player.uid); });
        if (host == match->players.end()) continue;
        // Takes it that a match has two players, and picks the one who is not the host.
        const MatchRooms::Player& other = match->players[host == match->players.begin() ? 1 : 0];
        // The last part of the key is the time at which the match began. If it can't be read, the
        // present time is told instead.
        const auto parts = text::Split(match->key, '_');
        const auto begun = DateTime::ParseExact(parts.back(), "yyyyMMddHHmmss");
        replays.push_back({{"srl", srl},
                           {"battle_key", match->key},
                           {"user_id", host->uid},
                           {"point", NumberOf(host->record, "point")},
                           {"opponent_id", other.uid},
                           {"opponent_point", NumberOf(other.record, "point")},
                           {"recommend_count", 0},
                           {"reg_date", DateOf(begun.value_or(call.world.Now()))}});
        for (const MatchRooms::Player& player : match->players)
            if (told.insert(player.uid).second)
                users.push_back({{"userId", player.uid},
                                 {"nationName", NationNameOf(call.world.Of(player.uid))},
                                 {"faceUnitId", NumberOf(player.record, "faceUnitID")},
                                 {"skinItemId", NumberOf(player.record, "skinItemID")}});
    }
    call.reply["replays"] = std::move(replays);
    call.reply["multiplayUserData"] = std::move(users);
}
void GetRecent(Call& call) {
    List(call, [](std::uint64_t) { return true; });
}
void GetOfGuild(Call& call) {
    const std::uint64_t guild = GuildOf(call.world, call.player.uid);
    // Without this, a player outside of guilds would be shown the matches of all others without
    // one, since their guild is 0 too.
    Require(guild != 0, "no guild");
    List(call, [&](std::uint64_t uid) { return GuildOf(call.world, uid) == guild; });
}
void GetOfFollowed(Call& call) {
    // The followed player is the host of the entry, even where the caller was the opponent.
    List(call, [&](std::uint64_t uid) { return call.player["followUsers"].Find(uid) != nullptr; });
}
void GetOfUser(Call& call) {
    const auto uid = call.arguments.Get("user_id", std::uint64_t{0});
    List(call, [&](std::uint64_t player) { return player == uid; });
}

const Serves replays({{"/multiplay/getReplayData", GetData},
                      {"/multiplay/getRecentReplays", GetRecent},
                      {"/multiplay/getGuildReplays", GetOfGuild},
                      {"/multiplay/getFollowUserReplays", GetOfFollowed},
                      {"/multiplay/getUserReplays", GetOfUser}});

}  // namespace
