// A guild's part in the sieges: its castle and its standing. The decks of its members are in their records
// (guild/guild_member.h).
//
//     if (!co_await MyGuildData::instance().siegeWar().GetMyAttackDeck()) co_return;
//
// Requests return whether the wanted data is there; after a refusal the player has been told why. They are
// sent once they are awaited or started.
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

    // GuildSiegeTownFacilities ids of the facilities that could take the place of this one.
    std::vector<int> GetChangableFacilityIds(const GuildSiegeWarFacilityWar& war) const;

    // ---- Requests about this guild

    Done UpdateAllFacilityWars() const;
    // Sends the whole assignment: members who aren't named no longer defend anything.
    Done SetLoadedMembers(std::map<EnumData::GuildSiegeFacilitySlot, std::vector<Defender>> members) const;
    // Asks for decks and results of those who defend the place, unless they are known; forceUpdate asks in
    // any case.
    Done GetFacilityDefenceInfo(EnumData::GuildSiegeFacilitySlot slot, bool forceUpdate = false);
    Done GetAllDefenceDecks() const;

    // ---- Requests about the player's own decks, for the player's guild only

    static Done GetMySupportDeck();
    static Done SetSupportDeck();  // sends the heroes who are picked now
    static Done GetMyAttackDeck();
    static Done InitAttackDeck();  // sends the 16 heroes who are picked now
    static Done UpdateAttackDeck(GuildSiegeWarAttackDeck::UsedType usedType);
    static Done InheritAttackDeck();  // takes over the deck of the season before
    static Done ReconDefenceDeck(std::uint64_t opponentGuildId, std::uint64_t userId, int deckSlot);
    static Done SetDefenceDeck(RequestArguments arguments);
    // Call this after each login: it arranges decks for members who have arranged none themselves.
    static void SetSiegeWarDefaultDeck();

private:
    GuildData& m_guild;
};

inline GuildSiegeWar& OwnSiege() { return MyGuildData::instance().siegeWar(); }
