/*
 * Drives the mail screen in a running app against its test server, then reads the outcome back
 * from the widgets. A test prepares the world through Visit, by changing records or moving the
 * clock, and then taps its way through the list, a letter or the writing page. Taps and waits
 * alternate because a reply has to arrive before the next step makes sense. The last test has no
 * screen and checks MailData alone, from JSON dated relative to the server's time.
 */
#include "social/mail/panel_mail.h"

#include "engine/widgets/text_input.h"

#include "net/server_time.h"
#include "server/game_server.h"
#include "ui/popups/panel_popup_center_text.h"
#include "world/entered_world_map.h"

namespace {

struct Letters : EnteredWorldMap {
    // Leaves the list open with its five letters, the starting point of the tests that call it. A
    // failed ASSERT here ends only this helper, and the calling test still runs on.
    void OpenMail() {
        Enter("lord");
        ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find("TopMailButton/new") != nullptr; }));
        app.Tap("TopMailButton");
        ASSERT_TRUE(app.WaitUntil([this] { return rows().size() == 5; }));
        app.Step(10);
    }
    // Looks the rows up afresh on each call, so callers don't hold pointers to rows that a refresh
    // may replace. Without a grid on the stage it returns an empty list, which lets waits poll it
    // before the list has opened.
    std::vector<engine::Object*> rows() {
        std::vector<engine::Object*> rows;
        if (engine::Object* const grid = app.stage().Find(mail + "List/Mails/Scroll View/Grid"))
            for (auto* const row : grid->GetAllInChildren<MailListItem>()) rows.push_back(&row->object());
        return rows;
    }
    // The title of a letter. Colour codes that players write are shown as they are.
    std::string TitleOf(std::size_t row) {
        // A row past the end gives an empty title instead of a failure, so wait conditions can ask
        // for row 0 while the list is still loading.
        if (row >= rows().size()) return "";
        const std::string& title = rows()[row]->Find("Title")->Get<engine::Label>()->text();
        std::string mark;
        text::AppendCodePoint(mark, text::noCode);
        return text::Replace(title, mark, "");
    }
    // Compares with the label's raw text, so a title that holds noCode marks is found through
    // TitleOf and not here. Throwing names the letter that is absent.
    engine::Object& Row(std::string_view title) {
        for (engine::Object* const row : rows())
            if (row->Find("Title")->Get<engine::Label>()->text() == title) return *row;
        throw std::runtime_error("no letter " + std::string(title));
    }
    void Type(const char* field, std::string_view text) {
        app.Tap(mail + "Write/" + field);
        app.Type(text);
    }
    bool WaitForInput() {
        // Stepping first gives a tap just made the time to block input; otherwise the wait could
        // end on the state from before the tap.
        app.Step(10);
        return app.WaitUntil(Util::GetInputState);
    }
    const std::string mail = "UI Root/PanelMail/";
};

}  // namespace

TEST_F(Letters, AreMarkedUntilTheirGoodsAreTaken) {
    // Doesn't use OpenMail, because the records must be changed before the list is first opened.
    Enter("lord");
    const std::uint64_t me = player.info->uid;
    app.server().Visit([me](World& world) {
        ServerRecords& mails = world.Of(me)["_mails"];
        for (const auto& [srl, letter] : mails) mails.Change(srl)["read"] = 1;
    });
    app.Tap("TopMailButton");
    ASSERT_TRUE(app.WaitUntil([this] { return !rows().empty(); }));
    EXPECT_TRUE(WaitForInput());
    app.PressKey(engine::Key::Escape);
    const auto isMarked = [this] {
        const engine::Object* const mark = app.stage().Find("TopMailButton/new");
        return mark && mark->IsActive();
    };
    EXPECT_TRUE(isMarked()) << "the goods of letters that were read still wait";
    app.server().Visit([me](World& world) {
        ServerRecords& mails = world.Of(me)["_mails"];
        for (const auto& [srl, letter] : mails) mails.Change(srl)["got_items"] = 1;
    });
    // Nothing is tapped after the change, so the mark has to go by itself within 700 steps.
    EXPECT_TRUE(app.StepUntil([&] { return !isMarked(); }, 700));
}

TEST_F(Letters, BringRewards) {
    OpenMail();
    app.Step(60);
    app.SavePicture("mail");
    const int silver = player.info->silver();
    app.Tap(*Row("연합에서 보낸 선물").Find("GetItems"));
    // Ends on whichever comes first, the reward window or the new amount; the exact gain of 5000
    // is checked afterwards.
    ASSERT_TRUE(app.WaitUntil(
        [&] { return app.stage().Find("UI Root/GetReward") || player.info->silver() != silver; }));
    EXPECT_EQ(player.info->silver(), silver + 5000);
    EXPECT_TRUE(WaitForInput());
    app.SavePicture("mail_reward");
    // Closes the open popups so that the next tap opens the list anew, now with four of the five
    // letters.
    DepthManager::instance().PopAllNormalPopups();
    app.Step(5);

    // A letter with a ticket lets the player choose the treasure first.
    app.Tap("TopMailButton");
    ASSERT_TRUE(app.WaitUntil([this] { return rows().size() == 4; })) << "the finished letter is hidden";
    EXPECT_TRUE(WaitForInput());
    app.Tap(Row("A treasure of your choice"));
    EXPECT_TRUE(WaitForInput());
    app.Step(20);
    app.SavePicture("mail_read");
    app.Tap(mail + "Read/GetItems");
    app.Step(20);
    app.SavePicture("mail_ticket");
    app.PressKey(engine::Key::Escape);
    app.Step(10);
    app.PressKey(engine::Key::Escape);
    app.Step(10);
    EXPECT_EQ(rows().size(), 4u) << "the list is back, and still has the ticket";
}

TEST_F(Letters, GoToOtherPlayersAndAreNeverLost) {
    OpenMail();
    app.server().Visit([this](World& world) {
        // Gives the player's own nation the name used as recipient further down, so the letter
        // comes back to its writer and one player can test both ends.
        world.Of(player.info->uid)["auth"].Change(0)["nation_name"] = "우리나라";
        world.PassTime(TimeSpan::FromMinutes(1));  // the new letter is the latest
    });
    app.Tap(mail + "List/WriteMail");
    app.Step(5);
    // No nation has this name, so sending fails and the text must stay in the form, even after
    // Escape and reopening.
    Type("To", "없는나라");
    // Tab moves on from the recipient to the title, which receives the next text.
    app.PressKey(engine::Key::Tab);
    app.Type("[ff0000]안녕하세요");
    Type("Content", "공방전에 와 주실래요?");
    app.Step(5);
    app.SavePicture("mail_write");
    app.Tap(mail + "Write/Send");
    EXPECT_TRUE(WaitForInput());
    app.Step(120);
    EXPECT_EQ(app.Get(mail + "Write/Content").Get<engine::TextInput>()->value(), "공방전에 와 주실래요?");
    app.PressKey(engine::Key::Escape);
    app.Step(5);
    app.Tap(mail + "List/WriteMail");
    app.Step(5);
    EXPECT_EQ(app.Get(mail + "Write/Content").Get<engine::TextInput>()->value(), "공방전에 와 주실래요?")
        << "a letter that wasn't sent can be gone on with";
    const auto writeToNeighbour = [this] {
        PanelMail::WriteTo("이웃나라", DepthManager::Grade::Normal5th);
        app.Step(5);
        // The mail list's own panel may still be open beneath, so the last panel found is taken as
        // the one just opened for this recipient.
        return app.stage().FindComponents<PanelMail>().back()->object().Find("Write/Content");
    };
    // This draft and the one begun from the list are kept apart: each comes back when its own way
    // of writing is opened again.
    writeToNeighbour()->Get<engine::TextInput>()->SetValue("잘 지내시나요?");
    app.PressKey(engine::Key::Escape);
    app.Step(10);
    EXPECT_EQ(writeToNeighbour()->Get<engine::TextInput>()->value(), "잘 지내시나요?");
    app.PressKey(engine::Key::Escape);
    app.Step(10);
    app.PressKey(engine::Key::Escape);
    app.Step(5);
    app.Tap(mail + "List/WriteMail");
    app.Step(5);
    EXPECT_EQ(app.Get(mail + "Write/Content").Get<engine::TextInput>()->value(), "공방전에 와 주실래요?")
        << "a letter from a profile doesn't replace it";
    // Only the recipient is replaced; title and content are still those of the kept draft.
    app.Get(mail + "Write/To").Get<engine::TextInput>()->SetValue("우리나라");
    app.Tap(mail + "Write/Send");
    ASSERT_TRUE(app.WaitUntil([this] { return app.stage().Find(mail + "List") != nullptr; }));
    app.Tap(mail + "Close");
    app.Step(120);
    app.Tap("TopMailButton");
    // The letter is the latest, so it stands in row 0, and its colour code must show as typed.
    ASSERT_TRUE(app.WaitUntil([this] { return TitleOf(0) == "[ff0000]안녕하세요"; }));
    EXPECT_TRUE(WaitForInput());
    app.Tap(*rows()[0]);
    EXPECT_TRUE(WaitForInput());
    EXPECT_EQ(app.Get(mail + "Read/Page/Scroll View/Text").Get<engine::Label>()->text(),
              "공방전에 와 주실래요?");
    app.Tap(mail + "Read/Reply");
    app.Step(5);
    EXPECT_EQ(app.Get(mail + "Write/Name").Get<engine::TextInput>()->value(), "Re : [ff0000]안녕하세요");
    app.Tap(mail + "Write/Back");
    app.Step(5);
    EXPECT_NE(TitleOf(0), "[ff0000]안녕하세요") << "a letter that was read is hidden";
    // Each round does one step towards the goal: leave the writing page if it is still open,
    // otherwise tap Hide. The title is checked before tapping, since a further tap on Hide could
    // put the letter out of sight again.
    ASSERT_TRUE(app.WaitUntil([this] {  // a tap is lost while the server is asked
        const auto isShown = [this] { return TitleOf(0) == "[ff0000]안녕하세요"; };
        const char* const next = app.stage().Find(mail + "Write/Back") ? "Write/Back" : "List/Hide";
        if (!isShown() && Util::GetInputState()) app.Tap(mail + next), app.Step(30);
        return isShown();
    }));
    EXPECT_TRUE(app.WaitUntil([this] {
        const auto isRead = [this] { return app.stage().Find(mail + "Read/Delete") != nullptr; };
        if (!isRead() && Util::GetInputState() && !rows().empty()) app.Tap(*rows()[0]), app.Step(5);
        return isRead();
    }));
    EXPECT_TRUE(WaitForInput());
    app.Tap(mail + "Read/Delete");
    // Also holds when no letter is left, as TitleOf then returns an empty string.
    EXPECT_TRUE(app.WaitUntil([this] { return TitleOf(0) != "[ff0000]안녕하세요"; }));
}

TEST_F(Letters, TellWhenTheirGoodsHaveExpired) {
    OpenMail();
    app.Tap(Row("연합에서 보낸 선물"));
    EXPECT_TRUE(WaitForInput());
    // The clock moves while the letter is already open, so its button can still be tapped and the
    // refusal has to come as a toast.
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(8)); });
    app.Tap(mail + "Read/GetItems");
    EXPECT_TRUE(app.WaitUntil([this] {
        return std::ranges::any_of(app.stage().FindComponents<PanelPopupCenterText>(), [](auto* toast) {
            const engine::Object* const text = toast->object().Find("BG/Text");
            return text && text->Get<engine::Label>()->text() == "The letter has expired.";
        });
    }));
    app.Step(5);
    app.SavePicture("mail_expired");
}

TEST(MailData, KnowsHowLongItStays) {
    const SampleData data;
    TestApplication app;
    const DateTime now = ServerTime::Now();
    const auto read = [&](TimeSpan age, const char* expire) {
        MailData mail;
        const json::value json{{"start_date", (now - age).ToString("yyyy-MM-dd HH:mm:ss")},
                               {"expire_date", expire}};
        mail.Read(json);
        return mail;
    };
    constexpr const char* none = "0000-00-00 00:00:00";
    // Without an expiry date a letter stays 7 days from its start: at 5 days old 2 are left, at 8
    // it has expired. The tolerance of 0.01 days, about 14 minutes, covers the seconds lost in
    // formatting and running. A real expiry date overrides the 7 days.
    EXPECT_NEAR(read(TimeSpan::FromDays(5), none).leftTime().totalDays(), 2, 0.01);
    EXPECT_TRUE(read(TimeSpan::FromDays(8), none).isExpired());
    EXPECT_FALSE(read(TimeSpan::FromDays(8), "2099-01-01 00:00:00").isExpired());
    EXPECT_TRUE(MailData().isExpired());
}
