// How much somebody of a story likes the player: what a decision has changed, and how it stands.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupLikeAbility : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    // Moves the gauge from where it was before the last answer. None without the template.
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
    // All gauges of the scenario's storybook, as they are when it begins.
    static void Show(int scenarioId, engine::Callback<void()> onClosed = {});

private:
    void ClosePanelImpl() override { m_onClosed(); }

    engine::Callback<void()> m_onClosed;
};
