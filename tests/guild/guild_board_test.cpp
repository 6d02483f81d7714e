/*
 * Plays the guild board as a user would, by taps and typed text, and checks both the objects on
 * the stage and the records held by the app's own server. The tests start from OpenBoard, which
 * leaves the list on screen with three posts. A change goes from the screen to the server and
 * comes back some steps later, so the tests wait for a new row count or mark before they go on.
 * Answer confirms the question that a change raises first.
 */
#include "engine/widgets/text_input.h"
#include "guild/board/guild_board_ui_read.h"
#include "guild/board/panel_guild_board_list.h"
#include "guild/guild_panel_main.h"
#include "guild/guild_screens.h"
#include "player/my_user_data.h"
#include "server/game_server.h"
#include "ui/input_state.h"
#include "ui/messages/popup_emoticon.h"

namespace {

struct GuildBoard : GuildScreens {
    // The ASSERT macros need a function that returns void, and a failed one leaves this function
    // but not the test that called it. The input state is awaited twice because the hall and then
    // the board each have to be ready before the next tap.
    void OpenBoard(const char* authId) {
        LogIn(authId, true);
        GuildPanelMain::Show();
        app.Step(100);
        ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
        app.Tap("UI Root/GuildMain/Menu/Board");
        ASSERT_TRUE(app.WaitUntil([&] { return rows().size() == 3; }));
        ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
        app.Step(10);
    }
    // The grid is looked up anew on every call, and a missing grid gives an empty list, so this
    // can serve as a wait condition before the board has opened. Callers ask again after a change
    // instead of keeping the pointers.
    std::vector<engine::Object*> rows() {
        std::vector<engine::Object*> rows;
        if (engine::Object* const grid = app.stage().Find(board + "List/Posts/Scroll View/Grid"))
            for (auto* const row : grid->GetAllInChildren<GuildBoardListItem>())
                rows.push_back(&row->object());
        return rows;
    }
    // The index isn't checked: the row has to exist, so wait for the row count first.
    std::string TitleOf(int row) {
        return rows()[static_cast<std::size_t>(row)]->Find("Title")->Get<engine::Label>()->text();
    }
    // Taps a button of the popup that asks for confirmation. The steps before the tap give the
    // popup time to come up, and the wait after it covers what the answer sets off.
    void Answer(const char* button = "btn_yes") {
        app.Step(20);
        app.Tap(std::string("UI Root/Common_popup_btn2/Bg/2btn/") + button);
        app.Step(10);
        EXPECT_TRUE(app.WaitUntil(Util::GetInputState));
        app.Step(10);
    }
    const std::string board = "UI Root/PanelGuildBoardList/";
};

}  // namespace

TEST_F(GuildBoard, TakesPostsAndShowsNoticesFirst) {
    OpenBoard("20021");
    app.SavePicture("guild_board");
    EXPECT_EQ(TitleOf(0), "이번 주 연합전") << "the notice";
    EXPECT_EQ(TitleOf(1), "자원 모으는 법") << "the newest";

    app.Tap(board + "List/Write");
    app.Step(20);
    const std::string write = "UI Root/PopupGuildBoardWrite/";
    // Both fields are still empty here, so no question may appear.
    app.Tap(write + "Complete");
    app.Step(5);
    EXPECT_FALSE(app.stage().Find("UI Root/Common_popup_btn2")) << "there is nothing to send yet";
    app.Step(100);
    app.Tap(write + "Name");
    app.Type("[ff0000]모이세요");
    app.Tap(write + "Content");
    app.Type("오늘 저녁 아홉 시에 봅시다.");
    app.PressKey(engine::Key::Escape);
    app.Step(10);
    app.Tap(board + "List/Write");  // what was written is still there
    app.Step(20);
    app.SavePicture("guild_board_write");
    // The question that the empty form withheld comes up now, which shows that the text outlived
    // the Escape. Without it Answer would have no button to tap.
    app.Tap(write + "Complete");
    Answer();
    ASSERT_TRUE(app.WaitUntil([&] { return rows().size() == 4; }));
    EXPECT_FALSE(app.stage().Find("UI Root/PopupGuildBoardWrite"));

    // The new post becomes a notice, below the one that has stood longer.
    app.Step(100);
    // Row 0 is the old notice, so the post just written, being the newest, is at 1. It stays at 1
    // as a notice, since the older notice goes before it.
    app.Tap(*rows()[1]->Find("Menu"));
    app.Step(20);
    app.SavePicture("guild_board_menu");
    app.Tap(*app.Get("UI Root/Popup_UserInfoSubMenu/Grid").Child(0));
    Answer();
    // The size is compared first so that rows()[1] isn't read while the list is shorter.
    ASSERT_TRUE(app.WaitUntil([&] { return rows().size() == 4 && rows()[1]->Find("Notice")->IsActive(); }));
    app.Step(5);
    app.SavePicture("guild_board_notice");

    // The filter leaves out posts of other kinds.
    app.Tap(board + "List/Filter/Info");
    EXPECT_TRUE(app.WaitUntil([&] { return rows().size() == 1; }));
    app.Tap(board + "Close");
    app.Step(10);
    EXPECT_TRUE(GuildPanelMain::isVisible()) << "back in the hall";

    // Old posts make room for new ones, and the notices stay.
    const auto countPosts = [&](int added) {
        // Adds the given number of bare posts to the store and returns how many the guild then
        // has; with 0 it merely counts, so it can be polled. The guild is read from the last post,
        // hence the store must not be empty.
        std::ptrdiff_t count = 0;
        app.server().Visit([&](World& world) {
            ServerRecords& posts = world.common()["guildPosts"];
            const std::uint64_t guild = IdOf(std::prev(posts.end())->second, "guild_id");
            for (int i = 0; i < added; ++i) posts.Add({{"guild_id", guild}});
            count = std::ranges::count_if(
                posts, [&](const auto& post) { return IdOf(post.second, "guild_id") == guild; });
        });
        return count;
    };
    // Three posts from the start, one written above and 300 added make 304.
    EXPECT_EQ(countPosts(300), 304);
    // Goes straight to the server, since the form has been tested above. This post is the one that
    // sets off the clearing.
    HttpRequest::Send("/guild/board/write",
                      {{"type", 1}, {"title", "공지"}, {"content", "오늘도 힘냅시다."}});
    // The new post makes 305, two of them notices. The 202 that remain are those two and 200
    // others, so 103 old posts have gone.
    EXPECT_TRUE(app.WaitUntil([&] { return countPosts(0) == 202; }));
}

TEST_F(GuildBoard, IsReadAndAnsweredInWordsOrStickers) {
    OpenBoard("20022");
    app.Tap(*rows()[0]);
    app.Step(10);
    ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
    app.Step(10);
    const std::string read = board + "Read/";
    // This reference is used until the post is left with Back, so the container has to stay the
    // same object while its rows are renewed.
    engine::Object& replies = app.Get(read + "Page/Scroll View/Rows");
    EXPECT_EQ(replies.childCount(), 4) << "the rows: the post, the number of answers, one answer, the pages";
    app.Tap(read + "Recommend");
    app.Step(5);
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find(read + "Recommend/Recommended") != nullptr; }));
    EXPECT_EQ(TextOf(read + "Recommend/Label"), "추천 1");

    app.Tap(read + "Input");
    app.Type("알겠습니다!");
    app.Tap(read + "Send");
    Answer();
    // Each answer is one more row: 4 becomes 5 here, 6 after the stickers and 5 again after the
    // deletion.
    EXPECT_TRUE(app.WaitUntil([&] { return replies.childCount() == 5; }));
    ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
    EXPECT_EQ(app.Get(read + "Input").Get<engine::TextInput>()->value(), "");

    app.Tap(read + "Emoticon");
    app.Step(20);
    const std::string picker = "UI Root/PopupEmoticon/";
    // The index counts from zero in the order of the grid, which is searched again for each pick.
    const auto pick = [&](int i) {
        app.Tap(
            app.Get(picker + "Stickers/Scroll View/Grid").GetAllInChildren<StickerListItem>()[i]->object());
    };
    for (const int i : {1, 2, 3}) pick(i);
    app.Step(5);
    app.SavePicture("guild_board_stickers");
    app.Tap(read + "Stickers/Stickers/Sticker2");  // takes one sticker back
    app.Tap(read + "Send");
    Answer();
    EXPECT_TRUE(app.WaitUntil([&] { return replies.childCount() == 6; }));
    ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
    // Sending closes the picker and brings the text field back in place of the chosen stickers.
    EXPECT_FALSE(app.stage().Find("UI Root/PopupEmoticon"));
    EXPECT_TRUE(app.Get(read + "Input").IsActive());
    app.Step(100);
    app.SavePicture("guild_board_read");
    std::string answers;
    const std::uint64_t uid = MyUserData::instance().info->uid;
    // Gathers the contents of the player's own answers, each ended by a bar. The answer that was
    // there from the start is left out by its user_id.
    app.server().Visit([&](World& world) {
        for (const auto& [srl, reply] : world.common()["guildReplies"])
            if (NumberOf(reply, "user_id") == static_cast<std::int64_t>(uid))
                answers += JsonObject(reply).Get("content", "") + "|";
    });
    // The second entry has two numbers, for the two stickers left of the three that were picked.
    EXPECT_EQ(answers, "알겠습니다!|2_5|");

    // Children 0 and 1 are the post and the number of answers, so 2 is the first answer.
    app.Tap(*replies.Child(2)->Find("Delete"));
    Answer();
    EXPECT_TRUE(app.WaitUntil([&] { return replies.childCount() == 5; }));
    ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
    app.Tap(read + "Back");
    app.Step(5);
    EXPECT_EQ(rows().size(), 3u);

    app.Tap(*rows()[0]);
    // The input state alone could be true before the post has been opened, so the button to be
    // tapped next is awaited as well.
    ASSERT_TRUE(app.WaitUntil([&] { return Util::GetInputState() && app.stage().Find(read + "Emoticon"); }));
    app.Step(10);
    app.Tap(read + "Emoticon");
    app.Step(20);
    ASSERT_TRUE(app.stage().Find("UI Root/PopupEmoticon"));
    // Closes the board by code while the picker is open, a way that passes by the picker's own
    // buttons.
    app.Get("UI Root/PanelGuildBoardList").Get<PanelGuildBoardList>()->ClosePanel();
    app.Step(5);
    EXPECT_FALSE(app.stage().Find("UI Root/PopupEmoticon")) << "the stickers close with the board";
}
