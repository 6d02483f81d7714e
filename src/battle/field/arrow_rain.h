// The field of a competition closes in: archers shoot into two areas at its edges, which grow towards the
// middle. They wound whoever stands there, and kill nobody.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/int_vector2.h"
#include "core/singleton.h"

namespace Battle {

class ArrowRain : public SceneSingleton<ArrowRain> {
public:
    struct Stage {
        int turn = 0;                    // from which it holds, as the player counts: the first turn is 1
        std::array<IntRect, 2> areas{};  // against the left and the right edge of the map
        int damage = 0, mpDamage = 0;    // percent of all that a unit can have
    };
    // As event scripts tell them: a stage for each turn. Lists that are shorter go on with their last entry.
    void SetArrowRain(const std::vector<int>& turns, const std::vector<IntRect>& leftAreas,
                      const std::vector<IntRect>& rightAreas, const std::vector<int>& damages,
                      const std::vector<int>& mpDamages);

    bool finished() const { return m_stages.empty(); }  // there is none, or the battle is over
    const Stage& stage() const;
    bool IsTurnChanged() const;    // it has not been seen to in this turn
    bool IsArrowRainTurn() const;  // … and they shoot
    bool IsStarted() const;
    bool IsLastTurn(int turn) const { return finished() || turn >= m_stages.back().turn; }

    // What a turn brings: the arrows on the left, those on the right, then the areas grow, if they do, a turn
    // before they are shot at. SkipTurn ends it.
    struct Hit {
        UnitData& unit;
        std::vector<EffectBase::Pointer> effects;  // applied, still to be shown
    };
    std::vector<Hit> Strike(std::size_t side);
    bool Advance();
    void SkipTurn(int turn) { m_prevTurn = turn; }
    void DoOnlyDamage();  // all of it, for a battle that is gone through again

    bool doingArrowRain = false;  // it is being shown

private:
    void OnBattleEnd() { m_stages.clear(); }

    std::vector<Stage> m_stages;
    std::size_t m_current = 0;
    int m_prevTurn = -1;
};

}  // namespace Battle
