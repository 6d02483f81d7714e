/*
 * Draws aids for developers over the scene and keeps the switches that govern them. The switches
 * are static flags: OnCreated reads the stored ones, OnStarted copies them to the window's
 * toggles, OnSwitch changes them, and SavePref writes them back when the component is destroyed.
 * ShowWindow carries flags and place over to the AI manager, the tile overlay and the window, so a
 * method that changes any of them has to call it afterwards. Tell refreshes the texts from
 * OnUpdate while the window is visible.
 */
#include "battle/hud/debug_setting.h"

#include "battle/ai/ai_manager.h"
#include "battle/field/geo_man.h"
#include "battle/flow/control_flow.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/coordinate_system.h"
#include "core/build.h"
#include "core/loaded_scene_check_util.h"
#include "core/scene_util.h"
#include "engine/application.h"
#include "engine/device/pointers.h"
#include "engine/device/preferences.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/drawable.h"
#include "engine/objects/template.h"
#include "engine/widgets/toggle.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget.h"
#include "player/user_options.h"
#include "script/event_scenario.h"
#include "ui/construction.h"
#include "ui/key_events.h"
#include "ui/widget_util.h"
#include "ui/zorvik_ui_modal_popup.h"

COMPONENT(DebugSetting)

namespace {

// The large size makes room for the script's text. With the scale of 2, the window measures 320 x
// 320 without that text and 320 x 520 with it.
constexpr engine::Vec2 usualPlace{0, 5}, smallSize{160, 160}, largeSize{160, 260};
constexpr float scale = 2;  // the window's size on the screen

// The tile under the pointer, if there is a camera.
std::optional<IntVector2> PointedTile() {
    const engine::Camera* const camera = engine::Camera::Main();
    if (!camera) return std::nullopt;
    const engine::Vec2 pointer = engine::Application::instance().input().pointer();
    return CoordinateSystem::convertWorldPosToGridPos(camera->ScreenToWorld(pointer));
}

// Draws lines around all tiles, and marks the one under the pointer and those that the selected unit (or else
// the leader) can't enter.
class DebugTiles : public engine::Drawable {
public:
    static void Describe(engine::ComponentClass& type) { Drawable::Describe(type); }
    void Draw(engine::Canvas& canvas) override {
        constexpr float line = 0.03f;
        const GeoMan& map = GeoMan::instance();
        const UnitData* unit = Turns().controllingUnit();
        // There may be no leader either; then nothing is marked as unreachable.
        if (!unit) unit = TroopMan::instance().GetLeaderUnit(Zorvik::UnitSide::OWN);
        // Left empty while GridPos is off. An empty optional equals no tile, so the comparison in
        // the loop needs no further test.
        const auto pointed = DebugSetting::isShowGridPos ? PointedTile() : std::nullopt;
        for (int x = 0; x < map.dimension().x; ++x)
            for (int y = 0; y < map.dimension().y; ++y) {
                // Half a tile leads from the tile's middle to its corner. Taking off the object's
                // own position as well gives coordinates relative to this object, as the canvas
                // expects them.
                const engine::Vec2 corner = CoordinateSystem::convertGridPosToWorldPos({x, y}) -
                                            engine::Vec2{tileSize / 2, tileSize / 2} -
                                            object().position().xy();
                if (DebugSetting::isShowUnreachable && unit &&
                    !UnitCommonFunc::IsUnitMoveableGrid({x, y}, unit->userUnit().jobType()))
                    canvas.Fill({corner.x, corner.y, tileSize, tileSize}, {1, 0.1f, 0.1f, 0.35f});
                if (pointed == IntVector2(x, y))
                    canvas.Fill({corner.x, corner.y, tileSize, tileSize}, {1, 1, 1, 0.4f});
                // The two marks above have switches of their own and must come before this test,
                // or they would vanish together with the border.
                if (!DebugSetting::isShowTileBorder) continue;
                // Two edges for each tile are enough inside the map, because the neighbouring
                // tiles draw the other two.
                canvas.Fill({corner.x, corner.y, tileSize, line}, {1, 1, 0.2f, 0.8f});
                canvas.Fill({corner.x, corner.y, line, tileSize}, {1, 1, 0.2f, 0.8f});
            }
    }
};
COMPONENT(DebugTiles)

struct Switch {
    // It must equal the name of the toggle's object: OnStarted finds the toggle by it, and
    // OnSwitch recognises the changed toggle by it.
    std::string_view name;  // the switch's name in the window
    // A reference to the static flag, so assigning through the table changes the flag itself
    // although the table is const.
    bool& isOn;
    const char* key = nullptr;  // the preference that keeps the switch; none: it lasts only for this run
};
const Switch switches[] = {{"TileBorder", DebugSetting::isShowTileBorder, "DebugSetting_isShowTileBorder"},
                           {"GridPos", DebugSetting::isShowGridPos, "DebugSetting_isShowGridPos"},
                           {"EventInfo", DebugSetting::isShowEventInfo, "DebugSetting_isShowEventInfo"},
                           {"StepByStepAI", DebugSetting::isStepByStepAIMode},
                           {"Unreachable", DebugSetting::isShowUnreachable}};

}  // namespace

void DebugSetting::Describe(engine::ComponentClass& type) {
    type.Operation("OnSwitch", &DebugSetting::OnSwitch);
    type.Operation("OnDrag", &DebugSetting::OnDrag);
    type.Operation("ToggleDebugSettings", &DebugSetting::ToggleDebugSettings);
    type.Operation("Step", &DebugSetting::Step);
    type.Operation("ShowTools", &DebugSetting::ShowTools);
}

void DebugSetting::OnCreated() {
    // Outside debug builds the window starts hidden, whatever is stored. SavePref writes the same
    // key, so both spellings must stay alike.
    isVisible = Debug::isDebugBuild && engine::Stored().GetInt("DebugSetting_visiblity") == 1;
    m_place = {engine::Stored().GetFloat("DebugSetting_X", usualPlace.x),
               engine::Stored().GetFloat("DebugSetting_Y", usualPlace.y)};
    // A switch without a key is left alone. Being static, it still has the value from the scene
    // before.
    for (const Switch& each : switches)
        if (each.key) each.isOn = engine::Stored().GetInt(each.key) == 1;
}
// Called on destruction. Flags are stored as 0 or 1, which is what OnCreated compares with.
void DebugSetting::SavePref() const {
    engine::Stored().SetInt("DebugSetting_visiblity", isVisible);
    engine::Stored().SetFloat("DebugSetting_X", m_place.x);
    engine::Stored().SetFloat("DebugSetting_Y", m_place.y);
    for (const Switch& each : switches)
        if (each.key) engine::Stored().SetInt(each.key, each.isOn);
    engine::Stored().Flush();
}

void DebugSetting::OnStarted() {
    m_window = object().Find("Window");
    for (const Switch& each : switches)
        if (auto* const toggle = Util::GetSpecificComponent<engine::Toggle>(m_window, each.name))
            toggle->SetValue(each.isOn);
    // Elsewhere m_tiles stays empty, and ShowWindow takes that as the sign to hide the label for
    // the tile as well.
    if (LoadedSceneCheckUtil::isBattleState()) {
        m_tiles = engine::Stage::Current().Create("DebugTiles");
        m_tiles->Add<DebugTiles>()->SetSortingLayer("Selection");
    }
    ShowWindow();
}

void DebugSetting::ToggleDebugSettings() {
    isVisible = !isVisible;
    ShowWindow();
    engine::Stored().Flush();
}

void DebugSetting::Step() { nAI::AiManager::mayStep = true; }

void DebugSetting::ShowTools() {
    engine::Templates& templates = engine::Application::instance().templates();
    auto* const tools =
        Util::InstantiateOnUIRoot<ZorvikUIModalPopup>(templates.Load("Prefabs/Tools/LogViewer"));
    if (!tools) return;
    tools->DepthGrade = DepthManager::Grade::Urgent5th;  // over the developers' window
    tools->ShowPanel();
}

void DebugSetting::OnSwitch() {
    // The handler gets no argument; the toggle that is reporting its change is asked for here. If
    // there is none, no flag changes and the window is merely refreshed.
    const engine::Toggle* const changed = engine::Toggle::current();
    for (const Switch& each : switches)
        if (changed && changed->object().name() == each.name) each.isOn = changed->value();
    ShowWindow();
}

void DebugSetting::OnDrag() {
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    if (!pointer || !m_window) return;
    // Both ends of the movement are converted before they are subtracted, so the object's scale
    // counts while its position cancels out.
    const auto inParent = [this](engine::Vec2 place) { return object().placement().Undo(place).xy(); };
    const engine::Vec2 move = inParent(pointer->place) - inParent(pointer->place - pointer->move);
    // m_place.y grows downwards but local y grows upwards, hence the minus. From m_place.y = 5, a
    // drag 10 upwards gives -5, and ShowWindow turns that into local y = 5, which is 10 above the
    // former -5.
    m_place = {m_place.x + move.x, m_place.y - move.y};
    ShowWindow();
}

void DebugSetting::ShowWindow() const {
    // Hiding the window also ends the stepwise mode; otherwise the computer would wait for a step
    // that nobody can give from a hidden window.
    nAI::AiManager::isStepByStep = isVisible && isStepByStepAIMode;
    if (m_tiles) m_tiles->SetActive(isVisible && (isShowTileBorder || isShowUnreachable || isShowGridPos));
    // The label lies outside the window, so it is dealt with before the return for a missing
    // window.
    Util::SetObjectVisible(object().Find("Place"), isVisible && isShowGridPos && m_tiles);
    if (!m_window) return;
    m_window->SetActive(isVisible);
    const engine::Vec2 size = (isShowEventInfo ? largeSize : smallSize) * scale;
    if (auto* const back = m_window->Get<engine::Widget>()) back->SetSize(size);
    m_window->SetLocalPosition(engine::Vec2{m_place.x, -m_place.y});
    Util::SetObjectVisible(m_window->Find("Script"), isShowEventInfo);
}

void DebugSetting::OnUpdate() {
    if (Debug::isDebugBuild && UserOptions::instance().debugSetting &&
        engine::Application::instance().input().WentDown(engine::Key::F12)) {
        KeyEventListenerBase::Rest();
        ToggleDebugSettings();
    }
    // Reads and clears the request at once, so one request moves the window one time.
    // ResetWindowPos is static and has no window at hand, which is why the request waits here for
    // the next update.
    if (std::exchange(doResetWindowPos, false)) {
        m_place = usualPlace;
        ShowWindow();
    }
    if (isVisible) Tell();
}

void DebugSetting::Tell() const {
    if (!m_window) return;
    engine::Object* const place = object().Find("Place");
    const auto* const root = object().GetInParents<engine::UIRoot>();
    const auto tile = PointedTile();
    // The label is active when ShowWindow has shown it, so this also tests the GridPos switch.
    if (place && place->IsActive() && root && tile) {
        const engine::Vec2 pointer = engine::Application::instance().input().pointer();
        // Two cameras take part: PointedTile found the tile through the main camera, while the
        // label belongs to the UI and is placed through the UI root's camera.
        place->SetLocalPosition(object().placement().Undo(root->camera()->ScreenToWorld(pointer)).xy());
        Util::SetUILabel(place, {"{0}", tile->ToString()});
    }
    const EventScenario::Script& script = EventScenario::instance().main;
    // Between commands there is no current one, and the line below the script's name stays empty.
    Util::SetUILabel(m_window->Find("Script"),
                     {"{0}\n{1}", script.name, script.command ? script.command->ToString() : ""});
}
