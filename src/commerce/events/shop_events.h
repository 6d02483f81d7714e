// Sales that the server announces, each for one tab of the shop and for some days.
#pragma once

#include "core/date_time.h"
#include "core/json.h"

struct ShopEvent {
    int scope = 0;  // the number of the shop's TabMenu
    std::string title;
    DateTime startDate, endDate;  // by the clock of the game's zone

    void Read(const JsonObject& json);
    bool IsActivated() const;
};

namespace ShopEvents {

// Takes over the sales that the world map asks for from time to time.
void Deserialize(const JsonObject& packet);
// Whether a sale goes on that the player hasn't seen in the shop yet, or an event's exchange.
bool HasNews();
void Remember();  // the player sees the sales

}  // namespace ShopEvents
