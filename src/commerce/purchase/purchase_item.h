// PurchaseItem leads from the wish to buy a product to the store.
#pragma once

#include <string>

// Some countries want a notice before the purchase. The name and the price are shown as they are.
void PurchaseItem(std::string name, std::string price, std::string productId);
