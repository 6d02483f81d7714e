// The list of storybooks: which of them the player can play, what is missing for the others, and the progress
// in each. It leads to the choice of a stage.
#pragma once

#include "ui/ui_reuse_grid.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/zorvik_ui_modal_popup.h"

struct Storybook;

class StorybookSelectPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    static void Show() { ShowStorybook(0); }
    static void ShowStorybook(int storybookId);  // scrolls to this storybook; 0: the one played last
    static bool SetFocusSpecificStorybook(int storybookId);  // scrolls the open list; false without one
    static void OnStorybookEnter(int storybookId);

    CLASS_ENUM(SeriesTabType, All, Complete, Serializing)
    void SelectStoryType(SeriesTabType type);
    int focusedStorybookId() const { return m_focusedStorybookId; }
    void OnStorybookListSelected(int storybookId);
    // Plays the storybook, or asks whether to buy it. Does nothing while another condition is missing.
    void OnStorybookListDoubleClicked(int storybookId);

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    engine::Routine Load();
    engine::Routine Purchase(const Storybook& storybook);
    void UpdateUI();
    void ScrollToFocused();
    void OnTabChanged(ZorvikButton& tab);

    engine::Ref<UIReuseGrid> m_grid;
    engine::Ref<ZorvikTabButtons> m_tabs;
    std::vector<int> m_storybooks;  // Storybooks ids in the list's order
    SeriesTabType m_seriesTabType = SeriesTabType::All;
    int m_focusedStorybookId = -1;
    bool m_isLoaded = false;  // the list is seen
};

class StorybookSelectListItem : public UIReuseScrollViewCell<int> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const int& storybookId) override;

private:
    StorybookSelectPopup* list() const { return object().GetInParents<StorybookSelectPopup>(); }
    void ShowProgress(bool isPlayable, bool isOwned) const;
    void ShowConditions(const Storybook& storybook) const;
    void OnClick();
    void OnChoose();
    void ShowNeedUnits();
    void ShowLanguages();

    int m_storybookId = 0;
    double m_lastClickTime = -1;
};
