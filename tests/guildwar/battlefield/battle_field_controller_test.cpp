// A lord enters a running war, from the lobby on, and plays it.
#include "guildwar/battlefield/battle_field_controller.h"

#include "core/localization.h"
#include "core/zorvik_load_indicator.h"
#include "guild/guild_manager.h"
#include "guildwar/backend/manager.h"
#include "guildwar/battlefield/battle_field_camera_controller.h"
#include "guildwar/lobby/popup_guild_war_declare_war.h"
#include "guildwar/render/battle_field_tile_map.h"
#include "support/lord_at_home.h"

using namespace GuildWar;

namespace {

struct GuildWarField : LordAtHome {
    GuildWarField() {
        Localization::Load();
        GuildManager::RequestMe();
        EXPECT_TRUE(app.WaitUntil([] { return GuildManager::isGuildMember(); }));
    }
    void Enter() {
        PopupGuildWarDeclareWar::Show();
        const std::string popup = "UI Root/Popup_DeclareWar/";
        ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find(popup + "Town/Name"); }));
        app.Step(30);
        Press(*app.Get(popup + "Worlds").Child(1));  // where they fight
        app.WaitUntil([] { return Util::GetInputState(); });
        app.Step(10);
        Press(*app.Get(popup + "List/Scroll View/Towns").Child(1));  // the guild's own town
        Press(std::string("Popup_DeclareWar/Town/Act"));
        ASSERT_TRUE(app.WaitUntil([] {
            return GuildWarBattleFieldController::Field() && !ZorvikLoadIndicator::instance().isLoading();
        }));
        app.Step(30);
    }
};

}  // namespace

TEST_F(GuildWarField, IsEnteredFromTheLobbyAndLeftAgain) {
    Enter();
    app.SavePicture("guild_war_field");
    Press(std::string("BtnBack"));
    EXPECT_TRUE(app.WaitUntil([] { return !Manager::HasInstance(); }));
    EXPECT_FALSE(GuildWarBattleFieldController::Field());
}
