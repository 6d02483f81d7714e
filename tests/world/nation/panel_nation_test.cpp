/*
 * Runs a whole client against a server and works the nation panel by taps and keys: research, the
 * nation's record, and giving or changing its name. The tests enter the world map as a newcomer or
 * as "lord", act through object paths below "UI Root", and then compare the player's data with
 * what the screen shows. Replies come some frames later, so a tap waits until input is free, and a
 * check that depends on the server waits for the data or lets a fixed number of steps pass.
 */
#include "world/nation/panel_nation.h"

#include "engine/widgets/label.h"
#include "player/land/user_states.h"
#include "player/land/user_techs.h"
#include "player/own_nation_name.h"
#include "world/entered_world_map.h"
#include "world/map/world_map_control_flow.h"
#include "world/nation/nation_name.h"

namespace {

struct Nation : EnteredWorldMap {
    void Tap(const std::string& path) {
        // A tap made while a request runs is lost. A wait that times out is reported, but the test
        // goes on.
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); })) << "a request is on its way";
        app.Tap("UI Root/" + path);
        app.Step(20);
    }
    bool IsSeen(const std::string& path) {
        // An object that doesn't exist counts as unseen, just like an inactive one, so this can be
        // asked about closed popups.
        const engine::Object* const found = app.stage().Find("UI Root/" + path);
        return found && found->IsActive();
    }
    std::string Text(const std::string& path) {
        return app.Get("UI Root/" + path).Get<engine::Label>()->text();
    }
    int LevelOf(int techId) {
        // A technology without an entry counts as level 0, which lets the tests compare levels
        // before the first research.
        const auto& tech = (*player.techs)[techId];
        return tech ? tech->level : 0;
    }
    const std::string board = "PanelNation/Research/Board/Scroll View/Grid/";
};

}  // namespace

TEST_F(Nation, ResearchOpensTheTechnologiesThatBuildUponIt) {
    Enter();
    constexpr int command = 2500001, expansion = 2500002;
    EXPECT_TRUE(PanelNation::ShowTech(expansion));
    app.Step(30);
    EXPECT_FALSE(IsSeen("Tooltip_research/BG/Buttons/BtnResearch"));
    app.SavePicture("research_locked");
    Tap("Tooltip_research/BG/Buttons/BtnCancelLong");

    // The price of 1000 is checked as a difference, so the test doesn't depend on how much silver
    // the player begins with.
    const int silver = player.info->silver();
    Tap(board + std::to_string(command) + "/TechsIcon");
    app.SavePicture("research_tooltip");
    Tap("Tooltip_research/BG/Buttons/BtnResearch");
    EXPECT_TRUE(AnswerUntil([&] { return LevelOf(command) == 1; }));
    EXPECT_EQ(player.info->silver(), silver - 1000);
    app.Step(20);
    EXPECT_EQ(Text(board + std::to_string(command) + "/LevelBg/Label"), "1 / 1");
    EXPECT_FALSE(IsSeen("Tooltip_research/BG/Buttons/BtnResearch")) << "the technology has no second level";
    app.SavePicture("research_done");

    const std::string locked = board + std::to_string(expansion) + "/TechsIcon/Lock_01";
    EXPECT_TRUE(IsSeen(locked)) << "the lord's rank is too low";
    // Goes past the panel straight to the server, which has to refuse by itself. A refusal changes
    // nothing that could be waited for, hence the fixed number of steps.
    HttpRequest::Send("/tech/UpdateTech", {{"techId", expansion}});
    app.Step(60);
    EXPECT_EQ(LevelOf(expansion), 0);
}

// The board is higher than its window, and its root is researched first.
TEST_F(Nation, ResearchOpensWhereItCanGoOn) {
    Enter("lord");
    constexpr int last = 2500003;
    (*player.techs)[last]->level = 0;
    PanelNation::ShowDetail(PanelNation::NationTab::Research);
    app.Step(30);
    app.SavePicture("research_last");
    // The place on the screen is compared, since an entry can exist while it is scrolled out of
    // the window.
    EXPECT_LT(app.PlaceOf(app.Get("UI Root/" + board + std::to_string(last))).y, 560);
}

TEST_F(Nation, IsNamedForNothingTheFirstTime) {
    Enter();
    const int gold = player.info->gold;
    EXPECT_EQ(OwnNationName(), "한결") << "a nation without a name goes by its lord's";
    // The question is a routine that spans many frames, so a component of the map has to carry it.
    WorldMapControlFlow::instance().StartRoutine(NationName::Change());
    app.Step(20);
    app.PressKey(engine::Key::Escape);
    app.Step(20);
    EXPECT_FALSE(IsSeen("Common_popup_btn2")) << "the back key closes the question";
    WorldMapControlFlow::instance().StartRoutine(NationName::Change());
    app.Step(20);
    Tap("Common_popup_btn2/Bg/NationName/TextBox/text");
    app.Type("River");
    Tap("Common_popup_btn2/Bg/1btn/btn");
    EXPECT_TRUE(app.WaitUntil([&] { return player.info->nationName == "River"; }));
    // The first name is free, while a later change costs 1000 gold.
    EXPECT_EQ(player.info->gold, gold);
}

TEST_F(Nation, ShowsItsRecordAndTakesAnotherNameForGold) {
    Enter("lord");
    (*player.states)[4600001]->isConquered = true;
    // Tapped through app, because the fixture's own Tap would put "UI Root/" before the name.
    app.Tap("Btn_Management");
    app.Step(30);
    app.Tap("BtnNation");
    app.Step(40);
    app.SavePicture("nation_mercenaries");
    Tap("PanelNation/Tabs/BtnResearch");
    app.SavePicture("nation_research");
    Tap("PanelNation/Tabs/BtnNation");
    Tap("PanelNation/NationInfo/List/Scroll View/Grid/NationInfoListItem/StateName");
    app.SavePicture("nation_record");

    const int gold = player.info->gold;
    const auto rename = [&](const char* name, const char* button) {
        Tap("PanelNation/NationInfo/Name/BtnChange");
        app.SavePicture(std::string("nation_name_") + name);
        Tap("Common_popup_btn2/Bg/NationName/TextBox/text");
        // Empties a name of up to twelve characters. A leftover would be joined to the typed name,
        // and the wait for an exact match would fail.
        for (int i = 0; i < 12; ++i) app.PressKey(engine::Key::Backspace);
        app.Type(name);
        Tap(std::string("Common_popup_btn2/Bg/") + button);
        EXPECT_TRUE(app.WaitUntil([&] { return player.info->nationName == name; }));
        app.Step(120);
        EXPECT_EQ(Text("PanelNation/NationInfo/Name/Label"), name);
    };
    rename("River", "2btn/btn_purchase");
    EXPECT_EQ(player.info->gold, gold - 1000);

    Tap("PanelNation/NationInfo/Name/BtnChange");
    Tap("Common_popup_btn2/Bg/2btn/btn_cancel");
    app.Step(20);
    EXPECT_FALSE(IsSeen("Common_popup_btn2"));
}

TEST_F(Nation, ANewcomerNamesTheNationWithEnterAndNotWithTheBackKey) {
    Enter();
    app.Get("UI Root").Add<engine::Component>()->StartRoutine(NationName::Register());
    app.Step(20);
    Tap("Common_popup_btn2/Bg/NationName/TextBox/text");
    for (int i = 0; i < 12; ++i) app.PressKey(engine::Key::Backspace);
    app.Type("Mi");
    app.PressKey(engine::Key::Escape);
    app.Step(60);
    EXPECT_TRUE(IsSeen("Common_popup_btn2"));
    EXPECT_NE(player.info->nationName, "Mi");
    Tap("Common_popup_btn2/Bg/NationName/TextBox/text");
    // The text typed before the back key is still there: "Mi" followed by "ra" gives "Mira".
    app.Type("ra");
    app.PressKey(engine::Key::Return);
    EXPECT_TRUE(app.WaitUntil([&] { return player.info->nationName == "Mira"; }));
    app.Step(60);
    EXPECT_FALSE(IsSeen("Common_popup_btn2"));
}
