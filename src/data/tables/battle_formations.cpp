/*
 * Looks up the levels of a battle formation and adds up what raising it costs, turns formation
 * targets and attributes into Korean display texts and passives, and writes a formation as JSON.
 * The costs build on the grouped level rows. Attribute texts and passives come from one shared
 * table, so both lookups know the same attributes. A target or attribute without an entry raises
 * an exception, while a formation without levels just yields no costs.
 */
#include "data/tables/battle_formations.h"

#include "core/texts/format.h"
#include "data/derived.h"

std::span<const BattleFormationFunc* const> PermanentDataUtil::GetBattleFormationFuncs(
    int battleFormationId) {
    // The grouping is held in a static, and the returned span only views it. A row's place in its
    // group serves as its level, counted from 0.
    static Derived byFormation(
        [] { return RowGroups(Rows<BattleFormationFunc>(), &BattleFormationFunc::formationId); });
    return (*byFormation)[battleFormationId];
}
// Each level tells the price of the next one; the first also with which goods.
std::vector<std::pair<EnumData::GoodsType, int>> PermanentDataUtil::GetBattleFormationCosts(
    int battleFormationId, int fromLevel, int toLevel) {
    constexpr int mostKinds = 2;
    const auto levels = GetBattleFormationFuncs(battleFormationId);
    std::vector<std::pair<EnumData::GoodsType, int>> costs;
    if (levels.empty()) return costs;
    // The last row's cost is never added, as there is no level after it. With four rows, going
    // from 1 to 3 adds rows 1 and 2, and a toLevel of 9 is cut to 3 as well.
    const int last = std::min(toLevel, static_cast<int>(levels.size()) - 1);
    for (int kind = 0; kind < std::min(mostKinds, levels[0]->cost.size()); ++kind) {
        int sum = 0;
        // A negative fromLevel counts as 0. If fromLevel isn't below last, nothing is added, but
        // the kind is still listed with a sum of 0.
        for (int level = std::max(0, fromLevel); level < last; ++level) {
            const Ints& cost = levels[static_cast<std::size_t>(level)]->cost;
            // The first level decides how many kinds there are; a later level with fewer costs
            // adds nothing for the kinds it lacks.
            if (kind < cost.size()) sum += cost[kind];
        }
        costs.emplace_back(EnumData::GoodsType{levels[0]->goodType[kind]}, sum);
    }
    return costs;
}

namespace {

using EnumData::BattleFormationAttribute;
using enum EnumData::BattleFormationAttribute;
using enum EnumData::spAction;

// Ties an attribute to its display text and to the passives that carry it out. A row with one
// passive leaves the second value-initialized, and that zero value is what marks it as missing, so
// it can't serve as a real second passive.
struct Attribute {
    BattleFormationAttribute attribute;
    const char* text;
    std::array<EnumData::spAction, 2> passives;  // the second passive can be missing
};
constexpr Attribute attributes[] = {
    {AttackDamage, "고정 피해량", {ANNIHILATION_ATTACK_PHYSICAL_DAMAGE, ANNIHILATION_ATTACK_SKILL_DAMAGE}},
    {AttackPhysicalDamage, "물리 고정 피해량", {ANNIHILATION_ATTACK_PHYSICAL_DAMAGE}},
    {AttackSkillDamage, "책략 고정 피해량", {ANNIHILATION_ATTACK_SKILL_DAMAGE}},
    {AttackMeleeDamage, "근접공격 고정 피해량", {ANNIHILATION_ATTACK_MELEE_DAMAGE}},
    {AttackProjectileDamage, "간접공격 고정 피해량", {ANNIHILATION_ATTACK_PROJECTILE_DAMAGE}},
    {AttackNormalSkillDamage, "일반책략 고정 피해량", {ANNIHILATION_ATTACK_NORMAL_SKILL_DAMAGE}},
    {AttackEnvoySkillDamage, "사신책략 고정 피해량", {ANNIHILATION_ATTACK_ENVOY_SKILL_DAMAGE}},
    {AttackHorseDamage, "기마병 대상 물리 피해량", {ANNIHILATION_ATTACK_HORSE_DAMAGE}},
    {DefenseDamage, "받는 피해량", {ANNIHILATION_DEFENSE_PHYSICAL_DAMAGE, ANNIHILATION_DEFENSE_SKILL_DAMAGE}},
    {DefensePhysicalDamage, "받는 물리 피해량", {ANNIHILATION_DEFENSE_PHYSICAL_DAMAGE}},
    {DefenseSkillDamage, "받는 책략 피해량", {ANNIHILATION_DEFENSE_SKILL_DAMAGE}},
    {DefenseMeleeDamage, "받는 근접공격 피해량", {ANNIHILATION_DEFENSE_MELEE_DAMAGE}},
    {DefenseProjectileDamage, "받는 간접공격 피해량", {ANNIHILATION_DEFENSE_PROJECTILE_DAMAGE}},
    {DefenseNormalSkillDamage, "받는 일반책략 피해량", {ANNIHILATION_DEFENSE_NORMAL_SKILL_DAMAGE}},
    {DefenseEnvoySkillDamage, "받는 사신책략 피해량", {ANNIHILATION_DEFENSE_ENVOY_SKILL_DAMAGE}},
    {DefenseHorseDamage, "받는 기마병 대상 물리 피해량", {ANNIHILATION_DEFENSE_HORSE_DAMAGE}},
    {Move, "이동력", {ANNIHILATION_MOVE}},
    {ConditionHealRate, "해로운 상태 회복률(%)", {ANNIHILATION_CONDITION_HEAL_RATE}},
    {TurnHpHeal, "매 턴 HP 회복량", {ANNIHILATION_TURN_HP_HEAL}},
    {TurnMpHeal, "매 턴 MP 회복량", {ANNIHILATION_TURN_MP_HEAL}},
    {MapEffectAssist, "불리한 지형에서의 지형 효과(%)", {ANNIHILATION_MAP_EFFECT_ASSIST}},
    {DodgePhysicalRate, "공격 회피율(%)", {ANNIHILATION_DODGE_PHYSICAL}},
    {DodgeSkillRate, "책략 회피율(%)", {ANNIHILATION_DODGE_SKILL}},
    {DodgeRate, "전 회피율(%)", {ANNIHILATION_DODGE_ALL}},
    {HitPhysicalRate, "물리 공격 명중률(%)", {ANNIHILATION_HIT_PHYSICAL}},
    {HitSkillRate, "책략 명중률(%)", {ANNIHILATION_HIT_SKILL}},
    {HitRate, "전 명중률(%)", {ANNIHILATION_HIT_ALL}},
};

// Throws std::invalid_argument with the name of the asking function and the numeric value. Being
// noreturn, it lets callers use their lookup result right after the check without another branch.
[[noreturn]] void Refuse(const char* asked, int value) {
    throw std::invalid_argument(Format("[{0}] {1} is missing!", asked, value));
}

const Attribute& Find(BattleFormationAttribute attribute, const char* asked) {
    const auto found = std::ranges::find(attributes, attribute, &Attribute::attribute);
    if (found == std::end(attributes)) Refuse(asked, ToInt(attribute));
    return *found;
}

}  // namespace

std::string_view Util::GetBattleFormationTargetString(EnumData::BattleFormationTarget target) {
    // The order must match the values of BattleFormationTarget, because the value is used directly
    // as the index.
    static constexpr std::string_view texts[] = {"무장",           "말을 탄 무장",   "말을 타지 않은 무장",
                                                 "근접 공격 무장", "간접 공격 무장", "문관, 만능 무장",
                                                 "무관, 만능 무장"};
    const auto place = static_cast<std::size_t>(target);
    // Seven texts allow the values 0 to 6. A negative value turns into a huge unsigned one in the
    // cast above, so this one comparison refuses it too.
    if (place >= std::size(texts)) Refuse("GetBattleFormationTargetString", ToInt(target));
    return texts[place];
}
std::string_view Util::GetBattleFormationAttributeString(BattleFormationAttribute attribute) {
    return Find(attribute, "GetBattleFormationAttributeString").text;
}
std::vector<EnumData::spAction> Util::GetPassivesForBattleFormationAttribute(
    BattleFormationAttribute attribute) {
    const auto& passives = Find(attribute, "GetPassivesForBattleFormationAttribute").passives;
    // AttackDamage and DefenseDamage give two passives, one for physical and one for skill damage;
    // the other attributes give one.
    if (passives[1] == EnumData::spAction{}) return {passives[0]};
    return {passives[0], passives[1]};
}

json::object Util::SerializeBattleFormation(const BattleFormation& formation) {
    // These short keys are the format that a reader of the object has to match: "fl", "ml" and
    // "rl" hold the line values, "f", "m" and "r" the separate front, middle and rear ones. "idx"
    // keeps the order of formationIdx.
    return {{"w", formation.width},
            {"h", formation.height},
            {"fl", formation.frontLine},
            {"ml", formation.middleLine},
            {"rl", formation.rearLine},
            {"f", formation.front},
            {"m", formation.middle},
            {"r", formation.rear},
            {"idx", json::array(formation.formationIdx.begin(), formation.formationIdx.end())}};
}
