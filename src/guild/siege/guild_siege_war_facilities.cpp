/*
 * Turns the server's JSON about guild facilities and castle places into dictionaries and answers
 * questions about them. A place keeps just the ids of its guild and facility; its level and
 * standing defenders are looked up in the game tables and the guild data at each call. Once a list
 * of places is read, each fortress is linked to other entries of the same dictionary, and the
 * searches for a parent or a dependent place follow these links.
 */
#include "guild/siege/guild_siege_war_facilities.h"

#include "core/client_const.h"
#include "data/level_util.h"
#include "data/tables/guild_siege.h"
#include "guild/guild_data.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/siege_slots.h"

using War = GuildSiegeWarFacilityWar;

// ---- The guild's facilities

void GuildSiegeWarFacility::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("guild_id", guildId);
    json.Read("facility_id", facilityId);
    // Missing experience counts as 0, even if an earlier record had told a value.
    exp = json.Get("exp", 0);
}
int GuildSiegeWarFacility::level() const { return LevelUtil::GetGuildFacilityLevel(facilityId, exp); }

void GuildSiegeWarFacilities::Read(const json::array& facilities) {
    // An entry updates the record under its id or creates one; null entries are skipped.
    for (const json::value& told : facilities)
        if (const JsonObject facility(told); !told.is_null())
            id2Facility[facility.Get("facility_id", 0)].Read(facility);
    deserializeCallback.Raise();
}
bool GuildSiegeWarFacilities::IsValid() const { return Count() == Rows<GuildSiegeTownFacility>().size(); }

// ---- A place

void War::MemberData::Read(const JsonObject& json) {
    memberId = json.Get("u", std::uint64_t{0});
    slot = json.Get("s", 0);
    recon = json.Get("r", 0) != 0;
}
bool War::MemberData::isNpc() const { return GuildMember::IsNpcId(memberId); }

void War::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("guild_id", guildId);
    json.Read("facility_id", facilityId);
    slot = GuildManager::GetFacilitySlot(json.Get("slot", -1));
    // A record without "fall" keeps the flag that the place had.
    if (json.Find("fall")) fall = json.Get("fall", 0) != 0;
    // Null keeps the former members. Anything else replaces them: an empty array, or a value that
    // is no array, leaves none, and array entries that are no objects are skipped.
    engine::Guard("loaded_member", [&] {
        const json::value told = json.Nested("loaded_member");
        if (told.is_null()) return;
        loadedMembers.clear();
        if (!told.is_array()) return;
        for (const json::value& member : told.get_array())
            if (member.is_object()) loadedMembers.emplace_back().Read(member);
    });
}

const GuildSiegeTownFacility* War::row() const { return Rows<GuildSiegeTownFacility>()[facilityId]; }
const GuildSiegeWarFacility* War::facility() const {
    const auto guild = GuildDataSet::instance()[guildId];
    return guild ? guild->siegeWar().facilities[facilityId] : nullptr;
}
// The facility's own row decides first; an empty place, or an id without a row, is judged by its
// position. An empty LeftDependency is thus Dependent.
War::SlotType War::slotType() const {
    if (const GuildSiegeTownFacility* const own = row()) return SlotType{own->slotType};
    if (GuildManager::IsFortressSlot(slot)) return SlotType::Fortress;
    if (slot == Slot::LeftDependency || slot == Slot::RightDependency) return SlotType::Dependent;
    return slot == Slot::Common ? SlotType::Common : SlotType::Free;
}
int War::level() const {
    const GuildSiegeWarFacility* const own = facility();
    return row() && own ? own->level() : 1;
}
const GuildSiegeTownFacilityByLV* War::levelRow() const {
    // Rows are listed from level 1 on, so level 3 reads byLv[2]; a level beyond the list gives
    // null.
    const GuildSiegeTownFacility* const own = row();
    const int place = level() - 1;
    if (!own || place >= own->byLv.size()) return nullptr;
    return Rows<GuildSiegeTownFacilityByLV>()[own->byLv[place]];
}
bool War::IsOf(EnumData::GuildFacilityType type) const { return row() && row()->facilityType == ToInt(type); }
int War::loadedNpcNum() const {
    return static_cast<int>(std::ranges::count_if(loadedMembers, &MemberData::isNpc));
}
// Decks are found through the guild, by the number stored with each loaded member. Members or
// decks that the guild data lacks aren't counted, so the result can be below loadedMemberNum
// although no deck has fallen.
int War::aliveCount() const {
    const auto guild = GuildDataSet::instance()[guildId];
    if (!guild) return 0;
    return static_cast<int>(std::ranges::count_if(loadedMembers, [&](const MemberData& loaded) {
        const GuildMember* const member = guild->GetMember(loaded.memberId);
        const auto* const deck = member ? member->GetSiegeWarDefenceDeck(loaded.slot) : nullptr;
        return deck && !deck->isFallen();
    }));
}

War* War::GetDependentFacilityWar() const {
    for (War* const sub : subFacilities)
        if (sub && sub->slotType() == SlotType::Dependent) return sub;
    return nullptr;
}
// Compares addresses: the dictionary's own entry is found, but not a copy of it.
bool War::HasSubFacilityWar(const War& war) const { return std::ranges::count(subFacilities, &war) > 0; }

int War::GetMemberSlot(std::uint64_t memberId) const {
    const auto found = std::ranges::find(loadedMembers, memberId, &MemberData::memberId);
    return found == loadedMembers.end() ? 1 : found->slot;
}

// ---- All places of the castle

void GuildSiegeWarFacilityWars::Read(const json::array& wars) {
    for (const json::value& told : wars)
        if (const JsonObject war(told); !told.is_null())
            facilities[GuildManager::GetFacilitySlot(war.Get("slot", -1))].Read(war);
    using enum EnumData::GuildSiegeFacilitySlot;
    // Linked after the loop, because a place that isn't in the dictionary yet would give null. The
    // pointers lead into the dictionary, so they must not outlive its entries.
    if (War* const left = (*this)[LeftFortress])
        left->subFacilities = {(*this)[LeftDependency], (*this)[LeftFree1], (*this)[LeftFree2],
                               (*this)[Common]};
    if (War* const right = (*this)[RightFortress])
        right->subFacilities = {(*this)[RightDependency], (*this)[RightFree1], (*this)[RightFree2],
                                (*this)[Common]};
    deserializeCallback.Raise();
}
bool GuildSiegeWarFacilityWars::IsValid() const {
    return facilities.size() == ClientConst::GuildSiegeWarFacilityTotalNum;
}

War* GuildSiegeWarFacilityWars::GetParentFacilityWar(const War& war) {
    for (const Slot fortress : {Slot::LeftFortress, Slot::RightFortress})
        if (War* const parent = (*this)[fortress]; parent && parent->HasSubFacilityWar(war)) return parent;
    return nullptr;
}
War* GuildSiegeWarFacilityWars::GetFacilityById(int facilityId) {
    for (auto& [slot, war] : facilities)
        if (war.facilityId == facilityId) return &war;
    return nullptr;
}
// A place appears once even if it lists the member twice. The pointers lead into the dictionary
// and are void after Clear.
std::vector<War*> GuildSiegeWarFacilityWars::GetMemberLoadedFacilities(std::uint64_t memberId) {
    std::vector<War*> loaded;
    for (auto& [slot, war] : facilities)
        if (std::ranges::count(war.loadedMembers, memberId, &War::MemberData::memberId) > 0)
            loaded.push_back(&war);
    return loaded;
}
