// Raises several buildings of a town at once, to the levels that the player has chosen.
#pragma once

#include "core/of_player.h"
#include "ui/zorvik_ui_modal_popup.h"
#include "world/town/building_upgrades.h"

class PanelPopupUpgradeBuildingAll : public ZorvikUIModalPopup {
public:
    using TownBuildingType = EnumData::TownBuildingType;
    static void Describe(engine::ComponentClass& type);
    // With `hideInfoList` the list of towns closes, and opens again after this popup.
    static void Show(std::shared_ptr<UserTown> userTown, bool hideInfoList);

    void OnDestroyed() override;

private:
    void ShowPanelImpl() override;
    void Refill();  // called when the server has sent news of towns
    void SetUserTown(std::shared_ptr<UserTown> userTown);
    void OnPrevPageClick() { SetUserTown(m_prev); }
    void OnNextPageClick() { SetUserTown(m_next); }
    void UpdateUI();
    void ShowRow(TownBuildingType building);
    void ChooseLevel(TownBuildingType building, int level);
    void OnUpgradeBtnClick() { StartRoutine(Upgrade()); }
    engine::Routine Upgrade();
    void ClosePanelImpl() override;

    // The levels that were last chosen apply to all towns until the player leaves.
    static inline OfPlayer<TownUpgradePlan::Levels> ms_wishes;

    std::shared_ptr<UserTown> m_userTown, m_prev, m_next;
    std::optional<TownUpgradePlan> m_plan;
    bool m_hidesInfoList = false;
    bool m_isFilling = false;  // true while sliders are set by code, not by the player
};
