// Letters on the local game server: "_mails" of each player, who hears of them by asking.
#pragma once

#include "server/world.h"

// A letter as clients read it: {{"type", 0}, {"sender_id", uid}, {"title", "…"}, {"message", "…"}}. What lies
// in it is told in "rewards", as in replies.
void SendMail(World& world, Holder& receiver, json::object mail);
// One that the game data has, with its reward.
void SendMail(World& world, Holder& receiver, int mailId, int type);

// What a new account finds: a welcome, and for a lord of long standing a letter of each kind.
void SettleMail(World& world, Holder& player, bool isLord);
