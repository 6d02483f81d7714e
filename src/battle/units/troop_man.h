// All units of the battle. A unit that has fallen stays; one that is taken off the map is no longer found,
// but stays in memory, since what happened to it can be undone.
#pragma once

#include <unordered_map>

#include "battle/units/unit_data.h"
#include "core/enums/world.h"
#include "core/singleton.h"

class TroopMan : public SceneSingleton<TroopMan> {
public:
    using UnitSide = Zorvik::UnitSide;
    using UnitGroup = Zorvik::UnitGroup;
    using Units = std::vector<UnitData*>;

    // Add takes ownership of the unit, which joins the battle at once: it gets its index, and full points.
    UnitData& Add(std::unique_ptr<UnitData> unit);
    void RegisterUnit(UnitData& unit);
    engine::Event<UnitData&> onJoined;
    // The unit is no longer found, and its figure is destroyed; a Ref to the unit still holds. RegisterUnit
    // brings the unit back when an undone spawn is done again.
    void UnregisterUnit(UnitData& unit);
    void ChangeUnitSide(UnitData& unit, UnitSide side);
    // Changes the order of joining, as if those units had joined first. Records name units by that order, so
    // this must come before them.
    void JoinAnew(const Units& first);

    // Units in the order of joining.
    const Units& allUnitData() const { return m_units; }
    const Units& GetUnitsBySide(UnitSide side) const;
    Units GetUnitsByGroup(UnitGroup group) const;  // side after side
    Units GetOrderedUnits(UnitSide side) const;    // units that can be seen, each large one once
    UnitData* GetUnitByIndex(std::uint32_t unitIndex) const;
    UnitData* GetUnitBySrl(std::uint64_t srl) const;
    // Finds a unit by its nickName, or by the name in the game data when that is empty; NUM: on any side.
    UnitData* GetUnitID2Unit(int unitId, std::string_view nickName, UnitSide side = UnitSide::NUM) const;
    Units GetUnitID2Units(int unitId) const;
    UnitData* FindUnitOnGrid(IntVector2 gridPos) const;  // the living unit there
    UnitData* GetLeaderUnit(UnitSide side) const;
    // another living unit, to stand in for that one
    UnitData* GetBackUpAliveUnit(int unitId, UnitSide side) const;
    UnitSide GetSideByUserId(std::uint64_t uid) const;  // the side on which the player's first unit joined

    // Counts of units. Those of map objects are left out, except from the total and from those who retreated.
    int GetUnitTotCount(UnitSide side) const { return static_cast<int>(GetUnitsBySide(side).size()); }
    int GetAliveUnitCnt(UnitSide side) const;
    int GetAliveUnitCnt(UnitGroup group) const;
    int GetDeadUnitCnt(UnitSide side) const;
    int GetAvailableUnitCnt(UnitSide side) const;  // living units that can be seen
    int GetRetreatUnitCnt(UnitSide side) const;
    int GetActionNoCompletedUnitCnt(UnitSide side) const;
    int CountUnitsByUnitType(UnitSide side, EnumData::unitType type) const;
    // Counts of the opposed sides' units, for the computer's choices.
    int CompareOppositeUnitType(UnitSide side) const;  // warriors less strategists
    int CountOppositeNoAtkUnits(UnitSide side) const;
    int CountOppositeNoArtUnits(UnitSide side) const;
    // Whether no unit of the side has anything left to do. Where units take turns one by one, only the one in
    // turn counts.
    bool GetTurnCompleted(UnitSide side) const;

    // Plunder of the enemy's stores: GetPlunder is what is still there, GetPlunderPct the percentage that the
    // player has taken.
    int GetPlunder(EnumData::TownBuildingType store) const;
    int GetPlunderPct(EnumData::TownBuildingType store) const;

    // Raised when a unit has acted, or can act again.
    engine::Event<UnitData&, EnumData::UnitActionChangeReason> onActionChanged;

    void OnEndTurn();
    void InvalidateAllUnitStats();  // many stats depend on who stands around the unit
    // Passives that auras give to units that they reach only now, to be shown.
    std::vector<UnitData::SpActionPointer> UpdateAllSongAura();
    void RefreshAllUnitAnimation();
    void SetUnitConditionEffects(bool shown);

private:
    template <class Matches>
    int Count(UnitSide side, const Matches& matches) const;

    std::vector<std::unique_ptr<UnitData>> m_owned;
    Units m_units;
    std::array<Units, 4> m_side2Units;
    std::unordered_map<std::uint64_t, UnitData*> m_srl2Unit;
    std::unordered_map<std::uint64_t, UnitSide> m_uid2Side;
    std::vector<UnitData*> m_index2Unit;  // by unitIndex, from 1 on; none for a unit that is gone
};

// The player id of the player's own troop in the arena.
inline constexpr std::uint64_t ownArenaTroop = 5;

// Orders for battles where units take turns one by one: the quickest first, and among equals the left
// player's.
bool ByAgi(const UnitData& a, const UnitData& b);
bool ByAgiArenaMode(const UnitData& a, const UnitData& b);
