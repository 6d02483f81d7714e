/*
 * Opens zip archives from disk or memory, lists and unpacks their entries, and packs zips and
 * Snappy blocks in memory. Both ways of opening end in From, which checks and lists the entries;
 * Read then pulls one entry through a ZipStream until it ends. The archive is held by shared
 * pointers, so a stream stays usable after its reader has gone. Where libzip takes over an object,
 * release() takes it from its wrapper, so that it isn't freed twice.
 */
#include "engine/files/archive.h"

#include <snappy.h>
#include <zip.h>

#include "engine/files/files.h"
#include "engine/log.h"
#include "engine/objects/owned.h"

namespace engine {
namespace {

using Source = Owned<zip_source_t, zip_source_free>;
using Archive = Owned<zip_t, zip_discard>;

constexpr std::size_t pieceSize = 65536;

// When opening fails, the source still belongs to the caller, and the wrapper frees it on return.
Archive OpenSource(Source source, int flags) {
    Archive archive(source ? zip_open_from_source(source.get(), flags, nullptr) : nullptr);
    if (archive) source.release();  // the archive owns the source now
    return archive;
}

}  // namespace

struct ZipArchive {
    // Stands before zip, since members end in reverse order: the archive may read from these bytes
    // until it is discarded.
    std::string bytes;
    Archive zip;
};

struct ZipFile {
    // Stands before file for the same reason: the entry is closed while its archive is still open.
    std::shared_ptr<ZipArchive> archive;
    Owned<zip_file_t, zip_fclose> file;
    // The bytes that are left of the size that the directory tells. An entry that goes on is damaged, or
    // meant to fill the device.
    std::uint64_t left;
};

std::optional<std::string> ZipStream::Read(std::size_t most) {
    if (!m_file->file) return {};
    std::string bytes(most, '\0');
    const zip_int64_t count = zip_fread(m_file->file.get(), bytes.data(), most);
    // With a told size of 100, reads of 64 and 36 bytes bring left to 0; one byte more and the
    // entry counts as damaged.
    if (count < 0 || static_cast<std::uint64_t>(count) > m_file->left) return {};
    m_file->left -= static_cast<std::uint64_t>(count);
    bytes.resize(static_cast<std::size_t>(count));
    return bytes;
}

std::optional<ZipReader> ZipReader::Open(const std::filesystem::path& file) {
    const auto archive = std::make_shared<ZipArchive>();
    archive->zip = OpenSource(Source(zip_source_file_create(file.c_str(), 0, -1, nullptr)), ZIP_RDONLY);
    return From(archive);
}

std::optional<ZipReader> ZipReader::OpenBytes(std::string bytes) {
    const auto archive = std::make_shared<ZipArchive>();
    // The bytes move to their final place first, since the source only points to them.
    archive->bytes = std::move(bytes);
    archive->zip =
        OpenSource(Source(zip_source_buffer_create(archive->bytes.data(), archive->bytes.size(), 0, nullptr)),
                   ZIP_RDONLY);
    return From(archive);
}

std::optional<ZipReader> ZipReader::From(std::shared_ptr<ZipArchive> archive) {
    if (!archive->zip) return {};
    ZipReader reader;
    const zip_int64_t count = zip_get_num_entries(archive->zip.get(), 0);
    for (zip_uint64_t i = 0; i < static_cast<zip_uint64_t>(count); ++i) {
        zip_stat_t stat;
        if (zip_stat_index(archive->zip.get(), i, 0, &stat) != 0) return {};
        const std::string_view name = stat.name;
        if (IsPlainPath(name)) {
            // The archive's own index is kept, since left-out entries shift the list: after a
            // folder "a/" at 0, "a/b.png" comes first in m_entries but has index 1.
            reader.m_entries.push_back({std::string(name), stat.size, i});
        } else if (!name.ends_with('/')) {
            LogWarning("a packed file is left out, since its name leads out of the folder");
        }
    }
    reader.m_archive = std::move(archive);
    return reader;
}

// An entry that can't be opened still gives a stream; its first Read answers none.
ZipStream ZipReader::Stream(const Entry& entry) const {
    ZipStream stream;
    stream.m_file = std::make_shared<ZipFile>(
        m_archive, decltype(ZipFile::file)(zip_fopen_index(m_archive->zip.get(), entry.index, 0)),
        entry.size);
    return stream;
}

std::optional<std::string> ZipReader::Read(const Entry& entry) const {
    ZipStream stream = Stream(entry);
    std::string bytes;
    // Only an empty piece is the proper end. None leaves the loop, and what was gathered is
    // dropped.
    while (auto piece = stream.Read(pieceSize)) {
        if (piece->empty()) return bytes;
        bytes += *piece;
    }
    return {};
}

std::string PackZip(const std::vector<std::pair<std::string, std::string_view>>& files) {
    Source target(zip_source_buffer_create(nullptr, 0, 0, nullptr));
    // A second reference, since zip_close gives up the archive's own and the packed bytes are read
    // after it.
    zip_source_keep(target.get());
    Archive zip = OpenSource(Source(target.get()), ZIP_TRUNCATE);
    for (const auto& [name, bytes] : files) {
        // The bytes aren't copied here but read in zip_close, so the views must last until then.
        Source source(zip_source_buffer(zip.get(), bytes.data(), bytes.size(), 0));
        if (zip_file_add(zip.get(), name.c_str(), source.get(), ZIP_FL_ENC_UTF_8) < 0)
            throw std::runtime_error(std::string("cannot pack a file: ") + zip_strerror(zip.get()));
        source.release();
    }
    if (zip_close(zip.get()) != 0)
        throw std::runtime_error(std::string("cannot pack: ") + zip_strerror(zip.get()));
    // zip_close has freed the archive, so the wrapper must not discard it again.
    zip.release();

    zip_stat_t stat;
    std::string packed;
    if (zip_source_stat(target.get(), &stat) == 0 && zip_source_open(target.get()) == 0) {
        packed.resize(stat.size);
        zip_source_read(target.get(), packed.data(), packed.size());
        zip_source_close(target.get());
    }
    return packed;
}

std::string PackSnappy(std::string_view bytes) {
    std::string packed;
    snappy::Compress(bytes.data(), bytes.size(), &packed);
    return packed;
}

std::optional<std::string> UnpackSnappy(std::string_view bytes, std::size_t most) {
    std::size_t length = 0;
    if (!snappy::GetUncompressedLength(bytes.data(), bytes.size(), &length)) return {};
    if (length > most) return {};
    // Ten bytes may claim up to 351 (351 / 32 is 10); a claim of 352 is refused before anything is
    // unpacked.
    if (length / 32 > bytes.size()) return {};  // lengths that the format can't hold come from a wrong key
    std::string text;
    if (!snappy::Uncompress(bytes.data(), bytes.size(), &text)) return {};
    return text;
}

}  // namespace engine
