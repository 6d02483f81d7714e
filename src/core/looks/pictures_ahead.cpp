/*
 * Stores, for the way from one scene to another, the paths of the large pictures, one on each
 * line, and reads that list back to load them ahead.
 */
#include "core/looks/pictures_ahead.h"

#include <sstream>

#include "engine/device/preferences.h"

namespace {

std::string KeyOf(std::string_view from, std::string_view to) {
    return "PICTURES_AHEAD " + std::string(from) + '>' + std::string(to);
}

}  // namespace

void PicturesAhead::Note(std::string_view from, std::string_view to) {
    std::string list;
    for (const std::string& path : engine::Textures::Current().LargePictures()) list += path + '\n';
    engine::Stored().SetText(KeyOf(from, to), list);
}

void PicturesAhead::Load(std::string_view from, std::string_view to) {
    std::istringstream list(engine::Stored().GetText(KeyOf(from, to)));
    std::vector<std::string> paths;
    // Note ends each path with a line break, and getline gives no empty path after the last.
    for (std::string path; std::getline(list, path);) paths.push_back(path);
    engine::Textures::Current().LoadAhead(paths);
}
