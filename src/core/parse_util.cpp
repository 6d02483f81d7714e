/*
 * Turns texts into whole numbers and colours. A bad number throws, while a bad colour yields
 * magenta, which ParseRGBColor passes on scaled to 0 to 1.
 */
#include "core/parse_util.h"

#include "engine/text.h"

int ParseUtil::ParseInt(std::string_view s) {
    if (s.empty()) return 0;
    const std::string digits = text::Replace(s, ",", "");
    // The ends are tested in the original text, so ",5" and "5 " throw although commas are dropped
    // from the digits. "1,234" gives 1234.
    const char first = s[0], last = s.back();
    const bool isBare =
        (first == '+' || first == '-' || (first >= '0' && first <= '9')) && last >= '0' && last <= '9';
    const auto value = isBare ? text::Parse<int>(digits) : std::nullopt;
    if (!value) throw std::invalid_argument("not a whole number: \"" + std::string(s) + "\"");
    return *value;
}

engine::Rgba ParseUtil::ParseRGBColor32(std::string_view s) {
    static constexpr engine::Rgba magenta(255, 0, 255);
    const std::string digits = text::Replace(s, "#", "");
    std::uint8_t channels[4] = {0, 0, 0, 255};
    // More than six digits call for a full alpha pair: "FF8000" gives 255, 128, 0, 255, but seven
    // digits give magenta. Digits after the eighth are ignored.
    const std::size_t count = digits.size() > 6 ? 4 : 3;
    for (std::size_t i = 0; i < count; ++i) {
        if (digits.size() < 2 * i + 2) return magenta;
        const std::string_view pair = text::Trim(std::string_view(digits).substr(2 * i, 2));
        const char* const end = pair.data() + pair.size();
        if (pair.empty() || std::from_chars(pair.data(), end, channels[i], 16).ptr != end) return magenta;
    }
    return {channels[0], channels[1], channels[2], channels[3]};
}

engine::Color ParseUtil::ParseRGBColor(std::string_view s) {
    const engine::Rgba c = ParseRGBColor32(s);
    return {c.r / 255.f, c.g / 255.f, c.b / 255.f, c.a / 255.f};
}
