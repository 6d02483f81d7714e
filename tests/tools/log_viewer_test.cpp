/*
 * Drives the log viewer by its buttons and typed orders, and the spreadsheet writer against a
 * small server of the test's own. The viewer's test is one long session in which each order works
 * on the state left by the one before, so the order of its steps matters. Answers are read from
 * the detail text, where the viewer puts details, file paths and results alike. The writer's test
 * counts requests on the server's side.
 */
#include "tools/log_viewer.h"

#include <gtest/gtest.h>

#include "battle/units/troop_man.h"
#include "core/battle/running_battle.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/web/local_server.h"
#include "engine/widgets/label.h"
#include "engine/widgets/text_input.h"
#include "support/field_battle.h"
#include "tools/log_spreadsheet.h"

// The window of the debug settings leads to the log viewer.
TEST(LogViewer, ShowsTheLogAndTakesOrders) {
    FieldBattle scene;
    // 1500 frames are 30 seconds of the test's clock for the battle to reach the player's turn.
    // Without that the rest would make no sense, so the test ends here.
    ASSERT_TRUE(scene.app.StepUntil(
        [] { return runningBattle.controlStatus == ControlStatus::IDLE && runningBattle.isUserMode(); },
        1500));
    const auto press = [&](const std::string& path) {
        scene.app.Tap(path);
        // 20 frames, 0.4 seconds, let a window open or a list fill before the next look at it.
        scene.app.Step(20);
    };
    engine::LogInfo("the first line");
    // The list shows the part before the line break as the message; the rest is a frame of a
    // trace, which the detail text has to show.
    engine::LogWarning("the second line\nRun (Text name) (at Scripts/Run.code:42)");
    scene.app.PressKey(engine::Key::F12);
    scene.app.Step(2);
    press("UI Root/DebugSetting/Window/Tools");
    const std::string tools = "UI Root/LogViewer/", rows = tools + "List/Scroll View/Grid";
    const auto latest = [&] {
        // The newest record is the first row: the second line was logged last and is expected
        // here.
        return scene.app.Get(rows).Child(0)->Find("Message")->Get<engine::Label>()->text();
    };
    const auto told = [&] { return scene.app.Get(tools + "Detail/Text").Get<engine::Label>()->text(); };
    EXPECT_EQ(latest(), "the second line");
    scene.app.Tap(*scene.app.Get(rows).Child(0));
    EXPECT_NE(told().find("Run.code:42"), std::string::npos);
    scene.app.SavePicture("log_viewer");
    // The button hides warnings, so the older record moves up to the first row.
    press(tools + "WARNING");
    EXPECT_EQ(latest(), "the first line");
    press(tools + "Save");
    // After saving, the detail text is the path of the written file. An unreadable file counts as
    // empty text and fails the check.
    EXPECT_TRUE(engine::ReadFile(told()).value_or("").find("the first line") != std::string::npos);

    auto& input = *scene.app.Get(tools + "Typed").Get<engine::TextInput>();
    const auto run = [&](const char* typed, const char* button = "Run") {
        input.SetValue(typed);
        press(tools + button);
        return told();
    };
    // The search ignores case, as the typed text is all small letters.
    EXPECT_NE(run("logviewerrow", "Find").find("LogViewerRow"), std::string::npos);
    // Orders have the form object:component.member, with =value to change it. A missing object, a
    // missing member and an unfit value each have an answer of their own, and a changed value is
    // read back.
    EXPECT_EQ(run("nobody:Sprite.size"), "Missing Object");
    EXPECT_EQ(run("LogViewer:Sprite.nothing"), "Not Found");
    EXPECT_EQ(run("LogViewer:Sprite.size=big"), "Not such a value");
    EXPECT_EQ(run("LogViewer:Sprite.size=1200,690"), "Changed");
    EXPECT_EQ(run("LogViewer:Sprite.size"), "1200,690");
    EXPECT_NE(run("Title/Label:UILabelLocalized").find("maxLines=1"), std::string::npos);
    EXPECT_EQ(run("LogViewer:Sprite.color"), "FFFFFFFF");
    press(tools + "Detail/Color/Field");
    EXPECT_EQ(told(), "Changed");
    // The digits run red, green, blue, alpha: half red with full green and blue is the cyan.
    EXPECT_EQ(run("LogViewer:Sprite.color"), "80FFFFFF") << "the middle of the field is a pale cyan";
    scene.app.SavePicture("color_picker");
    run("LogViewer:Sprite.color=FFFFFF");
    press(tools + "Pointer");
    // Touch 1 is used since Tap uses touch 0.
    scene.app.input().PushTouch(1, engine::TouchPhase::began, {300, 200});
    scene.app.Step(2);
    // The reference stays usable after the touch ends, because the point is switched off and not
    // destroyed.
    const engine::Object& point = scene.app.Get("TouchPointer/Point");
    EXPECT_LT((scene.app.PlaceOf(point) - engine::Vec2{300, 200}).Length(), 2);
    scene.app.input().PushTouch(1, engine::TouchPhase::ended, {300, 200});
    scene.app.Step(2);
    EXPECT_FALSE(point.IsActive());
    press(tools + "Kill");
    for (const UnitData* const enemy : TroopMan::instance().GetUnitsByGroup(Zorvik::UnitGroup::ENEMYALLY))
        EXPECT_EQ(enemy->userUnit().res()[EnumData::UnitResType::HP], 0);
    input.SetValue("LogViewer:LogViewer.ClosePanel");
    // This is press and not run: the order closes the viewer, and run would then look for the
    // detail text, which Get answers with an exception.
    press(tools + "Run");
    EXPECT_EQ(scene.app.stage().Find("LogViewer"), nullptr);
}

// The spreadsheet's script refuses at first, and gets all records once it has opened a sheet.
TEST(LogSpreadsheet, SendsEachRecordOnce) {
    TestApplication app;
    std::vector<std::string> heard;
    int attempts = 0;
    const engine::LocalServer script([&](const engine::ServerRequest& request) -> engine::ServerResponse {
        if (request.method == "POST") heard.push_back(request.body);
        if (request.method == "POST") return {};
        // The first request for a sheet gets status 500 and the second an id. The blank in that id
        // shows whether it is encoded in the forms.
        return {.body = ++attempts == 1 ? R"({"status":500})" : R"({"status":200,"id":"a b"})"};
    });
    auto& writer = MLogSpreadsheetWriter::instance();
    // No address is set yet, so this record may not turn up later: the three forms expected are
    // one with SystemInfo and the two records below.
    writer.Write({.message = "to nobody"});
    writer.scriptURL = script.url();
    writer.Write({.message = "one & two"});
    writer.Write({.message = "three"});
    ASSERT_TRUE(app.WaitUntil([&] { return heard.size() == 3; }));
    // One refusal and one success; the second record has to share the opened sheet and not ask for
    // another.
    EXPECT_EQ(attempts, 2);
    std::ranges::sort(heard);  // each record has a connection of its own, so any can be first
    EXPECT_TRUE(
        std::ranges::all_of(heard, [](const auto& form) { return form.starts_with("id=a%20b&logData="); }));
    const auto count = [&](std::string_view part) {
        return std::ranges::count_if(heard,
                                     [=](const auto& form) { return form.find(part) != std::string::npos; });
    };
    EXPECT_EQ(count("SystemInfo"), 1);
    // An "&" sent as it is would end the field of the form, so it has to arrive as %26.
    EXPECT_EQ(count("one%20%26%20two"), 1);
    EXPECT_EQ(count("&type=LOG"), 2);

    // The writer is shared by the whole process and still holds the opened sheet; the failing case
    // needs a new one.
    MLogSpreadsheetWriter::DestroyInstance();
    app.Step();
    MLogSpreadsheetWriter& lost = MLogSpreadsheetWriter::instance();
    // Nothing normally listens on port 1, so the connection is refused and the writer has to end
    // in its error state.
    lost.scriptURL = "http://127.0.0.1:1/";
    lost.Write({.message = "lost"});
    EXPECT_TRUE(app.WaitUntil([&] { return lost.state() == MLogSpreadsheetWriter::State::ERROR; }));
}
