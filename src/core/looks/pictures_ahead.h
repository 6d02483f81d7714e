// The pictures of the hall and the map, which are unpacked while the title waits. The device keeps the list
// of those that it had there the last time.
#pragma once

namespace PicturesAhead {

void Note();  // while the hall or the map stands
void Load();

}  // namespace PicturesAhead
