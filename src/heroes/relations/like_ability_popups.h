// Popups about how much a person of a story likes the player: the change after a decision, and the state
// before the story.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupLikeAbility : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    // The gauge moves from its value before the last answer to the present one. Null without a template.
    static PopupLikeAbility* Show(int saveFlagId, std::string_view dialog, std::string_view title);
    bool HasMoved() const { return m_hasMoved; }

private:
    void ShowValue(int value) const;
    engine::Routine MoveGauge(int before, int after);

    bool m_hasMoved = false;
};

class PanelPopupLikeAbilityState : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    // Shows the gauges of all persons in the scenario's storybook.
    static void Show(int scenarioId, engine::Callback<void()> onClosed = {});

private:
    void ClosePanelImpl() override { m_onClosed(); }

    engine::Callback<void()> m_onClosed;
};
