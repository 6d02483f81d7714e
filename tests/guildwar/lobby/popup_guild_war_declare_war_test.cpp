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
    const std::string popup = "UI Root/Popup_DeclareWar/";
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find(popup + "Town/Name"); }));
    app.Step(60);
    app.SavePicture("guild_war_lobby");
    // Another town than the guild's own.
    const engine::Object& towns = app.Get(popup + "List/Scroll View/Towns");
    const auto stateOf = [&](int row) {
        return towns.Child(row)->Find("State")->Get<engine::Label>()->text();
    };
    const std::string before = stateOf(1);
    EXPECT_FALSE(before.empty());
    Press(*towns.Child(1));
    Press(std::string("Popup_DeclareWar/Town/Act"));
    Answer("2btn/btn_yes");
    EXPECT_TRUE(app.WaitUntil([&] { return stateOf(1) != before; }));
    app.Step(30);
    app.SavePicture("guild_war_declared");
}
