/*
 * Opens the popups and indicators of the application on a real stage and reads back their text,
 * their number and the input lock. The fixture builds a UI root and an overlay for each test, and
 * its helpers find the open popup and press its single button. Much of the state, such as the user
 * data, the server time and the input lock, is reached through static calls, so tests set what
 * they depend on before they act.
 */
#include "ui/application_popups.h"

#include <gtest/gtest.h>

#include "core/resource_manager.h"
#include "engine/objects/template.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_ban_contents.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "support/test_application.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/network_indicator.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/simple_loading_indicator.h"

using EnumData::townStatusType;

namespace {

class ApplicationPopupsTest : public testing::Test {
protected:
    // The input state is reached statically and can outlive a test, so it is cleared before
    // anything is shown. The overlay gets no parent and so does not hang under the UI root, and
    // the step lets the new objects start before a test uses them.
    void SetUp() override {
        ResourceManager::instance();
        Util::ClearInputState();
        app.MakeUIRoot();
        Util::InstantiateOn(app.templates().Load("Prefabs/GUIPrefabs/Overlay"), nullptr);
        app.Step();
    }
    // The title and the text of the popup that is open.
    std::string Read() {
        // An empty string means that no popup is open, so comparing with "" checks that nothing
        // was shown.
        const auto* const popup = app.stage().FindComponent<PanelPopup2Buttons>();
        if (!popup) return "";
        return popup->title() + ": " + popup->Part("Center text_2line")->Get<engine::Label>()->text();
    }
    // The popup is not checked for null here, so one must be open, and in its one-button layout.
    void Confirm() { app.Tap(*app.stage().FindComponent<PanelPopup2Buttons>()->Part("1btn/btn")); }

    TestApplication app;
};

}  // namespace

TEST_F(ApplicationPopupsTest, ALostSessionLeadsToTheFirstScene) {
    MyUserData::instance().online = true;
    Util::ShowDisconnectedErrorPopup("");
    EXPECT_EQ(Read(), "서버 접속 종료: 서버와의 접속이 종료되었습니다. 앱을 재시작합니다.");
    // A second reason to restart arrives while the first popup is still open, and it must not
    // stack another one.
    Util::ShowNewResourcesPopup();
    EXPECT_EQ(app.stage().FindComponents<PanelPopup2Buttons>().size(), 1u) << "one restart is enough";
    EXPECT_FALSE(MyUserData::instance().online);
    app.Step(10);
    // The tap lands in the corner, away from the button, and must not start the restart.
    app.Tap(engine::Vec2{5, 5});
    EXPECT_EQ(app.activeScene(), "") << "the popup wants an answer";
    // The UI root goes and is made anew while the question is open. A popup must still be there to
    // confirm afterwards, or the player would be stuck without a session.
    app.Get("UI Root").Destroy();
    app.Step(5);
    app.MakeUIRoot();
    app.Step(20);
    Confirm();
    EXPECT_TRUE(app.StepUntil([&] { return app.activeScene() == "Restart"; }));
}

// A match waits for the answer to a request, which waits for the player, who may have the chat open.
TEST_F(ApplicationPopupsTest, ARequestCanBeTriedAgainWhateverCoversTheScreen) {
    // This indicator locks the input for the whole test, yet the retry popup has to accept a tap,
    // or the request that the match waits for could never be sent again.
    MultiplayIndicator::On("결과 처리를 기다리고 있습니다.");
    app.Step(5);
    EXPECT_FALSE(Util::GetInputState());
    const engine::Ref cover =
        PanelPopup1BtnConfirm::ShowPopup("", "", {.depthGrade = DepthManager::Grade::Urgent4th});
    Util::ShowRetryRequestPopup("timeout");
    app.Step(20);
    app.SavePicture("retry_above_all");
    // The last popup in the list is taken as the question. A Ref tests false once its object is
    // gone, which is how the tap is shown to have closed it.
    const engine::Ref question = app.stage().FindComponents<PanelPopup2Buttons>().back();
    app.Tap(*question->Part("2btn/btn_yes"));
    EXPECT_FALSE(question);
    cover->ClosePanel();
    // Closing both popups must not release the lock that the match indicator still holds; only its
    // own Off does that.
    EXPECT_FALSE(Util::GetInputState());
    MultiplayIndicator::Off();
    EXPECT_TRUE(Util::GetInputState());
}

TEST_F(ApplicationPopupsTest, TellWhyATownCantBeManaged) {
    // Minutes are rounded up: 61 seconds give 2 and 1 second gives 1, so the player is never told
    // to wait 0 minutes. A fallen town has 100 seconds left here, but its text names no time.
    const std::tuple<townStatusType, int, std::string_view> cases[] = {
        {townStatusType::fallen, 100, "대상 거점이 함락되어 관리할 수 없습니다."},
        {townStatusType::reconnoitered, 0, "대상 거점이 정찰 중이라 관리할 수 없습니다."},
        {townStatusType::invaded, 61,
         "대상 거점이 교전 중이라 관리할 수 없습니다.\n2분 후 다시 시도해주세요."},
        {townStatusType::invaded, 1,
         "대상 거점이 교전 중이라 관리할 수 없습니다.\n1분 후 다시 시도해주세요."}};
    for (const auto& [status, seconds, text] : cases)
        EXPECT_EQ(Util::GetTownInvadedMessage(status, TimeSpan::FromSeconds(seconds)).Build(), text);

    // The reply below speaks of town 5, so the user's towns must contain it first.
    MyUserData::instance().towns->Deserialize(ParseJson(R"({"towns":{"upserted":[{"town_id":5}]}})"));
    townStatusType told{};
    const auto tell = [&](std::string_view reply) {
        return Util::TellTownInvaded(Reply(std::make_shared<json::value>(ParseJson(reply))),
                                     [&](townStatusType status) { told = status; });
    };
    // Without an invasion the call returns false and opens nothing, so the caller can go on with
    // the reply.
    EXPECT_FALSE(tell(R"({"townInvaded":false})"));
    EXPECT_EQ(Read(), "");
    EXPECT_TRUE(tell(R"({"townInvaded":true,"matchUp":{"townId":5,"townState":"fallen"}})"));
    app.Step(10);
    Confirm();
    EXPECT_EQ(told, townStatusType::fallen);
}

TEST_F(ApplicationPopupsTest, ABanTellsItsReasonAndItsEnd) {
    // The {0} in the reason is plain text from the server. It must come out unchanged, so the
    // reason may not be treated as a format string.
    MyUserData::instance().banContents->Deserialize(ParseJson(R"({"success": true, "BanContentsList": [
            {"contents_type": 1, "comment": "욕설 {0}", "status": 1, "ban_date": "2026-03-09 12:00:00"}]})"));
    Util::ShowPopupBan(EnumData::BanContentsType::Board);
    // The only ban is of type 1, which is Chat, so asking for Board, type 0, shows nothing.
    EXPECT_EQ(Read(), "");
    Util::ShowPopupBan(EnumData::BanContentsType::Chat);
    // The end is shown in local time. Converting the expected value in the same way keeps the test
    // independent of the machine's time zone.
    const DateTime end = *DateTime::Parse("2026-03-09 12:00:00");
    EXPECT_EQ(Read(),
              "채팅 이용이 제한된 사용자입니다.: 이용 제한에 대한 문의는 고객센터로 해 주세요.\n"
              "제한 사유 : 욕설 {0}\n해제일 : " +
                  end.ToLocalTime().ToString("yyyy/MM/dd HH:mm:ss"));

    UserBanContent ever;
    // The status is a string here and a number above, and both must be readable. The last second
    // of the year 9999 marks a ban without end.
    ever.Read(ParseJson(R"({"status": "1", "ban_date": "9999-12-31 23:59:59"})"));
    EXPECT_TRUE(ever.IsUnlimited());

    // The clock is set between the two ends: the Board ban ended a day earlier and the Chat ban
    // has a day left. Neither entry has a status, so the date decides.
    ServerTime::Set(*DateTime::Parse("2026-01-01 00:00:00"));
    UserBanContents bans;
    bans.Deserialize(ParseJson(R"({"success": true, "BanContentsList": [
            {"contents_type": 0, "ban_date": "2025-12-31 00:00:00"},
            {"contents_type": 1, "ban_date": "2026-01-02 00:00:00"}]})"));
    EXPECT_FALSE(bans.IsBan(EnumData::BanContentsType::Board)) << "the ban is over";
    EXPECT_TRUE(bans.IsBan(EnumData::BanContentsType::Chat));
}

TEST_F(ApplicationPopupsTest, TheNetworkIndicatorStopsTheInputWhileItIsShown) {
    // Off before any On must do no harm. Two calls of On are undone by one Off, so the calls are
    // not counted.
    NetworkIndicator::Off();
    NetworkIndicator::On();
    NetworkIndicator::On();
    EXPECT_FALSE(Util::GetInputState());
    app.Step(60);
    app.SavePicture("network_indicator");
    NetworkIndicator::Off();
    EXPECT_TRUE(Util::GetInputState());

    // The scene and the overlay are destroyed while the indicator is on. The later Off must cope
    // with that and leave the input free.
    NetworkIndicator::On();
    app.stage().Clear();
    Util::GetOverlayUiRoot()->DestroyNow();
    NetworkIndicator::Off();
    EXPECT_TRUE(Util::GetInputState()) << "the lock of the input went with its scene";
}

TEST_F(ApplicationPopupsTest, TheLoadingIndicatorTellsWhatGoesOn) {
    bool isSeen = false;
    SimpleLoadingIndicator::Show([&] { isSeen = true; });
    // Both texts are set before the first step, so they must be kept even though the indicator has
    // only just been asked for.
    SimpleLoadingIndicator::UpdateConditionLabel("용량을 계산 중입니다");
    SimpleLoadingIndicator::UpdatePercentText(42);
    app.Step(2);
    EXPECT_TRUE(isSeen);
    const auto text = [&](std::string_view part) {
        return app.Get("UI Root/SimpleLoadingIndicator/Bg/" + std::string(part)).Get<engine::Label>()->text();
    };
    EXPECT_EQ(text("Percent"), "42%");
    // The label adds dots that change with time: two after 2 steps, three after 32.
    EXPECT_EQ(text("Condition"), "용량을 계산 중입니다..");
    app.Step(30);
    EXPECT_EQ(text("Condition"), "용량을 계산 중입니다...");
    app.SavePicture("loading_indicator");
    SimpleLoadingIndicator::Hide();
    // An update that comes after Hide must neither fail nor bring the indicator back.
    SimpleLoadingIndicator::UpdatePercentText(43);
    app.Step();
    EXPECT_FALSE(app.stage().FindComponent<SimpleLoadingIndicator>());
}
