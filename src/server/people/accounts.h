// Who has an account on the local game server, and with what an account begins.
#pragma once

#include "server/world.h"

// None for an id that nobody has.
Holder* FindAccount(World& world, std::string_view authId);
Holder* FindByName(World& world, const std::string& nationName);
// With what newcomers get, as "myData" tells it; "lord" begins as a lord of long standing instead, who has
// all that any feature asks for.
Holder& MakeAccount(World& world, const std::string& authId, const json::object& newcomer,
                    std::string_view beginning);
// What replies tell of the clock.
json::object TimeOf(const World& world);
