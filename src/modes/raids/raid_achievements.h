// The player's achievements against each of the sacred beasts, and their rewards.
#pragma once

#include "core/enums/world.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class RaidAchievementPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(EnumData::RaidType raidType);
    static int CountWaiting();  // achievements whose rewards can be taken

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnTabChanged(ZorvikButton& tab);
    void UpdateUI();

    int m_raidType = 0;
};
