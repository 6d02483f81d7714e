// The scene "GuildSiegeWar": whoever loads it says with which of its screens it begins.
#pragma once

#include "core/enums/guild.h"
#include "guild/siege/guild_page_button_base.h"

class GuildSiegeWarController : public engine::Component {
public:
    CLASS_ENUM(GuildSiegeWarUI, Lobby, Match)
    static inline GuildSiegeWarUI firstUI = GuildSiegeWarUI::Lobby;
    static inline std::uint64_t guildId = 0;  // whose land is looked at first
    static inline EnumData::GuildSiegeWarOrderType type = EnumData::GuildSiegeWarOrderType::DefenceSetting;

    static void Describe(engine::ComponentClass&) {}
    static void Enter();  // into the lobby, from any scene
    void OnStarted() override;
};

// Over the guild's hall: the heroes whom the player lends to the guild.
void ShowGuildSupportDeck();

// For developers: the land of the player's guild, whatever the season.
void ShowSiegeWarMngUIForTest();
