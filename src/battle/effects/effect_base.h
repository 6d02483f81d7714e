// An effect: one change that a unit makes to another, or to itself. Effects form trees; a tree is applied as
// a whole before anything of it is shown.
#pragma once

#include "battle/record/history_element.h"
#include "engine/objects/routine.h"

class UserData;

class EffectBase : public BattleRecorder::Action {
public:
    using Pointer = std::shared_ptr<EffectBase>;

    // A plain EffectBase only holds others together.
    EffectBase(const UnitData& trigger, const UnitData& target)
        : m_triggerUnit(&trigger), m_targetUnit(&target) {}

    // Apply and Revert do nothing when that is done already. Each effect of the tree records itself: first
    // the effect, then its children with theirs, then its post effects.
    virtual void Apply();
    void Revert();

    // Animate shows what was applied, the children one after the other.
    virtual engine::Routine Animate();
    virtual engine::Routine ShowPostEffect();

    void AddEffect(Pointer effect);      // an empty pointer is ignored
    void AddPostEffect(Pointer effect);  // shown after the main effect

    UnitData* triggerUnitData() const { return m_triggerUnit.unitData(); }
    UnitData* targetUnitData() const { return m_targetUnit.unitData(); }
    bool isApplied() const { return m_isApplied; }
    const std::vector<Pointer>& effects() const { return m_effects; }
    const std::vector<Pointer>& postEffects() const { return m_postEffects; }

    // Takes a condition out of the tree, so that it is shown by itself.
    Pointer PopEffectCondition();

    // Finds the effects of that class in the tree: this one and its children, but not post effects.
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
    EffectBase() = default;  // for effects that are read from a record, or have no units
    void SwapUnit() { std::swap(m_triggerUnit, m_targetUnit); }
    UserData* GetTriggerUserData() const;  // the player whose items are used; none when the unit is gone

    BattleRecorder::UnitObject m_triggerUnit, m_targetUnit;

private:
    std::vector<Pointer> m_effects, m_postEffects;
    bool m_isApplied = false;
};
