// How the local game server answers a request. Each source lists the paths that it serves:
//
//     void ChangeMayor(Call& call) {
//         json::object& town = call.player["towns"].Change(call.arguments.Get("townId", 0));
//         Require(IdOf(town, "owner") == call.player.uid, "not your town");
//         town["mayor_unit"] = call.arguments.Get("unitId", 0);
//     }
//     const Serves towns({{"/town/changeMayor", ChangeMayor}});
//
// Rows gives the server's own tables here. Handlers can't use the client's objects: those are on the other
// side of the wire.
#pragma once

#include "server/socket_io_server.h"
#include "server/world.h"

struct Call {
    const JsonObject arguments;
    World& world;
    Holder& player;
    SocketIoServer& sockets;
    json::object packet = {};  // the reply's "packet", besides changed records
    json::object reply = {};   // members of the reply beside its "packet"
    json::object myData = {};  // members of "myData" that aren't kept as records
};

using ServerHandler = void (*)(Call&);

class Serves {
public:
    Serves(std::initializer_list<std::pair<const char*, ServerHandler>> handlers);
    static ServerHandler Find(std::string_view path);  // none for a path that nobody serves
};
