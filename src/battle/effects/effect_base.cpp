/*
 * Runs a tree of effects through its life: applied, shown, and reverted if need be. Apply and
 * Revert walk both child lists and call _Apply and _Revert for each effect's own change, guarded
 * by m_isApplied. The show is separate and changes no state here: Animate plays the children,
 * ShowPostEffect the post effects, each waiting for one to end before the next begins.
 */
#include "battle/effects/effect_base.h"

#include "battle/effects/effect_condition.h"
#include "battle/record/battle_recorder.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "player/user_data_set.h"

void EffectBase::Apply() {
    if (m_isApplied) return;
    _Apply();
    BattleRecorder::Manager::Record(shared_from_this());
    // Applying a child can add further effects to this one. The child applies these itself.
    for (const auto* const list : {&m_effects, &m_postEffects})
        for (std::size_t i = 0, count = list->size(); i < count; ++i) (*list)[i]->Apply();
    m_isApplied = true;
}

void EffectBase::Revert() {
    if (!m_isApplied) return;
    // The children go back before the effect itself, since they were applied on top of its change.
    for (const auto* const list : {&m_effects, &m_postEffects})
        for (const Pointer& effect : *list) effect->Revert();
    _Revert();
    m_isApplied = false;
}

// The show runs on the target's figure, so that it ends when the figure is hidden.
static engine::RoutineHandle Show(EffectBase& effect) {
    UnitFigure* const figure = UnitFigure::Of(effect.targetUnitData());
    // Without an active figure the effect is passed over, together with its children, as its
    // Animate is never started.
    if (!figure || !figure->object().IsActive()) return {};
    return figure->StartRoutine(effect.Animate());
}

engine::Routine EffectBase::Animate() {
    // The loop goes by index and a count taken at the start, so that effects added during the show
    // neither upset it nor join it.
    for (std::size_t i = 0, count = m_effects.size(); i < count; ++i) co_await Show(*m_effects[i]);
}

engine::Routine EffectBase::ShowPostEffect() {
    for (std::size_t i = 0, count = m_postEffects.size(); i < count; ++i) co_await Show(*m_postEffects[i]);
}

void EffectBase::AddEffect(Pointer effect) {
    if (effect) m_effects.push_back(std::move(effect));
}
void EffectBase::AddPostEffect(Pointer effect) {
    if (effect) m_postEffects.push_back(std::move(effect));
}

EffectBase::Pointer EffectBase::PopEffectCondition() {
    const auto condition = std::ranges::find_if(m_effects, [](const Pointer& child) {
        return dynamic_cast<const EffectCondition*>(child.get()) != nullptr;
    });
    if (condition == m_effects.end()) return nullptr;
    // Looks at direct children only and takes the first match. Revert of this effect no longer
    // reaches the popped one.
    Pointer popped = std::move(*condition);
    m_effects.erase(condition);
    return popped;
}

UserData* EffectBase::GetTriggerUserData() const {
    const UnitData* const trigger = triggerUnitData();
    return trigger && trigger->isAlive() ? UserDataSet::instance().GetUserData(trigger->uid()) : nullptr;
}
