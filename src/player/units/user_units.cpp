/*
 * Merges replies into the player's heroes and derives lists, lookups and power totals from them.
 * Deserialize marks the screen list as old, tells the listeners, then reports level and recruiting
 * progress to the missions. The screen list and the map from treasure to wearer are caches that
 * are rebuilt on demand: the first when its flag is set, the second when its version pair differs.
 */
#include "player/units/user_units.h"

#include "core/battle/scene_data_pipe.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/missions/common_missions_distribution.h"
#include "player/units/compare_func.h"
#include "player/units/unit_sorting.h"
#include "player/user_data.h"

PLAYER_PART(UserUnits)

// ---- Replies

void UserUnits::Deserialize(const JsonObject& myData) {
    // Taken before the merge, because afterwards a first load looks the same as a gain.
    const int before = size();
    const Changes changes = Merge(myData);
    if (!changes) return;
    // Set before the callback, so that a listener who asks for unitList() gets the merged heroes.
    m_isUnitListOld = true;
    deserializeCallback.Raise();

    const auto isNew = [&](const UserUnit* unit) { return std::ranges::count(changes.added, unit) > 0; };
    // Heroes that this reply added don't trigger the check; one that was there before and passes
    // the level test does.
    if (std::ranges::any_of(changes.upserted, [&](const UserUnit* unit) {
            return unit->isAvailableMaxUnitLevel() && !isNew(unit);
        }))
        CommonMissionsDistribution::CheckUnitMIssions();
    if (before > 0 && size() > before) {  // the heroes of the first load are no gains
        std::vector<int> unitIds;
        // The ids cover the updated heroes as well as the new ones, but the count covers the new
        // ones: one added and two updated give three ids and a count of 1.
        for (const UserUnit* const unit : changes.upserted) unitIds.push_back(unit->id);
        CommonMissionsDistribution::CheckGetUnit(unitIds, static_cast<int>(changes.added.size()));
    }

    const SceneDataPipe& scene = TheBattle();
    if (!scene.isUsingUnitCustomLevel()) return;
    // The merge can bring heroes without a custom level while the battle uses them; heroes already
    // in that mode keep their level.
    for (const Pointer& unit : *this)
        if (!unit->useCustomLevelMode()) unit->SetCustomLevelMode(scene.defaultUnitCustomLevel);
}

void UserUnits::Serialize(JsonWriter& writer) const {
    writer.Key("units");
    writer.BeginArray();
    // A hero without unitData is left out, and the test for it must stay before the question for
    // the side.
    for (const Pointer& unit : *this)
        if (!unit->isClone && unit->persist && unit->unitData &&
            unit->unitData->unitSide() == Zorvik::UnitSide::OWN)
            writer.Write(*unit);
    writer.EndArray();
}

// ---- Lists for screens

const UserUnits::List& UserUnits::unitList() const {
    if (!std::exchange(m_isUnitListOld, false)) return m_unitList;
    m_unitList.clear();
    // The groups are sorted one by one, so a descending order reverses the heroes within a group
    // but not the groups themselves.
    for (const int favorite : {0, 1, 2}) {
        List group =
            Where([=](const UserUnit& unit) { return unit.persist && unit.isFavorite() == favorite; });
        CompareFunc::Sort(group, Util::GetSortingFunc(m_sortType));
        if (m_sortDescend) std::ranges::reverse(group);
        m_unitList.insert(m_unitList.end(), group.begin(), group.end());
    }
    return m_unitList;
}
void UserUnits::SetSorting(EnumData::SortType type, bool descend) {
    // Called for its exception alone: an unsuitable type throws here, before the old sorting is
    // touched.
    Util::GetSortingFunc(type);
    m_sortType = type;
    m_sortDescend = descend;
    m_isUnitListOld = true;
}

// ---- Lookups

const UserUnit* UserUnits::WearerOf(std::uint64_t itemSrl) const {
    // Serial 0 stands for no treasure, so it has no wearer.
    if (itemSrl == 0) return nullptr;
    // The map is rebuilt when the treasure version or the number of heroes differs from the last
    // time.
    if (const std::pair version(UserUnit::treasureVersion(), size()); m_wearersVersion != version) {
        m_wearersVersion = version;
        m_wearers.clear();
        // Where two heroes report the same serial, emplace keeps the first.
        for (const Pointer& unit : *this)
            for (const auto slot : {UserUnit::EquipSlot::WeaponTreasure, UserUnit::EquipSlot::ArmorTreasure,
                                    UserUnit::EquipSlot::KitTreasure})
                m_wearers.emplace(unit->EquippedTreasureSrl(slot), unit->srl);
    }
    const auto wearer = m_wearers.find(itemSrl);
    return wearer == m_wearers.end() ? nullptr : (*this)[wearer->second].get();
}

std::vector<std::uint64_t> UserUnits::GetRecoverableUnits() const {
    std::vector<std::uint64_t> srls;
    for (const Pointer& unit : *this)
        if (!unit->isMaxEnergy()) srls.push_back(unit->srl);
    return srls;
}
UserUnits::List UserUnits::GetScenarioModeWhteList(int storybookId) const {
    // An unknown storybook gives an empty list rather than all heroes.
    const Storybook* const row = Rows<Storybook>()[storybookId];
    return Where([=](const UserUnit& unit) {
        return row && (row->whitelist.Contains(unit.id) || row->needUnit.Contains(unit.id));
    });
}
UserUnits::List UserUnits::GetRelationModeWhiteList(int relationId) const {
    const RelationList* const row = Rows<RelationList>()[relationId];
    return Where([=](const UserUnit& unit) { return row && row->unitId.Contains(unit.id); });
}

void UserUnits::UpdateDefenseInfo(const UserDefenseDecks& defenseDecks) {
    for (const Pointer& unit : *this) {
        const auto& place = defenseDecks[unit->id];
        // Mayors don't stand in the decks of their towns.
        const UserData* const player = unit->owner();
        // A place in a defense deck wins: the governed town is looked up just for heroes without
        // one whose owner is known.
        const auto governed = player && !place ? player->towns->GetTownWithMayorUnit(unit->id) : nullptr;
        const Town* const town = Rows<Town>()[place ? place->townID : governed ? governed->id : 0];
        unit->m_defenseTownName = town ? town->name : Text();
        // Two ways lead to being mayor: governing a town, or standing at index 0 of a defense
        // deck.
        unit->m_isMayorCached = governed || (place && place->BFIndex == 0);
    }
}
void UserUnits::InjuryUnits(std::span<const std::uint64_t> picked) {
    // Unknown serials and heroes still alive are passed over, and an earlier injury isn't healed
    // here.
    for (const std::uint64_t srl : picked)
        if (const Pointer& unit = (*this)[srl]; unit && unit->isDead()) unit->isInjury = true;
}

int UserUnits::totalCombatPower() const {
    int sum = 0;
    for (const Pointer& unit : *this)
        if (unit->persist) sum += unit->combatPower();
    return sum;
}
int UserUnits::GetTotalCombatPower(std::span<const std::uint64_t> srls) const {
    int sum = 0;
    // A serial that is given twice adds its power twice; an unknown one adds nothing.
    for (const std::uint64_t srl : srls)
        if (const Pointer& unit = (*this)[srl]; unit && unit->persist) sum += unit->combatPower();
    return sum;
}
