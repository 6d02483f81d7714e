// The store at which this build sells. It answers when it likes, through the platform's messages.
#pragma once

#include <string>
#include <string_view>

#include "core/json.h"
#include "engine/objects/routine.h"

namespace StoreBackEnd {

std::string_view GetMarketName();  // an EnumData::MarketType, as the game server calls it
std::string_view GetMarketDescription();

struct Answer {
    bool succeeded = false;
    std::string text = {};  // the store's message: a record, or its error
};
// Calls a method of the store and waits for what it says about the subject: "On{subject}Succeed" or
// "On{subject}Failed". A store that never answers has failed.
engine::RoutineOf<Answer> Ask(std::string method, json::array arguments, std::string subject);
engine::RoutineOf<Answer> Start();  // before anything else is asked of the store
// Opens the store's own screen, in which the player may take any time. False in a build without a store.
bool Sell(std::string_view method, std::string_view itemId, std::string_view payload);

// The text that players read for an error: a key, or empty.
std::string GetErrorMessage(std::string_view error);

}  // namespace StoreBackEnd
