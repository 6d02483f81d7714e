// A list of heroes, and three pages about the selected one: the troops, the biography and the special
// actions. The list has all of the player's heroes on the map of a story, elsewhere those picked for the
// battle.
#pragma once

#include "core/enum.h"
#include "heroes/details/hero_view.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PanelHeroInfo : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(TAB_MENU, None, Troop, Biographies, Spc)

    static void Describe(engine::ComponentClass& type);
    static void Show();

    std::uint64_t focusedUnitSrl() const { return m_unitSrl; }
    void ChangeUnit(std::uint64_t unitSrl);
    TAB_MENU currentTab() const { return m_currentTab; }

    void OnCreated() override;

private:
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void ShowHeroList();
    void UpdateUnitList();
    void UpdateTabUI();

    std::uint64_t m_unitSrl = 0;
    TAB_MENU m_currentTab = TAB_MENU::Troop;
};

// A hero's class, points, troop stats and range.
class PanelHeroTroop : public HeroView {
    void UpdateUI() override;
};

// A hero's stats, equipment and story.
class PanelHeroBiographies : public HeroView {
    void UpdateUI() override;
};

// The special actions that a hero has by itself, by its class and by its treasures. The chosen one is
// explained.
class PanelHeroSpActions : public HeroView {
    void OnShow() override { m_chosen.reset(); }
    void UpdateUI() override;

    struct Place {
        int group, box;
        friend bool operator==(Place, Place) = default;
    };
    std::optional<Place> m_chosen;  // empty until the player chooses; then the first action is explained
};
