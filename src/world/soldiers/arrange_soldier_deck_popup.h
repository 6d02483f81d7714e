// The towns and battle fields that a deck of soldiers defends, on a map and in a list, with the way to each.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class ArrangeSoldierDeckPopup : public ZorvikUIModalPopup {
public:
    static void ShowArrangeMap(int deckId);

private:
    enum class ArrangeType { Town, BattleField };
    void Mark(int id, engine::Vec2 pixel) const;
    void AddRow(ArrangeType type, int id);
    void Select(int id) const;
    void GoTo(ArrangeType type, int id);
};
