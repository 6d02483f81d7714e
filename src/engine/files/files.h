// Files on the device: the application's persistent folder, and the check of every file name from outside.
#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Whether a name from outside may name a file: a single part without separator, colon or control character.
bool IsPlainName(std::string_view name);
// Whether a name from outside consists of plain names parted by "/".
bool IsPlainPath(std::string_view path);

// How safe a new file is when its writing is done. Waiting for the disk can take long enough to be seen, so
// what changes all the time and is replaced soon is only handed to the system, which keeps it through
// anything but a power cut.
enum class Safety { onDisk, withSystem };

std::optional<std::string> ReadFile(const std::filesystem::path& file);
[[nodiscard]] bool WriteFile(const std::filesystem::path& file, std::string_view bytes,
                             Safety safety = Safety::onDisk);
// A free name beside a damaged file, under which it can be kept: "world.damaged", "world.damaged2", …
std::filesystem::path NameForDamaged(const std::filesystem::path& file);

// Takes a folder for this process until it ends. False when another process has it.
bool TakeFolder(const std::filesystem::path& folder);

// A file that is written beside the old one and takes its place when it is whole: a reader finds the old
// bytes or the new ones, never half. Missing folders are made.
class NewFile {
public:
    explicit NewFile(std::filesystem::path file);
    ~NewFile();  // drops a file that wasn't finished
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;

    bool Write(std::string_view bytes);
    [[nodiscard]] bool Finish(Safety safety = Safety::onDisk);

private:
    std::filesystem::path m_file;
    std::filesystem::path m_beside;
    std::ofstream m_out;
};

// The persistent folder of one application. Names are plain paths below it; any other name is refused, which
// reads like a file that does not exist and cannot be written.
class Files {
public:
    explicit Files(std::filesystem::path folder);

    // Where a file lies, for addresses and libraries. Empty for a refused name.
    std::filesystem::path FullPath(std::string_view name) const;

    std::optional<std::string> Read(std::string_view name) const { return ReadFile(FullPath(name)); }
    [[nodiscard]] bool Write(std::string_view name, std::string_view bytes,
                             Safety safety = Safety::onDisk) const {
        return WriteFile(FullPath(name), bytes, safety);
    }
    bool Exists(std::string_view name) const;
    // Deletes a file, and answers whether there was one.
    bool Delete(std::string_view name) const;

    // The files of a folder ("" for the whole one), sorted; with `deep` also those of its folders, as "a/b".
    std::vector<std::string> List(std::string_view folder, bool deep = false) const;
    // The number of bytes that can still be stored.
    std::uint64_t FreeSpace() const;

private:
    std::filesystem::path m_folder;
};

}  // namespace engine
