// Texts and bytes in gzip's form: bundle lists, replays, saves that are sent.
#pragma once

#include <string>
#include <string_view>

std::string GzipCompress(std::string_view bytes);
// Throws when the bytes are damaged or unpack to more than the limit.
std::string GzipDecompress(std::string_view bytes, std::size_t limit = 256 << 20);
