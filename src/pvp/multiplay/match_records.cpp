/*
 * Turns the server's JSON and battle keys into records of matches and players. A battle key is
 * text whose parts are divided by underscores; PartOf picks one by its place, and the functions
 * for the battle id, the beginning and the players are built on it. Watch::Read takes the watched
 * player and the key, and has to run before DeserializeMatchingData, which accepts an opponent for
 * that same key alone. Missing members mostly leave a field as it was.
 */
#include "pvp/multiplay/match_records.h"

#include "engine/drawing/text.h"
#include "net/server_time.h"
#include "player/user_options.h"

using namespace Multiplay;

// A place beyond the last part gives an empty string, which the callers' parsers turn into 0 or no
// date.
static std::string PartOf(std::string_view key, std::size_t place) {
    const auto parts = text::Split(key, '_');
    return place < parts.size() ? std::string(parts[place]) : std::string();
}
int Multiplay::BattleIdOf(std::string_view battleKey, bool isReplay) {
    // Four separators make five parts: "x_12_7_9_20240305101500" gives battle 12, and PlayersOf
    // gives 7 and 9. A replay's key may have further parts; any other key with a different count
    // gives 0.
    constexpr int separators = 4;
    const auto found = std::ranges::count(battleKey, '_');
    const bool isWhole = isReplay ? found >= separators : found == separators;
    return isWhole ? text::Parse<int>(PartOf(battleKey, 1)).value_or(0) : 0;
}
std::optional<DateTime> Multiplay::BeginningOf(std::string_view battleKey) {
    // In the server's time zone.
    const auto told = DateTime::ParseExact(PartOf(battleKey, 4), "yyyyMMddHHmmss");
    return told ? std::optional(*told + ServerTime::timeDiff()) : std::nullopt;
}
std::array<std::uint64_t, 2> Multiplay::PlayersOf(std::string_view battleKey) {
    const auto player = [=](std::size_t place) {
        return text::Parse<std::uint64_t>(PartOf(battleKey, place)).value_or(0);
    };
    return {player(2), player(3)};
}

void Watch::Read(const JsonObject& json) {
    if (const std::string room = json.Get("roomId", ""); !room.empty())
        userId = text::Parse<std::uint64_t>(PartOf(room, 0)).value_or(0);
    json.Read("point", point);
    json.Read("tierGrade", tierGrade);
    json.Read("state", state);
    json.Read("memberCnt", memberCnt);
    json.Read("popularity", popularity);
    json.Read("battleKey", battleKey);
    if (const auto begin = BeginningOf(battleKey)) battleStart = *begin;
}
void Watch::DeserializeMatchingData(const JsonObject& matching) {
    // A missing opponentId falls back to the player's own id and is then refused as no opponent.
    const auto other = matching.Get("opponentId", userId);
    if (battleKey.empty() || matching.Get("battleKey", "") != battleKey || other == userId) return;
    opponentId = other;
    matching.Read("opponentTierGrade", opponentTierGrade);
    matching.Read("opponentPoint", opponentPoint);
}

void Replay::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("battle_key", battleKey);
    json.Read("user_id", uid);
    json.Read("tier_grade", tierGrade);
    json.Read("point", point);
    json.Read("opponent_id", opponentId);
    json.Read("opponent_tier_grade", opponentTierGrade);
    json.Read("opponent_point", opponentPoint);
    // Left unset when the server is silent, so that unknown isn't mistaken for lost.
    if (json.Find("win")) win = json.Get("win", 0) != 0;
    json.Read("open_range", openRange);
    json.Read("recommend_count", recommendCount);
    json.Read("reg_date", regDate);
}
bool Replay::canBeHidden() const { return tierGrade < UserOptions::instance().publicTier; }

void MultiplayUserData::Read(const JsonObject& json) {
    json.Read("userId", userId);
    json.Read("faceUnitId", faceUnitId);
    // Players who haven't chosen a face show their king.
    if (faceUnitId < 1) json.Read("kingUnit", faceUnitId);
    json.Read("skinItemId", skinItemId);
    json.Read("nationName", nationName);
    json.Read("guildName", guildName);
    json.Read("guildId", guildId);
}
void Multiplay::ReadUsers(const JsonObject& reply, Users& users) {
    for (const json::value& each : reply.Array("multiplayUserData")) {
        const auto user = std::make_shared<MultiplayUserData>();
        user->Read(JsonObject(each));
        // emplace keeps the entry that is already there for a repeated id.
        users.emplace(user->userId, user);
    }
}
