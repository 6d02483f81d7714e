// The gifts for attendance, as a player finds them who comes back on later days.
#include <gtest/gtest.h>

#include "commerce/attendance/event_attendance.h"
#include "commerce/attendance/panel_attendance.h"
#include "data/tables/items.h"
#include "data/tables/rewards.h"
#include "net/server_time.h"
#include "player/goods/user_daily_gift_historys.h"
#include "server/game_server.h"
#include "support/middle_of_month.h"
#include "ui/ui_components.h"
#include "world/entered_world_map.h"

namespace {

// Logs a player in on the first day and gives enough gold to pay for missed days. MiddleOfMonth is
// the first base, so it is set up before the world map is entered.
struct AttendanceTest : MiddleOfMonth, EnteredWorldMap {
    AttendanceTest() {
        LogIn();
        app.server().Visit([&](World& world) { world.Of(player.info->uid).ChangeUser()["gold"] = 10000; });
    }
    // Logs the player in again after so many days, and checks for gifts as the world map does.
    void ComeBack(int days) {
        app.server().Visit([=](World& world) { world.PassTime(TimeSpan::FromDays(days)); });
        HttpRequest::Send("/user/login", {{"authID", std::string("20001")}});
        // These steps let the request begin before Wait looks at the input; otherwise Wait could
        // see the state from before the request.
        app.Step(5);
        Wait();
        check = UIComponents::instance().StartRoutine(PanelAttendance::CheckToday());
        app.Step(5);
        Wait();
        app.Step(20);
    }
    // A failed assertion leaves only this function: the failure is recorded, but the calling test
    // goes on.
    void Wait() {
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
    }
    // Input must be free before the tap, or the tap could be lost, and free again afterwards, so
    // that the next popup is ready for a picture or the next tap.
    void Press(const char* path) {
        Wait();
        app.Tap(path);
        app.Step(5);
        Wait();
        app.Step(20);
    }
    engine::RoutineHandle check;
};

}  // namespace

TEST_F(AttendanceTest, BringsGiftsEachDay) {
    EXPECT_EQ(player.info->attendSeq, 1) << "the first day's gift";
    // Logging in has brought today's gifts already, so there is nothing left to fetch.
    EXPECT_FALSE(PanelAttendance::CheckDaily());
    ComeBack(1);
    app.SavePicture("attendance_gift");
    EXPECT_EQ(player.info->attendSeq, 2);
    EXPECT_EQ(player.info->consecutiveAttendSeq, 2);
    // The panels come one after another: the day's gift, the newcomer's gift, then the calendar.
    // The routine waits for each, and ends when the calendar is closed.
    Press("PopupDailyGift/Confirm");
    app.SavePicture("attendance_newcomer_gift");
    Press("PopupSpecialDailyGift/Confirm");
    app.SavePicture("attendance_newcomer");
    Press("DailyGift/TabButtons/BtnNormal");
    app.SavePicture("attendance");
    Press("DailyGift/Close");
    EXPECT_FALSE(check.IsRunning());
    EXPECT_FALSE(PanelAttendance::CheckDaily());

    // The event's gifts have a routine and a count of their own, and don't come with the daily
    // check.
    UIComponents::instance().StartRoutine(PanelEventAttendance::CheckEventAttendance());
    app.Step(5);
    Wait();
    app.Step(20);
    app.SavePicture("attendance_event_gift");
    Press("PopupEventDailyGift/Confirm");
    app.SavePicture("attendance_event");
    EXPECT_EQ(player.info->eventAttendSeq, 2);
    Press("EventGift/Close");
}

TEST_F(AttendanceTest, BringsGiftsOfADayThatBeginsWhileTheMapIsOpen) {
    // There may be no map yet, so it is tested before its lobby is asked for.
    ASSERT_TRUE(app.WaitUntil([] { return Map() && Map()->isLobbyOn(); }));
    // Nobody logs in again here. The client's clock is set to the server's new time, so that the
    // open map can notice the new day.
    const auto passADay = [&] {
        app.server().Visit([](World& world) {
            world.PassTime(TimeSpan::FromDays(1));
            ServerTime::Set(world.Now());
        });
    };
    // The order matters: each button appears only after the panel before it has closed, and the
    // event's gifts come last.
    const auto closeAll = [&] {
        for (const char* const button : {"PopupDailyGift/Confirm", "PopupSpecialDailyGift/Confirm",
                                         "DailyGift/Close", "PopupEventDailyGift/Confirm", "EventGift/Close"})
            Press(button);
    };
    passADay();
    ASSERT_TRUE(app.WaitUntil([&] { return player.info->attendSeq == 2; })) << "it comes by itself";
    app.Step(20);
    closeAll();
    EXPECT_EQ(player.info->eventAttendSeq, 2);

    passADay();
    // Opening the panel by hand must not wait for the map to notice the day, so the count is
    // checked right after a few steps.
    PanelAttendance::ShowByUser();
    app.Step(5);
    Wait();
    app.Step(20);
    EXPECT_EQ(player.info->attendSeq, 3) << "the button brings it at once";
    closeAll();
    EXPECT_EQ(player.info->eventAttendSeq, 3);
}

TEST_F(AttendanceTest, AsksAboutMissedDays) {
    ComeBack(1);
    Press("PopupDailyGift/Confirm");
    Press("PopupSpecialDailyGift/Confirm");
    Press("DailyGift/Close");
    // Coming back two days later leaves one day missed in between. The row of two days is given up
    // without a question and starts again at 1.
    ComeBack(2);
    EXPECT_EQ(PanelAttendance::GetMissedDays(), 0) << "nobody pays 300 gold to keep two days";
    EXPECT_EQ(player.info->consecutiveAttendSeq, 1);
    Press("PopupDailyGift/Confirm");
    Press("PopupSpecialDailyGift/Confirm");
    Press("DailyGift/Close");

    // A long row is worth more, though the earlier gifts were taken.
    app.server().Visit([&](World& world) {
        Holder& holder = world.Of(player.info->uid);
        // The row is lengthened on the server, and its gifts before day 28 are marked as received.
        // That leaves the later ones to be earned.
        holder.ChangeUser()["consecutive_attend_seq"] = 28;
        for (const DailyGift& gift : Rows<DailyGift>())
            if (gift.giftType == ToInt(EnumData::AttendType::Consecutive) && gift.day < 28)
                holder["dailyGiftHistorys"].Add(
                    {{"daily_gift_id", gift.id}, {"state", ToInt(EnumData::DailyGiftState::Recieved)}});
    });
    ComeBack(2);
    app.SavePicture("attendance_missed");
    EXPECT_EQ(PanelAttendance::GetMissedDays(), 1);
    Press("Common_popup_btn2/Bg/2btn/btn_purchase");
    app.SavePicture("attendance_make_up");
    // The gold is read between the two answers, since the same path leads to the button of both
    // questions. So the 300 are seen to be paid by the second answer.
    const int gold = player.info->gold;
    Press("Common_popup_btn2/Bg/2btn/btn_purchase");  // answers the second question
    EXPECT_EQ(player.info->gold, gold - 300);
    // 28 days kept, 1 missed day paid for and today make 30.
    EXPECT_EQ(player.info->consecutiveAttendSeq, 30);
    EXPECT_EQ(PanelAttendance::GetMissedDays(), 0);
    Press("PopupDailyGift/Confirm");
    Press("PopupSpecialDailyGift/Confirm");
    // The tab is marked because a gift of the long row waits to be taken by hand.
    EXPECT_TRUE(app.Get("DailyGift/TabButtons/BtnConsecutive/newtag").IsActive());
    Press("DailyGift/Close");
    PanelAttendance::ShowByUser();
    app.Step(5);
    Wait();
    app.Step(20);
    app.SavePicture("attendance_milestones");
    EXPECT_TRUE(app.Get("DailyGift/Milestones").IsActive()) << "the map's mark leads to the gift that waits";
    const DailyGift* milestone = nullptr;
    // Keeps the last history of the collection, which has to be the waiting gift. The next check
    // makes sure of that, as the gifts added above are already received.
    for (const auto& history : *player.dailyGiftHistorys) milestone = Rows<DailyGift>()[history->dailyGiftId];
    ASSERT_TRUE(milestone);
    EXPECT_TRUE(ConsecutiveAttendanceListItem::canGiveReward(*milestone));
    // Looks for the first row anew at each call, because the list is sorted again after a gift is
    // taken. The return type is spelled out so that the row is returned by reference and not
    // copied.
    const auto first = [&]() -> const engine::Object& {
        for (const auto* const row : app.stage().FindComponents<ConsecutiveAttendanceListItem>())
            if (row->Index == 0) return row->object();
        throw std::runtime_error("no milestone");
    };
    app.Tap(*first().Find("BtnReceive"));
    app.Step(5);
    Wait();
    app.Step(5);
    EXPECT_TRUE(ConsecutiveAttendanceListItem::isRecieved(*milestone));
    EXPECT_TRUE(first().Find("BtnReceive")->Get<engine::Button>()->refused)
        << "the next gift has taken the first place, and tells when it can be received";
    // The gift doesn't go straight to the player's goods, so the server's mails are searched for
    // its title.
    app.server().Visit([&](World& world) {
        EXPECT_TRUE(std::ranges::any_of(world.Of(player.info->uid)["_mails"], [](const auto& mail) {
            return JsonObject(mail.second).Get("title", "") == "연속 출석 보상";
        })) << "the gift is in the mail";
    });
    Press("DailyGift/Close");
}

TEST_F(AttendanceTest, AsksOnlyWhoHasMuchToLose) {
    // Whether the game asks depends on the row and on the gifts still to be won. A row of 13 days
    // is worth a question with gifts taken up to day 30, but not up to day 100; a row of 2 days
    // isn't worth one even with no gifts taken.
    const struct {
        int kept, missed, taken;  // the gifts up to that day were taken before
        bool asks;
    } cases[] = {{1, 1, 0, false},   {2, 1, 0, false},    {13, 1, 0, true},  {29, 2, 0, true},
                 {45, 4, 0, true},   {2, 1, 30, false},   {13, 1, 30, true}, {13, 1, 100, false},
                 {28, 9, 14, false}, {300, 1, 365, false}};
    for (const auto& [kept, missed, taken, asks] : cases) {
        app.server().Visit([&](World& world) {
            Holder& holder = world.Of(player.info->uid);
            json::object& user = holder.ChangeUser();
            // A date long past makes today count as not yet attended. All the cases run on the
            // same day, and would otherwise find its gift taken.
            user["last_attend_date"] = "19000101";
            user["consecutive_attend_seq"] = kept;
            // One missed day means that the last visit was two days ago, hence the 1 added to the
            // missed days.
            user["consecutive_attend_date"] =
                (world.Now() - TimeSpan::FromDays(missed + 1)).ToString("yyyyMMdd");
            ServerRecords& histories = holder["dailyGiftHistorys"];
            while (histories.size() > 0) histories.Remove(histories.begin()->first);
            for (const DailyGift& gift : Rows<DailyGift>())
                if (gift.giftType == ToInt(EnumData::AttendType::Consecutive) && gift.day <= taken)
                    histories.Add(
                        {{"daily_gift_id", gift.id}, {"state", ToInt(EnumData::DailyGiftState::Recieved)}});
        });
        bool isAnswered = false;
        HttpRequest::Send("/user/getAttendReward", {}, [&](const Reply&) { isAnswered = true; });
        ASSERT_TRUE(app.WaitUntil([&] { return isAnswered; }));
        EXPECT_EQ(PanelAttendance::GetMissedDays(), asks ? missed : 0) << kept << " days, gifts to " << taken;
        // When the game asks, the row stays as it was until the player answers. Otherwise it
        // starts again with today as day 1.
        EXPECT_EQ(player.info->consecutiveAttendSeq, asks ? kept : 1);
    }
}

TEST_F(AttendanceTest, WelcomesWhoComesBackAfterAMonth) {
    ComeBack(30);
    EXPECT_EQ(player.info->attendType, EnumData::AttendType::ReturnAttend);
    EXPECT_EQ(player.info->userStatus, EnumData::UserStatus::ReturnUser);
    EXPECT_EQ(player.info->specialAttendSeq, 1);
    EXPECT_EQ(player.info->consecutiveAttendSeq, 1) << "nobody asks about the missed days";
    Press("PopupDailyGift/Confirm");
    app.SavePicture("attendance_returned_gift");
    Press("PopupSpecialDailyGift/Confirm");
    app.SavePicture("attendance_returned");
    Press("DailyGift/Close");
    EXPECT_FALSE(check.IsRunning());

    // The welcome's calendar has two days, and the ordinary one goes on where it was left.
    for (const int day : {2, 2}) {
        ComeBack(1);
        EXPECT_EQ(player.info->attendSeq, day);
        EXPECT_EQ(PanelAttendance::GetMissedDays(), 0);
        Press("PopupDailyGift/Confirm");
        Press("PopupSpecialDailyGift/Confirm");
        Press("DailyGift/Close");
        EXPECT_FALSE(check.IsRunning());
    }
    bool isAnswered = false;
    HttpRequest::Send("/user/changeUserType", {}, [&](const Reply&) { isAnswered = true; });
    ASSERT_TRUE(app.WaitUntil([&] { return isAnswered; }));
    EXPECT_EQ(player.info->attendType, EnumData::AttendType::NormalAttend) << "nobody is welcomed twice";
    // The row has grown by one on each visit since the return: 1, 2, 3.
    EXPECT_EQ(player.info->consecutiveAttendSeq, 3);

    // Older worlds hold the returner's calendar as a number.
    app.server().Visit([&](World& world) {
        json::object& user = world.Of(player.info->uid).ChangeUser();
        // The number has to be understood as the returner's calendar, and the long row of 199 days
        // makes the game ask about the missed ones.
        user["attend_type"] = 3;
        user["attend_seq"] = 0;
        user["consecutive_attend_seq"] = 199;
    });
    ComeBack(3);
    EXPECT_EQ(player.info->attendType, EnumData::AttendType::ReturnAttend);
    // Three days later, today is the third, so two days were missed.
    EXPECT_EQ(PanelAttendance::GetMissedDays(), 2);
    // Closing the question without an answer must not hold back the day's gifts, which follow as
    // usual.
    app.PressKey(engine::Key::Escape);  // the question can wait
    app.Step(20);
    Press("PopupDailyGift/Confirm");
    Press("PopupSpecialDailyGift/Confirm");
    Press("DailyGift/Close");
    EXPECT_FALSE(check.IsRunning());
}

TEST_F(AttendanceTest, LettersBringWhatThePlayerHasToChoose) {
    const auto ticket = EnumData::ItemType::TICKET_SPEC_TIER_ITEM;
    app.server().Visit([&](World& world) {
        json::object& user = world.Of(player.info->uid).ChangeUser();
        user["special_attend_type"] = ToInt(EnumData::SpecialAttendType::Return);
        // The next visit brings day 7, the day whose gift the test looks for.
        user["special_attend_seq"] = 6;
    });
    ComeBack(1);
    EXPECT_EQ(player.info->specialAttendSeq, 7);
    EXPECT_FALSE(PanelAttendance::CheckDaily()) << "the day's gifts have come";
    app.server().Visit([&](World& world) {
        EXPECT_TRUE(std::ranges::any_of(world.Of(player.info->uid)["_mails"], [&](const auto& mail) {
            // A mail may hold no items, so this is checked before the first one is read.
            const json::array& items = JsonObject(mail.second).Object("rewards").Array("items");
            return !items.empty() &&
                   Rows<Item>()[JsonObject(items[0]).Get("itemID", 0)]->itemType == ToInt(ticket);
        }));
    });
}
