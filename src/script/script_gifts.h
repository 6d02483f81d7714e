// What event scripts have the server give.
#pragma once

#include "script/script_element.h"

struct ScriptGift {
    int rewardType = 0, rewardId = 0;
    int saveFlagID = 0;  // the flag that tells whether the item was given; 0: the item is given each time
    PARAMETERS(rewardType, rewardId, saveFlagID)
};

// The gifts of all ItemGet commands of an event script; none for a text that is no script.
std::vector<ScriptGift> GiftsOf(std::string_view xml);
// What the script's commands with this number name in a parameter, such as the letters that are sent.
std::vector<int> NamedIn(std::string_view xml, int command, std::string_view parameter);
