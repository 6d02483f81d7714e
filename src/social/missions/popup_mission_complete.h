// Tells the player of a completed mission or achievement and its rewards.
//
//     if (auto* const popup = PopupMissionComplete::Open()) {
//         popup->UpdateAchievementUI(achievement, rewards);
//         popup->OnComplete.Add({this, &PanelAchievement::Refresh});
//     }
#pragma once

#include "core/texts/localized_text.h"
#include "player/goods/reward_info.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupMissionComplete : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static PopupMissionComplete* Open();

    // Fill the popup. isMail: the rewards wait in the mail.
    void UpdateMissionUI(const CommonMission* mission, const std::vector<RewardInfo>& rewards, bool isMail);
    void UpdateAchievementUI(const Achievement* achievement, const std::vector<RewardInfo>& rewards);
    void UpdateExploitRewardUI(int commonRewardId, const std::vector<RewardInfo>& rewards);

    engine::Event<> OnComplete;  // raised after the player has closed the popup

    void OnTappingOutSide() override { OnClickComplete(); }

private:
    void OnClickComplete();
    void Fill(const char* headline, std::string_view name, LocalizedText desc);
    void ShowPrize(std::string_view atlas, std::string_view icon, const std::vector<RewardInfo>& rewards);
};
