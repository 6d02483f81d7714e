// What the people think of their lord, in one castle and in all of them: they pay tributes for it, and can be
// won over.
#pragma once

#include "core/enums/world.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class QuantitySlider;

void ShowPopularityGrade(engine::Object* label, int grade);  // its name, in its colour

// Redraws whenever the server has told of towns.
class PanelPopupPopularityBase : public ZorvikUIModalPopup {
public:
    void OnDestroyed() override;

protected:
    void ShowPanelImpl() override;
    virtual void UpdateUI() = 0;
    engine::RoutineHandle m_request;
};

// The acting castle's.
class PanelPopupPopularityTown : public PanelPopupPopularityBase {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void UpdateUI() override;
    void Receive();
    engine::Routine RequestTribute();
};

class PanelPopupPopularityNation : public PanelPopupPopularityBase {
public:
    using PopularityRecoveryType = EnumData::PopularityRecoveryType;

    static void Describe(engine::ComponentClass& type);
    static void Show();
    static void Close();

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void UpdateUI() override;
    void Receive();
    void OnRecoveryBtnClick(PopularityRecoveryType way);
    engine::Routine Recover(PopularityRecoveryType way);
};

// Wins the people over in several steps at once.
class PopupRiotPlusByNation : public ZorvikUIModalPopup {
public:
    using PopularityRecoveryType = EnumData::PopularityRecoveryType;

    static void Describe(engine::ComponentClass& type);
    static void Show(PopularityRecoveryType way);

private:
    void OnThumbUpdated(int step);
    int TotalCost() const;
    void OnClickPlusPopularity();
    engine::Routine Recover();

    PopularityRecoveryType recoverType{};
    int currentRecoveredCount = 0;  // steps that the most loyal castle has behind it
    int currentCount = 1;           // … and that the player adds
    std::vector<int> costs;         // of each step
    engine::RoutineHandle m_request;
};
