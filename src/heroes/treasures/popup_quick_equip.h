// The player's treasure sets for heroes of one class. Sets can be named, filled, bought, and put on a hero at
// once.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;
struct UserTreasureQuickSlot;

class PopupQuickEquip : public ZorvikUIModalPopup {
public:
    using UnitPointer = std::shared_ptr<UserUnit>;

    // The callback runs whenever a set or the hero's equipment has changed.
    static void Show(UnitPointer userUnit, engine::Callback<void()> updateCallback);
    // The set that the hero has last put on in this popup; null without one.
    static const UserTreasureQuickSlot* LastEquipped(const UserUnit& hero);

    void OnFocusOn() override { UpdateUI(); }
    void UpdateUI();
    void OnChanged();
    // Call it after the hero has put on the set.
    void OnEquipped(const UserTreasureQuickSlot* quickSlot);

    const UnitPointer& userUnit() const { return m_userUnit; }

private:
    UnitPointer m_userUnit;
    engine::Callback<void()> m_updateCallback;
};

class QuickEquipListItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI(int deckId);

    void OnLateUpdate() override;

private:
    PopupQuickEquip& popup() const { return *object().GetInParents<PopupQuickEquip>(); }
    const UserTreasureQuickSlot* quickSlot() const;
    void ShowName() const;
    void OnClickItem(EnumData::ItemSlotType slot);

    void Start(engine::Routine work);  // does nothing while other work is running
    void OnBtnEquip();
    void OnBtnBuy() { Start(Buy()); }
    void OnSubmitName() { Start(Rename()); }
    engine::Routine TakeAllOff();
    engine::Routine Buy();
    engine::Routine Rename();

    int m_deckId = 0;
    engine::RoutineHandle m_work;
};
