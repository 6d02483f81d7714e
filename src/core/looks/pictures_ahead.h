// Unpacks the pictures of a scene before it comes. The device keeps a list of those that it needed the last
// time that the player went the same way: the title leads into the hall, a battle back to the map.
#pragma once

#include <string_view>

namespace PicturesAhead {

void Load(std::string_view from, std::string_view to);
void Note(std::string_view from, std::string_view to);  // once the scene stands

}  // namespace PicturesAhead
