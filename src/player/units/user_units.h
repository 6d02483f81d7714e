// A player's heroes.
#pragma once

#include "core/enums/screens.h"
#include "player/records.h"
#include "player/units/user_unit.h"

class UserDefenseDecks;

class UserUnits : public Records<UserUnit> {
public:
    using List = std::vector<Pointer>;

    UserUnits() : Records("units") {}
    void Deserialize(const JsonObject& myData);

    // Free for a hero that the server knows nothing of.
    std::uint64_t NextSerial() const {
        do ++ms_srl;
        while (byKey().ContainsKey(ms_srl));
        return ms_srl;
    }

    // For the report of a battle: those who fought on the player's side.
    void Serialize(JsonWriter& writer) const;

    // By its Units id, of which a player has one.
    const Pointer& GetUserUnitFromID(int unitId) const { return First(&UserUnit::id, unitId); }
    bool HaveUnit(int unitId) const { return GetUserUnitFromID(unitId) != nullptr; }
    std::uint64_t GetSrlFromID(int unitId) const {
        const Pointer& unit = GetUserUnitFromID(unitId);
        return unit ? unit->srl : 0;
    }

    // Those that the server knows, as screens list them: favourites, others, those set aside.
    const List& unitList() const;
    EnumData::SortType sortType() const { return m_sortType; }
    bool sortDescend() const { return m_sortDescend; }
    void SetSorting(EnumData::SortType type, bool descend);  // throws for what heroes can't be sorted by

    // Who wears a treasure; none when nobody does.
    const UserUnit* WearerOf(std::uint64_t itemSrl) const;
    bool IsEquippedItem(std::uint64_t itemSrl) const { return WearerOf(itemSrl) != nullptr; }
    std::vector<std::uint64_t> GetRecoverableUnits() const;  // whose energy can be filled up
    // Who may take part in a storybook's scenarios and in a relation's battle.
    List GetScenarioModeWhteList(int storybookId) const;
    List GetRelationModeWhiteList(int relationId) const;
    // Tells each hero which town it defends.
    void UpdateDefenseInfo(const UserDefenseDecks& defenseDecks);
    // After a battle: those of them who have fallen.
    void InjuryUnits(std::span<const std::uint64_t> picked);

    int totalCombatPower() const;
    int GetTotalCombatPower(std::span<const std::uint64_t> srls) const;

private:
    static inline std::uint64_t ms_srl = 0;
    EnumData::SortType m_sortType = EnumData::SortType::NAME;
    bool m_sortDescend = true;
    // Both are made when they are first asked for.
    mutable List m_unitList;
    mutable bool m_isUnitListOld = true;
    mutable std::unordered_map<std::uint64_t, std::uint64_t> m_wearers;  // heroes by treasure
    mutable std::pair<int, int> m_wearersVersion;
};
