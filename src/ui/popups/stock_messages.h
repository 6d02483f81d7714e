// Questions and notices that several screens share. Each shows its popup and gives it, for handlers of the
// caller's own; none without the popup's template.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

namespace PanelPopupNeedGold {
PanelPopup2Buttons* Show(int lackGold);  // leads to the shop
// Whether the player has that much; if not, tells how much is missing.
bool CheckGold(int needGold);
}  // namespace PanelPopupNeedGold

namespace PanelPopupBuyUnit {
// Buying the unit at that place of the tree brings tickets as well.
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
PanelPopup2Buttons* Show(std::int64_t willBeReceivedTotalBytes);  // can't be dismissed without an answer
}  // namespace PanelPopupSuggestWIFISuggestion

namespace PanelPopupFactory {
PanelPopup2Buttons* CreateWIFISuggestion();
PanelPopup2Buttons* CreateUndo1Turn();
}  // namespace PanelPopupFactory
