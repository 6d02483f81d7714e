/*
 * Works on UTF-8 texts whose positions and lengths are counted in UTF-16 units. TakeCodePoint
 * takes one code point off the front of a view, and the loops here are built on it;
 * AppendCodePoint writes one back. Half of a surrogate pair is let through as a three-byte
 * sequence, so that cutting a pair and joining it again with AppendUnit loses nothing. Searching
 * and splitting by bytes needs no decoding.
 */
#include "engine/drawing/text.h"

#include <unicode/uchar.h>

#include "engine/known_texts.h"

namespace text {
namespace {

constexpr char32_t replacement = 0xFFFD;

bool IsHighSurrogate(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
bool IsLowSurrogate(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }
// Each half carries ten bits: D83D and DE00 give 10000 + F400 + 200 = 1F600, all in hexadecimal.
char32_t Pair(char32_t high, char32_t low) { return 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00); }

template <class Map>
std::string MapCodePoints(std::string_view text, Map&& map) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) AppendCodePoint(result, static_cast<char32_t>(map(TakeCodePoint(text))));
    return result;
}

std::string General(double value, int digits) {
    if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
    char buffer[32];
    // The callers ask for 15 digits at most, which fit into the buffer together with sign, point
    // and exponent.
    const auto end = std::to_chars(buffer, std::end(buffer), value, std::chars_format::general, digits).ptr;
    std::string text(buffer, end);
    if (const auto exponent = text.find('e'); exponent != text.npos) text[exponent] = 'E';
    // Negative zero, or a text that shows as such, loses its sign.
    return text == "-0" ? "0" : text;
}

// Where the code point that holds a UTF-16 unit starts, and how many units of it lie before that unit.
struct Place {
    std::size_t byte;
    int inside;
};
// In a text of "a" and a code point above FFFF, unit 2 is the second half of the pair and gives
// {1, 1}. A unit beyond the end gives the end, and a negative one the start.
Place Find(std::string_view text, int unit) {
    std::string_view rest = text;
    while (unit > 0 && !rest.empty()) {
        std::string_view next = rest;
        const int units = TakeCodePoint(next) > 0xFFFF ? 2 : 1;
        if (units > unit) return {text.size() - rest.size(), unit};
        unit -= units;
        rest = next;
    }
    return {text.size() - rest.size(), 0};
}

}  // namespace

// The text must not be empty. Ill-formed input costs one byte and gives the replacement character,
// so loops over a text always move on and come to an end.
char32_t TakeCodePoint(std::string_view& text) {
    const auto byte = [&](std::size_t i) -> unsigned { return static_cast<unsigned char>(text[i]); };
    const unsigned first = byte(0);
    std::size_t size = 1;
    char32_t codePoint = first;
    if (first >= 0x80) {
        // A size of 0 marks an ill-formed start: a byte from the middle of a sequence, C0 and C1,
        // which could only begin overlong forms, or one above F4.
        size = first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
        // Leaves the payload bits of the first byte: five for a size of 2, four for 3 and three
        // for 4.
        codePoint = first & (0x7F >> size);
        for (std::size_t i = 1; i < size; ++i) {
            // Setting the size to 0 also ends the loop.
            if (i >= text.size() || (byte(i) & 0xC0) != 0x80)
                size = 0;
            else
                codePoint = codePoint << 6 | (byte(i) & 0x3F);
        }
        // Refuses longer forms of what fits into fewer bytes. Two-byte forms need no check, as C2
        // is the lowest start.
        const char32_t least = size == 3 ? 0x800 : 0x10000;
        if (size == 0 || (size > 2 && codePoint < least) || codePoint > 0x10FFFF) {
            size = 1;
            codePoint = replacement;
        }
    }
    text.remove_prefix(size);
    return codePoint;
}

void AppendCodePoint(std::string& text, char32_t codePoint) {
    // Writes six bits as a following byte. E9 becomes C3 and then A9.
    const auto tail = [&](int shift) { text += static_cast<char>(0x80 | (codePoint >> shift & 0x3F)); };
    if (codePoint < 0x80) {
        text += static_cast<char>(codePoint);
    } else if (codePoint < 0x800) {
        text += static_cast<char>(0xC0 | codePoint >> 6);
        tail(0);
    } else if (codePoint < 0x10000) {
        text += static_cast<char>(0xE0 | codePoint >> 12);
        tail(6);
        tail(0);
    } else {
        text += static_cast<char>(0xF0 | codePoint >> 18);
        tail(12);
        tail(6);
        tail(0);
    }
}

void AppendUnit(std::string& text, char16_t unit) {
    // The high half was written earlier as three bytes. If the text ends with exactly one such
    // code point, both halves are replaced by the four bytes of the pair.
    if (IsLowSurrogate(unit) && text.size() >= 3) {
        std::string_view last = std::string_view(text).substr(text.size() - 3);
        const char32_t high = TakeCodePoint(last);
        if (last.empty() && IsHighSurrogate(high)) {
            text.resize(text.size() - 3);
            return AppendCodePoint(text, Pair(high, unit));
        }
    }
    AppendCodePoint(text, unit);
}

int Length(std::string_view text) {
    int length = 0;
    while (!text.empty()) length += TakeCodePoint(text) > 0xFFFF ? 2 : 1;
    return length;
}

std::string Substring(std::string_view text, int start, int length) {
    if (length <= 0) return {};
    const Place from = Find(text, start);
    text.remove_prefix(from.byte);
    // Find counts from the start of a code point, so units skipped inside it are added to the
    // length. The comparison keeps a length near INT_MAX from overflowing.
    const Place to = Find(text, length > INT_MAX - from.inside ? length : length + from.inside);
    // When no pair is cut, the bytes are copied without conversion.
    if (from.inside == 0 && to.inside == 0) return std::string(text.substr(0, to.byte));
    // A cut through a surrogate pair keeps the half before it.
    const std::u16string units = ToUtf16(text.substr(0, to.byte + (to.inside ? 4 : 0)));
    return FromUtf16(std::u16string_view(units).substr(static_cast<std::size_t>(from.inside),
                                                       static_cast<std::size_t>(length)));
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    while (!text.empty()) {
        const char32_t codePoint = TakeCodePoint(text);
        if (codePoint > 0xFFFF) {
            units += static_cast<char16_t>(0xD800 + ((codePoint - 0x10000) >> 10));
            // The lower ten bits of 10000 are zero, so it needn't be subtracted here.
            units += static_cast<char16_t>(0xDC00 + (codePoint & 0x3FF));
        } else {
            units += static_cast<char16_t>(codePoint);
        }
    }
    return units;
}

std::string FromUtf16(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    for (const char16_t unit : units) AppendUnit(text, unit);
    return text;
}

std::string_view Trim(std::string_view text) {
    std::string_view rest = text;
    while (!rest.empty() && u_isUWhiteSpace(static_cast<UChar32>(TakeCodePoint(rest)))) text = rest;
    // Decoding goes only forwards, so the end behind the last character that isn't white space is
    // remembered on the way.
    std::size_t end = 0;
    for (rest = text; !rest.empty();) {
        if (!u_isUWhiteSpace(static_cast<UChar32>(TakeCodePoint(rest)))) end = text.size() - rest.size();
    }
    return text.substr(0, end);
}

// The pieces point into the text, which must outlive them. "a,,b" gives "a", "" and "b", and an
// empty text gives one empty piece.
std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (std::size_t at; (at = text.find(separator)) != text.npos; text.remove_prefix(at + 1)) {
        pieces.push_back(text.substr(0, at));
    }
    pieces.push_back(text);
    return pieces;
}

std::vector<std::string_view> SplitFilled(std::string_view text, char separator) {
    auto pieces = Split(text, separator);
    std::erase(pieces, "");
    return pieces;
}

// What was put in is not searched again. An empty text to look for changes nothing, where
// searching for it would never end.
std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
    std::string result;
    for (std::size_t at; !from.empty() && (at = text.find(from)) != text.npos;
         text.remove_prefix(at + from.size())) {
        result.append(text.substr(0, at)).append(to);
    }
    return result.append(text);
}

bool (*isKnownText)(std::string_view text) = nullptr;
std::string AsWritten(std::string_view text) {
    // The word joiner has no width: the text looks the same but no longer equals the known one,
    // and each bracket is parted from what follows. Without a function set, no text counts as
    // known.
    return (isKnownText && isKnownText(text) ? "\u2060" : "") + Replace(text, "[", "[\u2060");
}

// Maps one code point to one, so letters whose other case takes several characters are not
// expanded.
std::string ToLower(std::string_view text) {
    return MapCodePoints(text, [](char32_t c) { return u_tolower(static_cast<UChar32>(c)); });
}
std::string ToUpper(std::string_view text) {
    return MapCodePoints(text, [](char32_t c) { return u_toupper(static_cast<UChar32>(c)); });
}
bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
    while (!a.empty() && !b.empty()) {
        const auto x = static_cast<UChar32>(TakeCodePoint(a)), y = static_cast<UChar32>(TakeCodePoint(b));
        // Lengths in bytes aren't compared beforehand, since the two cases of a letter can differ
        // in them.
        if (x != y && u_toupper(x) != u_toupper(y)) return false;
    }
    return a.empty() && b.empty();
}

// So few digits hide the rounding of binary fractions: 0.1f gives "0.1".
std::string From(float value) { return General(value, 7); }
std::string From(double value) { return General(value, 15); }

// Takes off a sign that from_chars doesn't know, and leaves nothing of texts such as "inf", which from_chars
// would accept.
std::string_view detail::NumberBody(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        // Without this, "+-5" would pass as -5 once the plus is gone.
        if (text.starts_with('-')) return {};
    }
    const auto first = text.substr(text.starts_with('-') ? 1 : 0, 1);
    return !first.empty() && (first == "." || (first >= "0" && first <= "9")) ? text : std::string_view();
}

}  // namespace text
