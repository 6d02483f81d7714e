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

    // Takes the unit, which joins the battle at once: it gets its index, and full points.
    UnitData& Add(std::unique_ptr<UnitData> unit);
    void RegisterUnit(UnitData& unit);
    engine::Event<UnitData&> onJoined;
    // For good: every Ref to it answers none from then on. An undone spawn registers it again instead.
    void UnregisterUnit(UnitData& unit);
    void ChangeUnitSide(UnitData& unit, UnitSide side);
    // As if those had joined first, in this order. Records go by it, so it has to come before them.
    void JoinAnew(const Units& first);

    // In the order of joining.
    const Units& allUnitData() const { return m_units; }
    const Units& GetUnitsBySide(UnitSide side) const;
    Units GetUnitsByGroup(UnitGroup group) const;  // side after side
    Units GetOrderedUnits(UnitSide side) const;    // those to be seen, each large one once
    UnitData* GetUnitByIndex(std::uint32_t unitIndex) const;
    UnitData* GetUnitBySrl(std::uint64_t srl) const;
    // By the name that it has in the battle, or else by that of its hero; NUM: of any side.
    UnitData* GetUnitID2Unit(int unitId, std::string_view nickName, UnitSide side = UnitSide::NUM) const;
    Units GetUnitID2Units(int unitId) const;
    UnitData* FindUnitOnGrid(IntVector2 gridPos) const;  // that lives
    UnitData* GetLeaderUnit(UnitSide side) const;
    UnitData* GetBackUpAliveUnit(int unitId, UnitSide side) const;  // that can stand in for that one
    UnitSide GetSideByUserId(std::uint64_t uid) const;              // on which the player's first unit joined

    // How many there are; units of map objects don't count, but for the total and for those who retreated.
    int GetUnitTotCount(UnitSide side) const { return static_cast<int>(GetUnitsBySide(side).size()); }
    int GetAliveUnitCnt(UnitSide side) const;
    int GetAliveUnitCnt(UnitGroup group) const;
    int GetDeadUnitCnt(UnitSide side) const;
    int GetAvailableUnitCnt(UnitSide side) const;  // that live and are to be seen
    int GetRetreatUnitCnt(UnitSide side) const;
    int GetActionNoCompletedUnitCnt(UnitSide side) const;
    int GetActionCompletedUnitCnt(UnitSide side) const;
    int CountUnitsByUnitType(UnitSide side, EnumData::unitType type) const;
    // Of the opposed sides, for the computer's choices.
    int CompareOppositeUnitType(UnitSide side) const;  // warriors less strategists
    int CountOppositeNoAtkUnits(UnitSide side) const;
    int CountOppositeNoArtUnits(UnitSide side) const;
    // Whether nobody of the side, or the one whose turn it is, has anything left to do.
    bool GetTurnCompleted(UnitSide side) const;

    // What the player has carried off from the enemy's stores: what is still there, and the percentage taken.
    int GetPlunder(EnumData::TownBuildingType store) const;
    int GetPlunderPct(EnumData::TownBuildingType store) const;

    // A unit has acted, or can act again.
    engine::Event<UnitData&, EnumData::UnitActionChangeReason> onActionChanged;

    void OnEndTurn();
    void InvalidateAllUnitStats();  // many go by who is around
    // What auras give to those whom they reach now, to be shown.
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
    std::vector<UnitData*> m_index2Unit;  // from index 1 on; none for one that is gone
};

// The player's id that its own troop has in the arena.
inline constexpr std::uint64_t ownArenaTroop = 5;

// Orders of units in battles where they take turns one by one: the quickest first, and of two players' the
// left one's.
bool ByAgi(const UnitData& a, const UnitData& b);
bool ByAgiArenaMode(const UnitData& a, const UnitData& b);
