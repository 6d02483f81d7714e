// Skills of dragons, and of the fire bird.
#include "battle/skills/dragon_skills.h"

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_create_object.h"
#include "battle/effects/skill_effect.h"
#include "battle/effects/sp_action_attack.h"
#include "battle/field/geo_man.h"
#include "battle/rules/range_shape.h"
#include "battle/skills/skill_making.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "data/tables/tiles.h"

using EnumData::Conditions;
using EnumData::UnitResType;

// Damage is below 0 here, as in SkillCast. The copy keeps the units, the attack and the success
// rate, so a later Draw has the same odds.
static SkillCast WithDamage(const SkillCast& cast, int skillDamage) {
    return {cast.skillId, cast.caster,     cast.target,     cast.attack,
            skillDamage,  cast.isCritical, cast.successRate};
}

// ---- Dragons strike harder at targets that have an electric shock

static SkillCast AgainstTheShocked(const SkillCast& cast) {
    const int damage = cast.skillDamage;
    if (!cast.target.HasConditions(Conditions::ELECTRIC_SHOCK_ID)) return cast;
    // Adds half of the damage again, both below 0: -40 becomes -40 + -20 = -60.
    return WithDamage(cast, damage + RoundToInt(static_cast<float>(damage) * 0.5f));
}
void SkillMaking::StrikeTheShocked(SkillBase& skill, const SkillCast& cast) {
    DrawAndStrike(skill, AgainstTheShocked(cast));
}
void SkillMaking::BreatheAtTheShocked(SkillBase& skill, const SkillCast& cast) {
    skill.SetHitted(Draw(cast));
    // The target is checked for a shock before this breath adds its own below, so a first breath
    // gets no bonus from itself. After a miss the strike is still added, with 0 damage.
    Strike(skill, AgainstTheShocked(cast), cast.isCritical);
    if (skill.isMissed()) return;
    skill.AddEffect(SkillEffectBase::Make(SkillEffectBase::Name::Dragon, cast));
    skill.AddEffect(std::make_shared<EffectCondition>(cast.caster, cast.target, Conditions::ELECTRIC_SHOCK_ID,
                                                      cast.skillId));
}

void SkillMaking::LookWithDragonsEye(SkillBase& skill, const SkillCast& cast) {
    skill.SetHitted(Draw(cast));
    // Unlike with the breaths, a miss leaves the skill without any effect.
    if (skill.isMissed()) return;
    UnitData &caster = cast.caster, &target = cast.target;
    TakeTreasurePoints(skill, cast.attack, caster, target);
    skill.AddPostEffect(
        std::make_shared<EffectCondition>(caster, target, Conditions::ELECTRIC_SHOCK_ID, cast.skillId));
    skill.AddPostEffect(std::make_shared<EffectCondition>(caster, target, Conditions::DRAGON_EYE_ID,
                                                          cast.skillId,
                                                          EffectConditionOptions{.updatesSpActions = true}));
}

// ---- Skills of the fire bird

void SkillMaking::FlyAtTarget(SkillBase& skill, const SkillCast& cast) {
    skill.SetHitted(Draw(cast));
    // A miss adds no strike at all, where DrawAndStrike would add one of 0 damage.
    if (skill.isHitted()) Strike(skill, cast, cast.isCritical);
}
void SkillMaking::CutMarksOfFlame(SkillBase& skill, const SkillCast& cast) {
    UnitData& target = cast.target;
    const int marks = target.userUnit().GetConditionStack(ToInt(Conditions::MARK_OF_FLAME_ID));
    // Each mark is worth a tenth of the target's greatest hit points. With 3 marks and 200 points
    // the bonus is 60, and a damage of -50 becomes -110.
    const int bonus = RoundToInt(static_cast<float>(marks) * 0.1f *
                                 static_cast<float>(target.userUnit().maxRes()[UnitResType::HP]));
    DrawAndStrike(skill, WithDamage(cast, cast.skillDamage - bonus));
    // A miss keeps the marks. A hit passes on the same count that the bonus was reckoned from.
    if (skill.isHitted())
        skill.AddEffect(std::make_shared<EffectOneConditionRelease>(cast.caster, target,
                                                                    Conditions::MARK_OF_FLAME_ID, marks));
}
void SkillMaking::ThunderWithFire(SkillBase& skill, const SkillCast& cast) {
    DrawAndStrike(skill, cast);
    if (skill.isMissed()) return;
    // The tiles to burn are those of the skill's effect area, laid out from the caster's and the
    // target's tiles.
    for (const IntVector2 gridPos : UnitMetaData::GetEffectAreaGrid(
             UserUnit::GetSkillEffectRangeType(cast.skillId), cast.caster.gridPos(), cast.target.gridPos()))
        skill.AddEffect(std::make_shared<EffectCreateObject>(cast.caster, cast.target, gridPos,
                                                             EffectCreateObject::fire));
}

std::optional<IntVector2> SkillBirdFireReturn::IsAreaFireTile(int effectRangeType, IntVector2 casterTile,
                                                              const UnitData& target,
                                                              const UnitMetaData::RangeShape& reach) {
    // The target's tile is passed for both positions, so the area doesn't depend on where the
    // caster stands. The reach does, and is tested with the way from the caster to the tile.
    for (const IntVector2 gridPos :
         UnitMetaData::GetEffectAreaGrid(effectRangeType, target.gridPos(), target.gridPos())) {
        const Tile* const tile = Rows<Tile>()[GeoMan::instance().GetTileByGridPos(gridPos)];
        if (tile && tile->isIgnited == 1 && reach.Contains(gridPos - casterTile)) return gridPos;
    }
    return std::nullopt;
}
std::optional<IntVector2> SkillBirdFireReturn::GetTeleportGridPos(
    const UnitData& caster, const std::function<bool(UnitData&)>& isWanted, bool isSimulate) {
    constexpr int skillId = ToInt(EnumData::Skills::BIRD_FIRE_RETURN);
    const int effectRangeType = UserUnit::GetSkillEffectRangeType(skillId);
    const auto reach = UnitMetaData::GetAttackAreaShape(caster.GetSkillAttackRangeType(skillId));
    std::vector<IntVector2> tiles;
    // Each living unit gives at most one tile, the first that IsAreaFireTile finds. A tile near
    // two units can be listed twice, and is then twice as likely to be drawn as one listed once.
    // An empty isWanted accepts all units.
    for (UnitData* const unit : TroopMan::instance().allUnitData())
        if (unit->isAlive() && (!isWanted || isWanted(*unit)))
            if (const auto tile = IsAreaFireTile(effectRangeType, caster.gridPos(), *unit, reach))
                tiles.push_back(*tile);
    // Without a tile there is no draw, and the index below would have nothing to point at.
    if (tiles.empty()) return std::nullopt;
    const int drawn = RandomGenerater::Next(static_cast<int>(tiles.size()), isSimulate);
    return tiles[static_cast<std::size_t>(drawn)];
}
