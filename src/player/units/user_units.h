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

    // A free serial for a hero that the server doesn't know.
    std::uint64_t NextSerial() const {
        do ++ms_srl;
        while (byKey().ContainsKey(ms_srl));
        return ms_srl;
    }

    // Writes the heroes who fought on the player's side, for the report of a battle.
    void Serialize(JsonWriter& writer) const;

    // A player has at most one hero of each Units id.
    const Pointer& GetUserUnitFromID(int unitId) const { return First(&UserUnit::id, unitId); }
    bool HaveUnit(int unitId) const { return GetUserUnitFromID(unitId) != nullptr; }
    std::uint64_t GetSrlFromID(int unitId) const {
        const Pointer& unit = GetUserUnitFromID(unitId);
        return unit ? unit->srl : 0;
    }

    // The heroes that the server knows, in the order for screens: favourites, others, those set aside.
    const List& unitList() const;
    EnumData::SortType sortType() const { return m_sortType; }
    bool sortDescend() const { return m_sortDescend; }
    // Throws for types that heroes can't be sorted by.
    void SetSorting(EnumData::SortType type, bool descend);

    // The hero who wears a treasure; null when nobody does.
    const UserUnit* WearerOf(std::uint64_t itemSrl) const;
    bool IsEquippedItem(std::uint64_t itemSrl) const { return WearerOf(itemSrl) != nullptr; }
    std::vector<std::uint64_t> GetRecoverableUnits() const;  // heroes whose energy can be filled up
    // The heroes who may take part in a storybook's scenarios, or in a relation's battle.
    List GetScenarioModeWhteList(int storybookId) const;
    List GetRelationModeWhiteList(int relationId) const;
    // Tells each hero which town it defends.
    void UpdateDefenseInfo(const UserDefenseDecks& defenseDecks);
    // Injures the picked heroes who have fallen in a battle.
    void InjuryUnits(std::span<const std::uint64_t> picked);

    int totalCombatPower() const;
    int GetTotalCombatPower(std::span<const std::uint64_t> srls) const;

private:
    static inline std::uint64_t ms_srl = 0;
    EnumData::SortType m_sortType = EnumData::SortType::NAME;
    bool m_sortDescend = true;
    // The hero list and the wearers are computed when they are first asked for.
    mutable List m_unitList;
    mutable bool m_isUnitListOld = true;
    mutable std::unordered_map<std::uint64_t, std::uint64_t> m_wearers;  // treasure serial to hero serial
    mutable std::pair<int, int> m_wearersVersion;
};
