// The marker of an instance on the world map.
#pragma once

#include <string_view>

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

namespace EventPlace {

// `name` is a text's key; `picture` names a picture of "TextureAtlas/WorldMap/Place".
void Show(engine::Object& marker, std::string_view name, std::string_view picture,
          engine::Callback<void()> onClick);

}  // namespace EventPlace
