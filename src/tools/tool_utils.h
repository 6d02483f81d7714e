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

std::string GetProjectName();  // the folder that the client's data folder lies in

// Whether a click follows the last one at nearly the same place within so many seconds. A third one counts
// again.
bool CheckGUIDoubleClick(engine::Vec2 pointer, float threshold, float limitTime);

// The first object of that name: itself, or the first child with all below it, then the next.
engine::Object* Search(engine::Object& top, std::string_view name);
// Classes of components whose names have that part, in any case.
std::vector<std::string> GetTypesByName(std::string_view part);

void setColliderEnable(engine::Object& top, bool isEnabled);  // of all that is seen below it
void AllCameraEnable(bool isEnabled);
// One object a frame, so that a large screen appears bit by bit.
engine::Routine ActivateAllChildrenWithCoroutine(engine::Ref<engine::Object> top);
engine::Vec2 ToLocalPosFromScreenPos(const engine::Camera& camera, engine::Vec2 screenPos,
                                     const engine::Object& object);
engine::Vec2 ToLocalDeltaFromScreenDelta(const engine::Camera& camera, engine::Vec2 screenDelta,
                                         const engine::Object& object);

}  // namespace MUtils
