/*
 * Fills the places of a format with values. FormatWith copies the plain text and hands each
 * place's value to AppendTo, which sends numbers on to AppendNumber. There a number without a
 * format is written plainly, D, F and X have their own branches, and everything else is read as a
 * picture. For D, F and pictures the number first becomes a Decimal, so rounding and padding work
 * on decimal digits and not on binary fractions.
 */
#include "core/texts/format.h"

#include <charconv>
#include <cmath>

#include "engine/drawing/text.h"

namespace {

// A number as the digits it is told with: 0.d1d2d3… times 10 to the power of `point`.
struct Decimal {
    // Empty for zero once it is rounded. 12.5 has the digits 125 and a point of 2; 0.05 has the
    // digit 5 and a point of -1.
    std::string digits;
    int point = 0;
    bool isNegative = false;

    // Keeps this many digits after the point, halves away from zero.
    void Round(int decimals) {
        // How many digits stay. 12.345 to two decimals keeps 2 + 2 = 4; the fifth is a 5, so 1234
        // goes up to 1235, which is 12.35. Below zero, even the first digit lies too far right to
        // round up.
        const int keep = point + decimals;
        if (keep < static_cast<int>(digits.size())) {
            const bool isUp = keep >= 0 && digits[static_cast<std::size_t>(keep)] >= '5';
            digits.resize(static_cast<std::size_t>(std::max(keep, 0)));
            if (isUp) Increase();
        }
        while (digits.ends_with('0')) digits.pop_back();
        // Also clears the sign, so that -0.001 doesn't end up as "-0.00".
        if (digits.empty()) *this = {};
    }
    char Digit(int place) const {  // counted from the point: -1 is the ones', 0 the tenths'
        // Places outside the digits read as 0, which is what pads a number on both sides.
        const int index = point + place;
        return index >= 0 && index < static_cast<int>(digits.size()) ? digits[static_cast<std::size_t>(index)]
                                                                     : '0';
    }

private:
    // Adds one to the last digit kept. A trailing 9 would turn into 0 and is dropped, with the
    // carry going to the digit before it: 1299 becomes 13 with the same point. When only nines
    // were there, 9.99 becomes 10: the digit 1, and the point one further.
    void Increase() {
        while (digits.ends_with('9')) digits.pop_back();
        if (digits.empty()) {
            digits = "1";
            ++point;
        } else {
            ++digits.back();
        }
    }
};

Decimal ToDecimal(std::uint64_t value, bool isNegative) {
    Decimal decimal;
    decimal.digits = value ? std::to_string(value) : "";
    decimal.point = static_cast<int>(decimal.digits.size());
    decimal.isNegative = isNegative;
    return decimal;
}
Decimal ToDecimal(std::int64_t value) {
    const auto bits = static_cast<std::uint64_t>(value);
    // Negated as unsigned, because the lowest 64-bit number has no positive counterpart in the
    // signed type.
    return ToDecimal(value < 0 ? 0 - bits : bits, value < 0);
}
Decimal ToDecimal(std::uint64_t value) { return ToDecimal(value, false); }
Decimal ToDecimal(double value, int significant) {
    char buffer[40];
    const auto end = std::to_chars(buffer, std::end(buffer), std::fabs(value), std::chars_format::scientific,
                                   significant - 1)
                         .ptr;
    const std::string_view text(buffer, end);
    const std::size_t exponent = text.find('e');
    Decimal decimal;
    decimal.digits = text.substr(0, 1);
    if (exponent > 2) decimal.digits += text.substr(2, exponent - 2);
    // The exponent belongs to the form d.ddd, while a Decimal has its point before the first
    // digit, hence one more.
    decimal.point = text::Parse<int>(text.substr(exponent + 1)).value_or(0) + 1;
    decimal.isNegative = value < 0;
    return decimal;
}
Decimal ToDecimal(double value) { return ToDecimal(value, 15); }
// A float holds about seven reliable digits; with more, 0.1 would show the noise of its binary
// form.
Decimal ToDecimal(float value) { return ToDecimal(value, 7); }

// The digits of the whole part, at least that many, in groups of three when wanted.
void AppendWhole(std::string& text, const Decimal& number, int least, bool isGrouped) {
    // With a least of 0, a number below 1 writes nothing here; with 3, the number 7 becomes 007.
    for (int place = -std::max(number.digits.empty() ? 0 : number.point, least); place < 0; ++place) {
        text += number.Digit(place);
        // Counted from the point, so 1234567 gets its commas behind the 1 and the 4. The ones'
        // place is left out, or a comma would end the number.
        if (isGrouped && place < -1 && (place + 1) % 3 == 0) text += ',';
    }
}
void AppendFixed(std::string& text, Decimal number, int decimals) {
    // Rounds before the sign is looked at, since rounding can take the sign away.
    number.Round(decimals);
    if (number.isNegative) text += '-';
    AppendWhole(text, number, 1, false);
    if (decimals > 0) text += '.';
    for (int place = 0; place < decimals; ++place) text += number.Digit(place);
}

// One of the up to three parts of a picture, for numbers above, below and equal to zero.
struct Picture {
    // Counts the places ahead of writing, because the first placeholder already needs the totals.
    // "#,##0.0#" gives one filled whole place, grouping, two decimals and at least one of them
    // shown.
    explicit Picture(std::string_view text) : text(text) {
        bool isAfterPoint = false;
        int optional = 0;
        for (const char c : text) {
            if (c == '.') isAfterPoint = true;
            if (c == '%') isPercent = true;
            // A comma groups only behind a placeholder and before the point.
            if (c == ',' && (whole > 0 || optional > 0) && !isAfterPoint) isGrouped = true;
            if (c != '0' && c != '#') continue;
            if (isAfterPoint) {
                ++decimals;
                // A 0 also forces the places before it: "0.#0" shows two decimals at the least.
                if (c == '0') leastDecimals = decimals;
            } else if (c == '0' || whole > 0) {
                ++whole;  // every place after the first 0 is filled
            } else {
                ++optional;
            }
        }
    }
    // Expects a number already rounded to this picture's decimals. Characters other than
    // placeholders, commas and the first point are copied as they are.
    void Append(std::string& result, const Decimal& number) const {
        const int given = static_cast<int>(number.digits.size()) - number.point;
        bool isWholeWritten = false, isAfterPoint = false;
        int place = 0;
        for (const char c : text) {
            if (c == '0' || c == '#') {
                if (!isAfterPoint) {
                    // The first placeholder writes the whole part in full, and the later ones
                    // before the point add nothing: 1234 in "00" is still 1234.
                    if (!std::exchange(isWholeWritten, true)) AppendWhole(result, number, whole, isGrouped);
                } else {
                    if (place < std::max(leastDecimals, given)) result += number.Digit(place);
                    ++place;
                }
            } else if (c == '.' && !isAfterPoint) {
                isAfterPoint = true;
                // A picture such as ".00" has no place for the whole part, so the point writes it:
                // 12.5 becomes 12.50.
                if (!isWholeWritten) AppendWhole(result, number, 0, isGrouped);
                const int given =
                    number.digits.empty() ? 0 : static_cast<int>(number.digits.size()) - number.point;
                // The point goes when no decimal follows it: 3 in "0.##" is "3".
                if (leastDecimals > 0 || (decimals > 0 && given > 0)) result += '.';
            } else if (c != ',') {
                result += c;
            }
        }
    }

    std::string_view text;
    int whole = 0, decimals = 0, leastDecimals = 0;
    bool isGrouped = false, isPercent = false;
};

void AppendPicture(std::string& text, const Decimal& number, std::string_view format) {
    const auto parts = text::Split(format, ';');
    // A part that is absent or empty falls back to the first.
    const auto part = [&](std::size_t index) {
        return Picture(parts[index < parts.size() && !parts[index].empty() ? index : 0]);
    };
    const auto rounded = [&](const Picture& picture) {
        Decimal result = number;
        // Moves the point before rounding, so 0.256 in "0%" is 25.6 and then 26%.
        if (picture.isPercent) result.point += 2;
        result.Round(picture.decimals);
        return result;
    };
    Picture picture = part(number.isNegative ? 1 : 0);
    Decimal shown = rounded(picture);
    // Decided after rounding: with "+0;-0;0" the number 0.3 becomes 0 and takes the third part,
    // giving "0" and not "+0".
    if (shown.digits.empty() && parts.size() > 2) {
        picture = part(2);
        shown = rounded(picture);
    }
    // The part for negative numbers brings its own sign, so only the first gets one added. The
    // addresses are compared, since two parts may read the same.
    if (shown.isNegative && picture.text.data() == parts[0].data()) text += '-';
    picture.Append(text, shown);
}

template <class Number>
void AppendNumber(std::string& text, Number value, std::string_view format) {
    bool isPlain = format.empty();
    // Infinity and NaN have no digits to lay out.
    if constexpr (std::is_floating_point_v<Number>) isPlain |= !std::isfinite(value);
    if (isPlain) {
        text += text::From(value);
        return;
    }
    // Clears the bit that sets lower case apart, so "d3" works like "D3".
    const char kind = static_cast<char>(format[0] & ~0x20);
    const std::string_view count = format.substr(1);
    // A letter followed by anything but up to two digits is read as a picture.
    const bool isStandard = (kind == 'D' || kind == 'F' || kind == 'X') && count.size() <= 2 &&
                            count.find_first_not_of("0123456789") == count.npos;
    if (!isStandard) return AppendPicture(text, ToDecimal(value), format);

    const int digits = text::Parse<int>(count).value_or(kind == 'F' ? 2 : 0);
    if (kind == 'F') return AppendFixed(text, ToDecimal(value), digits);
    if constexpr (std::is_integral_v<Number>) {
        if (kind == 'D') {
            const Decimal number = ToDecimal(value);
            if (number.isNegative) text += '-';
            return AppendWhole(text, number, std::max(digits, 1), false);
        }
        // A negative 32-bit number has eight digits, not sixteen.
        std::uint64_t bits = static_cast<std::uint64_t>(value);
        if (value < 0 && std::in_range<std::int32_t>(value)) bits = static_cast<std::uint32_t>(value);
        char buffer[16];
        std::string hex(buffer, std::to_chars(buffer, std::end(buffer), bits, 16).ptr);
        if (format[0] == 'X') hex = text::ToUpper(hex);
        // Fills up with zeros in front: 255 with "X4" is 00FF.
        text.append(static_cast<std::size_t>(std::max(0, digits - static_cast<int>(hex.size()))), '0') += hex;
    } else {
        text += text::From(value);  // D and X tell whole numbers only
    }
}

}  // namespace

// The format matters to numbers and dates only; a text is added as it is.
void FormatValue::AppendTo(std::string& text, std::string_view format) const {
    std::visit(
        [&]<class T>(const T& value) {
            if constexpr (std::is_arithmetic_v<T>)
                AppendNumber(text, value, format);
            else if constexpr (std::same_as<T, DateTime>)
                text += format.empty() ? value.ToString() : value.ToString(format);
            else
                text += value;
        },
        m_value);
}

// Goes through the format once from left to right. What a value adds is not scanned again, so
// braces inside a value stay plain text.
std::string FormatWith(std::string_view format, std::span<const FormatValue> values) {
    std::string result;
    while (!format.empty()) {
        const std::size_t brace = format.find_first_of("{}");
        result += format.substr(0, brace);
        if (brace == format.npos) break;
        format.remove_prefix(brace);
        if (format.size() > 1 && format[1] == format[0]) {  // "{{" stands for "{"
            result += format[0];
            format.remove_prefix(2);
            continue;
        }
        // A closing brace without an opening one finds no end here and is written as it stands.
        const std::size_t end = format[0] == '{' ? format.find('}') : format.npos;
        const std::string_view place = end == format.npos ? "" : format.substr(1, end - 1);
        const std::size_t colon = std::min(place.find(':'), place.size());
        const auto index = text::Parse<unsigned>(place.substr(0, colon));
        if (index && *index < values.size()) {
            // Place "1:#,##0" has the format "#,##0"; place "1" has an empty one.
            values[*index].AppendTo(result, place.substr(std::min(colon + 1, place.size())));
            format.remove_prefix(end + 1);
        } else {
            // Only the brace is written and the scan goes on behind it, so an unknown "{5}" comes
            // out whole, and a valid place after a stray brace can still be found.
            result += format[0];
            format.remove_prefix(1);
        }
    }
    return result;
}
