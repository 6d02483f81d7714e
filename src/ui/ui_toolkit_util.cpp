/*
 * Measures where objects are seen and shifts the depths of whole trees. GetBoundsOnUI has two
 * paths: an object below a UI root is measured by its own widget or collider and, failing that, by
 * the widgets of its tree, while an object in the scene has its collider projected through the
 * main camera. The depth functions add to the depths they find, except SetDepthAboveParent, which
 * overwrites them.
 */
#include "ui/ui_toolkit_util.h"

#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/ui_root.h"
#include "ui/construction.h"

engine::Rect Wendrake::UIToolkitUtil::CalculateRelativeSelfWidgetBounds(const engine::Object* relativeTo,
                                                                        const engine::Object* content) {
    if (!relativeTo || !content) return {};
    const auto* const widget = content->Get<engine::Widget>();
    const auto* const collider = content->Get<engine::BoxCollider>();
    engine::Rect covers, touchable;
    if (widget && widget->IsEnabled()) covers = engine::InAxesOf(*relativeTo, *content, widget->Bounds());
    if (collider && collider->IsEnabled())
        touchable = engine::InAxesOf(*relativeTo, *content, collider->Area());
    // Size here means width plus height, not the product. A widget of 100 by 20 counts 120 and
    // loses to a collider of 70 by 60 with 130; on a tie the collider wins. A missing or disabled
    // component leaves its rectangle empty.
    return covers.width + covers.height > touchable.width + touchable.height ? covers : touchable;
}

int Wendrake::UIToolkitUtil::CalculateNextPanelDepth(const engine::Object* go) {
    int depth = 0;
    if (!go || !go->Get<engine::Panel>()) return depth;
    for (const engine::Panel* panel : go->GetAllInChildren<engine::Panel>(true))
        depth = std::max(depth, panel->depth());
    // This is the highest depth itself, 7 for panels at 3 and 7, and never below 0, where the
    // search starts.
    return depth;
}

engine::Rect Util::GetBoundsOnUI(const engine::Object* target) {
    const engine::Object* const root = GetUIRoot();
    const engine::UIRoot* const screen = root ? root->Get<engine::UIRoot>() : nullptr;
    if (!target || !screen) return {};
    if (target->GetInParents<engine::UIRoot>()) {
        const engine::Rect own = Wendrake::UIToolkitUtil::CalculateRelativeSelfWidgetBounds(root, target);
        // An object without a width, such as a bare container, falls through to the widgets of its
        // tree.
        if (own.width > 0) return own;
        return engine::BoundsOfWidgets(*root, *target, true)
            .value_or(engine::Rect());  // for an object without a size of its own
    }

    const auto* const collider = target->Get<engine::BoxCollider>();
    const engine::Camera* const camera = engine::Camera::Main();
    if (!collider || !camera) return {};
    const engine::Rect view = screen->View(), box = collider->WorldBounds();
    const auto onScreen = [&](engine::Vec2 place) {
        // Viewport places are shares of the view. With a view from (-640, -360) of 1280 by 720,
        // the share (0.5, 0.5) becomes (0, 0).
        return camera->WorldToViewport(place) * view.size() + engine::Vec2{view.x, view.y};
    };
    const engine::Vec2 low = onScreen({box.x, box.y}),
                       high = onScreen({box.x + box.width, box.y + box.height});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Util::SetBoxColliderOffset(engine::BoxCollider* boxCollider, float offset) {
    if (!boxCollider) return;
    const engine::Rect before = boxCollider->Area();
    boxCollider->SetSize({before.width, before.height + offset});
    // The centre sinks by half the growth. A box 40 high around 0 that grows by 10 becomes 50 high
    // around -5, so its upper edge stays at 20.
    boxCollider->SetCenter({before.center().x, before.center().y - offset / 2});
}

void Util::ModifyCollierVolume(const engine::Object* object, engine::Vec2 growth) {
    auto* const collider = object ? object->Get<engine::BoxCollider>() : nullptr;
    if (collider && growth != engine::Vec2()) collider->SetSize(collider->size() + growth);
}

void Util::AddDepth(engine::Object& tree, int amount) {
    for (engine::Widget* const widget : tree.GetAllInChildren<engine::Widget>(true))
        widget->SetDepth(widget->depth() + amount);
}

void Util::AddPanelDepth(engine::Object& tree, int amount) {
    // Inner panels are moved first: a panel without a depth of its own still has that of the panel around it.
    for (engine::Panel* const panel : tree.GetAllInChildren<engine::Panel>(true) | std::views::reverse)
        panel->SetDepth(panel->depth() + amount);
}

void Util::UpdateWUIidgetDepthRecursively(engine::Object& tree, int amount) {
    AddDepth(tree, amount);
    AddPanelDepth(tree, amount);
}

void Util::SetDepthAboveParent(const engine::Object& parent, engine::Object& child) {
    const engine::Panel* const below = parent.Get<engine::Panel>();
    if (!below) return;
    // The panels all get the same depth: under a parent at 10, panels at 3 and 8 both become 11.
    for (engine::Panel* const panel : child.GetAllInChildren<engine::Panel>())
        panel->SetDepth(below->depth() + 1);
}
