/*
 * Plays the looks of skills with objects taken from named pools. The routines build a pool name
 * from a prefix and the skill's enum name, find the template, take an object, start the sound and
 * wait for Util::AwaitEffect. TakeOver hangs an effect on a unit's figure, while ShowAt puts it at
 * a free place in the scene. ShowNormal may end before its effect does, so that the next one can
 * overlap it. ShowOn leaves the wait to its caller, and Flash hands it to the pool.
 */
#include "battle/show/magic_effects.h"

#include "battle/effects/shown_effects.h"
#include "battle/flow/battle_view.h"
#include "battle/flow/control_flow.h"
#include "battle/rules/skill_util.h"
#include "battle/show/leaping_effect.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/coordinate_system.h"
#include "core/enums/skills.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "data/tables/skills.h"
#include "engine/device/sound.h"
#include "ui/effects.h"

using EnumData::SkillEffect;
using EnumData::Skills;

static const Skill* Find(int skillId) { return Rows<Skill>()[skillId]; }
// The prefix keeps the different looks of one skill in pools of their own, since a pool is made
// from a single template.
static std::string PoolName(std::string_view kind, int skillId) {
    return std::string(kind) + EnumName(static_cast<Skills>(skillId));
}
static void PlaySE(std::string_view name) {
    if (!name.empty()) engine::SoundManager::PlaySE(SoundsLib::BuildMagicSE(name));
}

// Puts an effect at the parent's place; none without a template.
static engine::Object* Take(const std::string& pool, const engine::Object* prefab, engine::Object* parent,
                            int count = 1) {
    GameObjectPool& pools = GameObjectPool::instance();
    // Without a template no pool is made here, but GetObject is still asked, so a pool made
    // earlier under this name can serve.
    if (prefab) pools.MakePool(pool, prefab, true, count);
    engine::Object* const effect = pools.GetObject(pool);
    if (!effect) return nullptr;
    // An object from the pool may have been used elsewhere before, so its place and scale are set
    // anew under this parent. Callers that want another place have to set it after this.
    effect->SetParent(parent, false);
    effect->SetLocalPosition({});
    effect->SetLocalScale({1, 1});
    return effect;
}

engine::Vec2 MagicEffects::BesideFigure(const UnitData& unit) {
    using CoordinateSystem::convertGridPosToWorldPos;
    // The difference of two world positions: with the base unit on tile 3, 4 and this one on 4, 4,
    // it is the way from the first tile to the second. It is zero when both stand on the same
    // tile.
    return convertGridPosToWorldPos(unit.gridPos()) - convertGridPosToWorldPos(unit.baseUnit().gridPos());
}
static engine::Object* TakeOver(const UnitData& unit, const std::string& pool, const engine::Object* prefab,
                                int count = 1) {
    // A unit without a figure gives null before a pool is made or an object taken.
    UnitFigure* const figure = UnitFigure::Of(&unit);
    engine::Object* const effect = figure ? Take(pool, prefab, &figure->object(), count) : nullptr;
    if (effect) effect->SetLocalPosition(MagicEffects::BesideFigure(unit));
    return effect;
}

engine::Routine MagicEffects::ShowNormal(int skillId, const UnitData* caster, const UnitData* target) {
    const Skill* const skill = Find(skillId);
    if (!skill) co_return;
    const bool isWide = skill->skillEffect == ToInt(SkillEffect::WIDE_AREA);
    // This one skill asks for as many pooled objects as it has strikes, the others for one.
    const int count =
        skillId == ToInt(Skills::BIRD_FIRE_MOMENT) ? SkillUtil::GetSkillIterAtkCount(skillId) : 1;
    // A wide skill reads the caster and any other the target, so the pointer that is chosen must
    // not be null.
    engine::Object* const effect = TakeOver(*(isWide ? caster : target), PoolName("NormalSkill", skillId),
                                            PrefabsLib::GetSkillPrefab(skillId), count);
    if (!effect) co_return;
    PlaySE(skill->SE);
    // The pool runs this wait, not the present routine, so the effect is looked after to its end
    // even if the present routine returns earlier.
    const engine::RoutineHandle end = GameObjectPool::instance().StartRoutine(Util::AwaitEffect(effect));
    // An interval of 250 means a wait of 0.25 seconds, whether or not the effect is over by then.
    // Without an interval, FIRE_MOMENT skills go on at once, and the others wait for the end of
    // the effect.
    if (skill->fxInterval > 0)
        co_await engine::Seconds(static_cast<float>(skill->fxInterval) * 0.001f);
    else if (skill->skillEffect != ToInt(SkillEffect::FIRE_MOMENT))
        co_await end;
}

engine::Routine MagicEffects::ShowChain(int skillId, const UnitData* from, const UnitData* to) {
    const engine::Ref<engine::Object> effect = LeapingEffect::Show(
        PoolName("ChainSkill", skillId), PrefabsLib::GetSkillChainPrefab(skillId), *from, *to);
    if (!effect) co_return;
    if (const Skill* const skill = Find(skillId)) PlaySE(skill->SE);
    co_await Util::AwaitEffect(effect);
    co_await engine::Seconds(0.1f);
}

// The routine keeps its own copy of the pool's name, because its callers pass a temporary that is
// gone once they have returned.
static engine::Routine ShowAt(engine::Vec3 place, std::string pool, const engine::Object* prefab,
                              std::string_view sound) {
    const engine::Ref<engine::Object> effect = Take(pool, prefab, nullptr);
    if (!effect) co_return;
    // Take has just moved the effect to zero, so the place can be set only now. Without a parent,
    // it is a place in the scene.
    effect->SetLocalPosition(place);
    PlaySE(sound);
    co_await Util::AwaitEffect(effect);
}
engine::Routine MagicEffects::ShowSpecial(int skillId, engine::Vec3 place) {
    const Skill* const skill = Find(skillId);
    return ShowAt(place, PoolName("SpecialSkill", skillId), PrefabsLib::GetSkillSpcPrefab(skillId),
                  skill ? skill->specialSE : "");
}
engine::Routine MagicEffects::ShowUncast(int skillId, bool isSpecial, engine::Vec3 place) {
    const Skill* const skill = Find(skillId);
    const engine::Object* own =
        isSpecial ? PrefabsLib::GetSkillSpcPrefab(skillId) : PrefabsLib::GetSkillPrefab(skillId);
    // These pools are separate from those of cast skills, since they may be filled with the burst
    // of light instead of the skill's own template.
    return ShowAt(place, PoolName(isSpecial ? "UncastSpecial" : "Uncast", skillId),
                  own ? own : PrefabsLib::GetSkillPrefab("skill_spc_effect7"),
                  !skill      ? std::string_view()
                  : isSpecial ? skill->specialSE
                              : skill->SE);
}

engine::Routine MagicEffects::ShowMissed(int skillId, const UnitData* target) {
    const Skill* const skill = Find(skillId);
    if (!skill) co_return;
    std::string name(skill->fxPrefab);
    // Digits and dashes are dropped wherever they stand, and "02" is added: a name like "fire-01"
    // becomes "fire" and then "fire02". If nothing is left, nothing is shown.
    std::erase_if(name, [](char c) { return c == '-' || (c >= '0' && c <= '9'); });
    if (name.empty()) co_return;
    const engine::Ref<engine::Object> effect =
        TakeOver(*target, PoolName("MissSkill", skillId), PrefabsLib::GetSkillPrefab(name + "02"));
    if (!effect) co_return;
    PlaySE(skill->SE);
    co_await Util::AwaitEffect(effect);
}

engine::Ref<engine::Object> MagicEffects::ShowOn(const UnitData& unit, const std::string& pool,
                                                 const engine::Object* prefab) {
    // TakeOver would ask the pool even without a template, so that case ends here. The caller has
    // to see to it that the effect returns to its pool.
    return prefab ? TakeOver(unit, pool, prefab) : nullptr;
}

void MagicEffects::Flash(const UnitData& unit, const std::string& pool, const engine::Object* prefab) {
    if (const engine::Ref<engine::Object> effect = ShowOn(unit, pool, prefab))
        GameObjectPool::instance().StartRoutine(Util::AwaitEffect(effect));
}

void MagicEffects::ShowArrival(UnitData& unit) {
    BattleView* const view = Turns().view;
    if (!view || runningBattle.fastforward()) return;
    view->MoveCamera(unit);
    Flash(unit, "UnitAppearEffect", PrefabsLib::m_unitAppearEffect());
}

engine::Routine EffectDragonAnger::Animate() {
    constexpr int skillId = ToInt(Skills::DRAGON_ANGER);
    const UnitData *const hitter = triggerUnitData(), *const fallen = targetUnitData();
    // Both looks appear on the fallen unit, unless the skill's row says that it covers a wide
    // area; then ShowNormal shows it around the hitter.
    if (hitter->userUnit().isProjectile())
        co_await MagicEffects::ShowMissed(skillId, fallen);
    else
        co_await MagicEffects::ShowNormal(skillId, hitter, fallen);
}

// The effect isn't waited for, since several units come out at the same time.
engine::Routine EffectComeOut::Animate() {
    MagicEffects::Flash(*targetUnitData(), "SpawnEffect", PrefabsLib::spawnEffect());
    co_return;
}
