#include "guildwar/lobby/popup_guild_war_declare_war.h"

#include "core/texts/localization.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "guild/guild_manager.h"
#include "guildwar/war_turns.h"
#include "server/guild/guild_war.h"
#include "support/lord_at_home.h"

TEST_F(LordAtHome, TheCommanderDeclaresAGuildWar) {
    Localization::Load();
    GoWhereGuildsDeclareWar(app);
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

    // The guild keeps its town when the server doesn't tell the number that confirms to give it up.
    bool isGivenUp = false;
    app.server().Answer("/guildWar/getDiscardTownValue", [](const JsonObject&) -> json::value {
        return {{"success", true}, {"packet", json::object()}};
    });
    app.server().Answer("/guildWar/discardTown", [&](const JsonObject&) -> json::value {
        isGivenUp = true;
        return {{"success", false}};
    });
    Press(popup + "Map/Towns/15130010");
    Press(popup + "Town/Act");
    Answer("1btn/btn");
    EXPECT_FALSE(isGivenUp);

    // The guild declares war on a neighbour of its town.
    Press(popup + "Map/Towns/15130011");
    const std::string before = textOf("Town/State");
    EXPECT_FALSE(before.empty());
    // Others declare war at the same time, and never come to an end.
    app.server().Answer("/guildWar/attend", [](const JsonObject&) -> json::value {
        return {{"success", false}, {"errorType", "this is lock"}};
    });
    Press(popup + "Town/Act");
    Answer("2btn/btn_yes");
    const auto isAsked = [&] { return app.stage().Find("UI Root/Common_popup_btn2") != nullptr; };
    EXPECT_TRUE(app.StepUntil([&] { return !isAsked(); }));
    EXPECT_TRUE(app.StepUntil(isAsked, 3000)) << "half a minute later";
    Answer("1btn/btn");
    app.StepUntil([] { return false; }, 60);  // the lobby asks what has become of the town
    app.server().Answer("/guildWar/attend", {});
    Press(popup + "Town/Act");
    Answer("2btn/btn_yes");
    EXPECT_TRUE(app.WaitUntil([&] { return textOf("Town/State") != before; }));
    app.Step(30);
    Answer("1btn/btn");
    Press(popup + "Map/BtnMarks");
    app.SavePicture("guild_war_declared");
    Press(popup + "Tabs/BtnBattleInfo");
    app.SavePicture("guild_war_own_battles");

    // In the next turn the guilds fight for the town, and the open lobby shows it.
    Press(popup + "Tabs/BtnTown");
    GoWhereGuildsFight(app);
    EXPECT_TRUE(app.WaitUntil([&] {
        return app.Get("UI Root/" + popup + "Map/Towns/15130011").Find("State/Attack")->IsActive() &&
               app.Get("UI Root/" + popup + "Town/Act").Get<engine::Button>()->state() !=
                   engine::Button::State::disabled;
    }));
    Press(popup + "Map/BtnMarks");
    app.Step(30);
    app.SavePicture("guild_war_battle");
    Press(popup + "BtnLeague");
    app.SavePicture("guild_war_worlds");
    Press(popup + "BtnLeague");

    // Once the battle is decided, nobody can join it any more.
    app.server().Visit([](World& world) {
        world.common()["_guildWarResults"].Add({{"season_detail_key", GuildWarNumber(world, 15490001)},
                                                {"p_battleworld_id", 15490001},
                                                {"p_guildwar_town_id", 15130011},
                                                {"guild_id", GuildManager::myGuildId()}});
    });
    Press(popup + "Map/Towns/15130011");
    EXPECT_TRUE(app.WaitUntil([&] {
        return app.Get("UI Root/" + popup + "Town/Act").Get<engine::Button>()->state() ==
               engine::Button::State::disabled;
    }));
    EXPECT_EQ(textOf("Town/State"), Localization::Get("이미 끝난 전쟁입니다."));
    app.SavePicture("guild_war_decided");

    // The open lobby goes on into the next season, in which guilds declare war anew.
    app.server().Visit([](World& world) {
        world.PassTime(WarSeasonOf(world).end + TimeSpan::FromSeconds(5) - world.Now());
        ServerTime::Set(world.Now());
    });
    EXPECT_TRUE(app.WaitUntil([&] {
        return app.Get("UI Root/" + popup + "Map/Towns/15130011").Find("State/Declare1")->IsActive();
    }));
    EXPECT_NE(textOf("Season").find("27"), std::string::npos);
}
