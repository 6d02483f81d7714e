// Packaged content: files below the content folders, found by path without regard to letter case. A path that
// the index does not know costs a hash, no disk access; so does one that tries to leave the folders.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class Resources {
public:
    // Later folders stand before earlier ones.
    explicit Resources(std::vector<std::filesystem::path> folders);

    // The file of "Prefabs/Popup/TwoButtons" with the first of the endings that exists (".png", ".jpg").
    const std::filesystem::path* Find(std::string_view path,
                                      std::initializer_list<std::string_view> endings = {""}) const;
    std::optional<std::string> Read(std::string_view path,
                                    std::initializer_list<std::string_view> endings = {""}) const;

private:
    std::unordered_map<std::string, std::filesystem::path> m_files;
};

}  // namespace engine
