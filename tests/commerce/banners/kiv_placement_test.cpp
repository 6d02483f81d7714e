/*
 * Feeds two banners to KivPlacement as JSON and taps the button of the one that is shown.
 * Deserialize fills the queue, DequeueBanner shows the first banner, and closing it brings up the
 * next. The same banners are then sent again to see which ones come back.
 */
#include "commerce/banners/kiv_placement.h"

#include <gmock/gmock.h>

#include "world/entered_world_map.h"

using namespace engine;

struct KivPlacementTest : EnteredWorldMap {
    // Gives null when no banner is open, which is how the test sees that the queue has run out.
    KivPlacement* Shown() { return app.stage().FindComponent<KivPlacement>(); }
    void Send(const char* banners) { KivPlacement::Deserialize(JsonObject(json::parse(banners))); }
};

TEST_F(KivPlacementTest, BannersFollowEachOtherAndCanBeHiddenForToday) {
    Enter("lord");
    constexpr const char* banners = R"({"bannerList": [
        {"bannerId": 1, "width": 800, "height": 600, "imgList": [{"imgURL": "", "right": 800, "bottom": 600}],
         "buttonList": [{"left": 600, "right": 800, "bottom": 100, "type": 4}]},
        {"bannerId": 2, "width": 720, "height": 1280, "rotation": 1, "imgList": [{"right": 1280, "bottom": 720}],
         "buttonList": [{"left": 500, "right": 720, "bottom": 180, "type": 3}]}]})";
    const auto tapButton = [&] {
        // The banner is looked up at every step, as the next one may be a different object.
        ASSERT_TRUE(app.WaitUntil([&] { return Shown() && Util::GetInputState(); }));
        app.Step(20);
        app.Tap(*Shown()->object().Find("KivPlacementButton"));
        app.Step(20);
    };
    Send(banners);
    KivPlacement::DequeueBanner();
    tapButton();
    tapButton();
    EXPECT_FALSE(Shown());

    Send(banners);
    KivPlacement::DequeueBanner();
    // One tap is enough this time: the first banner's button had hidden it for the day, while the
    // second banner comes back.
    tapButton();
    EXPECT_FALSE(Shown()) << "the first banner is hidden";
}
