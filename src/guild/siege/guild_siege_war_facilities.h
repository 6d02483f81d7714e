// The facilities that a guild owns, and the nine places of its castle for them: a fortress on either side
// with three places that belong to it, and one that belongs to both.
#pragma once

#include <optional>

#include "core/dictionary.h"
#include "core/enums/guild.h"
#include "core/json.h"
#include "engine/objects/callback.h"

struct GuildSiegeTownFacility;
struct GuildSiegeTownFacilityByLV;

struct GuildSiegeWarFacility {
    std::uint64_t srl = 0, guildId = 0;
    int facilityId = 0;  // GuildSiegeTownFacilities id
    int exp = 0;
    int level() const;
    void Read(const JsonObject& json);
};

class GuildSiegeWarFacilities {
public:
    void Read(const json::array& facilities);  // those that it doesn't name stay
    engine::Event<> deserializeCallback;

    const GuildSiegeWarFacility* operator[](int facilityId) const { return id2Facility.Find(facilityId); }
    int Count() const { return static_cast<int>(id2Facility.size()); }
    bool IsValid() const;  // the guild has all that there are

    Dictionary<int, GuildSiegeWarFacility> id2Facility;
};

// A place of the castle, with the facility on it and the members who defend it.
class GuildSiegeWarFacilityWar {
public:
    using Slot = EnumData::GuildSiegeFacilitySlot;
    using SlotType = EnumData::GuildSiegeFacilitySlotType;
    struct MemberData {
        std::uint64_t memberId = 0;
        int slot = 0;  // of the member's defence decks
        bool recon = false;
        bool isNpc() const;
        void Read(const JsonObject& json);
    };

    void Read(const JsonObject& json);

    std::uint64_t srl = 0, guildId = 0;
    int facilityId = 0;  // 0: none stands there
    Slot slot = Slot::Invalid;
    bool fall = false;
    std::vector<MemberData> loadedMembers;
    // Of a fortress: its dependent facility, two free ones, and that which both share; none for a place that
    // the server hasn't told of. Empty for everything else.
    std::vector<GuildSiegeWarFacilityWar*> subFacilities;

    const GuildSiegeTownFacility* row() const;      // none without a facility
    const GuildSiegeWarFacility* facility() const;  // as the guild owns it
    SlotType slotType() const;
    int level() const;
    const GuildSiegeTownFacilityByLV* levelRow() const;  // what it has at its level; none without a facility
    bool IsOf(EnumData::GuildFacilityType type) const;
    int loadedMemberNum() const { return static_cast<int>(loadedMembers.size()); }
    int loadedNpcNum() const;
    int loadedUserNum() const { return loadedMemberNum() - loadedNpcNum(); }
    int aliveCount() const;  // of those whose deck stands

    GuildSiegeWarFacilityWar* GetDependentFacilityWar() const;
    bool HasSubFacilityWar(const GuildSiegeWarFacilityWar& war) const;

    // Which of the member's decks stands here; 1 for somebody who isn't there.
    int GetMemberSlot(std::uint64_t memberId) const;
};

class GuildSiegeWarFacilityWars {
public:
    using Slot = EnumData::GuildSiegeFacilitySlot;

    void Read(const json::array& wars);
    engine::Event<> deserializeCallback;
    void Clear() { facilities.Clear(); }

    GuildSiegeWarFacilityWar* operator[](Slot slot) { return facilities.Find(slot); }
    const GuildSiegeWarFacilityWar* operator[](Slot slot) const { return facilities.Find(slot); }
    bool IsValid() const;  // all places are known

    // None without a fortress; the left one for what both share.
    GuildSiegeWarFacilityWar* GetParentFacilityWar(const GuildSiegeWarFacilityWar& war);
    GuildSiegeWarFacilityWar* GetFacilityById(int facilityId);
    // Where the member defends; the member's deck stands in each.
    std::vector<GuildSiegeWarFacilityWar*> GetMemberLoadedFacilities(std::uint64_t memberId);

    Dictionary<Slot, GuildSiegeWarFacilityWar> facilities;
};
