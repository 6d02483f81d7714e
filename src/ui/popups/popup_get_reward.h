// Lists what the player has just received.
#pragma once

#include "core/enums/screens.h"
#include "core/texts/localized_text.h"
#include "player/goods/reward_info.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupGetReward : public ZorvikUIModalPopup {
public:
    // The callback runs when the popup is closed, or at once when its template is missing.
    static void Show(const std::vector<RewardInfo>& rewards, engine::Callback<void()> callback = {}) {
        Show(rewards, {}, std::move(callback));
    }
    static void Show(const std::vector<RewardInfo>& rewards, LocalizedText desc,
                     engine::Callback<void()> callback);

    // Creates the popup from other templates; none without that of the popup.
    static PopupGetReward* Create(const engine::Object* prefab, const std::vector<RewardInfo>& rewards,
                                  engine::Callback<void()> callback, const engine::Object* entry = nullptr);

private:
    void ClosePanelImpl() override { engine::TakeAndCall(m_callback); }

    engine::Callback<void()> m_callback;
};

// Lists the rewards of a battle that was won without playing it.
namespace PopupAutoClearInstanceReward {

void Show(const std::vector<RewardInfo>& rewards, LocalizedText title, bool isBonus,
          engine::Callback<void()> callback = {});

}  // namespace PopupAutoClearInstanceReward

namespace Util {

// Shows the popup that suits the rewards: one to choose treasures, one to make runes, or a list.
void ShowGetRewardPopup(const std::vector<RewardInfo>& rewards, engine::Callback<void()> callback,
                        EnumData::RewardPopupMode mode = EnumData::RewardPopupMode::Normal);

}  // namespace Util
