// Covers the screen with colliders, so that only parts of it can be touched.
#pragma once

#include <span>
#include <vector>

#include "engine/objects/object.h"

namespace ColliderUtil {

// The area without its open parts, in pieces that don't overlap.
std::vector<engine::Rect> DivideAreaWithRectangle(const engine::Rect& area,
                                                  std::span<const engine::Rect> open);

// Creates a copy of the template over each area. Areas are those of Util::GetBoundsOnUI; one that is too
// small to be touched gets none.
std::vector<engine::Object*> CreateGameObjectsWithCollider(const engine::Object* original,
                                                           engine::Object& parent,
                                                           std::span<const engine::Rect> areas);

}  // namespace ColliderUtil
