// The screens about waiting units in a brawl: a strip beside the map, a list to choose from, and a banner
// when a unit comes or goes.
#pragma once

#include <deque>

#include "core/enum.h"
#include "ui/zorvik_ui_modal_popup.h"

class UnitData;

class PopupBrawlChangeUnitList : public ZorvikUIModalPopup {
public:
    static void ShowOnlyInfo() { Show(false); }
    static void ShowActiveTag() { Show(true); }  // lets the player replace the unit in turn

private:
    static void Show(bool canTag);
    void ShowPanelImpl() override;
    void ShowRow(engine::Object& row, UnitData& unit);

    bool m_canTag = false;
};

// The strip of waiting units, "Battle_CahngeUnitList".
class PopupBrawlSimpleChangeUnitList : public SelfRegister2UIComponentsBehaviour {
public:
    void OnCreated() override;
    void OnEnabled() override { UpdateUI(); }

private:
    void UpdateUI();
};

// The banner about units that come or go, "Battle_TagDirection". It shows its news one after the other.
class PopupBrawlTagDirection : public SelfRegister2UIComponentsBehaviour {
public:
    CLASS_ENUM(Type, In, Out, Retreat)
    static void Show(const UnitData& unit, Type type);
    void OnUpdate() override;

private:
    struct News {
        int unitId, skinItemId;
        Type type;
    };
    void ShowNext();

    std::deque<News> m_news;
    float m_seenUntil = 0;
};
