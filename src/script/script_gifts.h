// What event scripts have the server give.
#pragma once

#include "script/script_element.h"

struct ScriptGift {
    int rewardType = 0, rewardId = 0;
    // The flag that tells whether the item was given. Without one a battle gives the item each time, and a
    // story never.
    int saveFlagID = 0;
    PARAMETERS(rewardType, rewardId, saveFlagID)
};

// The gifts of all ItemGet commands of an event script; none for a text that is no script.
std::vector<ScriptGift> GiftsOf(std::string_view xml);
// What the script's commands with this number name in a parameter, such as the letters that are sent.
std::vector<int> NamedIn(std::string_view xml, int command, std::string_view parameter);
