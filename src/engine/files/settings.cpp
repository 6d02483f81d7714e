/*
 * Reads the settings file once into a map and answers each question from Set's values, the
 * environment and that map, in this order. Text, Number and Flag all go through Find. A file that
 * can't be read gives no settings and no error.
 */
#include "engine/files/settings.h"

#include <cstdlib>

#include "engine/drawing/text.h"
#include "engine/files/files.h"

namespace engine {
Settings::Settings(const std::filesystem::path& file) {
    const std::string lines = ReadFile(file).value_or("");
    for (const std::string_view line : text::Split(lines, '\n')) {
        // Only the first "=" parts the line, so values may contain more of them.
        const std::size_t equals = line.find('=');
        if (equals == line.npos || text::Trim(line).starts_with('#')) continue;
        // The first of two equal names stays.
        m_file.emplace(text::Trim(line.substr(0, equals)), text::Trim(line.substr(equals + 1)));
    }
}

std::optional<std::string> Settings::Find(const std::string& name) const {
    if (const auto found = m_set.find(name); found != m_set.end()) return found->second;
    if (const char* value = std::getenv(("CLIENT_" + name).c_str())) return value;
    if (const auto found = m_file.find(name); found != m_file.end()) return found->second;
    return {};
}

std::string Settings::Text(const std::string& name, std::string_view absent) const {
    return Find(name).value_or(std::string(absent));
}

int Settings::Number(const std::string& name, int absent) const {
    return text::Parse<int>(Text(name)).value_or(absent);
}

// Other spellings, such as "True" or "yes", give the absent value.
bool Settings::Flag(const std::string& name, bool absent) const {
    const std::string text = Text(name);
    if (text == "true" || text == "1") return true;
    if (text == "false" || text == "0") return false;
    return absent;
}

}  // namespace engine
