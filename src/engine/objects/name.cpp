#include "engine/objects/name.h"

#include <unordered_set>

namespace engine {

Name::Name(std::string_view text) {
    if (text.empty()) return;
    static std::unordered_set<std::string> all;  // names are made and compared on the main thread only
    m_text = &*all.emplace(text).first;
}

const std::string& Name::text() const {
    static const std::string none;
    return m_text ? *m_text : none;
}

bool SameLetters(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}

}  // namespace engine
