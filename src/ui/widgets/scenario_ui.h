// A tile of the story's chart. It shows one scenario with its picture, its title, and the player's result.
#pragma once

#include "core/enums/missions.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

struct Scenario;

class ScenarioUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // an unknown scenario changes nothing
    void UpdateUI(int scenarioId, EnumData::ScenarioModeLevel modeLevel);
    void UpdateUI();
    // Hides the tile if the chart doesn't show its scenario yet.
    void UpdateUIState();
    EnumData::ScenarioModeUI uiMode() const { return m_uiMode; }

    int scenarioId() const;
    const Scenario* scenarioData() const { return m_scenario; }
    int currentAmbition() const;  // the result of the player's decisions up to this scenario

    void SetFocus(bool isFocused) const;  // lights the tile that the player looks at
    engine::Callback<void(ScenarioUI&)> OnClickCallback, OnDoubleClickCallback;

    // Lines of the chart that lead to this tile, and are hidden with it.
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
