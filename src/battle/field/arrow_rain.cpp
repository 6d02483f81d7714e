/*
 * Strikes the units in two areas of the battlefield for a percentage of their points, in stages
 * that begin at given turns. SetArrowRain fills the stages; an empty list means no rain, which is
 * also how the end of the battle switches it off. Strike applies its effects at once and hands
 * them back for display. SkipTurn notes the turn as dealt with, and IsTurnChanged compares that
 * note with the running turn, so callers that ask first don't strike twice.
 */
#include "battle/field/arrow_rain.h"

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_integer.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/units/unit_data.h"
#include "core/rounding.h"
#include "pvp/competition/competition_manager.h"

using EnumData::UnitResType;

namespace Battle {

// For a list of 10 and 20, index 3 gives 20; an empty list gives a default value.
template <class T>
static T EntryOf(const std::vector<T>& list, std::size_t index) {
    return list.empty() ? T() : list[std::min(index, list.size() - 1)];
}

void ArrowRain::SetArrowRain(const std::vector<int>& turns, const std::vector<IntRect>& leftAreas,
                             const std::vector<IntRect>& rightAreas, const std::vector<int>& damages,
                             const std::vector<int>& mpDamages) {
    m_stages.clear();
    for (std::size_t i = 0; i < turns.size(); ++i)
        m_stages.push_back({turns[i],
                            {EntryOf(leftAreas, i), EntryOf(rightAreas, i)},
                            EntryOf(damages, i),
                            EntryOf(mpDamages, i)});
    engine::Event<>& end = Turns().OnBattleEnd;
    // Taking the handler off first keeps it from being added twice when the rain is set again.
    end.Remove({this, &ArrowRain::OnBattleEnd});
    end.Add({this, &ArrowRain::OnBattleEnd});
}

const ArrowRain::Stage& ArrowRain::stage() const {
    static const Stage none;
    return finished() ? none : m_stages[std::min(m_current, m_stages.size() - 1)];
}
bool ArrowRain::IsTurnChanged() const { return !finished() && runningBattle.currentTurn != m_prevTurn; }
// currentTurn starts at 0 and stages count from 1: a first stage of turn 3 begins at currentTurn
// 2.
bool ArrowRain::IsStarted() const { return !finished() && runningBattle.currentTurn + 1 >= m_stages[0].turn; }
bool ArrowRain::IsArrowRainTurn() const { return IsTurnChanged() && IsStarted(); }

std::vector<ArrowRain::Hit> ArrowRain::Strike(std::size_t side) {
    const IntRect& area = stage().areas.at(side);
    std::vector<Hit> hits;
    for (UnitData* const unit : UnitTurns().unitTurnOrder) {
        const IntVector2 at = unit->gridPos() - area.position();
        if (unit->IsDead() || at.x < 0 || at.y < 0 || at.x >= area.width || at.y >= area.height) continue;
        const UserUnit& hero = unit->userUnit();
        const auto part = [&](UnitResType type, int percent) {
            return RoundToInt(static_cast<float>(percent * hero.maxRes()[type]) * 0.01f);
        };
        const int hp = hero.res()[UnitResType::HP], mp = hero.res()[UnitResType::MP];
        // The loss is at least 1, but 1 point stays, so a unit with 1 loses nothing. With 1000
        // full points, 30 percent and 200 left, the part is 300 and the unit drops to 1.
        const int hpLeft = std::max(1, hp - std::max(1, part(UnitResType::HP, stage().damage)));
        const int mpLeft = hero.resourceType() == ToInt(UnitResType::MP)
                               ? std::max(0, mp - std::max(0, part(UnitResType::MP, stage().mpDamage)))
                               : mp;
        Hit& hit = hits.emplace_back(*unit);
        if (unit->unitSide() == Zorvik::UnitSide::OWN)
            ++Competition()
                  .achievementValues[EnumData::AchievementCheckType::COMPETITION_ARROWRAIN_NO_DAMAGE];
        const auto apply = [&](EffectBase::Pointer effect) {
            effect->Apply();
            hit.effects.push_back(std::move(effect));
        };
        apply(std::make_shared<EffectHP>(nullptr, *unit, *unit, hpLeft - hp,
                                         EffectHP::Kind{.isCritical = true, .isArtificeAttack = true}));
        if (mpLeft != mp) apply(std::make_shared<EffectMP>(*unit, *unit, mpLeft - mp));
        apply(std::make_shared<EffectCondition>(*unit, *unit, EnumData::Conditions::DEADLY_WOUND));
    }
    return hits;
}

bool ArrowRain::Advance() {
    // The next stage takes over one turn early. If it is due at turn 5, that happens at
    // currentTurn 3, the player's turn 4, once that turn's arrows have hit the old areas. Writing
    // m_current + 1 also keeps an empty list from underflowing.
    if (m_current + 1 >= m_stages.size() || runningBattle.currentTurn + 1 < m_stages[m_current + 1].turn - 1)
        return false;
    ++m_current;
    return true;
}

void ArrowRain::DoOnlyDamage() {
    if (IsArrowRainTurn())
        for (const std::size_t side : {0, 1}) Strike(side);
    Advance();
    // This comes last, because IsArrowRainTurn is false for the turn from here on.
    SkipTurn(runningBattle.currentTurn);
}

}  // namespace Battle
