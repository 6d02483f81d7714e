// The field of a competition closes in: archers shoot into two areas at its edges, which grow towards the
// middle. They wound the units there, but kill none.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/int_vector2.h"
#include "core/singleton.h"

namespace Battle {

class ArrowRain : public SceneSingleton<ArrowRain> {
public:
    struct Stage {
        int turn = 0;  // the first turn of the stage, as the player counts: the battle begins with turn 1
        std::array<IntRect, 2> areas{};  // at the left and the right edge of the map
        int damage = 0, mpDamage = 0;    // percent of the unit's full points
    };
    // Event scripts tell a stage for each turn. Shorter lists go on with their last entry.
    void SetArrowRain(const std::vector<int>& turns, const std::vector<IntRect>& leftAreas,
                      const std::vector<IntRect>& rightAreas, const std::vector<int>& damages,
                      const std::vector<int>& mpDamages);

    bool finished() const { return m_stages.empty(); }  // no arrow rain is set, or the battle is over
    const Stage& stage() const;
    bool IsTurnChanged() const;    // the rain of this turn hasn't been dealt with yet
    bool IsArrowRainTurn() const;  // archers shoot, and this turn's rain is still due
    bool IsStarted() const;

    // A turn brings Strike for the arrows on the left, Strike for those on the right, then Advance, by which
    // the areas may grow, a turn before they are shot at. SkipTurn ends it.
    struct Hit {
        UnitData& unit;
        std::vector<EffectBase::Pointer> effects;  // applied, still to be shown
    };
    std::vector<Hit> Strike(std::size_t side);
    bool Advance();
    void SkipTurn(int turn) { m_prevTurn = turn; }
    void DoOnlyDamage();  // does all that the turn brings without showing it

    bool doingArrowRain = false;  // the rain is being shown

private:
    void OnBattleEnd() { m_stages.clear(); }

    std::vector<Stage> m_stages;
    std::size_t m_current = 0;
    int m_prevTurn = -1;
};

}  // namespace Battle
