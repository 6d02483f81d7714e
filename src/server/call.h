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

// What a request tells is kept, and told to others, as clients read it, and no more of it than a rule knows:
// serials have 64 bits, all other numbers 32, names of things are short, and each thing of a list counts
// once.

// Refuses an empty name, and an endless one.
std::string NameIn(const JsonObject& told, std::string_view member, const char* errorType = "invalid id");
template <class Id = ServerRecords::Key>
std::set<Id> EachIn(const JsonObject& told, std::string_view member) {
    std::vector<Id> ids;
    if (const json::value list = told.Nested(member); !list.is_null()) ReadJson(list, ids);
    return {ids.begin(), ids.end()};
}
// The members that are numbers, or lists of them; those that the request lacks are left out.
json::object NumbersIn(const JsonObject& told, std::initializer_list<const char*> members);

class Serves {
public:
    Serves(std::initializer_list<std::pair<const char*, ServerHandler>> handlers);
    static ServerHandler Find(std::string_view path);  // none for a path that nobody serves
    static const std::map<std::string_view, ServerHandler>& All();
};
