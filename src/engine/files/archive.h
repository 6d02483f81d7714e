// Packed bytes: zip archives and Snappy blocks. Damaged input answers none, never part of a text.
#pragma once

#include <cstdint>
#include <filesystem>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// One entry of an archive, read piece by piece.
class ZipStream {
public:
    // The next bytes, at most so many. Empty at the end; none when the entry is damaged, which may show only
    // then.
    std::optional<std::string> Read(std::size_t most);

private:
    friend class ZipReader;
    std::shared_ptr<struct ZipFile> m_file;
};

class ZipReader {
public:
    struct Entry {
        std::string name;
        std::uint64_t size = 0;  // the size once unpacked
        std::uint64_t index = 0;
    };

    // None when the file is no archive.
    static std::optional<ZipReader> Open(const std::filesystem::path& file);
    static std::optional<ZipReader> OpenBytes(std::string bytes);

    // The archive's files in their order. Names that lead out of the folder are left out.
    const std::vector<Entry>& entries() const { return m_entries; }
    ZipStream Stream(const Entry& entry) const;
    std::optional<std::string> Read(const Entry& entry) const;

private:
    static std::optional<ZipReader> From(std::shared_ptr<struct ZipArchive> archive);

    std::vector<Entry> m_entries;
    std::shared_ptr<struct ZipArchive> m_archive;
};

// An archive of these files: name and bytes.
std::string PackZip(const std::vector<std::pair<std::string, std::string_view>>& files);

// The Snappy block format. A text of more than `most` bytes isn't unpacked: few bytes can unfold to many.
std::string PackSnappy(std::string_view bytes);
std::optional<std::string> UnpackSnappy(std::string_view bytes,
                                        std::size_t most = std::numeric_limits<std::size_t>::max());

}  // namespace engine
