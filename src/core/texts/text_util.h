// How much room texts take, and patterns in them.
#pragma once

#include <string>
#include <string_view>

namespace Util {

// Lines of a text; an empty one has none.
int GetLineCountInString(std::string_view text);
// How many places a text takes in a field with a limit. Letters beyond Latin take two, except in a global
// build.
int CountAsNarrow(std::string_view text);
// The beginning that fits into so many places, with two for such letters everywhere.
std::string TruncateWithByteCount(std::string_view text, int width);
// Whether a regular expression matches somewhere in a text that is not empty, ignoring case.
bool IsMatch(std::string_view source, std::string_view pattern, bool ignorePatternSpace = false);

}  // namespace Util
