#include "ui/ui_toolkit_util.h"

#include "engine/collider.h"
#include "engine/widgets/panel.h"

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
