/*
 * Packs and unpacks whole strings in memory with zlib. Both functions set up a stream and leave
 * its release to a unique_ptr, which also works when Run throws. Run then drives deflate or
 * inflate through one buffer until the stream ends.
 */
#include "core/gzip.h"

#include <zlib.h>

namespace {

constexpr int gzipWindow = 15 + 16;  // the largest window, with gzip's header

// Runs one of zlib's two ways until the stream ends.
std::string Run(std::string_view bytes, z_stream& stream, int (*step)(z_stream*, int), std::size_t limit) {
    std::string result;
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    for (int state = Z_OK; state != Z_STREAM_END;) {
        char buffer[32768];
        stream.next_out = reinterpret_cast<Bytef*>(buffer);
        stream.avail_out = sizeof buffer;
        state = step(&stream, Z_FINISH);
        const std::size_t written = sizeof buffer - stream.avail_out;
        // A full buffer without the stream's end means that more output is waiting, so the loop
        // goes on. A buffer with room left means that the input broke off.
        if (state != Z_STREAM_END && (written < sizeof buffer || (state != Z_OK && state != Z_BUF_ERROR))) {
            throw std::runtime_error("damaged gzip data");
        }
        result.append(buffer, written);
        // Checked after each buffer, so the text outgrows the limit by at most 32768 bytes.
        if (result.size() > limit) throw std::runtime_error("gzip data unpacks to too much");
    }
    return result;
}

}  // namespace

std::string GzipCompress(std::string_view bytes) {
    z_stream stream{};
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindow, 8, Z_DEFAULT_STRATEGY);
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, deflateEnd);
    return Run(bytes, stream, deflate, std::string::npos);
}

std::string GzipDecompress(std::string_view bytes, std::size_t limit) {
    z_stream stream{};
    inflateInit2(&stream, gzipWindow);
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    return Run(bytes, stream, inflate, limit);
}
