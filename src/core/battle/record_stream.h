// The bytes of battle records. Whole numbers of 32 bits take one to five bytes, texts are counted UTF-16, and
// everything else has its fixed width; the lowest byte comes first.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "core/enum.h"
#include "core/int_vector2.h"
#include "engine/log.h"

class OptimizedBinaryWriter;
class OptimizedBinaryReader;

// The base of what can stand in a record: the key names its kind, Write writes its body.
class IWritable {
public:
    virtual ~IWritable() = default;
    virtual std::uint8_t key() const = 0;
    virtual void Write(OptimizedBinaryWriter& writer) const = 0;
};

// An enumeration that takes a single byte in a record.
template <class E>
struct AsByte {
    explicit AsByte(E& value) : value(value) {}
    E& value;
};

class OptimizedBinaryWriter {
public:
    void Write(std::uint32_t value);
    void Write(std::int32_t value) {
        Write(static_cast<std::uint32_t>(value) << 1 ^ static_cast<std::uint32_t>(value >> 31));
    }
    void Write(std::same_as<bool> auto value) { Write(static_cast<std::uint8_t>(value)); }
    void Write(std::uint8_t value) { m_bytes.push_back(value); }
    void Write(std::int16_t value) { WriteFixed(value); }
    void Write(float value) { WriteFixed(value); }
    void Write(std::uint64_t value) { WriteFixed(value); }
    void Write(std::string_view value);
    void Write(IntVector2 value);
    void Write(const IntRect& value);
    void Write(const IWritable& element);  // writes the key, then the body
    template <class E>
    requires std::is_enum_v<E>
    void Write(E value) { Write(static_cast<std::int32_t>(value)); }
    template <class E>
    void Write(const AsByte<E>& field) {
        Write(static_cast<std::uint8_t>(field.value));
    }
    template <class T>
    void Write(const std::vector<T>& list) {
        Write(static_cast<std::int32_t>(list.size()));
        for (const T& each : list) Write(each);
    }
    void WriteAll(const auto&... fields) { (Write(fields), ...); }

    const std::vector<std::uint8_t>& bytes() const { return m_bytes; }
    std::vector<std::uint8_t> Take() { return std::move(m_bytes); }

private:
    template <class T>
    void WriteFixed(T value);

    std::vector<std::uint8_t> m_bytes;
};

// Reads what the writer wrote. Throws RecordError at the end of the bytes and at what no writer writes.
class RecordError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class OptimizedBinaryReader {
public:
    // The bytes must outlive the reader.
    explicit OptimizedBinaryReader(std::span<const std::uint8_t> bytes) : m_rest(bytes) {}

    std::uint32_t ReadUInt32();
    std::int32_t ReadInt32() {
        const std::uint32_t value = ReadUInt32();
        return static_cast<std::int32_t>(value >> 1 ^ (0 - (value & 1)));
    }
    bool ReadBoolean() { return ReadByte() != 0; }
    std::uint8_t ReadByte() { return ReadFixed<std::uint8_t>(); }
    std::int16_t ReadInt16() { return ReadFixed<std::int16_t>(); }
    float ReadSingle() { return ReadFixed<float>(); }
    std::uint64_t ReadUInt64() { return ReadFixed<std::uint64_t>(); }
    std::string ReadString();
    IntVector2 ReadIntVector2();
    IntRect ReadIntRect();

    // An element by its key; none, with a warning, for a key that nobody knows, and none when it is no T.
    template <std::derived_from<IWritable> T>
    std::unique_ptr<T> Read() {
        std::unique_ptr<IWritable> element = ReadElement();
        T* const wanted = dynamic_cast<T*>(element.get());
        if (wanted) element.release();
        return std::unique_ptr<T>(wanted);
    }
    // How the body after each key is read. RECORD puts an element's class into the table.
    using ElementReader = std::unique_ptr<IWritable> (*)(OptimizedBinaryReader& reader);
    static inline std::array<ElementReader, 256> ms_readers = {};
    template <class T, std::uint8_t key>
    static inline const std::uint8_t keyOf = [] {
        if (ms_readers[key])
            throw std::logic_error("two elements of records have the key " + std::to_string(key));
        ms_readers[key] = [](OptimizedBinaryReader& reader) -> std::unique_ptr<IWritable> {
            return std::make_unique<T>(reader);
        };
        return key;
    }();

    void ReadAll(auto&&... fields) { (ReadField(fields), ...); }

    std::size_t remaining() const { return m_rest.size(); }

private:
    std::span<const std::uint8_t> Take(std::size_t count);
    template <class T>
    T ReadFixed();
    std::unique_ptr<IWritable> ReadElement();

    void ReadField(std::uint8_t& field) { field = ReadByte(); }
    void ReadField(bool& field) { field = ReadBoolean(); }
    void ReadField(std::int16_t& field) { field = ReadInt16(); }
    void ReadField(std::int32_t& field) { field = ReadInt32(); }
    void ReadField(std::uint32_t& field) { field = ReadUInt32(); }
    void ReadField(std::uint64_t& field) { field = ReadUInt64(); }
    void ReadField(float& field) { field = ReadSingle(); }
    void ReadField(std::string& field) { field = ReadString(); }
    void ReadField(IntVector2& field) { field = ReadIntVector2(); }
    void ReadField(IntRect& field) { field = ReadIntRect(); }
    template <Enumeration E>
    void ReadField(const AsByte<E>& field) {
        field.value = MemberOf<E>(ReadByte());
    }
    template <Enumeration E>
    void ReadField(E& field) {
        field = MemberOf<E>(ReadInt32());
    }
    // Members of flags can be combined, and ids of the game data needn't have a name: such enumerations take
    // any number.
    template <Enumeration E>
    static E MemberOf(int value) {
        static const bool isOpen = TableOf<E>().isFlags() ||
                                   std::ranges::any_of(TableOf<E>().members(), [](const EnumMember& member) {
                                       return member.value > 1000000;
                                   });
        if (!isOpen && !TableOf<E>().Find(value))
            throw RecordError("the record is corrupt: it names what isn't there");
        return static_cast<E>(value);
    }
    template <std::derived_from<IWritable> T>
    void ReadField(T& field) {
        const auto element = Read<T>();
        if (!element) throw RecordError("the record is corrupt: it holds another kind of element");
        field = std::move(*element);
    }
    template <class T>
    void ReadField(std::vector<T>& list) {
        list.clear();  // the list grows with what is really there, whatever its count claims
        for (std::int32_t rest = ReadInt32(); rest > 0; --rest) ReadField(list.emplace_back());
    }

    std::span<const std::uint8_t> m_rest;
};

// How a class stands in a record: its key, and its fields in the order in which they are written. It is read
// back by its key.
//
//     class WeatherChange final : public BattleRecorder::Action {
//         …
//         RECORD(WeatherChange, 31, m_prevWeather, m_newWeather)
#define RECORD(Class, number, ...)                                                 \
    RECORD_KEY(Class, number)                                                      \
    explicit Class(OptimizedBinaryReader& reader) { reader.ReadAll(__VA_ARGS__); } \
    void Write(OptimizedBinaryWriter& writer) const override { writer.WriteAll(__VA_ARGS__); }

// The key alone, for a class that writes itself or is read back as another one.
#define RECORD_KEY(ReadAs, number) \
    std::uint8_t key() const override { return OptimizedBinaryReader::keyOf<ReadAs, number>; }

// The keystream that scrambles a battle's history. It belongs to one file, whose bytes pass once from start
// to end; the same two keys give them back.
class CryptoMemoryStream {
public:
    CryptoMemoryStream(std::uint8_t key1, std::uint8_t key2)
        : m_lastRandomValue(key1), m_randomAdd(key2 ? key2 : m_defaultAdd) {}
    void Pass(std::span<std::uint8_t> bytes) {
        for (std::uint8_t& byte : bytes) byte ^= m_lastRandomValue += m_randomAdd;
    }

private:
    static constexpr std::uint8_t m_defaultAdd = 0x5B;
    std::uint8_t m_lastRandomValue;
    std::uint8_t m_randomAdd;
};
