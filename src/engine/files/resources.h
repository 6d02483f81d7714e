// Content: files below the packaged folders, and what was downloaded since. They are found by path without
// regard to letter case. A path that nobody knows costs a hash, no disk access; so does one that tries to
// leave the folders.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class Resources {
public:
    // Content that lies elsewhere, such as in downloaded bundles. It is asked by key:
    // "textureatlas/face/hero01.png".
    class Source {
    public:
        virtual ~Source() = default;
        virtual bool Has(const std::string& path) = 0;
        virtual std::optional<std::string> Read(const std::string& path) = 0;
    };

    // The form in which paths are compared: in lower case.
    static std::string Key(std::string_view path);

    // Later folders stand before earlier ones.
    explicit Resources(std::vector<std::filesystem::path> folders);
    // Downloaded content goes before all folders.
    void SetDownloaded(std::shared_ptr<Source> source) { m_downloaded = std::move(source); }

    // Whether there is such a file: "Prefabs/Popup/TwoButtons" with the first of the endings that exists
    // (".png", ".jpg").
    bool Has(std::string_view path, std::initializer_list<std::string_view> endings = {""}) const;
    std::optional<std::string> Read(std::string_view path,
                                    std::initializer_list<std::string_view> endings = {""}) const;
    // The packaged file's place, for libraries that read by themselves.
    const std::filesystem::path* Find(std::string_view path,
                                      std::initializer_list<std::string_view> endings = {""}) const;
    // The packaged files below a folder, sorted by their path in it.
    std::vector<std::pair<std::string, std::filesystem::path>> List(std::string_view folder) const;

private:
    std::unordered_map<std::string, std::filesystem::path> m_files;
    std::shared_ptr<Source> m_downloaded;
};

}  // namespace engine
