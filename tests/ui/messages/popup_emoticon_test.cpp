/*
 * Opens the sticker popup, taps stickers and checks which ids reach the callback, then reads
 * messages made of such ids. The fixture collects the ids in the order of the taps, and the popup
 * is closed and opened again between the parts of the first test.
 */
#include "ui/messages/popup_emoticon.h"

#include <gmock/gmock.h>

#include "sample_data.h"
#include "support/test_application.h"
#include "ui/messages/stickers.h"

namespace {

struct Emoticons : testing::Test {
    // Where a sticker of the set that is shown can be tapped.
    engine::Object& Cell(std::size_t i) {
        // The list needs some steps to fill after the popup opens or the set changes, so a cell is
        // looked up anew for each tap.
        app.Step(10);
        return app.Get(popup + "Stickers/Scroll View/Grid")
            .GetAllInChildren<StickerListItem>()
            .at(i)
            ->object();
    }
    std::vector<int> picks;
    PopupEmoticon* Open(int set = -1, bool isPreview = false) {
        PopupEmoticon* const opened = PopupEmoticon::Show(set, isPreview, true);
        opened->onEmoticonClickFunc = [this](int id) { picks.push_back(id); };
        return opened;
    }
    const std::string popup = "UI Root/PopupEmoticon/";
    // Declared before the app so that the tables exist when it starts and stay until it is gone.
    const SampleData data;
    TestApplication app;
};

}  // namespace

TEST_F(Emoticons, ComeFromTheSetsThatThePlayerHas) {
    app.MakeUIRoot();
    Open();
    app.Tap(Cell(1));
    app.Tap(Cell(0));
    app.Tap(Cell(1));
    app.Tap(*app.Get(popup + "Sets").Child(1));
    app.Tap(Cell(0));
    EXPECT_THAT(picks, testing::ElementsAre(2, 1, 2))
        << "the other set is for sale, and can only be looked at";
    app.Tap(popup + "Tabs/Bought");
    EXPECT_FALSE(app.Get(popup + "Sets").Child(1)->IsActive());
    app.Tap(popup + "Close");
    app.Step(5);

    picks.clear();
    Open();
    // Sticker 2 was tapped twice, yet it appears once here, ahead of 1.
    app.Tap(popup + "Tabs/Recently");
    app.Tap(Cell(0));
    app.Tap(Cell(1));
    EXPECT_THAT(picks, testing::ElementsAre(2, 1)) << "the latest sticker comes first";
    app.Tap(popup + "Close");
    app.Step(5);

    picks.clear();
    Open(1, true);
    app.Tap(Cell(0));
    EXPECT_THAT(picks, testing::IsEmpty()) << "a preview sends nothing";
}

TEST_F(Emoticons, MakeMessages) {
    EXPECT_THAT(Stickers::Read("12_7_3"), testing::ElementsAre(12, 7, 3));
    // With the strict flag a single bad or unknown part spoils the whole text. Without it, reading
    // keeps the ids it knows, as "12_999_x" shows.
    for (const char* const text : {"", "12_", "12_7a", "12_999", "hello"})
        EXPECT_THAT(Stickers::Read(text, true), testing::IsEmpty()) << text;
    EXPECT_THAT(Stickers::Read("12_999_x"), testing::ElementsAre(12)) << "only newer clients know the others";
}
