/*
 * Checks packing and unpacking of ZIP and Snappy data, enciphering, and Base64, with damaged input
 * as much as with good. Archives are packed in memory, and some are then altered byte by byte to
 * see what the reader refuses. Functions that can fail return an empty optional, which keeps a
 * failure apart from a valid result that is merely empty.
 */
#include "engine/files/archive.h"

#include <gtest/gtest.h>

#include "engine/files/crypto.h"
#include "engine/files/files.h"
#include "engine/log.h"
#include "support/temporary_folder.h"

using namespace engine;

TEST(Archive, ReadsWhatItPacked) {
    const std::string text(200'000, 'x');
    const std::string packed = PackZip({{"assets/a", text}, {"한글.txt", ""}});
    // Two thousand bytes are a hundredth of the text, so it must have been compressed.
    EXPECT_LT(packed.size(), 2000u);
    const TemporaryFolder folder;
    ASSERT_TRUE(WriteFile(folder / "a.zip", packed));
    for (const auto& reader : {ZipReader::OpenBytes(packed), ZipReader::Open(folder / "a.zip")}) {
        ASSERT_TRUE(reader);
        ASSERT_EQ(reader->entries().size(), 2u);
        EXPECT_EQ(reader->entries()[0].name, "assets/a");
        EXPECT_EQ(reader->entries()[0].size, text.size());
        EXPECT_EQ(reader->Read(reader->entries()[0]), text);
        EXPECT_EQ(reader->entries()[1].name, "한글.txt");
        EXPECT_EQ(reader->Read(reader->entries()[1]), "");
    }
    EXPECT_FALSE(ZipReader::Open(folder / "missing.zip"));
    // The record that closes a ZIP file and leads to its list of entries takes 22 bytes, so a cut
    // of 30 removes it.
    EXPECT_FALSE(ZipReader::OpenBytes(packed.substr(0, packed.size() - 30)));
    EXPECT_FALSE(ZipReader::OpenBytes("no archive"));
}

TEST(Archive, DamagedAndEscapingEntriesAreRefused) {
    std::string packed = PackZip({{"good", "good text"}, {"up/up/evil", "evil"}, {"bad", "bad text"}});
    // Both names have five characters, so the sizes and offsets in the archive stay right. The
    // name stands before the data and again in the list at the end, hence the loop.
    for (std::size_t at = 0; (at = packed.find("up/up", at)) != packed.npos;) packed.replace(at, 5, "../..");
    // The length stays the same, so the checksum alone can tell that the text has changed.
    packed[packed.find("bad text")] = 'm';  // the entry is too short to be deflated
    LogCapture log;
    const auto reader = ZipReader::OpenBytes(packed);
    ASSERT_TRUE(reader);
    EXPECT_EQ(log.Count(LogLevel::warning), 1);
    // The entry that would lead out of the folder is dropped on opening, with one warning. The
    // damaged one is still listed and fails when it is read.
    ASSERT_EQ(reader->entries().size(), 2u);
    EXPECT_EQ(reader->Read(reader->entries()[0]), "good text");
    EXPECT_EQ(reader->entries()[1].name, "bad");
    EXPECT_FALSE(reader->Read(reader->entries()[1]));
}

TEST(Archive, EntriesUnpackToNoMoreThanTheirToldSize) {
    const std::string text(200'000, 'x');
    std::string packed = PackZip({{"a", text}});
    // Writes a size over four bytes, counted from the first place where the given header mark
    // stands.
    const auto tell = [&](std::string_view header, std::size_t place, std::uint32_t size) {
        std::memcpy(packed.data() + packed.find(header) + place, &size, sizeof(size));
    };
    // The unpacked size stands in the header before the data and once more in the list at the end,
    // at different offsets. Both are changed to agree, so the only contradiction left is the data,
    // which unpacks to 200,000 bytes instead of 1000.
    tell("PK\3\4", 22, 1000);
    tell("PK\1\2", 24, 1000);
    const auto reader = ZipReader::OpenBytes(packed);
    ASSERT_TRUE(reader);
    EXPECT_EQ(reader->entries()[0].size, 1000u);
    EXPECT_FALSE(reader->Read(reader->entries()[0]));
}

TEST(Archive, SnappyRefusesNoise) {
    const std::string text(100'000, 'x');
    const std::string packed = PackSnappy(text);
    EXPECT_LT(packed.size(), 10'000u);
    EXPECT_EQ(UnpackSnappy(packed), text);
    EXPECT_EQ(UnpackSnappy(PackSnappy("")), "");
    EXPECT_FALSE(UnpackSnappy(packed.substr(0, packed.size() / 2)));
    // Snappy data starts with its unpacked length, seven bits to a byte. These five bytes claim
    // 4,294,967,295, which must be refused on account of the few bytes that follow.
    EXPECT_FALSE(UnpackSnappy("\xff\xff\xff\xff\x0f noise that claims four gigabytes"));
}

TEST(Crypto, MatchesThePublishedValues) {
    const std::string key("\x2b\x7e\x15\x16\x28\xae\xd2\xa6\xab\xf7\x15\x88\x09\xcf\x4f\x3c", 16);
    // The first byte is zero and would end the string at once, so the length is given.
    const std::string vector("\0\1\2\3\4\5\6\7\10\11\12\13\14\15\16\17", 16);
    const std::string block("\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a", 16);
    // The block is exactly 16 bytes long, so filling up with zeros adds nothing. ECB uses no
    // starting vector, which is why it is left empty.
    const auto ecb = Encipher(Cipher::aesEcb, Padding::zeros, key, "", block);
    const auto cbc = Encipher(Cipher::aesCbc, Padding::zeros, key, vector, block);
    EXPECT_EQ(ToBase64(ecb.value()), "Otd7tA16NmConsrzJGbvlw==");
    EXPECT_EQ(ToBase64(cbc.value()), "dkmrrIEZskbO6Y6bEukZfQ==");
    EXPECT_EQ(Decipher(Cipher::aesCbc, Padding::zeros, key, vector, *cbc), block);
}

TEST(Crypto, PaddingAndFailures) {
    const std::string key = "0123456789abcdef";
    for (const std::string text : {"", "1234567", "12345678", "그림"}) {
        const auto hidden = Encipher(Cipher::tripleDesCbc, Padding::pkcs7, key, "12345678", text);
        ASSERT_TRUE(hidden);
        // This padding adds at least one byte, so a full block gains another: 7 bytes become 8,
        // but 8 become 16. An empty text gives 8.
        EXPECT_EQ(hidden->size(), text.size() / 8 * 8 + 8);
        EXPECT_EQ(Decipher(Cipher::tripleDesCbc, Padding::pkcs7, key, "12345678", *hidden), text);
    }
    const auto filled = Encipher(Cipher::aesEcb, Padding::zeros, key, "", "12345");
    // Zeros used as filling can't be told from zeros in the text, so they stay after deciphering:
    // 5 bytes come back as 16.
    EXPECT_EQ(Decipher(Cipher::aesEcb, Padding::zeros, key, "", *filled),
              std::string("12345").append(11, '\0'));
    EXPECT_FALSE(Decipher(Cipher::aesEcb, Padding::zeros, key, "", "half a block"));
    // AES takes 16 bytes for the vector, so the key can serve as one here, and the key of nine
    // bytes is the sole reason to fail.
    EXPECT_FALSE(Encipher(Cipher::aesCbc, Padding::zeros, "short key", key, "text"));
    EXPECT_FALSE(Encipher(Cipher::aesCbc, Padding::zeros, key, "short", "text"));
}

TEST(Crypto, Base64) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"a", "YQ=="}, {"ab", "YWI="}, {std::string("\0\xff\xfe", 3), "AP/+"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    EXPECT_EQ(FromBase64(" YW\r\nI= "), "ab");
    // Missing, surplus or misplaced padding is refused, as are foreign characters and anything
    // after the padding.
    for (const char* bad : {"YQ=", "YQ", "Y===", "Y=I=", "Y*==", "====", "YQ==YQ=="})
        EXPECT_FALSE(FromBase64(bad)) << bad;
}
