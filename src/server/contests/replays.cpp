// Lists of matches to watch: those that are being fought, and the replays of those that the match server has
// kept.

#include "core/gzip.h"
#include "engine/drawing/text.h"
#include "engine/files/crypto.h"
#include "engine/log.h"
#include "server/call.h"
#include "server/contests/matches.h"
#include "server/contests/seasons.h"
#include "server/guild/guild.h"
#include "server/people/accounts.h"

using EnumData::MultiplayUserState;
using EnumData::UserInfoOpenRange;
using Match = MatchRooms::Match;
using Player = MatchRooms::Player;
using namespace MatchServer;

namespace {

// ---- Filters of lists

int TierOf(const json::object& record) { return std::max(Number(record, "tierGrade"), 1); }

// Says whose matches a request wants. The functions below each make one from the request, and
// ListWatches and ListReplays put every candidate to it. It refers to the call, so it mustn't
// outlive the request.
struct Asked {
    enum class By { tier, guild, followed, user };
    Call& call;
    By by;
    std::uint64_t id = 0;      // id of a tier, a guild or a user
    bool includesOwn = false;  // the player's own matches, in whichever tier

    // The record is handed in beside the number because the tier that counts is the one in the
    // record: for a replay, that which the player had in the match. Guilds and followed players
    // are looked up as they are now.
    bool Includes(std::uint64_t uid, const json::object& record) const {
        switch (by) {
            case By::guild:
                return GuildOf(call.world, uid) == id;
            case By::followed:
                return call.player["followUsers"].Find(uid) != nullptr;
            case By::user:
                return uid == id;
            default:
                return static_cast<std::uint64_t>(TierOf(record)) == id ||
                       (includesOwn && uid == call.player.uid);
        }
    }
};
// The request asks for a tier; 0 is the player's own.
Asked OfTier(Call& call) {
    // Besides making the filter, this tells the client which tier was used. If a player of tier 4
    // asks for 0, the reply says 4, and his own matches are included even if he fought them in
    // another tier.
    int tier = call.arguments.Get("tierGrade", 0);
    const bool isOwn = tier == 0;
    if (isOwn) tier = RatingOf(call.world, call.player).tierGrade;
    call.reply["tierGrade"] = tier;
    return {call, Asked::By::tier, static_cast<std::uint64_t>(tier), isOwn};
}
Asked OfGuild(Call& call) {
    const std::uint64_t guild = GuildOf(call.world, call.player.uid);
    // Without this refusal the filter would look for guild 0, and so include everybody who has no
    // guild.
    Require(guild != 0, "no guild");
    return {call, Asked::By::guild, guild};
}
Asked OfFollowed(Call& call) { return {call, Asked::By::followed}; }
// A name that is found goes before the number in user_id. If neither gives a player, the request
// is refused with the caller's text, which differs between watching and replays.
Asked OfUser(Call& call, const char* refusal) {
    const std::string name = call.arguments.Get("nationName", "");
    const Holder* const named = FindByName(call.world, name);
    const std::uint64_t uid = named ? named->uid : call.arguments.Get("user_id", std::uint64_t{0});
    Require(uid != 0, refusal);
    return {call, Asked::By::user, uid};
}

// The lists refer to players by number only; this adds the names, faces and guilds. The set makes
// sure that a player who appears in several matches is told once.
void TellUsers(Call& call, const std::set<std::uint64_t>& uids) {
    json::array users;
    for (const std::uint64_t uid : uids) {
        json::object user = UserRecord(call.world.Of(uid));
        const std::uint64_t guild = GuildOf(call.world, uid);
        users.push_back(
            {{"userId", uid},
             {"nationName", user["nationName"]},
             {"faceUnitId", user["faceUnitID"]},
             {"skinItemId", user["skinItemID"]},
             {"guildId", guild},
             {"guildName", guild == 0 ? "" : JsonObject(ToldGuild(call.world, guild)).Get("name", "")}});
    }
    call.reply["multiplayUserData"] = std::move(users);
}

// ---- Matches to watch

// Lists matches to watch. For a tier these are the players who fight, each match once; otherwise all who are
// connected.
void ListWatches(Call& call, const Asked& asked) {
    MatchRooms& rooms = RoomsIn(call.world);
    json::array watches, matchings;
    // This set has two uses: it gathers the players whom TellUsers describes, and in lists for a
    // tier it shows that a match has already been told through the other player.
    std::set<std::uint64_t> told;
    // The states are ordered by the players' numbers. If 5 and 9 fight each other, a list for a
    // tier tells the match with 5 as its host and then skips 9, provided that 5 passed the
    // filters. Other lists can tell both.
    for (const auto& [uid, state] : rooms.states) {
        Match* const match = MatchOf(rooms, uid);
        const Player* const host = match ? &PlayerOf(*match, uid) : nullptr;
        const Player* const other = match ? &OtherOf(*match, uid) : nullptr;
        const Rating rating = RatingOf(call.world, call.world.Of(uid));
        // A player in a match is told with the tier and points that were recorded for it, anyone
        // else with the present rating.
        const json::object record =
            host ? host->record : json::object{{"tierGrade", rating.tierGrade}, {"point", rating.point}};
        // The comparison relies on the order of the steps: Battle and whatever follows it count as
        // fought.
        const bool isFought = match && !match->isFriendly && host->step >= Multiplay::Step::Battle;
        // The one who asks is never listed, even if the filter would include his own matches. For
        // a tier, isFought is checked before the opponent is looked at, because other is null
        // without a match.
        if (uid == call.player.uid || state == MultiplayUserState::Offline || !AllowsWatch(call.world, uid) ||
            (asked.by == Asked::By::tier && (!isFought || told.contains(other->uid))) ||
            !asked.Includes(uid, record))
            continue;
        watches.push_back({{"roomId", std::to_string(uid) + "_match"},
                           {"point", NumberOf(record, "point")},
                           {"tierGrade", TierOf(record)},
                           {"state", ToInt(state)},
                           {"memberCnt", rooms.CountWatchers(uid)},
                           {"popularity", match ? match->likedBy.size() : 0},
                           {"allowWatch", true},
                           {"battleKey", match ? match->key : ""}});
        told.insert(uid);
        // Somebody who is connected but in no match can be listed as well, yet has no opponent to
        // tell.
        if (!match) continue;
        matchings.push_back({{"battleKey", match->key},
                             {"opponentId", other->uid},
                             {"opponentTierGrade", TierOf(other->record)},
                             {"opponentPoint", NumberOf(other->record, "point")}});
        // The opponent needs a description too, as matchings only gives his number.
        told.insert(other->uid);
    }
    call.reply["watches"] = std::move(watches);
    call.reply["matchings"] = std::move(matchings);
    TellUsers(call, told);
}

// ---- Matches to replay

std::vector<Match*> Fought(Call& call) {
    // Gathers the matches that can be replayed. Friendly matches and those without any controls
    // are left out, as Keep leaves them out. The pointers go into the lists of the rooms and hold
    // only as long as the matches stay there.
    std::vector<Match*> fought;
    // Matches that are over may still be among those going on. They come second here, so that
    // after the reversal they stand before the finished ones.
    for (std::list<Match>* const list : {&RoomsIn(call.world).finished, &RoomsIn(call.world).matches})
        for (Match& match : *list)
            if (match.isOver && !match.isFriendly && !match.controls.empty()) fought.push_back(&match);
    std::ranges::reverse(fought);  // the latest match first
    return fought;
}
// Each player says who may see his side of a replay.
bool MaySee(Call& call, const Player& owner) {
    // The owner always sees his side, and from publicTier on everybody does, whatever range was
    // chosen. Guild 0 must be ruled out, or two players without a guild would pass for members of
    // the same one.
    const std::uint64_t guild = GuildOf(call.world, owner.uid);
    return owner.uid == call.player.uid || owner.openRange == UserInfoOpenRange::All ||
           TierOf(owner.record) >= publicTier ||
           (owner.openRange == UserInfoOpenRange::Guild && guild != 0 &&
            guild == GuildOf(call.world, call.player.uid));
}

void GetData(Call& call) {
    const std::string key = call.arguments.Get("battleKey", "");
    for (const Match* const match : Fought(call)) {
        if (match->key != key) continue;
        // It is enough that one of the two players lets the caller see his side, since the data
        // holds the whole match.
        Require(std::ranges::any_of(match->players, [&](const Player& each) { return MaySee(call, each); }),
                "replay disabled");
        json::array data;
        // The compressed bytes go out as a list of numbers, in the form in which Node.js writes a
        // Buffer as JSON. The cast matters where char is signed: the byte 255 would otherwise be
        // told as -1.
        for (const char byte : GzipCompress(ToJson(RecordOf(*match))))
            data.emplace_back(static_cast<unsigned char>(byte));
        call.reply["replayData"] = {{"type", "Buffer"}, {"data", std::move(data)}};
        return;
    }
    // Reached for unknown keys, and also for matches that Fought leaves out, such as friendly ones
    // or those still going on.
    throw Refusal("invalid battle data");
}

// The beginning of a match; its key tells it in the server's local time.
DateTime BeginningOf(const std::string& matchKey, const World& world) {
    // The time is the part of the key after the last underscore. Adding the difference between the
    // world's clock and local time turns it back: nine hours ahead, the difference is -9 hours,
    // and 18:00 becomes 9:00. A key without a readable time gives the present.
    const auto begin = DateTime::ParseExact(text::Split(matchKey, '_').back(), "yyyyMMddHHmmss");
    return begin ? *begin + (world.Now() - world.Now().ToLocalTime()) : world.Now();
}

// Lists replays, each seen by the first of its players who belongs to those asked for. Long lists come by
// pages.
void ListReplays(Call& call, const Asked& asked) {
    constexpr std::size_t page = 20;
    // For the next page the client sends a serial, and only matches with smaller ones follow. 0
    // stands for the first page.
    const auto before = call.arguments.Get("first_srl", std::uint64_t{0});
    json::array replays;
    std::set<std::uint64_t> told;
    for (Match* const match : Fought(call)) {
        // The same player must be asked for and let the caller see his side. If the first one
        // hides it, the match can still be told through the second.
        const auto host = std::ranges::find_if(match->players, [&](const Player& player) {
            return asked.Includes(player.uid, player.record) && MaySee(call, player);
        });
        // This serial is made from the time in the key, read as one number. It isn't match->srl,
        // which numbers the world's records.
        const std::string begin = std::string(text::Split(match->key, '_').back());
        // Later matches have greater serials.
        const std::uint64_t srl = text::Parse<std::uint64_t>(begin).value_or(0);
        if (host == match->players.end() || (before != 0 && srl >= before) || replays.size() >= page)
            continue;
        const Player& other = OtherOf(*match, host->uid);
        // Everything is told from the host's side. Only a victory gives win 1; a defeat and a
        // match that counts for nobody both give 0.
        replays.push_back({{"srl", srl},
                           {"battle_key", match->key},
                           {"user_id", host->uid},
                           {"tier_grade", TierOf(host->record)},
                           {"point", NumberOf(host->record, "point")},
                           {"win", host->result == EnumData::MultiplayBattleResult::Win ? 1 : 0},
                           {"opponent_id", other.uid},
                           {"opponent_tier_grade", TierOf(other.record)},
                           {"opponent_point", NumberOf(other.record, "point")},
                           {"recommend_count", match->likedBy.size()},
                           {"open_range", ToInt(host->openRange)},
                           {"reg_date", DateOf(BeginningOf(match->key, call.world))}});
        told.insert({host->uid, other.uid});
    }
    call.reply["replays"] = std::move(replays);
    TellUsers(call, told);
}

// Changes only the caller's side; the opponent's range stays as it is. The match may still be
// going on, since Find knows those as well.
void SetOpenRange(Call& call) {
    const auto range = call.arguments.Get("openRange", UserInfoOpenRange::All);
    Match* const match = RoomsIn(call.world).Find(call.arguments.Get("battleKey", ""));
    Require(match, "invalid battle data");
    const auto own = std::ranges::find(match->players, call.player.uid, &Player::uid);
    Require(own != match->players.end(), "somebody else's");
    own->openRange = range;
    // Without a record there is nothing to update yet: Keep writes the range when it first makes
    // one.
    if (match->srl != 0) Keep(call.world, *match);
}

// Joins a filter to a list and gives a function of the call alone, which OrSayWhyNot needs. The
// filter is made first, so a request that it refuses never gets as far as the list.
template <void (*list)(Call&, const Asked&), Asked (*asked)(Call&)>
void List(Call& call) {
    list(call, asked(call));
}
template <Asked (*asked)(Call&)>
constexpr auto Watches = OrSayWhyNot<List<ListWatches, asked>>;
template <Asked (*asked)(Call&)>
constexpr auto Replays = OrSayWhyNot<List<ListReplays, asked>>;
// These two fix the text of the refusal, as List accepts only filters that take nothing but the
// call.
Asked OfWatchedUser(Call& call) { return OfUser(call, "watch invalid nationName"); }
Asked OfReplayedUser(Call& call) { return OfUser(call, "replay invalid nationName"); }

// Recommended and recent lists are served alike, by tier.
const Serves lists({{"/multiplay/getRecommendedWatches", Watches<OfTier>},
                    {"/multiplay/getRecentWatches", Watches<OfTier>},
                    {"/multiplay/getGuildWatches", Watches<OfGuild>},
                    {"/multiplay/getFollowUserWatches", Watches<OfFollowed>},
                    {"/multiplay/getUserWatch", Watches<OfWatchedUser>},
                    {"/multiplay/getRecommendedReplays", Replays<OfTier>},
                    {"/multiplay/getRecentReplays", Replays<OfTier>},
                    {"/multiplay/getGuildReplays", Replays<OfGuild>},
                    {"/multiplay/getFollowUserReplays", Replays<OfFollowed>},
                    {"/multiplay/getUserReplays", Replays<OfReplayedUser>},
                    {"/multiplay/getReplayData", OrSayWhyNot<GetData>},
                    {"/multiplay/setReplayOpenRange", OrSayWhyNot<SetOpenRange>}});

}  // namespace

// ---- The world's records of matches

static constexpr const char* replays = "_replays";

// Only matches that others can see again are kept.
void MatchServer::Keep(World& world, Match& match) {
    // Writes a new record, or the same one anew if the match already has a serial, so that it can
    // be called after each change.
    if (match.isFriendly || match.controls.empty()) return;
    ServerRecords& kept = world.common()[replays];
    // The next serial follows the greatest in use: after 3, 4 and 7 comes 8. Counting begins with
    // 1, because 0 means that a match has no record.
    if (match.srl == 0) match.srl = kept.size() == 0 ? 1 : std::prev(kept.end())->first + 1;
    json::object& record = kept.ChangeOrAdd(match.srl);
    // Compressed data is binary, so it is stored as Base64 text, which a JSON string can hold.
    record["match"] = engine::ToBase64(GzipCompress(ToJson(RecordOf(match))));
    record["season"] = match.season;
    record["since"] = DateOf(match.since);
    record["liked_by"] = json::value_from(match.likedBy);
    // What follows is stored beside the compressed match, and ReadMatch takes it from there. The
    // order must be that of match.players, because ReadMatch brings the two together by position.
    json::array players;
    for (const Player& player : match.players)
        players.push_back(
            {{"open_range", ToInt(player.openRange)}, {"is_paid", player.isPaid}, {"turn", player.turn}});
    record["players"] = std::move(players);
}
// A match that was never kept has the serial 0 and nothing to remove.
void MatchServer::Forget(World& world, const Match& match) {
    if (match.srl != 0) world.common()[replays].Remove(match.srl);
}

// The counterpart of Keep: whatever is added there has to be read here. Most fields have a default
// for records that lack them, but at throws if a player is missing.
static Match ReadMatch(const json::object& record) {
    const JsonObject kept(record);
    const json::value content =
        ParseJson(GzipDecompress(engine::FromBase64(kept.Get("match", "")).value_or("")));
    const JsonObject told(content);
    Match match;
    match.key = told.Get("key", "");
    match.battleId = told.Get("id", 0);
    match.fairRule = told.Nested("fairRule");
    match.stickers = told.Array("stickers");
    match.randomList = told.Get("randomList", std::vector<int>());
    // If the record has no turn times, the list becomes empty; the 60, 30 and 15 of a new match
    // don't remain.
    match.turnTime = told.Get("turnTime", std::vector<int>());
    // The record has no such field to read, but Fought would pass over the match without it.
    match.isOver = true;
    match.season = kept.Get("season", "");
    match.since = kept.Get("since", DateTime());
    for (const json::value& control : told.Array("controls")) match.controls.push_back(control);
    for (const std::uint64_t uid : kept.Get("liked_by", std::vector<std::uint64_t>()))
        match.likedBy.insert(uid);
    for (std::size_t i = 0; i < match.players.size(); ++i) {
        Player& player = match.players[i];
        // The uid and the result below are read from this record, while the range, the payment and
        // the round come from the list beside it.
        player.record = told.Array("users").at(i).as_object();
        const JsonObject user(player.record), more(kept.Array("players").at(i));
        player.uid = user.Get("uid", std::uint64_t{0});
        player.step = Multiplay::Step::Result;
        player.result = user.Get("result", EnumData::MultiplayBattleResult::None);
        player.openRange = more.Get("open_range", UserInfoOpenRange::All);
        // A record that doesn't say so is taken as counted, so that a match isn't counted for the
        // player a second time.
        player.isPaid = more.Get("is_paid", true);
        player.turn = more.Get("turn", 0);
        player.startBattle = true;  // the players can still close a match that has begun
    }
    return match;
}
// The records come in the order of their serials, so the latest match is the last, as in
// MatchRooms::finished.
std::list<Match> MatchServer::KeptMatches(World& world) {
    std::list<Match> matches;
    for (const auto& [srl, record] : world.common()[replays])
        engine::Guard("a kept match", [&] {
            // Each record is read on its own, and added only once it has been read completely, so
            // a failure leaves no half-filled match in the list.
            matches.push_back(ReadMatch(record));
            // The serial is the record's key and not part of its content. Without it, the next
            // Keep would write a second record of the same match.
            matches.back().srl = srl;
        });
    return matches;
}
