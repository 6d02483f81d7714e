// An index over game-data tables: built on its first use, and anew on the next use after a table changed. A
// build that throws leaves none. Earlier ones stay valid for whoever still holds something of them, as rows
// do.
//
//     Derived itemsByBox([] { return RowGroups(PermanentData::instance().items, &Item::boxType); });
//     for (const Item* item : (*itemsByBox)[boxType]) …
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "data/table.h"

template <class Index>
class Derived {
public:
    explicit Derived(Index (*build)()) : m_build(build) {}

    const Index& operator*() {
        if (m_version != TableBase::version()) {
            const int version = TableBase::version();
            m_built.push_back(std::make_unique<const Index>(m_build()));
            m_version = version;
        }
        return *m_built.back();
    }
    const Index* operator->() { return &**this; }

private:
    Index (*const m_build)();
    std::vector<std::unique_ptr<const Index>> m_built;
    int m_version = -1;
};
template <class Build>
Derived(Build) -> Derived<std::invoke_result_t<Build>>;

// Rows by a number, each group in the order in which its rows were added.
template <class Row>
class RowGroups {
public:
    using Group = std::vector<const Row*>;

    RowGroups() = default;
    // All rows of a table by one of their columns.
    RowGroups(const Table<Row>& table, int Row::*column) {
        for (const Row& row : table) Add(row.*column, row);
    }
    void Add(int key, const Row& row) { m_groups[key].push_back(&row); }
    // Sorts each group by a column; equal rows keep their order.
    template <class Column>
    void SortBy(Column column) {
        for (auto& [key, group] : m_groups) std::ranges::stable_sort(group, {}, column);
    }

    // Empty when there are none.
    std::span<const Row* const> operator[](int key) const {
        const auto group = m_groups.find(key);
        return group == m_groups.end() ? std::span<const Row* const>() : group->second;
    }

private:
    std::unordered_map<int, Group> m_groups;
};
