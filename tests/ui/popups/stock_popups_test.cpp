/*
 * Checks the stock popups: their buttons and answers, prices and sliders, countdowns, notices,
 * toasts and ready-made messages. The fixture sets up the back key, a UI root and the overlay, and
 * its helper creates a popup, lets the test fill it, and then shows it. Tests tap parts by path
 * and learn of a closed popup from a Ref that has turned empty. Several also watch the battle
 * time, which an open popup holds still.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/time_controller.h"
#include "core/back_button.h"
#include "core/resource_manager.h"
#include "data/tables/units.h"
#include "engine/objects/template.h"
#include "engine/widgets/label.h"
#include "engine/widgets/text_input.h"
#include "net/server_time.h"
#include "player/units/user_unit.h"
#include "sample_data.h"
#include "support/test_application.h"
#include "ui/application_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/panel_popup_recommended_units.h"
#include "ui/popups/popup_center.h"
#include "ui/popups/stock_messages.h"

using EnumData::GoodsType;

namespace {

class StockPopupsTest : public testing::Test {
protected:
    void SetUp() override {
        ResourceManager::instance();
        app.stage().Create("Keys")->Add<BackButtonManager>();
        app.MakeUIRoot();
        // The toasts appear below this overlay, so it must exist before one is shown.
        Util::InstantiateOn(app.templates().Load("Prefabs/GUIPrefabs/Overlay"), nullptr);
        app.Step();
    }

    // Fills the popup before showing it, so its handlers and layout are in place when it opens.
    // type_identity_t keeps the parameter out of template deduction; a lambda could not be matched
    // to std::function otherwise. The returned Ref turns empty when the popup is destroyed.
    template <class Popup = PanelPopup2Buttons>
    engine::Ref<Popup> Open(std::type_identity_t<std::function<void(Popup&)>> fill = [](Popup&) {}) {
        Popup* const popup = Popup::CreateInstance();
        fill(*popup);
        popup->ShowPanel();
        app.Step(10);
        return popup;
    }
    void Tap(const PanelPopupBase& popup, std::string_view part) { app.Tap(*popup.Part(part)); }
    static std::string TextOf(const PanelPopupBase& popup, std::string_view part) {
        return popup.Part(part)->Get<engine::Label>()->text();
    }
    static bool IsRed(const PanelPopupBase& popup, std::string_view part) {
        return popup.Part(part)->Get<engine::Label>()->color() == Util::lacking;
    }
    // The buttons that can be tapped: "btn_cancel btn_yes".
    static std::string ButtonsOf(const PanelPopupBase& popup) {
        std::string names;
        // The names come out in the order of these rows and of their children, which is how a
        // reversed row can be told from a normal one. A row the layout lacks is skipped.
        for (const std::string_view row : {"1btn", "2btn", "2btn_Reverse", "3btn"}) {
            const engine::Object* const object = popup.Part(row);
            for (int i = 0; object && i < object->childCount(); ++i)
                if (object->Child(i)->IsActive()) names += " " + object->Child(i)->name();
        }
        return names.empty() ? names : names.substr(1);
    }

    TestApplication app;
};

}  // namespace

TEST_F(StockPopupsTest, TheLastHandlersAnswerDecidesWhetherAPopupCloses) {
    const auto silent = Open();
    EXPECT_EQ(silent->title(), "확인");
    Tap(*silent, "2btn/btn_yes");
    EXPECT_FALSE(silent) << "a button without handlers closes its popup";

    int answers = 0;
    const auto stubborn = Open([&](PanelPopup2Buttons& popup) {
        popup.OnYes.Add([&] { ++answers; });
        // The first handler returns nothing, the second asks to keep the popup open. Both run, and
        // the last one's answer counts.
        popup.OnYes.Add([&] { return ++answers, PopupState::KeepOpen; });
        popup.OnCancel.Add([&] { popup.ClosePanel(); });
    });
    Tap(*stubborn, "2btn/btn_yes");
    EXPECT_EQ(answers, 2);
    ASSERT_TRUE(stubborn);
    Tap(*stubborn, "2btn/btn_cancel");
    EXPECT_FALSE(stubborn);
}

static engine::Routine Ask(engine::Ref<PanelPopup2Buttons> popup, std::vector<PopupAnswer>& answers) {
    // Waits again after each answer for as long as the popup exists, so one that stays open can
    // give several. The popup is a Ref taken by value, which lets the loop notice its destruction.
    do answers.push_back(co_await WaitForAnswer(popup));
    while (popup);
}

TEST_F(StockPopupsTest, TheCallerLearnsWhichButtonWasPressed) {
    using enum PopupAnswer;
    std::vector<PopupAnswer> answers;
    auto& host = *app.stage().Create("Host")->Add<engine::Component>();
    // The answers are collected by reference in a routine that runs on after this returns, so the
    // vector has to outlive the popups.
    const auto ask = [&](std::type_identity_t<std::function<void(PanelPopup2Buttons&)>> fill) {
        const auto popup = Open(fill);
        host.StartRoutine(Ask(popup, answers));
        return popup;
    };
    Tap(*ask([](auto& popup) { popup.SetPurchase("구매", {GoodsType::Gold, 10}); }), "2btn/btn_purchase");
    ask([](auto&) {})->object().Destroy();
    app.Step();
    const auto name = ask([](auto& popup) { popup.StaysOpen = true; });
    Tap(*name, "2btn/btn_yes");
    Tap(*name, "2btn/btn_yes");
    ASSERT_TRUE(name);
    name->ClosePanel();
    app.Step(2);
    // The purchase counts as yes and ends its popup. The destroyed popup answers none. The one
    // that stays open gives yes for each tap, and none once it is closed from code.
    EXPECT_THAT(answers, testing::ElementsAre(yes, none, yes, yes, none));
}

TEST_F(StockPopupsTest, TapsBesideAPopupCountAsCancelOrElseAsConfirm) {
    std::string heard;
    const auto fill = [&](PanelPopup2Buttons& popup) {
        popup.OnConfirm.Add([&] { heard += "confirm "; });
        // The first popup gets both handlers and cancels. By the second the text is no longer
        // empty, so it has a confirm handler alone, and dismissing it confirms.
        if (heard.empty()) popup.OnCancel.Add([&] { heard += "cancel "; });
    };
    Open(fill);
    app.Tap(engine::Vec2{5, 5});
    Open(fill);
    app.PressKey(engine::Key::Escape);
    EXPECT_EQ(heard, "cancel confirm ");
}

TEST_F(StockPopupsTest, TheBattleStandsStillWhileAPopupIsOpen) {
    const auto first = Open(), second = Open();
    EXPECT_TRUE(TimeController::instance().paused());
    // Closing one of two popups isn't enough to resume the battle. The other is destroyed without
    // being closed, and that has to release the time as well.
    second->ClosePanel();
    EXPECT_TRUE(TimeController::instance().paused());
    first->object().DestroyNow();
    EXPECT_FALSE(TimeController::instance().paused());
}

TEST_F(StockPopupsTest, RecommendedHeroesAreNamed) {
    const SampleData data;
    const auto hero = [](int id) { return std::make_shared<UserUnit>(UserUnit::Description{.id = id}); };
    PanelPopupRecommendedUnits::Show({hero(1100001), hero(1100004)});
    app.Step(10);
    app.SavePicture("recommended_units");
    const auto read = [this](const char* part) {
        return app.Get(std::string("UI Root/PanelPopupRecommendedUnits/") + part)
            .Get<engine::Label>()
            ->text();
    };
    // The expected names come from the unit table, in the order in which the heroes were passed.
    EXPECT_EQ(read("Names"), Format("{0}, {1}", Rows<Unit>()[1100001]->name, Rows<Unit>()[1100004]->name));
    EXPECT_EQ(read("Count"), "총 2명");
    EXPECT_TRUE(TimeController::instance().paused());
    app.Tap("UI Root/PanelPopupRecommendedUnits/Close");
    EXPECT_FALSE(TimeController::instance().paused());
}

TEST_F(StockPopupsTest, EachLayoutShowsItsButtons) {
    const struct {
        std::function<void(PanelPopup2Buttons&)> fill;
        const char* buttons;
    } layouts[] = {
        {[](auto& popup) { popup.SetYes("사용"); }, "btn_cancel btn_yes"},
        {[](auto& popup) {
             popup.SetPurchase("구매", {GoodsType::Gold, 10});
         },
         "btn_cancel btn_purchase"},
        {[](auto& popup) { popup.SetTicketBtn(3); }, "btn_cancel btn_Ticket"},
        {[](auto& popup) { popup.SetConfirm("닫기"); }, "btn"},
        {[](auto& popup) { popup.SetYesReverse("예"); }, "btn_yes btn_cancel"},
        {[](auto& popup) {
             popup.SetPurchase("구매", {GoodsType::Gold, 10}), popup.SetCancel("취소");
         },
         "btn_cancel btn_purchase"},
    };
    const auto popup = Open();
    // The layouts are applied to one open popup in turn, so each also has to hide the buttons its
    // predecessor left behind.
    for (const auto& [fill, buttons] : layouts) {
        fill(*popup);
        EXPECT_EQ(ButtonsOf(*popup), buttons);
    }
    EXPECT_EQ(TextOf(*popup, "2btn/btn_cancel/Label"), "취소");
}

TEST_F(StockPopupsTest, PricesFollowTheQuantity) {
    std::vector<int> told;
    const auto popup = Open([&](PanelPopup2Buttons& popup) {
        popup.SetPurchase("구매", Price::Earned(GoodsType::Gold, 0));
        // The starting value of 9 is cut to the maximum of 5. At 10 each that costs 50 with a
        // limit of 30, so the price is red.
        popup.SetSlider({.min = -3, .max = 5, .value = 9}, 10, 30, "몇 번 훈련하시겠습니까?");
        popup.OnSlider.Add([&](int quantity) { told.push_back(quantity); });
    });
    EXPECT_EQ(popup->GetSliderValue(), 5);
    EXPECT_TRUE(IsRed(*popup, "2btn/btn_purchase/Icon_gold/Label"));
    Tap(*popup, "Slider/BtnControl/Btn_minus");
    Tap(*popup, "Slider/BtnControl/Btn_minus");
    // Two taps bring the quantity to 3 and the price to 30. That equals the limit, which still
    // counts as affordable.
    EXPECT_EQ(TextOf(*popup, "2btn/btn_purchase/Icon_gold/Label"), "30");
    EXPECT_FALSE(IsRed(*popup, "2btn/btn_purchase/Icon_gold/Label"));
    // The tap lands at the left end. The choice stops at 0, although the minimum given was -3.
    app.Tap(app.PlaceOf(*popup->Part("Slider/SliderControl")) - engine::Vec2{175, 0});
    EXPECT_EQ(popup->GetSliderValue(), 0);
    // The handler hears of changes made by the player; the value the slider starts with isn't
    // reported.
    EXPECT_THAT(told, testing::ElementsAre(4, 3, 0));
}

TEST_F(StockPopupsTest, AScaleCanShowMoreThanTheChoice) {
    const auto popup = Open([](PanelPopup2Buttons& popup) {
        popup.SetPurchase("훈련", {GoodsType::Gold, 10});
        popup.SetSlider(
            {.min = 2000, .max = 6000, .value = 9, .step = 500, .scaleMin = 0, .scaleMax = 10000},
            GoodsType::Gold, [](int quantity) { return quantity; }, "몇 번 훈련하시겠습니까?");
    });
    EXPECT_EQ(TextOf(*popup, "Slider/SliderControl/Max"), "10,000");
    EXPECT_EQ(popup->GetSliderValue(), 2000);
    const engine::Object& track = *popup->Part("Slider/SliderControl");
    app.Tap(app.PlaceOf(track) - engine::Vec2{22, 0});  // near 4,400
    // 4,400 is 8.8 steps of 500 and goes to the nearest, 9 steps or 4500. On the full scale that
    // places the handle at 0.45.
    EXPECT_EQ(popup->GetSliderValue(), 4500);
    EXPECT_FLOAT_EQ(track.Get<engine::Slider>()->value(), 0.45f);
    app.Step(2);
    app.SavePicture("quantity_slider");
    // This is near the right end of the track, far beyond the choice, so the quantity stops at
    // 6000.
    app.Tap(app.PlaceOf(track) + engine::Vec2{170, 0});
    EXPECT_EQ(popup->GetSliderValue(), 6000);

    const auto none = Open([](PanelPopup2Buttons& popup) {
        // With a maximum of 0 there is nothing to choose: the value of 1 is cut to 0, and plus
        // can't raise it.
        popup.SetSlider({.max = 0, .value = 1}, 10, 30, "몇 번 훈련하시겠습니까?");
    });
    Tap(*none, "Slider/BtnControl/Btn_plus");
    EXPECT_EQ(none->GetSliderValue(), 0);
}

TEST_F(StockPopupsTest, ACountdownClosesItsPopup) {
    bool answered = false;
    const DateTime start = *DateTime::Make(2020, 3, 1);
    ServerTime::Set(start);
    const auto popup = Open([&](PanelPopup2Buttons& popup) {
        // The extra half second covers the time that passes while the popup opens, so the text
        // still says 90 seconds and, a minute later, 30.
        popup.SetRemainedTime(start + TimeSpan::FromSeconds(90.5), "곧 시작합니다.");
        popup.OnCancel.Add([&] { answered = true; });
    });
    EXPECT_EQ(TextOf(*popup, "Center_1/Text_1line"), "1분 30초 남음");
    app.Step(1, 60);
    EXPECT_EQ(TextOf(*popup, "Center_1/Text_1line"), "30초 남음");
    // This passes the end of the countdown. The popup closes by itself, and that doesn't count as
    // cancelling.
    app.Step(1, 31);
    EXPECT_FALSE(popup);
    EXPECT_FALSE(answered);
}

TEST_F(StockPopupsTest, LettersBeyondLatinTakeTwoPlacesOfAName) {
    std::string name;
    const auto popup = Open([&](PanelPopup2Buttons& popup) {
        popup.SetNationName("");
        popup.OnNationNameChange.Add([&](const std::string& now) { name = now; });
    });
    // Each of these letters takes two of the ten places, so five fit and the sixth is dropped.
    popup->Part("NationName/TextBox/text")->Get<engine::TextInput>()->characterLimit = 10;
    Tap(*popup, "NationName/TextBox/text");
    app.Step(20);
    EXPECT_EQ(popup->object().localPosition().y, 0);
    app.Type("가나다라마바");
    EXPECT_EQ(name, "가나다라마");
}

TEST_F(StockPopupsTest, DismissingANoticeConfirmsIt) {
    int confirmed = 0;
    const auto show = [&](bool ignoreTappingOutside) {
        PanelPopup1BtnConfirm::ShowPopup(
            "점검 중", "현재 점검 중 입니다.",
            {.onConfirm = [&] { ++confirmed; }, .ignoreTappingOutside = ignoreTappingOutside});
        app.Step();
    };
    show(false);
    app.Tap(engine::Vec2{5, 5});
    EXPECT_EQ(confirmed, 1);
    show(true);
    // The second notice ignores the tap, so the count stays at 1. The back key still confirms it.
    app.Tap(engine::Vec2{5, 5});
    EXPECT_EQ(confirmed, 1);
    app.PressKey(engine::Key::Escape);
    EXPECT_EQ(confirmed, 2);
}

TEST_F(StockPopupsTest, AServersMessageIsNoFormat) {
    // The braces must come through as they are: a server's text has no arguments to fill them
    // with.
    Util::ShowDisconnectedErrorPopup("점검 {0}");
    const engine::Object& window = app.Get("UI Root/Common_popup_btn2/Bg");
    EXPECT_EQ(window.Find("Center text_2line")->Get<engine::Label>()->text(), "점검 {0}");
}

TEST_F(StockPopupsTest, ToastsFadeInTime) {
    int filled = 0, closed = 0;
    // onSetContext runs when the popup is shown and again when it regains the focus, so the count
    // reaches 2 once the toast has gone.
    const auto popup =
        Open<PanelPopup3Buttons>([&](PanelPopup3Buttons& popup) { popup.onSetContext = [&] { ++filled; }; });
    // The first argument contains a placeholder itself. It is inserted as plain text and not
    // filled in again, which gives "{1} 검 x3".
    PanelPopupCenterText::Show({"{0} x{1}", "{1} 검", 3}, 2, PanelPopupCenterText::Color::red);
    app.Step();
    engine::Object& toast = app.Get("Overlay/popup_center_text");
    // The toast destroys itself, so its end is checked through a Ref; the plain reference is
    // invalid by then.
    const engine::Ref<engine::Object> first = &toast;
    toast.Get<PanelPopupCenterText>()->OnClose = [&] { ++closed; };
    EXPECT_EQ(toast.Find("BG/Text")->Get<engine::Label>()->text(), "{1} 검 x3");

    const auto* const band = toast.Find("BG")->Get<engine::Widget>();
    // The toast lasts 2 seconds. At 1.5 it is fully visible, at 1.8 it is fading, and at 2.2 it is
    // gone.
    app.Step(15, 0.1);
    EXPECT_EQ(band->alpha(), 1);
    app.Step(3, 0.1);
    EXPECT_LT(band->alpha(), 1);
    app.Step(4, 0.1);
    EXPECT_FALSE(first);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(filled, 2) << "the popup below has the focus again";

    PanelPopupCenterText* const staying = PanelPopupCenterText::ShowAndNoHide("대기 중");
    // Ten seconds pass, and this toast is still there to be closed by hand.
    app.Step(100, 0.1);
    staying->ClosePanel();

    PanelPopupCenterText::Show("A long reason takes more time to read than whoever tells it has thought of.",
                               1);
    // One second was asked for, but a long text stays longer: after three it hasn't begun to fade.
    app.Step(30, 0.1);
    EXPECT_EQ(app.Get("Overlay/popup_center_text/BG").Get<engine::Widget>()->alpha(), 1);
    app.PressKey(engine::Key::Escape);
    EXPECT_FALSE(popup) << "the back key is for what lies below the toast";
}

TEST_F(StockPopupsTest, ChoicesComeWithAPriceOrWithout) {
    const auto popup = Open<PanelPopup3Buttons>([](PanelPopup3Buttons& popup) {
        popup.SetButton2("중립지 우선");
        popup.SetButton3("점령지 우선", Price::Lacking(GoodsType::Gold, 1500));
    });
    EXPECT_TRUE(popup->Part("3btn/btn_2/LabelOnly")->IsActive());
    EXPECT_FALSE(popup->Part("3btn/btn_2/Icon")->IsActive());
    EXPECT_EQ(TextOf(*popup, "3btn/btn_3/Icon/Label"), "1,500");
    // The slider gives both buttons a price per piece. Three pieces cost 30 with a limit of 25,
    // which is red, and 6 with a limit of 6, which isn't.
    popup->SetSlider({.max = 3, .value = 3}, {.each = 10, .limit = 25}, {.each = 2, .limit = 6}, "수량");
    EXPECT_TRUE(IsRed(*popup, "3btn/btn_2/Icon/Label"));
    EXPECT_FALSE(IsRed(*popup, "3btn/btn_3/Icon/Label"));
}

TEST_F(StockPopupsTest, FreeClearsComeBeforeTickets) {
    const auto popup = Open();
    // Of five runs, two are free and three take tickets. Without free ones, all five take tickets
    // and the second line is hidden.
    PopupCenter::SetStateAutoClearCenterText(*popup, 20, 2, 5);
    EXPECT_EQ(TextOf(*popup, "Center_1/AutoClear2/Use/Value1"), "토벌권 사용 x 3");
    EXPECT_EQ(TextOf(*popup, "Center_1/AutoClear2/Use/Value2"), "무료 횟수 2회 사용");
    PopupCenter::SetStateAutoClearCenterText(*popup, 20, 0, 5);
    EXPECT_EQ(TextOf(*popup, "Center_1/AutoClear2/Use/Value1"), "토벌권 사용 x 5");
    EXPECT_FALSE(popup->Part("Center_1/AutoClear2/Use/Value2")->IsActive());
    // The same popup now shows another text, so the lines of the clearing must disappear.
    PopupCenter::SetStoreRefreshText(*popup, 5, 5);
    EXPECT_EQ(TextOf(*popup, "Center_1/Text_1line"), "오늘 목록 갱신 횟수: [FF0000FF]5/5회");
    EXPECT_FALSE(popup->Part("Center_1/AutoClear2")->IsActive());
}

TEST_F(StockPopupsTest, ADownloadMustBeAnswered) {
    const engine::Ref<PanelPopup2Buttons> popup = PanelPopupSuggestWIFISuggestion::Show(50'000);
    EXPECT_THAT(TextOf(*popup, "Center text_2line"), testing::HasSubstr(" 0.05MB"));
    app.Step();
    // The back key must not dismiss this question; the popup goes when it is closed from code.
    app.PressKey(engine::Key::Escape);
    ASSERT_TRUE(popup);
    popup->ClosePanel();
    // A megabyte is 1024 x 1024 bytes here: 5,000,000 bytes are 4.77, shown as 4.8, and the 50,000
    // above are 0.048, shown as 0.05.
    EXPECT_THAT(TextOf(*PanelPopupSuggestWIFISuggestion::Show(5'000'000), "Center text_2line"),
                testing::HasSubstr(" 4.8MB"));
}
