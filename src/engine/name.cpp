#include "engine/name.h"

#include <unordered_set>

namespace engine {

Name::Name(std::string_view text) {
    if (text.empty()) return;
    static std::unordered_set<std::string> all;  // main thread only, like everything that carries names
    m_text = &*all.emplace(text).first;
}

const std::string& Name::text() const {
    static const std::string none;
    return m_text ? *m_text : none;
}

}  // namespace engine
