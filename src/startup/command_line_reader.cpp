/*
 * Finds a launcher switch by its beginning and returns what follows the equals sign, or nothing
 * without a match or value.
 */
#include "startup/command_line_reader.h"

#include "engine/drawing/text.h"

std::optional<std::string> CommandLineReader::GetLauncherArg(std::string_view name) {
    for (const std::string& argument : arguments) {
        if (!argument.starts_with(name)) continue;
        const auto parts = text::Split(argument, '=');
        return parts.size() < 2 ? std::nullopt : std::optional(std::string(parts[1]));
    }
    return {};
}
