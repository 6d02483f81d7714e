// The training page of the hero popup, where manuals raise the hero's stats.
#pragma once

#include "heroes/details/hero_view.h"
#include "heroes/growth/training_plan.h"

struct PaymentQuestion;

class PanelUnitTraining : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);
    bool isProcessing() const override { return m_request.IsRunning(); }

private:
    using Stat = TrainingPlan::Stat;

    void OnShow() override { Begin(false); }
    void UpdateUI() override;
    void Begin(bool redistributes);
    void Choose(Stat stat, int value);
    void ShowSliders();
    void ShowGraph() const;
    void ShowTroops() const;
    void ShowButtons() const;

    void ClickTrainingBtn();
    void ClickResetBtn() { Begin(m_plan.redistributes()); }
    void OnClickRedistributionBtn();
    void OnClickResetTrainedUnitBtn();
    void ShowInfoPopup();
    void ClickUnitLevTraining();
    engine::Routine Train();
    engine::Routine Redistribute();
    void Celebrate();

    TrainingPlan m_plan;
    bool m_isFilling = false;  // true while sliders are set by code, not by the player
    engine::RoutineHandle m_request;
};
