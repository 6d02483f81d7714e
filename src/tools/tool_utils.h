// Small helps for the developers' tools.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"
#include "engine/objects/object.h"

namespace engine {
class Camera;
}

namespace MUtils {

std::string GetProjectName();  // the name of the folder around the client's data folder

// Whether a click follows the last one within limitTime seconds, at nearly the same place. A third click
// counts again.
bool CheckGUIDoubleClick(engine::Vec2 pointer, float threshold, float limitTime);

// The first object of that name: the top itself, or the first child with all below it, then the next.
engine::Object* Search(engine::Object& top, std::string_view name);
// Classes of components whose names contain the part, in any case.
std::vector<std::string> GetTypesByName(std::string_view part);

// switches the colliders of all visible objects below the top
void setColliderEnable(engine::Object& top, bool isEnabled);
void AllCameraEnable(bool isEnabled);
// Activates one object a frame, so that a large screen appears bit by bit.
engine::Routine ActivateAllChildrenWithCoroutine(engine::Ref<engine::Object> top);
engine::Vec2 ToLocalPosFromScreenPos(const engine::Camera& camera, engine::Vec2 screenPos,
                                     const engine::Object& object);
engine::Vec2 ToLocalDeltaFromScreenDelta(const engine::Camera& camera, engine::Vec2 screenDelta,
                                         const engine::Object& object);

}  // namespace MUtils
