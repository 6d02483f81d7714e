// Celebrates a new VIP level: what it opens, and the gift that comes with it.
#pragma once

#include "core/of_player.h"
#include "ui/zorvik_ui_modal_popup.h"

class VipLevelUpEffect : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void ShowVipLevelUpEffect(int formerLevel);  // waits for the next CallEffect

    void OnTappingOutSide() override { OnEndVIPEffect(); }

private:
    static engine::Object* VipLevelUpEffectCall();
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void ListFeatures(int formerLevel, int level);
    void ShowBonus(int formerLevel, int level);
    engine::Routine LetClose();
    void OnEndVIPEffect();

    static inline OfPlayer<std::optional<int>> s_former;  // the level before the first that wasn't celebrated
    bool m_canClose = false;
    bool m_wasLocked = false;  // whether the back key was locked before this effect could be closed
};
