/*
 * Collects the passives that bonds give and plays one effect over each unit concerned.
 * onPassiveGiven feeds AddRelationEffect, which keeps a single candidate per unit in m_shown;
 * OnUpdate later takes that candidate, so passives given between two updates compete for one
 * effect. The routine and OnUpdate share isPlaying, which keeps a second effect from starting
 * while one runs.
 */
#include "battle/show/relation_effects.h"

#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "engine/device/sound.h"
#include "ui/effects.h"

COMPONENT(RelationEffects)

void RelationEffects::OnCreated() {
    UnitRelationMan::instance().onPassiveGiven.Add({this, &RelationEffects::AddRelationEffect});
}

void RelationEffects::AddRelationEffect(UnitData& unit, Trigger trigger, bool isBuff) {
    Shown& shown = m_shown[&unit];
    const auto kind = [&shown](Trigger of) -> bool& { return shown.kinds[static_cast<std::size_t>(of)]; };
    if (kind(trigger)) return;
    if (!shown.waiting) {
        shown.waiting = {trigger, isBuff};
        return;
    }
    // The bond that isn't chosen counts as shown.
    const Trigger waiting = shown.waiting->first;
    // Only a good bond replaces a waiting bad one; otherwise the first stays. With a bad A waiting
    // and a good B arriving, A is marked as shown and B waits.
    const bool isBetter = isBuff && !shown.waiting->second;
    if (waiting != trigger) kind(isBetter ? waiting : trigger) = true;
    if (isBetter) shown.waiting = {trigger, isBuff};
}

void RelationEffects::OnUpdate() {
    for (auto& [unit, shown] : m_shown) {
        if (!shown.waiting || !unit->isActive()) continue;  // a unit that is still to come shows it then
        const auto effect = std::exchange(shown.waiting, std::nullopt);
        // The kind is used up even if nothing plays, because another effect is running or the unit
        // has no figure.
        shown.kinds[static_cast<std::size_t>(effect->first)] = true;
        if (!shown.isPlaying && unit->figure) StartRoutine(PlayRelationEffect(unit, effect->second));
    }
}

engine::Routine RelationEffects::PlayRelationEffect(UnitData* unit, bool isBuff) {
    GameObjectPool& pool = GameObjectPool::instance();
    const char* const name = isBuff ? "Effect_Relation_Buff" : "Effect_Relation_Debuff";
    pool.MakePool(name, PrefabsLib::GetSkillPrefab(isBuff ? "Fx_Relation_Buff" : "Fx_Relation_Debuff"), true,
                  1);
    const engine::Ref<engine::Object> effect = pool.GetObject(name);
    if (!effect) co_return;
    effect->SetParent(&unit->figure->object(), false);
    effect->SetLocalPosition({});
    engine::SoundManager::PlaySE(SoundsLib::GetAudioClip(isBuff ? "SE/SE_M_Buff1" : "SE/SE_M_Debuff1"));
    m_shown[unit].isPlaying = true;
    co_await Util::AwaitEffect(effect);
    m_shown[unit].isPlaying = false;
}
