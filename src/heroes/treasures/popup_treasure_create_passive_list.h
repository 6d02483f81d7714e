// The special effects that crafted treasures can get, by kinds of weapons.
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
    static void Show(const UserItem* treasure);  // opens the tab for this treasure

private:
    void OnTabChanged(ZorvikButton& button);
};
