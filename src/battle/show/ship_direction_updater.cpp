/*
 * Turns a boat by choosing its clip and mirroring it, and makes boat and unit bob together. The
 * direction is first read from the UnitView above it when the component starts; later turns come
 * through Turn. The bobbing writes the sprite offset of both objects, so the unit's offset has to
 * be restored when the boat goes.
 */
#include "battle/show/ship_direction_updater.h"

#include "battle/show/unit_view.h"
#include "core/texts/format.h"
#include "engine/objects/tween.h"

COMPONENT(ShipDirectionUpdater)

void ShipDirectionUpdater::Describe(engine::ComponentClass& type) {
    type.Field("spritePrefixFormat", &ShipDirectionUpdater::spritePrefixFormat);
}

void ShipDirectionUpdater::Turn(Zorvik::UnitDirection direction) {
    // Both sideways directions share the L clip, and flipX mirrors it for right. With the default
    // format, L becomes "Ship_L".
    constexpr std::string_view postfixes[] = {"B", "L", "L", "F"};
    if (auto* const animator = object().Get<kit2dSpriteAnimator>())
        animator->Play(Format(spritePrefixFormat, postfixes[ToInt(direction) % 4]));
    if (auto* const sprite = object().Get<engine::SpriteRenderer>())
        sprite->flipX = direction == Zorvik::UnitDirection::right;
}

void ShipDirectionUpdater::OnCreated() {
    if (auto* const animator = object().Get<kit2dSpriteAnimator>())
        animator->SetLibrary(object().Get<kit2dSpriteAnimation>());
}

void ShipDirectionUpdater::OnStarted() {
    if (const auto* const view = object().GetInParents<UnitView>()) Turn(view->direction());
}

// The boat and its unit bob. That ends each time the unit is hidden.
void ShipDirectionUpdater::OnEnabled() {
    const auto bob = [this](float height) {
        const auto* const view = object().GetInParents<UnitView>();
        for (const engine::Object* const each : {&object(), view ? &view->object() : nullptr})
            if (auto* const sprite = each ? each->Get<engine::SpriteRenderer>() : nullptr)
                sprite->offset.y = UnitView::footOffset + height;
    };
    // The height swings between 0 and 0.1 above footOffset.
    engine::Tween::ValueTo(object(), 0.0f, 0.1f,
                           {.easeType = engine::EaseType::easeInOutQuad,
                            .loopType = engine::LoopType::pingPong,
                            .onUpdate = {this, bob}});
}

// The unit's sprite belongs to the parent and would otherwise keep the height of the last bob.
void ShipDirectionUpdater::OnDestroyed() {
    const auto* const view = object().GetInParents<UnitView>();
    auto* const sprite = view ? view->object().Get<engine::SpriteRenderer>() : nullptr;
    if (sprite) sprite->offset.y = UnitView::footOffset;
}
