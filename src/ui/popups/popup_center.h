// Contents for the middle of a two-button popup.
#pragma once

#include "core/dictionary.h"
#include "ui/popups/panel_popup_2buttons.h"

struct Item;
class ItemUI;

namespace PopupCenter {

// The number of times that something was done today.
void SetStoreRefreshText(PanelPopup2Buttons& popup, int todayCount, int maxCount);
void SetSelectBoxRefreshText(PanelPopup2Buttons& popup, int refreshCount, int maxCount);
void SetFreeAutoClearCenterText(PanelPopup2Buttons& popup, int usedFreeCount, int availableFreeCount);

// The tickets or items that the player can pay with.
void SetTicketAutoClearCenterText(PanelPopup2Buttons& popup, int itemCount);
void SetTicketWorldbossCenterText(PanelPopup2Buttons& popup, int participationCount);
void SetResetUnitTraining(PanelPopup2Buttons& popup, const Item& item, int amount, int cost);
// Shows the tickets before and after so many clears; those that are free today are used first.
void SetStateAutoClearCenterText(PanelPopup2Buttons& popup, int itemCount, int freeCount, int clearCount);
// Shows how long a subscription lasts, now and with one more of the item.
void SetSubscriptionRemainTime(PanelPopup2Buttons& popup, const Item& item);

// One or two items with the numbers that are needed, in red when the player lacks some.
void SetItemResource(PanelPopup2Buttons& popup, const Item& item, int cost, bool lackResource,
                     engine::Callback<void(ItemUI&)> onClick = {});
void SetItemResource(PanelPopup2Buttons& popup, const Item& item0, int cost0, const Item& item1, int cost1,
                     bool lackResource);

// An item that is made, its price in silver, and its ingredients: numbers by item id.
using Ingredients = Dictionary<int, int>;
void SetItemInfo(PanelPopup2Buttons& popup, const Item& item, int amount, int cost, bool lackResource);
void SetItemList(PanelPopup2Buttons& popup, const Ingredients& items);
void SetCraftAllInfo(PanelPopup2Buttons& popup, const Item& item, int amount, int cost,
                     const Ingredients& items, bool lackResource);

}  // namespace PopupCenter
