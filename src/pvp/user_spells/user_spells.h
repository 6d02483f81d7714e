// Spells that players cast in a battle: which units they can be aimed at, and what they do.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/enums/sides.h"

struct UserSpell;

// The targets of a spell, which are picked one after the other. The player's taps and the controls of other
// clients have to follow the same rules.
class SpellAim {
public:
    using UnitSide = Zorvik::UnitSide;

    SpellAim(const UserSpell& spell, UnitSide caster);
    const UserSpell& spell;
    const UnitSide caster;

    bool isComplete() const;
    bool Accepts(const UnitData& unit) const;  // whether the unit can be the next target
    void Add(UnitData& unit);
    const std::vector<UnitData*>& picked() const { return m_picked; }
    // The picked units, or everybody on the spell's side if the spell isn't aimed.
    std::vector<UnitData*> targets() const;

private:
    UnitSide SideOf(std::size_t stage) const;  // NUM: either side

    std::vector<UnitData*> m_picked;
    std::size_t m_stage = 0;
};

// Applies a spell. The returned effects have already worked, and are still to be shown.
std::vector<EffectBase::Pointer> CastUserSpell(const UserSpell& spell, const std::vector<UnitData*>& targets);
