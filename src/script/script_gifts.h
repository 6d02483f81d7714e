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
// The letters (Mails ids) that the people of an event script write.
std::vector<int> LettersOf(std::string_view xml);
