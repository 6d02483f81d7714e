// Lists of matches to watch: those that are being fought, and the replays of those that the match server has
// kept.

#include "core/gzip.h"
#include "engine/drawing/text.h"
#include "server/call.h"
#include "server/contests/matches.h"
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

struct Asked {
    enum class By { tier, guild, followed, user };
    Call& call;
    By by;
    std::uint64_t id = 0;  // id of a tier, a guild or a user

    bool Includes(std::uint64_t uid, const json::object& record) const {
        switch (by) {
            case By::guild:
                return GuildOf(call.world, uid) == id;
            case By::followed:
                return call.player["followUsers"].Find(uid) != nullptr;
            case By::user:
                return uid == id;
            default:
                return static_cast<std::uint64_t>(TierOf(record)) == id;
        }
    }
};
// The request asks for a tier; 0 is the player's own.
Asked OfTier(Call& call) {
    int tier = call.arguments.Get("tierGrade", 0);
    if (tier == 0) tier = std::max(RoomsIn(call.world).standings[call.player.uid].tierGrade, 1);
    call.reply["tierGrade"] = tier;
    return {call, Asked::By::tier, static_cast<std::uint64_t>(tier)};
}
Asked OfGuild(Call& call) {
    const std::uint64_t guild = GuildOf(call.world, call.player.uid);
    Require(guild != 0, "no guild");
    return {call, Asked::By::guild, guild};
}
Asked OfFollowed(Call& call) { return {call, Asked::By::followed}; }
Asked OfUser(Call& call, const char* refusal) {
    const std::string name = call.arguments.Get("nationName", "");
    const Holder* const named = FindByName(call.world, name);
    const std::uint64_t uid = named ? named->uid : call.arguments.Get("user_id", std::uint64_t{0});
    Require(uid != 0, refusal);
    return {call, Asked::By::user, uid};
}

void TellUsers(Call& call, const std::set<std::uint64_t>& uids) {
    json::array users;
    for (const std::uint64_t uid : uids) {
        json::object user = UserRecord(call.world.Of(uid), {});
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

auto CountRecommendations(const MatchRooms& rooms, const std::string& matchKey) {
    return std::ranges::count(rooms.recommended, matchKey, &std::pair<std::uint64_t, std::string>::second);
}

// ---- Matches to watch

// Lists matches to watch. For a tier these are the players who fight, each match once; otherwise all who are
// connected.
void ListWatches(Call& call, const Asked& asked) {
    MatchRooms& rooms = RoomsIn(call.world);
    json::array watches, matchings;
    std::set<std::uint64_t> told;
    for (const auto& [uid, state] : rooms.states) {
        Match* const match = MatchOf(rooms, uid);
        const Player* const host = match ? &PlayerOf(*match, uid) : nullptr;
        const Player* const other = match ? &OtherOf(*match, uid) : nullptr;
        const MatchRooms::Standing standing = rooms.standings[uid];
        const json::object record =
            host ? host->record : json::object{{"tierGrade", standing.tierGrade}, {"point", standing.point}};
        const bool isFought = match && !match->isFriendly && host->step >= Multiplay::Step::Battle;
        if (uid == call.player.uid || state == MultiplayUserState::Offline ||
            (rooms.allowWatch.contains(uid) && !rooms.allowWatch[uid]) ||
            (asked.by == Asked::By::tier && (!isFought || told.contains(other->uid))) ||
            !asked.Includes(uid, record))
            continue;
        watches.push_back({{"roomId", std::to_string(uid) + "_match"},
                           {"point", NumberOf(record, "point")},
                           {"tierGrade", TierOf(record)},
                           {"state", ToInt(state)},
                           {"memberCnt", rooms.CountWatchers(uid)},
                           {"popularity", match ? CountRecommendations(rooms, match->key) : 0},
                           {"allowWatch", true},
                           {"battleKey", match ? match->key : ""}});
        told.insert(uid);
        if (!match) continue;
        matchings.push_back({{"battleKey", match->key},
                             {"opponentId", other->uid},
                             {"opponentTierGrade", TierOf(other->record)},
                             {"opponentPoint", NumberOf(other->record, "point")}});
        told.insert(other->uid);
    }
    call.reply["watches"] = std::move(watches);
    call.reply["matchings"] = std::move(matchings);
    TellUsers(call, told);
}

// ---- Matches to replay

std::vector<Match*> Fought(Call& call) {
    std::vector<Match*> fought;
    for (std::list<Match>* const list : {&RoomsIn(call.world).finished, &RoomsIn(call.world).matches})
        for (Match& match : *list)
            if (match.isOver && !match.isFriendly && !match.controls.empty()) fought.push_back(&match);
    std::ranges::reverse(fought);  // the latest match first
    return fought;
}
// Each player says who may see his side of a replay. The highest tiers can't hide it.
bool MaySee(Call& call, const Player& owner) {
    constexpr int publicTier = 6;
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
        Require(std::ranges::any_of(match->players, [&](const Player& each) { return MaySee(call, each); }),
                "replay disabled");
        json::array data;
        for (const char byte : GzipCompress(ToJson(RecordOf(*match))))
            data.emplace_back(static_cast<unsigned char>(byte));
        call.reply["replayData"] = {{"type", "Buffer"}, {"data", std::move(data)}};
        return;
    }
    throw Refusal("invalid battle data");
}

// The beginning of a match; its key tells it in the server's local time.
DateTime BeginningOf(const std::string& matchKey, const World& world) {
    const auto begin = DateTime::ParseExact(text::Split(matchKey, '_').back(), "yyyyMMddHHmmss");
    return begin ? *begin + (world.Now() - world.Now().ToLocalTime()) : world.Now();
}

// Lists replays, each seen by the first of its players who belongs to those asked for. Long lists come by
// pages.
void ListReplays(Call& call, const Asked& asked) {
    constexpr std::size_t page = 20;
    const auto before = call.arguments.Get("first_srl", std::uint64_t{0});
    json::array replays;
    std::set<std::uint64_t> told;
    for (Match* const match : Fought(call)) {
        const auto host = std::ranges::find_if(match->players, [&](const Player& player) {
            return asked.Includes(player.uid, player.record) && MaySee(call, player);
        });
        const std::string begin = std::string(text::Split(match->key, '_').back());
        // Later matches have greater serials.
        const std::uint64_t srl = text::Parse<std::uint64_t>(begin).value_or(0);
        if (host == match->players.end() || (before != 0 && srl >= before) || replays.size() >= page)
            continue;
        const Player& other = OtherOf(*match, host->uid);
        replays.push_back({{"srl", srl},
                           {"battle_key", match->key},
                           {"user_id", host->uid},
                           {"tier_grade", TierOf(host->record)},
                           {"point", NumberOf(host->record, "point")},
                           {"win", host->result == EnumData::MultiplayBattleResult::Win ? 1 : 0},
                           {"opponent_id", other.uid},
                           {"opponent_tier_grade", TierOf(other.record)},
                           {"opponent_point", NumberOf(other.record, "point")},
                           {"recommend_count", CountRecommendations(RoomsIn(call.world), match->key)},
                           {"open_range", ToInt(host->openRange)},
                           {"reg_date", DateOf(BeginningOf(match->key, call.world))}});
        told.insert({host->uid, other.uid});
    }
    call.reply["replays"] = std::move(replays);
    TellUsers(call, told);
}

void SetOpenRange(Call& call) {
    const auto range = call.arguments.Get("openRange", UserInfoOpenRange::All);
    Match* const match = RoomsIn(call.world).Find(call.arguments.Get("battleKey", ""));
    Require(match, "invalid battle data");
    const auto own = std::ranges::find(match->players, call.player.uid, &Player::uid);
    Require(own != match->players.end(), "somebody else's");
    own->openRange = range;
}

template <void (*list)(Call&, const Asked&), Asked (*asked)(Call&)>
void List(Call& call) {
    list(call, asked(call));
}
template <Asked (*asked)(Call&)>
constexpr auto Watches = OrSayWhyNot<List<ListWatches, asked>>;
template <Asked (*asked)(Call&)>
constexpr auto Replays = OrSayWhyNot<List<ListReplays, asked>>;
Asked OfWatchedUser(Call& call) { return OfUser(call, "watch invalid nationName"); }
Asked OfReplayedUser(Call& call) { return OfUser(call, "replay invalid nationName"); }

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
