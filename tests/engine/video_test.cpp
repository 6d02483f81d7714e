/*
 * Builds tiny AVI films in memory, writes them to a temporary folder and plays them through Video,
 * checking the pictures, the sound and the end. Number and Chunk make the fields and the nested
 * chunks from which Film puts a whole file together. The times handed to Advance count from the
 * start of the film and rise from call to call, so no real clock is needed. Sound is fetched apart
 * from the pictures: TakeSound hands out what has gathered since it was last called.
 */
#include "engine/video.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/log.h"
#include "support/temporary_folder.h"

using namespace engine;

namespace {

// Takes the number's bytes as they lie in memory, which on a little-endian machine is the order
// AVI wants. With bytes = 2 the lower half remains: 24 becomes 18 00.
std::string Number(std::uint32_t value, int bytes = 4) {
    return std::string(reinterpret_cast<const char*>(&value), static_cast<std::size_t>(bytes));
}
// No fill byte is added, so contents must have an even length, as a picture's 24 bytes and its
// sound's 800 have; RIFF aligns chunks to two bytes.
std::string Chunk(const std::string& name, const std::string& bytes) {
    return name + Number(static_cast<std::uint32_t>(bytes.size())) + bytes;
}

// Uncompressed 4 x 2 pictures, ten a second, each of one colour (blue, green, red), with a second's share of
// 8-bit sound at 8000 Hz beside each.
std::string Film(std::initializer_list<std::string> colors) {
    const auto count = static_cast<std::uint32_t>(colors.size());
    const auto stream = [](const std::string& kind, std::uint32_t scale, std::uint32_t rate,
                           std::uint32_t length, std::uint32_t sampleSize, const std::string& format) {
        // A stream runs at rate / scale units a second: 10 / 1 for the pictures, 8000 / 1 for the
        // sound.
        return Chunk("LIST", "strl" +
                                 Chunk("strh", kind + Number(0) + Number(0) + Number(0) + Number(scale) +
                                                   Number(rate) + Number(0) + Number(length) + Number(8000) +
                                                   Number(0) + Number(sampleSize) + Number(0) + Number(0)) +
                                 Chunk("strf", format));
    };
    std::string frames;
    for (const std::string& color : colors) {
        std::string picture;
        // A row is 4 pixels of 3 bytes, and 12 is a multiple of four, so the rows need no filling
        // up.
        for (int i = 0; i < 8; ++i) picture += color;
        // 800 samples last a tenth of a second, and 0xff is the loudest value of unsigned 8-bit
        // sound.
        frames += Chunk("00db", picture) + Chunk("01wb", std::string(800, '\xff'));
    }
    const std::string header = Number(100'000) + Number(0) + Number(0) + Number(0) + Number(count) +
                               Number(0) + Number(2) + Number(0) + Number(4) + Number(2) +
                               std::string(16, '\0');
    const std::string bitmap =
        Number(40) + Number(4) + Number(2) + Number(1, 2) + Number(24, 2) + std::string(24, '\0');
    const std::string sound =
        Number(1, 2) + Number(1, 2) + Number(8000) + Number(8000) + Number(1, 2) + Number(8, 2);
    return Chunk("RIFF", "AVI " +
                             Chunk("LIST", "hdrl" + Chunk("avih", header) +
                                               stream("vidsDIB ", 1, 10, count, 0, bitmap) +
                                               stream("auds" + Number(0), 1, 8000, count * 800, 1, sound)) +
                             Chunk("LIST", "movi" + frames));
}

}  // namespace

TEST(Video, ShowsEachPictureInItsTime) {
    const TemporaryFolder folder;
    // The lengths are given because the colours contain zero bytes, at which a plain literal would
    // end.
    ASSERT_TRUE(WriteFile(folder / "a.avi", Film({{"\xff\0\0", 3}, {"\0\xff\0", 3}, {"\0\0\xff", 3}})));
    Video video(folder / "a.avi");
    ASSERT_FALSE(video.HasFailed());
    const auto first = video.Advance(0);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->width, 4);
    EXPECT_EQ(first->height, 2);
    EXPECT_TRUE(first->At(3, 1) == Rgba(0, 0, 255));
    // The first picture stands until 0.1, so there is nothing new to show yet.
    EXPECT_FALSE(video.Advance(0.05));
    std::vector<std::int16_t> sound = video.TakeSound();
    EXPECT_GT(sound.size(), 2 * 0.1 * Video::soundRate) << "ahead of the pictures";
    const auto last = video.Advance(0.21);  // one was left out
    ASSERT_TRUE(last);
    EXPECT_TRUE(last->At(0, 0) == Rgba(255, 0, 0));
    EXPECT_FALSE(video.IsOver());
    video.Advance(0.29);
    EXPECT_FALSE(video.IsOver());
    std::ranges::copy(video.TakeSound(), std::back_inserter(sound));
    // Both portions together hold 0.3 seconds for two channels, so nothing was lost or told twice.
    EXPECT_NEAR(static_cast<double>(sound.size()), 2 * 0.3 * Video::soundRate, 200);
    EXPECT_GT(sound[sound.size() / 2], 20000);
    video.Advance(0.31);
    EXPECT_TRUE(video.IsOver());
    EXPECT_FALSE(video.HasFailed());
}

TEST(Video, SkippedOrBrokenOnesAreOver) {
    const TemporaryFolder folder;
    const std::string film = Film({{"\xff\0\0", 3}});
    ASSERT_TRUE(WriteFile(folder / "a.avi", film));
    Video video(folder / "a.avi");
    video.Skip();
    EXPECT_TRUE(video.IsOver());
    EXPECT_FALSE(video.Advance(0));
    // 100 bytes end just after the "strl" of the first stream, before the film has told its
    // format.
    ASSERT_TRUE(WriteFile(folder / "cut.avi", film.substr(0, 100)));
    ASSERT_TRUE(WriteFile(folder / "text.avi", "no film"));
    LogCapture log;
    for (const char* name : {"cut.avi", "text.avi", "missing.avi"}) {
        Video broken(folder / name);
        EXPECT_TRUE(broken.IsOver() && broken.HasFailed()) << name;
        EXPECT_FALSE(broken.Advance(0));
    }
    // One warning for each broken film; asking it for a picture afterwards adds none.
    EXPECT_EQ(log.Count(LogLevel::warning), 3);
}
