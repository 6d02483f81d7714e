/*
 * Sends notices to the running game through the platform and checks that their toasts appear in
 * turn, even after the requests were torn down in between.
 */
#include "engine/widgets/label.h"
#include "net/login_steps.h"
#include "net/platform.h"
#include "support/lord_at_home.h"
#include "ui/popups/panel_popup_center_text.h"

using LocalPushes = LordAtHome;

TEST_F(LocalPushes, AreToldOneAfterTheOtherWhileTheGameRuns) {
    Steps<LoginStep>::Run(LoginStep::scheduleNotices);
    const auto receive = [](const char* id) {
        Platform::instance().Tell("OnReceivePush", Format(R"({"notificationID":{0},"message":"!"})", id));
    };
    // Joins the texts of all open toasts, so two shown at once would fail the comparison.
    const auto shown = [&] {
        std::string texts;
        for (const PanelPopupCenterText* const toast : app.stage().FindComponents<PanelPopupCenterText>())
            texts += toast->object().Find("BG/Text")->Get<engine::Label>()->text();
        return texts;
    };
    receive("1");
    receive("8");
    EXPECT_EQ(shown(), "거점의 모든 창고가 가득 찼습니다.");
    // These 1.6 seconds let the first toast go and the waiting one follow.
    app.Step(16, 0.1);
    EXPECT_EQ(shown(), "사건 원정이 완료되었습니다.");
    HttpRequest::DestroyInstance();  // as a restart does
    app.Step(16, 0.1);
    receive("2");
    EXPECT_EQ(shown(), "보물 상자가 수령 준비되었습니다.");
}
