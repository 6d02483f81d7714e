// Practice battles from each of the player's castles: the castles that are ready, the player's score, and the
// reward at the end of the week.
#pragma once

#include "engine/objects/routine.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;
struct RankingReward;

class PanelShamBattle : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

    void OnFocusOn() override { UpdateUI(); }
    const RankingReward* selectedReward() const { return m_selectedReward; }
    void SelectReward(const RankingReward* reward);

private:
    engine::Routine RequestShamInfos();
    void OnTabChanged(ZorvikButton& tab);
    void UpdateUI();
    void UpdateCommonUI();
    void UpdateTowns();  // called each second; also refreshes the remaining time
    void FillList();
    void RequestReward();
    engine::Routine TakeReward();
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;

    engine::Ref<UIReuseGrid> m_towns, m_rewards;
    bool m_showsRewards = false;
    const RankingReward* m_selectedReward = nullptr;  // the marked row
    engine::RoutineHandle m_request;
};

// The row of a castle (Towns id): ready for a practice battle, or with the time until it is.
class ShamTownListItem : public UIReuseScrollViewCell<int> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const int& townId) override;

private:
    void ReconTown();
    int m_townId = 0;
};

// The row of a reward, with the score that it needs.
class ShamRewardListItem : public UIReuseScrollViewCell<const RankingReward*> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const RankingReward* const& reward) override;

private:
    void Select();
    const RankingReward* m_reward = nullptr;
};
