// Orders to live objects, as developers type them: an operation to call, or a field to set.
//
//     Setting:PanelSetting.ClosePanel
//     UI Root/Setting:Sprite.size=600,400
#pragma once

#include <string>
#include <string_view>

// Runs the order and answers what became of it.
std::string RunObjectCommand(std::string_view typed);
