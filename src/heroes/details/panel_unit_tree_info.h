// The hero popup, "HeroInfo": a hero, and pages about it.
//
//     PanelUnitTreeInfo::ShowPopup(hero, {}, PanelUnitTreeInfo::UnitInfo::Training);
//
// A page is a template with a HeroView on its root, made when it is first opened. Its path stands in `pages`
// in the source file. A page without a template has no tab.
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

    // Opens the popup, or shows another hero in the open one. Only the player's own heroes can be changed
    // there.
    static void ShowPopup(UnitPointer userUnit, engine::Callback<void()> closeCallback = {},
                          UnitInfo selectedTab = UnitInfo::Info,
                          DepthManager::Grade depth = DepthManager::Grade::Normal5th);
    // Shows a hero at these levels, whether the player has it or not.
    static void ShowInfoPopup(int unitId, int level, int jobLevel);
    // The open popup, or null.
    static PanelUnitTreeInfo* instance();

    void SetUserUnit(UnitPointer userUnit);
    const UnitPointer& userUnit() const { return m_userUnit; }
    void SelectTab(UnitInfo unitInfo);
    UnitInfo unitInfo() const { return m_unitInfoMode; }
    HeroView* GetPage(UnitInfo unitInfo);  // makes the page when it is first needed; null without a template

    // True while requests about the hero are running: neither the hero nor the page can change then.
    bool IsProcessing() const;

    void OnCreated() override;
    void OnTappingOutSide() override;
    void OnLateUpdate() override;

private:
    static void Show(UnitPointer userUnit, engine::Callback<void()> closeCallback, UnitInfo selectedTab,
                     DepthManager::Grade depth);
    void ClosePanelImpl() override { engine::TakeAndCall(m_closeCallback); }

    ZorvikTabButtons* tabs() const;
    bool HasPage(UnitInfo unitInfo) const;
    void OnTabChanged(ZorvikButton& tab);
    void Invalidate() { m_isOld = true; }
    void UpdateUI();
    void UpdateTabs() const;
    void UpdateArenaTiles() const;

    UnitPointer GetNeighbour(int step) const;  // the next or previous one in the player's list of heroes
    void ShowNeighbour(int step);
    void ShowPrevUnit() { ShowNeighbour(-1); }
    void ShowNextUnit() { ShowNeighbour(1); }
    void ShowHeroListPopup();

    UnitPointer m_userUnit;
    UnitInfo m_unitInfoMode = UnitInfo::Info;
    engine::Callback<void()> m_closeCallback;
    bool m_isOld = false;
};
