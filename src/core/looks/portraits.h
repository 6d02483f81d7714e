// Faces drawn for screens that show somebody large, 200 units and more.
#pragma once

#include "core/looks/sprites_lib.h"

namespace SpritesLib {

// Of the face at that path, "TextureAtlas/Face/Hero01". Where there is no large picture it is the ordinary
// one.
TexturePtr GetPortrait(const std::string& facePath);

}  // namespace SpritesLib
