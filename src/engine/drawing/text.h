// Texts are UTF-8. Lengths and positions that players, peers and stored files see count UTF-16 units; half of
// a surrogate pair is a unit of its own and keeps its three bytes.
#pragma once

#include <charconv>
#include <climits>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace text {

int Length(std::string_view text);
// A part of the text; start and length are clamped to it. A cut through a surrogate pair leaves its half.
std::string Substring(std::string_view text, int start, int length = INT_MAX);
std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);
// Joins the second half of a surrogate pair with a first half that the text ends in.
void AppendUnit(std::string& text, char16_t unit);
// Takes the first code point off the text, which must not be empty. A malformed byte gives U+FFFD.
char32_t TakeCodePoint(std::string_view& text);
void AppendCodePoint(std::string& text, char32_t codePoint);

// White space of every script counts, such as the wide space of Chinese and Japanese texts.
std::string_view Trim(std::string_view text);
std::vector<std::string_view> Split(std::string_view text, char separator);
// Splits a text, and leaves out empty pieces.
std::vector<std::string_view> SplitFilled(std::string_view text, char separator);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);

// Labels read colour codes in brackets. In what a player wrote they are no codes, or a name could colour and
// hide the rest of a sentence.
constexpr char32_t noCode = 0x2060;  // has no width, and is never drawn
std::string AsWritten(std::string_view text);

// Changes the case of letters in every script, by the rules of no particular language.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

// A whole text as a number, in the same form in every language: an optional sign, digits and, for floats, a
// point and an exponent. White space around it is allowed; anything else, or what doesn't fit, gives none.
template <class Number>
requires(std::is_arithmetic_v<Number>) std::optional<Number> Parse(std::string_view text);

// Floats have up to 7 significant digits, doubles 15: 0.96, -12.48, 1, 1.5E+20.
std::string From(float value);
std::string From(double value);
inline std::string From(std::integral auto value) { return std::to_string(value); }

namespace detail {
std::string_view NumberBody(std::string_view text);
}

template <class Number>
requires(std::is_arithmetic_v<Number>) std::optional<Number> Parse(std::string_view text) {
    const std::string_view body = detail::NumberBody(text);
    Number value = 0;
    const auto [end, error] = std::from_chars(body.data(), body.data() + body.size(), value);
    if (error != std::errc() || end != body.data() + body.size()) return std::nullopt;
    return value;
}

}  // namespace text
