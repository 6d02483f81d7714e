// A strip of tabs: the ZorvikButtons in it, of which one is selected.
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
    Side tabSide = Side::UP;      // to which the selected tab stands out …
    float offset = 0;             // … so far
    bool includeInactive = true;  // hidden buttons belong to it too

    engine::Callback<bool(ZorvikButton&)> OnCheckTabChange;  // may refuse the new tab
    engine::Event<ZorvikButton&> OnTabChanged;
    bool CanSelectRepeatedly = false;  // a tap on the selected tab tells of it again

    // Nothing is selected at first. A name or an index that no tab has changes nothing.
    void SelectTab(std::string_view buttonName);
    void SelectTab(int index);
    ZorvikButton* selected() const { return m_selected; }
    void ClearSelection() { m_selected = nullptr; }  // looks stay as they are

    const std::vector<engine::Ref<ZorvikButton>>& buttons();
    ZorvikButton* GetButton(std::string_view buttonName);
    void ForceInitializeButtons();  // after buttons were added or taken away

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
