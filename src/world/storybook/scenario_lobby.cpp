/*
 * Shows and hides the title and the buttons of a story, and lets the player leave it after a
 * question. The static functions find their objects by name among the registered UI components, so
 * callers need no pointer, and a scene without them is left alone. What the buttons open depends
 * on the mode in the shared battle data. Leaving goes through Ask, whose yes button calls
 * GoChronicle to load the next scene.
 */
#include "world/storybook/scenario_lobby.h"

#include "core/battle/scene_data_pipe.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/instances.h"
#include "social/missions/panel_mission_info.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"
#include "world/storybook/popup_scenario_info.h"

COMPONENT(ScenarioTitle)
COMPONENT(ScenarioButtons)

using EnumData::BattleMode;

static void Show(const char* name, bool isOn) {
    if (UIComponents::instance().IsExist(name)) UIComponents::instance().SetVisible(name, isOn);
}
static void SetTitle(const char* label, std::string_view title) {
    if (UIComponents::instance().IsExist("ScenarioTitle"))
        Util::SetUILabel(UIComponents::instance().Item("ScenarioTitle")->Find(label), title);
}

void ScenarioTitle::Toggle(bool isOn) { Show("ScenarioTitle", isOn); }
void ScenarioTitle::SetMainTitle(std::string_view title) { SetTitle("Main", title); }
void ScenarioTitle::SetSubTitle(std::string_view title) { SetTitle("Sub", title); }

// ---- The buttons

void ScenarioButtons::Describe(engine::ComponentClass& type) {
    type.Operation("GoToStageSelect", &ScenarioButtons::GoToStageSelect);
    type.Operation("ShowScenario", &ScenarioButtons::ShowScenario);
    type.Operation("ShowMissionInfo", &ScenarioButtons::ShowMissionInfo);
    type.Operation("ShowBattleDeck", &ScenarioButtons::ShowBattleDeck);
}

void ScenarioButtons::Toggle(bool isOn) { Show("ScenarioButtons", isOn); }

void ScenarioButtons::OnStarted() {
    // Scenarios and relations have a story to read; in other modes the button is hidden.
    const BattleMode mode = TheBattle().battleMode();
    Util::SetObjectVisible(object().Find("BtnScenario"),
                           mode == BattleMode::Scenario || mode == BattleMode::Relation);
}

void ScenarioButtons::ShowBattleDeck() {
    engine::Object* const deck = UIComponents::instance().Item("Battle_Deck");
    if (auto* const panel = deck ? deck->Get<PanelSelfRegister2UIComponentsBehaviour>() : nullptr)
        panel->ShowPanel();
}
void ScenarioButtons::GoToStageSelect() { PanelPopupGoChronicle::Ask(); }
// A relation keeps its story in a table of its own, so it needs the other popup.
void ScenarioButtons::ShowScenario() {
    if (TheBattle().isRelationMode())
        PopupScenarioStart::ShowCurrentRelation();
    else
        PopupScenarioInfo::Show();
}
void ScenarioButtons::ShowMissionInfo() { PanelMissionInfo::Show(); }

// ---- Leaving the story

void PanelPopupGoChronicle::Ask() {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->SetTitle("확인 메세지");
    // In scenario mode the question also warns that the progress made so far won't be saved.
    popup->SetLabel2(TheBattle().isScenarioMode()
                         ? "연대기로 돌아갈 경우 진행했던 게임 내용이 저장되지 않습니다. 정말 연대기로 "
                           "이동하시겠습니까?"
                         : "정말로 나가시겠습니까?");
    popup->SetYes("예");
    popup->OnYes.Add(GoChronicle);
    popup->ShowPanel();
}

void PanelPopupGoChronicle::GoChronicle() {
    // The row may be missing, so it is checked before its event type is used. In instance mode,
    // types 0 to 2 return to "Instance"; type 3, or a missing row, leads to "WorldMap".
    const Instance* const instance = Rows<Instance>()[WorldMapControlFlow::instance().controlInstanceId];
    const char* scene = "WorldMap";
    if (TheBattle().isScenarioMode())
        scene = "StageSelect";
    else if (TheBattle().isInstanceMode() && instance && instance->eventType >= 0 && instance->eventType <= 2)
        scene = "Instance";
    ZorvikLoadIndicator::instance().LoadScene(scene);
    // Comes last, because the choice of the scene above reads its mode from the same battle data.
    TheBattle().ClearInfo(false);
}
