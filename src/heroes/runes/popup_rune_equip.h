// Chooses a rune for a place of one of a hero's pages.
#pragma once

#include "heroes/runes/rune_list_filter.h"
#include "heroes/runes/rune_list_item.h"
#include "heroes/runes/rune_requests.h"

class PopupRuneEquip : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Only the player's own heroes; not in the middle of a battle.
    static void Show(const RuneUtil::Place& place);

private:
    void ShowPanelImpl() override;
    void UpdateUI();
    RuneCell::Pointer ChooseAgain(const std::vector<RuneCell::Pointer>& cells) const;
    void Select(const RuneCell::Pointer& cell);
    void OnFilterPress();
    void SetFilter(bool isOn);

    void Equip() { StartRoutine(RunEquipping()); }
    engine::Routine RunEquipping();
    void Change(EnumData::RuneEquipType type);

    RuneUtil::Place m_place;
    RuneCell::Pointer m_selected;
    RuneListFilter m_filter;
    bool m_turnOnFilter = false;
};
