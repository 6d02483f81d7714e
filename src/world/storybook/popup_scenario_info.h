// Popups about a story: a scenario of a storybook with the player's results, or the story of a relation.
#pragma once

#include <string_view>

#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

// Screens find this popup as "ScenarioInfo".
class PopupScenarioInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();
    static void Hide();

private:
    void ShowPanelImpl() override;
};

class PopupScenarioStart : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // `scenarioImgName` is an EventMaps id. Without a callback the popup has no button to start.
    static void Show(std::string_view scenarioName, std::string_view scenarioImgName, std::string_view desc,
                     engine::Callback<void()> startBattleCallback);
    static void ShowCurrentRelation();

private:
    void OnGoBattleButton() { m_startBattle(); }

    engine::Callback<void()> m_startBattle;
};
