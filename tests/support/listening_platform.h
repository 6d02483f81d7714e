// A platform that notes all that the game tells it.
#pragma once

#include <utility>

#include "net/platform.h"

struct ListeningPlatform : DesktopPlatform {
    // Puts a listening platform in use, until Platform::SetInstance(nullptr).
    static ListeningPlatform& Begin() {
        auto platform = std::make_unique<ListeningPlatform>();
        ListeningPlatform& listening = *platform;
        Platform::SetInstance(std::move(platform));
        return listening;
    }
    std::vector<std::string> Heard() { return std::exchange(calls, {}); }  // since the last time

    std::future<json::value> Call(std::string_view method, const json::array& arguments) override {
        std::string call(method);
        for (const json::value& argument : arguments)
            call += ' ' + (argument.is_string() ? std::string(argument.get_string()) : ToJson(argument));
        calls.push_back(call);
        return DesktopPlatform::Call(method, arguments);
    }
    bool HasOfferwall() const override { return true; }
    std::vector<std::string> calls;
};
