// Orders to live objects, as developers type them: an operation to call, or a field to see or to set.
//
//     Setting:PanelSetting.ClosePanel
//     UI Root/Setting:Sprite              tells its fields
//     UI Root/Setting:Sprite.size
//     UI Root/Setting:Sprite.size=600,400
#pragma once

#include <string>
#include <string_view>

#include "engine/objects/value.h"

struct ObjectAnswer {
    std::string text;          // the result of the order
    engine::Value value = {};  // the value of the field that was asked for
};
ObjectAnswer RunObjectCommand(std::string_view typed);
