#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/back_button.h"
#include "engine/objects/template.h"
#include "engine/widgets/text_input.h"
#include "player/user_follow_users.h"
#include "support/logged_in_player.h"
#include "ui/construction.h"
#include "ui/popups/popup_sub_menu_buttons.h"
#include "ui/popups/popup_text_input.h"

namespace {

struct TextPopups : testing::Test {
    TextPopups() {
        player.app.MakeUIRoot();
        Util::InstantiateOn(player.app.templates().Load("Prefabs/GUIPrefabs/Overlay"), nullptr);
        player.app.Step();
    }
    void Ask(PopupTextInput::Question question) {
        host.StartRoutine(Listen(std::move(question), answers));
        player.app.Step(10);
    }
    static engine::Routine Listen(PopupTextInput::Question question, std::vector<std::string>& answers) {
        const auto text = co_await PopupTextInput::Ask(std::move(question));
        answers.push_back(text ? *text : "-");
    }

    LoggedInPlayer player;
    engine::Component& host = *player.app.stage().Create("Host")->Add<engine::Component>();
    std::vector<std::string> answers;
};

}  // namespace

TEST_F(TextPopups, ALineOfTextIsAskedFor) {
    Ask({.title = "장수 검색",
         .subTitle = "검색할 장수의 이름을 입력해 주세요.",
         .emptyText = "장수 이름을 입력하세요.",
         .notInputAlertText = "장수 이름을 입력하세요"});
    player.app.SavePicture("text_input");
    player.app.Tap("UI Root/Popup_Input/BtnConfirm");
    EXPECT_TRUE(answers.empty()) << "an empty name is no answer";
    player.app.Step(200);
    player.app.Tap("UI Root/Popup_Input/TextField");
    player.app.Step(30);
    player.app.Type("한결");
    player.app.Tap("UI Root/Popup_Input/BtnConfirm");
    player.app.Step(5);

    Ask({.title = "장수 검색"});
    Ask({.title = "장수 검색", .defaultValue = "한"});
    player.app.Tap("UI Root/Popup_Input/Close");
    player.app.Step(5);
    EXPECT_THAT(answers, testing::ElementsAre("한결", "-", "-"));
}

TEST_F(TextPopups, TimeForAnAnswerRunsOut) {
    Ask({.title = "거점 포기",
         .emptyText = "7341",
         .limitTimeSec = 60,
         .expireMsg = "입력 시간이 초과되었습니다."});
    player.app.Step(1, 30);
    EXPECT_NEAR(player.app.Get("UI Root/Popup_Input/Timer/Bar").localScale().x, 0.5f, 0.02f);
    player.app.SavePicture("text_input_timed");
    player.app.Step(1, 31);
    player.app.Step(10);
    EXPECT_FALSE(player.app.stage().Find("UI Root/Popup_Input"));
    EXPECT_TRUE(answers.empty()) << "the player still reads the notice";
    player.app.Tap("UI Root/Common_popup_btn2/Bg/1btn/btn");
    player.app.Step(5);
    EXPECT_THAT(answers, testing::ElementsAre("-"));
}

TEST_F(TextPopups, ACouponShowsTheServersAnswer) {
    player.replies["/coupon/useCoupon"] =
        R"({"success":false,"errorType":"used","result":{"resultCode":"E7"}})";
    PanelPopupCoupon::Show();
    player.app.Step(10);
    player.app.SavePicture("coupon");
    player.app.Tap("UI Root/Coupon/BtnConfirm");
    player.app.Tap("UI Root/Coupon/TextField");
    player.app.Step(30);
    player.app.Type("SPRING");
    player.app.Tap("UI Root/Coupon/BtnConfirm");
    ASSERT_TRUE(player.app.StepUntil([&] { return player.app.stage().Find("UI Root/Common_popup_btn2"); }));
    ASSERT_EQ(player.heard.size(), 1u) << "without a code no request is sent";
    EXPECT_THAT(player.heard[0], testing::HasSubstr(R"("couponNum":"SPRING")"));
    EXPECT_EQ(player.app.Get("UI Root/Common_popup_btn2/Bg/Title/Title_text").Get<engine::Label>()->text(),
              "E7");
    EXPECT_TRUE(player.app.stage().Find("UI Root/Coupon")) << "the code can be mended";
}

TEST_F(TextPopups, AnotherPlayerCanBeFollowed) {
    PopupSubMenuButtons::ShowUserMenu(9999, "단하");
    EXPECT_FALSE(player.app.stage().Find("UI Root/Popup_UserInfoSubMenu"));
    const auto press = [&](const char* reply) {
        player.replies["/user/followUser"] = player.replies["/user/deleteFollowUsers"] = reply;
        player.heard.clear();
        PopupSubMenuButtons::ShowUserMenu(10002, "단하");
        player.app.Step(10);
        player.app.SavePicture("user_menu");
        player.app.Tap(*player.app.Get("UI Root/Popup_UserInfoSubMenu/Grid").Child(1));
        EXPECT_TRUE(player.app.StepUntil([&] { return !player.heard.empty(); }));
        player.app.StepUntil(
            [&] { return player.app.stage().Find("Overlay/popup_center_text_03") != nullptr; });
        return player.heard.front();
    };
    EXPECT_THAT(press(R"({"success":true,"packet":{"myData":{"followUsers":{"upserted":[
        {"srl":5,"follow_user_id":10002}]}}}})"),
                testing::HasSubstr("followUser"));
    ASSERT_TRUE(player.app.StepUntil([&] { return (*player.mine.followUsers)[10002] != nullptr; }));
    EXPECT_THAT(press(R"({"success":true})"), testing::HasSubstr("[5]"));
}
