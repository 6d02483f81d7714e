// A message to the player: a key with the values that belong into its places. It is translated when it is
// built, and so are the texts among its values.
//
//     Show({"{0}을(를) 얻었습니다.", item.name});
//
// What a player or a server wrote is always a value, never the key.
#pragma once

#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "core/texts/format.h"

class LocalizedText {
public:
    LocalizedText() = default;
    LocalizedText(const char* key) : m_key(key) {}
    LocalizedText(std::string_view key) : m_key(key) {}
    LocalizedText(std::string key) : m_key(std::move(key)) {}
    template <class... Values>
    requires(sizeof...(Values) > 0) LocalizedText(std::string_view key, const Values&... values)
        : m_key(key), m_values{Keep(values)...} {}

    const std::string& key() const { return m_key; }
    bool IsEmpty() const { return m_key.empty(); }
    // Korean particles fit the values before them.
    std::string Build(bool translates = true) const;

private:
    using Value = std::variant<std::string, FormatValue>;  // texts are copied, since their source may go
    template <class T>
    static Value Keep(const T& value) {
        if constexpr (std::convertible_to<const T&, std::string_view>) {
            return std::string(std::string_view(value));
        } else {
            return FormatValue(value);
        }
    }

    std::string m_key;
    std::vector<Value> m_values;
};
