// The zoom of the battle's camera: half the visible height. It is larger on screens narrower than 16:9, so
// that the same width is seen.
#pragma once

#include "core/client_const.h"
#include "core/scene_util.h"

namespace Util {

// The nearest and farthest zoom at which the camera rests; two fingers may pull it a little beyond.
inline float GetZoomInMax() { return ClientConst::ORTHOGRAPHICSIZE_ZOOM_IN / GetAspectMagic(); }
inline float GetZoomOutMax() { return ClientConst::ORTHOGRAPHICSIZE_ZOOM_OUT / GetAspectMagic(); }
inline float GetForceZoomInMax() { return 1.6199999f / GetAspectMagic(); }
inline float GetForceZoomOutMax() { return 5.25f / GetAspectMagic(); }

// The zoom at which a battle begins: where the player left the last one.
float GetZoomInit();
void SetZoomSize(float size);

}  // namespace Util
