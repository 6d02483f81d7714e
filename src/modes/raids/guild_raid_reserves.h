// The weekly appointments for which the guild summons an awakened beast, at most one a day.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class RaidAwakenReserveSetupPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();  // members without the right to change appointments only see them

private:
    void ShowPanelImpl() override;
    void OnTappingOutSide() override { ClosePanel(); }
    void OnRaidTypeChanged(ZorvikButton& tab);
    void OnDifficultyChanged(ZorvikButton& tab);
    void OnDayChanged(ZorvikButton& tab);
    void UpdateMultiplierInfo() const;
    void UpdateReserveInfoUI();
    void UpdateCalibrateUI() const;
    void ScheduleAddClicked();
    void RageCalibrateClicked();
    engine::Routine Add();
    engine::Routine Delete(int index);
    engine::Routine ChangeCalibration();

    int m_raidType = 1, m_difficulty = 0, m_multiplier = 1, m_day = 1, m_hour = 0;
    bool m_rageCalibrate = false;
    engine::RoutineHandle m_request;
};
