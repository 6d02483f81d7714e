// Game-data tables: rows in the order of their asset, found by id. PermanentData holds them all; Rows gives
// the one with a kind of row.
//
//     if (const Skill* skill = Rows<Skill>()[id]) …
//     for (const Skill& skill : Rows<Skill>()) …
//
// Rows are never freed: pointers to them outlive a reload.
//
// An asset is text: a header line, then a line for each row, with tabs between the cells. The header names
// columns and their types ("id:int", "name:text", "weathers:ints", "lines:texts"); a column that it leaves
// out is 0 or empty in every row. Lists of numbers have "," between their entries, lists of texts "|".
// The pairs "\t", "\n", "\\" and "\|" in a text stand for a tab, a line break, a backslash and a "|".
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "data/columns.h"

class AssetError : public std::runtime_error {
    using runtime_error::runtime_error;
};

// The loader's description of a row struct (made in data/row_type.h).
struct RowType {
    struct Column {
        std::string_view name;
        ColumnType type;
        std::size_t offset;
    };
    std::vector<Column> columns;
    const void* emptyRow;
    std::size_t size;
};
template <class Row>
const RowType& RowTypeOf();

// The base of all tables: loading, and the search by id.
class TableBase {
public:
    // Adds itself to the tables that are loaded together.
    TableBase(std::vector<TableBase*>& loadOrder, std::string name, const RowType& rowType);
    TableBase(const TableBase&) = delete;
    TableBase& operator=(const TableBase&) = delete;

    // Replaces the rows by those of the asset. Without one, an error is logged and the table is empty. An
    // asset that can't be read throws an AssetError and leaves the table as it was.
    void Load(std::optional<std::string> asset);

    // Before its first load a table is absent: it tests false, and finds nothing.
    explicit operator bool() const { return !m_blocks.empty(); }
    const std::string& name() const { return m_name; }
    const RowType& rowType() const { return m_rowType; }
    int size() const { return m_size; }
    bool empty() const { return m_size == 0; }
    bool Contains(int id) const { return FindRow(id) >= 0; }
    // Where a row lies, for code that goes by the columns of the row type.
    const std::byte* RowAt(int index) const {
        return static_cast<const std::byte*>(m_rows) + index * m_rowType.size;
    }

    // Copies a text into the table, for a row that takes it from a server's reply.
    Text Keep(std::string_view text);

    // Differs after every load and every correction of a row: what was derived from tables before is then out
    // of date (data/derived.h).
    static int version() { return s_version; }
    // The tables that this thread uses in place of the client's; see PermanentData::Use.
    static inline thread_local void* inUse = nullptr;

    // The place in the load order of the one table with this kind of row, and what stands there in the tables
    // that this thread uses.
    static int PlaceOf(const RowType& rowType);
    static const TableBase& At(int place);

protected:
    struct Block;
    struct Slot {
        int id;
        int row;  // -1: free
    };

    ~TableBase();
    // Makes the index over freshly read rows and closes the gaps of those whose key was there before. Gives
    // the number of rows that stay.
    virtual int Index(Block& block, std::byte* rows, int count);

    int FindRow(int id) const {
        for (auto at = Hash(id, m_slotBits);; ++at) {
            const Slot& slot = m_slots[at & ((std::uint64_t{1} << m_slotBits) - 1)];
            if (slot.id == id || slot.row < 0) return slot.row;
        }
    }
    static std::uint64_t Hash(int id, int bits) {
        return static_cast<std::uint32_t>(id) * std::uint64_t{0x9E3779B97F4A7C15} >> (64 - bits);
    }

    static constexpr Slot noSlots[2] = {{0, -1}, {0, -1}};
    static inline std::atomic<int> s_version = 0;

    const void* m_rows = nullptr;
    int m_size = 0;
    int m_slotBits = 1;
    const Slot* m_slots = noSlots;
    bool m_isCorrected = false;  // a row differs from the asset

private:
    const std::string m_name;
    const RowType& m_rowType;
    std::vector<std::unique_ptr<Block>> m_blocks;  // one for each load; rows of earlier ones are still held
};

template <class Row>
class Table : public TableBase {
public:
    Table(std::vector<TableBase*>& loadOrder, std::string name)
        : TableBase(loadOrder, std::move(name), RowTypeOf<Row>()) {}

    // The row with this id, or none.
    const Row* operator[](int id) const {
        const int row = FindRow(id);
        return row < 0 ? nullptr : begin() + row;
    }
    const Row* begin() const { return static_cast<const Row*>(m_rows); }
    const Row* end() const { return begin() + m_size; }

    // The first row that matches, or none: Rows<Scenario>().First(&Scenario::battlemap, id).
    template <class Matches>
    const Row* First(Matches matches) const {
        for (const Row& row : *this)
            if (matches(row)) return &row;
        return nullptr;
    }
    template <class Value>
    const Row* First(Value Row::*column, std::type_identity_t<Value> value) const {
        return First([&](const Row& row) { return row.*column == value; });
    }
    // All rows that match.
    template <class Matches>
    std::vector<const Row*> Where(Matches matches) const {
        std::vector<const Row*> rows;
        for (const Row& row : *this)
            if (matches(row)) rows.push_back(&row);
        return rows;
    }

    // Gives access to a row whose columns a server's reply corrects, until the next load.
    Row& Correct(const Row& row) {
        ++s_version;
        m_isCorrected = true;
        return const_cast<Row&>(row);
    }
};

// The table with this kind of row, which its header in data/tables/ declares. Matrices, and tables that share
// a kind of row, are members of Tables().
template <class Row>
const Table<Row>& Rows() {
    static const int place = TableBase::PlaceOf(RowTypeOf<Row>());
    return static_cast<const Table<Row>&>(TableBase::At(place));
}

struct MatrixRow {
    int left, right, value;
    COLUMNS(left, right, value)
};

// A number for each pair of keys, such as what a tile costs a class: Tables().tileJobCosts[jobType][tile].
class Matrix : public TableBase {
public:
    // The numbers of one left key. Who asks for many of them, like a path search, takes the line once.
    class Line {
    public:
        // Whether any row has this left key.
        explicit operator bool() const { return m_cells; }
        // The number of a pair, 0 when there is none.
        int operator[](int right) const { return Find(right).value_or(0); }
        std::optional<int> Find(int right) const {
            const auto at = static_cast<std::uint32_t>(right) - static_cast<std::uint32_t>(m_firstRight);
            if (at >= m_width || m_cells[at] == absent) return std::nullopt;
            return m_cells[at];
        }

    private:
        friend Matrix;
        const int* m_cells = nullptr;
        int m_firstRight = 0;
        std::uint32_t m_width = 0;
    };

    Matrix(std::vector<TableBase*>& loadOrder, std::string name)
        : TableBase(loadOrder, std::move(name), RowTypeOf<MatrixRow>()) {}

    Line operator[](int left) const {
        const auto at = static_cast<std::uint32_t>(left) - static_cast<std::uint32_t>(m_firstLeft);
        return at < m_height ? m_lines[at] : Line();
    }
    const MatrixRow* begin() const { return static_cast<const MatrixRow*>(m_rows); }
    const MatrixRow* end() const { return begin() + m_size; }

private:
    static constexpr int absent = INT32_MIN;

    int Index(Block& block, std::byte* rows, int count) override;

    const Line* m_lines = nullptr;
    int m_firstLeft = 0;
    std::uint32_t m_height = 0;
};
