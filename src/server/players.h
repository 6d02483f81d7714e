// The players whom the local game server knows. They are kept in a file, so that the next start finds them
// again.
#pragma once

#include <filesystem>

#include "core/json.h"

class Players {
public:
    explicit Players(std::filesystem::path file);

    // Fills what is the player's own into the reply that newcomers get.
    json::value Login(const JsonObject& arguments, json::value reply);
    json::value ChangeNationName(const JsonObject& arguments);

private:
    struct Player {
        std::string authId;  // the account
        std::uint64_t userId = 0;
        std::string nationName;

        void Read(const JsonObject& json);
        void Serialize(JsonWriter& writer) const;
        void FillInto(json::object& myData) const;
    };
    void Save() const;

    const std::filesystem::path m_file;
    std::vector<Player> m_players;
};
