/*
 * Works out the stats of a hero's troops: first the base from the general's stats, class and
 * level, then what tiers, passives, surroundings, conditions and weather change. The functions
 * named AdjustStat return only the difference to the base they are given, so the caller has to add
 * it. Their percentages are taken of that base and not of each other's results. Stats are mostly
 * whole numbers, and each part is rounded or cut by itself before it is summed. CountComrades is
 * the one place that writes to a passive, where it keeps its count.
 */
#include "player/unit_stats.h"

#include "core/rounding.h"
#include "core/running_battle.h"
#include "core/scene_data_pipe.h"
#include "data/permanent_data.h"
#include "data/tables/battle_maps.h"
#include "data/tables/conditions.h"
#include "data/tables/jobs.h"
#include "data/tables/skills.h"
#include "data/tables/units.h"
#include "player/user_unit.h"

using EnumData::Conditions;
using EnumData::unitType;
using enum EnumData::UnitResType;

namespace {

// A part of a stat: in percent of whole numbers, or as a fraction.
int Percent(int percent, int stat) { return percent * stat / 100; }
// This and Hundredths round, while Percent cuts off: 15 percent of 51 is 7 by Percent and 8 by
// Hundredths. Swapping one for another shifts stats by a point.
int Part(float fraction, int stat) { return RoundToInt(fraction * static_cast<float>(stat)); }
int Hundredths(int product) { return RoundToInt(static_cast<float>(product) * 0.01f); }

// Of all but movement.
template <class Of>
TroopStat Five(const TroopStat& base, Of of) {
    // The last member is movement. It stays 0, so whatever changes movement has to set it
    // separately.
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
    // The pieces meet at their bounds: 50 gives 1.5, 70 gives 3.5, 90 gives 4.5 and 110 gives 5.
    // Changing a bound, divisor or offset alone would make the curve jump. A stat of 100 gives 10
    // / 40 + 4.5 = 4.75.
    const auto above = [=](int least) { return static_cast<float>(generalStat - least); };
    if (generalStat > 110) return 5;
    if (generalStat > 90) return above(90) / 40 + 4.5f;
    if (generalStat > 70) return above(70) / 20 + 3.5f;
    if (generalStat > 50) return above(50) / 10 + 1.5f;
    return above(-100) / 100;
}

int UnitCommonFunc::GetUnitJobId(int unitId, int jobLevel) {
    const PermanentData& data = PermanentData::instance();
    // An unknown unit or class leads to 0 instead of a job id.
    const Unit* const unit = data.units[unitId];
    const JobType* const jobType = unit ? data.jobTypes[unit->jobType] : nullptr;
    return jobType ? jobType->job.Nearest(jobLevel) : 0;
}

TroopStat Util::GetInitTroopStat(const GeneralStat& general, const JobType& jobType, int level,
                                 const GeneralStat& training) {
    // A stat of 80 with grade 3 at level 10 has 4 + 3 = 7, halved to 3.5 per level, so 40 + 35 =
    // 75. Training counts only above 100 and isn't multiplied by the level: 105 adds 5 and makes
    // it 80.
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
    const TierUp* const row = PermanentData::instance().tierUps[jobType];
    // The steps add up, so level 3 takes the entries 0, 1 and 2. Without a row the loop doesn't
    // run and the sum stays zero.
    for (int i = 0; row && i < reinforceLevel; ++i) {
        const auto step = static_cast<std::size_t>(i);
        sum += {row->atkUp[step], row->defUp[step], row->intUp[step], row->agiUp[step], row->morUp[step], 0};
    }
    return sum;
}

// ---- Passives

TroopStat Util::AdjustStatBySpAction(const UserUnit& unit, const TroopStat& base) {
    // How a passive's value is used: flat adds the value itself, percent adds that many hundredths
    // of the stat, and twelfth adds 0.12 of the stat whatever the value is.
    enum Kind { flat, percent, twelfth };
    // In the order in which those with a rate draw.
    static constexpr struct {
        int id;
        int TroopStat::*stat;
        Kind kind;
    } passives[] = {
        {2200107, &TroopStat::atk, flat},    {2200108, &TroopStat::atk, percent},
        {2200109, &TroopStat::inte, flat},   {2200110, &TroopStat::inte, percent},
        {2200111, &TroopStat::def, flat},    {2200112, &TroopStat::def, percent},
        {2200113, &TroopStat::agi, flat},    {2200114, &TroopStat::agi, percent},
        {2200674, &TroopStat::agi, twelfth}, {2200115, &TroopStat::mor, flat},
        {2200116, &TroopStat::mor, percent}, {2200117, &TroopStat::move, flat},
        {2200249, &TroopStat::move, flat},   {2200596, &TroopStat::def, percent},
    };
    TroopStat added;
    for (const auto& [id, stat, kind] : passives) {
        const SpActionBase* const passive = unit.GetOwnSpAction(id);
        if (!passive) continue;
        // Read from the base and not from what was added, so passives on one stat don't compound.
        // With an attack of 200, a flat 10 and 15 percent give 10 + 30 = 40.
        const int of = base.*stat;
        added.*stat += kind == twelfth ? Part(0.12f, of)
                       : kind == flat  ? passive->GetTotalSpActionValue()
                                       : Hundredths(of * passive->GetTotalSpActionValue());
    }
    return added;
}

namespace {

// How many who count for passives 636 to 639 are on the hero's side. Who comes or goes later changes nothing.
int CountComrades(const UserUnit& unit, SpActionBase& passive, const UnitSurroundings& around) {
    constexpr std::array<int, 3> filters[] = {
        {1210013, 1210015, 1210023}, {1210003, 1210004, 1210009}, {1210006, 1210007, 1210008}};
    // A negative number means not counted yet. The first call stores its result in the passive,
    // which is why the passive isn't const, and later calls return it unchanged.
    if (passive.comrades < 0) {
        // Passives 2200636 to 2200638 give 0 to 2 and take a filter of classes. 2200639 gives 3,
        // past the filters, and counts heroes of the unit's own class.
        const auto kind = static_cast<std::size_t>(passive.id() - 2200636);
        passive.comrades = static_cast<int>(std::ranges::count_if(around.jobTypes, [&](int jobType) {
            return kind < std::size(filters) ? std::ranges::count(filters[kind], jobType) > 0
                                             : jobType == unit.jobType();
        }));
        // This relies on jobTypes listing the hero as well. With the filters nothing is taken off,
        // so a hero of a listed class counts itself.
        if (kind >= std::size(filters)) --passive.comrades;  // not itself
    }
    return passive.comrades;
}

}  // namespace

// Sums up everything that depends on the state of the battle. The result goes out of date as soon
// as hit points, neighbours, the turn or the passives' counters change, and it can be negative.
TroopStat Util::AdjustStatBySpActionInBattle(const UserUnit& unit, const TroopStat& base,
                                             const UnitSurroundings& around) {
    const int hp = unit.res()[HP], mp = unit.res()[MP], maxHp = unit.maxRes()[HP];
    const float hpShare = unit.GetResPercentage(HP);
    const auto own = [&](int id) { return unit.GetOwnSpAction(id); };
    const auto active = [&](int id) { return unit.GetActiveSpAction(id); };
    const auto value = [](const SpActionBase* passive) { return passive->spActionValue(); };
    const auto share = [&](const SpActionBase* passive) { return static_cast<float>(value(passive)) / 100; };
    const auto fraction = [&](const SpActionBase* passive) {
        return static_cast<float>(value(passive)) * 0.01f;
    };
    TroopStat added;

    // Who stands around.
    if (own(2200007) && around.friendsBeside == 0) added = FivePercent(10, base);
    // A banner takes the place of cohesion and trades intelligence for attack; cohesion raises all
    // five stats alike.
    if (around.hasBanner) {
        added.atk += Percent(around.bannerAtk, base.atk);
        added.inte -= Percent(around.bannerInte, base.inte);
    } else {
        added += FivePercent(around.cohesion, base);
    }
    if (around.powerDown >= 1) added = added - FivePercent(around.powerDown, base);
    // Grows with each enemy beside the hero: an attack of 200, 2 enemies and a value of 5 give
    // 2000 hundredths, which is 20.
    if (const auto* const passive = own(2200535))
        added.atk += Hundredths(base.atk * around.enemiesBeside * value(passive));
    for (int id = 2200636; id <= 2200639; ++id)
        if (auto* const passive = own(id)) {
            // The limit of 25 percent holds for each of the four passives, not for their sum. With
            // 7 comrades and a value of 4, 28 becomes 25, and a stat of 120 gains 30.
            const int percent = std::min(CountComrades(unit, *passive, around) * value(passive), 25);
            added += Five(base, [=](int stat) { return Hundredths(stat * percent); });
        }
    if (const auto* const passive = own(2200440))
        added += FivePercent(around.comradesBeside * value(passive), base);
    if (const auto* const passive = own(2200433))
        added.mor += Percent(around.comradesBeside * value(passive), base.mor);

    // How hard pressed it is.
    if (active(2200011)) {
        const GameModeRule* const rule =
            PermanentData::instance().gameModeRules[ToInt(SceneDataPipe::instance().battleMode())];
        // The bonus starts when the percentage of hit points falls below this range, and a range
        // of 0 turns it off. With a range of 80 and 30 percent left, 50 are missing, and 50 * 100
        // / 160 gives 31 percent. The formula alone would reach 50 at no hit points, so the limit
        // of 48 only matters close to that.
        const int range = rule ? rule->toughFightRange : 0;
        const int missing = std::max(range - (maxHp == 0 ? 0 : hp * 100 / maxHp), 0);
        if (range != 0) added += FivePercent(std::min(missing * 100 / (2 * range), 48), base);
    }
    if (const auto* const passive = own(2200040);
        passive && static_cast<float>(hp) < static_cast<float>(maxHp) * 0.35f) {
        added.atk += Percent(value(passive), base.atk);
        added.def += Percent(value(passive), base.def);
    }
    if (around.isIntimidated) {
        added = added - FivePercent(30, base);
        // An assignment, which works because nothing above changes movement. A movement bonus put
        // before this line would be lost; those below are added to the -2.
        added.move = -2;
    }

    // What it has done and suffered.
    if (const auto* const passive = own(2200006))
        added.atk += base.atk * value(passive) * passive->IntState("m_hitCount") / 100;
    if (const auto* const passive = own(2200584))
        added.atk += RoundToInt(static_cast<float>(base.atk * passive->GetTotalSpActionValue() *
                                                   passive->IntState("m_addHitCount")) /
                                100);
    // Limited to 60 percent, unlike the two hit counters above: a value of 8 after 9 hits gives 72
    // and counts as 60.
    if (const auto* const passive = own(2200627))
        added.atk += Hundredths(
            base.atk * std::clamp(passive->GetTotalSpActionValue() * passive->IntState("m_hitCount"), 0, 60));

    // What it has left.
    if (const auto* const passive = active(2200038); passive && hpShare <= share(passive))
        added.atk += Part(0.6f, base.atk);
    // In this group the passive's value is the threshold and not the gain: 30 means a share of 0.3
    // or less. The gains are fixed, and since each is taken of the base, several that hold at once
    // simply add up.
    if (const auto* const passive = active(2200537); passive && hpShare <= share(passive))
        added.atk += base.atk;
    if (const auto* const passive = active(2200470); passive && hpShare <= share(passive)) {
        added.atk += base.atk * 2;
        added.def -= Percent(50, base.def);
    }
    if (const auto* const passive = active(2200039); passive && unit.GetResPercentage(MP) <= share(passive))
        added.inte += base.inte;
    if (const auto* const passive = active(2200160)) {
        // Defence rises in the other side's turn, and the attacking stat of the hero's style in
        // its own. An Almighty hero gets both attack and intelligence, so the same hero has
        // different stats in each turn.
        const unitType style = unit.jobStyle();
        if (!around.isOwnTurn) added.def += Percent(value(passive), base.def);
        if (around.isOwnTurn && (style == unitType::Almighty || style == unitType::militaryOfficial))
            added.atk += Percent(value(passive), base.atk);
        if (around.isOwnTurn && (style == unitType::Almighty || style == unitType::civilOfficial))
            added.inte += Percent(value(passive), base.inte);
    }
    if (const auto* const passive = active(2200419)) {
        // The same amount is gained or lost: with an intelligence of 150 and a value of 20 it is
        // +30 while there is MP, and -30 once there is less than 1.
        const int part = RoundToInt(static_cast<float>(base.inte * value(passive)) / 100);
        added.inte += mp < 1 ? -part : part;
    }
    if (const auto* const passive = active(2200455); passive && hp > 0 && maxHp != 0) {
        // Counts whole tenths of lost hit points. With 345 of 1000 left, 34 percent remain, 66 /
        // 10 is 6, and a value of 5 gives 30 percent.
        const int left = FloorToInt(static_cast<float>(hp) / static_cast<float>(maxHp) * 100);
        added += FivePercent(value(passive) * ((100 - left) / 10), base);
    }
    if (const auto* const passive = active(2200475); passive && passive->IntState("m_actionCnt") != 0)
        added.move += value(passive);
    // The same share is taken away instead of given while LAST_STAND_SUBSIDE lasts.
    if (const auto* const passive = active(2200442))
        added += FiveParts(
            unit.HasConditions(Conditions::LAST_STAND_SUBSIDE) ? -fraction(passive) : fraction(passive),
            base);

    // How many are left.
    const auto forEach = [&](const SpActionBase* passive, int count, float most) {
        // The share per counted unit, up to a limit: a value of 2 with 9 enemies would be 0.18 and
        // is held at 0.15.
        return std::min(most, fraction(passive) * static_cast<float>(count));
    };
    if (const auto* const passive = active(2200589)) {
        const float part = forEach(passive, around.livingEnemies, 0.15f);
        added.atk += Part(part, base.atk);
        added.def += Part(part, base.def);
    }
    if (const auto* const passive = active(2200593))
        added.def += Part(forEach(passive, around.livingEnemies, 0.3f), base.def);
    if (const auto* const passive = active(2200692)) {
        const float part = forEach(passive, around.livingComrades, 0.2f);
        added.def += Part(part, base.def);
        added.inte += Part(part, base.inte);
        added.mor += Part(part, base.mor);
    }
    // Two percent of defence for every step, with no limit: 4 steps on a defence of 150 give 12.
    // The same passive also adds its own value in AdjustStatBySpAction, so both parts count.
    if (const auto* const passive = active(2200596))
        added.def += Hundredths(base.def * passive->IntState("m_moveStepCnt") * 2);
    if (const auto* const passive = active(2200698)) added += FiveParts(fraction(passive), base);
    return added;
}

// ---- Conditions

namespace {

// What conditions leave of each stat: those that raise it and those that lower it multiply apart.
using Shares = std::array<float, 5>;
// Serves as the index into Shares and as the distance of a condition from the first of its family,
// so the order can't change without the condition ids.
enum Place { atk, def, inte, agi, mor };

// By family: the weaker and the stronger condition of each stat, in the order of the stats.
struct StatCondition {
    // The family's condition for attack. Those for the other four stats must follow it with
    // consecutive ids, and no two families may overlap, because the first that fits is taken.
    Conditions first;
    // What is left of the stat if no skill says otherwise. It is written this way for buffs too:
    // 0.8 raises the stat by 20 percent.
    float share;
    bool isBuff;
};
constexpr StatCondition statConditions[] = {{Conditions::ATK_DOWN, 0.7f, false},
                                            {Conditions::ATK_UP, 0.8f, true},
                                            {Conditions::ATK_DOWN_2, 0.6f, false},
                                            {Conditions::ATK_UP_2, 0.7f, true}};

// These count whatever their row says of how they end.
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
    // Conditions on the same side multiply: 0.7 and 0.6 leave 0.42, a loss of 58 percent and not
    // 70. Both sides start at 1, which means no change.
    Shares raised, lowered;
    raised.fill(1);
    lowered.fill(1);
    int move = 0;
    const auto apply = [&](const UnitCondition& condition) {
        const auto id = static_cast<Conditions>(condition.conditionId);
        const bool hasSkill = condition.triggerSkillId >= 1;
        // If the skill that caused the condition is known, its power replaces the family's share:
        // a power of 25 leaves 0.75.
        const Skill* const skill = PermanentData::instance().skills[condition.triggerSkillId];
        const int bySkill =
            hasSkill ? GetSpecialAdjustValueByCondition(condition.conditionId, condition.triggerSkillId) : 0;
        // Checked before the row of the condition, so that neither a missing row nor its
        // cancelType can stop a wound from counting.
        for (const Wound& wound : wounds)
            if (wound.condition == id) {
                for (const Place stat : wound.stats) lowered[stat] *= wound.share;
                move += wound.move;
                return;
            }
        const Condition* const row = PermanentData::instance().conditions[condition.conditionId];
        // From here on only conditions with a cancelType of 2 count, including those on movement
        // and blindness.
        if (!row || row->cancelType != 2) return;
        for (const auto& [first, share, isBuff] : statConditions) {
            // An id below the first one wraps around to a huge number, so the single comparison
            // below rejects ids on both sides of the family. A distance of 2 is intelligence.
            const auto stat = static_cast<std::size_t>(ToInt(id) - ToInt(first));
            if (stat >= raised.size()) continue;
            (isBuff ? raised : lowered)[stat] *=
                skill ? 1 - static_cast<float>(skill->skillPower) * 0.01f : share;
            return;
        }
        // Movement changes by whole tiles: by the skill's special value if a skill caused it,
        // otherwise by the fixed number.
        if (id == Conditions::MOVE_DOWN) move -= hasSkill ? bySkill : 1;
        if (id == Conditions::MOVE_UP) move += hasSkill ? bySkill : 2;
        if (id == Conditions::MOVE_UP_2) move += hasSkill ? bySkill : 3;
        if (id == Conditions::BLINDNESS_ID) {
            // Attack and intelligence suffer only where the hero's style uses them, while the
            // other three stats always lose a tenth.
            const unitType style = unit.jobStyle();
            const bool isAlmighty = style == unitType::Almighty;
            if (isAlmighty || style == unitType::militaryOfficial) lowered[atk] *= 0.9f;
            if (isAlmighty || style == unitType::civilOfficial) lowered[inte] *= 0.9f;
            for (const Place stat : {def, agi, mor}) lowered[stat] *= 0.9f;
            --move;
        }
    };
    for (const auto& condition : unit.conditions()) apply(*condition);

    if (const SpActionBase* const passive = unit.GetOwnSpAction(2200463)) {
        const auto value = static_cast<float>(passive->spActionValue());
        // Brings every share closer to 1, so buffs shrink along with debuffs. With a value of 20,
        // 0.7 becomes 0.84 and 0.8 becomes 0.96, which cuts a gain of 20 percent to 4. The limit
        // of 1 keeps a debuff from turning into a gain. Movement isn't touched.
        for (Shares* const shares : {&raised, &lowered})
            for (float& share : *shares) share = std::min(1.f, share * 0.01f * value + share);
    }
    const auto change = [&](Place stat, int of) {
        // Gain and loss are both taken of the base and rounded apart: shares of 0.8 and 0.7 on 100
        // give 20 - 30 = -10.
        return Part(1 - raised[stat], of) - Part(1 - lowered[stat], of);
    };
    return {change(atk, base.atk), change(def, base.def), change(inte, base.inte),
            change(agi, base.agi), change(mor, base.mor), move};
}

int Util::AdjustMoveByWeather(int move, int jobType) {
    const auto isOneOf = [=](std::initializer_list<int> jobTypes) {
        return std::ranges::find(jobTypes, jobType) != jobTypes.end();
    };
    const bool isSlow = isOneOf({1210001, 1210006, 1210007, 1210008, 1210009, 1210069, 1210078});
    // Weather counts only while controlStatus is set. Snow costs slow classes 1, and a storm costs
    // them and two more classes 2.
    if (runningBattle.controlStatus && runningBattle.weather == Zorvik::Weather::snow && isSlow) move -= 1;
    if (runningBattle.controlStatus && runningBattle.weather == Zorvik::Weather::storm &&
        (isSlow || isOneOf({1210017, 1210070})))
        move -= 2;
    // A hero with 1 movement in a storm stays at 0 and doesn't go below.
    return std::max(0, move);
}
