// Small operations on scene objects and their trees.
#pragma once

#include <span>

#include "engine/camera.h"
#include "engine/object.h"

namespace Util {

// The names from the root down: "Root/Panel/Label".
std::string GetPath(const engine::Object& node);

// The component on the object, or on the one below it at a path; none when anything is missing.
template <class T>
T* GetSpecificComponent(const engine::Object* node, std::string_view childPath = {}) {
    if (node && !childPath.empty()) node = node->Find(childPath);
    return node ? node->Get<T>() : nullptr;
}

// What to scale things of the scene by that must fit the screen's width: 1, and less where it is narrower than
// 16:9.
float GetAspectMagic();

}  // namespace Util

namespace MUtilEngine {

// The first of that name, the node itself included, each child's tree before the next child.
engine::Object* Search(engine::Object& node, std::string_view name);

void Activate(engine::Object& node);  // with everything below it
void DeActivate(engine::Object& node);
void ActivateAllChildren(engine::Object& node);  // without the node itself
void DeActivateAllChildren(engine::Object& node);
// The same for large trees, one object a frame.
engine::Routine ActivateWithCoroutine(engine::Ref<engine::Component> component);
engine::Routine ActivateAllChildrenWithCoroutine(engine::Ref<engine::Object> node);

void DestroyAllChidren(engine::Object& node);  // at once, the first child first
void DestroyAll(std::span<const engine::Ref<engine::Object>> objects);

void AllCameraEnable(bool isEnable);  // those that are active
engine::Vec3 ToLocalPosFromScreenPos(const engine::Camera& camera, engine::Vec2 screenPos,
                                     const engine::Object& node);
engine::Vec3 ToLocalDeltaFromScreenDelta(const engine::Camera& camera, engine::Vec2 screenDelta,
                                         const engine::Object& node);

}  // namespace MUtilEngine
