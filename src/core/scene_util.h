// Small operations on scene objects and their trees.
#pragma once

#include "engine/objects/object.h"

namespace Util {

// The names from the root down: "Root/Panel/Label".
std::string GetPath(const engine::Object& node);

// The component on the object, or on the one below it at a path; none when anything is missing.
template <class T>
T* GetSpecificComponent(const engine::Object* node, std::string_view childPath = {}) {
    if (node && !childPath.empty()) node = node->Find(childPath);
    return node ? node->Get<T>() : nullptr;
}

// The scale for objects of the scene that must fit the screen's width: 1, and less where it is narrower than
// 16:9.
float GetAspectMagic();

}  // namespace Util

namespace Extensions {

// DeleteChild and DisposeChild empty a list at once, the last child first. DisposeChild gives every child
// back to the pool that made it, and destroys one that no pool knows.
void DeleteChild(engine::Object& parent);
void DisposeChild(engine::Object& parent);

}  // namespace Extensions
