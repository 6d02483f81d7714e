// Where widgets lie, and how deep panels.
#pragma once

#include "engine/object.h"

namespace Wendrake::UIToolkitUtil {

// What the object itself covers, hidden or not, in the axes of another: its widget or its collider, whichever
// is larger; an empty rectangle without either.
engine::Rect CalculateRelativeSelfWidgetBounds(const engine::Object* relativeTo,
                                               const engine::Object* content);

// The depth from which something lies in front of all panels of a popup; 0 for what is no panel itself.
int CalculateNextPanelDepth(const engine::Object* go);

}  // namespace Wendrake::UIToolkitUtil
