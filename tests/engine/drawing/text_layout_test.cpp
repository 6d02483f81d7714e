/*
 * Checks where texts break into lines, how wide they become, where the caret stands, and how
 * letters with outlines reach the screen. Most tests set a style, lay a text out and ask the
 * layout for lines, sizes or places. The layout and the style belong to the fixture, so a setting
 * stays in force for the later checks of a test until it is changed. The last two tests draw a
 * real picture and choose fonts by language.
 */
#include <gmock/gmock.h>

#include "engine/drawing/camera.h"
#include "engine/drawing/font.h"
#include "engine/drawing/text.h"
#include "engine/drawing/text_mesh.h"
#include "support/test_application.h"

namespace {

using namespace engine;
using testing::ElementsAre;

// The application is declared first, so it exists before the layout and outlives it.
struct TextLayoutTest : testing::Test {
    // The lines into which the layout breaks the text.
    std::vector<std::string> Lines(std::string text) {
        layout.Set(text, style);
        std::vector<std::string> lines;
        std::size_t first = 0;
        for (int i = 1; i <= layout.lineCount(); ++i) {
            // The start of the next line is the byte found left of the text at half the height of
            // that line, since heights run downwards from 0. For "over the hills" in two lines,
            // the place 1.5 line heights down gives byte 9, which cuts off "over the " with its
            // space. The last line takes whatever is left, and an empty text has no lines at all.
            const std::size_t next =
                i == layout.lineCount()
                    ? text.size()
                    : layout.ByteAt({-1, -(static_cast<float>(i) + 0.5f) * layout.lineHeight()});
            lines.push_back(text.substr(first, next - first));
            first = next;
        }
        return lines;
    }
    TestApplication app;
    TextStyle style;
    TextLayout layout;
};

TEST_F(TextLayoutTest, LinesEndWhereTheScriptAllows) {
    style.width = 125;  // room for five letters
    EXPECT_THAT(Lines("하늘을 나는 사람들"), ElementsAre("하늘을 나는 ", "사람들"));
    EXPECT_THAT(Lines("over the hills"), ElementsAre("over the ", "hills"));
    // Five letters would fit, but then the full stop would open the second line, so the break
    // moves one letter forward.
    EXPECT_THAT(Lines("夜明けの霧。中で"), ElementsAre("夜明けの", "霧。中で")) << "no full stop in front";
    EXPECT_THAT(Lines("夜明け「霧」"), ElementsAre("夜明け", "「霧」")) << "no bracket opens at the end";
    EXPECT_THAT(Lines("報酬も受け取る"), ElementsAre("報酬も", "受け取る")) << "verbs stay whole";
    EXPECT_THAT(Lines("進むほどお得"), ElementsAre("進むほど", "お得")) << "so do polite words";
    EXPECT_THAT(Lines("가나다라마바사"), ElementsAre("가나다라마", "바사")) << "a word that is too long";
    // A line break belongs to the line it ends, and one at the very end opens another, empty line.
    EXPECT_THAT(Lines("a\n\nb\n"), ElementsAre("a\n", "\n", "b\n", ""));
    EXPECT_THAT(Lines(""), ElementsAre());
    // The last text was empty, so the size follows the width of the style and not that of the
    // letters.
    EXPECT_EQ(layout.size().x, 125);

    style.align = TextAlign::center;
    // Filling the first line would give five letters and one. Centred lines are evened out
    // instead, here to three and three.
    EXPECT_THAT(Lines("夜霧日月星空"), ElementsAre("夜霧日", "月星空")) << "about equally long";
    EXPECT_THAT(Lines("夜明けの霧中"), ElementsAre("夜明けの", "霧中")) << "phrases stay whole";
    EXPECT_THAT(Lines("가나다라마바사 아"), ElementsAre("가나다라마", "바사 아"))
        << "no more torn than it must";
}

TEST_F(TextLayoutTest, ColorCodesTakeNoRoom) {
    // The style is read anew at each call, so switching colour codes off further down affects the
    // widths measured after it.
    const auto width = [this](std::string_view text) {
        layout.Set(text, style);
        return layout.size().x;
    };
    const float plain = width("Gold 12");
    EXPECT_EQ(width("[FFD060]Gold[-] [80FF80FF]12"), plain);
    EXPECT_EQ(width("[c][-]Gold 12[/c]"), plain);
    EXPECT_GT(width("[Gold] 12"), plain) << "other brackets are text";
    // AsWritten makes the code show as plain letters. It must come out as wide as the same text in
    // a style that knows no codes.
    const float written = width(text::AsWritten("[FF0000]Gold"));
    style.hasColorCodes = false;
    EXPECT_EQ(width("[FF0000]Gold"), written) << "a player may be called so";
    EXPECT_GT(width("[FFD060]Gold 12"), plain);
}

TEST_F(TextLayoutTest, ShrinksUntilItFits) {
    style.width = 120;
    style.maxLines = 1;
    // The count alone tells something here, because Lines gives the last line the whole rest of
    // the text, whether it fits or not.
    EXPECT_THAT(Lines("one two three four").size(), 1u);
    const float full = layout.lineHeight();
    style.shrinks = true;
    EXPECT_THAT(Lines("one two three four"), ElementsAre("one two three four"));
    EXPECT_LT(layout.lineHeight(), full);
    style.maxLines = 2;
    const std::string_view word = "mountaineers";
    // A width of 0 sets no limit, so the word shows its natural width. Four fifths of that is too
    // narrow for it, and although two lines are allowed, it has to shrink onto one.
    style.width = 0;
    layout.Set(word, style);
    style.width = layout.size().x * 0.8f;
    EXPECT_THAT(Lines(std::string(word)), ElementsAre(word)) << "a word isn't torn apart";
}

TEST_F(TextLayoutTest, CaretAndPlaceAgree) {
    const std::string text = "가 b\n다 ";
    layout.Set(text, style);
    // These are the bytes where a letter starts, and the end: 가 and 다 take three bytes each, so 1,
    // 2, 7 and 8 lie inside a letter. Bytes 5 and 6 stand before and after the line break and
    // differ in their height.
    for (const std::size_t byte : {0, 3, 4, 5, 6, 9, 10}) {
        const Vec2 caret = layout.CaretAt(byte);
        // The caret's place is at the top of its line, so the point is moved a little down and to
        // the right to lie clearly within the line and behind the caret.
        EXPECT_EQ(layout.ByteAt({caret.x + 0.1f, caret.y - 1}), byte);
    }
    EXPECT_GT(layout.CaretAt(10).x, layout.CaretAt(9).x) << "a space at the end counts while typing";
    layout.Set("", style);
    EXPECT_EQ(layout.CaretAt(0), Vec2());
}

TEST_F(TextLayoutTest, DrawsLettersWithOutlineAndColor) {
    app.stage().Create("Camera")->Add<Camera>()->designSize = {1280, 720};
    TextMesh* const mesh = app.stage().Create("sign")->Add<TextMesh>();
    mesh->style.size = 200;
    mesh->style.outline = 20;
    mesh->style.outlineColor = {0, 0, 1};
    // The letter is a level bar, so a walk down the middle column, 640, meets the outline first
    // and then the letter.
    mesh->SetText("[FF0000]ㅡ");
    const Pixels picture = app.graphics().TakePicture();
    int y = 0;
    while (y < 720 && picture.At(640, y) == Rgba(0, 0, 0)) ++y;
    // The next look goes 10 rows further down, which has to stay within the 720 rows.
    ASSERT_LT(y, 700);
    // Ten rows in is the middle of an outline 20 thick, away from its soft edges.
    EXPECT_EQ(picture.At(640, y + 10), Rgba(0, 0, 255));
    while (y < 720 && picture.At(640, y).r < 255) ++y;
    EXPECT_LT(y, 700);
    EXPECT_EQ(picture.At(640, y), Rgba(255, 0, 0));

    // A thicker outline comes onto a later page than the letter, and stays below it.
    for (char32_t letter = U'가'; app.fonts().pages().count() < 2; ++letter)
        app.fonts().Find("").Draw(letter, 200, 0);
    mesh->style.outline = 30;
    // Two rows below the first fully red one is still inside the bar. An outline lying on top
    // would show blue here.
    EXPECT_EQ(app.graphics().TakePicture().At(640, y + 2), Rgba(255, 0, 0));

    // A text can pop up out of the screen, with letters that no page could hold.
    mesh->object().SetLocalScale({16, 16});
    const Pixels huge = app.graphics().TakePicture();
    // At 16 times a size of 200 the letter is far larger than the picture, so no place in it is
    // sure to be covered. Any pixel that isn't black will do.
    EXPECT_TRUE(std::ranges::any_of(huge.data, [](Rgba pixel) { return pixel != Rgba(0, 0, 0); }));
}

}  // namespace

TEST(Fonts, ALanguageCanHaveItsOwnFont) {
    TestApplication app;
    // Fonts are compared by their address, so the font found first has to stay where it is while
    // languages change.
    const Font& usual = app.fonts().Find("title");
    app.fonts().ChooseLanguage("TW");
    EXPECT_NE(&app.fonts().Find("title"), &usual);
    EXPECT_NE(&app.fonts().Find(""), &usual);
    app.fonts().ChooseLanguage("JP");
    EXPECT_EQ(&app.fonts().Find("title"), &usual);
}
