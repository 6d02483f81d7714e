/*
 * Follows a player from the war lobby to the barracks, on to the deck screen to choose heroes for
 * one of them, and back. Deck and barracks share the battle deck's hero list, so the test also
 * watches that its sorting is put back afterwards. Each change of screen is awaited before the
 * next tap.
 */
#include "guildwar/lobby/ui_guild_war_power_management.h"

#include "battle/deck/battle_deck.h"
#include "battle/deck/battle_deck_left_box.h"
#include "guildwar/lobby/popup_guild_war_declare_war.h"
#include "heroes/lists/hero_list_item.h"
#include "world/entered_world_map.h"

TEST_F(EnteredWorldMap, BarracksAreArrangedOnTheDecksScreen) {
    Enter("lord");
    // Noted before the barracks borrow the list, for the comparison at the end.
    const auto sorting = BattleDeck::instance()->battleDeckLeftBox()->curSortType();
    PopupGuildWarDeclareWar::Show();
    const std::string lobby = "UI Root/Popup_DeclareWar";
    ASSERT_TRUE(
        app.WaitUntil([&] { return app.stage().Find(lobby + "/Town/Name") && Util::GetInputState(); }));
    app.Step(30);
    app.Tap(lobby + "/Town/BtnBarracks");
    const std::string popup = "UI Root/Popup_GuildWarBarracks";
    const auto isOpen = [&] { return app.stage().Find(popup) != nullptr; };
    ASSERT_TRUE(app.WaitUntil([&] { return isOpen() && GuildWarBarracks::instance().isStored(); }));
    app.Step(30);
    // The first barracks trains ATK, which is why the list is sorted by ATK next. Modify closes
    // the popup, and confirming the deck opens it again.
    app.Tap(*app.Get(popup + "/Barracks").Child(0)->Find("Modify"));
    ASSERT_TRUE(app.WaitUntil([&] { return !isOpen() && Util::GetInputState(); }));
    app.Step(30);
    const BattleDeckLeftBox& list = *BattleDeck::instance()->battleDeckLeftBox();
    EXPECT_EQ(list.curSortType(), EnumData::SortType::ATK);
    EXPECT_FALSE(app.stage().Find(lobby)) << "the lobby would cover the deck";
    app.Tap(app.Get("Battle_Deck").GetAllInChildren<HeroListItem>()[0]->object());
    app.Step(30);
    app.SavePicture("guild_war_barracks_deck");
    app.Tap(std::string("Battle_Deck/BtnConfirm"));
    ASSERT_TRUE(app.WaitUntil(isOpen));
    app.Step(30);
    app.SavePicture("guild_war_barracks_map");
    EXPECT_EQ(GuildWarBarracks::instance()[GuildWarBarracks::Type::ATK].size(), 1U);

    // What isn't saved is given up by a button only.
    const auto press = [&](const char* button) {
        app.PressKey(engine::Key::Escape);
        app.Step(20);
        app.SavePicture("guild_war_barracks_leave");
        app.Tap("UI Root/Common_popup_btn2/Bg/2btn/" + std::string(button));
        app.Step(20);
    };
    press("btn_cancel");
    EXPECT_TRUE(isOpen());
    press("btn_yes");
    EXPECT_FALSE(isOpen());

    // The deck of the barracks leaves the order of heroes in other decks as it was.
    BattleDeck::instance()->ShowPanel();
    EXPECT_EQ(list.curSortType(), sorting);
}
