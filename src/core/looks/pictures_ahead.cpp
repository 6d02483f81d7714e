#include "core/looks/pictures_ahead.h"

#include <sstream>

#include "engine/device/preferences.h"

namespace {

constexpr std::string_view key = "PICTURES_AHEAD";

}  // namespace

void PicturesAhead::Note() {
    std::string list;
    for (const std::string& path : engine::Textures::Current().paths()) list += path + '\n';
    engine::Stored().SetText(key, list);
    engine::Textures::Current().LoadAhead({});  // drops those that nobody has asked for
}

void PicturesAhead::Load() {
    std::istringstream list(engine::Stored().GetText(key));
    std::vector<std::string> paths;
    for (std::string path; std::getline(list, path);) paths.push_back(path);
    engine::Textures::Current().LoadAhead(paths);
}
