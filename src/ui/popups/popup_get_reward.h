// Lists what the player has just received.
#pragma once

#include "core/enums/screens.h"
#include "core/texts/localized_text.h"
#include "player/goods/reward_info.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupGetReward : public ZorvikUIModalPopup {
public:
    // The callback runs when it is closed; also when there is no popup to show.
    static void Show(const std::vector<RewardInfo>& rewards, engine::Callback<void()> callback = {}) {
        Show(rewards, {}, std::move(callback));
    }
    static void Show(const std::vector<RewardInfo>& rewards, LocalizedText desc,
                     engine::Callback<void()> callback);

    // The same on other templates; none without that of the popup.
    static PopupGetReward* Create(const engine::Object* prefab, const std::vector<RewardInfo>& rewards,
                                  engine::Callback<void()> callback, const engine::Object* entry = nullptr);

private:
    void ClosePanelImpl() override { engine::TakeAndCall(m_callback); }

    engine::Callback<void()> m_callback;
};

// … for a battle that was won without playing it.
namespace PopupAutoClearInstanceReward {

void Show(const std::vector<RewardInfo>& rewards, LocalizedText title, bool isBonus,
          engine::Callback<void()> callback = {});

}  // namespace PopupAutoClearInstanceReward

namespace Util {

// The popup that goes with what was won: treasures are chosen in it and runes made, all else is listed.
void ShowGetRewardPopup(const std::vector<RewardInfo>& rewards, engine::Callback<void()> callback,
                        EnumData::RewardPopupMode mode = EnumData::RewardPopupMode::Normal);

}  // namespace Util
