// A tab of a player's profile (PopupUserInfo). It stands on the container of its tab.
#pragma once

#include "net/http_request.h"

class ProfileTab : public engine::Component {
public:
    // Another player, or the same anew: nothing of before stays. The profile is the server's whole answer.
    virtual void Init(std::uint64_t uid, const Reply& profile) = 0;
    // The player looks at it now. Who needs more than the profile asks for it, once for each player.
    virtual void Open() {}
};
