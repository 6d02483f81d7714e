// How an enhancement has ended.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UserItem;

class PopupTreasureEnhanceResult : public ZorvikUIModalPopup {
public:
    // By how many levels it has changed, and what came back of the tickets.
    static void Show(const std::shared_ptr<UserItem>& treasure, int change, int keepers, int guarantees);
};
