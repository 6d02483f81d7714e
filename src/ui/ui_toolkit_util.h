// Where widgets lie, and how deep panels.
#pragma once

#include "engine/objects/object.h"

namespace engine {
class BoxCollider;
}

namespace Wendrake::UIToolkitUtil {

// What the object itself covers, hidden or not, in the axes of another: its widget or its collider, whichever
// is larger; an empty rectangle without either.
engine::Rect CalculateRelativeSelfWidgetBounds(const engine::Object* relativeTo,
                                               const engine::Object* content);

// The depth from which something lies in front of all panels of a popup; 0 for what is no panel itself.
int CalculateNextPanelDepth(const engine::Object* go);

}  // namespace Wendrake::UIToolkitUtil

namespace Util {

// Where something is seen, in units of the screen from its middle: all widgets of a tree, or the collider of
// something in the scene.
engine::Rect GetBoundsOnUI(const engine::Object* target);
// Makes a box higher downwards; its upper edge stays.
void SetBoxColliderOffset(engine::BoxCollider* boxCollider, float offset);
void ModifyCollierVolume(const engine::Object* object, engine::Vec2 growth);

// Moves all widgets of a tree so much forward, or all panels, or both.
void AddDepth(engine::Object& tree, int amount);
void AddPanelDepth(engine::Object& tree, int amount);
void UpdateWUIidgetDepthRecursively(engine::Object& tree, int amount);
// Puts the child's panels in front of the parent's.
void SetDepthAboveParent(const engine::Object& parent, engine::Object& child);

}  // namespace Util
