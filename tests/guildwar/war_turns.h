// The turns of the local server's guild wars.
#pragma once

#include "net/server_time.h"
#include "server/game_server.h"
#include "server/guild/running_war.h"
#include "server/world.h"
#include "support/test_application.h"

// Passes the time, for the server and the client, until the next even or odd turn has just begun: in even
// turns guilds declare war in the first battle world and fight in the second, in odd ones the other way
// round.
inline void PassTimeToTurn(TestApplication& app, bool isEven) {
    DateTime reached;
    app.server().Visit([&](World& world) {
        constexpr std::int64_t turn = GuildWar::RunningWar::length / 1000, after = 5;  // seconds
        const auto now = static_cast<std::int64_t>((world.Now() - DateTime::UnixEpoch).totalSeconds());
        const std::int64_t begins = (now / turn + (now / turn % 2 == (isEven ? 0 : 1) ? 2 : 1)) * turn;
        world.PassTime(TimeSpan::FromSeconds(static_cast<double>(begins + after - now)));
        reached = world.Now();
    });
    ServerTime::Set(reached);
}
inline void GoWhereGuildsDeclareWar(TestApplication& app) { PassTimeToTurn(app, true); }
inline void GoWhereGuildsFight(TestApplication& app) { PassTimeToTurn(app, false); }
