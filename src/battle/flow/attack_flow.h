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

    // parent: the attack that has brought this one about. The constructor draws who steps in for the target.
    AttackFlow(UnitData& attacker, UnitData& target, AttackType type, bool isPincer,
               AttackFlow* parent = nullptr);

    // Completes the attacker's action, unless the attack has a parent. The flow must outlive the routine.
    engine::Routine Run();

private:
    void ExchangeSides() { std::swap(m_attacker, m_target); }
    bool StrikesFirst() const;
    engine::Routine StrikeAndGoOn(AttackType type);
    engine::Routine Strike(UnitData* attacker, UnitData* target, AttackType type);

    // Further attacks after the exchange
    engine::Routine PostAttack();
    engine::Routine StrikeAllOthers();
    engine::Routine Support(Units supporters, Units pincers);
    engine::Routine Pincer(Units partners);
    engine::Routine Follow(UnitData* attacker, UnitData* target, AttackType type, float delay);
    Units GetPincerUnits() const;
    Units GetSupportAtkUnits() const;
    bool IsAnybodyLeft() const;

    UnitData* const m_orderedUnit;
    UnitData *m_attacker, *m_target;          // the units of the current blow
    UnitData *m_realAttacker, *m_realTarget;  // the units of the first blow
    UnitData* m_protected = nullptr;          // the unit for which the target has stepped in
    bool m_isGuarded = false;
    AttackType m_startType;
    const bool m_isPincer;
    AttackFlow* const m_parent;
    std::vector<const UnitData*> m_struck;  // units at which blows were aimed; only the first flow keeps them
    std::vector<const UnitData*>& Struck() { return m_parent ? m_parent->Struck() : m_struck; }
};
