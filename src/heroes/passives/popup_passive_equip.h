// Chooses the passive at one of the hero's places, for points that a reset gives back. Screens find this
// popup as "PassiveEquipPopup".
#pragma once

#include "engine/objects/routine.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;
struct PassiveList;

struct PassiveEquipCellData {
    std::shared_ptr<UserUnit> userUnit;
    const PassiveList* passiveList = nullptr;
    bool isUnitPassive = false;  // only this hero can have the passive, not the whole class
    bool isSelected = false;
    engine::Callback<void(const PassiveList&)> onClick;
};

class PopupPassiveEquip : public ZorvikUIModalPopup {
public:
    using UnitPointer = std::shared_ptr<UserUnit>;

    static void Show(UnitPointer userUnit, int place);  // `place` counts from 0
    // Loads the passives that the player has bought for the hero. The server is asked only once for each
    // hero.
    static engine::RoutineOf<bool> LoadInventory(int unitId);

    void OnFocusOn() override { UpdateUI(); }

private:
    struct Candidate {
        const PassiveList* entry;
        bool isOwn;
    };
    static std::vector<Candidate> GetCandidates(const UserUnit& hero);

    void ShowPanelImpl() override;
    void UpdateUI();

    void Start(engine::Routine work);  // does nothing while other work is running
    void EquipPassive() { Start(Equip()); }
    void ResetPassive() { Start(Reset()); }
    void BuyPassive() { Start(Buy()); }
    engine::Routine Equip();
    engine::Routine Reset();
    engine::Routine Buy();
    int GetRefund() const;  // the points that a reset gives back

    UnitPointer m_userUnit;
    int m_place = 0;
    std::vector<Candidate> m_candidates;
    const PassiveList* m_selected = nullptr;
    engine::RoutineHandle m_work;
};

class PassiveEquipGridItem : public UIReuseScrollViewCell<PassiveEquipCellData> {
public:
    void UpdateData(const PassiveEquipCellData& data) override;
};
