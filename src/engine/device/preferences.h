// The player's stored preferences: small values by key that outlive the run.
#pragma once

#include <boost/json.hpp>
#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// A key that is absent, or holds a value of another type, reads as the given default. Changes reach the file
// with Flush, which the application also calls on pause and on quit.
class Preferences {
public:
    explicit Preferences(std::filesystem::path file);

    bool GetBool(std::string_view key, bool absent = false) const;
    std::int32_t GetInt(std::string_view key, std::int32_t absent = 0) const;
    float GetFloat(std::string_view key, float absent = 0) const;
    std::string GetText(std::string_view key, std::string_view absent = "") const;

    void SetBool(std::string_view key, bool value) { Set(key, value); }
    void SetInt(std::string_view key, std::int32_t value) { Set(key, value); }
    void SetFloat(std::string_view key, float value);
    void SetText(std::string_view key, std::string_view value) { Set(key, boost::json::string(value)); }

    bool HasKey(std::string_view key) const { return m_values.contains(key); }
    void DeleteKey(std::string_view key);
    void DeleteAll();
    void Flush();

private:
    void Set(std::string_view key, boost::json::value value);

    std::filesystem::path m_file;
    boost::json::object m_values;
    bool m_changed = false;
};

}  // namespace engine
