// The end of a run through the arena: how far the player has come, and what that earns.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

struct TimeBox;
struct UserTimeBox;

class PopupArenaResult : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // The callback follows once the rewards are the player's.
    static void Show(engine::Callback<void()> callback);
    void OnTappingOutSide() override {}

private:
    void UpdateUI();
    void OnGetRewardButton();
    const TimeBox* NewBox() const;  // that the run has earned, if any
    engine::Routine MakeRoomAndGetReward();
    engine::RoutineOf<bool> ReplaceBox(const UserTimeBox& box, const TimeBox& old, const TimeBox& next);
    engine::Routine GetReward();

    engine::Callback<void()> m_callback;
    engine::RoutineHandle m_request;
    bool m_isComplete = false, m_isPerfect = false;
};
