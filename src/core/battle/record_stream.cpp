/*
 * Turns values into the bytes of battle records and back. The writer appends to m_bytes, and the
 * reader cuts its values off the front of m_rest through Take. Plain values carry no mark of their
 * type, so they must be read in the order and with the types in which they were written. Elements
 * alone start with a key, by which ReadElement finds in ms_readers the function that builds them.
 */
#include "core/battle/record_stream.h"

#include <bit>

#include "engine/drawing/text.h"

static_assert(std::endian::native == std::endian::little, "fixed widths are copied as they lie in memory");

void OptimizedBinaryWriter::Write(std::uint32_t value) {
    // Seven bits go into each byte, the lowest first, and 128 marks that more follow: an unsigned
    // 300 becomes 172 and 2.
    for (; value >= 128; value >>= 7) m_bytes.push_back(static_cast<std::uint8_t>(value | 128));
    m_bytes.push_back(static_cast<std::uint8_t>(value));
}

template <class T>
void OptimizedBinaryWriter::WriteFixed(T value) {
    const auto bytes = std::bit_cast<std::array<std::uint8_t, sizeof(T)>>(value);
    m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
}
// The header declares WriteFixed without its body, so each type that it is called with needs an
// instance here, or linking fails.
template void OptimizedBinaryWriter::WriteFixed(std::int16_t);
template void OptimizedBinaryWriter::WriteFixed(float);
template void OptimizedBinaryWriter::WriteFixed(std::uint64_t);

void OptimizedBinaryWriter::Write(std::string_view value) {
    const std::u16string units = text::ToUtf16(value);
    // Counts units of 16 bits, not characters: one beyond U+FFFF counts as two.
    Write(static_cast<std::int32_t>(units.size()));
    for (const char16_t unit : units) WriteFixed(static_cast<std::int16_t>(unit));
}
void OptimizedBinaryWriter::Write(IntVector2 value) {
    Write(value.x);
    Write(value.y);
}
void OptimizedBinaryWriter::Write(const IntRect& value) {
    Write(value.position());
    Write(value.size());
}
void OptimizedBinaryWriter::Write(const IWritable& element) {
    Write(element.key());
    element.Write(*this);
}

std::span<const std::uint8_t> OptimizedBinaryReader::Take(std::size_t count) {
    // Checked before anything is cut off, so a failed read leaves m_rest as it was.
    if (count > m_rest.size()) throw RecordError("the record ends too early");
    const auto taken = m_rest.first(count);
    m_rest = m_rest.subspan(count);
    return taken;
}

template <class T>
T OptimizedBinaryReader::ReadFixed() {
    T value;
    // Copied rather than cast, because a value can start at any byte and needn't be aligned for T.
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    return value;
}
template std::uint8_t OptimizedBinaryReader::ReadFixed();
template std::int16_t OptimizedBinaryReader::ReadFixed();
template float OptimizedBinaryReader::ReadFixed();
template std::uint64_t OptimizedBinaryReader::ReadFixed();

std::uint32_t OptimizedBinaryReader::ReadUInt32() {
    std::uint32_t value = 0;
    // Five bytes give 35 bits, enough for any value of 32. Bytes 172 and 2 give 44 + (2 << 7) =
    // 300; a fifth byte that still has the mark 128 leads to the error.
    for (int shift = 0; shift < 35; shift += 7) {
        const std::uint8_t byte = ReadByte();
        value |= static_cast<std::uint32_t>(byte & 127) << shift;
        if (byte < 128) return value;
    }
    throw RecordError("the record is corrupt: a number has no end");
}

std::string OptimizedBinaryReader::ReadString() {
    const std::int32_t length = ReadInt32();
    if (length <= 0) return {};
    // Taken before the string is made, so a length that exceeds the remaining bytes throws before
    // any memory is reserved for it.
    const auto bytes = Take(static_cast<std::size_t>(length) * 2);
    std::u16string units(static_cast<std::size_t>(length), 0);
    std::memcpy(units.data(), bytes.data(), bytes.size());
    return text::FromUtf16(units);
}

// Read one after the other: the order of arguments is not the order of reading.
IntVector2 OptimizedBinaryReader::ReadIntVector2() {
    const int x = ReadInt32();
    const int y = ReadInt32();
    return {x, y};
}
IntRect OptimizedBinaryReader::ReadIntRect() {
    const IntVector2 position = ReadIntVector2();
    const IntVector2 size = ReadIntVector2();
    return {position.x, position.y, size.x, size.y};
}

std::unique_ptr<IWritable> OptimizedBinaryReader::ReadElement() {
    const std::uint8_t key = ReadByte();
    // For an unknown key, only the key itself has been read: the length of its body can't be told,
    // so those bytes stay in m_rest.
    if (const ElementReader read = ms_readers[key]) return read(*this);
    engine::LogWarning("Can't read " + std::to_string(key) + " type!");
    return nullptr;
}
