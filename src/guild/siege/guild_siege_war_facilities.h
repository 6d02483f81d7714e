// The facilities that a guild owns, and the nine places of its castle for them: a fortress on either side
// with three places that belong to it, and one place that belongs to both.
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
    void Read(const json::array& facilities);  // facilities that the list doesn't name stay
    engine::Event<> deserializeCallback;

    const GuildSiegeWarFacility* operator[](int facilityId) const { return id2Facility.Find(facilityId); }
    int Count() const { return static_cast<int>(id2Facility.size()); }
    bool IsValid() const;  // the guild has every facility of the game data

    Dictionary<int, GuildSiegeWarFacility> id2Facility;
};

// A place of the castle, with the facility on it and the members who defend it.
class GuildSiegeWarFacilityWar {
public:
    using Slot = EnumData::GuildSiegeFacilitySlot;
    using SlotType = EnumData::GuildSiegeFacilitySlotType;
    struct MemberData {
        std::uint64_t memberId = 0;
        int slot = 0;  // number of the member's defence deck
        bool recon = false;
        bool isNpc() const;
        void Read(const JsonObject& json);
    };

    void Read(const JsonObject& json);

    std::uint64_t srl = 0, guildId = 0;
    int facilityId = 0;  // 0 for an empty place
    Slot slot = Slot::Invalid;
    bool fall = false;
    std::vector<MemberData> loadedMembers;
    // Only fortresses have these, always four: the dependent one, two free ones, the shared one. An entry is
    // null until the server reports that facility.
    std::vector<GuildSiegeWarFacilityWar*> subFacilities;

    const GuildSiegeTownFacility* row() const;      // none for an empty place
    const GuildSiegeWarFacility* facility() const;  // the guild's own record of the facility
    SlotType slotType() const;
    int level() const;
    // Values at the facility's level; none for an empty place.
    const GuildSiegeTownFacilityByLV* levelRow() const;
    bool IsOf(EnumData::GuildFacilityType type) const;
    int loadedMemberNum() const { return static_cast<int>(loadedMembers.size()); }
    int loadedNpcNum() const;
    int loadedUserNum() const { return loadedMemberNum() - loadedNpcNum(); }
    int aliveCount() const;  // defenders whose deck still stands

    GuildSiegeWarFacilityWar* GetDependentFacilityWar() const;
    bool HasSubFacilityWar(const GuildSiegeWarFacilityWar& war) const;

    // The number of the member's deck that defends this place; 1 for members who don't defend it.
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

    // The fortress to which a place belongs: the left one for the shared place, none for a fortress.
    GuildSiegeWarFacilityWar* GetParentFacilityWar(const GuildSiegeWarFacilityWar& war);
    GuildSiegeWarFacilityWar* GetFacilityById(int facilityId);
    // The places that the member defends.
    std::vector<GuildSiegeWarFacilityWar*> GetMemberLoadedFacilities(std::uint64_t memberId);

    Dictionary<Slot, GuildSiegeWarFacilityWar> facilities;
};
