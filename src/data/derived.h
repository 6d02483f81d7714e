// An index over game-data tables: built on its first use, and anew on the next use after a table changed. A
// build that throws leaves no index. Earlier indexes stay valid, as rows do.
//
//     Derived itemsByBox([] { return RowGroups(Rows<Item>(), &Item::boxType); });
//     for (const Item* item : (*itemsByBox)[boxType]) …
#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <unordered_map>
#include <vector>

#include "data/table.h"

template <class Index>
class Derived {
public:
    explicit Derived(Index (*build)()) : m_build(build) {}

    const Index& operator*() {
        if (!TableBase::inUse) return m_ours.Current(m_build);
        static std::mutex mutex;  // local game servers have threads of their own
        const std::lock_guard lock(mutex);
        return m_servers.Current(m_build);
    }
    const Index* operator->() { return &**this; }

private:
    struct Builds {
        std::vector<std::unique_ptr<const Index>> built = {};
        int version = -1;
        const void* tables = nullptr;

        const Index& Current(Index (*build)()) {
            if (version != TableBase::version() || tables != TableBase::inUse) {
                const int now = TableBase::version();
                built.push_back(std::make_unique<const Index>(build()));
                version = now;
                tables = TableBase::inUse;
            }
            return *built.back();
        }
    };
    Index (*const m_build)();
    Builds m_ours, m_servers;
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

    // The rows of a group; empty without any.
    std::span<const Row* const> operator[](int key) const {
        const auto group = m_groups.find(key);
        return group == m_groups.end() ? std::span<const Row* const>() : group->second;
    }

private:
    std::unordered_map<int, Group> m_groups;
};
