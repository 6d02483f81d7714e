// The data of the player who is logged in.
#pragma once

#include <cstdint>

#include "core/json.h"

class MyUserData {
public:
    static MyUserData& instance();
    static bool hasInstance();

    std::uint64_t uid() const;
    // Takes over what a reply tells: "myData".
    void Deserialize(JsonObject myData);

    bool online = false;
};
