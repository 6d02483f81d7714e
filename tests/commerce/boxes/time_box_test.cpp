/*
 * Tests the price of opening a time box at once as a plain calculation, then plays the boxes
 * through the screens of a running client and its server. The fixture finds popups, slots and the
 * player's boxes, and each step waits for the state that the next tap needs. One long test carries
 * the same two boxes from purchase to decision, so its blocks depend on their order.
 */
#include "commerce/time_boxes/popup_time_box.h"

#include <gmock/gmock.h>

#include "commerce/time_boxes/panel_time_box_info.h"
#include "commerce/time_boxes/time_box_open.h"
#include "commerce/time_boxes/time_box_slot_item.h"
#include "commerce/time_boxes/time_box_util.h"
#include "net/http_request.h"
#include "server/game_server.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "world/entered_world_map.h"

using namespace engine;

namespace {

struct TimeBoxTest : EnteredWorldMap {
    template <class Popup>
    Popup* WaitFor() {
        // A popup counts as open only once input is accepted again, since a tap made earlier could
        // be lost. On failure a picture is saved and an exception ends the test, so callers can
        // use the result without a null check.
        if (!app.WaitUntil([&] { return app.stage().FindComponent<Popup>() && Util::GetInputState(); })) {
            app.SavePicture("time_box_failure");
            throw std::runtime_error("nothing opens");
        }
        app.Step(20);
        return app.stage().FindComponent<Popup>();
    }
    // Places count from zero in the order in which the slot items are found, while Box takes
    // indices from one: Slot(0) goes with Box(1), and Slot(1) with Box(2).
    Object& Slot(int place) {
        return app.stage().FindComponents<TimeBoxSlotItem>()[static_cast<std::size_t>(place)]->object();
    }
    UserTimeBoxes::Pointer Box(int slot) { return player.userTimeBoxes->GetBoxByIndex(slot); }
};

}  // namespace

TEST(TimeBoxUtil, AsksGoldForEachMinuteThatHasBegun) {
    // Fractions of a second are dropped before minutes are rounded up, at 5 gold each: 60.5
    // seconds count as 60 and cost 5, while 61 begin a second minute and cost 10. Time that has
    // run out costs nothing, never less.
    const auto cost = [](double seconds) {
        return TimeBoxUtil::GetOpenBoxImmediateCost(TimeSpan::FromSeconds(seconds));
    };
    EXPECT_EQ(cost(-5), 0);
    EXPECT_EQ(cost(0.5), 0);
    EXPECT_EQ(cost(1), 5);
    EXPECT_EQ(cost(60.5), 5);
    EXPECT_EQ(cost(61), 10);
    EXPECT_EQ(cost(3600), 300);
}

TEST_F(TimeBoxTest, BoxesWaitInSlotsUntilTheyAreOpened) {
    Enter("lord");
    bool isBought = false;
    // The box is bought by a direct request, which keeps the shop's screens out of this test. The
    // reply writes to a local variable, so the test has to wait for it before going on.
    HttpRequest::Send("/goodsshop/goodsShopBuyItem", {{"pdID", 9800004}, {"market", "test"}},
                      [&](const Reply& reply) { isBought = reply.success(); });
    ASSERT_TRUE(app.WaitUntil([&] { return isBought; }));
    app.Step(80);
    app.SavePicture("time_box_map");
    app.Tap("Btn_TimeBox");
    WaitFor<PopupTimeBox>();
    app.SavePicture("time_box_slots");

    const int gold = player.info->gold;
    app.Tap(*Slot(0).Find("Box/OpenNow"));
    app.Tap(*WaitFor<PanelPopup2Buttons>()->Part("2btn/btn_yes"));
    auto* const cards = WaitFor<TimeBoxOpen>();
    EXPECT_EQ(player.info->gold, gold - 40) << "gold pays for eight minutes";
    app.server().Visit([&](World& world) {  // what was opened in time can be chosen later
        world.Of(player.info->uid)["timeBoxes"].Change(Box(1)->srl)["expire_date"] = "2020-01-01 00:00:00";
    });
    app.Tap(*cards->object().Find("BtnOpenAll"));
    ASSERT_TRUE(app.WaitUntil([&] { return cards->object().Find("Choose")->IsActive(); }));
    app.Step(40);
    app.Tap(*cards->object().Find("Cards")->Child(1)->Find("Front/Name"));
    app.Step(20);
    app.SavePicture("time_box_choice");
    // The window is closed without taking the selected card, so the box has to stay in Decide.
    app.Tap(*cards->object().Find("BtnClose"));
    ASSERT_TRUE(app.WaitUntil([&] { return !app.stage().FindComponent<TimeBoxOpen>(); }));
    EXPECT_EQ(Box(1)->status, EnumData::TimeBoxStatus::Decide);

    app.Step(40);
    app.Tap(*Slot(1).Find("Box/Drop"));
    app.Tap(*WaitFor<PanelPopup2Buttons>()->Part("2btn/btn_yes"));
    ASSERT_TRUE(app.WaitUntil([&] { return Box(2)->status == EnumData::TimeBoxStatus::Decide; }));
    app.Step(40);
    app.SavePicture("time_box_free_slots");

    app.Tap(*app.stage().FindComponent<PopupTimeBox>()->object().Find("Info"));
    WaitFor<PanelTimeBoxInfo>();
    app.SavePicture("time_box_info");
    // One press for the info panel and one for the box popup beneath it, so that ShowUI starts
    // from the map.
    for (int i = 0; i < 2; ++i) {
        app.PressKey(engine::Key::Escape);
        app.Step(40);
    }

    // Whoever comes from the arena wants its boxes, though another one can be opened.
    Box(1)->status = EnumData::TimeBoxStatus::Open;
    // Only the client's own box was set to Open, which is enough here, as the choice of the tab is
    // all that is checked.
    PopupTimeBox::ShowUI(PopupTimeBox::TabMode::Arena);
    const Object& popup = WaitFor<PopupTimeBox>()->object();
    EXPECT_EQ(popup.GetInChildren<ZorvikTabButtons>()->selected()->object().name(), "BtnArena");
}
