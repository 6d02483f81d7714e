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

#include "core/int_vector2.h"
#include "engine/log.h"

class OptimizedBinaryWriter;
class OptimizedBinaryReader;

// Something that can stand in a record: the key names its kind, Write writes its body.
class IWritable {
public:
    virtual ~IWritable() = default;
    virtual std::uint8_t key() const = 0;
    virtual void Write(OptimizedBinaryWriter& writer) const = 0;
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
    void Write(const IWritable& element);  // its key, then its body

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
    // How the body after each key is read.
    using ElementReader = std::unique_ptr<IWritable> (*)(OptimizedBinaryReader& reader);
    static inline std::array<ElementReader, 256> ms_readers = {};
    // An element that is made from a reader offers itself for its key:
    //     const bool offered = OptimizedBinaryReader::Offer<WeatherChange>(31);
    template <std::derived_from<IWritable> T>
    static bool Offer(std::uint8_t key) {
        ms_readers[key] = [](OptimizedBinaryReader& reader) -> std::unique_ptr<IWritable> {
            return std::make_unique<T>(reader);
        };
        return true;
    }

    std::size_t remaining() const { return m_rest.size(); }

private:
    std::span<const std::uint8_t> Take(std::size_t count);
    template <class T>
    T ReadFixed();
    std::unique_ptr<IWritable> ReadElement();

    std::span<const std::uint8_t> m_rest;
};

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
