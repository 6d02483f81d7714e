/*
 * Plays small films written to a temporary folder and checks pictures, sound and the way playing
 * ends. Advance takes the time since the start and returns a picture only when a new one is due,
 * while TakeSound hands over the sound gathered since it was last called. A film that can't be
 * played to its end counts as over and also as failed.
 */
#include "engine/drawing/video.h"

#include <gtest/gtest.h>

#include "engine/files/files.h"
#include "engine/log.h"
#include "support/film_file.h"
#include "support/temporary_folder.h"

using namespace engine;

TEST(Video, ShowsEachPictureInItsTime) {
    const TemporaryFolder folder;
    ASSERT_TRUE(WriteFile(folder / "a.avi", FilmFile(3)));
    Video video(folder / "a.avi");
    ASSERT_FALSE(video.HasFailed());
    const auto first = video.Advance(0);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->width, 4);
    EXPECT_EQ(first->height, 2);
    EXPECT_TRUE(first->At(3, 1) == Rgba(0, 0, 255));
    // Each picture lasts 0.1 s, so at 0.05 s the first is still showing and nothing new comes
    // back.
    EXPECT_FALSE(video.Advance(0.05));
    std::vector<std::int16_t> sound = video.TakeSound();
    // Sound is counted in single values with two channels side by side, so 0.1 s holds 2 * 0.1 *
    // soundRate of them.
    EXPECT_GT(sound.size(), 2 * 0.1 * Video::soundRate) << "ahead of the pictures";
    // The second picture was due at 0.1 s and the third at 0.2 s. At 0.21 s only the latest one is
    // given.
    const auto last = video.Advance(0.21);  // one picture was left out
    ASSERT_TRUE(last);
    EXPECT_TRUE(last->At(0, 0) == Rgba(255, 0, 0));
    EXPECT_FALSE(video.IsOver());
    video.Advance(0.29);
    EXPECT_FALSE(video.IsOver());
    // The sound taken earlier isn't handed out again, so both parts together have to make up the
    // 0.3 s of the film.
    std::ranges::copy(video.TakeSound(), std::back_inserter(sound));
    EXPECT_NEAR(static_cast<double>(sound.size()), 2 * 0.3 * Video::soundRate, 200);
    EXPECT_GT(sound[sound.size() / 2], 20000);
    video.Advance(0.31);
    EXPECT_TRUE(video.IsOver());
    EXPECT_FALSE(video.HasFailed());
}

TEST(Video, TellsWhetherItCameToItsEnd) {
    const TemporaryFolder folder;
    const std::string film = FilmFile(30);
    const struct {
        const char* name;
        std::string bytes;
        bool begins;
        bool failed;
    } cases[] = {{"whole.avi", film, true, false},
                 {"cut.avi", film.substr(0, film.size() / 2), true, true},
                 {"headless.avi", film.substr(0, 100), false, true},
                 {"text.avi", "no film", false, true}};
    LogCapture log;
    for (const auto& [name, bytes, begins, failed] : cases) {
        ASSERT_TRUE(WriteFile(folder / name, bytes));
        Video video(folder / name);
        EXPECT_EQ(video.Advance(0).has_value(), begins) << name;
        // Thirty pictures last 3 s, so this goes past the end of the whole film. The halved one
        // runs out of data on the way.
        video.Advance(3.1);
        EXPECT_TRUE(video.IsOver()) << name;
        EXPECT_EQ(video.HasFailed(), failed) << name;
    }
    EXPECT_TRUE(Video(folder / "missing.avi").HasFailed());
    // Four films have failed by now, the missing one included, but three warnings are expected.
    EXPECT_EQ(log.Count(LogLevel::warning), 3);
}
