// How near the battle's camera comes: half the height that is seen. It is more where the screen is narrower
// than 16:9, so that the same width is seen.
#pragma once

#include "core/scene_util.h"

namespace Util {

// Where it rests, and how far two fingers may pull it beyond that.
inline float GetZoomInMax() { return 1.8f / GetAspectMagic(); }
inline float GetZoomOutMax() { return 5 / GetAspectMagic(); }
inline float GetForceZoomInMax() { return 1.6199999f / GetAspectMagic(); }
inline float GetForceZoomOutMax() { return 5.25f / GetAspectMagic(); }

// Where a battle begins: as the player has left the last one.
float GetZoomInit();
void SetZoomSize(float size);

}  // namespace Util
