// A newcomer, a lord and a ruler who play for a while, stay away and come back: always the same days here.
// scripts/restless lets them go on for hours, each time in another way. So does .ci/run for some minutes,
// with RESTLESS_MINUTES: then only what the client has logged as an error fails, and whatever else they
// complain of is printed.
#include <gmock/gmock.h>

#include <chrono>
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
    player.isParticular = player.meetsOthers = std::getenv("RESTLESS_SEED") || std::getenv("RESTLESS_DIARY");
    if (player.meetsOthers && seed % 2) player.unrest = 4;
    const int minutes = Setting("RESTLESS_MINUTES", 0);
    const char* const notes = std::getenv("RESTLESS_NOTES");
    if (const char* const file = std::getenv("RESTLESS_WRITE")) player.KeepDiary(file);
    if (notes) player.Learn(engine::ReadFile(notes).value_or(""));
    if (const char* const diary = std::getenv("RESTLESS_DIARY")) {
        player.Repeat(engine::ReadFile(diary).value_or(""));
    } else {
        static constexpr double days[] = {1, 7, 0.3, 31, 3, 1, 92, 180};
        const std::chrono::duration<double> most = std::chrono::minutes(minutes);
        const auto begin = std::chrono::steady_clock::now();
        for (int stay = 0; minutes > 0 || stay < Setting("RESTLESS_STAYS", 3); ++stay) {
            if (minutes > 0) player.longestStay = (most - (std::chrono::steady_clock::now() - begin)).count();
            if (player.longestStay <= 0) break;
            if (stay > 0) player.StayAway(days[(stay + seed) % 8]);
            player.Stay(Setting("RESTLESS_DEEDS", 120));
        }
    }
    if (notes) EXPECT_TRUE(engine::WriteFile(notes, player.notes()));
    EXPECT_THAT(minutes > 0 ? player.errors() : player.faults(), testing::IsEmpty());
}

}  // namespace

TEST(RestlessPlayer, FindsNothingAsNewcomer) { Play(""); }
TEST(RestlessPlayer, FindsNothingAsLord) { Play("lord"); }
TEST(RestlessPlayer, FindsNothingAsRuler) { Play("ruler"); }
