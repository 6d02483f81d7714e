/*
 * Keeps the signs at the edge of a battle's screen in step with the running battle. The turn
 * count, the AI sign and the weather subscribe to events when created and call their update once
 * themselves, since the events tell only of later changes. The updates take no data from the event
 * but read runningBattle anew, so calling one twice gives the same picture. The column of buttons
 * at the right waits for events and then arranges its grid.
 */
#include "battle/hud/top_menu.h"

#include "battle/field/battle_weather.h"
#include "battle/flow/ai_turns.h"
#include "battle/flow/control_flow.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/scene_util.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(TopMenuTurnCount)
COMPONENT(TopMenuAI)
COMPONENT(TopMenuWeather)
COMPONENT(UIBattleMapRightRoot)

using Zorvik::UnitSide;

void TopMenuTurnCount::OnCreated() {
    ControlFlow& turns = Turns();
    for (engine::Event<>* const event :
         {&turns.OnActionCountChanged, &turns.OnUnitActionCompleted, &turns.OnTurnOwnerChanged})
        event->Add({this, &TopMenuTurnCount::Update});
    Update();
}
void TopMenuTurnCount::Update() {
    const ControlFlow::ActionCount count = ControlFlow::GetActionCount();
    SetActionCount(runningBattle.currentTurnOwner, count.done, count.total);
}
void TopMenuTurnCount::SetActionCount(UnitSide side, int actionCount, int totalActionCount) {
    auto* const bar = object().GetInChildren<engine::ProgressBar>(true);
    if (bar) bar->object().SetActive(!runningBattle.isOrderedUnitTurn);
    // Without units to count there is no total to divide by, and the bar keeps its last color and
    // value. Otherwise 3 of 5 fill it to 0.6.
    if (!bar || totalActionCount <= 0) return;
    const bool isOurs = side == UnitSide::OWN || side == UnitSide::ALLY;
    Util::SetUISpriteColor(bar->object().Find("Fill"),
                           isOurs ? engine::Color{0.85f, 0.33f, 0.26f} : engine::Color{0.3f, 0.56f, 0.85f});
    bar->SetValue(static_cast<float>(actionCount) / static_cast<float>(totalActionCount));
}

void TopMenuAI::OnCreated() {
    AiTurns::instance().OnEntrustChanged.Add({this, &TopMenuAI::Update});
    Update();
}
void TopMenuAI::Update() {
    const SceneDataPipe& battle = TheBattle();
    object().SetActive(runningBattle.isEntrust() && runningBattle.currentTurnOwner == UnitSide::OWN &&
                       !battle.isMultiplayMode() && !battle.isArenaMode());
}

// ---- Weather

void TopMenuWeather::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickWeather", &TopMenuWeather::OnClickWeather);
    type.Operation("OnClickCloseTooltip", &TopMenuWeather::OnClickCloseTooltip);
}
void TopMenuWeather::OnCreated() {
    BattleWeather::instance().OnWeatherChanged.Add({this, &TopMenuWeather::UpdateUI});
    UpdateUI();
}
void TopMenuWeather::UpdateUI() {
    const Zorvik::Weather weather = runningBattle.weather;
    // The sprite's name comes from the enumerator's own name, so renaming a value of Weather asks
    // for another sprite.
    Util::SetUISprite(object().Find("Icon"), "weather_" + EnumName(weather));
    Util::SetUILabel(object().Find("Title"), BattleWeather::GetWeatherName(weather));
    Util::SetUILabel(object().Find("Tooltip/Desc"), BattleWeather::GetWeatherGuide(weather));
}
bool TopMenuWeather::IsShowingTooltip() const {
    const engine::Object* const tooltip = object().Find("Tooltip");
    return tooltip && tooltip->IsActiveSelf();
}
void TopMenuWeather::ShowTooltip(bool show) { Util::SetObjectVisible(object().Find("Tooltip"), show); }

// ---- The column at the right

void UIBattleMapRightRoot::OnStarted() {
    // The event hands over a ControlStatus, which UpdateTable has no use for; it reads the state
    // from runningBattle.
    Turns().OnStatusChanged.Add({this, [this](ControlStatus) { UpdateTable(); }});
    UIComponents::instance().OnUpdateButtonStates.Add({this, &UIBattleMapRightRoot::UpdateTable});
}
void UIBattleMapRightRoot::OnDestroyed() {
    UIComponents::instance().OnUpdateButtonStates.Remove({this, &UIBattleMapRightRoot::UpdateTable});
}
void UIBattleMapRightRoot::UpdateTable() {
    // Outside of these two states the buttons stay where they are. The skipped arrangement is made
    // up for when a later event finds the battle in one of them.
    const bool isFree = runningBattle.controlStatus == ControlStatus::IDLE ||
                        runningBattle.controlStatus == ControlStatus::ARENA_SETTING;
    if (auto* const table = object().Get<engine::Grid>(); table && isFree) table->Reposition();
}
