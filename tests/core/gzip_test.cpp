/*
 * Packs and unpacks a long text and an empty one, and expects an exception for broken input.
 */
#include "core/gzip.h"

#include <gtest/gtest.h>

TEST(Gzip, UnpacksWhatItPackedAndNothingElse) {
    std::string text;
    for (int i = 0; i < 20000; ++i) text += std::to_string(i * 7919);
    const std::string packed = GzipCompress(text);
    EXPECT_LT(packed.size(), text.size());
    EXPECT_EQ(GzipDecompress(packed), text);
    EXPECT_EQ(GzipDecompress(GzipCompress("")), "");
    // The text is over 100,000 characters long, far beyond this limit.
    EXPECT_THROW(GzipDecompress(packed, 1000), std::runtime_error);
    EXPECT_THROW(GzipDecompress(packed.substr(0, packed.size() / 2)), std::runtime_error);
    EXPECT_THROW(GzipDecompress("plain"), std::runtime_error);
    // No bytes at all is an error, unlike the packed form of an empty text.
    EXPECT_THROW(GzipDecompress(""), std::runtime_error);
}
