// All heroes of the player as lines of text, which can be sorted, filtered and opened. During a battle the
// list has only those who take part.
#pragma once

#include "core/enums/screens.h"
#include "heroes/lists/hero_list_filter.h"
#include "ui/zorvik_ui_modal_popup.h"

// The category decides which values the columns show.
ENUM(UnitInfoCategory, Basic, Troops, General, Item)
ENUM_DESCRIPTIONS(UnitInfoCategory, "기본 정보", "부대 정보", "장수 정보", "장비 정보")

class PopupHeroList : public ZorvikUIModalPopup {
public:
    using UnitPointer = std::shared_ptr<UserUnit>;

    static void Describe(engine::ComponentClass& type);
    static void Show(const UnitPointer& focused);  // null: no hero is marked

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    void ShowPanelImpl() override;
    void OpenCategories();
    void SortBy(std::size_t column);
    void OnFilterPress();
    void SetFilter(bool isOn);

    void Invalidate() { m_isOld = true; }
    void UpdateUI();
    std::vector<UnitPointer> GetUnits() const;
    void SelectUnit(const UserUnit& chosen);

    UnitPointer m_userUnit;
    std::vector<UnitPointer> m_listed;
    UnitInfoCategory m_unitInfoCategory = UnitInfoCategory::Basic;
    HeroListFilter m_filter;
    bool m_turnOnFilter = false, m_isOld = false;
};
