#include "ui/popups/dwarf_browser.h"

#include <gmock/gmock.h>

#include "engine/device/device.h"
#include "support/test_application.h"

using testing::ElementsAre;

namespace {

// A page that notes what reaches it.
struct Page : engine::Browser {
    // The state is static because the window owns the page and the tests have no pointer to it.
    // Each new page resets it, so the notes belong to the page opened last.
    static inline std::string at;
    static inline bool isClosed;
    static inline std::vector<std::string> heard;

    Page(const std::string& url, int width, int height) : size{width, height} {
        at = url;
        isClosed = false;
        heard.clear();
    }
    std::shared_ptr<engine::Texture> picture() override {
        return std::make_shared<engine::Texture>(engine::Pixels(size.first, size.second, {250, 250, 250}));
    }
    std::string address() const override { return at; }
    bool IsClosed() const override { return isClosed; }
    void Note(const std::string& what, engine::Vec2 place) {
        heard.push_back(what + " " + std::to_string(static_cast<int>(place.x)) + "," +
                        std::to_string(static_cast<int>(place.y)));
    }
    void SendButton(int button, bool down, engine::Vec2 place) override {
        Note((down ? "press " : "release ") + std::to_string(button), place);
    }
    void SendMove(engine::Vec2) override {}
    void SendWheel(float notches, engine::Vec2 place) override { Note(notches > 0 ? "up" : "down", place); }
    void SendKey(engine::Key key, bool down) override {
        heard.push_back(std::string(KeyName(key)) + (down ? " down" : " up"));
    }
    std::pair<int, int> size;
};

struct DwarfBrowserTest : testing::Test {
    DwarfBrowserTest() { app.MakeUIRoot(); }
    // Browser::Open is global, and the next test must not inherit this one's page.
    ~DwarfBrowserTest() override { engine::Browser::Open = nullptr; }
    void Show(bool enableClose) {
        ended.clear();
        DwarfBrowser::Show("https://shop/pay", 1024, 576, enableClose,
                           [this](const std::string& address) { ended.push_back(address); });
        app.Step(3);
    }
    bool IsShown() { return app.stage().FindComponent<DwarfBrowser>() != nullptr; }

    TestApplication app;
    std::vector<std::string> ended;
};

}  // namespace

TEST_F(DwarfBrowserTest, EndsWhereThePageLeads) {
    engine::Browser::Open = [](const std::string& url, int width, int height) {
        return std::make_unique<Page>(url, width, height);
    };
    Show(false);
    // The page of 1024x576 is centred on 1280x720, which leaves 128 at the sides and 72 above and
    // below. The tap is 10 from its left edge and 20 above its lower one.
    app.Tap({128 + 10, 720 - 72 - 20});  // the page counts from its lower left corner
    app.PressKey(engine::Key::A);
    app.Tap({5, 5});  // beside the page
    // The tap beside the page took the keyboard away from it, so B is missing from the notes.
    app.PressKey(engine::Key::B);
    EXPECT_THAT(Page::heard, ElementsAre("press 0 10,20", "release 0 10,20", "A down", "A up"));
    EXPECT_TRUE(IsShown()) << "a tap beside the page doesn't close it";
    Page::at = "http://finished.invalid/callback?result=success";
    app.Step(30);
    EXPECT_THAT(ended, ElementsAre("http://finished.invalid/callback?result=success"));
    EXPECT_FALSE(IsShown());

    Show(true);
    // A page that closes by itself is reported as failed.
    Page::isClosed = true;
    app.Step(30);
    EXPECT_THAT(ended, ElementsAre("http://finished.invalid/callback?result=failed"));

    Show(true);
    // With closing enabled, a tap beside the page ends the window but reports nothing.
    app.Tap({5, 5});
    app.Step(30);
    EXPECT_THAT(ended, ElementsAre());
    EXPECT_FALSE(IsShown());

    DwarfBrowser::Show("https://shop/pay", 1024, 768, false);  // this page is higher than the screen
    app.Step(3);
    // A height of 768 is shrunk to 720, a factor of 0.9375, so the page is 960 wide and starts at
    // 160. The tap at 10,20 is 10.67,21.33 on the page, which is noted as 10,21.
    app.Tap({160 + 10, 720 - 20});
    EXPECT_THAT(Page::heard, ElementsAre("press 0 10,21", "release 0 10,21"));
}

TEST_F(DwarfBrowserTest, OffersThePageOutsideWhereItCantShowIt) {
    Show(false);
    app.Step(20);
    app.SavePicture("browser_outside");
    app.Tap("UI Root/DwarfBrowser/Outside/Open");
    EXPECT_EQ(engine::LastOpenedPage(), "https://shop/pay");
    // Nothing is known about how the page outside ended, so finishing here reports a failure.
    app.Tap("UI Root/DwarfBrowser/Outside/Done");
    app.Step(3);
    EXPECT_THAT(ended, ElementsAre("http://finished.invalid/callback?result=failed"));
    EXPECT_FALSE(IsShown());
}
