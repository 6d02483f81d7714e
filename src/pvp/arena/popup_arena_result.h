// The result of a run through the arena: levels, stamps and rewards.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

struct TimeBox;
struct UserTimeBox;

class PopupArenaResult : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // The callback is called once the player has got the rewards.
    static void Show(engine::Callback<void()> callback);
    void OnTappingOutSide() override {}

private:
    void UpdateUI();
    void OnGetRewardButton();
    const TimeBox* NewBox() const;  // the box that the run has earned, if any
    engine::Routine MakeRoomAndGetReward();
    engine::RoutineOf<bool> ReplaceBox(const UserTimeBox& box, const TimeBox& old, const TimeBox& next);
    engine::Routine GetReward();

    engine::Callback<void()> m_callback;
    engine::RoutineHandle m_request;
    bool m_isComplete = false, m_isPerfect = false;
};
