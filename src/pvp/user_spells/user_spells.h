// Spells that players cast over a whole battle: at whom they may be aimed, and what they do.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/enums/sides.h"

struct UserSpell;

// Whom a spell is aimed at, one unit after the other. The player picks them by taps; what comes from others
// has to keep to the same rules.
class SpellAim {
public:
    using UnitSide = Zorvik::UnitSide;

    SpellAim(const UserSpell& spell, UnitSide caster);
    const UserSpell& spell;
    const UnitSide caster;

    bool isComplete() const;
    bool Accepts(const UnitData& unit) const;  // as the next one
    void Add(UnitData& unit);
    const std::vector<UnitData*>& picked() const { return m_picked; }
    // A spell that nobody aims reaches everybody whom it is meant for.
    std::vector<UnitData*> targets() const;

private:
    UnitSide SideOf(std::size_t stage) const;  // NUM: any

    std::vector<UnitData*> m_picked;
    std::size_t m_stage = 0;
};

// What it does is done, and is still to be shown.
std::vector<EffectBase::Pointer> CastUserSpell(const UserSpell& spell, const std::vector<UnitData*>& targets);
