// Treasures on the local game server, as the player sees them.
#include <gmock/gmock.h>

#include "engine/widgets/label.h"
#include "heroes/treasures/panel_treasure_book.h"
#include "heroes/treasures/popup_obtainable_treasure_book.h"
#include "heroes/treasures/treasure_catalogue.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_items.h"
#include "sample_data.h"
#include "server/goods.h"
#include "support/test_application.h"
#include "ui/input_state.h"

namespace {

struct Treasures : testing::Test {
    Treasures() {
        ::setenv("CLIENT_BEGINNING", "lord", 1);
        HttpRequest::Send("/user/login", {{"authID", std::string("20007")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        ::unsetenv("CLIENT_BEGINNING");
        app.MakeUIRoot();
    }
    Reply Ask(const char* path, RequestArguments arguments) {
        Reply reply;
        HttpRequest::Send(path, std::move(arguments), [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        return reply;
    }
    void Press(const std::string& path) {
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); })) << "a request is on its way";
        app.Tap("UI Root/" + path);
        app.Step(20);
    }
    std::string TextOf(const std::string& path) {
        return app.Get("UI Root/" + path).Get<engine::Label>()->text();
    }

    const SampleData data;
    TestApplication app;
    MyUserData& mine = MyUserData::instance();
};

}  // namespace

TEST_F(Treasures, TheBookTellsWhatThereIs) {
    PanelTreasureBook::ShowAsPopup();
    app.Step(30);
    app.SavePicture("treasure_book");
    const auto* const catalogue = app.Get("UI Root/TreasureBookPanel/Catalogue").Get<TreasureCatalogue>();
    EXPECT_EQ(catalogue->selectedItemId(), 3020010);
    Press("TreasureBookPanel/Places/BtnKit");
    EXPECT_EQ(catalogue->selectedItemId(), 3020009);
    Press("TreasureBookPanel/Sources/BtnCraftTreasure");
    EXPECT_EQ(catalogue->selectedItemId(), 0);
    Press("TreasureBookPanel/Places/BtnAll");
    EXPECT_EQ(catalogue->selectedItemId(), 3020101);
    app.SavePicture("treasure_book_crafted");
    Press("TreasureBookPanel/Close");

    PopupObtainableTreasureBook::Show(std::make_unique<TreasureBook::ObtainableTreasure>(
        std::vector{2, 3}, std::vector{EnumData::ItemSlotType::ARMOR_TREASURE}));
    app.Step(30);
    app.SavePicture("obtainable_treasures");
}
