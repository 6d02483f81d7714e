// A tab of a player's profile (PopupUserInfo). The component stands on the tab's container.
#pragma once

#include "net/http_request.h"

class ProfileTab : public engine::Component {
public:
    // Fills the tab for another player, or for the same one again: it must keep nothing from before. The
    // profile is the server's whole reply.
    virtual void Init(std::uint64_t uid, const Reply& profile) = 0;
    // Called when the tab comes into sight. A tab that needs more than the profile asks the server here, once
    // for each player.
    virtual void Open() {}
};
