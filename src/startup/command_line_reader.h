// Command line switches with which the desktop's launcher starts the client, like "--ztapp=ztl".
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace CommandLineReader {

// The words after the program's name.
inline std::vector<std::string> arguments;

// The value of the first switch that begins with the name.
std::optional<std::string> GetLauncherArg(std::string_view name);

}  // namespace CommandLineReader
