/*
 * Keeps the values in a JSON object in memory, read whole from the file on construction and
 * written back whole by Flush, but only if something has changed. The setters store through Set,
 * which notes the change.
 */
#include "engine/device/preferences.h"

#include "engine/files/files.h"
#include "engine/log.h"

namespace engine {

namespace json = boost::json;

Preferences::Preferences(std::filesystem::path file) : m_file(std::move(file)) {
    const auto text = ReadFile(m_file);
    std::error_code ignored;
    // Without a file there is simply nothing stored yet. A file that exists but can't be read goes
    // on and counts as damaged.
    if (!text && !std::filesystem::exists(m_file, ignored)) return;
    json::parse_options options;  // reading accepts whatever Flush may have written
    options.allow_invalid_utf8 = true;
    json::error_code error;
    const json::value values = text ? json::parse(*text, error, {}, options) : json::value();
    if (values.is_object()) {
        m_values = values.get_object();
    } else {
        const std::filesystem::path kept = NameForDamaged(m_file);
        // Moved aside, so that the next Flush doesn't write over it.
        std::filesystem::rename(m_file, kept, ignored);
        LogWarning("the stored preferences are damaged and start afresh; they are kept as " + kept.string());
    }
}

bool Preferences::GetBool(std::string_view key, bool absent) const {
    const json::value* value = m_values.if_contains(key);
    return value && value->is_bool() ? value->get_bool() : absent;
}

std::int32_t Preferences::GetInt(std::string_view key, std::int32_t absent) const {
    const json::value* value = m_values.if_contains(key);
    // Nothing is converted: a key stored with SetFloat gives absent here.
    return value && value->is_int64() ? static_cast<std::int32_t>(value->get_int64()) : absent;
}

float Preferences::GetFloat(std::string_view key, float absent) const {
    const json::value* value = m_values.if_contains(key);
    return value && value->is_double() ? static_cast<float>(value->get_double()) : absent;
}

std::string Preferences::GetText(std::string_view key, std::string_view absent) const {
    const json::value* value = m_values.if_contains(key);
    return std::string(value && value->is_string() ? std::string_view(value->get_string()) : absent);
}

void Preferences::SetFloat(std::string_view key, float value) {
    if (std::isfinite(value)) Set(key, value);  // infinite values can't be written to the file
}

void Preferences::Set(std::string_view key, json::value value) {
    json::value& stored = m_values[key];
    // A new key holds null at this point, which equals none of the setters' values, so it counts
    // as a change.
    if (stored == value) return;
    stored = std::move(value);
    m_changed = true;
}

void Preferences::DeleteKey(std::string_view key) {
    if (m_values.erase(key) > 0) m_changed = true;
}

void Preferences::DeleteAll() {
    // An earlier change that isn't written yet must survive, even when the object is already
    // empty.
    m_changed = m_changed || !m_values.empty();
    m_values.clear();
}

void Preferences::Flush() {
    if (!m_changed) return;
    if (WriteFile(m_file, json::serialize(m_values))) {
        // After a failure the mark stays, and the next Flush tries again.
        m_changed = false;
    } else {
        LogWarning("the preferences cannot be stored: " + m_file.string());
    }
}

}  // namespace engine
