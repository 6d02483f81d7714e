// Siege weapons for the selected corps. After some free ones they cost war funds.
#pragma once

#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class UIGuildWarPopupSiegeWeaponCreate : public ZorvikUIModalPopup {
public:
    static constexpr int noWeapon = -2;
    // Calls with a GuildWarSiegeWeapons id, or with noWeapon when the player chooses none.
    static void Show(engine::Callback<void(int)> onSelect);

private:
    void UpdateUI();
    void Choose(int weaponId);
    void ClosePanelImpl() override { engine::TakeAndCall(m_onSelectSiegeWeapon, noWeapon); }

    engine::Callback<void(int)> m_onSelectSiegeWeapon;
    int m_price = 0;  // in war funds
};
