#include "server/call.h"

#include "server/socket_call.h"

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

static std::vector<SocketEvent>& Events() {
    static std::vector<SocketEvent> events;
    return events;
}

Hears::Hears(std::initializer_list<SocketEvent> events) {
    Events().insert(Events().end(), events.begin(), events.end());
}
const std::vector<SocketEvent>& Hears::All() { return Events(); }
