// Leaves only parts of the screen open to the player's fingers.
#pragma once

#include <span>
#include <vector>

#include "engine/objects/object.h"

namespace ColliderUtil {

// The area without the open ones, in pieces that don't overlap.
std::vector<engine::Rect> DivideAreaWithRectangle(const engine::Rect& area,
                                                  std::span<const engine::Rect> open);

// A copy of the template over each of the areas, as Util::GetBoundsOnUI tells them: none in the places of
// those that are too small to be touched.
std::vector<engine::Object*> CreateGameObjectsWithCollider(const engine::Object* original,
                                                           engine::Object& parent,
                                                           std::span<const engine::Rect> areas);

}  // namespace ColliderUtil
