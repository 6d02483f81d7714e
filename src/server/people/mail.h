// Letters on the local game server: "_mails" of each player. Clients hear of new letters by asking.
#pragma once

#include "server/world.h"

constexpr int mailOfTheGame = 1;  // a type; clients translate its texts, but show those of players as written

// A letter as clients read it: {{"type", 0}, {"sender_id", uid}, {"title", "…"}, {"message", "…"}}. Its
// "rewards" are told as in replies.
void SendMail(World& world, Holder& receiver, json::object mail);
// Sends a letter of the game data, with its reward.
void SendMail(World& world, Holder& receiver, int mailId, int type);
// Letters go when their time is over. Of those that players have written only some are kept: the oldest one of
// whoever has written most makes way, so that nobody's letters push out those of others.
void ForgetOldMail(const World& world, Holder& receiver);

// The letters that a new account finds: a welcome, and for a lord of long standing one of each kind.
void SettleMail(World& world, Holder& player, bool isLord);
