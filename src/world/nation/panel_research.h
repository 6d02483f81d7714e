// The page of research: each kind of research has a board of technologies, with lines to those that must come
// first. A tap on one opens its effect and price.
#pragma once

#include "core/enum.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class TechInfo;
class ZorvikButton;
struct Tech;

class PanelResearch : public engine::Component {
public:
    CLASS_ENUM(ResearchTab, Battle, Administration, Etc)

    static void Describe(engine::ComponentClass&) {}

    engine::Event<> OnResearchUIChanged;  // a technology was researched, or looked at for the first time
    bool ShortCutSpecificTech(int techId);

    void OnStarted() override;
    void OnEnabled() override { UpdateUI(); }

private:
    void OnTabChanged(ZorvikButton& tab);
    void UpdateUI();
    void UpdateBoard();
    void ShowRow(int row);
    void OnClickTech(TechInfo& cell);

    ResearchTab m_currentTab = ResearchTab::Battle;
    int m_row = 0;  // of the board, shown when it was opened
};

// The cell of a technology: its picture, its level, and whether it can be researched.
class TechInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}

    void ShowAsIcon(const Tech& tech);
    void ShowOnBoard(const Tech& tech);
    const Tech* tech() const { return m_tech; }

private:
    void UpdateLocks() const;
    void UpdateArrow() const;

    const Tech* m_tech = nullptr;
};

class PopupTechTooltip : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    void SetTech(const Tech& tech);
    engine::Event<> OnUpdate;  // raised after a level was researched

private:
    void UpdateUI();
    void OnClickPurchase();
    engine::Routine Research();

    const Tech* m_tech = nullptr;
    engine::RoutineHandle m_request;
};
