#include "engine/resources.h"

#include "engine/files.h"

namespace engine {
namespace {

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + 32);
    return lower;
}

}  // namespace

Resources::Resources(std::vector<std::filesystem::path> folders) {
    namespace fs = std::filesystem;
    for (const fs::path& folder : folders) {
        if (!fs::is_directory(folder)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            if (entry.is_regular_file())
                m_files[Lower(entry.path().lexically_relative(folder).generic_string())] = entry.path();
        }
    }
}

const std::filesystem::path* Resources::Find(std::string_view path,
                                             std::initializer_list<std::string_view> endings) const {
    std::string key = Lower(path);
    const std::size_t length = key.size();
    for (const std::string_view ending : endings) {
        key.replace(length, std::string::npos, ending);
        if (const auto found = m_files.find(key); found != m_files.end()) return &found->second;
    }
    return nullptr;
}

std::optional<std::string> Resources::Read(std::string_view path,
                                           std::initializer_list<std::string_view> endings) const {
    const std::filesystem::path* const file = Find(path, endings);
    return file ? ReadFile(*file) : std::nullopt;
}

}  // namespace engine
