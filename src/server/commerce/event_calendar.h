// What goes on now, of the events in customEvents.json. A row with "every": "week" or "month" begins anew
// each time, as an event of its own: its dates and ids belong to that time alone, so that neither clients nor
// the players' records mix it up with the last one. Rows with "turn": [1, 4] take turns: this one runs in the
// second of four weeks.
#pragma once

#include "server/world.h"

// The rows of a table, "events", "units" or "rewards" among them, that belong to what goes on now.
json::array PresentRows(const World& world, std::string_view table);
json::array RowsOn(const World& world, std::string_view table, DateTime day);  // those of another day
// The row of "eventShops" that sells the product of CashShops, or none when the shop always has it. `isOpen`
// tells whether it goes on now, with its dates.
struct EventSale {
    json::object shop;
    bool isOpen = false;
};
std::optional<EventSale> SaleOf(const World& world, int productId);
