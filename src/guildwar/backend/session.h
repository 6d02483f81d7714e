// The way to the servers of one guild war: one takes orders, one hands out the world, and one tells of each
// step as it happens. The servers know the player by a key that the game server gives for an hour.
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"
#include "net/http_request.h"

class SocketIoClient;

namespace GuildWar {

// A war as the game server announces it.
struct WorldMetaData {
    struct Server {
        std::string uuid, ip;
        int port = 0;

        bool IsThere() const;
        std::string address() const { return ip + ':' + std::to_string(port); }
    };

    void Read(const JsonObject& json);
    bool HasServers() const {
        return socketServer.IsThere() && logicServer.IsThere() && distributorServer.IsThere();
    }

    int season_key = 0, clan_db_shard = 0, world_id = 0, instance_index = 0;
    std::string map;
    Server socketServer, logicServer, distributorServer;
};

// When a season's guilds can join, and when they fight.
struct ScheduleData {
    void Read(const JsonObject& json);

    int season_detail_key = 0;
    bool is_created = false;
    DateTime season_end, attend_start, attend_end, play_start, play_end;
};

class Session : public engine::Component {
public:
    // Tells of the world's steps, by their numbers.
    engine::Callback<void(const JsonObject& steps, int toSeq)> onHistory;
    engine::Callback<void()> onRefused;  // the server gave no key; the session asks again

    void Enter(const WorldMetaData& world);
    void Leave();
    bool HasKey() const { return !m_authKey.empty(); }
    bool IsInWorld() const { return m_isInWorld; }

    engine::RoutineOf<Reply> Send(WorldMetaData::Server server, std::string path, RequestArguments arguments,
                                  bool showIndicator);

private:
    engine::Routine KeepKey();
    void Register();
    void EmitWorld(const char* event);
    bool IsOurs(const JsonObject& data) const;

    WorldMetaData m_world;
    std::string m_authKey;
    SocketIoClient* m_socket = nullptr;
    bool m_isInWorld = false;
};

}  // namespace GuildWar
