/*
 * Writes values to bytes, compares them with fixed bytes and reads them back. Signed integers are
 * folded first, so that 0, -1 and 1 become 0, 1 and 2, and then go out seven bits to a byte, low
 * bits first, with the top bit set while more follow. Short and float keep their fixed width. An
 * object goes out behind its key, and the key picks the entry of the static ms_readers that
 * rebuilds it. CryptoMemoryStream works on finished bytes and xors them with a running key.
 */
#include "core/battle/record_stream.h"

#include <gtest/gtest.h>

namespace {

using Bytes = std::vector<std::uint8_t>;

template <class T>
Bytes BytesOf(const T& value) {
    OptimizedBinaryWriter writer;
    writer.Write(value);
    return writer.Take();
}

struct Step : IWritable {
    IntVector2 to;
    std::uint8_t key() const override { return 200; }
    void Write(OptimizedBinaryWriter& writer) const override { writer.Write(to); }
};
struct Other : Step {};

}  // namespace

TEST(RecordStream, NumbersTakeAsManyBytesAsTheyNeed) {
    const struct {
        int value;
        Bytes bytes;
    } cases[] = {
        {0, {0}},
        {-1, {1}},
        {63, {0x7E}},
        {-64, {0x7F}},
        {64, {0x80, 1}},
        {300, {0xD8, 4}},
        {1 << 30, {0x80, 0x80, 0x80, 0x80, 8}},
        {INT_MAX, {0xFE, 0xFF, 0xFF, 0xFF, 0xF}},
        {INT_MIN, {0xFF, 0xFF, 0xFF, 0xFF, 0xF}},
    };
    // 300 folds to 600, which is 4 * 128 + 88: 0x58 with the top bit set is 0xD8, and 4 follows.
    for (const auto& [value, bytes] : cases) {
        EXPECT_EQ(BytesOf(value), bytes) << value;
        EXPECT_EQ(OptimizedBinaryReader(bytes).ReadInt32(), value);
    }
    EXPECT_EQ(BytesOf(300u), (Bytes{0xAC, 2}));
    EXPECT_EQ(BytesOf(IntVector2(1, -1)), (Bytes{2, 1}));
    // The length 3 is folded to 6. It counts UTF-16 units, each written as two bytes, low byte
    // first.
    EXPECT_EQ(BytesOf("abc"), (Bytes{6, 'a', 0, 'b', 0, 'c', 0}));
    EXPECT_EQ(BytesOf(std::int16_t{-2}), (Bytes{0xFE, 0xFF}));
    EXPECT_EQ(BytesOf(1.f), (Bytes{0, 0, 0x80, 0x3F}));
}

TEST(RecordStream, ReadsBackWhatWasWritten) {
    const std::string name = "한\U0001F600\xED\xA0\xBD";  // ends in half a character
    Step step;
    step.to = {7, -300};
    OptimizedBinaryWriter writer;
    writer.Write(name);
    writer.Write(true);
    writer.Write(UINT64_MAX - 1);
    writer.Write(IntRect(1, -2, 300, 4));
    for (int i = 0; i < 3; ++i) writer.Write(step);
    writer.Write(std::uint8_t{201});

    // The table is shared by the whole program, so the test keeps a copy and puts it back at the
    // end.
    const auto readers = OptimizedBinaryReader::ms_readers;
    OptimizedBinaryReader::ms_readers[200] = [](OptimizedBinaryReader& reader) -> std::unique_ptr<IWritable> {
        auto read = std::make_unique<Step>();
        read->to = reader.ReadIntVector2();
        return read;
    };
    OptimizedBinaryReader reader(writer.bytes());
    EXPECT_EQ(reader.ReadString(), name);
    EXPECT_TRUE(reader.ReadBoolean());
    EXPECT_EQ(reader.ReadUInt64(), UINT64_MAX - 1);
    EXPECT_TRUE(reader.ReadIntRect().Equals({1, -2, 300, 4}));
    EXPECT_EQ(reader.Read<Step>()->to, step.to);
    // The second Step is no Other, so the result is null, but its bytes are used up and the next
    // read starts at the third Step.
    EXPECT_EQ(reader.Read<Other>(), nullptr);
    EXPECT_EQ(reader.Read<IWritable>()->key(), 200);
    engine::LogCapture log;
    EXPECT_EQ(reader.Read<Step>(), nullptr);
    EXPECT_TRUE(log.Has("Can't read 201 type!"));
    EXPECT_EQ(reader.remaining(), 0u);
    OptimizedBinaryReader::ms_readers = readers;
}

TEST(RecordStream, CorruptBytesThrowWithoutBeingBelieved) {
    // Five bytes are enough for 32 bits, so a sixth can't belong to the number. hugeText claims
    // INT_MAX characters and holds one.
    const Bytes endless(6, 0x80), cut = {0x80}, hugeText = {0xFE, 0xFF, 0xFF, 0xFF, 0xF, 'a', 0};
    EXPECT_THROW(OptimizedBinaryReader(endless).ReadUInt32(), RecordError);
    EXPECT_THROW(OptimizedBinaryReader(cut).ReadInt32(), RecordError);
    EXPECT_THROW(OptimizedBinaryReader(hugeText).ReadString(), RecordError);
    // 1 unfolds to -1, and a negative length reads as an empty string.
    EXPECT_EQ(OptimizedBinaryReader(Bytes{1}).ReadString(), "");
}

TEST(CryptoMemoryStream, TheSameKeysGiveTheBytesBack) {
    for (const std::uint8_t key2 : {0, 3}) {
        const Bytes plain(600, 65);
        Bytes bytes = plain;
        CryptoMemoryStream(200, key2).Pass(bytes);
        EXPECT_NE(bytes[0], bytes[1]);
        // The byte at i is xored with the low eight bits of 200 + (i + 1) * key2: at 299 that is
        // 1100, which leaves 76.
        if (key2 == 3) EXPECT_EQ(bytes[299], 65 ^ ((200 + 300 * 3) & 255));
        Bytes other = bytes;
        CryptoMemoryStream(201, key2).Pass(other);
        EXPECT_NE(other, plain);
        // Xor undoes itself, and the stream remembers how far its key has run, so two calls do the
        // work of one.
        CryptoMemoryStream again(200, key2);  // takes the bytes in pieces
        again.Pass(std::span(bytes).first(7));
        again.Pass(std::span(bytes).subspan(7));
        EXPECT_EQ(bytes, plain);
    }
}
