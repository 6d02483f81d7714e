// A lord prepares for the guild war: heroes train the corps, and gold becomes funds.
#include "core/battle/scene_data_pipe.h"
#include "core/texts/localization.h"
#include "engine/widgets/label.h"
#include "engine/widgets/progress_bar.h"
#include "guild/guild_manager.h"
#include "guildwar/lobby/barracks.h"
#include "guildwar/lobby/popup_guild_war_focus.h"
#include "guildwar/lobby/popup_guild_war_helper.h"
#include "guildwar/lobby/popup_guild_war_map_preview.h"
#include "guildwar/lobby/popup_guild_war_ready.h"
#include "guildwar/lobby/season.h"
#include "guildwar/lobby/town_colors.h"
#include "guildwar/lobby/ui_guild_war_result.h"
#include "player/units/user_units.h"
#include "server/game_server.h"
#include "server/guild/guild_war.h"
#include "support/lord_at_home.h"
#include "world/map/world_map_control_flow.h"
#include "world/menu/guild_war_buttons.h"

namespace {

using Type = GuildWarBarracks::Type;

// Each test starts as a confirmed guild member, because the constructor asks the server for the
// guild and waits for its answer. Without that wait, GuildManager::myGuildId() could be read too
// early.
struct WarPreparation : LordAtHome {
    WarPreparation() {
        Localization::Load();
        GuildManager::RequestMe();
        EXPECT_TRUE(app.WaitUntil([] { return GuildManager::isGuildMember(); }));
    }
    std::string TextOf(const std::string& path) {
        return app.Get("UI Root/" + path).Get<engine::Label>()->text();
    }
    // Thirty steps come first, so that a screen that has just opened gets time to settle before
    // its picture is taken.
    void Look(const char* name) {
        app.Step(30);
        app.SavePicture(name);
    }
};

}  // namespace

// The popup is reached by the world map's routine and not by PopupGuildWarReady::Show(), so the
// number proves that this path, too, leads to the funds the server holds.
TEST_F(WarPreparation, KnowsItsFundsWhenADeclarationLeadsThere) {
    // Spending a negative amount adds funds: -2000 leaves the lord with 2000, which the label
    // shows with a separator as "2,000".
    app.server().Visit([this](World& world) { SpendFunds(world.Of(mine.info->uid), -2000); });
    WorldMapControlFlow::instance().StartRoutine(WorldMapMenu::DeclareGuildWar());
    Answer("1btn/btn");  // no heroes train yet
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/Popup_GuildWarReady") != nullptr; }));
    EXPECT_EQ(TextOf("Popup_GuildWarReady/Funds/Points"), "2,000");
}

TEST_F(WarPreparation, HeroesTrainInFiveBarracks) {
    Ask("/guildWar/getUserBaseData", {});
    PopupGuildWarReady::Show();
    app.Step(10);
    Press("Popup_GuildWarReady/BtnBarracks");
    const std::string barracks = "Popup_GuildWarBarracks/";
    // The barracks come with a reply of the server. Only once isStored() holds do the presses
    // below work on what the server knows.
    ASSERT_TRUE(app.WaitUntil([&] { return GuildWarBarracks::instance().isStored(); }));
    // Saving barracks that nobody has filled must leave them empty; the automatic choice comes
    // only with the next button.
    Press(barracks + "BtnSave");
    EXPECT_TRUE(GuildWarBarracks::instance()[Type::ATK].empty());
    Press(barracks + "BtnAuto");
    // The set drops duplicates while count adds up the sizes. If a hero stood in two barracks,
    // count would be larger than the set: 20 entries with one hero twice give a set of 19.
    std::set<int> all;
    std::size_t count = 0;
    for (int i = 1; i <= GuildWarBarracks::kinds; ++i) {
        const auto& heroes = GuildWarBarracks::instance()[Type{i}];
        EXPECT_FALSE(heroes.empty());
        count += heroes.size();
        all.insert(heroes.begin(), heroes.end());
    }
    EXPECT_EQ(all.size(), count) << "no hero trains in two barracks";
    // The automatic choice takes all heroes of a lord with fewer than 100, and stops at 100 for
    // the five barracks together.
    EXPECT_EQ(count, std::min<std::size_t>(mine.units->unitList().size(), 100));
    Look("guild_war_barracks");
    Press(barracks + "BtnSave");
    ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
    app.Step(10);
    app.SavePicture("guild_war_stored");
    app.Step(70);
    Press(barracks + "Close");
    // Adding 4 before the division rounds up, so the first barracks gets one of the heroes left
    // over: 100 heroes give 20, and 12 heroes give 16 / 5 = 3. The check comes after the popup is
    // closed, when unsaved changes would be gone.
    EXPECT_EQ(GuildWarBarracks::instance()[Type::ATK].size(), (count + 4) / 5) << "the barracks were stored";
    EXPECT_GT(Util::GetGuildwarTreasurePoint(), 0);
    app.server().Visit([this](World& world) {
        const GuildWarSupplies supplies = SuppliesOf(world.Of(mine.info->uid));
        // Types count from 1 but the server's stats from 0, so Type{1} belongs to stats[0].
        for (int i = 1; i <= GuildWarBarracks::kinds; ++i)
            EXPECT_EQ(supplies.stats[static_cast<std::size_t>(i - 1)],
                      GuildWarBarracks::instance().PowerOf(Type{i}))
                << "corps get what the screen adds up";
    });
    Look("guild_war_ready");

    // The player buys funds for gold.
    Press("Popup_GuildWarReady/Funds/BtnSupply");
    ASSERT_TRUE(app.StepUntil([&] { return app.stage().Find("UI Root/Common_popup_btn2"); }));
    app.Step(10);
    app.SavePicture("guild_war_supply");
    // One press of plus raises the amount, then two questions follow: how much to buy, and whether
    // to pay. The season changes only when the server has answered, hence the wait for 1000.
    Press("Common_popup_btn2/Bg/Slider/BtnControl/Btn_plus");
    Answer("2btn/btn_purchase");
    app.Step(10);
    app.SavePicture("guild_war_payment");
    Answer("2btn/btn_yes");
    EXPECT_TRUE(app.WaitUntil([&] { return MyGuildWar::season().myUser.gold == 1000; }));
}

// A chosen colour counts at once in GuildWarTownColors but lasts only when it is saved. The test
// tells the two apart by dropping or reloading the colours in between.
TEST_F(WarPreparation, AGuildCanBeMarkedWithAColour) {
    GuildWarTownColors& colors = GuildWarTownColors::instance();
    colors.UpdateGuildWarColor(15490001);
    int changes = 0;
    const std::uint64_t guild = GuildManager::myGuildId();
    PopupGuildWarFocus::Show(guild, [&] { ++changes; });
    ASSERT_TRUE(app.WaitUntil([&] { return Util::GetInputState(); }));
    app.Step(20);
    Press("Popup_GuildWarFocus/Tabs/tab_02");
    // Children count from 0, so this is the second colour of the second tab. Its index is 8 and
    // not 1 because the index runs on across the tabs.
    Press(*app.Get("UI Root/Popup_GuildWarFocus/Colors").Child(1));
    ASSERT_TRUE(colors.Find(guild));
    EXPECT_EQ(colors.Find(guild)->index, 8);
    Look("guild_war_focus");
    Press("Popup_GuildWarFocus/BtnSave");
    // The colour is taken out of memory and the colours are read again. Find() can succeed
    // afterwards only if BtnSave had stored it.
    colors.RemoveTownColorWithGuildId(guild);
    colors.RefreshGuildColor();
    EXPECT_TRUE(colors.Find(guild)) << "the colour was saved";
    // This popup gets an empty callback, so nothing done in it adds to changes. The 2 expected at
    // the end stem from the first popup.
    PopupGuildWarFocus::Show(guild, {});
    app.Step(20);
    EXPECT_TRUE(app.Get("UI Root/Popup_GuildWarFocus/Colors").Child(1)->Find("Check")->IsActive())
        << "the tab with its colour is open";
    Press("Popup_GuildWarFocus/BtnNone");
    // BtnNone takes the colour away at once, before anything is saved; closing then brings back
    // the stored one.
    EXPECT_FALSE(colors.Find(guild));
    Press("Popup_GuildWarFocus/Close");
    EXPECT_TRUE(colors.Find(guild)) << "closing drops unsaved colours";
    EXPECT_EQ(changes, 2);
}

TEST_F(WarPreparation, HelpMapAndResultsAreShown) {
    PopupGuildWarHelper::Show();
    Look("guild_war_help");
    Press("Popup_GuildWarHelp/Tabs/BtnCorpsInfo");
    Look("guild_war_help_corps");
    Press("Popup_GuildWarHelp/Close");
    PopupGuildWarMapPreview::Show(15130012);
    Look("guild_war_map");
    // The map has no button for closing; a press on the popup itself does it.
    Press("Popup_GuildWarMap");
    EXPECT_FALSE(app.stage().Find("UI Root/Popup_GuildWarMap"));
    UIGuildWarResult::Show();
    // The result screen opens before its content is there, so the test waits for an object inside
    // it.
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/Popup_GuildWarResult/Content/Mine"); }));
    Look("guild_war_season");
}
