#include "battle/rules/experience.h"

#include "battle/effects/effect_integer.h"
#include "battle/rules/sides.h"
#include "battle/rules/skill_result.h"
#include "battle/skills/skill_base.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_battle.h"
#include "data/item_kinds.h"
#include "data/level_util.h"
#include "data/permanent_data.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"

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
    exp = unit.OnGetCalculatedFloat(spAction::ASS_EXP_PCT, exp);
    exp = unit.OnGetCalculatedFloat(spAction::ASS_EXP, exp);
    const int gain = FloorToInt(exp);
    const int now = unit.userUnit().exp(), next = LevelUtil::GetUnitExpSum(Level(unit) + 1);
    if (now >= next) return 0;
    return now + gain > next ? now + gain - next : gain;
}
// Passives for weapon and armour experience double it, and add their value.
int WithPassive(const UnitData& unit, spAction id, int exp) {
    const auto value = static_cast<float>(exp);
    return RoundToInt(unit.Has(id) ? value + unit.OnGetCalculatedFloat(id, value) : value);
}

int ExpOfSkill(const Skill& skill, const UnitData& caster, const UnitData& target, int hits) {
    const int lead = Level(caster) - Level(target);  // below 0: the target is the stronger one
    const bool doesDamage = skill.damageType != ToInt(EnumData::damageType::NO_DAMAGE);
    const auto fromEqual = [&] { return std::clamp(10 - lead, 2, 10); };
    const auto type = static_cast<TargetType>(skill.targetType);
    if (type == TargetType::ENEMY && doesDamage) {
        if (target.isDead()) {
            const int exp = lead < 0 ? std::clamp(16 - 8 * lead, 20, 150) : std::clamp(24 - 4 * lead, 2, 20);
            return target.isLeader() ? exp * 2 : exp;
        }
        if (hits < 1) return 1;
        return lead < 0 ? std::clamp(8 - 2 * lead, 10, 50) : fromEqual();
    }
    if (type == TargetType::ALL) return 20;
    if (type != TargetType::OWN && type != TargetType::OWN_OTHERS && doesDamage) return 0;
    if (hits < 1) return 1;
    return lead < 0 ? std::clamp(10 - 2 * lead, 10, 25) : fromEqual();
}

int Missing(const UnitData& unit, UnitResType type) {
    return unit.userUnit().maxRes()[type] - unit.userUnit().res()[type];
}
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
    const int lead = Level(attacker) - Level(target), extra = lead >= 2 ? 1 : 0;
    int exp = std::clamp(7 + extra - lead, 1, 17);
    if (target.isDead()) {
        exp = std::clamp(30 + 2 * extra - 4 * lead, 2, 70);
        if (target.isLeader()) exp *= 2;
    }
    return Gain(attacker, static_cast<float>(exp));
}

int UnitCommonFunc::CaculateUnitExpBySkill(const SkillProcess& skillProcess) {
    const UnitData& caster = skillProcess.triggerUnitData;
    const UnitData* const target = skillProcess.baseTargetUnitData();
    const Skill* const skill = Tables().skills[skillProcess.skillID];
    if (!target || !skill || caster.unitSide() != UnitSide::OWN) return 0;
    const int hits = skillProcess.CountEffects().hits;
    int exp = ExpOfSkill(*skill, caster, *target, hits);
    if (caster.Has(spAction::ART_IMITATION) && !caster.userUnit().CheckSkillLevel(skill->id) &&
        CheckImitationSkill(skill->id))
        exp = hits >= 1 ? 2 : 1;
    return Gain(caster, static_cast<float>(exp));
}

int UnitCommonFunc::CaculateWeaponExp(const ResultPerUnit& result) {
    const UnitData& attacker = result.triggerUnitData;
    if (attacker.unitSide() != UnitSide::OWN) return 0;
    const int forHit = Level(attacker) > Level(result.targetUnitData) ? 2 : 3;
    return WithPassive(attacker, spAction::WEAPON_EXP_ASS, result.isAttackSucceeded() ? forHit : 1);
}

// A loss costs the unit hit or magic points.
static bool IsLoss(const EffectBase::Pointer& effect) {
    const auto* const change = dynamic_cast<const EffectPointsBase*>(effect.get());
    return change && change->delta() < 0 && change->resType() != UnitResType::EP;
}
int UnitCommonFunc::CaculateArmorExp(const ResultPerUnit& result) {
    const UnitData& target = result.targetUnitData;
    if (target.unitSide() != UnitSide::OWN || target.isDead()) return 0;
    int exp = 1;
    if (result.isAttackSucceeded()) {
        const int forLoss = Level(result.triggerUnitData) < Level(target) ? 3 : 4;
        exp = std::ranges::any_of(result.targetEffects, IsLoss) ? forLoss : 0;
    }
    return WithPassive(target, spAction::ARMOR_EXP_ASS, exp);
}
int UnitCommonFunc::CaculateArmorExpBySkill(const ResultPerUnit& result) {
    const UnitData &caster = result.triggerUnitData, &target = result.targetUnitData;
    if (target.unitSide() != UnitSide::OWN || target.isDead() ||
        !IsHostile(caster.unitSide(), target.unitSide()))
        return 0;
    int exp = Level(caster) < Level(target) ? 2 : 3;
    for (const EffectBase::Pointer& effect : result.targetEffects)
        if (const auto* const skill = dynamic_cast<const SkillBase*>(effect.get())) {
            if (skill->isMissed()) exp = 1;
            break;
        }
    return WithPassive(target, spAction::ARMOR_EXP_ASS, exp);
}

bool UnitCommonFunc::CheckImitationSkill(int skillId) {
    const Item* const item = Tables().items[runningBattle.controlItemId];
    return !item || item->skillId != skillId;
}

// ---- Healing

int UnitCommonFunc::GetHealHpValueByItem(const UnitData& target, int itemId) {
    const Item* const item = Tables().items[itemId];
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
            return std::min(most * item->effectValue / 100, missing);
        default:
            RefuseItem("GetHealHpValueByItem", *item);
    }
}

int UnitCommonFunc::GetHealMpValueByItem(const UnitData& target, int itemId) {
    const Item* const item = Tables().items[itemId];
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
            return std::min(most * (item->effectValue / 2) / 100, missing);
        default:
            RefuseItem("GetHealMpValueByItem", *item);
    }
}

int UnitCommonFunc::GetHealMPValueBySkill(const UnitData& target, int skillId) {
    const Skill* const skill = Tables().skills[skillId];
    if (!skill || skill->skillType != ToInt(EnumData::SkillTypes::MP_HEAL) ||
        skill->healType != ToInt(EnumData::healType::MP_HEAL))
        return 0;
    return std::min(Missing(target, UnitResType::MP), skill->skillPower);
}
