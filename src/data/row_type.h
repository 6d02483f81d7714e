// Describes a row struct to the loader. Only permanent_data.cpp needs this, which knows all of them.
#pragma once

#include "data/table.h"

// The size of a struct that has these columns and nothing else.
constexpr std::size_t SizeOfColumns(std::span<const ColumnPlace> columns) {
    std::size_t size = 0, alignment = alignof(int);
    for (const ColumnPlace& column : columns) {
        const bool isInt = column.type == ColumnType::int_;
        if (!isInt) alignment = alignof(Text);
        size = isInt ? size + sizeof(int)
                     : (size + alignof(Text) - 1) / alignof(Text) * alignof(Text) + sizeof(Text);
    }
    return (size + alignment - 1) / alignment * alignment;
}

// RowTypeOf is compiled here for the sources that ask Rows, even where the calls in this one are inlined.
template <class Row>
[[gnu::used]] const RowType& RowTypeOf() {
    static_assert(std::is_trivially_copyable_v<Row> && sizeof(Text) == sizeof(Ints));
    static constexpr Row emptyRow{};
    static_assert(SizeOfColumns(emptyRow.Places()) == sizeof(Row), "COLUMNS must name every member");
    static const RowType type = [] {
        RowType result{{}, &emptyRow, sizeof(Row)};
        std::string_view names = Row::columnNames;
        for (const ColumnPlace& column : emptyRow.Places()) {
            names.remove_prefix(names.find_first_not_of(", "));
            const std::string_view name = names.substr(0, names.find(','));
            names.remove_prefix(name.size());
            const auto offset =
                static_cast<const std::byte*>(column.place) - reinterpret_cast<const std::byte*>(&emptyRow);
            result.columns.push_back({name, column.type, static_cast<std::size_t>(offset)});
        }
        return result;
    }();
    return type;
}
