// Finds everything that a unit could do in its turn, the best first. No frame passes during a search, and
// nothing is drawn from the battle's random list.
//
// One search serves all units, one after the other: its results stay until the next one.
#pragma once

#include <span>

#include "battle/ai/scorer.h"
#include "battle/field/quick_path_finder_context.h"

namespace nAI {

class ActionSearch {
public:
    // Another unit wants this unit's tile, and would gain so many points by getting it.
    struct Offer {
        IntVector2 gridPos;
        float points;
    };
    void FindBestAction(UnitData& unit, Offer offer = Offer{{}, 0}, bool hasMoved = false);
    // Finds whom the player's own unit should aim at with its attack or with that skill. If there are
    // targets, only they count.
    void FindBestVipAttackAction(UnitData& unit, Action::ActionType type, int skillId,
                                 std::span<UnitData* const> targets = {}, bool hasMoved = false);

    std::span<const Action> actions() const { return {m_actions.data(), m_count}; }
    const Action* bestAction() const { return m_count > 0 ? &m_actions[0] : nullptr; }
    // The best action from another tile than the first choice's. It can be the same action.
    struct Alternative {
        const Action* action;
        const TileNode* tile;
        float score;
    };
    std::optional<Alternative> GetSecondaryAction() const;
    float yieldPoint() const;  // how much better the best action is than the alternative

    void RejectPosition(IntVector2 gridPos);  // drops this tile from all actions
    void RejectBestAction();

    static inline bool useItem = true;  // whether the computer uses the player's items

private:
    void Prepare(UnitData& unit, Parts parts, bool hasMoved = false);
    Scorer::Ways FindWays() const;
    void ListUpActions();
    void ListUpMoves();
    template <class Accepts>
    void ListUpAttacks(const Accepts& accepts);
    void ListUpSkills();
    template <class Accepts>
    void ListUpSkill(int skillId, const Accepts& accepts);
    void ListUpNonTargetSkill(int skillId);
    void ListUpItems();
    void ComputeActions();

    Action& Add(Action::ActionType type, int id, UnitData* target);
    void DropIfNowhere();
    void AddWithAllTiles(Action::ActionType type, int id, UnitData* target);
    void AddOnTheSpot(int skillId);
    template <class Accepts>
    void AddByReach(Action::ActionType type, int id, int rangeType, const Accepts& accepts);
    bool CanActFrom(const TileNode& node) const;
    bool IsWorthBreaking(const UnitData& gate) const;
    void DropActionsWithoutTiles();
    void Sort();

    UnitData* m_unit = nullptr;
    const UnitData* m_pivot = nullptr;  // the unit around which this one has to stay
    Parts m_parts;
    Scorer::Ways m_ways;
    QuickPathFinderContext m_context;
    Scorer m_scorer;
    std::vector<Action> m_actions;  // actions beyond m_count keep their memory for the next search
    std::size_t m_count = 0;
};

// Whether the tile has a unit that won't go away in this turn.
bool IsBlocking(const TileNode& node, const UnitData& unit);

}  // namespace nAI
