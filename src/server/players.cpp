/*
 * Keeps the accounts of the local server in memory and in one JSON file, which is read at the
 * start and written whole after each change. A login finds the player by the account id or adds a
 * new one, and a change of name looks the player up by user id. Both answer through FillInto,
 * which puts the player's identity into the data that clients receive.
 */
#include "server/players.h"

#include "engine/files.h"
#include "engine/log.h"

Players::Players(std::filesystem::path file) : m_file(std::move(file)) {
    // Without a file the list stays empty, as on the first start.
    if (const auto text = engine::ReadFile(m_file))
        engine::Guard(m_file.string(), [&] { ReadJson(ParseJson(*text), m_players); });
}

void Players::Save() const {
    JsonWriter writer;
    writer.Write(m_players);
    if (!engine::WriteFile(m_file, writer.text())) engine::LogError("can't write " + m_file.string());
}

void Players::Player::Read(const JsonObject& json) {
    json.Read("auth_id", authId);
    json.Read("user_id", userId);
    json.Read("nation_name", nationName);
}
void Players::Player::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("auth_id", authId);
    writer.Write("user_id", userId);
    writer.Write("nation_name", nationName);
    writer.EndObject();
}

void Players::Player::FillInto(json::object& myData) const {
    const DateTime now = DateTime::UtcNow();
    // The user id is a text here, but a number in "user" and in the records below.
    myData["auth"] = {{"auth_id", authId},
                      {"user_id", std::to_string(userId)},
                      {"nation_name", nationName},
                      {"minor_agreed", 1}};
    myData["time"] = {{"now", now.ToString("yyyy-MM-dd HH:mm:ss.fff")},
                      {"serverLocalTime", now.ToLocalTime().ToString("yyyyMMddHHmmss")}};
    json::value& user = myData["user"];
    // The name change passes an empty object, in which the line above has just created "user" as
    // null.
    if (!user.is_object()) user.emplace_object();
    user.get_object()["user_id"] = userId;
    for (const char* const owned : {"units", "towns"}) {
        json::value* const records = myData.if_contains(owned);
        // Only the reply to a login brings units and towns; after a change of name there are none
        // to fill.
        if (!records) continue;
        for (json::value& record : records->at("upserted").as_array()) {
            record.as_object()["user_id"] = userId;
            // Towns tell whose they are: nobody's, or the player's.
            if (json::value* const owner = record.as_object().if_contains("owner"); owner && *owner != 0)
                *owner = userId;
        }
    }
}

json::value Players::Login(const JsonObject& arguments, json::value reply) {
    const std::string authId = arguments.Get("authID", "");
    if (authId.empty()) return {{"success", false}, {"errorType", "Invalid UserID"}};
    auto player = std::ranges::find(m_players, authId, &Player::authId);
    const bool isNew = player == m_players.end();
    if (isNew) {
        constexpr std::uint64_t firstUserId = 10001;
        // Ids follow from the size of the list: the first player gets 10001, the third 10003. They
        // stay unique because players are never removed; whoever adds a removal needs another way
        // to number them. The insertion may move the list, so the iterator is taken anew from its
        // result.
        player = m_players.insert(player, {authId, firstUserId + m_players.size(), {}});
        Save();
    }
    json::object& packet = reply.at("packet").as_object();
    packet["userCreated"] = isNew;
    player->FillInto(packet["myData"].as_object());
    return reply;
}

json::value Players::ChangeNationName(const JsonObject& arguments) {
    const auto player = std::ranges::find(m_players, arguments.Get("uid", std::uint64_t{0}), &Player::userId);
    const std::string name = arguments.Get("aftNationName", "");
    if (player == m_players.end() || name.empty())
        return {{"success", false}, {"errorType", "Invalid UserID"}};
    // The search includes the player too, so asking for the name one already has is answered with
    // alreadyExist.
    if (std::ranges::find(m_players, name, &Player::nationName) != m_players.end())
        return {{"success", false}, {"packet", {{"alreadyExist", true}}}};
    player->nationName = name;
    Save();
    json::object myData;
    player->FillInto(myData);
    return {{"success", true}, {"packet", {{"nationName", name}, {"myData", std::move(myData)}}}};
}
