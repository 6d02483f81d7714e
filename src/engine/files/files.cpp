/*
 * Checks names from outside, reads files whole, and replaces them in one step through a second
 * file beside the old one. Files puts one folder on top: its methods turn names into paths with
 * FullPath, where a refused name becomes an empty path that the steps below treat as a missing
 * file. Errors of the file system come back as none, false, zero or a shorter list.
 */
#include "engine/files/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>

namespace engine {

namespace fs = std::filesystem;

// The bytes are compared unsigned, or those of UTF-8 letters above 127 could be negative and pass
// for control characters.
bool IsPlainName(std::string_view name) {
    return !name.empty() && name != "." && name != ".." && std::ranges::none_of(name, [](unsigned char c) {
        return c < ' ' || c == 127 || c == '/' || c == '\\' || c == ':';
    });
}

// Each part must be a plain name, so "/a", "a//b" and "a/" fail by their empty part, and "a/../b"
// by its "..".
bool IsPlainPath(std::string_view path) {
    while (true) {
        const std::size_t end = path.find('/');
        if (!IsPlainName(path.substr(0, end))) return false;
        if (end == path.npos) return true;
        path.remove_prefix(end + 1);
    }
}

std::optional<std::string> ReadFile(const fs::path& file) {
    std::error_code error;
    const auto size = fs::file_size(file, error);  // also refuses folders
    if (error) return {};
    std::ifstream in(file, std::ios::binary);
    std::string bytes(size, '\0');
    // A file that got shorter since its size was asked gives none; an empty one gives an empty
    // text.
    if (!in.read(bytes.data(), static_cast<std::streamsize>(size))) return {};
    return bytes;
}

bool WriteFile(const fs::path& file, std::string_view bytes, Safety safety) {
    NewFile stored(file);
    return stored.Write(bytes) && stored.Finish(safety);
}

// The name is only free at the time of asking; nothing is created to hold it.
fs::path NameForDamaged(const fs::path& file) {
    const std::string first = file.string() + ".damaged";
    std::string name = first;
    std::error_code error;
    for (int number = 2; fs::exists(name, error); ++number) name = first + std::to_string(number);
    return name;
}

bool TakeFolder(const fs::path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    // The descriptor stays open on purpose, since the lock lasts as long as it does. O_CLOEXEC
    // keeps started programs from inheriting it and holding the lock on.
    const int file = ::open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    // Only a lock held elsewhere answers false; other errors, as on a file system without locks,
    // don't.
    return ::flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

// Bytes that are still on their way to the disk could get lost with the power, after the old file has gone.
static bool ReachesDisk(const fs::path& file) {
    // The stream gives no access to its descriptor, so the file is opened again; fsync works on
    // the file, whoever wrote it.
    const int opened = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (opened < 0) return false;
    const bool isThere = ::fsync(opened) == 0;
    ::close(opened);
    return isThere;
}

NewFile::NewFile(fs::path file) : m_file(std::move(file)) {
    // An empty path, as from a refused name, leaves the stream closed, and so Write and Finish
    // answer false.
    if (!m_file.has_filename()) return;
    std::error_code error;
    fs::create_directories(m_file.parent_path(), error);
    static std::atomic<unsigned> count = 0;  // two threads may write the same file
    // In the same folder, so that the rename stays within one file system: "world" is written as
    // "world.new0".
    m_beside = m_file.string() + ".new" + std::to_string(count++);
    m_out.open(m_beside, std::ios::binary);
}

NewFile::~NewFile() {
    std::error_code error;
    if (m_out.is_open()) fs::remove(m_beside, error);
}

bool NewFile::Write(std::string_view bytes) {
    return m_out.is_open() && m_out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
}

bool NewFile::Finish(Safety safety) {
    if (!m_out.is_open()) return false;
    m_out.close();
    std::error_code error;
    // Closing writes out the rest and can fail too. The stream also remembers a failed Write, so
    // the old file stays even if the caller ignored that.
    const bool isWritten = m_out && (safety == Safety::withSystem || ReachesDisk(m_beside));
    if (isWritten) fs::rename(m_beside, m_file, error);
    if (isWritten && !error) return true;
    fs::remove(m_beside, error);
    return false;
}

Files::Files(fs::path folder) : m_folder(fs::absolute(folder)) {
    std::error_code error;
    fs::create_directories(m_folder, error);
    // the folder holds the player's own data: nobody else may read it
    fs::permissions(m_folder, fs::perms::owner_all, error);
}

fs::path Files::FullPath(std::string_view name) const {
    return IsPlainPath(name) ? m_folder / name : fs::path();
}

bool Files::Exists(std::string_view name) const {
    std::error_code error;
    return fs::is_regular_file(FullPath(name), error);
}

bool Files::Delete(std::string_view name) const {
    std::error_code error;
    return Exists(name) && fs::remove(FullPath(name), error);
}

std::vector<std::string> Files::List(std::string_view folder, bool deep) const {
    const fs::path start = folder.empty() ? m_folder : FullPath(folder);
    std::vector<std::string> names;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(start, error), end; !error && entry != end;
         entry.increment(error)) {
        // Asked for at each entry, since it holds only for the next step.
        if (!deep) entry.disable_recursion_pending();
        if (entry->is_regular_file(error)) names.push_back(entry->path().lexically_relative(start).string());
    }
    std::ranges::sort(names);
    return names;
}

std::uint64_t Files::FreeSpace() const {
    std::error_code error;
    const fs::space_info space = fs::space(m_folder, error);
    return error ? 0 : space.available;
}

}  // namespace engine
