/*
 * Stretches a pooled effect from one unit to another, and uses it for a chain of fire.
 * EffectFireChain starts the flames and the hit effect without waiting for them, then leaves the
 * number and the reaction to EffectHP.
 */
#include "battle/show/leaping_effect.h"

#include "battle/effects/effect_fire_chain.h"
#include "battle/show/magic_effects.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/client_const.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "ui/effects.h"

engine::Object* LeapingEffect::Show(std::string_view pool, const engine::Object* prefab, const UnitData& from,
                                    const UnitData& to) {
    const UnitFigure *const first = UnitFigure::Of(&from), *const second = UnitFigure::Of(&to);
    if (!first || !second) return nullptr;
    GameObjectPool& pools = GameObjectPool::instance();
    // The pool is made at first use; later calls find it by name and don't need the template.
    if (!pools.IsExist(pool) && prefab) pools.MakePool(pool, prefab, true, 1);
    engine::Object* const effect = pools.GetObject(pool);
    if (!effect) return nullptr;

    const engine::Vec3 start = first->object().position() + MagicEffects::BesideFigure(from),
                       end = second->object().position() + MagicEffects::BesideFigure(to);
    const float x = end.x - start.x, y = end.y - start.y;
    constexpr float degrees = 57.29578f, lengthOfATile = 0.4f;  // lengthOfATile: in the effect's template
    effect->SetParent(nullptr, false);
    effect->SetLocalPosition(start + effect->localPosition());
    // The effect must lie along the x axis in its template: a target as far up as to the right
    // turns it by 45 degrees.
    effect->SetLocalRotation(std::atan2(y, x) * degrees);
    // Just the length is stretched: two tiles of distance give a scale of 0.8.
    effect->SetLocalScale({std::hypot(x, y) / ClientConst::UNIT_SIZE * lengthOfATile, 1});
    return effect;
}

engine::Routine EffectFireChain::Animate() {
    const UnitData *const from = triggerUnitData(), *const to = targetUnitData();
    UnitFigure* const figure = UnitFigure::Of(to);
    if (!NeedToRecord() || !from || !figure) co_return;
    if (engine::Object* const flames = LeapingEffect::Show(
            "EffectFireChain", PrefabsLib::GetSkillPrefab("skill_effect_ChainFire1"), *from, *to))
        GameObjectPool::instance().StartRoutine(Util::AwaitEffect(flames));
    Util::ShowEffect("NormalSkill" + std::to_string(m_skillId), "skill_effect_ChainFire1_Hit",
                     &figure->object(), MagicEffects::BesideFigure(*to));
    co_await EffectHP::Animate();
}
