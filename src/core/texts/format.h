// Texts with places for values, such as "{0} x{1:#,##0}". The format comes from the game's own texts, which
// can be wrong in one language: this never throws, and a place without a value stays as it is written. What a
// player typed is a value, never the format.
#pragma once

#include <concepts>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "core/date_time.h"
#include "core/enum.h"

// One value: a number, a text, a date, a member of an enumeration, or anything with ToString.
class FormatValue {
public:
    FormatValue(bool value) : m_value(std::string_view(value ? "True" : "False")) {}
    template <std::signed_integral T>
    FormatValue(T value) : m_value(std::int64_t{value}) {}
    template <std::unsigned_integral T>
    FormatValue(T value) : m_value(std::uint64_t{value}) {}
    FormatValue(float value) : m_value(value) {}
    FormatValue(double value) : m_value(value) {}
    FormatValue(DateTime value) : m_value(value) {}
    template <class T>
    requires std::convertible_to<const T&, std::string_view> FormatValue(const T& value)
        : m_value(std::string_view(value)) {}
    template <Enumeration T>
    FormatValue(T value) : m_value(EnumName(value)) {}
    template <class T>
    requires requires(const T& value) {
        { value.ToString() } -> std::convertible_to<std::string>;
    }
    FormatValue(const T& value) : m_value(std::string(value.ToString())) {}

    // Numbers know D, F and X with a count of digits, and pictures such as "00", "#,##0", "0.##%" or
    // "+0;-0;0"; dates the patterns of DateTime. Without a format: the plain form.
    void AppendTo(std::string& text, std::string_view format) const;

private:
    std::variant<std::int64_t, std::uint64_t, float, double, DateTime, std::string_view, std::string> m_value;
};

std::string FormatWith(std::string_view format, std::span<const FormatValue> values);

template <class... Values>
std::string Format(std::string_view format, const Values&... values) {
    return FormatWith(format, std::initializer_list<FormatValue>{values...});
}
