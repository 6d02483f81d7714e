// Passives that change a number on its way through a rule. A row tells how a passive answers the hooks of
// SpActionBase; hooks that the row doesn't name leave the number as it is.
//
//     const PassiveRows chances{
//         {SURELY_ATK, {.own = Always<100>}},
//         {ATK_HIT_ASS, {.value = [](Asked q) { return std::min(q.x + q.v() * q.x / 100, 100.f); }}},
//     };
//
// Replays need results that are equal to the last bit, so a formula must keep its order of operations. Each
// use of t() can draw.
#pragma once

#include "core/client_const.h"
#include "core/enums/skills.h"
#include "player/units/sp_action_base.h"

struct Skill;

// The passive that is asked, and the arguments of its hook.
struct Asked {
    const SpActionBase& passive;
    float x = 0;  // the number to change, when it is a float
    int n = 0;    // the number to change, when it is whole
    bool isSimulate = false;
    int skillId = 0;
    UnitData* other = nullptr;  // the unit that the hook names
    bool foretellsAll = false;  // the same as in PassiveRow

    float v() const { return static_cast<float>(passive.spActionValue()); }
    // The total value of the passive and of those that share its behaviour. It marks the passive's own unit,
    // or toMark, as one for which they were at work.
    float t() const { return t(passive.unitData()); }
    float t(UnitData* toMark) const {
        return static_cast<float>(isSimulate && foretellsAll
                                      ? passive.GetExpectedSpActionValue()
                                      : passive.GetTotalSpActionValue(isSimulate, {&toMark, 1}));
    }
    const UserUnit& hero() const { return passive.userUnit(); }

    const Skill* skill() const;  // none for an unknown skill
    bool IsSkillOf(std::initializer_list<EnumData::SkillTypes> types) const;
    bool IsAgainstEnemies() const;  // whether the skill is meant for enemies
};

struct PassiveRow {
    using Number = float (*)(Asked);
    using Whole = int (*)(Asked);

    Number value = nullptr;          // OnGetCalculatedFloat
    Number bySkill = nullptr;        // OnGetCalculatedFloatBySkillID
    Number bySkillVersus = nullptr;  // the same with a target; always as with foretellsAll
    Number versus = nullptr;         // OnGetCalculatedFloatByUnitData
    Number hitRatio = nullptr;       // OnGetCalculatedHitRatio; always as with foretellsAll
    Number attackDamage = nullptr;   // OnGetCalculatedAttackDamage
    Whole whole = nullptr;           // OnGetCalculatedInt
    Whole result = nullptr;          // OnGetCalculatedResult
    Whole own = nullptr;             // OnGetStaticValue and OnGetStaticFloat, which get no number
    bool foretellsAll = false;       // simulated calls count passives that borrow the behaviour, too
};

struct PassiveRows {
    PassiveRows(std::initializer_list<std::pair<EnumData::spAction, PassiveRow>> rows);
};

// ---- Formulas that many passives share

template <int number>
int Always(Asked) {
    return number;
}
// Most passives leave the chances of blows and of skills within these limits, in percent.
static_assert(ClientConst::minHitRatio == ClientConst::minSkillRatio &&
              ClientConst::maxHitRatio == ClientConst::maxSkillRatio);
inline constexpr float leastRate = ClientConst::minHitRatio, greatestRate = ClientConst::maxHitRatio;
inline float WithinLimits(float rate) { return std::clamp(rate, leastRate, greatestRate); }
// Plus adds the passive's value to the number, More adds it as a percentage. PlusTotal and MoreTotal do the
// same with the total.
inline float Plus(Asked q) { return q.v() + q.x; }
inline float PlusTotal(Asked q) { return q.t() + q.x; }
inline float More(Asked q) { return (q.v() + 100) * q.x / 100; }
inline float MoreTotal(Asked q) { return (q.t() + 100) * q.x / 100; }
inline float PlusPart(Asked q) { return q.t() * q.x / 100 + q.x; }  // differs from MoreTotal in the last bit
inline float PlusOwnPart(Asked q) { return q.v() * q.x / 100 + q.x; }
inline float LessOwnPart(Asked q) { return q.x - q.v() * q.x / 100; }
inline float LessPart(Asked q) { return q.x - q.t() * q.x / 100; }

// Where applies the formula only if isIt is true.
template <bool (*isIt)(Asked), PassiveRow::Number formula>
float Where(Asked q) {
    return isIt(q) ? formula(q) : q.x;
}
// Shoots: the passive's hero strikes from afar. IsShot: the other unit does.
bool Shoots(Asked q);
inline bool Fences(Asked q) { return !Shoots(q); }
bool IsShot(Asked q);
inline bool IsFenced(Asked q) { return !IsShot(q); }
bool DoesDamage(Asked q);  // whether the skill is of a kind that does damage
template <EnumData::SkillTypes... types>
bool IsSkillOf(Asked q) {
    return q.IsSkillOf({types...});
}
