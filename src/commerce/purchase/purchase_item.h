// From the wish to buy something for money to the store.
#pragma once

#include <string>

// Tells first what the law wants told, where it does. The name and the price as the player reads them.
void PurchaseItem(std::string name, std::string price, std::string productId);
