// Every screen that a lord of long standing can reach, opened by taps and left again.
#include <cstdlib>

#include "support/explorer.h"
#include "world/entered_world_map.h"

namespace {

const char* Setting(const char* name, const char* otherwise) {
    const char* const value = std::getenv(name);
    return value ? value : otherwise;
}

// Begins before the land each time the tour has lost its way.
struct Stay : EnteredWorldMap {
    void TestBody() override {}
    void Begin() {
        app.graphics().SetResolution(std::atoi(Setting("TOUR_WIDTH", "1280")),
                                     std::atoi(Setting("TOUR_HEIGHT", "720")));
        Enter("lord");
    }
};

}  // namespace

TEST(GrandTour, OpensEveryScreen) {
    std::unique_ptr<Stay> stay;
    Explorer explorer(
        [&]() -> TestApplication& {
            stay.reset();
            stay = std::make_unique<Stay>();
            stay->Begin();
            return stay->app;
        },
        Setting("TOUR_PICTURES", ""));
    explorer.depth = std::atoi(Setting("TOUR_DEPTH", "3"));
    explorer.Explore(std::atoi(Setting("TOUR_TAPS", "300")));
    for (const std::string& screen : explorer.screens()) std::printf("SCREEN %s\n", screen.c_str());
}
