// The benefits of each VIP level, and its reward, which can be taken once.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

// The benefits of the VIP levels, by level, with a line for each feature.
std::map<int, std::string> GetVipBenefits();

class PanelVipLvReward : public ZorvikUIModalPopup {
public:
    static void Show();
    void OnFocusOn() override;  // the reward of a level may have been taken

private:
    void ShowPanelImpl() override;
};

class VipLvRewardListItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void SetData(int vipLevel, const std::string& explain);
    void UpdateReceiveButton() const;

private:
    void OnReceiveButtonClick();
    engine::Routine Receive();

    int m_vipLevel = 0;
    engine::RoutineHandle m_receiving;
};
