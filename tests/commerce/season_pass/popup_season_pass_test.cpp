#include "commerce/season_pass/popup_season_pass.h"

#include <gtest/gtest.h>

#include "world/entered_world_map.h"

namespace {

struct SeasonPassScreenTest : EnteredWorldMap {
    void Press(const auto& place) {
        app.Tap(place);
        app.Step(5);
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Step(20);
    }
};

}  // namespace

TEST_F(SeasonPassScreenTest, LeadsFromTheMapToItsPurchase) {
    Enter();
    ASSERT_TRUE(app.WaitUntil([&] { return app.Get("Btn_SeasonPass").IsActive(); }));
    Press("Btn_SeasonPass");
    ASSERT_FALSE(app.stage().FindComponents<PopupSeasonPass>().empty());
    app.Step(40);
    app.SavePicture("season_pass");
    Press("PopupSeasonPass/BtnPurchase");
    app.Step(40);
    app.SavePicture("season_pass_pay");
}
