// Faces drawn for screens that show a person large, 200 units and more.
#pragma once

#include "core/looks/sprites_lib.h"

namespace SpritesLib {

// The portrait for the face at a path such as "TextureAtlas/Face/Hero01"; the face itself when there is no
// larger picture.
TexturePtr GetPortrait(const std::string& facePath);

}  // namespace SpritesLib
