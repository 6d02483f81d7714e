/*
 * Swaps the endMovie script step for a counter, runs a script command that names a film, and
 * checks for five rows of name, file and tap that the step comes exactly once. Each row gets its
 * own content folder and application.
 */
#include "script/show/movie_player.h"

#include <gtest/gtest.h>

#include "engine/files/files.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "support/content_folder.h"
#include "support/film_file.h"
#include "support/test_application.h"

TEST(MoviePlayer, LetsTheTutorialGoOnHoweverTheFilmEnds) {
    // The unary plus below makes the lambda a function pointer, which can't capture, so the
    // counter is static and is set back for each row.
    static int goneOn;
    auto& step = Steps<ScriptStep>::At(ScriptStep::endMovie);
    const auto before = std::exchange(
        step, +[] { return ++goneOn, 0; });
    const std::string film = FilmFile(5);
    const struct {
        const char* name;
        std::string file;
        bool isSkipped;
        bool isKept;
    } cases[] = {{"film.avi", film, false, false},
                 {"film.avi", film, true, false},
                 {"film.avi", film.substr(0, film.size() / 2), false, true},
                 {"missing.avi", film, false, false},
                 {"../preferences.json", film, false, false}};
    for (const auto& [name, file, isSkipped, isKept] : cases) {
        SCOPED_TRACE(name);
        const ContentFolder content = {{"Movies/film.avi", file}};
        TestApplication app({SOURCE_FOLDER "/sample", content.path()});
        goneOn = 0;
        const auto scenes = XmlImporter::Read(R"(<Event><Cmd ID="1"><Cmd ID="826"><MovieName>)" +
                                              std::string(name) + "</MovieName></Cmd></Cmd></Event>");
        scenes[0]->children[0]->Do();
        app.LoadScene("Movie");
        app.Step(3);
        if (isSkipped) app.Tap("UI Root/Movie");
        EXPECT_TRUE(app.StepUntil([&] { return goneOn > 0; }));
        // A second call would show itself in these sixty steps.
        app.Step(60);
        EXPECT_EQ(goneOn, 1);
        EXPECT_EQ(app.files().Exists("Movies/film.avi"), isKept);
    }
    // The step table outlives this test.
    step = before;
}
