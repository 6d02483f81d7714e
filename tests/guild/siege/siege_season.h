// Steps through the season for tests of the guild sieges, on the local server.
#pragma once

#include "core/battle/scene_data_pipe.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "server/game_server.h"
#include "server/guild/guild_siege.h"
#include "support/test_application.h"

// Passes the time to just after the beginning of a WarSequence, of this season or the next.
inline void PassToSequence(TestApplication& app, int sequence) {
    app.server().Visit([=](World& world) {
        const Siege::Season season = Siege::SeasonOf(world);
        const int ahead = sequence - season.sequence + (sequence > season.sequence ? 0 : 4);
        const DateTime begin =
            season.begin + TimeSpan::FromMinutes(season.minutes * (season.sequence + ahead));
        world.PassTime(begin - world.Now() + TimeSpan::FromMinutes(1));
        ServerTime::Set(world.Now());
    });
}

inline bool Await(TestApplication& app, engine::RoutineOf<bool> request) {
    std::optional<bool> answer;
    const auto wait = [](engine::RoutineOf<bool> asked, std::optional<bool>& answered) -> engine::Routine {
        answered = co_await asked;
    };
    HttpRequest::instance().StartRoutine(wait(std::move(request), answer));
    EXPECT_TRUE(app.WaitUntil([&] { return answer.has_value(); }));
    return answer.value_or(false);
}

inline void PickHeroes(int count) {
    SceneDataPipe::instance().pickedUnitSrls.Clear();
    for (const auto& unit : *MyUserData::instance().units)
        if (const auto place = static_cast<int>(SceneDataPipe::instance().pickedUnitSrls.size());
            place < count)
            SceneDataPipe::instance().PickUnit(unit->srl, unit->id, true, place);
}
