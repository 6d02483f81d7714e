// One player's state as the server tells it.
#pragma once

#include <cstdint>
#include <map>

struct UserInfo {
    std::uint64_t uid = 0;
    int level = 0;
    int vipLevel = 0;
};

struct UserData {
    UserInfo info;
    std::map<int, int> techs;  // researched levels by research id

    // Anybody's whose state is known, the own player's for 0.
    static const UserData* Of(std::uint64_t uid = 0);
};
