// Raises the level of a worn rune's passive with souls.
#pragma once

#include "heroes/growth/popup_level_plus.h"
#include "heroes/runes/rune_requests.h"

// Answers the questions of PopupLevelPlus for one rune. The overrides other than UpdateUI expect
// m_place to hold a rune.
class PopupRuneReinforce : public PopupLevelPlus {
public:
    static void ShowPopup(const RuneUtil::Place& place);

private:
    Target GetTarget() const override;
    std::pair<int, int> GetExpOfLevel(int level) const override;
    std::vector<Means> GetMeans() const override;
    int GetLevelUpCost(int toLevel, const Means& means) const override;
    int GetPayableLevel(const Target& target) const override;
    Words GetWords() const override;
    const engine::Object* GetEffect() const override;
    engine::RoutineOf<bool> Confirm(Means means, int cost) override;
    engine::RoutineOf<bool> Request(int toLevel, Means means, int cost) override;
    void UpdateUI() override;
    void OnTarget(int toLevel) const override;

    // The place and not the rune is kept, so each use finds the rune's current state, or null once
    // it has been removed.
    RuneUtil::Place m_place;
};
