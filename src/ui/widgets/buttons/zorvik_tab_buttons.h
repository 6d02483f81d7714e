// A strip of tabs: it selects one of the ZorvikButtons in it.
//
//     m_tabs->OnTabChanged.Add({this, &GuildPanel::OnTabChanged});
//     m_tabs->SelectTab("members");
#pragma once

#include "core/enum.h"
#include "ui/widgets/buttons/zorvik_button.h"

class ZorvikTabButtons : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    CLASS_ENUM(Side, UP, DOWN, LEFT, RIGHT)
    Side tabSide = Side::UP;      // the side to which the selected tab stands out
    float offset = 0;             // how far the selected tab stands out
    bool includeInactive = true;  // hidden buttons count as tabs, too

    engine::Callback<bool(ZorvikButton&)> OnCheckTabChange;  // false refuses the new tab
    engine::Event<ZorvikButton&> OnTabChanged;
    bool CanSelectRepeatedly = false;  // a tap on the selected tab raises OnTabChanged again

    // Selects a tab; at first none is selected. A name or an index that no tab has changes nothing.
    void SelectTab(std::string_view buttonName);
    void SelectTab(int index);
    ZorvikButton* selected() const { return m_selected; }
    void ClearSelection() { m_selected = nullptr; }  // doesn't change the buttons' looks

    const std::vector<engine::Ref<ZorvikButton>>& buttons();
    ZorvikButton* GetButton(std::string_view buttonName);
    void ForceInitializeButtons();  // call it after adding or removing buttons

    void SetActiveButtons(bool active);
    void SetActiveButton(std::string_view buttonName, bool active);
    bool isInactivedAll();

    void OnCreated() override { buttons(); }

private:
    void Collect(bool withInactive);
    void Select(ZorvikButton& button);
    void Move(ZorvikButton& button, float distance) const;

    std::vector<engine::Ref<ZorvikButton>> m_buttons;
    engine::Ref<ZorvikButton> m_selected;
};
