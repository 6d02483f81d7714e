/*
 * Turns a template's text into callbacks of an event and lets a copied list call its own objects.
 * ReadField splits the text, and AddNamed keeps each entry twice: as a callback in the Event and
 * as target and name in m_named, from which CopyField builds the copy's callbacks anew.
 */
#include "engine/widgets/action_list.h"

namespace engine {

void ActionList::AddNamed(Object& target, std::string_view operation) {
    m_named.emplace_back(&target, operation);
    // The offering object is looked up at each call, so it may change between calls.
    Add({&target, [&target, operation = std::string(operation)] {
             Object* const offering = target.FindOffering(operation);
             if (offering) {
                 offering->Send(operation);
             } else {
                 LogWarning(target.name() + ": nothing offers " + operation);
             }
         }});
}

void ActionList::Clear() {
    m_named.clear();
    Event::Clear();
}

bool ReadField(Object& owner, std::string_view text, ActionList& value) {
    value.Clear();
    while (!text.empty()) {
        const std::size_t end = text.find('|');
        const std::string_view entry = text.substr(0, end);
        const std::size_t colon = entry.find(':');
        Object* const target =
            colon == std::string_view::npos ? &owner : FindFrom(owner, entry.substr(0, colon));
        // Entries before the bad one stay in the list.
        if (!target) return false;
        value.AddNamed(*target, colon == std::string_view::npos ? entry : entry.substr(colon + 1));
        text = end == std::string_view::npos ? std::string_view() : text.substr(end + 1);
    }
    return true;
}

void CopyField(const ActionList& from, ActionList& to, const CloneMap& copies) {
    to.Clear();
    // Callbacks added by code have no entry here, so a copy lacks them.
    for (const auto& [target, operation] : from.m_named)
        if (target) to.AddNamed(*copies.CopyOf(target.get()), operation);
}

}  // namespace engine
