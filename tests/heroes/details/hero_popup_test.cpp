// The hero popup and the list of heroes, as a player of 24 heroes uses them.
#include <gmock/gmock.h>

#include "core/back_button.h"
#include "engine/widgets/label.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "heroes/lists/hero_list_text_cell.h"
#include "heroes/lists/panel_popup_add_unit_one.h"
#include "heroes/lists/popup_hero_list.h"
#include "player/units/user_units.h"
#include "support/logged_in_player.h"
#include "ui/ui_components.h"

using testing::Contains;
using testing::HasSubstr;

namespace {

// A player whose heroes have the srls 1 to 24. Experience and energy fall as the srl rises, so the
// order by level is known: hero 2 has 23 * 700 = 16100 experience and hero 21 has 80 energy. Only
// hero 4 is a favourite.
struct HeroPopup : testing::Test {
    HeroPopup() {
        std::string units;
        for (int i = 0; i < 24; ++i)
            units += Format(
                R"({0}{"srl":{1},"user_id":7,"unit_id":{2},"exp":{3},"energy":{4},"last_recover_date":"2999-01-01 00:00:00","is_favorite":"{5}"})",
                i == 0 ? "" : ",", i + 1, 1100001 + i, (24 - i) * 700, 100 - i, i == 3 ? "Y" : "N");
        player.Take(R"({"user":{"user_id":7,"king_unit":1100001,"gold":500,"silver":5000},
                        "units":{"upserted":[)" +
                    units + "]}}");
        player.app.MakeUIRoot();
        // The tests close popups with the Escape key, which needs this manager on the stage.
        player.app.stage().Create("Keys")->Add<BackButtonManager>();
    }
    UserUnits::Pointer Hero(std::uint64_t srl) { return (*player.mine.units)[srl]; }
    // The 40 frames let the popup settle before a test taps on it.
    void Open(std::uint64_t srl) {
        PanelUnitTreeInfo::ShowPopup(Hero(srl));
        player.app.Step(40);
    }
    // Valid only while the popup is open, since instance() is null once it has closed.
    static engine::Object& Popup() { return PanelUnitTreeInfo::instance()->object(); }
    static std::string Text(std::string_view path) {
        return Popup().Find(path)->Get<engine::Label>()->text();
    }

    LoggedInPlayer player;
};

}  // namespace

TEST_F(HeroPopup, ShowsAHeroAndItsNeighbours) {
    PanelUnitTreeInfo::ShowPopup(Hero(2));
    player.app.Step();
    EXPECT_EQ(Text("Summary/Name/Level"), "LV.20") << "the popup shows the hero from the first frame on";
    player.app.Step(40);
    player.app.SavePicture("hero_info");
    const std::string name = Text("Summary/Name/Name"), next = Text("NextUnit/Name");
    EXPECT_EQ(name, Hero(2)->localizedName());
    // Going on and then back has to end at the same hero, whatever order the popup uses for its
    // neighbours.
    player.app.Tap(*Popup().Find("NextUnit"));
    player.app.Step(5);
    EXPECT_EQ(Text("Summary/Name/Name"), next);
    player.app.Tap(*Popup().Find("PreviousUnit"));
    player.app.Step(5);
    EXPECT_EQ(Text("Summary/Name/Name"), name);

    // The reply names only the srl and the changed member. The popup is not opened again, so the
    // new level has to reach the label by itself.
    player.Take(R"({"units":{"upserted":[{"srl":2,"exp":90000}]}})");
    player.app.Step(2);
    EXPECT_EQ(Text("Summary/Name/Level"), "LV." + std::to_string(Hero(2)->level()))
        << "the popup follows the server's reply";

    player.app.Tap(*Popup().Find("Page/Below/Info/BtnHistory"));
    player.app.Step(20);
    player.app.SavePicture("hero_history");
    // One press is for the history and one for the popup below it, after which no instance is
    // left.
    player.app.PressKey(engine::Key::Escape);
    player.app.Step(20);
    player.app.PressKey(engine::Key::Escape);
    player.app.Step(20);
    EXPECT_FALSE(PanelUnitTreeInfo::instance());
}

// Another player's hero is shown without the buttons that change it.
TEST_F(HeroPopup, LeavesOthersHeroesAlone) {
    // This hero comes from a unit id and a level, not from the player's own units, so there is no
    // srl to look it up by.
    PanelUnitTreeInfo::ShowInfoPopup(1100005, 12, 0);
    player.app.Step(20);
    EXPECT_EQ(Text("Summary/Name/Level"), "LV.12");
    for (const char* const own :
         {"BtnUnitList", "PreviousUnit", "NextUnit", "Summary/Energy", "Tabs/BtnPractice", "Favorite"})
        EXPECT_FALSE(Popup().Find(own)->IsActive()) << own;
}

TEST_F(HeroPopup, ListsHeroesAndOpensOne) {
    Open(2);
    player.app.Tap(*Popup().Find("BtnUnitList"));
    player.app.Step(20);
    player.app.SavePicture("hero_list");
    engine::Object& list = player.app.Get("UI Root/HeroListPopup");
    // Looks up the first cell anew at each call, because sorting and changing the category may put
    // another hero there.
    const auto first = [&](const char* column) {
        return list.GetInChildren<HeroListTextCell>()->object().Find(column)->Get<engine::Label>()->text();
    };
    EXPECT_EQ(first("Name"), Hero(4)->localizedName()) << "the favourite hero comes first";
    // Without a favourite, which would stay on top, the level alone decides which hero is first.
    player.Take(R"({"units":{"upserted":[{"srl":4,"is_favorite":"N"}]}})");
    player.app.Tap(*list.Find("Headers/1"));
    player.app.Step(5);
    // The first tap on the header sorts upwards and the second downwards. The cells show the bare
    // number, without the "LV." of the popup, so stoi can read it.
    const int least = std::stoi(first("Level"));
    player.app.Tap(*list.Find("Headers/1"));
    player.app.Step(5);
    EXPECT_GT(std::stoi(first("Level")), least);

    player.app.Tap(*list.Find("Category"));
    player.app.Step(20);
    player.app.SavePicture("hero_list_categories");
    player.app.Tap(*list.Find("Categories/List/Scroll View/Grid")->Child(3));
    player.app.Step(20);
    player.app.SavePicture("hero_list_equipment");
    // The name is read before the tap, because choosing a hero closes the list.
    const std::string chosen = first("Name");
    player.app.Tap(*list.GetInChildren<HeroListTextCell>()->object().Find("Name"));
    player.app.Step(20);
    EXPECT_EQ(Text("Summary/Name/Name"), chosen);
    EXPECT_FALSE(player.app.stage().Find("UI Root/HeroListPopup"));
}

TEST_F(HeroPopup, GoldGivesEnergyBack) {
    // Hero 21 has 80 energy, so there is something to give back.
    Open(21);
    player.app.Tap(*Popup().Find("Summary/Energy/Recover"));
    player.app.Step(30);
    player.app.SavePicture("hero_energy");
    player.app.Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
    // Waits only until the request has gone out. The test looks at what was asked, not at a reply.
    ASSERT_TRUE(player.app.StepUntil([&] { return !player.heard.empty(); }));
    EXPECT_THAT(player.heard, Contains(HasSubstr("/unit/recoverUnitEnergy")));
}

// The popup calls back when the player has seen the new hero, so that scripts can go on.
TEST_F(HeroPopup, PresentsANewHero) {
    int confirmed = 0;
    PanelPopupAddUnitOne::Show(*Hero(5), [&] { ++confirmed; });
    player.app.Step(20);
    player.app.SavePicture("hero_new");
    player.app.PressKey(engine::Key::Escape);
    player.app.Step(20);
    // Escape must not pass for a confirmation, or a script would go on before the player has
    // answered.
    EXPECT_EQ(confirmed, 0);
    player.app.Tap("UI Root/PanelPopupAddUnitOne/Confirm");
    player.app.Step(2);
    EXPECT_EQ(confirmed, 1);
    EXPECT_FALSE(player.app.stage().Find("UI Root/PanelPopupAddUnitOne"));
    PanelPopupAddUnitOne::Show(*Hero(5), [&] { ++confirmed; });
    DepthManager::instance().PopAllNormalPopups();  // as when a battle's time is over
    // Popping the popup from outside calls back too, so a script that waits for it doesn't hang.
    // The count goes from 1 to 2.
    EXPECT_EQ(confirmed, 2);
}
