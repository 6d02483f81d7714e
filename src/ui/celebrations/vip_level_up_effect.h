// Celebrates a new VIP level: what it opens, and the gift that comes with it.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class VipLevelUpEffect : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void ShowVipLevelUpEffect();  // waits for the next CallEffect

    void OnTappingOutSide() override { OnEndVIPEffect(); }

private:
    static engine::Object* VipLevelUpEffectCall();
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void ListFeatures(int vipLevel);
    void ShowBonus(int vipLevel);
    engine::Routine LetClose();
    void OnEndVIPEffect();

    bool m_canClose = false;
    bool m_wasLocked = false;  // whether the back key was locked before this effect could be closed
};
