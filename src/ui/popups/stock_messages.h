// Questions and notices that several screens share. Each function shows its popup and gives it, so that the
// caller can add handlers; none without the popup's template.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

namespace PanelPopupNeedGold {
PanelPopup2Buttons* Show(int lackGold);  // the popup's yes button leads to the shop
// Whether the player has that much gold; if not, the popup tells how much is missing.
bool CheckGold(int needGold);
}  // namespace PanelPopupNeedGold

namespace PanelPopupBuyUnit {
// Asks whether to buy a unit, and names the tickets that come with it. The id is that of the unit's place in
// the tree.
PanelPopup2Buttons* Show(int unitTreeNodeId, engine::Callback<void()> purchase);
}  // namespace PanelPopupBuyUnit

namespace PanelPopupNeedTicket {
PanelPopup2Buttons* Show(int ticketId);
}  // namespace PanelPopupNeedTicket

namespace PanelPopupSlotAvailable {
PanelPopup2Buttons* Show(int remainedSlots, PopupHandler onYes);
}  // namespace PanelPopupSlotAvailable

namespace PanelPopupNotUnitPossision {
PanelPopup2Buttons* Show(const std::string& absentUnitNames);
}  // namespace PanelPopupNotUnitPossision

namespace PanelPopupReconTimeUp {
PanelPopup2Buttons* Show();  // yes leads to the world map, cancel to another match
}  // namespace PanelPopupReconTimeUp

namespace PanelPopupSuggestWIFISuggestion {
// the popup can't be dismissed without an answer
PanelPopup2Buttons* Show(std::int64_t willBeReceivedTotalBytes);
}  // namespace PanelPopupSuggestWIFISuggestion

namespace PanelPopupFactory {
PanelPopup2Buttons* CreateWIFISuggestion();
PanelPopup2Buttons* CreateUndo1Turn();
}  // namespace PanelPopupFactory
