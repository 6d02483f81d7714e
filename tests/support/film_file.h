// The bytes of a film file with uncompressed 4 x 2 pictures, ten a second: blue, green, red, blue and so on.
// Beside them stands a steady 8-bit sound.
#pragma once

#include <string>

// Assembles an AVI file in memory from the inside out: chunk needs its finished bytes to put their
// size in front, so the pictures and sounds are gathered before the lists that hold them. The
// headers repeat the figures of that content, so size, rate or count must change in both places.
inline std::string FilmFile(std::uint32_t pictures) {
    // Takes the first bytes as they lie in memory, which gives the little-endian numbers of RIFF
    // on a little-endian machine: number(24, 2) is 24, 0. More than four bytes would read past the
    // value.
    const auto number = [](std::uint32_t value, int bytes = 4) {
        return std::string(reinterpret_cast<const char*>(&value), static_cast<std::size_t>(bytes));
    };
    // RIFF pads odd chunks, which is left out here because the contents have even sizes: 24, 800,
    // 56, 40 and 16.
    const auto chunk = [&](const std::string& name, const std::string& bytes) {
        return name + number(static_cast<std::uint32_t>(bytes.size())) + bytes;
    };
    const auto zeros = [](std::size_t count) { return std::string(count, '\0'); };
    const auto track = [&](const std::string& kind, std::uint32_t rate, std::uint32_t length,
                           std::uint32_t sampleSize, const std::string& format) {
        const std::string header = kind + zeros(12) + number(1) + number(rate) + zeros(4) + number(length) +
                                   number(8000) + zeros(4) + number(sampleSize) + zeros(8);
        return chunk("LIST", "strl" + chunk("strh", header) + chunk("strf", format));
    };
    std::string content;
    for (std::uint32_t i = 0; i < pictures; ++i) {
        std::string picture;
        // Pixels lie as blue, green, red, so picture 1 sets bytes 1, 4, 7 and so on: green. A row
        // takes 12 bytes, a multiple of four, and needs no padding.
        for (std::uint32_t byte = 0; byte < 24; ++byte) picture += byte % 3 == i % 3 ? '\xff' : '\0';
        // 800 samples at 8000 a second last the tenth of a second that a picture stands.
        content += chunk("00db", picture) + chunk("01wb", std::string(800, '\xff'));
    }
    const std::string header = number(100'000) + zeros(12) + number(pictures) + zeros(4) + number(2) +
                               zeros(4) + number(4) + number(2) + zeros(16);
    const std::string bitmap = number(40) + number(4) + number(2) + number(1, 2) + number(24, 2) + zeros(24);
    const std::string sound =
        number(1, 2) + number(1, 2) + number(8000) + number(8000) + number(1, 2) + number(8, 2);
    return chunk("RIFF", "AVI " +
                             chunk("LIST", "hdrl" + chunk("avih", header) +
                                               track("vidsDIB ", 10, pictures, 0, bitmap) +
                                               track("auds" + zeros(4), 8000, pictures * 800, 1, sound)) +
                             chunk("LIST", "movi" + content));
}
