// The numbers of a normal attack: how likely a blow lands, is a great one, or is followed by a second; and
// how hard it hits. Rates are in percent and can lie below 0 or above 100.
//
// A simulated question, for a preview or the computer's choice, leaves the battle's random list alone.
#pragma once

#include <optional>

#include "core/enums/battle.h"
#include "core/enums/sides.h"

class AttackProcess;
class UnitData;
class UserUnit;

namespace UnitCommonFunc {

// One blow against one unit.
struct Blow {
    UnitData& attacker;
    UnitData& defender;
    EnumData::AttackType type = EnumData::AttackType::normalAttack;
    EnumData::AttackType startType =
        EnumData::AttackType::normalAttack;  // of the one that opened the exchange
    int attackCount = 0;                     // 1: the second one in a row
    const UnitData* baseTarget = nullptr;    // whom the attack is aimed at, when it is another
    bool isCritical = false;
    bool isSimulate = false;
    bool ignoresCriticalDefense = false, ignoresIndirectDefense = false;  // a shot that goes through
    bool ignoresSurelyHit = false;  // asks what the chance would be without passive 017
    bool isAddEffectGrids = false;  // struck in passing (passive 570)

    bool isBaseTarget() const { return !baseTarget || baseTarget == &defender; }
};

// ---- Whether it lands

float GetAttackSuccessRate(const Blow& blow);
// What decides it outright: the defender's conditions, passives, and of the unit that is struck back at
// whether it moved first. None: nothing does. Without an attack process some passives have no say.
std::optional<float> GetAtkSuccessRateByCondition(const UnitData& defender);
std::optional<float> GetAtkSuccessRateBySP(const Blow& blow, AttackProcess* attackProcess);
std::optional<float> GetAtkSuccessRateByBaseTargetSP(const UnitData& baseTarget, EnumData::AttackType type,
                                                     bool isTargetFirstMover);
float GetBasicAtkSuccessRate(const UnitData& attacker, const UnitData& defender);  // from their agility
// What somebody gains who has taken back actions in this turn.
float GetUndoActionAttackSuccessRate(float attackSuccessRate, Zorvik::UnitSide attackUnitSide,
                                     int skillId = 0);

float GetCriticalSuccessRate(const UnitData& attacker, const UnitData& defender);
float GetDoubleAttackRate(const UnitData& attacker, const UnitData& defender, EnumData::AttackType type);

// ---- How hard it hits, before anything takes a part of it. At least 1, but for facilities.

int GetRawAttackDamage(const Blow& blow);
// Less for a further blow, unless the attacker is much quicker.
float GetAddAtkDamage(const UnitData& attacker, const UnitData& defender, float damage);

// Those of skills have these in common.
int GetJobRelation(const UserUnit& attacker, const UserUnit& defender);   // percent, by their classes
float GetLuckFactor(const UnitData& attacker, const UnitData& defender);  // of a critical hit
float Spread(float damage, int random);  // by a draw below the mode's randDmg

}  // namespace UnitCommonFunc
