// The store of a desktop, which has no real one: it pretends to take money. Paid purchases stay in the data
// folder until the game has consumed them, even if the client ends meanwhile.
#pragma once

#include <string>
#include <vector>

#include "core/json.h"
#include "engine/objects/routine.h"

class DesktopStore : public engine::Living {
public:
    // Settings of developers: STORE_ASKS = 0 takes the money without asking; STORE_FAILS = 1 refuses every
    // request, STORE_REPEATS = 1 sends every message twice, STORE_DELAY = 5 answers after five seconds.
    DesktopStore();

    // Answers whether the method is one of the store's. Results go to the platform's listeners.
    bool Call(std::string_view method, const json::array& arguments);

private:
    engine::Routine Sell(std::string productId, std::string payload, std::string itemType);
    void Consume(std::string_view purchase);
    void Answer(std::string message, std::string text = "");
    void Keep() const;
    std::string TellInventory(const json::array& productIds) const;

    json::array m_paid;  // purchases that are not consumed yet
};
