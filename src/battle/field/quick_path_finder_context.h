// Where a unit can go, and by which way: a search over the whole map that is kept until the next one.
//
//     context.Init(unit);
//     context.BuildFindingArea();
//     for (const IntVector2 step : context.FindTileNodePath(goal)) …
//
// The computer's players search for every unit that they weigh, so a context that has searched once asks for
// no more memory. Keep one for as long as there are questions.
#pragma once

#include <vector>

#include "core/int_vector2.h"

class UnitData;

// A tile, as the search has found it.
struct TileNode {
    static constexpr int impassable = 255;    // this cost and any above it bar a tile
    static constexpr int unreachable = -255;  // the move power of a tile that isn't reached

    IntVector2 gridPos;
    UnitData* unitData = nullptr;  // the unit that stands in the way
    int tileCost = 0;              // the cost of entering the tile
    int pdTileCost = 0;            // the cost without units, zones of control and passives
    int movePower = unreachable;   // the most move power that can be left on arriving
    // what would be left if a tile that ends the move took no more than its plain cost
    int ignoreZocMovePower = 0;
    bool isCandidate = false;  // no more steps away than the unit can move
    bool isEnemy = false;      // a unit that blocks the way stands here
    bool isOpenState = false;  // the search has yet to go on from here

    bool isMovableTile() const { return movePower >= 0 && !unitData; }
};

class QuickPathFinderContext {
public:
    // movePower: how far to search; below 0 as far as the unit can go. eventMove: the unit goes even where it
    // is held fast.
    void Init(UnitData& unit, int movePower = -1, bool eventMove = false);
    int moveDistance() const { return m_moveDistance; }

    void BuildFindingArea(bool ignoreUnitExist = false, bool ignoreZoc = false);
    void BuildScenarioFindingArea();  // for the map of a story scene

    // The node is valid until the next search. None off the map.
    const TileNode* GetTileNode(IntVector2 gridPos) const;
    const std::vector<TileNode>& nodes() const { return m_nodes; }  // row after row

    // The way from the tile after the unit's own to the goal. Empty when the unit can't stop there.
    std::vector<IntVector2> FindTileNodePath(IntVector2 goal) const;

private:
    struct TypeCost {
        int plain;    // the cost in the game data
        int free;     // the cost for this unit
        int blocked;  // the cost where the rest of a large unit has no room
    };

    TileNode* Node(IntVector2 gridPos) { return const_cast<TileNode*>(GetTileNode(gridPos)); }
    template <class CostOf>
    void SetNodes(const CostOf& costOf);
    void GatherTypeCosts();
    bool HasRoom(IntVector2 gridPos) const;
    void PlaceUnits();
    void ApplyZoc();
    void CalculateCost();
    static bool Enter(const TileNode& from, TileNode& to);
    static int PowerLeft(const TileNode& from, const TileNode& to);

    UnitData* m_unit = nullptr;
    IntVector2 m_unitPos, m_dimension;
    int m_moveDistance = 0;
    std::vector<TileNode> m_nodes;
    std::vector<TileNode*> m_openList;  // a ring, in which no node waits twice
    std::vector<TileNode*> m_enemies;
    std::vector<TypeCost> m_typeCosts;  // in the order of the map's tile types
    std::vector<char> m_isTaken;        // tiles on which others stand, for a large unit
};
