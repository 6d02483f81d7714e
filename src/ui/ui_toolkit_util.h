// The places of widgets, and the depths of panels.
#pragma once

#include "engine/objects/object.h"

namespace engine {
class BoxCollider;
}

namespace Wendrake::UIToolkitUtil {

// The area of an object's own widget or collider, whichever is larger, in the axes of another object; also
// while hidden. Empty without either.
engine::Rect CalculateRelativeSelfWidgetBounds(const engine::Object* relativeTo,
                                               const engine::Object* content);

// The depth from which a panel lies in front of all panels of a popup; 0 when the popup is no panel itself.
int CalculateNextPanelDepth(const engine::Object* go);

}  // namespace Wendrake::UIToolkitUtil

namespace Util {

// The area in which an object is seen, in units of the screen from its middle: that of all widgets of a tree,
// or of the collider of an object in the scene.
engine::Rect GetBoundsOnUI(const engine::Object* target);
// Makes a box higher; its upper edge stays.
void SetBoxColliderOffset(engine::BoxCollider* boxCollider, float offset);
void ModifyCollierVolume(const engine::Object* object, engine::Vec2 growth);

// AddDepth moves all widgets of a tree forward, AddPanelDepth all panels, and the third both.
void AddDepth(engine::Object& tree, int amount);
void AddPanelDepth(engine::Object& tree, int amount);
void UpdateWUIidgetDepthRecursively(engine::Object& tree, int amount);
// Puts the child's panels in front of the parent's.
void SetDepthAboveParent(const engine::Object& parent, engine::Object& child);

}  // namespace Util
