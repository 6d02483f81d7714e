/*
 * Checks the custom events from both ends: a walk through the event panel with its daily, world
 * and star sign pages, and requests to the server whose clock and records the tests move. The walk
 * is one long story in which sand, opened signs and letters carry over from step to step, so a
 * changed step alters the figures expected later. Records are prepared inside Visit, and the panel
 * is then opened anew to show them. The last two tests need neither client nor server and check
 * the layout of the signs and the bit masks of full lines.
 */
#include <gtest/gtest.h>

#include <set>

#include "commerce/events/bingo_layout.h"
#include "commerce/events/panel_custom_events.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "server/commerce/event_calendar.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/people/mail.h"
#include "support/lord_at_home.h"
#include "ui/popups/popup_get_reward.h"
#include "world/entered_world_map.h"

namespace {

struct CustomEventsTest : EnteredWorldMap {
    // Compares the whole shown text, so the description must be given in the client's language, as
    // Localization::Get returns it. Hidden rows are skipped, and a missing row gives null, which
    // callers check before they press.
    const engine::Object* ButtonOf(std::string_view description) {
        for (const auto* const row : app.stage().FindComponents<CustomEventEntryItem>())
            if (row->object().IsActive() &&
                row->object().Find("Desc")->Get<engine::Label>()->text() == description)
                return row->object().Find("Btn");
        return nullptr;
    }
    // The player's star signs of this month.
    json::object& Signs(World& world) {
        // The record is filed under the id of the running event of type 2 and is created if the
        // player has none yet. The result refers into the world's records, so it is used only
        // inside the Visit that supplied the world.
        for (const json::value& event : PresentRows(world, "events"))
            if (constexpr int bingo = 2; NumberOf(event.as_object(), "type") == bingo)
                return world.Of(player.info->uid)["_bingo"].ChangeOrAdd(
                    static_cast<ServerRecords::Key>(NumberOf(event.as_object(), "id")));
        throw std::runtime_error("no star signs");
    }
    std::string Text(const char* path) { return app.Get(path).Get<engine::Label>()->text(); }
};

}  // namespace

TEST_F(CustomEventsTest, LeadFromTheMapToRewards) {
    Enter();
    app.server().Visit([this](World& world) {  // the last special sign is still closed
        // The board has 28 bits, one for each sign, and a set bit is an open sign. The shift binds
        // tighter than the exclusive or, so just bit 27 is cleared and the board becomes
        // 0x7FFFFFF.
        Signs(world)["bingo_board"] = 0xFFFFFFF ^ 1 << 27;
    });
    ASSERT_TRUE(app.WaitUntil([&] { return app.Get("Btn_Event").IsActive(); }));
    Press("Btn_Event");
    app.SavePicture("event_normal");
    ASSERT_TRUE(ButtonOf(Localization::Get("하루 접속하세요.")));
    Press(*ButtonOf(Localization::Get("하루 접속하세요.")));
    EXPECT_TRUE(app.stage().Find("Common_popup_btn2")) << "the reward is in the mail";
    Press("Common_popup_btn2/Bg/1btn/btn");

    Press(*app.Get("PanelCustomEvents/List/Scroll View/Grid").Child(1));
    // The gauge can still show zero when the page appears, so the test waits for the total to
    // arrive before it takes a picture.
    ASSERT_TRUE(
        app.WaitUntil([&] { return Text("PanelCustomEvents/World/Total/Gauge/Value") != "0/1,000,000"; }));
    ASSERT_TRUE(app.WaitUntil([&] {
        return app.Get("PanelCustomEvents/Banner").Get<engine::TextureView>()->texture() != nullptr;
    })) << "the event's picture has been downloaded";
    app.Step(60);
    app.SavePicture("event_world");
    Press("PanelCustomEvents/World/Ranking");
    app.SavePicture("event_ranking");
    Press("WorldEventRankingDetail/Close");
    ASSERT_TRUE(ButtonOf("100 of my stones"));
    Press(*ButtonOf("100 of my stones"));
    EXPECT_TRUE(app.stage().Find("Common_popup_btn2")) << "the reward is in the mail";
    Press("Common_popup_btn2/Bg/1btn/btn");
    app.SavePicture("event_world_taken");

    Press(*app.Get("PanelCustomEvents/List/Scroll View/Grid").Child(2));
    EXPECT_EQ(Text("PanelCustomEvents/Bingo/Points/Value"), "50");
    // This opens the one closed sign for 20 sand, which is why the 50 seen before have become 30
    // further down.
    Press("PanelCustomEvents/Bingo/BtnComplete");
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("Fx_BingoSpecial") != nullptr; }));
    app.Step(15);
    app.SavePicture("event_bingo_special");
    // The two rewards come one after the other, and the second popup shows up only after the first
    // is closed. The text names the reward that was missing if the wait fails.
    for (const char* const reward : {"of the sign", "of all special signs"}) {
        ASSERT_TRUE(app.StepUntil([&] { return app.stage().FindComponent<PopupGetReward>() != nullptr; }))
            << reward;
        app.stage().FindComponent<PopupGetReward>()->ClosePanel();
        app.Step(35);
        app.SavePicture("event_bingo");
    }
    EXPECT_EQ(Text("PanelCustomEvents/Bingo/Points/Value"), "30");
    app.server().Visit([&](World& world) {
        // The count covers the whole mailbox, including letters that earlier steps brought, so
        // another reward of type 6 added above would change the number.
        EXPECT_EQ(std::ranges::count_if(
                      world.Of(player.info->uid)["_mails"],
                      [](const auto& mail) { return JsonObject(mail.second).Get("type", 0) == 6; }),
                  3)
            << "the reward of all special signs comes by mail, too";
        // All signs are closed again, but what was spent stays, so the player goes on with 30
        // sand.
        SetAll(Signs(world), {"bingo_board", "bingo_line"}, 0);
    });

    // Who leaves while a sign opens, or looks at another event, sees at once what it has brought.
    app.PressKey(engine::Key::Escape);
    Wait();
    // Each random draw costs 10 sand: the first round goes from 30 to 20 and turns to another
    // event, the second goes from 20 to 10 and leaves the panel.
    for (const char* const sandLeft : {"20", "10"}) {
        const bool staysHere = sandLeft == std::string_view("20");
        Press("Btn_Event");
        const engine::Object& events = app.Get("PanelCustomEvents/List/Scroll View/Grid");
        Press(*events.Child(2));
        app.Tap("PanelCustomEvents/Bingo/BtnRandom");
        // The lower figure shows that the draw has been paid for while the sign is still opening.
        // Turning away before that would test a draw that hasn't happened.
        ASSERT_TRUE(app.WaitUntil([&] { return Text("PanelCustomEvents/Bingo/Points/Value") == sandLeft; }));
        staysHere ? app.Tap(*events.Child(1)) : app.PressKey(engine::Key::Escape);
        // Three steps are too few for the opening to play to its end, so a reward found now was
        // shown because the player turned away.
        app.Step(3);
        EXPECT_EQ(app.stage().FindComponent<PanelCustomEvents>() != nullptr, staysHere);
        if (staysHere) EXPECT_TRUE(app.Get("PanelCustomEvents/World").IsActive());
        ASSERT_TRUE(app.stage().FindComponent<PopupGetReward>());
        app.stage().FindComponent<PopupGetReward>()->ClosePanel();
        Wait();
        // In the first round the panel is still open and has to be closed, because the next round
        // begins with the button on the map.
        if (staysHere) app.PressKey(engine::Key::Escape);
        Wait();
    }

    Press("Btn_Event");
    const engine::Object& signs = *app.Get("PanelCustomEvents/List/Scroll View/Grid").Child(2);
    // The 10 sand left pay for exactly one more draw, so the mark is still due. It goes once the
    // sand is at zero.
    EXPECT_TRUE(signs.Find("newtag")->IsActive()) << "there is sand for more signs";
    Press(signs);
    Press("PanelCustomEvents/Bingo/BtnAll");
    app.SavePicture("event_bingo_question");
    Press("Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().FindComponent<PopupGetReward>() != nullptr; }));
    app.SavePicture("event_bingo_all");
    EXPECT_EQ(Text("PanelCustomEvents/Bingo/Points/Value"), "0");
    app.stage().FindComponent<PopupGetReward>()->ClosePanel();
    app.Step(35);
    EXPECT_FALSE(signs.Find("newtag")->IsActive());
    app.SavePicture("event_bingo_left");

    // Few signs are closed: draws would mostly hit open ones, so all are opened surely, for 20 each.
    app.server().Visit([&](World& world) {
        json::object& board = Signs(world);
        // Bits 0 and 1 are cleared, so two signs are closed. Taking 40 off the spent sand gives
        // the player exactly 2 x 20, the price of opening both.
        board["bingo_board"] = 0xFFFFFFF ^ 3;
        board["spent"] = NumberOf(board, "spent") - 40;
    });
    // The server's records changed behind the client's back, so the panel is closed and opened
    // again before its button is used.
    app.PressKey(engine::Key::Escape);
    Wait();
    Press("Btn_Event");
    Press(*app.Get("PanelCustomEvents/List/Scroll View/Grid").Child(2));
    Press("PanelCustomEvents/Bingo/BtnAll");
    Press("Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().FindComponent<PopupGetReward>() != nullptr; }));
    // All 28 bits are set, so both signs were opened with the 40 sand, which random draws at 10
    // each couldn't promise.
    app.server().Visit([&](World& world) { EXPECT_EQ(NumberOf(Signs(world), "bingo_board"), 0xFFFFFFF); });
}

TEST_F(LordAtHome, FindsTheWallFinishedAtTheEndOfAMonthAndBegunAnewInTheNext) {
    // Moves the server's clock to midnight on the first of the next month, shifted by the given
    // days. From 12 March, pass(-1) leads to 31 March, and pass(1) from there leads to 2 April.
    const auto pass = [&](int days) {
        app.server().Visit([&](World& world) {
            const DateTime today = world.Now().date();
            world.PassTime(DateTime::Make(today.year(), today.month(), 1)->AddMonths(1) +
                           TimeSpan::FromDays(days) - world.Now());
        });
    };
    // The wall's unit is looked up on every call, because another month can have a unit with
    // another id.
    const auto stones = [&] {
        std::int64_t wall = 0;
        app.server().Visit([&](World& world) {
            for (const json::value& unit : PresentRows(world, "units"))
                if (NumberOf(unit.as_object(), "check_val1") == 1) wall = NumberOf(unit.as_object(), "id");
        });
        return Ask("/customEvent/getWorldEventPoint", {{"eventUnitId", wall}}).body().Get("recordValue", 0);
    };
    const auto isMarked = [&] {
        std::optional<bool> has;
        // The answer is handed in as a parameter because a coroutine keeps its parameters in its
        // own frame, while captures stay in the lambda object. The variable itself lives in
        // isMarked, which waits for the value before it returns.
        const auto ask = [](std::optional<bool>& answer) -> engine::Routine {
            answer = co_await PanelCustomEvents::HasReward();
        };
        HttpRequest::instance().StartRoutine(ask(has));
        EXPECT_TRUE(app.WaitUntil([&] { return has.has_value(); }));
        return has.value_or(false);
    };
    constexpr int whole = 1'000'000;
    pass(-1);
    EXPECT_GE(stones(), whole);
    for (const int other : {1011, 1013})  // the first steps' rewards would mark the events, too
        EXPECT_TRUE(Ask("/customEvent/giveReward", {{"eventUnitId", other}}).success());
    // With the other two rewards taken, the mark can come only from the finished wall.
    EXPECT_TRUE(isMarked());
    // The request succeeds even when there is nothing to hand out, so the letters with this title
    // are counted to see what it brought.
    const auto rankRewards = [&] {
        EXPECT_TRUE(Ask("/customEvent/giveEventRankReward", {}).success());
        std::ptrdiff_t letters = 0;
        app.server().Visit([&](World& world) {
            letters = std::ranges::count_if(world.Of(mine.info->uid)["_mails"], [](const auto& mail) {
                return JsonObject(mail.second).Get("title", "") == "이벤트 보상";
            });
        });
        return letters;
    };
    // Counted before the month changes, so that the later comparison shows just the letter for the
    // month that ended.
    const std::ptrdiff_t before = rankRewards();
    pass(1);
    // On the second day the new wall is below 200,000 stones, a fifth of the whole, so it was
    // begun anew and not carried over.
    EXPECT_LT(stones(), whole / 5);
    EXPECT_FALSE(isMarked());
    EXPECT_EQ(rankRewards(), before + 1) << "the place in last month's ranking is rewarded";
    // Asking again brings no second letter for the same month.
    EXPECT_EQ(rankRewards(), before + 1);
}

// One week in four has a ticket for a hero's treasure that the player lacks.
TEST_F(LordAtHome, FindsGoldWhereATicketWouldBringNothing) {
    constexpr int treasure = 3020101, ticket = 6500622, gold = 6500016;
    // Gives the first reward of the event unit whose id ends in the digits 1073, or 0 in a week
    // without such a unit.
    const auto reward = [&] {
        const Reply reply = Ask("/customEvent/getEventInfo", {});
        for (const JsonObject unit : reply.packet().Object("eventUnits").Array("upserted"))
            if (unit.Get("id", 0) % 10'000 == 1073)
                return JsonObject(unit.Object("rewards").Array("rewards").at(0)).Get("rewardID", 0);
        return 0;
    };
    // Moves on by at most three weeks, so four weeks in a row are looked at, and stops at the
    // first that has the unit.
    for (int week = 0; week < 3 && reward() == 0; ++week)
        app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(7)); });
    SetItems({{treasure, 1}});
    EXPECT_EQ(reward(), gold);
    SetItems({{treasure, 0}});
    EXPECT_EQ(reward(), ticket);

    app.server().Visit([&](World& world) {
        Holder& lord = world.Of(mine.info->uid);
        // The ticket is drawn while the lord still lacks the treasure, so it really lies in the
        // letter. The treasure is added only afterwards, which makes the waiting ticket worthless.
        SendMail(world, lord,
                 {{"type", 6}, {"rewards", DrawReward(world, lord, EnumData::RewardType::Normal, ticket)}});
    });
    SetItems({{treasure, 1}});
    const Reply mail = Ask("/mail/getMails", {});
    // The letter sent last is expected at the end of the list.
    const JsonObject letter = mail.body().Array("mails").back();
    EXPECT_TRUE(letter.Object("rewards").Array("items").empty());
    const int before = mine.info->gold;
    EXPECT_TRUE(Ask("/mail/reuqestItemsFromMail", {{"srl", letter.Get("srl", 0)}}).success());
    EXPECT_GT(mine.info->gold, before) << "the treasure came while the ticket waited";
}

TEST(BingoLayout, ShowsEachSignOnceAndEveryEventInItsOwnWay) {
    // The ids run from the smallest to one that doesn't fit into 32 bits, so a layout that cut or
    // overflowed the id would be noticed.
    for (const std::uint64_t event : {std::uint64_t{1}, std::uint64_t{103}, std::uint64_t{161803399},
                                      std::uint64_t{1'900'000'000}, std::uint64_t{9'000'000'000'000}}) {
        const auto pictures = BingoLayout::PicturesOf(event);
        EXPECT_EQ(std::set(pictures.begin(), pictures.end()).size(), 28u) << event;
    }
    // The exact order is pinned, not just its completeness: a changed shuffle would still show 28
    // different pictures, but no longer those that other clients show.
    EXPECT_EQ(BingoLayout::PicturesOf(1),
              (std::vector{12, 7,  27, 11, 3,  15, 23, 20, 26, 17, 4,  21, 8,  13,
                           25, 28, 1,  5,  16, 14, 2,  18, 19, 22, 10, 9,  24, 6}))
        << "all clients show the same pictures";
}

TEST(BingoEventUser, TellsWhetherAFieldIsInAFullLine) {
    // Bits 0 to 24 are the board of five by five, row by row, and bits 25 to 27 the special signs.
    // The row covers fields 5 to 9, the diagonal 0, 6, 12, 18 and 24. Field 4 lies on the other
    // diagonal, which isn't full.
    constexpr int row = 0x1F << 5, diagonal = 0x1041041, special = 0xE000000;
    EXPECT_TRUE(BingoEventUser::IsInLine(row, 7));
    EXPECT_FALSE(BingoEventUser::IsInLine(row, 12));
    EXPECT_TRUE(BingoEventUser::IsInLine(diagonal, 12));
    EXPECT_FALSE(BingoEventUser::IsInLine(diagonal, 4));
    EXPECT_TRUE(BingoEventUser::IsInLine(special, 26));
}
