// Everything that a unit could do in its turn, the best first. No frame passes while it is worked out, and
// nothing is drawn from the battle's random list.
//
// One search serves all units, one after the other: what it has found stays until the next one.
#pragma once

#include <span>

#include "battle/ai/scorer.h"
#include "battle/field/quick_path_finder_context.h"

namespace nAI {

class ActionSearch {
public:
    // Somebody wants the unit's tile: so much would it gain by leaving it to them.
    struct Offer {
        IntVector2 gridPos;
        float points;
    };
    void FindBestAction(UnitData& unit, Offer offer = Offer{{}, 0}, bool hasMoved = false);
    // For the player's own unit, with its attack or that skill: whom it should aim at. Only among the
    // targets, when there are any.
    void FindBestVipAttackAction(UnitData& unit, Action::ActionType type, int skillId,
                                 std::span<UnitData* const> targets = {}, bool hasMoved = false);

    std::span<const Action> actions() const { return {m_actions.data(), m_count}; }
    const Action* bestAction() const { return m_count > 0 ? &m_actions[0] : nullptr; }
    // The best that can be done from another tile than the best action's: perhaps that same action.
    struct Alternative {
        const Action* action;
        const TileNode* tile;
        float score;
    };
    std::optional<Alternative> GetSecondaryAction() const;
    float yieldPoint() const;  // how much better the best is

    void RejectPosition(IntVector2 gridPos);  // nothing can be done from there

    static inline bool useItem = true;  // the computer uses the player's items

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
    void Sort();

    UnitData* m_unit = nullptr;
    const UnitData* m_pivot = nullptr;  // around whom it has to stay
    Parts m_parts;
    QuickPathFinderContext m_context;
    Scorer m_scorer;
    std::vector<Action> m_actions;  // those beyond the count keep their memory for the next search
    std::size_t m_count = 0;
};

// Whether somebody stands there who won't go away in this turn.
bool IsBlocking(const TileNode& node, const UnitData& unit);

}  // namespace nAI
