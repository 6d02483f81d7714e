// Gives guilds a colour by which the player finds their towns on the map of a battle world.
#pragma once

#include "engine/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupGuildWarFocus : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Without a guild (0) the player picks one of those that have a colour. The callback hears of each change.
    static void Show(std::uint64_t targetGuildId, engine::Callback<void()> callback);

    void OnTappingOutSide() override { OnClickBtnClose(); }

private:
    void ShowPanelImpl() override;
    engine::Routine LoadNames();  // of guilds that have a colour
    void UpdateUI();
    void Choose(int color);  // below 0: none
    void Change();           // somebody has another colour

    void OnClickBtnSave();
    void OnClickBtnRevert();
    void OnClickBtnClose();  // changes are lost

    std::uint64_t m_targetGuildId = 0;
    engine::Callback<void()> m_callback;
};
