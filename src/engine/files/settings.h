// The settings of this installation: server addresses, keys and secrets. Their values are never logged.
#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Settings stand in a file with lines "NAME = value" ("#" starts a comment line). A variable of the
// environment that is named like the setting, with the prefix "CLIENT_", goes before the file; what Set says
// goes before both.
class Settings {
public:
    Settings() = default;
    explicit Settings(const std::filesystem::path& file);

    std::optional<std::string> Find(const std::string& name) const;
    std::string Text(const std::string& name, std::string_view absent = "") const;
    int Number(const std::string& name, int absent = 0) const;
    bool Flag(const std::string& name, bool absent = false) const;

    void Set(const std::string& name, std::string value) { m_set[name] = std::move(value); }

private:
    std::map<std::string, std::string> m_file;
    std::map<std::string, std::string> m_set;
};

}  // namespace engine
