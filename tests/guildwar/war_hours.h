// The hours of the local server's guild wars.
#pragma once

#include "net/server_time.h"
#include "server/world.h"
#include "support/test_application.h"

// Goes on, for the server and the client, to some minutes into the next hour of that kind: in even ones guilds
// declare war in the first battle world, in odd ones they fight there.
inline void PassTimeToHour(TestApplication& app, bool isEven) {
    DateTime reached;
    app.server().Visit([&](World& world) {
        constexpr std::int64_t hour = 3600, minutes = 300;  // in seconds
        const auto now = static_cast<std::int64_t>((world.Now() - DateTime::UnixEpoch).totalSeconds());
        const std::int64_t begins = (now / hour + (now / hour % 2 == (isEven ? 0 : 1) ? 2 : 1)) * hour;
        world.PassTime(TimeSpan::FromSeconds(static_cast<double>(begins + minutes - now)));
        reached = world.Now();
    });
    ServerTime::Set(reached);
}
inline void GoWhereGuildsDeclareWar(TestApplication& app) { PassTimeToHour(app, true); }
inline void GoWhereGuildsFight(TestApplication& app) { PassTimeToHour(app, false); }
