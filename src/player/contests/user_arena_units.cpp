#include "player/contests/user_arena_units.h"

#include "player/contests/arena_own_data.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_data.h"

PLAYER_PART(UserArenaUnitGroups)
PLAYER_PART(UserArenaTreasures)
PLAYER_PART(UserArenaPassives)
PLAYER_PART(UserArenaUnits)

using EnumData::ArenaLockState;

// ---- Reading and writing

void UserArenaUnit::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("unit_id", unitId);
    json.Read("preset_id", presetId);
    json.Read("weapon", weapon);
    json.Read("armor", armor);
    json.Read("kit", kit);
    // The keys count from 1 and the array from 0, so passives[0] comes from "passive1".
    for (std::size_t i = 0; i < passives.size(); ++i)
        json.Read("passive" + std::to_string(i + 1), passives[i]);
    // The flag arrives as a number. Its present value is the default, so a reply without the key
    // doesn't bring a lost unit back.
    deleted = json.Get("deleted", int{deleted}) != 0;
}
void UserArenaUnit::Serialize(JsonWriter& writer) const {
    const MyUserData& mine = Mine();
    // The unit holds srls of the player's records, but the report needs ids of the game data. An
    // srl without a record, such as that of an empty slot, is written as 0.
    const auto treasureId = [&](std::uint64_t treasureSrl) {
        const auto& treasure = (*mine.userArenaTreasures)[treasureSrl];
        return treasure ? treasure->treasureId : 0;
    };
    writer.BeginObject();
    writer.Write("unit_id", unitId);
    writer.Write("preset_id", presetId);
    writer.Write("weapon", treasureId(weapon));
    writer.Write("armor", treasureId(armor));
    writer.Write("kit", treasureId(kit));
    for (std::size_t i = 0; i < passives.size(); ++i) {
        const auto& passive = (*mine.userArenaPassives)[passives[i]];
        writer.Write("passive" + std::to_string(i + 1), passive ? passive->passiveId : 0);
    }
    writer.EndObject();
}

void UserArenaTreasure::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("treasure_id", treasureId);
    json.Read("is_lock", lockState);
    json.Read("owner_unit", ownerUnit);
    deleted = json.Get("deleted", int{deleted}) != 0;
}
// For a treasure in state Lock with owner 101, unit 101 passes and unit 102 fails; with owner 0,
// both pass. In state Unlock the owner doesn't matter.
bool UserArenaTreasure::IsFor(int unitId) const {
    return lockState == ArenaLockState::Unlock || ownerUnit == unitId ||
           (lockState == ArenaLockState::Lock && ownerUnit == 0);
}

void UserArenaPassive::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("passive_id", passiveId);
    json.Read("is_lock", lockState);
    json.Read("owner_unit", ownerUnit);
    deleted = json.Get("deleted", int{deleted}) != 0;
}

void UserArenaUnitGroup::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    if (const json::value units = json.Nested("unit_list"); !units.is_null()) ReadJson(units, unitList);
}

// ---- Treasures

void UserArenaTreasures::Deserialize(const JsonObject& myData) {
    const Changes changes = Merge(myData);
    // Without changes the listeners aren't called either.
    if (!changes) return;
    for (const UserArenaTreasure* const treasure : changes.upserted) {
        ArenaOwnData& arena = ArenaOwnData::instance();
        // A nonzero srl means that an earlier reply already gave this treasure an item, which can
        // stay as long as its id is still the treasure's.
        if (const std::uint64_t itemSrl = Srl2ItemSrl(treasure->srl)) {
            const auto& item = (*arena.items)[itemSrl];
            if (!item || item->id == treasure->treasureId) continue;
            arena.RemoveUserItemTreasure(itemSrl);
            // The old item's srl must no longer lead to this treasure. The forward link needs no
            // removal, since it is overwritten below.
            m_itemSrl2Srl.Remove(itemSrl);
        }
        const std::uint64_t itemSrl = arena.UpsertUserItemTreasure(treasure->treasureId);
        m_srl2ItemSrl[treasure->srl] = itemSrl;
        // An itemSrl of 0 means that there is no item. As a key it would make ItemSrl2Srl(0)
        // return a treasure instead of none.
        if (itemSrl != 0) m_itemSrl2Srl[itemSrl] = treasure->srl;
    }
    deserializeCallback.Raise();
}
void UserArenaTreasures::ClearSrls() {
    // Both directions go together, or an item could still lead to a treasure that no longer leads
    // to it. Afterwards, Deserialize treats each treasure as new.
    m_srl2ItemSrl.Clear();
    m_itemSrl2Srl.Clear();
}

// ---- Units

void UserArenaUnits::Deserialize(const JsonObject& myData) {
    const Changes changes = Merge(myData);
    if (!changes) return;
    for (const UserArenaUnit* const unit : changes.upserted) {
        const std::uint64_t unitSrl = ArenaOwnData::instance().UpsertUserUnit(*unit);
        m_srl2UnitSrl[unit->srl] = unitSrl;
        // When units 7 and 9 share hero 3, both lead to 3, but 3 leads back to 9 only if 9 was
        // read last.
        m_unitSrl2Srl[unitSrl] = unit->srl;
        // The links of this unit are in place by now, so listeners can convert its srl. Units
        // later in the same reply may not have theirs yet; deserializeCallback waits for all of
        // them.
        unit->upsertCallback.Raise();
    }
    deserializeCallback.Raise();
}
void UserArenaUnits::ClearSrls() {
    m_srl2UnitSrl.Clear();
    m_unitSrl2Srl.Clear();
}
const UserArenaUnits::Pointer& UserArenaUnits::GetArenaUnit(const UserUnit* unit) const {
    // A null hero, or one without a link, ends up as a lookup of srl 0.
    return (*this)[unit ? UnitSrl2Srl(unit->srl) : 0];
}
// Two units with the same Units id put that id into the list twice.
std::vector<int> UserArenaUnits::GetUnitIds() const {
    std::vector<int> unitIds;
    for (const Pointer& unit : *this)
        if (!unit->deleted) unitIds.push_back(unit->unitId);
    return unitIds;
}

const UserArenaUnits::Pointer& UserArenaUnits::OwnerOf(const UserArenaPassive& passive) const {
    // ownerUnit is a Units id and not an srl, so the way leads over the hero with that id. When
    // several units share the hero, the owner is the one that was read last.
    return GetArenaUnit(ArenaOwnData::instance().units->GetUserUnitFromID(passive.ownerUnit).get());
}
bool UserArenaUnits::IsEquippedPassive(std::uint64_t passiveSrl) const {
    const auto& passive = (*Mine().userArenaPassives)[passiveSrl];
    if (!passive) return false;
    if (passive->lockState == ArenaLockState::Unlock) return GetEquippedUnitPassive(passiveSrl) != 0;
    const Pointer& owner = OwnerOf(*passive);
    return owner && owner->HasPassive(passiveSrl);
}
std::uint64_t UserArenaUnits::GetEquippedUnitPassive(std::uint64_t passiveSrl) const {
    const auto& passive = (*Mine().userArenaPassives)[passiveSrl];
    if (!passive) return 0;
    // A bound passive is looked for on its owner first, and without an owner nobody has it. If the
    // owner exists but lacks the passive, the search below still covers the other units, so the
    // result can be nonzero where IsEquippedPassive returns false.
    if (passive->lockState != ArenaLockState::Unlock) {
        const Pointer& owner = OwnerOf(*passive);
        if (!owner) return 0;
        if (owner->HasPassive(passiveSrl)) return owner->srl;
    }
    const Pointer& wearer =
        First([=](const UserArenaUnit& unit) { return !unit.deleted && unit.HasPassive(passiveSrl); });
    return wearer ? wearer->srl : 0;
}
