// Passives that change a number on its way through a rule: a row for each tells how it answers the hooks of
// SpActionBase. Hooks that it doesn't name leave the number as it is.
//
//     const PassiveRows chances{
//         {SURELY_ATK, {.own = Always<100>}},
//         {ATK_HIT_ASS, {.value = [](Asked q) { return std::min(q.x + q.v() * q.x / 100, 100.f); }}},
//     };
//
// Replays rest on every bit: a formula keeps the order in which it works. Each use of t() can draw.
#pragma once

#include "core/enums/skills.h"
#include "player/units/sp_action_base.h"

struct Skill;

// What a rule asks, and of whom.
struct Asked {
    const SpActionBase& passive;
    float x = 0;  // the number …
    int n = 0;    // … or this one, when it is whole
    bool isSimulate = false;
    int skillId = 0;
    UnitData* other = nullptr;  // whom the hook names
    bool foretellsAll = false;  // PassiveRow's

    float v() const { return static_cast<float>(passive.spActionValue()); }
    // With those that share its behaviour. They mark the passive's own unit, or whom one names.
    float t() const { return t(passive.unitData()); }
    float t(UnitData* toMark) const {
        return static_cast<float>(isSimulate && foretellsAll
                                      ? passive.GetExpectedSpActionValue()
                                      : passive.GetTotalSpActionValue(isSimulate, {&toMark, 1}));
    }
    const UserUnit& hero() const { return passive.userUnit(); }

    const Skill* skill() const;  // none for one that nobody knows
    bool IsSkillOf(std::initializer_list<EnumData::SkillTypes> types) const;
    bool IsAgainstEnemies() const;  // whom the skill is meant for
};

struct PassiveRow {
    using Number = float (*)(Asked);
    using Whole = int (*)(Asked);

    Number value = nullptr;          // OnGetCalculatedFloat
    Number bySkill = nullptr;        // … BySkillID
    Number bySkillVersus = nullptr;  // … and the unit that it is used on
    Number versus = nullptr;         // … ByUnitData
    Number hitRatio = nullptr;       // OnGetCalculatedHitRatio; always foretells all
    Number attackDamage = nullptr;   // OnGetCalculatedAttackDamage
    Whole whole = nullptr;           // OnGetCalculatedInt
    Whole result = nullptr;          // OnGetCalculatedResult
    Whole own = nullptr;             // OnGetStaticValue and OnGetStaticFloat, which are given nothing
    bool foretellsAll = false;       // simulated questions count those that borrow its behaviour, too
};

struct PassiveRows {
    PassiveRows(std::initializer_list<std::pair<EnumData::spAction, PassiveRow>> rows);
};

// ---- Formulas that many share

template <int number>
int Always(Asked) {
    return number;
}
// Its value, or its total, is added, or is a percentage that comes on top.
inline float Plus(Asked q) { return q.v() + q.x; }
inline float PlusTotal(Asked q) { return q.t() + q.x; }
inline float More(Asked q) { return (q.v() + 100) * q.x / 100; }
inline float MoreTotal(Asked q) { return (q.t() + 100) * q.x / 100; }
inline float PlusPart(Asked q) { return q.t() * q.x / 100 + q.x; }  // MoreTotal, but for the last bit
inline float PlusOwnPart(Asked q) { return q.v() * q.x / 100 + q.x; }
inline float LessOwnPart(Asked q) { return q.x - q.v() * q.x / 100; }
inline float LessPart(Asked q) { return q.x - q.t() * q.x / 100; }

// Only where a question about it is answered with yes.
template <bool (*isIt)(Asked), PassiveRow::Number formula>
float Where(Asked q) {
    return isIt(q) ? formula(q) : q.x;
}
// Whether its hero, or the other, strikes from afar.
bool Shoots(Asked q);
inline bool Fences(Asked q) { return !Shoots(q); }
bool IsShot(Asked q);
inline bool IsFenced(Asked q) { return !IsShot(q); }
bool DoesDamage(Asked q);  // the skill, whether it hits or not
template <EnumData::SkillTypes... types>
bool IsSkillOf(Asked q) {
    return q.IsSkillOf({types...});
}
