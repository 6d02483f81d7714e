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

// The rows of a table by the number in one of their columns, in table order.
template <class Row>
class RowGroups {
public:
    RowGroups(const Table<Row>& table, int Row::*column) {
        for (const Row& row : table) m_groups[row.*column].push_back(&row);
    }
    std::span<const Row* const> operator[](int key) const {
        const auto group = m_groups.find(key);
        return group == m_groups.end() ? std::span<const Row* const>() : group->second;
    }

private:
    std::unordered_map<int, std::vector<const Row*>> m_groups;
};
