// A normal attack carried out: who is struck, how often, and all that comes of it. Everything has happened
// when CaculateAttackProcess returns; a show only follows it. Battles are replayed from their random lists,
// so the order in which chances are drawn must not change.
#pragma once

#include <memory>

#include "battle/rules/attack_result.h"

namespace UnitCommonFunc {

// A first mover strikes before it would be its turn to.
std::unique_ptr<AttackProcess> CaculateAttackProcess(UnitData& attacker, UnitData& baseTarget,
                                                     EnumData::AttackType attackType,
                                                     EnumData::AttackType startAttackType,
                                                     bool isTargetFirstMover);

// A blow that has landed. GenerateAttackDamageEffect works out how much of its damage reaches the target's
// hit points, after all that can take it instead.
struct LandedBlow {
    UnitData& attacker;
    UnitData& target;
    ResultPerUnit& result;
    Attack& attack;
    int rawDamage;
    bool isBaseTarget;
    EnumData::AttackType attackType = EnumData::AttackType::normalAttack;
    bool isLast = true;             // the last blow of those dealt in a row
    bool isAddEffectGrids = false;  // the target is struck in passing
};
void GenerateAttackDamageEffect(const LandedBlow& blow);
// Every other effect of a landed blow: what passives of both sides add, who is moved where, what is stolen
// and thrown back.
void GenerateAttackDamagePostEffect(const LandedBlow& blow);

}  // namespace UnitCommonFunc
