// What features show in the middle of a two-button popup.
#pragma once

#include "core/dictionary.h"
#include "ui/popups/panel_popup_2buttons.h"

struct Item;
class ItemUI;

namespace PopupCenter {

// How often something was done today.
void SetStoreRefreshText(PanelPopup2Buttons& popup, int todayCount, int maxCount);
void SetSelectBoxRefreshText(PanelPopup2Buttons& popup, int refreshCount, int maxCount);
void SetFreeAutoClearCenterText(PanelPopup2Buttons& popup, int usedFreeCount, int availableFreeCount);

// What is there to pay with.
void SetTicketAutoClearCenterText(PanelPopup2Buttons& popup, int itemCount);
void SetTicketWorldbossCenterText(PanelPopup2Buttons& popup, int participationCount);
void SetResetUnitTraining(PanelPopup2Buttons& popup, const Item& item, int amount, int cost);
// Of so many clears, those that are free today come first.
void SetStateAutoClearCenterText(PanelPopup2Buttons& popup, int itemCount, int freeCount, int clearCount);
// How long a subscription lasts, now and with one more of the item.
void SetSubscriptionRemainTime(PanelPopup2Buttons& popup, const Item& item);

// One or two items with how many of them it takes, in red when the player lacks some.
void SetItemResource(PanelPopup2Buttons& popup, const Item& item, int cost, bool lackResource,
                     engine::Callback<void(ItemUI&)> onClick = {});
void SetItemResource(PanelPopup2Buttons& popup, const Item& item0, int cost0, const Item& item1, int cost1,
                     bool lackResource);

// What is made, for how much silver, and of what: items by id with their numbers.
using Ingredients = Dictionary<int, int>;
void SetItemInfo(PanelPopup2Buttons& popup, const Item& item, int amount, int cost, bool lackResource);
void SetItemList(PanelPopup2Buttons& popup, const Ingredients& items);
void SetCraftAllInfo(PanelPopup2Buttons& popup, const Item& item, int amount, int cost,
                     const Ingredients& items, bool lackResource);

}  // namespace PopupCenter
