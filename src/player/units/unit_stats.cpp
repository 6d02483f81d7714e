/*
 * Works out a hero's troop stats in layers: growth from general stats, class and level, the sum of
 * the reinforcement steps, and then the changes by passives, battle surroundings and conditions.
 * The functions for these changes return only the difference, and take their percentages from the
 * base they are given, not from sums reached so far. They leave the unit's stats alone, but a
 * formation passive stores its count of comrades in itself. Battle mode and weather come from the
 * running battle and not from the arguments.
 */
#include "player/units/unit_stats.h"

#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/conditions.h"
#include "data/tables/jobs.h"
#include "data/tables/skills.h"
#include "data/tables/units.h"
#include "player/units/user_unit.h"

using EnumData::Conditions;
using EnumData::spAction;
using EnumData::unitType;
using enum EnumData::UnitResType;

namespace {

// Percent, Part and Hundredths take a part of a stat: in percent with whole numbers, or as a fraction.
int Percent(int percent, int stat) { return percent * stat / 100; }
// The helpers can't be exchanged without changing results: 15 percent of 119 is 17.85, which
// Percent cuts to 17 and Hundredths rounds to 18.
int Part(float fraction, int stat) { return RoundToInt(fraction * static_cast<float>(stat)); }
int Hundredths(int product) { return RoundToInt(static_cast<float>(product) * 0.01f); }

// Computes all stats except movement.
template <class Of>
TroopStat Five(const TroopStat& base, Of of) {
    return {of(base.atk), of(base.def), of(base.inte), of(base.agi), of(base.mor), 0};
}
TroopStat FivePercent(int percent, const TroopStat& base) {
    return Five(base, [=](int stat) { return Percent(percent, stat); });
}
TroopStat FiveParts(float fraction, const TroopStat& base) {
    return Five(base, [=](int stat) { return Part(fraction, stat); });
}

}  // namespace

// ---- Level and class

float UnitCommonFunc::GetUnitStatConstValue(int generalStat) {
    using namespace ClientConst;
    // Each band includes its upper end, so 90 is still counted from 70 and gives 20 / 20 +
    // constStatA. The lowest band is (stat + 100) / 100, so 50 gives 1.5.
    const auto above = [=](int least) { return static_cast<float>(generalStat - least); };
    if (generalStat > 110) return constStatX;
    if (generalStat > 90) return above(90) / 40 + constStatS;
    if (generalStat > 70) return above(70) / 20 + constStatA;
    if (generalStat > 50) return above(50) / 10 + constStatB;
    return above(-100) / 100;
}

int UnitCommonFunc::GetUnitStatGradeIdx(const UserUnit& unit, EnumData::StatType statType) {
    constexpr int JobType::*grades[] = {&JobType::atkLv, &JobType::defLv, &JobType::intLv, &JobType::agiLv,
                                        &JobType::morLv};
    // A negative type wraps to a huge number, so one comparison bars both ends. An unknown type or
    // a missing class gives 0, which GetGrade reads as "D".
    const auto place = static_cast<std::size_t>(ToInt(statType));
    return place < std::size(grades) && unit.jobDesc() ? unit.jobDesc()->*grades[place] : 0;
}
std::string_view UnitCommonFunc::GetGrade(int idx) {
    constexpr std::string_view grades[] = {"D", "C", "B", "A", "S"};
    return idx >= 0 && idx < std::ssize(grades) ? grades[idx] : "";
}
std::string_view UnitCommonFunc::GetUnitGrade(int unitId) {
    const Unit* const unit = Rows<Unit>()[unitId];
    const int grade = unit ? unit->grade : 0;
    // Each comparison that holds moves up one letter: up to 2 is "D", 3 to 5 "C", 6 "B", 7 "A" and
    // from 8 on "S". An unknown unit counts as grade 0 and reads "D", not an empty text.
    return GetGrade((grade > 2) + (grade > 5) + (grade > 6) + (grade > 7));
}

int UnitCommonFunc::GetUnitJobId(int unitId, int jobLevel) {
    const Unit* const unit = Rows<Unit>()[unitId];
    const JobType* const jobType = unit ? Rows<JobType>()[unit->jobType] : nullptr;
    return jobType ? jobType->job.Nearest(jobLevel) : 0;
}

TroopStat Util::GetInitTroopStat(const GeneralStat& general, const JobType& jobType, int level,
                                 const GeneralStat& training) {
    // A stat of 50 has the growth value 1.5, and with class grade 2 each level brings (1.5 + 2) *
    // 0.5 = 1.75. At level 10 that makes 25 + 17.5 = 42.5, which rounds to the even 42. Start and
    // growth must be rounded together. Training is added afterwards: 103 adds 3, and 90 takes
    // nothing away.
    const auto grown = [level](int stat, int grade, int trained) {
        const float perLevel =
            (UnitCommonFunc::GetUnitStatConstValue(stat) + static_cast<float>(grade)) * 0.5f;
        return RoundToInt(static_cast<float>(stat) * 0.5f + perLevel * static_cast<float>(level)) +
               std::max(0, trained - 100);
    };
    return {
        grown(general.str, jobType.atkLv, training.str),   grown(general.cha, jobType.defLv, training.cha),
        grown(general.wis, jobType.intLv, training.wis),   grown(general.dex, jobType.agiLv, training.dex),
        grown(general.luck, jobType.morLv, training.luck), 0};
}

TroopStat Util::GetReinforcedTroopsStat(int jobType, int reinforceLevel) {
    TroopStat sum;
    const TierUp* const row = Rows<TierUp>()[jobType];
    // The length of atkUp bounds all five columns, so the others need at least as many entries.
    // Levels beyond it add nothing more, and without a row the sum stays zero.
    for (int i = 0; row && i < std::min(reinforceLevel, row->atkUp.size()); ++i) {
        const auto step = static_cast<std::size_t>(i);
        sum += {row->atkUp[step], row->defUp[step], row->intUp[step], row->agiUp[step], row->morUp[step], 0};
    }
    return sum;
}

// ---- Passives

TroopStat Util::AdjustStatBySpAction(const UserUnit& unit, const TroopStat& base) {
    enum Kind { flat, percent, twelfth };
    static constexpr struct {
        spAction id;
        int TroopStat::*stat;
        Kind kind;
    } passives[] = {
        {spAction::ASS_ATK_STAT, &TroopStat::atk, flat},
        {spAction::ASS_ATK_STAT_PCT, &TroopStat::atk, percent},
        {spAction::ASS_INT_STAT, &TroopStat::inte, flat},
        {spAction::ASS_INT_STAT_PCT, &TroopStat::inte, percent},
        {spAction::ASS_DEF_STAT, &TroopStat::def, flat},
        {spAction::ASS_DEF_STAT_PCT, &TroopStat::def, percent},
        {spAction::ASS_AGI_STAT, &TroopStat::agi, flat},
        {spAction::ASS_AGI_STAT_PCT, &TroopStat::agi, percent},
        {spAction::AGILE_OF_WILD, &TroopStat::agi, twelfth},
        {spAction::ASS_MOR_STAT, &TroopStat::mor, flat},
        {spAction::ASS_MOR_STAT_PCT, &TroopStat::mor, percent},
        {spAction::ASS_MOVE, &TroopStat::move, flat},
        {spAction::ANNIHILATION_MOVE, &TroopStat::move, flat},
        {spAction::DASH_DEF, &TroopStat::def, percent},
    };
    // Every share is taken from base and rounded by itself, so the order of the table has no
    // effect on the sum.
    TroopStat added;
    for (const auto& [id, stat, kind] : passives) {
        const SpActionBase* const passive = unit.GetOwnSpAction(id);
        if (!passive) continue;
        const int of = base.*stat;
        // The twelfth kind ignores the passive's own value: 210 AGI gives 25.2 and so 25.
        added.*stat += kind == twelfth ? Part(0.12f, of)
                       : kind == flat  ? passive->GetExpectedSpActionValue()
                                       : Hundredths(of * passive->GetExpectedSpActionValue());
    }
    return added;
}

namespace {

// The comrades on the hero's side who count for a passive from SKILL_FORMATION on. The number stays as it is
// when units come or go later.
int CountComrades(const UserUnit& unit, SpActionBase& passive, const UnitSurroundings& around) {
    constexpr std::array<int, 3> filters[] = {
        {1210013, 1210015, 1210023}, {1210003, 1210004, 1210009}, {1210006, 1210007, 1210008}};
    // A negative number means that nothing has been counted yet. The distance of the id from
    // SKILL_FORMATION picks a filter: 0, 1 and 2 take a row of class ids, and any other distance
    // counts units of the hero's own class. With a filter, the hero stays in the count if its
    // class is listed.
    if (passive.comrades < 0) {
        const auto kind = static_cast<std::size_t>(passive.id() - ToInt(spAction::SKILL_FORMATION));
        passive.comrades = static_cast<int>(std::ranges::count_if(around.jobTypes, [&](int jobType) {
            return kind < std::size(filters) ? std::ranges::count(filters[kind], jobType) > 0
                                             : jobType == unit.jobType();
        }));
        if (kind >= std::size(filters)) --passive.comrades;  // the hero doesn't count itself
    }
    return passive.comrades;
}

// What a hero's passives add to its stats in a battle, kind by kind. The order counts: some set what others
// add to.
struct PassivesInBattle {
    const UserUnit& unit;
    const TroopStat& base;
    const UnitSurroundings& around;
    // The caller gives only the three references above. These members are filled by their
    // initializers, which read unit, so unit has to stay declared before them.
    const int hp = unit.res()[HP], mp = unit.res()[MP], maxHp = unit.maxRes()[HP];
    const float hpShare = unit.GetResPercentage(HP);
    TroopStat added = {};

    void AddByNeighbours();
    void AddByHardship();
    void AddByHits();
    void AddByState();  // by the points that are left to the hero, and what it has done
    void AddByLivingUnits();

    auto own(spAction id) const { return unit.GetOwnSpAction(id); }
    auto active(spAction id) const { return unit.GetActiveSpAction(id); }
    static int value(const SpActionBase* passive) { return passive->spActionValue(); }
    // Both are the value in percent, but can differ in the last digit: points are compared with a share, and
    // stats multiplied by a fraction.
    static float share(const SpActionBase* passive) { return static_cast<float>(value(passive)) / 100; }
    static float fraction(const SpActionBase* passive) { return static_cast<float>(value(passive)) * 0.01f; }
};

void PassivesInBattle::AddByNeighbours() {
    // MATCHLESS assigns to added instead of adding to it, so this test has to stay at the top and
    // this function has to run first. Anything added earlier would be lost.
    if (own(spAction::MATCHLESS) && around.friendsBeside == 0)
        added = FivePercent(ClientConst::ikkitosenRate, base);
    if (around.hasBanner) {
        added.atk += Percent(around.bannerAtk, base.atk);
        added.inte -= Percent(around.bannerInte, base.inte);
    } else {
        added += FivePercent(around.cohesion, base);
    }
    if (around.powerDown >= 1) added = added - FivePercent(around.powerDown, base);
    if (const auto* const passive = own(spAction::HUNDRED))
        added.atk += Hundredths(base.atk * around.enemiesBeside * value(passive));
    for (const spAction id : {spAction::SKILL_FORMATION, spAction::ARCHERY_FORMATION,
                              spAction::CAVALRY_FORMATION, spAction::COOPERATION_TATICS})
        if (auto* const passive = own(id)) {
            // The limit of 25 percent holds for each passive alone: 4 comrades at 8 percent make
            // 32 and count as 25, but two such passives can still add 50 together.
            const int percent = std::min(CountComrades(unit, *passive, around) * value(passive), 25);
            added += Five(base, [=](int stat) { return Hundredths(stat * percent); });
        }
    if (const auto* const passive = own(spAction::THE_MORE_THE_BETTER))
        added += FivePercent(around.comradesBeside * value(passive), base);
    if (const auto* const passive = own(spAction::MORALE_BOOST))
        added.mor += Percent(around.comradesBeside * value(passive), base.mor);
}

void PassivesInBattle::AddByHardship() {
    if (active(spAction::TOUGHFIGHT)) {
        const GameModeRule* const rule = Rows<GameModeRule>()[ToInt(TheBattle().battleMode())];
        const int range = rule ? rule->toughFightRange : 0;
        // Only HP missing below the range counts: with a range of 50 and 30 percent left, missing
        // is 20. With no HP left the quotient is 100 / struggleRate, whatever the range. A mode
        // without a row or with range 0 gives no bonus, and the test below also prevents a
        // division by zero.
        const int missing = std::max(range - Util::GetIntPercent(hp, maxHp), 0);
        using ClientConst::struggleRate, ClientConst::struggleMaxRate;
        if (range != 0)
            added += FivePercent(std::min(missing * 100 / (struggleRate * range), struggleMaxRate), base);
    }
    if (const auto* const passive = own(spAction::VETERAN);
        passive && static_cast<float>(hp) < static_cast<float>(maxHp) * 0.35f) {
        added.atk += Percent(value(passive), base.atk);
        added.def += Percent(value(passive), base.def);
    }
    if (around.isIntimidated) {
        added = added - FivePercent(30, base);
        // This sets the movement instead of lowering it, so it has to come before AddByState,
        // where GUERRILLA adds to it: a value of 3 then leaves a change of +1.
        added.move = -2;
    }
}

void PassivesInBattle::AddByHits() {
    // Whole numbers cut the result here: 119 ATK, value 5 and 3 hits give 1785 / 100 = 17. The
    // next passive rounds, and would make 18 of the same product.
    if (const auto* const passive = own(spAction::REVENGE_ATK))
        added.atk += base.atk * value(passive) * passive->IntState("m_hitCount") / 100;
    if (const auto* const passive = own(spAction::OVERWHELMING_STRENGTH))
        added.atk += RoundToInt(static_cast<float>(base.atk * passive->GetExpectedSpActionValue() *
                                                   passive->IntState("m_addHitCount")) /
                                100);
    // The limit applies to the percentage and not to the points gained: a value of 8 and 9 hits
    // make 72, which counts as 60.
    if (const auto* const passive = own(spAction::ATK_DEFENCT))
        added.atk += Hundredths(
            base.atk *
            std::clamp(passive->GetExpectedSpActionValue() * passive->IntState("m_hitCount"), 0, 60));
}

void PassivesInBattle::AddByState() {
    // For this passive and the next three the value is the threshold, while the bonus is fixed:
    // value 50 means half of the points or less. The three that go by HP are tested apart, so
    // together they can add 3.6 times the base ATK.
    if (const auto* const passive = active(spAction::NORIVAL_IN_WORLD); passive && hpShare <= share(passive))
        added.atk += Part(0.6f, base.atk);
    if (const auto* const passive = active(spAction::NORIVAL_HISTORY); passive && hpShare <= share(passive))
        added.atk += base.atk;
    if (const auto* const passive = active(spAction::WARRIOR); passive && hpShare <= share(passive)) {
        added.atk += base.atk * 2;
        added.def -= Percent(50, base.def);
    }
    if (const auto* const passive = active(spAction::NORIVAL_IN_COUNTRY);
        passive && unit.GetResPercentage(MP) <= share(passive))
        added.inte += base.inte;
    if (const auto* const passive = active(spAction::ELUSIVE)) {
        const unitType style = unit.jobStyle();
        if (!around.isOwnTurn) added.def += Percent(value(passive), base.def);
        if (around.isOwnTurn && (style == unitType::Almighty || style == unitType::militaryOfficial))
            added.atk += Percent(value(passive), base.atk);
        if (around.isOwnTurn && (style == unitType::Almighty || style == unitType::civilOfficial))
            added.inte += Percent(value(passive), base.inte);
    }
    if (const auto* const passive = active(spAction::HIGH_MP_DEF)) {
        const int part = RoundToInt(static_cast<float>(base.inte * value(passive)) / 100);
        // Without MP the bonus becomes a loss of the same size: 200 INTE at value 15 changes by
        // +30 or by -30.
        added.inte += mp < 1 ? -part : part;
    }
    if (const auto* const passive = active(spAction::ANGER); passive && hp > 0 && maxHp != 0) {
        // HP is cut to whole percent, and the loss to whole steps of angerRate: 333 of 1000 leaves
        // 33, so 67 is divided by angerRate, and each full step adds the value once. The test for
        // hp above keeps a hero without HP from getting the largest bonus.
        const int left = FloorToInt(static_cast<float>(hp) / static_cast<float>(maxHp) * 100);
        added += FivePercent(value(passive) * ((100 - left) / ClientConst::angerRate), base);
    }
    if (const auto* const passive = active(spAction::GUERRILLA);
        passive && passive->IntState("m_actionCnt") != 0)
        added.move += value(passive);
    if (const auto* const passive = active(spAction::LAST_STAND))
        added += FiveParts(
            unit.HasConditions(Conditions::LAST_STAND_SUBSIDE) ? -fraction(passive) : fraction(passive),
            base);
    // Each step moved gives 2 percent, whatever the passive's value: 3 steps at 150 DEF add 9.
    // This is separate from the percentage for DASH_DEF in AdjustStatBySpAction.
    if (const auto* const passive = active(spAction::DASH_DEF))
        added.def += Hundredths(base.def * passive->IntState("m_moveStepCnt") * 2);
    if (const auto* const passive = active(spAction::POWER_ASS)) added += FiveParts(fraction(passive), base);
}

void PassivesInBattle::AddByLivingUnits() {
    // The limit cuts the combined share and not the count: value 3 with 6 living enemies makes
    // 0.18, of which YOUNG_CONQUEROR keeps 0.15.
    const auto forEach = [&](const SpActionBase* passive, int count, float most) {
        return std::min(most, fraction(passive) * static_cast<float>(count));
    };
    if (const auto* const passive = active(spAction::YOUNG_CONQUEROR)) {
        const float part = forEach(passive, around.livingEnemies, 0.15f);
        added.atk += Part(part, base.atk);
        added.def += Part(part, base.def);
    }
    if (const auto* const passive = active(spAction::SOLITARY_RIDE_ALONE))
        added.def += Part(forEach(passive, around.livingEnemies, 0.3f), base.def);
    if (const auto* const passive = active(spAction::LONG_STURDY_CASTLE)) {
        const float part = forEach(passive, around.livingComrades, 0.2f);
        added.def += Part(part, base.def);
        added.inte += Part(part, base.inte);
        added.mor += Part(part, base.mor);
    }
}

}  // namespace

TroopStat Util::AdjustStatBySpActionInBattle(const UserUnit& unit, const TroopStat& base,
                                             const UnitSurroundings& around) {
    PassivesInBattle passives{unit, base, around};
    passives.AddByNeighbours();
    passives.AddByHardship();
    passives.AddByHits();
    passives.AddByState();
    passives.AddByLivingUnits();
    return passives.added;
}

// ---- Conditions

namespace {

// The factors that conditions leave of each stat. Those that raise a stat and those that lower it are
// multiplied apart.
using Shares = std::array<float, 5>;
// These numbers are indexes into Shares and must match the order of the ids within a family,
// because the distance from the family's first id is used as the index.
enum Place { atk, def, inte, agi, mor };

// A family of conditions: `first` is for ATK, and the ids after it are for the other stats in their order.
struct StatCondition {
    Conditions first;
    float share;
    bool isBuff;
};
// A buff has a share below 1 too, and what is missing to 1 is the gain: 0.8 means 20 percent more.
// Two of them multiply to 0.64 and give 36 percent, not 40.
constexpr StatCondition statConditions[] = {{Conditions::ATK_DOWN, 0.7f, false},
                                            {Conditions::ATK_UP, 0.8f, true},
                                            {Conditions::ATK_DOWN_2, 0.6f, false},
                                            {Conditions::ATK_UP_2, 0.7f, true}};

// Wounds count whatever cancelType their row has.
struct Wound {
    Conditions condition;
    std::initializer_list<Place> stats;
    float share;
    int move;
};
const Wound wounds[] = {{Conditions::BURNS_ID, {def}, 0.7f, -1},
                        {Conditions::DEADLY_POISON_ID, {agi}, 0.7f, -1},
                        {Conditions::BLEEDING, {atk}, 0.7f, -1},
                        {Conditions::ELECTRIC_SHOCK_ID, {def, inte}, 0.8f, -2}};

}  // namespace

TroopStat Util::AdjustStatByCondition(const UserUnit& unit, const TroopStat& base) {
    if (unit.conditions().empty()) return {};
    Shares raised, lowered;
    raised.fill(1);
    lowered.fill(1);
    int move = 0;
    const auto apply = [&](const UnitCondition& condition) {
        const auto id = static_cast<Conditions>(condition.conditionId);
        const bool hasSkill = condition.triggerSkillId >= 1;
        const Skill* const skill = Rows<Skill>()[condition.triggerSkillId];
        const int bySkill =
            hasSkill ? GetSpecialAdjustValueByCondition(condition.conditionId, condition.triggerSkillId) : 0;
        // Wounds are looked up first and end the call, so neither the condition's row nor the
        // skill behind it changes their share.
        for (const Wound& wound : wounds)
            if (wound.condition == id) {
                for (const Place stat : wound.stats) lowered[stat] *= wound.share;
                move += wound.move;
                return;
            }
        const Condition* const row = Rows<Condition>()[condition.conditionId];
        if (!row || row->cancelType != 2) return;
        for (const auto& [first, share, isBuff] : statConditions) {
            // An id below the first wraps to a huge number, so only the five ids from first on
            // pass. A skill's power replaces the share of the table: 25 gives 0.75. The first
            // family that matches ends the search, so the families must not overlap.
            const auto stat = static_cast<std::size_t>(ToInt(id) - ToInt(first));
            if (stat >= raised.size()) continue;
            (isBuff ? raised : lowered)[stat] *=
                skill ? 1 - static_cast<float>(skill->skillPower) * 0.01f : share;
            return;
        }
        if (id == Conditions::MOVE_DOWN) move -= hasSkill ? bySkill : 1;
        if (id == Conditions::MOVE_UP) move += hasSkill ? bySkill : 2;
        if (id == Conditions::MOVE_UP_2) move += hasSkill ? bySkill : 3;
        if (id == Conditions::BLINDNESS_ID) {
            const unitType style = unit.jobStyle();
            const bool isAlmighty = style == unitType::Almighty;
            // The style decides whether ATK, INTE or both suffer, while the three stats below fall
            // for every style. The factor multiplies with earlier losses: 0.7 becomes 0.63.
            if (isAlmighty || style == unitType::militaryOfficial) lowered[atk] *= 0.9f;
            if (isAlmighty || style == unitType::civilOfficial) lowered[inte] *= 0.9f;
            for (const Place stat : {def, agi, mor}) lowered[stat] *= 0.9f;
            --move;
        }
    };
    for (const auto& condition : unit.conditions()) apply(*condition);

    // A positive value moves the shares toward 1 and so makes the changes smaller: with value 20,
    // a share of 0.7 becomes 0.84. The limit of 1 keeps untouched stats unchanged and stops a loss
    // from turning into a gain. Movement isn't affected.
    if (const SpActionBase* const passive = unit.GetOwnSpAction(spAction::CONDITION_UP)) {
        const auto value = static_cast<float>(passive->spActionValue());
        for (Shares* const shares : {&raised, &lowered})
            for (float& share : *shares) share = std::min(1.f, share * 0.01f * value + share);
    }
    // Gain and loss are both taken from the base and rounded apart: 200 with 0.8 raised and 0.7
    // lowered changes by 40 - 60 = -20.
    const auto change = [&](Place stat, int of) {
        return Part(1 - raised[stat], of) - Part(1 - lowered[stat], of);
    };
    return {change(atk, base.atk), change(def, base.def), change(inte, base.inte),
            change(agi, base.agi), change(mor, base.mor), move};
}

int Util::AdjustMoveByWeather(int move, int jobType) {
    const auto isOneOf = [=](std::initializer_list<int> jobTypes) {
        return std::ranges::find(jobTypes, jobType) != jobTypes.end();
    };
    // Snow takes 1 from this group, and a storm takes 2 from it and from two more classes, but
    // only while controlStatus is set. The result stops at 0, so a movement of 1 in a storm
    // doesn't become negative.
    const bool isSlow = isOneOf({1210001, 1210006, 1210007, 1210008, 1210009, 1210069, 1210078});
    if (runningBattle.controlStatus && runningBattle.weather == Zorvik::Weather::snow && isSlow) move -= 1;
    if (runningBattle.controlStatus && runningBattle.weather == Zorvik::Weather::storm &&
        (isSlow || isOneOf({1210017, 1210070})))
        move -= 2;
    return std::max(0, move);
}
