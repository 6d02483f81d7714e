/*
 * Turns the text of an asset into rows in memory, placed by the offsets of a row type, and builds
 * the index that finds them. Load moves the text into a new Block, reads the header and then each
 * line, and lets the virtual Index drop repeated keys. Only after that does the table switch to
 * the new rows, so a failed read leaves the old ones in use. Earlier blocks stay in m_blocks,
 * which keeps pointers and texts from them valid.
 */
#include "data/table.h"

#include <memory_resource>

#include "engine/log.h"

// Everything that one load made: the asset itself, whose texts the rows show, and memory for the rest.
struct TableBase::Block {
    explicit Block(std::string asset) : text(std::move(asset)) {}

    // Gives raw memory and runs no constructors, so the caller must fill it before reading. It is
    // freed only together with the block.
    template <class T>
    T* New(std::size_t count) {
        return static_cast<T*>(memory.allocate(count * sizeof(T), alignof(T)));
    }

    // Texts without escapes point into this string, so it must not change once rows are read.
    std::string text;
    std::pmr::monotonic_buffer_resource memory;
};

namespace {

[[noreturn, gnu::noinline]] void Fail(const char* why) { throw AssetError(why); }

// Reads the cells of an asset one after the other. The text ends with a line break, so every search ends.
class CellReader {
public:
    CellReader(const std::string& text, std::pmr::memory_resource& memory)
        : m_at(text.data()), m_end(m_at + text.size()), m_memory(memory) {}

    // Steps over empty lines. False at the end of the asset.
    bool FindLine() {
        while (m_at != m_end && *m_at == '\n') ++m_at;
        return m_at != m_end;
    }
    const char* position() const { return m_at; }

    // Steps over the tab or line break after a cell. True when the line goes on.
    bool NextCell() {
        // ReadInt stops at the first character that is no digit, so the x of "12x" is noticed
        // here.
        if (*m_at != '\t' && *m_at != '\n') Fail("a number was expected");
        return *m_at++ == '\t';
    }

    // ReadInt and ReadText read nearly every cell: inlined, they keep the position in a register.
    [[gnu::always_inline]] int ReadInt() {
        const bool negative = *m_at == '-';
        const char* const first = m_at += negative;
        std::int64_t value = 0;
        // Characters below '0' wrap around to large unsigned numbers, so one comparison tells
        // digits from all else.
        for (unsigned digit; (digit = static_cast<unsigned>(*m_at - '0')) < 10; ++m_at)
            value = value * 10 + digit;
        if (negative) value = -value;
        // An empty cell is 0, but a lone minus fails. 2147483648 passes the limit of 10 digits and
        // fails because the cast to int changes it.
        if ((negative && m_at == first) || m_at - first > 10 || value != static_cast<int>(value))
            Fail("a number of 32 bits was expected");
        return static_cast<int>(value);
    }
    [[gnu::always_inline]] Text ReadText(char separator = '\t') {
        const char* const first = m_at;
        while (*m_at != '\t' && *m_at != '\n' && *m_at != '\\' && *m_at != separator) ++m_at;
        if (*m_at != '\\') return {first, static_cast<std::size_t>(m_at - first)};
        // A backslash means that the text differs from its cell, so it is read again from its
        // start into memory of its own.
        m_at = first;
        return ReadEscapedText(separator);
    }

    Ints ReadInts() {
        return ReadList<int>(',', [this] { return ReadInt(); });
    }
    Texts ReadTexts() {
        return ReadList<Text>('|', [this] { return ReadText('|'); });
    }

private:
    // The end of the cell or, in a list, of the entry.
    const char* FindEnd(char separator) const {
        const char* at = m_at;
        // A backslash takes the next character along, so the entry a\|b ends after the b. A tab or
        // line break ends the cell even after a backslash, which keeps the search from running
        // past the last line.
        while (*at != '\t' && *at != '\n' && *at != separator)
            at += *at == '\\' && at[1] != '\t' && at[1] != '\n' ? 2 : 1;
        return at;
    }

    Text ReadEscapedText(char separator) {
        const char* const end = FindEnd(separator);
        // Escapes only shorten a text, so the length of the cell is enough: the four characters
        // a\tb become three. A backslash at the very end stands for itself.
        char* const text = static_cast<char*>(m_memory.allocate(end - m_at, 1));
        char* out = text;
        for (; m_at < end; ++m_at) {
            if (*m_at == '\\' && m_at + 1 < end) {
                ++m_at;
                *out++ = *m_at == 't' ? '\t' : *m_at == 'n' ? '\n' : *m_at;
            } else {
                *out++ = *m_at;
            }
        }
        return {text, static_cast<std::size_t>(out - text)};
    }

    template <class T, class ReadEntry>
    ColumnList<T> ReadList(char separator, ReadEntry readEntry) {
        // An empty cell is a list without entries, not one with an empty entry; "a||b" does have
        // three, the middle one empty.
        if (*m_at == '\t' || *m_at == '\n') return {};
        const char* const first = m_at;
        std::size_t count = 1;
        // The first pass only counts, so that the entries get one array of the right size; the
        // second starts over and reads them.
        for (; *(m_at = FindEnd(separator)) == separator; ++m_at) ++count;
        m_at = first;
        T* const entries = static_cast<T*>(m_memory.allocate(count * sizeof(T), alignof(T)));
        for (std::size_t i = 0; i < count; ++i) {
            if (i > 0 && *m_at++ != separator) Fail("a list was expected");
            new (entries + i) T(readEntry());
        }
        return {entries, count};
    }

    const char* m_at;
    const char* const m_end;
    std::pmr::memory_resource& m_memory;
};

constexpr std::pair<std::string_view, ColumnType> typeNames[] = {{"int", ColumnType::int_},
                                                                 {"text", ColumnType::text},
                                                                 {"ints", ColumnType::ints},
                                                                 {"texts", ColumnType::texts}};

// The columns of the asset, in its order. One that the client doesn't know has no offset and is read over.
constexpr auto noOffset = static_cast<std::size_t>(-1);
std::vector<RowType::Column> ReadHeader(CellReader& reader, const RowType& rowType) {
    std::vector<RowType::Column> header;
    do {
        const Text cell = reader.ReadText();
        const Text name = cell.substr(0, cell.find(':'));
        // A cell without ":" leaves an empty type name here, which matches no type and is refused
        // below.
        const Text typeName = cell.substr(std::min(name.size() + 1, cell.size()));
        const auto type =
            std::ranges::find(typeNames, typeName, [](const auto& entry) { return entry.first; });
        if (type == std::end(typeNames))
            throw AssetError("\"" + std::string(cell) + "\" is no column with its type");
        const auto column = std::ranges::find(rowType.columns, name, &RowType::Column::name);
        if (column == rowType.columns.end()) {
            header.push_back({name, type->second, noOffset});
        } else {
            if (column->type != type->second)
                throw AssetError("the column \"" + std::string(cell) + "\" has another type here");
            header.push_back(*column);
        }
    } while (reader.NextCell());
    return header;
}

// Fills a row from a line; cells that are missing at its end keep their value.
void ReadRow(CellReader& reader, const std::vector<RowType::Column>& header, std::byte* row) {
    alignas(Text) std::byte unknown[sizeof(Text)];
    for (const RowType::Column& column : header) {
        // Cells of unknown columns are still read by their type, into a scratch place, because
        // that is what moves the reader on. A malformed one fails like any other.
        std::byte* const place = column.offset == noOffset ? unknown : row + column.offset;
        switch (column.type) {
            case ColumnType::int_:
                new (place) int(reader.ReadInt());
                break;
            case ColumnType::text:
                new (place) Text(reader.ReadText());
                break;
            case ColumnType::ints:
                new (place) Ints(reader.ReadInts());
                break;
            case ColumnType::texts:
                new (place) Texts(reader.ReadTexts());
                break;
        }
        if (!reader.NextCell()) return;
    }
    // The line went on after the last column of the header; even a single extra tab leads here.
    throw AssetError("more cells than columns");
}

// Several times faster than std::count, since lines are long.
std::size_t CountLines(std::string_view text) {
    std::size_t count = 0;
    for (std::size_t at = 0; (at = text.find('\n', at)) != text.npos; ++at) ++count;
    return count;
}

}  // namespace

TableBase::TableBase(std::vector<TableBase*>& loadOrder, std::string name, const RowType& rowType)
    : m_name(std::move(name)), m_rowType(rowType) {
    loadOrder.push_back(this);
}

// Defined here because the unique_ptr to Block can only be destroyed where Block is complete.
TableBase::~TableBase() = default;

void TableBase::Load(std::optional<std::string> asset) {
    if (!asset) {
        engine::LogError(
            "****** [" + m_name +
            "] Table data is missing. YOU SHOULD CHECK your Excel sheet and make sure it is export / "
            "bake properly. Also, in a build that uses an assetbundle, YOU MUST MAKE SURE that the "
            "assetbundle contains the corresponding table data.");
        // From here on a missing asset is an empty one: the table has no rows, but counts as
        // loaded.
        asset.emplace();
    }
    // The readers look for the end of the asset only between lines, so the last line needs its
    // break. Adding it before the comparison below also lets an unchanged asset match the stored
    // text.
    if (!asset->ends_with('\n')) asset->push_back('\n');

    ++s_version;
    // An asset that didn't change keeps its rows: the client reloads at each restart, and never frees them.
    if (*this && !m_isCorrected && m_blocks.back()->text == *asset) return;

    // The text must be in its final place before reading: a short string keeps its characters
    // inside the object, and moving it later would leave the rows' texts dangling.
    auto block = std::make_unique<Block>(std::move(*asset));
    const std::string& text = block->text;
    const std::size_t rowSize = m_rowType.size;
    // The header and empty lines are counted too, so the rows always fit. Allocating in units of
    // Text gives the alignment, and the extra one makes up for rounding down: with texts of 16
    // bytes, 3 lines of 24 bytes need 72, and 72 / 16 + 1 = 5 units give 80.
    std::byte* const rows =
        reinterpret_cast<std::byte*>(block->New<Text>(CountLines(text) * rowSize / sizeof(Text) + 1));
    int count = 0;
    CellReader reader(text, block->memory);
    try {
        if (reader.FindLine()) {
            const auto header = ReadHeader(reader, m_rowType);
            for (; reader.FindLine(); ++count) {
                std::byte* const row = rows + count * rowSize;
                // Columns that the header leaves out and cells missing at the end of the line get
                // their values from this copy.
                std::memcpy(row, m_rowType.emptyRow, rowSize);
                ReadRow(reader, header, row);
            }
        }
        count = Index(*block, rows, count);
    } catch (const AssetError& error) {
        const auto line = std::count(text.data(), reader.position(), '\n') + 1;
        throw AssetError("PermanentData/" + m_name + ".asset, line " + std::to_string(line) + ": " +
                         error.what());
    }
    m_rows = rows;
    m_size = count;
    m_isCorrected = false;
    // This moves only the pointer; the block stays where it is, and so do the rows and texts in
    // it.
    m_blocks.push_back(std::move(block));
}

Text TableBase::Keep(std::string_view text) {
    // A table that was never loaded has no block to copy into, so it becomes a loaded, empty one.
    if (m_blocks.empty()) Load("");
    char* const copy = m_blocks.back()->New<char>(text.size());
    std::ranges::copy(text, copy);
    return {copy, text.size()};
}

int TableBase::Index(Block& block, std::byte* rows, int count) {
    // More than half of the slots stay free, so a search for an absent id always meets a free one:
    // 5 rows give 4 bits, hence 16 slots. No rows still give 1 bit, which keeps the shift in Hash
    // below 64.
    const int bits = std::bit_width(static_cast<unsigned>(count)) + 1;
    const std::uint64_t mask = (std::uint64_t{1} << bits) - 1;
    Slot* const slots = block.New<Slot>(mask + 1);
    std::fill_n(slots, mask + 1, Slot{0, -1});

    // Row types that use this index need an int column named "id".
    const auto idColumn = std::ranges::find(m_rowType.columns, "id", &RowType::Column::name);
    const std::size_t rowSize = m_rowType.size;
    int kept = 0;
    for (int i = 0; i < count; ++i) {
        std::byte* const row = rows + i * rowSize;
        const int id = *reinterpret_cast<const int*>(row + idColumn->offset);
        // This must probe just as FindRow does: same hash, then slot by slot, wrapping round
        // through the mask.
        auto at = Hash(id, bits);
        while (slots[at & mask].row >= 0 && slots[at & mask].id != id) ++at;
        // The first row with an id wins. Of the ids 7, 7, 9 the second 7 is dropped and 9 moves
        // from place 2 to 1, so the order of the asset remains.
        if (slots[at & mask].row >= 0) continue;
        slots[at & mask] = {id, kept};
        if (kept != i) std::memcpy(rows + kept * rowSize, row, rowSize);
        ++kept;
    }
    m_slots = slots;
    m_slotBits = bits;
    return kept;
}

int Matrix::Index(Block& block, std::byte* bytes, int count) {
    MatrixRow* const rows = reinterpret_cast<MatrixRow*>(bytes);
    const std::span all(rows, count);
    // A line that was left blank in the sheet says what an absent pair does, far from all other keys.
    const auto isFilled = [](const MatrixRow& row) {
        return row.left != 0 || row.right != 0 || row.value != 0;
    };
    const auto keyRange = [&](int MatrixRow::*key) {
        auto keys = all | std::views::filter(isFilled) | std::views::transform(key);
        // Without filled rows both ranges are empty, and every left key then gives an empty Line.
        if (keys.empty()) return std::pair(0, std::size_t{0});
        const auto [first, last] = std::ranges::minmax(keys);
        // Counted in 64 bits, as the distance between two ints may not fit an int. Keys from -5 to
        // 4 give 10.
        return std::pair(first, static_cast<std::size_t>(std::int64_t{last} - first + 1));
    };
    const auto [firstLeft, height] = keyRange(&MatrixRow::left);
    const auto [firstRight, width] = keyRange(&MatrixRow::right);
    constexpr std::size_t most = 1 << 22;
    // Testing each side first keeps the product from overflowing.
    if (height > most || width > most || height * width > most) throw AssetError("keys too far apart");

    Line* const lines = block.New<Line>(height);
    std::uninitialized_fill_n(lines, height, Line());
    int kept = 0;
    for (const MatrixRow row : all) {
        if (!isFilled(row)) continue;
        Line& line = lines[row.left - firstLeft];
        // Only left keys that occur get cells; the others keep an empty Line.
        if (!line) {
            int* const cells = block.New<int>(width);
            // The mark tells a pair without a row from one whose number is 0.
            std::fill_n(cells, width, absent);
            line.m_cells = cells;
            line.m_firstRight = firstRight;
            line.m_width = static_cast<std::uint32_t>(width);
        }
        int& cell = const_cast<int&>(line.m_cells[row.right - firstRight]);
        // As with ids, the first row of a pair wins.
        if (cell != absent) continue;
        cell = row.value;
        // Writing in place is fine, since `kept` never passes the row being read, and `row` is a
        // copy.
        rows[kept++] = row;
    }
    m_lines = lines;
    m_firstLeft = firstLeft;
    m_height = static_cast<std::uint32_t>(height);
    return kept;
}
