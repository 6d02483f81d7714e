/*
 * Gathers what other sources serve: their static Serves and Hears objects fill two tables here, in
 * which Find looks up the handler of a path and All shows everything. NameIn and NumbersIn read
 * members of a request for the handlers.
 */
#include "server/call.h"

#include "server/socket_call.h"

// A table inside a function is made at its first use, so static Serves objects of other sources
// can fill it in whatever order they are built. Its keys only view the path strings, which must
// outlive it.
static std::map<std::string_view, ServerHandler>& Handlers() {
    static std::map<std::string_view, ServerHandler> handlers;
    return handlers;
}

Serves::Serves(std::initializer_list<std::pair<const char*, ServerHandler>> handlers) {
    for (const auto& [path, handler] : handlers) Handlers()[path] = handler;
}

ServerHandler Serves::Find(std::string_view path) {
    const auto found = Handlers().find(path);
    return found == Handlers().end() ? nullptr : found->second;
}
const std::map<std::string_view, ServerHandler>& Serves::All() { return Handlers(); }

std::string NameIn(const JsonObject& told, std::string_view member, const char* errorType) {
    constexpr std::size_t longest = 200;
    std::string name = told.Get(member, "");
    Require(!name.empty() && name.size() <= longest, errorType);
    return name;
}
json::object NumbersIn(const JsonObject& told, std::initializer_list<const char*> members) {
    json::object numbers;
    for (const char* const member : members) {
        const json::value* const value = told.Find(member);
        if (value && value->is_array())
            numbers[member] = json::value_from(told.Get(member, std::vector<int>()));
        else if (value)
            numbers[member] = told.Get(member, 0);
    }
    return numbers;
}

static std::vector<SocketEvent>& Events() {
    static std::vector<SocketEvent> events;
    return events;
}

Hears::Hears(std::initializer_list<SocketEvent> events) {
    const auto entrance =
        std::ranges::find_if(events, [](const SocketEvent& event) { return event.keyMember != nullptr; });
    // Events listed together with one that has a keyMember take the name of the first such event
    // as their service; otherwise they keep their own.
    for (SocketEvent event : events) {
        if (entrance != events.end()) event.service = entrance->name;
        Events().push_back(event);
    }
}
const std::vector<SocketEvent>& Hears::All() { return Events(); }
