// A newcomer, a lord and a ruler who play for a while, stay away and come back. scripts/restless lets them go
// on for hours.
#include <gmock/gmock.h>

#include <cstdlib>

#include "engine/files/files.h"
#include "support/restless_player.h"

namespace {

int Setting(const char* name, int otherwise) {
    const char* const value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

void Play(const char* beginning) {
    const int seed = Setting("RESTLESS_SEED", 1);
    RestlessPlayer player(static_cast<unsigned>(seed), beginning);
    const bool isLong = std::getenv("RESTLESS_SEED") || std::getenv("RESTLESS_DIARY");
    player.isParticular = isLong;
    if (!isLong) player.longestStay = 15;
    const char* const notes = std::getenv("RESTLESS_NOTES");
    if (notes) player.Learn(engine::ReadFile(notes).value_or(""));
    if (const char* const diary = std::getenv("RESTLESS_DIARY")) {
        player.Repeat(engine::ReadFile(diary).value_or(""));
    } else {
        static constexpr double days[] = {1, 7, 0.3, 31, 3, 1, 92, 180};
        for (int stay = 0; stay < Setting("RESTLESS_STAYS", 3); ++stay) {
            if (stay > 0) player.StayAway(days[(stay + seed) % 8]);
            player.Stay(Setting("RESTLESS_DEEDS", 120));
        }
    }
    if (notes) EXPECT_TRUE(engine::WriteFile(notes, player.notes()));
    if (const char* const file = std::getenv("RESTLESS_WRITE"))
        EXPECT_TRUE(engine::WriteFile(file, player.diary()));
    EXPECT_THAT(player.faults(), testing::IsEmpty());
}

}  // namespace

TEST(RestlessPlayer, FindsNothingAsNewcomer) { Play(""); }
TEST(RestlessPlayer, FindsNothingAsLord) { Play("lord"); }
TEST(RestlessPlayer, FindsNothingAsRuler) { Play("ruler"); }
