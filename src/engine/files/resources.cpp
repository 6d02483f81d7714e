/*
 * Finds content by lower-case path, first in the downloaded source and then in a map of the
 * packaged files. The map is filled once by the constructor and not changed afterwards, so files
 * added to the folders later aren't found. Has, Read and Find share WithEnding, which tries the
 * endings in order.
 */
#include "engine/files/resources.h"

#include "engine/files/files.h"

namespace engine {
namespace {

// The path with the first ending that the test accepts, or none.
template <class Test>
std::optional<std::string> WithEnding(std::string_view path, std::initializer_list<std::string_view> endings,
                                      Test test) {
    std::string key = Resources::Key(path);
    const std::size_t length = key.size();
    for (const std::string_view ending : endings) {
        // Replaces the ending tried before, so "a/b.png" becomes "a/b.jpg". Only the path was
        // lowered: endings must be given in lower case.
        key.replace(length, std::string::npos, ending);
        if (test(key)) return key;
    }
    return {};
}

}  // namespace

// Only ASCII letters change and the length stays the same, which List relies on.
std::string Resources::Key(std::string_view path) {
    std::string key(path);
    for (char& c : key)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + 32);
    return key;
}

Resources::Resources(std::vector<std::filesystem::path> folders) {
    namespace fs = std::filesystem;
    for (const fs::path& folder : folders) {
        if (!fs::is_directory(folder)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            if (entry.is_regular_file())
                m_files[Key(entry.path().lexically_relative(folder).generic_string())] = entry.path();
        }
    }
}

// The pointer leads into the map and holds as long as this object.
const std::filesystem::path* Resources::Find(std::string_view path,
                                             std::initializer_list<std::string_view> endings) const {
    const auto key = WithEnding(path, endings, [this](const auto& key) { return m_files.contains(key); });
    return key ? &m_files.at(*key) : nullptr;
}

bool Resources::Has(std::string_view path, std::initializer_list<std::string_view> endings) const {
    if (m_downloaded && WithEnding(path, endings, [this](const auto& key) { return m_downloaded->Has(key); }))
        return true;
    return Find(path, endings) != nullptr;
}

std::optional<std::string> Resources::Read(std::string_view path,
                                           std::initializer_list<std::string_view> endings) const {
    std::optional<std::string> bytes;
    // The test reads at once and keeps the bytes, so an ending whose content can't be delivered
    // gives way to the next. A downloaded ".jpg" thus goes before a packaged ".png".
    if (m_downloaded && WithEnding(path, endings, [&](const auto& key) {
            bytes = m_downloaded->Read(key);
            return bytes.has_value();
        }))
        return bytes;
    const std::filesystem::path* const file = Find(path, endings);
    return file ? ReadFile(*file) : std::nullopt;
}

std::vector<std::pair<std::string, std::filesystem::path>> Resources::List(std::string_view folder) const {
    const std::string start = Key(folder) + "/";  // the folder's part of each file's path
    std::vector<std::pair<std::string, std::filesystem::path>> files;
    for (const auto& [path, file] : m_files)
        if (path.starts_with(start))
            files.emplace_back(file.string().substr(file.string().size() - path.size() + start.size()), file);
    std::ranges::sort(files);
    return files;
}

}  // namespace engine
