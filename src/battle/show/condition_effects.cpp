// Conditions that come over units and leave them: a short effect on the unit, and a sound.

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/skill_effect.h"
#include "battle/flow/fast_forward.h"
#include "battle/record/battle_recorder.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/magic_effects.h"
#include "battle/show/passive_effects.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "data/tables/conditions.h"
#include "data/tables/skills.h"
#include "ui/effects.h"

using EnumData::Conditions;

// Gives null when the condition has no row or no prefab; the callers then have no effect to wait
// for.
static engine::Ref<engine::Object> ShowLook(const UnitData& unit, int conditionId) {
    const Condition* const row = Rows<Condition>()[conditionId];
    if (!row || row->prefab.empty()) return nullptr;
    return MagicEffects::ShowOn(unit, "Condition" + std::string(row->prefab),
                                PrefabsLib::GetConditionInvokePrefab(conditionId));
}
static void PlaySound(int conditionId, bool isCast, bool isSpeedy) {
    engine::SoundManager::PlaySE(SoundsLib::GetConditionSoundEffect(conditionId, isCast, isSpeedy));
}

// Shows the condition that has gone, then the one that has come. Only the last of them is waited for.
static engine::Routine ShowConditionChange(const UnitData* unit, UnitConditions::Change change,
                                           bool isSpeedy) {
    // The change is a copy because ShowAtOnce doesn't wait for this routine, which may outlast the
    // effect that holds the original.
    engine::Ref<engine::Object> effect;
    if (change.removed) {
        // All conditions leave with the same look, that of CONDITION_RELEASE. Only the sound
        // depends on which one has gone.
        effect = ShowLook(*unit, ToInt(Conditions::CONDITION_RELEASE));
        PlaySound(change.removed->conditionId, false, isSpeedy);
    }
    if (change.added) {
        // Handed over to the pool because the variable is about to take the next effect. The two
        // looks therefore overlap instead of following each other.
        if (effect) GameObjectPool::instance().StartRoutine(Util::AwaitEffect(effect));
        effect = ShowLook(*unit, change.added->conditionId);
        PlaySound(change.added->conditionId, true, isSpeedy);
    }
    // A condition without a look has still played its sound by now.
    if (!effect) co_return;
    // The effect is seen to its end on the pool in either case. A speedy change just doesn't wait
    // for that, so the battle goes on while the effect still plays.
    const engine::RoutineHandle end = GameObjectPool::instance().StartRoutine(Util::AwaitEffect(effect));
    if (!isSpeedy) co_await end;
}

// A battle that hurries doesn't wait for effects: the condition flashes up as it comes.
static void ShowAtOnce(const UnitData& unit, const UnitConditions::Change& change, bool isSpeedy) {
    UnitFigure* const figure = UnitFigure::Of(&unit);
    // Started on the figure and not waited for, as the callers aren't routines. Replays are left
    // out even when animations are skipped.
    if (figure && FastForward::skipAnimate() && !BattleRecorder::Manager::Replay::isGoingOn)
        figure->StartRoutine(ShowConditionChange(&unit, change, isSpeedy));
}
void EffectCondition::ImmediatelyAnimateCondition() const {
    ShowAtOnce(*m_targetUnit, m_change, m_options.isSpeedyAnmation);
}
void EffectConditionSong::ImmediatelyAnimateCondition() const {
    ShowAtOnce(*m_targetUnit, m_change, m_isSpeedyAnmation);
}

engine::Routine EffectCondition::Animate() {
    const UnitData* const target = targetUnitData();
    UnitFigure* const figure = UnitFigure::Of(target);
    // Without a figure the effect ends here, before EffectBase::Animate.
    if (!figure) co_return;
    // A blocked condition shows only the figure's "Block" state, and the routine waits until the
    // figure's states are through; m_change isn't shown.
    if (m_blocked) {
        figure->Enqueue("Block");
        co_await figure->AwaitStates();
    } else {
        co_await ShowConditionChange(target, m_change, m_options.isSpeedyAnmation);
    }
    co_await EffectBase::Animate();
}

engine::Routine EffectConditionSong::Animate() {
    const UnitData* const target = targetUnitData();
    if (!UnitFigure::Of(target)) co_return;
    co_await ShowConditionChange(target, m_change, m_isSpeedyAnmation);
    // The passives of the auras are all started together. The wait after them asks PassiveEffects
    // as a whole, so it also lasts for passives that were started elsewhere.
    for (const auto& passive : m_auraPassives) PassiveEffects::Show(*passive);
    co_await engine::Until([] { return PassiveEffects::AreOver(); });
    co_await EffectBase::Animate();
}

engine::Routine EffectConditionReleaseBase::Animate() {
    const UnitData* const target = targetUnitData();
    const UnitFigure* const figure = UnitFigure::Of(target);
    // Finds the first entry that has released something. It stands for all of them: several
    // released conditions still give one look and one sound.
    const auto released =
        std::ranges::find_if(m_historyList, [](const History& each) { return each.released > 0; });
    // When nothing was released, the camera stays where it is and no sound is played.
    if (!figure || released == m_historyList.end()) co_return;
    if (auto* const camera = BattleCameraController::Main())
        camera->MoveCamera(figure->object().position().xy());
    // Left to run on the pool: the routine itself pauses for just a tenth of a second below,
    // however long the effect takes.
    if (const auto effect = ShowLook(*target, ToInt(Conditions::CONDITION_RELEASE)))
        GameObjectPool::instance().StartRoutine(Util::AwaitEffect(effect));
    PlaySound(released->unitCondition->conditionId, false, false);
    co_await engine::Seconds(0.1f);
    co_await EffectBase::Animate();
}

// Skills that put their target into several conditions show one of them for all.
engine::Routine SkillEffectBase::Animate() {
    const UnitData* const target = targetUnitData();
    const Skill* const skill = Rows<Skill>()[skillID];
    // Stays null without a target, a skill row or any effects, and also when the skill's
    // conditionEffect has no look. Each of these cases falls back to EffectBase::Animate.
    const auto effect =
        target && skill && !effects().empty() ? ShowLook(*target, skill->conditionEffect) : nullptr;
    if (effect) {
        PlaySound(skill->conditionEffect, false, false);
        // Takes the place of EffectBase::Animate, which is not run in this branch.
        co_await Util::AwaitEffect(effect);
    } else {
        co_await EffectBase::Animate();
    }
}
