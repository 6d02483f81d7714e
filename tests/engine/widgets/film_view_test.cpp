/*
 * Plays generated films in a FilmView inside a TestApplication and records how each one ends.
 * Cinema builds the stage and two files, a whole film and its first half. Play starts one of them
 * with a handler that adds to ends, and the tests then step the application by hand. An end is
 * told during a step or a tap, not within Play.
 */
#include "engine/widgets/film_view.h"

#include <gtest/gtest.h>

#include "engine/files/files.h"
#include "engine/widgets/ui_root.h"
#include "support/film_file.h"
#include "support/test_application.h"

using namespace engine;

namespace {

struct Cinema : testing::Test {
    Cinema() {
        app.stage().Create("UI Root")->Add<UIRoot>();
        Object* const object = app.stage().Create("film", &app.Get("UI Root"));
        view = object->Add<FilmView>();
        view->SetSize({800, 800});
        EXPECT_TRUE(WriteFile(folder / "whole.avi", film) &&
                    WriteFile(folder / "cut.avi", film.substr(0, film.size() / 2)));
    }
    void Play(const char* name) {
        // Forgets earlier ends, so that a test can play several films and see just the latest
        // one's.
        ends.clear();
        // The handler is bound to the view and adds to ends, so an end told twice would show up as
        // two entries.
        view->Play(folder / name, {view, [this](FilmView::End end) { ends.push_back(end); }});
    }
    const std::string film = FilmFile(20);  // two seconds
    const TemporaryFolder folder;
    TestApplication app;
    FilmView* view;
    std::vector<FilmView::End> ends;
};
using Ends = std::vector<FilmView::End>;

}  // namespace

TEST_F(Cinema, ShowsAFilmToItsEnd) {
    Play("whole.avi");
    // The first step brings the first picture, the other seven add 7 * 0.02 seconds. That is past
    // 0.1, so the second picture is up.
    app.Step(8, 0.02);  // 0.14 seconds after the first picture
    const auto at = [picture = app.graphics().TakePicture()](int x, int y) { return picture.At(x, y); };
    EXPECT_EQ(at(640, 360), Rgba(0, 255, 0));
    // The frame of 800 x 800 reaches beyond the upper edge, but the film fills just 800 x 400 of
    // it, from 160 to 560. The point at 30 lies in the black band.
    EXPECT_EQ(at(640, 30), Rgba(0, 0, 0)) << "as wide as the frame, and half as high";
    app.Step(92);
    EXPECT_EQ(ends, Ends());
    app.Step(2);
    EXPECT_EQ(ends, Ends{FilmView::End::played});
    EXPECT_FALSE(view->IsPlaying());
}

TEST_F(Cinema, GoesOnWhateverHappensToTheFilm) {
    Play("whole.avi");
    app.Step();
    app.Tap("film");
    // A whole second passes, after which a tap does skip the film.
    app.Step(50, 0.02);
    EXPECT_EQ(ends, Ends()) << "the tap was meant for what stood there before";
    app.Tap("film");
    EXPECT_EQ(ends, Ends{FilmView::End::skipped});

    Play("cut.avi");
    app.Step(60);
    EXPECT_EQ(ends, Ends{FilmView::End::failed}) << "the film breaks off";

    LogCapture log;
    Play("missing.avi");
    EXPECT_EQ(ends, Ends());
    app.Step();
    EXPECT_EQ(ends, Ends{FilmView::End::failed});

    // When everything is to be shown at once, a film isn't played but counts as skipped at the
    // next step.
    app.time().showsAtOnce = true;
    Play("whole.avi");
    app.Step();
    EXPECT_EQ(ends, Ends{FilmView::End::skipped});
}
