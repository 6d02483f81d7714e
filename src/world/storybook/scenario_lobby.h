// What the player sees of a story before its battle: where it is, and what can be done there.
#pragma once

#include <string_view>

#include "ui/self_registering.h"

// "ScenarioTitle": the battle, and its place. Nothing happens in scenes without it.
class ScenarioTitle : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    static void Toggle(bool isOn);
    static void SetMainTitle(std::string_view title);
    static void SetSubTitle(std::string_view title);
};

// "ScenarioButtons"
class ScenarioButtons : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static void Toggle(bool isOn);

    void OnStarted() override;

private:
    void GoToStageSelect();
    void ShowScenario();
    void ShowMissionInfo();
    void ShowBattleDeck();
};

// Out of a story or a battle, back to where it was chosen.
namespace PanelPopupGoChronicle {

void Ask();
void GoChronicle();

}  // namespace PanelPopupGoChronicle
