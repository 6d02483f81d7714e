// Popups for taking back the manuals that a hero was trained with, and for explaining training.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

class UserUnit;

class PanelPopupResetUnitTraining : public PanelPopup2Buttons {
public:
    // The callback runs after the hero's training was taken back.
    static void Show(const UserUnit& userUnit, engine::Callback<void()> callback);
    void OnTappingOutSide() override { ClosePanel(); }

private:
    void OnSetContext() override;
    engine::Routine Withdraw();

    int m_unitId = 0;
    engine::Callback<void()> m_callback;
    engine::RoutineHandle m_request;
};

// Takes the training back as well, and shows the returned manuals for each stat.
class PanelPopupResetTrainedUnit : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void ShowPopup(const UserUnit& userUnit, engine::Callback<void()> callback);
    void OnTappingOutSide() override { ClosePanel(); }

private:
    void OnClickPurchaseBtn();
    engine::Routine Withdraw();

    int m_unitId = 0;
    engine::Callback<void()> m_callback;
    engine::RoutineHandle m_request;
};

class PopupUnitTrainingInfo : public ZorvikUIModalPopup {
public:
    static void Show();
};
