/*
 * Turns a skill or an item into the change of points that a target can expect. Damage is a
 * positive share of the target's maximum and healing a negative one. A skill is first matched
 * against the relation of caster and target, then gives one forecast of points, and its chance is
 * added last. An item has no chance and can give up to two forecasts, one for hit points and one
 * for magic points.
 */
#include "battle/rules/expected_results.h"

#include "battle/rules/attack_rules.h"
#include "battle/rules/experience.h"
#include "battle/rules/sides.h"
#include "battle/rules/skill_rules.h"
#include "battle/rules/skill_util.h"
#include "battle/units/unit_data.h"
#include "core/client_const.h"
#include "core/rounding.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"

using EnumData::damageType;
using EnumData::healType;
using EnumData::ItemType;
using EnumData::TargetType;
using EnumData::UnitResType;

// The healed part of the unit's maximum, as a number below 0; no more than the unit lacks.
static float Healed(const UnitData& target, UnitResType type, int amount) {
    const UserUnit& hero = target.userUnit();
    const int now = hero.res()[type], most = hero.maxRes()[type];
    // With 30 of 100 points, an amount of 50 gives (30 - 80) / 100 = -0.5, and 90 gives -0.7, as
    // the sum stops at 100. A maximum of 0 would otherwise divide by zero.
    return most > 0 ? static_cast<float>(now - std::min(most, now + amount)) / static_cast<float>(most) : 0;
}

static bool Hurts(const Skill& skill) {
    using enum damageType;
    constexpr damageType types[] = {NORMAL_DAMAGE, RATE_DAMAGE, PHYSICAL_DAMAGE, FIXED_DAMAGE};
    return std::ranges::count(types, static_cast<damageType>(skill.damageType)) > 0;
}

// Whether the skill is for enemies; none for skills that are aimed at nobody in particular.
static std::optional<bool> IsForEnemies(const Skill& skill) {
    // The order decides: damage makes a skill hostile and healing makes it friendly, whatever its
    // target type says. Range and target type count for the remaining skills.
    if (Hurts(skill)) return true;
    if (skill.healType != ToInt(healType::NO_HEAL)) return false;
    if (UserUnit::GetSkillEffectRangeType(skill.id) == UserUnit::wholeMap) return std::nullopt;
    switch (static_cast<TargetType>(skill.targetType)) {
        case TargetType::ENEMY:
            return true;
        case TargetType::OWN:
        case TargetType::OWN_OTHERS:
            return false;
        default:
            return std::nullopt;
    }
}

// The chance includes the bonus for actions taken back in this turn.
static int ChanceOf(UnitData& caster, UnitData& target, int skillId) {
    constexpr float almostSure = ClientConst::maxUndoActionVisualRatio;
    const float rate = UnitCommonFunc::GetSkillSuccessRate(caster, target, target, skillId, true);
    // A rate that has reached the cap keeps its value, even above it; the bonus can lift lower
    // rates just up to the cap.
    if (rate >= almostSure) return FloorToInt(rate);
    const float more = UnitCommonFunc::GetUndoActionAttackSuccessRate(rate, caster.unitSide(), skillId);
    return FloorToInt(std::min(rate + more, almostSure));
}

std::optional<ExpectDmg> UnitCommonFunc::GetExpectArtInfo(UnitData& caster, UnitData& target, int skillId) {
    const Skill* const skill = Rows<Skill>()[skillId];
    // An empty optional differs from both true and false, so a skill aimed at nobody in particular
    // gets no forecast for friend or foe.
    if (!skill || IsForEnemies(*skill) != IsHostile(caster.unitSide(), target.unitSide()))
        return std::nullopt;
    ExpectDmg expected{.unitData = &target};
    if (Hurts(*skill)) {
        const int damage = GetRawSkillDamage(
            {.attacker = caster, .defender = target, .skillId = skillId, .isSimulate = true});
        expected.dmgPct =
            static_cast<float>(damage) / static_cast<float>(target.userUnit().maxRes()[UnitResType::HP]);
    } else if (skill->healType == ToInt(healType::MP_HEAL)) {
        // The kind of points is set just for magic points; the other branches keep the default of
        // ExpectDmg.
        expected.dmgType = UnitResType::MP;
        expected.dmgPct = Healed(target, UnitResType::MP, GetHealMPValueBySkill(target, skillId));
    } else if (skill->healType != ToInt(healType::NO_HEAL)) {
        const SpActionBase* const unhealed = target.Get(EnumData::spAction::NORIVAL_HISTORY);
        // This leaves before ChanceOf, so share and chance keep their defaults. Magic point
        // healing isn't subject to this check.
        if (unhealed && !unhealed->canApply()) return expected;  // the heal has no chance
        expected.dmgPct =
            Healed(target, UnitResType::HP, SkillUtil::GetHealAmount(skillId, caster, target, true));
    }
    expected.atkPct = ChanceOf(caster, target, skillId);
    return expected;
}

std::vector<ExpectDmg> UnitCommonFunc::GetExpectItemInfo(UnitData& target, int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    if (!item) return {};
    std::vector<ExpectDmg> expected;
    const auto type = static_cast<ItemType>(item->itemType);
    const auto expect = [&](UnitResType points, int amount) {
        // An amount of 0, as for a unit that lacks nothing, adds no entry, so the list can be
        // empty for a valid item.
        if (amount > 0)
            expected.push_back({.unitData = &target,
                                .dmgPct = Healed(target, points, amount),
                                .atkPct = -1,
                                .dmgType = points});
    };
    // Hit points come before magic points in the list. The value methods throw when the item's
    // effect doesn't fit its healing type, and that exception passes through here.
    if (type == ItemType::CONSUME_HPMP_HEAL || type == ItemType::CONSUME_HP_HEAL)
        expect(UnitResType::HP, GetHealHpValueByItem(target, itemId));
    if (type == ItemType::CONSUME_HPMP_HEAL || type == ItemType::CONSUME_MP_HEAL)
        expect(UnitResType::MP, GetHealMpValueByItem(target, itemId));
    return expected;
}
