/*
 * Adjusts hit rates, damage and strike-back percentages of a fight by what a player has
 * researched. Each public function tests the situation first (class, weapon, tile, opponent or
 * skill) and reads the research only when the test passes. The value then goes in as plain points,
 * as a share of the number passed in, or is returned by itself for the caller to use. Nothing is
 * stored between calls, so the order of calls doesn't matter.
 */
#include "battle/rules/tech_effects.h"

#include "battle/units/unit_data.h"
#include "core/enums/items.h"
#include "core/features.h"
#include "data/kinds.h"
#include "data/tables/jobs.h"
#include "data/tables/skills.h"
#include "player/user_data_util.h"

using EnumData::ItemType;
using EnumData::SkillTypes;

// The value of the research of the unit's player.
static int Value(const UnitData& unit, std::initializer_list<int> techIds) {
    // A player without user data counts as one without research. The callers rely on this: a value
    // of 0 leaves their rate, damage or factor as it was. All ids of a list go into one judgment
    // that gives a single value.
    return TechEffectJudgment::IsNotNullUserData(unit.uid()) ? TechEffectJudgment::Best(unit.uid(), techIds)
                                                             : 0;
}
// Gives the share alone, which callers add or subtract: 15 percent of 200 is 30.
static float Percent(int percent, float of) { return static_cast<float>(percent) * of * 0.01f; }

static ItemType Weapon(const UnitData& unit) {
    const Job* const job = unit.userUnit().job();
    // The first item type of the class decides. A unit without a class, or whose class lists no
    // items, passes neither the spear nor the archer test.
    return job && !job->itemType.empty() ? static_cast<ItemType>(job->itemType[0]) : ItemType::NONE;
}
static bool IsArcher(const UnitData& unit) {
    return Weapon(unit) == ItemType::BOW || Weapon(unit) == ItemType::CROSSBOW;
}
static bool IsSkillOfType(int skillId, SkillTypes type) {
    // An id without a row in the skill table is of no type, so the effects that depend on a skill
    // don't apply to it.
    const Skill* const skill = Rows<Skill>()[skillId];
    return skill && skill->skillType == ToInt(type);
}
static bool IsShipOnRiver(const UnitData& unit) {
    return unit.userUnit().jobType() == Ids::marine && Util::IsGentleRiver(unit.GetTileId());
}

float TechEffectJudgment::GetValue_2500006(const UnitData& defender, float rate) {
    if (defender.userUnit().jobType() != 1210002) return rate;
    // The value counts as points of the rate and not as a share of it: a rate of 60 with a value
    // of 10 becomes 50. No lower limit is applied here.
    return rate - static_cast<float>(Value(defender, {2500006, 2500007}));
}
float TechEffectJudgment::GetValue_2500026(const UnitData& defender, float rate) {
    if (defender.userUnit().jobType() != 1210016) return rate;
    return rate - static_cast<float>(Value(defender, {2500026}));
}

float TechEffectJudgment::GetValue_2500010(const UnitData& attacker, float damage) {
    // The tile under the attacker counts, not the one under its target.
    if (Weapon(attacker) != ItemType::SPEAR || !Util::IsForestTile(attacker.GetTileId())) return damage;
    return damage + static_cast<float>(Value(attacker, {2500010, 2500011}));
}
float TechEffectJudgment::GetValue_2500019(const UnitData& attacker, const UnitData& defender, float damage) {
    // The defender decides whether the bonus applies, the attacker's player how large it is.
    if (defender.userUnit().jobStyle() != EnumData::unitType::building) return damage;
    return damage + static_cast<float>(Value(attacker, {2500019, 2500020}));
}
int TechEffectJudgment::GetValue_2500023(const UnitData& attacker) {
    return IsArcher(attacker) ? Value(attacker, {2500023}) : 0;
}
float TechEffectJudgment::GetValue_2500028(const UnitData& attacker, float damage) {
    if (attacker.userUnit().jobType() != 1210005) return damage;
    // With a value of 20, a damage of 150 becomes 180.
    return damage + Percent(Value(attacker, {2500028}), damage);
}

float TechEffectJudgment::GetValue_2501019(const UnitData& defender, float damage) {
    const int value = defender.userUnit().jobType() == Ids::gate ? Value(defender, {2501019}) : 0;
    // Here the value is the share that remains, not the share taken off: 70 turns a damage of 200
    // into 140. That is why 0 needs its own case, as a gate without the research would otherwise
    // take no damage.
    return value >= 1 ? Percent(value, damage) : damage;
}
float TechEffectJudgment::GetValue_2500027(const UnitData& defender, float damage, const UnitData& attacker) {
    // This overload is for attacks and asks whether the attacker shoots; the one below is for
    // skills and asks for the skill's type. Both use the same research of the defender.
    if (!IsShipOnRiver(defender) || !attacker.userUnit().isProjectile()) return damage;
    return damage - Percent(Value(defender, {2500027}), damage);
}
float TechEffectJudgment::GetValue_2500027(const UnitData& defender, float damage, int skillId) {
    if (!IsShipOnRiver(defender) || !IsSkillOfType(skillId, SkillTypes::ATK_WATER)) return damage;
    return damage - Percent(Value(defender, {2500027}), damage);
}
float TechEffectJudgment::GetValue_2500030(const UnitData& defender, float damage, int skillId) {
    if (defender.userUnit().jobType() != 1210012 || !IsSkillOfType(skillId, SkillTypes::ATK_GROUND))
        return damage;
    return damage - Percent(Value(defender, {2500030}), damage);
}
float TechEffectJudgment::GetValue_2501011(const UnitData& facility, float factor) {
    using Zorvik::UnitSide;
    // The facility must stand on the enemy side and also belong to the player registered for that
    // side.
    if (facility.unitSide() != UnitSide::ENEMY || facility.uid() != UserDataUtil::Side2UId(UnitSide::ENEMY))
        return factor;
    const int jobType = facility.userUnit().jobType();
    int value = 0;
    if (Util::IsTower(jobType)) value = Value(facility, {2501007});
    if (jobType == Ids::gate) value = Value(facility, {2501011});
    // With a factor of 0.5 and a value of 20 the result is 0.6. The lower bound of 0 keeps a
    // negative value from reducing the factor.
    return factor + std::max(0.0f, static_cast<float>(value) * factor / 100);
}

int TechEffectJudgment::GetValue_2500014(const UnitData& unit, const UnitData& enemy) {
    // Archers get nothing against other archers.
    return IsArcher(unit) && !IsArcher(enemy) ? Value(unit, {2500014, 2500015}) : 0;
}
int TechEffectJudgment::GetValue_2500024(const UnitData& unit) {
    return unit.userUnit().jobType() == 1210006 ? Value(unit, {2500024}) : 0;
}

bool TechEffectJudgment::GetValue_2500031(const UnitData& attacker) {
    const int tileId = attacker.GetTileId();
    // This effect is a switch, so it asks whether the feature is enabled for the player instead of
    // reading a value. The user data is checked before that question is put.
    return attacker.userUnit().jobType() == 1210012 && IsNotNullUserData(attacker.uid()) &&
           (Util::IsForestTile(tileId) || Util::IsMountTile(tileId)) &&
           Features::Manager::IsEnabled(2500031, attacker.uid());
}
