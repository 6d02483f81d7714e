/*
 * Plays the use of an item: the user's gesture, then a panel for the target while the base effect
 * runs.
 */
#include "battle/effects/effect_use_item.h"
#include "battle/hud/show_panel_animation.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"

// The unit that uses the item holds it up first.
engine::Routine EffectUseItem::Animate() {
    const UnitData *const user = triggerUnitData(), *const target = targetUnitData();
    if (!isApplied() || !target) co_return;
    if (user && user->figure) {
        user->figure->Enqueue("UseItem");
        co_await user->figure->AwaitStates();
    }
    using Panel = ShowPanelAnimation;
    // Started without waiting, so that panel and effect run side by side; the routine ends when
    // both are done.
    const engine::RoutineHandle panel =
        target->figure
            ? target->figure->StartRoutine(Panel::ShowAlone(Panel::Target::right, target, effects()))
            : engine::RoutineHandle();
    co_await EffectBase::Animate();
    co_await panel;
}
