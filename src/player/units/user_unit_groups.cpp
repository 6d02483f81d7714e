/*
 * Reads, reorders and writes lists of heroes, where an entry names a hero and the numbers of its
 * treasures. JSON comes in through UserUnitGroup::Read, which has GenerateUnitInfo make the
 * entries and then lets them read themselves. On the way out, SerializeUnitInfos first refreshes
 * the entries from the player's heroes, while EquipOn carries an entry's treasures back to a hero.
 * Lists share their entries by pointer, so a change made through one list shows in the others.
 */
#include "player/units/user_unit_groups.h"

#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_data.h"

PLAYER_PART(UserUnitGroups)

// A member that the JSON lacks becomes 0, whatever it was before.
void UserUnitGroup::UnitInfo::Read(const JsonObject& json) {
    unitId = json.Get("u", 0);
    weaponTreasure = json.Get("w", std::uint64_t{0});
    armorTreasure = json.Get("a", std::uint64_t{0});
    kitTreasure = json.Get("k", std::uint64_t{0});
    holdUnit = json.Get("h", false);
    skinItemId = json.Get("s", 0);
    idx = json.Get("idx", 0);
}
void UserUnitGroup::UnitInfo::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("u", unitId);
    writer.Write("w", weaponTreasure);
    writer.Write("a", armorTreasure);
    writer.Write("k", kitTreasure);
    writer.Write("h", holdUnit);
    writer.Write("idx", idx);
    // Left out when 0, which Read restores as 0.
    if (skinItemId != 0) writer.Write("s", skinItemId);
    writer.EndObject();
}

void UserUnitGroup::UnitInfo::UpdateTreasures() {
    const auto& unit = Mine().units->GetUserUnitFromID(unitId);
    // For a hero that the player doesn't have, the entry keeps its earlier numbers.
    if (!unit) return;
    weaponTreasure = unit->weaponTre();
    armorTreasure = unit->armorTre();
    kitTreasure = unit->kitTre();
}
void UserUnitGroup::UnitInfo::UpdateEquipment() {
    UpdateTreasures();
    if (const auto& unit = Mine().units->GetUserUnitFromID(unitId)) skinItemId = unit->skinItemId;
}
void UserUnitGroup::UnitInfo::EquipOn(UserUnit& hero) const {
    hero.SetEquippedTreasure(UserUnit::EquipSlot::WeaponTreasure, weaponTreasure);
    hero.SetEquippedTreasure(UserUnit::EquipSlot::ArmorTreasure, armorTreasure);
    hero.SetEquippedTreasure(UserUnit::EquipSlot::KitTreasure, kitTreasure);
}

void UserUnitGroup::Read(const JsonObject& json) {
    json.Read("srl", srl);
    const json::value units = json.Nested("unit_list");
    // If the list is missing or isn't an array, the earlier heroes stay.
    if (units.is_array()) DeserializeUnitList(units.get_array());
}
void UserUnitGroup::DeserializeUnitList(const json::array& units) {
    unitList.clear();
    for (const json::value& unit : units) {
        // An element that isn't an object still gets an entry with default values, so positions
        // match the JSON.
        unitList.push_back(GenerateUnitInfo());
        if (unit.is_object()) unitList.back()->Read(unit);
    }
}

UserUnitGroup::UnitInfo* UserUnitGroup::Find(int unitId) const {
    const auto found = std::ranges::find(unitList, unitId, [](const auto& unit) { return unit->unitId; });
    return found == unitList.end() ? nullptr : found->get();
}

void UserUnitGroup::UpdateFormation(const UnitList& unitOrder) {
    // Find searches the new list from here on. With A, B, C before and an order of C, D, the
    // result is C, D, A, B, and C takes over its earlier holdUnit. A hero listed twice before is
    // appended once, as the second time finds the first.
    const UnitList before = std::exchange(unitList, unitOrder);
    for (const auto& unit : before) {
        if (UnitInfo* const again = Find(unit->unitId))
            again->holdUnit = unit->holdUnit;
        else
            unitList.push_back(unit);
    }
}
void UserUnitGroup::UpdateUnitInfo() {
    for (const auto& unit : unitList) unit->UpdateTreasures();
}

json::value Util::SerializeUnitInfos(const UserUnitGroup::UnitList& unitList) {
    JsonWriter writer;
    writer.BeginArray();
    for (const auto& unit : unitList) {
        unit->UpdateEquipment();
        unit->Serialize(writer);
    }
    writer.EndArray();
    return json::parse(writer.text());
}
