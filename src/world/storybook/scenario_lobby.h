// The title and the buttons of a story before its battle.
#pragma once

#include <string_view>

#include "ui/self_registering.h"

// The battle's name and its place. Does nothing in scenes without a "ScenarioTitle".
class ScenarioTitle : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    static void Toggle(bool isOn);
    static void SetMainTitle(std::string_view title);
    static void SetSubTitle(std::string_view title);
};

// Screens find these buttons as "ScenarioButtons".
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

// Leaving a story or a battle, back to the screen where it was chosen.
namespace PanelPopupGoChronicle {

void Ask();
void GoChronicle();

}  // namespace PanelPopupGoChronicle
