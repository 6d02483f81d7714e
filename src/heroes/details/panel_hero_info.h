// The heroes by name, and three pages about the one in focus: as a fighter, as a person, and what it brings.
// On the map of the stories these are all heroes of the player, elsewhere those who were picked for the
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

// Class, points, what its troops are worth and how far they reach.
class PanelHeroTroop : public HeroView {
    void UpdateUI() override;
};

// What the hero is like, what it wears, and its story.
class PanelHeroBiographies : public HeroView {
    void UpdateUI() override;
};

// The special actions that a hero has by itself, by its class and by its treasures. One of them is explained.
class PanelHeroSpActions : public HeroView {
    void OnShow() override { m_chosen.reset(); }
    void UpdateUI() override;

    struct Place {
        int group, box;
        friend bool operator==(Place, Place) = default;
    };
    std::optional<Place> m_chosen;  // until the player has chosen: the first
};
