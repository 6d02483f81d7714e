#include "ui/ui_toolkit_util.h"

#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/ui_root.h"
#include "ui/construction.h"

using namespace engine;

Rect Wendrake::UIToolkitUtil::CalculateRelativeSelfWidgetBounds(const Object* relativeTo,
                                                                const Object* content) {
    if (!relativeTo || !content) return {};
    const auto* const widget = content->Get<Widget>();
    const auto* const collider = content->Get<BoxCollider>();
    Rect covers, touchable;
    if (widget && widget->IsEnabled()) covers = InAxesOf(*relativeTo, *content, widget->Bounds());
    if (collider && collider->IsEnabled()) touchable = InAxesOf(*relativeTo, *content, collider->Area());
    return covers.width + covers.height > touchable.width + touchable.height ? covers : touchable;
}

int Wendrake::UIToolkitUtil::CalculateNextPanelDepth(const Object* go) {
    int depth = 0;
    if (!go || !go->Get<Panel>()) return depth;
    for (const Panel* panel : go->GetAllInChildren<Panel>(true)) depth = std::max(depth, panel->depth());
    return depth;
}

Rect Util::GetBoundsOnUI(const Object* target) {
    const Object* const root = GetUIRoot();
    const UIRoot* const screen = root ? root->Get<UIRoot>() : nullptr;
    if (!target || !screen) return {};
    if (target->GetInParents<UIRoot>()) return BoundsOfWidgets(*root, *target, true).value_or(Rect());

    const auto* const collider = target->Get<BoxCollider>();
    const Camera* const camera = Camera::Main();
    if (!collider || !camera) return {};
    const Rect view = screen->View(), box = collider->WorldBounds();
    const auto onScreen = [&](Vec2 place) {
        return camera->WorldToViewport(place) * view.size() + Vec2{view.x, view.y};
    };
    const Vec2 low = onScreen({box.x, box.y}), high = onScreen({box.x + box.width, box.y + box.height});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Util::SetBoxColliderOffset(BoxCollider* boxCollider, float offset) {
    if (!boxCollider) return;
    const Rect before = boxCollider->Area();
    boxCollider->SetSize({before.width, before.height + offset});
    boxCollider->SetCenter({before.center().x, before.center().y - offset / 2});
}

void Util::AddDepth(Object& tree, int amount) {
    for (Widget* const widget : tree.GetAllInChildren<Widget>(true))
        widget->SetDepth(widget->depth() + amount);
}

void Util::SetDepthAboveParent(const Object& parent, Object& child) {
    const Panel* const below = parent.Get<Panel>();
    if (!below) return;
    for (Panel* const panel : child.GetAllInChildren<Panel>()) panel->SetDepth(below->depth() + 1);
}
