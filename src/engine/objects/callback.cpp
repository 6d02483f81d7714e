/*
 * Keeps an event's handlers in a shared list, which is copied before a change while another
 * holder, such as a running Raise, still reads it.
 */
#include "engine/objects/callback.h"

namespace engine::detail {

bool operator==(const Bound& a, const Bound& b) {
    return a.invoke == b.invoke && a.target == b.target && a.closure == b.closure &&
           std::memcmp(a.operation, b.operation, sizeof a.operation) == 0;
}

Handlers::List& Handlers::Own() {
    if (!m_list) {
        m_list = std::make_shared<List>();
    } else if (m_list.use_count() > 1) {
        m_list = std::make_shared<List>(*m_list);
    }
    // Handlers whose target is gone leave the list here, so even a Remove that finds no match can
    // shorten it.
    std::erase_if(*m_list, [](const Bound& handler) { return handler.IsOrphaned(); });
    return *m_list;
}

void Handlers::Add(Bound handler) {
    if (handler.IsCallable()) Own().push_back(std::move(handler));
}

bool Handlers::Remove(const Bound& handler) {
    if (!m_list) return false;
    List& own = Own();
    const auto newest = std::find(own.rbegin(), own.rend(), handler);
    if (newest == own.rend()) return false;
    own.erase(std::next(newest).base());
    return true;
}

}  // namespace engine::detail
