/*
 * Shifts the held widget by the change in depth.
 */
#include "ui/prefab_instance.h"

#include "ui/ui_toolkit_util.h"

COMPONENT(PrefabInstance)

void PrefabInstance::SetDepth(int depth) {
    // From 10 to 25 adds 15; the new depth is kept even without a widget.
    const int change = depth - std::exchange(m_depth, depth);
    if (inst()) Util::AddDepth(*inst(), change);
}
