// Raises the buildings of a town together, as far as the player chooses for each.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"
#include "world/town/building_upgrades.h"

class PanelPopupUpgradeBuildingAll : public ZorvikUIModalPopup {
public:
    using TownBuildingType = EnumData::TownBuildingType;
    static void Describe(engine::ComponentClass& type);
    // It may take the place of the list of towns until it closes.
    static void Show(std::shared_ptr<UserTown> userTown, bool hideInfoList);

    void OnDestroyed() override;

private:
    void ShowPanelImpl() override;
    void Refill();  // the server has told of towns
    void SetUserTown(std::shared_ptr<UserTown> userTown);
    void OnPrevPageClick() { SetUserTown(m_prev); }
    void OnNextPageClick() { SetUserTown(m_next); }
    void UpdateUI();
    void ShowRow(TownBuildingType building);
    void ChooseLevel(TownBuildingType building, int level);
    void OnUpgradeBtnClick() { StartRoutine(Upgrade()); }
    engine::Routine Upgrade();
    void ClosePanelImpl() override;

    // What was last chosen for each kind of building holds for all towns of this run.
    static inline TownUpgradePlan::Levels ms_wishes{};

    std::shared_ptr<UserTown> m_userTown, m_prev, m_next;
    std::optional<TownUpgradePlan> m_plan;
    bool m_hidesInfoList = false;
    bool m_isFilling = false;  // the sliders tell of what they are set to
};
