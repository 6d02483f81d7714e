// The scene "GuildSiegeWar". Before loading it, set the screen with which it begins.
#pragma once

#include "core/enums/guild.h"
#include "guild/siege/guild_page_button_base.h"

class GuildSiegeWarController : public engine::Component {
public:
    CLASS_ENUM(GuildSiegeWarUI, Lobby, Match)
    static inline GuildSiegeWarUI firstUI = GuildSiegeWarUI::Lobby;
    static inline std::uint64_t guildId = 0;  // the guild whose land is shown first
    static inline EnumData::GuildSiegeWarOrderType type = EnumData::GuildSiegeWarOrderType::DefenceSetting;

    static void Describe(engine::ComponentClass&) {}
    static void Enter();  // opens the lobby, from any scene
    void OnStarted() override;

private:
    void OnGuildError(const std::string& errorType, bool& isHandled);
    void LeaveAsStranger();

    bool m_isLeaving = false;
};

// Shows over the guild's hall which heroes the player lends to the guild.
void ShowGuildSupportDeck();

// Shows developers the land of the player's guild, whatever the season.
void ShowSiegeWarMngUIForTest();
