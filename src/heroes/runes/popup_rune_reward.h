// Presents runes that the player has just received.
#pragma once

#include "engine/objects/callback.h"
#include "player/goods/reward_info.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupRuneReward : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(const engine::Object* original, const std::vector<RewardInfo>& rewards,
                     engine::Callback<void()> callback);

private:
    void ClosePanelImpl() override { engine::TakeAndCall(m_callback); }

    engine::Callback<void()> m_callback;
};

namespace PopupRuneCreate {  // for runes from boxes, mail and the store
void Show(const std::vector<RewardInfo>& rewards, engine::Callback<void()> callback = {});
}
namespace PopupRuneCombine {  // for runes composed from others
void Show(const std::vector<RewardInfo>& rewards, engine::Callback<void()> callback = {});
}
