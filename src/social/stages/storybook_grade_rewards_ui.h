// The rewards for the seals that were won in a storybook: how many there are, and what comes next.
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class StorybookGradeRewardsUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI();  // shows the chosen storybook in the chosen mode

private:
    void RewardListBtnClicked();
    void ReceiveReward() { StartRoutine(RequestReward()); }
    engine::Routine RequestReward();
};

// The list of all rewards of the storybook.
class StorybookGradeRewardsList : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();
};
