// Chooses a rune for one place of a hero's rune page.
#pragma once

#include "heroes/runes/rune_list_filter.h"
#include "heroes/runes/rune_list_item.h"
#include "heroes/runes/rune_requests.h"

class PopupRuneEquip : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // `place` must belong to one of the player's heroes. On the map of a battle runes can only be looked at.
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
