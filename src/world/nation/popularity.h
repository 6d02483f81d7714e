// The lord's popularity with the people, in one castle and in all of them: popular lords get tributes, and
// can pay to become more popular.
#pragma once

#include "core/enums/world.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class QuantitySlider;

void ShowPopularityGrade(engine::Object* label, int grade);  // shows the grade's name in its colour

// The base class refreshes the popup whenever the server has sent news of towns.
class PanelPopupPopularityBase : public ZorvikUIModalPopup {
public:
    void OnDestroyed() override;

protected:
    void ShowPanelImpl() override;
    virtual void UpdateUI() = 0;
    engine::RoutineHandle m_request;
};

// The popularity in one castle.
class PanelPopupPopularityTown : public PanelPopupPopularityBase {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(int townId);

private:
    void UpdateUI() override;
    void Receive();
    engine::Routine RequestTribute();

    int m_townId = 0;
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

// Raises popularity by several steps at once.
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
    int currentRecoveredCount = 0;  // steps that the most loyal castle has already taken
    int currentCount = 1;           // steps that the player chooses to add
    std::vector<int> costs;         // the price of each further step
    engine::RoutineHandle m_request;
};
