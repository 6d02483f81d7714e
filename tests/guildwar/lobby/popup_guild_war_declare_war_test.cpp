#include "guildwar/lobby/popup_guild_war_declare_war.h"

#include "core/localization.h"
#include "engine/widgets/label.h"
#include "guild/guild_manager.h"
#include "support/lord_at_home.h"

TEST_F(LordAtHome, TheCommanderDeclaresAGuildWar) {
    Localization::Load();
    GuildManager::RequestMe();
    ASSERT_TRUE(app.WaitUntil([] { return GuildManager::isGuildMember(); }));
    PopupGuildWarDeclareWar::Show();
    const std::string popup = "Popup_DeclareWar/";
    const auto textOf = [&](const char* path) {
        return app.Get("UI Root/" + popup + path).Get<engine::Label>()->text();
    };
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/" + popup + "Town/Name"); }));
    EXPECT_FALSE(textOf("Town/Name").empty());
    app.Step(60);
    app.SavePicture("guild_war_lobby");

    // On a neighbour of the town that the guild holds.
    Press(popup + "Map/Towns/15130011");
    const std::string before = textOf("Town/State");
    EXPECT_FALSE(before.empty());
    Press(popup + "Town/Act");
    Answer("2btn/btn_yes");
    EXPECT_TRUE(app.WaitUntil([&] { return textOf("Town/State") != before; }));
    app.Step(30);
    Answer("1btn/btn");
    Press(popup + "Map/BtnMarks");
    app.SavePicture("guild_war_declared");
    Press(popup + "Tabs/BtnBattleInfo");
    app.SavePicture("guild_war_own_battles");

    // The other world fights, and the guild defends its town there.
    Press(popup + "Map/BtnMarks");
    Press(popup + "BtnLeague");
    app.SavePicture("guild_war_worlds");
    Press(*app.Get("UI Root/" + popup + "Leagues/Grid").Child(1));
    Press(popup + "Tabs/BtnTown");
    EXPECT_TRUE(app.WaitUntil([&] {
        const engine::Object* const mark =
            app.stage().Find("UI Root/" + popup + "Map/Towns/15130011/State/Defense");
        return mark && mark->IsActive();
    }));
    app.Step(30);
    app.SavePicture("guild_war_battle");
}
