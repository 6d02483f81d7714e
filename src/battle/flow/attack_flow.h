// An attack, from the order to its last consequence: who steps in for the target, who strikes first and who
// strikes back, who goes on to others, and who joins in. Each exchange of blows has happened before it is
// shown.
#pragma once

#include "battle/units/unit_data.h"
#include "core/enums/battle.h"
#include "engine/objects/routine.h"

class AttackFlow {
public:
    using AttackType = EnumData::AttackType;
    using Units = std::vector<UnitData*>;

    // One that another attack brings about belongs to that. Draws who steps in.
    AttackFlow(UnitData& attacker, UnitData& target, AttackType type, bool isPincer,
               AttackFlow* parent = nullptr);

    // The unit's action is over with it, but for one that belongs to another. The flow must outlive it.
    engine::Routine Run();

private:
    void ExchangeSides() { std::swap(m_attacker, m_target); }
    bool StrikesFirst() const;
    engine::Routine StrikeAndGoOn(AttackType type);
    engine::Routine Strike(UnitData* attacker, UnitData* target, AttackType type);

    // What follows
    engine::Routine PostAttack();
    engine::Routine StrikeAllOthers();
    engine::Routine Support(Units supporters, Units pincers);
    engine::Routine Pincer(Units partners);
    engine::Routine Follow(UnitData* attacker, UnitData* target, AttackType type, float delay);
    Units GetPincerUnits() const;
    Units GetSupportAtkUnits() const;
    bool IsAnybodyLeft() const;

    UnitData* const m_orderedUnit;
    UnitData *m_attacker, *m_target;          // who strikes whom now
    UnitData *m_realAttacker, *m_realTarget;  // … and at first
    UnitData* m_protected = nullptr;          // for whom somebody has stepped in
    bool m_isGuarded = false;
    AttackType m_startType;
    const bool m_isPincer;
    AttackFlow* const m_parent;
    std::vector<const UnitData*> m_struck;  // those at whom blows were aimed; the first flow keeps them
    std::vector<const UnitData*>& Struck() { return m_parent ? m_parent->Struck() : m_struck; }
};
