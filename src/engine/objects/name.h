// Short texts that are compared often: tags, layers, variables. Equal texts share one place.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

class Name {
public:
    Name() = default;
    Name(std::string_view text);
    Name(const char* text) : Name(std::string_view(text)) {}
    Name(const std::string& text) : Name(std::string_view(text)) {}

    const std::string& text() const;
    bool IsEmpty() const { return !m_text; }
    friend bool operator==(Name, Name) = default;

private:
    friend struct std::hash<Name>;
    const std::string* m_text = nullptr;
};

// Compares names from data, where the case of Latin letters doesn't matter.
bool SameLetters(std::string_view a, std::string_view b);

}  // namespace engine

template <>
struct std::hash<engine::Name> {
    std::size_t operator()(engine::Name name) const { return std::hash<const void*>()(name.m_text); }
};
