/*
 * Checks when votes hide a post's content, then drives the board panel through a running client. A
 * post with a rating is written about a treasure, and the statistics of one hero are opened twice,
 * first with the server's own answer and then with a replaced one. The second test is a single
 * sequence on one stage, so each part closes the panel before the next part shows it.
 */
#include <gtest/gtest.h>

#include "engine/drawing/text.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/text_input.h"
#include "server/game_server.h"
#include "social/board/panel_board.h"
#include "social/board/popup_board_rating.h"
#include "world/entered_world_map.h"

using namespace engine;
using EnumData::BoardType;

TEST(Board, TextsThatHelpedHardlyAnybodyAreHidden) {
    const TestApplication app;
    // Both counts matter. With ten unhelpful votes, 4 helpful ones hide the text and 5 keep it. At
    // 0 to 9 nobody found it helpful, yet it stays, while 0 to 10 is hidden.
    const struct {
        int helpful, nothelpful;
        bool isHidden;
    } cases[] = {{4, 10, true}, {5, 10, false}, {0, 9, false}, {0, 10, true}};
    for (const auto& [helpful, nothelpful, isHidden] : cases) {
        PostData post;
        post.helpfulCount = helpful;
        post.nothelpfulCount = nothelpful;
        EXPECT_EQ(post.ContentHide(), isHidden) << helpful << " to " << nothelpful;
    }
}

TEST_F(EnteredWorldMap, PlayersWriteAboutTreasures) {
    Enter("lord");
    // Looks the panel up at every call, because the test closes it and shows it again, so a
    // reference kept from an earlier part must not be reused.
    const auto board = [&]() -> const Object& { return app.stage().FindComponent<PanelBoard>()->object(); };
    constexpr int treasure = 3020007;
    PanelBoard::Show(BoardType::Treasure, treasure);
    ASSERT_TRUE(
        app.WaitUntil([&] { return board().Find("Board/Empty")->IsActive() && Util::GetInputState(); }));
    app.Tap(*board().Find("Board/BtnRating"));
    app.Step(20);
    const Object& popup = app.stage().FindComponent<PopupBoardRating>()->object();
    // The typed text equals a word of the game, and must be kept as it was typed.
    popup.GetInChildren<TextInput>()->SetValue("취소");
    app.Tap(*popup.Find("Stars/4"));
    app.SavePicture("board_rating");
    app.Tap(*popup.Find("BtnConfirm"));
    ASSERT_TRUE(app.WaitUntil([&] {
        return !app.stage().FindComponent<PopupBoardRating>() && app.stage().FindComponent<BoardGridItem>() &&
               Util::GetInputState();
    }));
    app.Step(20);
    app.SavePicture("board_treasure");
    const Object& row = app.stage().FindComponent<BoardGridItem>()->object();
    EXPECT_EQ(row.Find("Content")->Get<Label>()->text(), text::AsWritten("취소"));
    EXPECT_FALSE(row.Find("BtnLike")->Get<Button>()->IsEnabled());  // nobody votes for himself
    app.stage().FindComponent<PanelBoard>()->ClosePanel();
    app.Step(20);

    PanelBoard::Show(BoardType::Unit, 1100001);
    ASSERT_TRUE(app.WaitUntil([&] { return board().Find("Statistics/Passives/Rows/1")->IsActive(); }));
    app.Step(5);
    app.SavePicture("board_hero");
    EXPECT_TRUE(board().Find("Statistics")->IsActive());
    // A section counts as empty only when its cover is on and its first row is off.
    const auto isEmpty = [&](const std::string& section) {
        const Object& shown = *board().Find("Statistics/" + section);
        return shown.Find("Dim")->IsActive() && !shown.Find("Rows/1")->IsActive();
    };
    EXPECT_FALSE(isEmpty("Training"));
    app.stage().FindComponent<PanelBoard>()->ClosePanel();
    app.Step(20);

    // Replaces the server's answer for this path with one that has a single count and no data for
    // the four sections.
    app.server().Answer("/unit/getStatistics", [](const JsonObject&) {
        return json::value{{"success", true}, {"unitStatistics", {{"maxJobLvCount", 7}}}};
    });
    PanelBoard::Show(BoardType::Unit, 1100001);
    // The 7 comes from the replaced answer, so seeing it proves that the sections below are drawn
    // from that answer.
    ASSERT_TRUE(app.WaitUntil([&] {
        return board().Find("Statistics/MaxJobLv")->Get<Label>()->text().find('7') != std::string::npos;
    }));
    for (const char* const section : {"Treasures", "Passives", "Runes", "Training"})
        EXPECT_TRUE(isEmpty(section)) << section;
}
