// News of states that were conquered or lost, and of the rewards for a conquest. A tap leads to the next.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/routine.h"
#include "player/goods/reward_info.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupGetState : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void ShowPopup(std::vector<RewardInfo> rewards);

    void OnTappingOutSide() override { m_isTapped = true; }

private:
    engine::Routine Tell();
    // Shows the rewards first, if there are any, and ends when the player taps.
    engine::RoutineOf<void> Present(LocalizedText headline, LocalizedText line1, LocalizedText line2,
                                    std::vector<int> states);
    void ClosePanelImpl() override;

    std::vector<RewardInfo> m_rewardItems;
    bool m_isTapped = false;
};
