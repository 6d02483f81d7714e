// An effect: one change that a unit makes to another, or to itself. Effects form trees; a tree is applied as
// a whole before anything of it is shown.
#pragma once

#include "battle/record/history_element.h"
#include "engine/objects/routine.h"

class UserData;

class EffectBase : public BattleRecorder::Action {
public:
    using Pointer = std::shared_ptr<EffectBase>;

    // By itself it only holds others together.
    EffectBase(const UnitData& trigger, const UnitData& target)
        : m_triggerUnit(&trigger), m_targetUnit(&target) {}

    // Both do nothing when it is done already. Each effect of the tree records itself: it, its children with
    // theirs, then its post effects.
    virtual void Apply();
    void Revert();

    // Shows what was applied, its children one after the other.
    virtual engine::Routine Animate();
    virtual engine::Routine ShowPostEffect();

    void AddEffect(Pointer effect);      // none is none
    void AddPostEffect(Pointer effect);  // shown after the main effect

    UnitData* triggerUnitData() const { return m_triggerUnit.unitData(); }
    UnitData* targetUnitData() const { return m_targetUnit.unitData(); }
    bool isApplied() const { return m_isApplied; }
    const std::vector<Pointer>& effects() const { return m_effects; }
    const std::vector<Pointer>& postEffects() const { return m_postEffects; }

    // Takes a condition out of what it does, so that it is shown by itself.
    Pointer PopEffectCondition();

    // This effect and all below it that are of a class.
    template <class Effect>
    void GetEffect(std::vector<Effect*>& found) {
        if (auto* const effect = dynamic_cast<Effect*>(this)) found.push_back(effect);
        for (const Pointer& child : m_effects) child->GetEffect(found);
    }
    template <class Effect>
    static std::vector<Effect*> GetEffectOf(const std::vector<Pointer>& effects) {
        std::vector<Effect*> found;
        for (const Pointer& effect : effects)
            if (effect) effect->GetEffect(found);
        return found;
    }

protected:
    EffectBase() = default;  // as a record tells it, or without units
    void SwapUnit() { std::swap(m_triggerUnit, m_targetUnit); }
    UserData* GetTriggerUserData() const;  // whose items it uses; none when the unit is gone

    BattleRecorder::UnitObject m_triggerUnit, m_targetUnit;

private:
    std::vector<Pointer> m_effects, m_postEffects;
    bool m_isApplied = false;
};
