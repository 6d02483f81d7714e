// A tile of the story's chart: one scenario with its picture, its title, and how well the player has done.
#pragma once

#include "core/enums/missions.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

struct Scenario;

class ScenarioUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void UpdateUI(int scenarioId, EnumData::ScenarioModeLevel modeLevel);  // an unknown one changes nothing
    void UpdateUI();
    // Hides it when the chart doesn't show such a scenario yet.
    void UpdateUIState();
    EnumData::ScenarioModeUI uiMode() const { return m_uiMode; }

    int scenarioId() const;
    const Scenario* scenarioData() const { return m_scenario; }
    int currentAmbition() const;  // which the player's decisions have led to by then

    void SetFocus(bool isFocused) const;  // lit, as the one that the player looks at
    engine::Callback<void(ScenarioUI&)> OnClickCallback, OnDoubleClickCallback;

    // The lines that lead here come and go with it.
    std::vector<engine::Ref<engine::Object>> flowLines;
    void OnEnabled() override { ShowFlowLines(true); }
    void OnDisabled() override { ShowFlowLines(false); }
    void OnDestroyed() override;

private:
    void OnClick() { OnClickCallback(*this); }
    void OnDoubleClick() { OnDoubleClickCallback(*this); }
    void ShowGrade() const;
    void ShowReleaseDate() const;
    void ShowFlowLines(bool areShown) const;
    bool CanPlay() const;

    const Scenario* m_scenario = nullptr;
    EnumData::ScenarioModeLevel m_mode{};
    EnumData::ScenarioModeUI m_uiMode = EnumData::ScenarioModeUI::Hide;
};
