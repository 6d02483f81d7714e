#include "script/show/movie_player.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "script/event_scenario.h"
#include "support/film_file.h"
#include "support/test_application.h"

TEST(MoviePlayer, LetsTheTutorialGoOnHoweverTheFilmEnds) {
    static int goneOn;
    auto& step = Steps<ScriptStep>::At(ScriptStep::endMovie);
    const auto before = std::exchange(
        step, +[] { return ++goneOn, 0; });
    const std::string film = FilmFile(5);
    const struct {
        const char* what;
        std::string file;
        bool isSkipped;
        bool isKept;
    } cases[] = {{"whole", film, false, false},
                 {"skipped", film, true, false},
                 {"cut", film.substr(0, film.size() / 2), false, true},
                 {"missing", "", false, false}};
    for (const auto& [what, file, isSkipped, isKept] : cases) {
        SCOPED_TRACE(what);
        TestApplication app;
        goneOn = 0;
        MoviePlayer::movieName = "film.avi";
        if (!file.empty()) ASSERT_TRUE(app.files().Write("film.avi", file));
        app.LoadScene("Movie");
        app.Step(3);
        if (isSkipped) app.Tap("UI Root/Movie");
        EXPECT_TRUE(app.StepUntil([&] { return goneOn > 0; }));
        app.Step(60);
        EXPECT_EQ(goneOn, 1);
        EXPECT_EQ(app.files().Exists("film.avi"), isKept);
    }
    step = before;
}
