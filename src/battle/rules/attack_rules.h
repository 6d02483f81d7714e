// The numbers of a normal attack: how likely a blow lands, is critical, or is followed by a second; and how
// hard it hits. Rates are in percent and can lie below 0 or above 100.
//
// A simulated call, for a preview or the computer's choice, leaves the battle's random list alone.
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
        EnumData::AttackType::normalAttack;  // the type of the attack that opened the exchange
    int attackCount = 0;                     // 0 for the first blow in a row, 1 for the second
    const UnitData* baseTarget = nullptr;  // the unit that the attack is aimed at, when it isn't the defender
    bool isCritical = false;
    bool isSimulate = false;
    bool ignoresCriticalDefense = false, ignoresIndirectDefense = false;  // a shot goes through its targets
    bool ignoresSurelyHit = false;  // the chance is asked for without passive 017
    bool isAddEffectGrids = false;  // the defender is struck in passing (passive 570)

    bool isBaseTarget() const { return !baseTarget || baseTarget == &defender; }
};

// ---- Whether a blow lands

float GetAttackSuccessRate(const Blow& blow);
// Rates that decide outright whether a blow lands: by the defender's conditions, by passives, and by whether
// a unit that is struck back at moved first. None: nothing decides it. Without an attack process some
// passives are left out.
std::optional<float> GetAtkSuccessRateByCondition(const UnitData& defender);
std::optional<float> GetAtkSuccessRateBySP(const Blow& blow, AttackProcess* attackProcess);
std::optional<float> GetAtkSuccessRateByBaseTargetSP(const UnitData& baseTarget, EnumData::AttackType type,
                                                     bool isTargetFirstMover);
float GetBasicAtkSuccessRate(const UnitData& attacker, const UnitData& defender);  // by the agility of both
// The bonus to the rate for a player who has taken back actions in this turn.
float GetUndoActionAttackSuccessRate(float attackSuccessRate, Zorvik::UnitSide attackUnitSide,
                                     int skillId = 0);

float GetCriticalSuccessRate(const UnitData& attacker, const UnitData& defender);
float GetDoubleAttackRate(const UnitData& attacker, const UnitData& defender, EnumData::AttackType type);

// ---- How hard a blow hits, before others take a part of the damage. At least 1, except for facilities.

int GetRawAttackDamage(const Blow& blow);
// A further blow does less damage, unless the attacker is much quicker.
float GetAddAtkDamage(const UnitData& attacker, const UnitData& defender, float damage);

// The factors below are used for the damage of skills, too.
int GetJobRelation(const UserUnit& attacker, const UserUnit& defender);   // percent, by the classes of both
float GetLuckFactor(const UnitData& attacker, const UnitData& defender);  // the factor of a critical hit
float Spread(float damage, int random);  // random is a draw below the mode's randDmg

}  // namespace UnitCommonFunc
