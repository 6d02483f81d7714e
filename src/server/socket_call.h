// How the local game server hears what clients send over their sockets: chat, matches, wars. Each source
// lists the events that it hears, beginning with the one with which players register:
//
//     void Join(SocketCall& call) {
//         call.peer.Join(call.data.Get("RoomId", ""));
//         call.sockets.Relay("enter", "inn", "joined", {{"uid", call.player.uid}}, &call.peer);
//     }
//     const Hears inn({{"enter", Welcome, "uid", "key"}, {"joinRoom", Join}, {"disconnect", Leave}});
//
// Replies to requests have told the player where to connect, and the key: call.sockets.info() and
// GetKey(call.player.uid).
#pragma once

#include "server/socket_io_server.h"
#include "server/world.h"

struct SocketCall {
    const JsonObject data;
    World& world;
    Holder& player;
    SocketIoServer& sockets;
    SocketIoServer::Peer& peer;
};

struct SocketEvent {
    const char* name;
    void (*handler)(SocketCall&);
    // The members of a registering event that hold the player's id and key.
    const char* uidMember = nullptr;
    const char* keyMember = nullptr;
    // The registering event of the same list: the other events are heard only from players who have
    // registered with it.
    std::string_view service = {};
};

class Hears {
public:
    Hears(std::initializer_list<SocketEvent> events);
    static const std::vector<SocketEvent>& All();
};
