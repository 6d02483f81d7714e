// Shows what a ticket would make of a hero, before it is used.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;
struct Item;

class PanelPopupGrowUp : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const UserUnit& userUnit, const Item& growUpItem, engine::Callback<void()> onUse);

private:
    void Fill(const UserUnit& hero, const Item& item) const;
    void OnClickUse();

    engine::Callback<void()> m_onUse;
};
