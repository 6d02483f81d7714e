/*
 * Checks how popups present the growth of heroes and items, a choice of quantity, and a choice
 * among four buttons. Each test fills a popup, shows it, and compares its labels, active parts or
 * reported choices. The hero's data arrives through the player fixture, and later calls refill the
 * same popup to see that it switches its layout.
 */
#include "ui/popups/growth_popup.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/resource_manager.h"
#include "support/heroes.h"
#include "ui/popups/panel_popup_4buttons.h"

namespace {

struct GrowthPopups : testing::Test {
    GrowthPopups() {
        ResourceManager::instance();
        player.app.MakeUIRoot();
    }
    // A part that is missing or inactive reads as empty text, so a comparison fails instead of
    // dereferencing null.
    static std::string TextOf(const PanelPopupBase& popup, std::string_view part) {
        const engine::Object* const label = popup.Part(part);
        return label && label->IsActive() ? label->Get<engine::Label>()->text() : "";
    }
    Heroes player;
};

}  // namespace

TEST_F(GrowthPopups, TellThePriceOfTheNextLevel) {
    PanelPopup2Buttons& popup = *PanelPopup2Buttons::CreateInstance();
    player.TakeHero(R"("exp":150,"weapon":12)");
    GrowthPopup::SetUnitLevPractice(popup, player.Hero(1));
    popup.ShowPanel();
    EXPECT_EQ(TextOf(popup, "Center_1/Levelup/Lv"), "LV2/LV20");
    EXPECT_TRUE(popup.Part("Center_1/Levelup/inst_unit")->IsActive());
    EXPECT_FALSE(popup.Part("Center_1/Levelup/inst_item")->IsActive());
    EXPECT_TRUE(popup.Part("2btn/btn_purchase")->IsActive());
    int told = 0;
    // No step follows, so the callback has to run within the call itself instead of after an
    // animation.
    GrowthPopup::ReinforceGaugeEffect(popup, 90, [&] { ++told; });
    EXPECT_EQ(told, 1) << "the popup has stopped the battle";

    player.TakeHero(R"("exp":1900)");
    // The popup is reused: at the highest level it must swap the price of the next level for a
    // notice with a single button.
    GrowthPopup::SetUnitLevPractice(popup, player.Hero(1));
    EXPECT_EQ(TextOf(popup, "Center text_1line"), "최대 LV까지 성장되었습니다.");
    EXPECT_TRUE(popup.Part("1btn/btn")->IsActive());

    GrowthPopup::SetItemReinforce(popup, player.Hero(1).weaponItem());
    EXPECT_TRUE(popup.Part("Center_1/Levelup/inst_item")->IsActive());
    EXPECT_FALSE(popup.Part("Center_1/Levelup/inst_unit")->IsActive());
}

TEST_F(GrowthPopups, ASliderGoesByStepsAndPrices) {
    PanelPopup2Buttons& popup = *PanelPopup2Buttons::CreateInstance();
    // The price of 0 is a placeholder; the slider's function sets it to twice the quantity, so
    // 3000 shows as 6,000.
    popup.SetPurchase("구매", {EnumData::GoodsType::Gold, 0});
    popup.SetSlider(
        {.min = 2345, .max = 9500, .value = 3000, .step = 1000}, EnumData::GoodsType::Food,
        [](int quantity) { return quantity * 2; }, "얼마나");
    popup.ShowPanel();
    player.app.Step(10);
    const auto shown = [&] { return TextOf(popup, "2btn/btn_purchase/Icon_gold/Label"); };
    EXPECT_EQ(shown(), "6,000");
    player.app.Tap(*popup.Part("Slider/BtnControl/Btn_plus"));
    EXPECT_EQ(popup.GetSliderValue(), 4000);
    // From 4000 the first tap gives 3000, the second would pass the minimum and stops at 2345, and
    // the third changes nothing. The price is then 2 x 2345 = 4,690.
    for (int i = 0; i < 3; ++i) player.app.Tap(*popup.Part("Slider/BtnControl/Btn_minus"));
    EXPECT_EQ(popup.GetSliderValue(), 2345);
    EXPECT_EQ(shown(), "4,690");
}

TEST_F(GrowthPopups, AChoiceOfFourCantBeClosedWithoutChoosing) {
    PanelPopup4Buttons& choice = *PanelPopup4Buttons::CreateInstance();
    std::string chosen;
    choice.onSetContext = [&] {
        choice.SetTitle("한 턴 무르기");
        // The last argument switches the button off, so the tap on it below adds no "1".
        choice.SetButton(1, "취소", PanelPopup4Buttons::green, false);
        choice.SetButton(4, "포기", PanelPopup4Buttons::orange);
    };
    choice.OnBtn1.Add([&] { chosen += "1"; });
    choice.OnBtn4.Add([&] { chosen += "4"; });
    choice.OnCloseByTappingOutSideCallback = [&] { chosen += "beside "; };
    choice.ShowPanel();
    player.app.Step(10);
    EXPECT_EQ(TextOf(choice, "4btn/btn_4/Label"), "포기");
    player.app.SavePicture("four_buttons");
    player.app.Tap(*choice.Part("4btn/btn_1"));
    // The tap beside runs the callback but leaves the popup open. The fourth button is the one
    // that gives an answer.
    player.app.Tap(engine::Vec2{5, 5});
    EXPECT_TRUE(choice.object().IsActive());
    player.app.Tap(*choice.Part("4btn/btn_4"));
    EXPECT_EQ(chosen, "beside 4");
}
