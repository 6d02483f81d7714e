// The store of a desktop, where there is none: it pretends to take money. What was paid lies in the data
// folder until the game says that the player has got it, whatever becomes of the client meanwhile.
#pragma once

#include <string>
#include <vector>

#include "core/json.h"
#include "engine/objects/routine.h"

class DesktopStore : public engine::Living {
public:
    // Settings of developers: STORE_ASKS = 0 takes the money without asking; STORE_FAILS = 1 refuses what it
    // is asked for, STORE_REPEATS = 1 says everything twice, STORE_DELAY = 5 takes that many seconds to
    // answer.
    DesktopStore();

    // Answers whether the method is one of the store's. What comes of it is told to the platform's listeners.
    bool Call(std::string_view method, const json::array& arguments);

private:
    engine::Routine Sell(std::string productId, std::string payload, std::string itemType);
    void Consume(std::string_view purchase);
    void Answer(std::string message, std::string text = "");
    void Keep() const;
    std::string TellInventory(const json::array& productIds) const;

    json::array m_paid;  // purchases that are not consumed yet
};
