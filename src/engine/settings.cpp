#include "engine/settings.h"

#include <charconv>
#include <cstdlib>
#include <sstream>

#include "engine/files.h"

namespace engine {
namespace {

std::string_view Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r";
    const std::size_t start = text.find_first_not_of(blanks);
    return start == text.npos ? "" : text.substr(start, text.find_last_not_of(blanks) - start + 1);
}

}  // namespace

Settings::Settings(const std::filesystem::path& file) {
    std::istringstream lines(ReadFile(file).value_or(""));
    for (std::string line; std::getline(lines, line);) {
        const std::size_t equals = line.find('=');
        if (equals == line.npos || Trim(line).starts_with('#')) continue;
        const std::string_view text = line;
        m_file.emplace(Trim(text.substr(0, equals)), Trim(text.substr(equals + 1)));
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
    const std::string text = Text(name);
    int number = absent;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? number : absent;
}

bool Settings::Flag(const std::string& name, bool absent) const {
    const std::string text = Text(name);
    if (text == "true" || text == "1") return true;
    if (text == "false" || text == "0") return false;
    return absent;
}

}  // namespace engine
