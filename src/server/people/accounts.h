// The accounts on the local game server, and the goods with which an account begins.
#pragma once

#include "server/world.h"

// The account with this login; none when nobody has it.
Holder* FindAccount(World& world, std::string_view authId);
Holder* FindByName(World& world, const std::string& nationName);
// The account begins with what "myData" gives newcomers. With the beginning "lord" it is that of a lord of
// long standing, who has all that any feature asks for, and so much food and silver (0: what is usual).
Holder& MakeAccount(World& world, const std::string& authId, const json::object& newcomer,
                    std::string_view beginning, int stored);
void SettleDates(Holder& player);  // older accounts lack dates that clients read with the user
// Takes account of who has closed an account: whoever logs in again in time keeps it, the others' are
// dropped.
void SettleClosedAccounts(World& world, std::string_view authId);
// To begin costs nothing, but each nation takes everybody's room. Of those that have never fought only some
// are kept: who was seen last. Of the others not too many can begin in a day.
void RequireRoomForNewcomer(World& world);
void DropIdleNewcomers(World& world, const Holder& latest);
// Sets the flags of what is open here from the beginning. Accounts of older worlds lack some of them.
void OpenFeatures(Holder& player);
// Gives back the ticket for a hero who is recruited by nothing else. In older worlds the first ticket was for
// a hero who joins in the story.
void ReturnTickets(Holder& player);
// The server's clock as replies tell it.
json::object TimeOf(const World& world);
