// Every screen that a lord of long standing can reach, opened by taps and left again. scripts/grand-tour goes
// further, in all languages and shapes of screen, and keeps pictures.
#include <gmock/gmock.h>

#include <cstdlib>

#include "support/explorer.h"
#include "world/entered_world_map.h"

namespace {

int Setting(const char* name, int otherwise) {
    const char* const value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

// A stay on the world map. The tour begins a new one each time it has lost its way.
struct Stay : EnteredWorldMap {
    void TestBody() override {}
    void Begin() {
        const char* const beginning = std::getenv("TOUR_BEGINNING");
        Enter(beginning ? beginning : "lord");
    }
};

}  // namespace

TEST(GrandTour, FindsNothingToComplainOf) {
    const char* const pictures = std::getenv("TOUR_PICTURES");
    std::unique_ptr<Stay> stay;
    Explorer explorer(
        [&]() -> TestApplication& {
            stay.reset();
            stay = std::make_unique<Stay>();
            stay->Begin();
            return stay->app;
        },
        pictures ? pictures : "");
    explorer.depth = Setting("TOUR_DEPTH", 2);
    explorer.Explore(Setting("TOUR_TAPS", 400));
    EXPECT_THAT(explorer.faults(), testing::IsEmpty());
}
