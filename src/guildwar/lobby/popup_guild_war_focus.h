// Gives guilds a colour by which the player finds their towns on the map of a battle world.
#pragma once

#include <set>

#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PopupGuildWarFocus : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Without a guild (0) the player picks one of those that have a colour. The callback hears of each
    // change.
    static void Show(std::uint64_t targetGuildId, engine::Callback<void()> callback);

    void OnTappingOutSide() override { OnClickBtnClose(); }

private:
    void ShowPanelImpl() override;
    void OnColorTabChanged(ZorvikButton& tab);
    engine::Routine LoadNames(int firstColor);  // asks for the guilds that have one of the tab's colours
    void UpdateUI();
    void ShowGuilds(engine::Object& row, int color);
    void Choose(int color);  // below 0: no colour
    void Change();           // tells that a guild has another colour

    void OnClickBtnSave();
    void OnClickBtnRevert();
    void OnClickBtnClose();  // drops changes that weren't saved

    std::uint64_t m_targetGuildId = 0;
    engine::Callback<void()> m_callback;
    int m_firstColor = 0;    // of the open tab
    std::set<int> m_loaded;  // the tabs whose guilds have been asked for, by their first colours
};
