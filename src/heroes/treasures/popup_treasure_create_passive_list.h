// The special effects that crafted treasures can get, by the arms that they are.
#pragma once

#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

struct CraftTreasurePassive;
class UserItem;
class ZorvikButton;

class TreasureCreatePassiveListItem : public UIReuseScrollViewCell<const CraftTreasurePassive*> {
public:
    void UpdateData(const CraftTreasurePassive* const& effect) override;
};

class PopupTreasureCreatePassiveList : public ZorvikUIModalPopup {
public:
    static void Show(const UserItem* treasure);  // begins with the list for it

private:
    void OnTabChanged(ZorvikButton& button);
};
