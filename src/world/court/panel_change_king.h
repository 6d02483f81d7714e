// Appointing another lord, or another mayor for the acting town, for food. A mayor who becomes the lord
// leaves the town to the former lord.
#pragma once

#include "core/enums/world.h"
#include "ui/zorvik_ui_modal_popup.h"
#include "world/court/candidates.h"

class PanelChangeKing : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void ShowChangeKing() { Show(Office::lord); }
    static void ShowChangeMayor() { Show(Office::mayor); }

private:
    static void Show(Office office);
    void Refill();
    void UpdateUI();
    int GetCost(const UserUnit& hero) const;
    void SetKing();
    engine::Routine ChangeLord(std::shared_ptr<UserUnit> hero);
    void OnKingChanged();
    void LeaveFallenTown(EnumData::townStatusType status);
    engine::Routine ChangeMayor(std::shared_ptr<UserUnit> hero);
    void ClosePanelImpl() override;

    engine::Ref<CandidateList> m_list;
    Office m_office = Office::lord;
    int m_townId = 0;
};
