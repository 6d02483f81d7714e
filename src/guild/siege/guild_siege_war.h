// What a guild has in the sieges: its castle, its standing, and the decks of its members, which stand with
// them (guild/guild_member.h).
//
//     if (!co_await MyGuildData::instance().siegeWar().GetMyAttackDeck()) co_return;
//
// Requests answer whether the wanted data is there; the player has been told of a refusal then. They are on
// their way once they are awaited or started.
#pragma once

#include "guild/guild_data.h"
#include "guild/siege/guild_siege_war_decks.h"
#include "guild/siege/guild_siege_war_facilities.h"
#include "net/http_request.h"

class GuildSiegeWar {
public:
    using Done = engine::RoutineOf<bool>;
    using Defender = GuildSiegeWarDefenceDeck::UserInfo;

    explicit GuildSiegeWar(GuildData& guild) : m_guild(guild) {}
    void Read(const JsonObject& json);
    void Clear();

    GuildSiegeWarFacilities facilities;
    GuildSiegeWarFacilityWars facilityWars;
    GuildSiegeWarStat stat;

    // GuildSiegeTownFacilities ids of what could stand at the place in place of its facility.
    std::vector<int> GetChangableFacilityIds(const GuildSiegeWarFacilityWar& war) const;

    // ---- Requests about this guild

    Done UpdateAllFacilityWars() const;
    // The whole assignment: who isn't named defends nothing any more.
    Done SetLoadedMembers(std::map<EnumData::GuildSiegeFacilitySlot, std::vector<Defender>> members) const;
    // Decks and results of those who defend the place; only what isn't known yet, unless that is out of date.
    Done GetFacilityDefenceInfo(EnumData::GuildSiegeFacilitySlot slot, bool forceUpdate = false);
    Done GetAllDefenceDecks() const;

    // ---- Of the player's own decks, and from the player's guild

    static Done GetMySupportDeck();
    static Done SetSupportDeck();  // the heroes who are picked for a battle now
    static Done GetMyAttackDeck();
    static Done InitAttackDeck();  // … so is this; it takes 16
    static Done UpdateAttackDeck(GuildSiegeWarAttackDeck::UsedType usedType);
    static Done InheritAttackDeck();  // that of the season before
    static Done ReconDefenceDeck(std::uint64_t opponentGuildId, std::uint64_t userId, int deckSlot);
    static Done SetDefenceDeck(RequestArguments arguments);
    // After each login: for members who have arranged nothing themselves.
    static void SetSiegeWarDefaultDeck();

private:
    GuildData& m_guild;
};

inline GuildSiegeWar& OwnSiege() { return MyGuildData::instance().siegeWar(); }
