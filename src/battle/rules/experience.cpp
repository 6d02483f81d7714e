/*
 * Computes the experience that the player's units, their weapons and their armour earn from a blow
 * or a skill, and the points that items and magic point skills restore. Unit experience starts
 * from the difference in levels and ends in Gain, which applies passives and handles the next
 * level; weapon and armour experience end in WithPassive instead. The methods return numbers and
 * change no unit. Several of them ask whether the target is dead, so their answer depends on
 * whether the damage has been applied before the call.
 */
#include "battle/rules/experience.h"

#include "battle/effects/effect_integer.h"
#include "battle/rules/sides.h"
#include "battle/rules/skill_result.h"
#include "battle/skills/skill_base.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_battle.h"
#include "core/client_const.h"
#include "data/item_kinds.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"

using namespace ClientConst;
using EnumData::Conditions;
using EnumData::ItemEffect;
using EnumData::spAction;
using EnumData::TargetType;
using EnumData::UnitResType;
using Zorvik::UnitSide;

namespace {

int Level(const UnitData& unit) { return unit.userUnit().level(); }

// A gain that reaches the next level is cut to the part beyond that level.
int Gain(const UnitData& unit, float exp) {
    // Each passive works on the result of the one before, and rounding down comes last, so
    // changing the order can change the gain.
    exp = unit.OnGetCalculatedFloat(spAction::ASS_EXP_PCT, exp);
    exp = unit.OnGetCalculatedFloat(spAction::ASS_EXP, exp);
    const int gain = FloorToInt(exp);
    const int now = unit.userUnit().exp(), next = LevelUtil::GetUnitExpSum(Level(unit) + 1);
    // A unit that already has the points for the next level gains nothing more.
    if (now >= next) return 0;
    // With 90 points and the next level at 100, a gain of 25 returns 15. A gain of 10 lands
    // exactly on 100 and is returned whole.
    return now + gain > next ? now + gain - next : gain;
}
// Passives for weapon and armour experience double it, and add their value.
int WithPassive(const UnitData& unit, spAction id, int exp) {
    const auto value = static_cast<float>(exp);
    // The check with Has matters: a missing passive hands the number back unchanged, so without
    // the check every unit would get double. If the passive turns 10 into 13, the result is 23.
    return RoundToInt(unit.Has(id) ? value + unit.OnGetCalculatedFloat(id, value) : value);
}

// The experience that a skill brings, less for each level by which the caster leads. Each pair has the rule
// for stronger targets, and the one for all others.
struct ExpRule {
    // The tables below fill these fields by position. least must not be above most, as std::clamp
    // requires.
    float base, ofLevel, least, most;
};
constexpr ExpRule forDefeat[] = {{BaseExp_DamageType_Atk_L_Def, ExpMultiFactor_DamageType_Less,
                                  MinExp_DamageType_Atk_L_Def, MaxExp_DamageType_Atk_L_Def},
                                 {BaseExp_DamageType_Atk_GE_Def, ExpMultiFactor_DamageType_GreaterEqual,
                                  MinExp_DamageType_Atk_GE_Def, MaxExp_DamageType_Atk_GE_Def}};
constexpr ExpRule forDamage[] = {
    {BaseExp_DamageType_TargetAlive_Atk_L_Def, ExpMultiFactor_DamageType_TargetAlive_Less,
     MinExp_DamageType_Alive_Atk_L_Def, MaxExp_DamageType_Alive_Atk_L_Def},
    {BaseExp_DamageType_TargetAlive_Atk_GE_Def, ExpMultiFactor_DamageType_TargetAlive_GreaterEqual,
     MinExp_DamageType_Alive_Atk_GE_Def, MaxExp_DamageType_Alive_Atk_GE_Def}};
// Both rules start from the same base; they differ in the factor for each level and in the limits.
constexpr ExpRule forOthers[] = {
    {BaseExp_NoDamage, ExpMultiFactor_NoDamage_Less, MinExp_NoDamage_Atk_L_Def, MaxExp_NoDamage_Atk_L_Def},
    {BaseExp_NoDamage, ExpMultiFactor_NoDamage_GreaterEqual, MinExp_NoDamage_Atk_GE_Def,
     MaxExp_NoDamage_Atk_GE_Def}};

float ExpOfSkill(const Skill& skill, const UnitData& caster, const UnitData& target, int hits) {
    const auto lead = static_cast<float>(Level(caster) - Level(target));
    const auto by = [lead](const ExpRule(&rules)[2]) {
        // The lead is negative when the target is stronger. Equal levels give 0 and take the
        // second rule.
        const ExpRule& rule = rules[lead < 0 ? 0 : 1];
        // With a base of 10 and 2 for each level, a lead of 3 gives 4 and a lead of -3 gives 16,
        // before the limits apply.
        return std::clamp(rule.base - rule.ofLevel * lead, rule.least, rule.most);
    };
    const bool doesDamage = skill.damageType != ToInt(EnumData::damageType::NO_DAMAGE);
    const auto type = static_cast<TargetType>(skill.targetType);
    if (type == TargetType::ENEMY && doesDamage) {
        // Defeat is tested before hits, so a dead target counts in full even with no hit on
        // record. The leader's factor comes after the clamp and can carry the value past the
        // rule's upper limit.
        if (target.isDead())
            return target.isLeader() ? by(forDefeat) * ExpMultiFactor_Defender_Is_Leader : by(forDefeat);
        return hits < 1 ? Exp_NoHit : by(forDamage);
    }
    // Skills for all get a fixed value, whatever the levels, the hits or the damage.
    if (type == TargetType::ALL) return Exp_TargetType_All;
    // Damaging skills with any target type not handled so far bring nothing, but those aimed at
    // the own side go on to the rules for other skills.
    if (type != TargetType::OWN && type != TargetType::OWN_OTHERS && doesDamage) return 0;
    return hits < 1 ? Exp_NoHit : by(forOthers);
}

int Missing(const UnitData& unit, UnitResType type) {
    return unit.userUnit().maxRes()[type] - unit.userUnit().res()[type];
}
// As this never returns, the default branches of the switches below need no value after it.
[[noreturn]] void RefuseItem(std::string_view operation, const Item& item) {
    throw std::invalid_argument(std::string(operation) +
                                " - Wrong item data input. item: " + std::string(item.name) +
                                ", itemEffect: " + EnumName(static_cast<ItemEffect>(item.itemEffect)));
}

}  // namespace

// ---- Experience

int UnitCommonFunc::CaculateUnitExp(const ResultPerUnit& result) {
    const UnitData &attacker = result.triggerUnitData, &target = result.targetUnitData;
    if (attacker.unitSide() != UnitSide::OWN) return 0;
    // The extra point softens the step from a lead of 1 to 2: both give 6 for a living target, 7 -
    // 1 and 7 + 1 - 2. Whether the blow hit isn't asked here.
    const int lead = Level(attacker) - Level(target), extra = lead >= 2 ? 1 : 0;
    if (!target.isDead()) return Gain(attacker, static_cast<float>(std::clamp(7 + extra - lead, 1, 17)));
    // Equal levels give 30, a lead of 2 gives 30 + 2 - 8 = 24, and a lead of 8 would give 0 and is
    // raised to 2. A target 10 levels higher reaches the limit of 70.
    const auto exp = static_cast<float>(std::clamp(30 + 2 * extra - 4 * lead, 2, 70));
    return Gain(attacker, target.isLeader() ? exp * ExpMultiFactor_Defender_Is_Leader : exp);
}

int UnitCommonFunc::CaculateUnitExpBySkill(const SkillProcess& skillProcess) {
    const UnitData& caster = skillProcess.triggerUnitData;
    const UnitData* const target = skillProcess.baseTargetUnitData();
    const Skill* const skill = Rows<Skill>()[skillProcess.skillID];
    if (!target || !skill || caster.unitSide() != UnitSide::OWN) return 0;
    const int hits = skillProcess.CountEffects().hits;
    float exp = ExpOfSkill(*skill, caster, *target, hits);
    // An imitated skill brings a fixed value in place of the one by levels. It has to be one that
    // fails the caster's own CheckSkillLevel and doesn't come from the item in use.
    if (caster.Has(spAction::ART_IMITATION) && !caster.userUnit().CheckSkillLevel(skill->id) &&
        CheckImitationSkill(skill->id))
        exp = hits >= 1 ? Exp_ArtImitation : Exp_NoHit;
    return Gain(caster, exp);
}

int UnitCommonFunc::CaculateWeaponExp(const ResultPerUnit& result) {
    const UnitData& attacker = result.triggerUnitData;
    if (attacker.unitSide() != UnitSide::OWN) return 0;
    // A target of equal level counts like a stronger one and brings the higher constant's value.
    const int forHit = Level(attacker) > Level(result.targetUnitData) ? minGetWeaponExp : maxGetWeaponExp;
    return WithPassive(attacker, spAction::WEAPON_EXP_ASS,
                       result.isAttackSucceeded() ? forHit : noHitGetWeaponExp);
}

// A loss costs the unit hit or magic points.
static bool IsLoss(const EffectBase::Pointer& effect) {
    // The cast gives null for effects that don't change points, and those count as no loss.
    const auto* const change = dynamic_cast<const EffectPointsBase*>(effect.get());
    return change && change->delta() < 0 && change->resType() != UnitResType::EP;
}
int UnitCommonFunc::CaculateArmorExp(const ResultPerUnit& result) {
    const UnitData& target = result.targetUnitData;
    // A unit that died of the blow gets nothing for its armour.
    if (target.unitSide() != UnitSide::OWN || target.isDead()) return 0;
    int exp = getArmorExpNormalATTDefSuxX;
    if (result.isAttackSucceeded()) {
        const int forLoss = Level(result.triggerUnitData) < Level(target)
                                ? getArmorExpNormalATTATLVLessThanDELV
                                : getArmorExpNormalATTATLVHighThanDELV;
        // A blow that hit but cost no points starts from 0, whereas one that missed keeps the
        // value set above.
        exp = std::ranges::any_of(result.targetEffects, IsLoss) ? forLoss : 0;
    }
    return WithPassive(target, spAction::ARMOR_EXP_ASS, exp);
}
int UnitCommonFunc::CaculateArmorExpBySkill(const ResultPerUnit& result) {
    const UnitData &caster = result.triggerUnitData, &target = result.targetUnitData;
    // Skills from the unit's own side, such as heals, don't train its armour.
    if (target.unitSide() != UnitSide::OWN || target.isDead() ||
        !IsHostile(caster.unitSide(), target.unitSide()))
        return 0;
    int exp =
        Level(caster) < Level(target) ? getArmorExpARTATTATLVLessThanDELV : getArmorExpARTATTATLVHighThanDELV;
    for (const EffectBase::Pointer& effect : result.targetEffects)
        if (const auto* const skill = dynamic_cast<const SkillBase*>(effect.get())) {
            // The first skill effect decides and the loop ends there. Without such an effect the
            // value for a hit stands; unlike with blows, no loss of points is needed.
            if (skill->isMissed()) exp = getArmorExpARTDefSuxX;
            break;
        }
    return WithPassive(target, spAction::ARMOR_EXP_ASS, exp);
}

bool UnitCommonFunc::CheckImitationSkill(int skillId) {
    // This reads the battle's current item, so it has to be asked while that item is still set.
    // With no item in use the answer is true for any skill.
    const Item* const item = Rows<Item>()[runningBattle.controlItemId];
    return !item || item->skillId != skillId;
}

// ---- Healing

int UnitCommonFunc::GetHealHpValueByItem(const UnitData& target, int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    // NOHEAL_ID blocks hit points here; the magic point version below has no such check.
    if (!item || target.HasConditions(Conditions::NOHEAL_ID) ||
        !Util::IsHealHPConsumeItemType(static_cast<EnumData::ItemType>(item->itemType)))
        return 0;
    const int most = target.userUnit().maxRes()[UnitResType::HP];
    const int missing = Missing(target, UnitResType::HP);
    switch (static_cast<ItemEffect>(item->itemEffect)) {
        case ItemEffect::HP_HEAL:
        case ItemEffect::HPMP_HEAL:
            return std::min(item->effectValue, missing);
        case ItemEffect::HP_HEAL_PCT:
        case ItemEffect::HPMP_HEAL_PCT:
            // Multiplying first keeps the precision of whole numbers: 15 percent of 250 is 3750 /
            // 100 = 37, while dividing first would give 30.
            return std::min(most * item->effectValue / 100, missing);
        default:
            RefuseItem("GetHealHpValueByItem", *item);
    }
}

int UnitCommonFunc::GetHealMpValueByItem(const UnitData& target, int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    if (!item || !Util::IsHealMPConsumeItemType(static_cast<EnumData::ItemType>(item->itemType))) return 0;
    const int most = target.userUnit().maxRes()[UnitResType::MP];
    const int missing = Missing(target, UnitResType::MP);
    // Items that heal both kinds of points give half as many magic points.
    switch (static_cast<ItemEffect>(item->itemEffect)) {
        case ItemEffect::MP_HEAL:
            return std::min(item->effectValue, missing);
        case ItemEffect::HPMP_HEAL:
            return std::min(item->effectValue / 2, missing);
        case ItemEffect::MP_HEAL_PCT:
            return std::min(most * item->effectValue / 100, missing);
        case ItemEffect::HPMP_HEAL_PCT:
            // The percentage is halved first and loses its fraction: 25 becomes 12, so a maximum
            // of 200 gives 24 points, not 25.
            return std::min(most * (item->effectValue / 2) / 100, missing);
        default:
            RefuseItem("GetHealMpValueByItem", *item);
    }
}

int UnitCommonFunc::GetHealMPValueBySkill(const UnitData& target, int skillId) {
    const Skill* const skill = Rows<Skill>()[skillId];
    // Both the skill's type and its healing type have to say magic points; otherwise the skill
    // restores 0.
    if (!skill || skill->skillType != ToInt(EnumData::SkillTypes::MP_HEAL) ||
        skill->healType != ToInt(EnumData::healType::MP_HEAL))
        return 0;
    return std::min(Missing(target, UnitResType::MP), skill->skillPower);
}
