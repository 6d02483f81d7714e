#include "ui/prefab_instance.h"

#include "engine/widgets/widget.h"

COMPONENT(PrefabInstance)

void PrefabInstance::SetDepth(int depth) {
    const int change = depth - std::exchange(m_depth, depth);
    if (change == 0 || !inst()) return;
    for (engine::Widget* widget : inst()->GetAllInChildren<engine::Widget>(true))
        widget->SetDepth(widget->depth() + change);
}
