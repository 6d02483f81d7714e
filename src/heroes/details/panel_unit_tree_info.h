// The hero popup, "HeroInfo": one hero, and pages about it.
//
//     PanelUnitTreeInfo::ShowPopup(hero, {}, PanelUnitTreeInfo::UnitInfo::Training);
//
// A page is a template with a HeroView on its root. It is made when it is first opened; `pages` in the source
// tells where it lies. A page without a template has no tab.
#pragma once

#include "core/enum.h"
#include "engine/objects/callback.h"
#include "heroes/details/hero_view.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;
class ZorvikTabButtons;

class PanelUnitTreeInfo : public ZorvikUIModalPopup {
public:
    using UnitPointer = std::shared_ptr<UserUnit>;
    CLASS_ENUM(UnitInfo, Info, Passive, Training, Rune, Reinforce, Promition)

    static void Describe(engine::ComponentClass& type);

    // Opens it, or shows another hero in the one that is open. Only the player's own can be changed here.
    static void ShowPopup(UnitPointer userUnit, engine::Callback<void()> closeCallback = {},
                          UnitInfo selectedTab = UnitInfo::Info);
    // A hero that nobody needs to have, as it is at these levels.
    static void ShowInfoPopup(int unitId, int level, int jobLevel);
    // The open one; none while there is none.
    static PanelUnitTreeInfo* instance();

    void SetUserUnit(UnitPointer userUnit);
    const UnitPointer& userUnit() const { return m_userUnit; }
    void SelectTab(UnitInfo unitInfo);
    UnitInfo unitInfo() const { return m_unitInfoMode; }
    HeroView* GetPage(UnitInfo unitInfo);  // made when it is first asked for; none without a template

    // Requests about the hero are on their way: neither the hero nor the page changes.
    bool IsProcessing() const;

    void OnCreated() override;
    void OnTappingOutSide() override;
    void OnLateUpdate() override;

private:
    static void Show(UnitPointer userUnit, engine::Callback<void()> closeCallback, UnitInfo selectedTab);
    void ClosePanelImpl() override { engine::TakeAndCall(m_closeCallback); }

    ZorvikTabButtons* tabs() const;
    bool HasPage(UnitInfo unitInfo) const;
    void OnTabChanged(ZorvikButton& tab);
    void Invalidate() { m_isOld = true; }
    void UpdateUI();
    void UpdateTabs() const;
    void UpdateArenaTiles() const;

    UnitPointer GetNeighbour(int step) const;  // in the player's list of heroes
    void ShowNeighbour(int step);
    void ShowPrevUnit() { ShowNeighbour(-1); }
    void ShowNextUnit() { ShowNeighbour(1); }
    void ShowHeroListPopup();

    UnitPointer m_userUnit;
    UnitInfo m_unitInfoMode = UnitInfo::Info;
    engine::Callback<void()> m_closeCallback;
    bool m_isOld = false;
};
