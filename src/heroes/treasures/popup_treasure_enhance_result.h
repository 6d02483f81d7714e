// The result of an enhancement.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UserItem;

class PopupTreasureEnhanceResult : public ZorvikUIModalPopup {
public:
    // `change` is the difference in levels; `keepers` and `guarantees` are the returned tickets.
    static void Show(const std::shared_ptr<UserItem>& treasure, int change, int keepers, int guarantees);
};
