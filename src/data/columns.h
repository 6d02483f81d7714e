// The column types of game-data tables. A row is a plain struct with one member for each column:
//
//     struct Skill {
//         int id;
//         Text name;
//         Ints weathers;
//         COLUMNS(id, name, weathers)
//     };
//
// Texts and lists are views into the table that the row belongs to, valid for the rest of the run. What is
// true of all tables is not said at each column: names, titles and descriptions are keys of Localization; a
// `country` mask opens a row with Util::OpenedContentByCountryCode; a reward is told by its type and an id,
// both for Util::GetRewardID; dates are texts. A column without a comment is either plain or not read by the
// client.
#pragma once

#include <algorithm>
#include <array>
#include <string_view>

using Text = std::string_view;

// A list in a row. An entry beyond its end is 0 or empty, so lists that belong together may differ in length.
template <class T>
class ColumnList {
public:
    ColumnList() = default;
    ColumnList(const T* entries, std::size_t size) : m_entries(entries), m_size(size) {}

    T operator[](std::size_t index) const { return Get(index, T()); }
    T Get(std::size_t index, T none) const { return index < m_size ? m_entries[index] : none; }
    // The entry whose position is closest.
    T Nearest(int index) const { return empty() ? T() : m_entries[std::clamp(index, 0, size() - 1)]; }
    const T* begin() const { return m_entries; }
    const T* end() const { return m_entries + m_size; }
    int size() const { return static_cast<int>(m_size); }
    bool empty() const { return m_size == 0; }

    // The first position of an entry, -1 without one.
    int IndexOf(T entry) const {
        for (std::size_t i = 0; i < m_size; ++i)
            if (m_entries[i] == entry) return static_cast<int>(i);
        return -1;
    }
    bool Contains(T entry) const { return IndexOf(entry) >= 0; }

private:
    const T* m_entries = nullptr;
    std::size_t m_size = 0;
};
using Ints = ColumnList<int>;
using Texts = ColumnList<Text>;

enum class ColumnType { int_, text, ints, texts };

// Where a column lies in a certain row.
struct ColumnPlace {
    constexpr ColumnPlace(const int& member) : type(ColumnType::int_), place(&member) {}
    constexpr ColumnPlace(const Text& member) : type(ColumnType::text), place(&member) {}
    constexpr ColumnPlace(const Ints& member) : type(ColumnType::ints), place(&member) {}
    constexpr ColumnPlace(const Texts& member) : type(ColumnType::texts), place(&member) {}

    ColumnType type;
    const void* place;
};

template <class... Members>
constexpr std::array<ColumnPlace, sizeof...(Members)> ColumnPlaces(const Members&... members) {
    return {ColumnPlace(members)...};
}

// Tells the loader the names and places of a row's columns.
#define COLUMNS(...)                                         \
    static constexpr const char* columnNames = #__VA_ARGS__; \
    constexpr auto Places() const { return ColumnPlaces(__VA_ARGS__); }
