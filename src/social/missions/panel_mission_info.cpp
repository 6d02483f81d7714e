/*
 * Shows the description of the running or chosen battle and keeps a running battle paused
 * meanwhile. ShowPanelImpl notes the time and the earlier pause state, pauses or reads the
 * conditions, and draws through UpdateUI. ClosePanel and OnDestroyed share the way back: the first
 * renews a pause that someone else held, the second resumes a battle that was running before.
 */
#include "social/missions/panel_mission_info.h"

#include "battle/field/battle_weather.h"
#include "battle/time_controller.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/tables/battle_maps.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/toggle.h"
#include "player/my_user_data.h"
#include "script/battle_script.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PanelMissionInfo)

static double Now() { return engine::Application::instance().time().sinceStart; }

void PanelMissionInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ToggleAutoClose", &PanelMissionInfo::ToggleAutoClose);
    type.Operation("OnClick", &PanelMissionInfo::OnClick);
}

// The open panel is found by its registered name, so Show and Hide need no pointer of their own
// that could outlive it.
static PanelMissionInfo* Current() {
    const UIComponents& screens = UIComponents::instance();
    return screens.IsExist("MissionInfo")
               ? UIComponents::instance().Item("MissionInfo")->Get<PanelMissionInfo>()
               : nullptr;
}
PanelMissionInfo* PanelMissionInfo::Show() {
    if (PanelMissionInfo* const open = Current()) return open;
    auto* const panel = Util::InstantiateOnUIRoot<PanelMissionInfo>(PrefabsLib::missionInfo());
    if (!panel) return nullptr;
    // At the start of a battle no other window may take the input.
    if (LoadedSceneCheckUtil::isBattleMap()) panel->DepthGrade = DepthManager::Grade::Urgent5th;
    panel->ShowPanel();
    return panel;
}
// Does nothing when no panel is open.
void PanelMissionInfo::Hide() {
    if (PanelMissionInfo* const open = Current()) open->ClosePanel();
}

// Stays true until the player has changed the toggle once.
bool PanelMissionInfo::ClosesByItself() { return engine::Stored().GetBool(missionInfoAutoCloseKey, true); }

void PanelMissionInfo::ShowPanelImpl() {
    // OnClick measures from this moment.
    m_shownAt = Now();
    if (LoadedSceneCheckUtil::isBattleMap()) {
        // The state must be read before Pause; afterwards it would be true each time, and
        // OnDestroyed would never resume the battle.
        m_prevPauseState = TimeController::instance().paused();
        TimeController::instance().Pause();
    } else if (TheBattle().isInstanceMode() ||  // the player can choose another one before any battle
               (runningScript.winCondition.empty() && runningScript.loseCondition.empty())) {
        // This has to be done before UpdateUI, which takes the conditions from runningScript.
        // Conditions that are there already are kept, except in instance mode.
        BattleScript::ExtractConditions(BattleScript::Read(TheBattle().battlemapID));
    }
    UpdateUI();
}
// Closing popups lets the battle go on. Whoever had paused it before still holds it, unless the pause screen
// or the question has closed meanwhile. The tap that closes this panel can close the pause screen right after
// it.
void PanelMissionInfo::ClosePanel() {
    // Taken before the base class closes the panel, since that can end the pause. Both must hold:
    // the battle was paused before this panel came, and it is paused still. The controller is
    // asked for first, as there is none outside a battle.
    const bool isHeld =
        m_prevPauseState && TimeController::hasInstance() && TimeController::instance().paused();
    ZorvikUIModalPopup::ClosePanel();
    if (isHeld) TimeController::instance().Pause();
}
void PanelMissionInfo::OnDestroyed() {
    // If the battle was paused before, it is left as it is, for the one who paused it to resume.
    // The controller may be gone already when the whole scene is torn down.
    const bool isBattle = LoadedSceneCheckUtil::isBattleMap() && TimeController::hasInstance();
    if (isBattle && !m_prevPauseState) TimeController::instance().Resume();
}

void PanelMissionInfo::UpdateUI() {
    const SceneDataPipe& battle = TheBattle();
    const bool isFighting = LoadedSceneCheckUtil::isBattleMap();
    if (const BattleMap* const map = Rows<BattleMap>()[battle.battlemapID])
        Util::SetUILabel(object().Find("Title/Label"), map->mapTitle);

    // Multiplayer and annihilation war battles show no turn count, and neither does a battle that
    // is only chosen.
    const bool hasTurns = isFighting && !battle.isMultiplayMode() && !battle.isAnnihilationWarMode();
    Util::SetObjectVisible(object().Find("Turn"), hasTurns);
    // The count is shown from 1 and never lower: a currentTurn of -1 or 0 reads as 1, and 4 reads
    // as 5.
    Util::SetUILabel(object().Find("Turn"), {"턴 {0}/{1}", std::max(runningBattle.currentTurn + 1, 1),
                                             runningBattle.turnLimitation()});
    Util::SetObjectVisible(object().Find("Weather"), isFighting);
    Util::SetUILabel(object().Find("Weather"), BattleWeather::GetWeatherName(runningBattle.weather));
    Util::SetObjectVisible(object().Find("WeatherIcon"), isFighting);
    Util::SetUISprite(object().Find("WeatherIcon"), "weather_" + EnumName(runningBattle.weather));
    Util::SetObjectVisible(object().Find("WeatherGuide"), isFighting);
    Util::SetUILabel(object().Find("WeatherGuide"),
                     {"{0}", BattleWeather::GetWeatherGuide(runningBattle.weather)});

    // Conditions stand one to a line, so a line break means that there are several, and the title
    // then adds that one of them is enough.
    const bool hasChoice = runningScript.winCondition.find('\n') != std::string::npos;
    Util::SetUILabel(object().Find("Terms/WinTitle"),
                     hasChoice ? "승리 조건 (하나만 달성하면 승리)" : "승리 조건");
    Util::SetUILabel(object().Find("Win"), {"{0}", runningScript.winCondition});
    Util::SetUILabel(object().Find("Lose"), {"{0}", runningScript.loseCondition});
    const bool hasMissions = !UserData::GetMissionIds().empty();
    Util::SetObjectVisible(object().Find("Missions"), hasMissions);
    Util::SetObjectVisible(object().Find("NoMissions"), !hasMissions);
    // The picture of the land fills the space that the missions would take.
    if (!hasMissions) ShowLand(battle.battlemapID);

    Util::SetObjectVisible(object().Find("AutoClose"), isFighting && !battle.isMultiplayMode());
    // The toggle is set from the stored preference on each redraw, so the preference remains the
    // only source.
    if (auto* const toggle = Util::GetSpecificComponent<engine::Toggle>(&object(), "AutoClose"))
        toggle->SetValue(ClosesByItself());
}

// Scales the picture of the land to its place.
void PanelMissionInfo::ShowLand(int battleMapId) const {
    auto* const land = Util::GetSpecificComponent<engine::Sprite>(&object(), "NoMissions/Land");
    const engine::SpriteFrame picture = SpritesLib::GetBattleMapImage(battleMapId);
    if (!land || !picture) return;
    // The room is read before the sprite changes, because the same widget is measured and then
    // resized.
    const engine::Vec2 size = picture.size(), room = land->size();
    Util::SetUISprite(&land->object(), picture);
    // The smaller ratio makes the picture fit both ways and keeps its proportions. A picture of
    // 400 by 200 in a room of 200 by 150 gives ratios 0.5 and 0.75, so it becomes 200 by 100.
    land->SetSize(size * std::min(room.x / size.x, room.y / size.y));
}

void PanelMissionInfo::ToggleAutoClose() {
    // The value is stored at once but only read when a panel asks ClosesByItself; the open panel
    // isn't closed by it.
    if (const engine::Toggle* const toggle = engine::Toggle::current())
        engine::Stored().SetBool(missionInfoAutoCloseKey, toggle->value());
}

// A tap anywhere closes the panel; a touch that began on the battle doesn't count.
void PanelMissionInfo::OnClick() {
    // A tap in the first half second is ignored, so the touch that was under way when the panel
    // came can't shut it unread. Shown at 10.0, it ignores a tap at 10.3 and closes at 10.6.
    constexpr double checkTimeInterval = 0.5;
    if (Now() - m_shownAt > checkTimeInterval) ClosePanel();
}
