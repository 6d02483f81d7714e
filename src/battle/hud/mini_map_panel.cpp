/*
 * Shows the battle's map in small, as a thumbnail on a button and as a panel whose frame steers
 * the camera. Both use the texture of the one MiniMap and have it refreshed first. In the panel,
 * opening and dragging both end in MoveCameraBorder, which keeps the frame inside the map and
 * sends the camera to the matching place. World and panel places are converted in proportion,
 * measured from the middle of the map. Two more buttons switch the grid and the danger areas of a
 * competition.
 */
#include "battle/hud/mini_map_panel.h"

#include "battle/field/battle_map_object.h"
#include "battle/field/geo_man.h"
#include "battle/flow/control_flow.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/battle_map_grid.h"
#include "battle/show/danger_areas.h"
#include "battle/show/destination_marks.h"
#include "battle/show/mini_map.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/color_util.h"
#include "core/scene_util.h"
#include "data/tables/map_objects.h"
#include "engine/application.h"
#include "engine/device/pointers.h"
#include "engine/device/preferences.h"
#include "engine/objects/stage.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_ui_button.h"

COMPONENT(MiniMapPanelController)

static engine::Vec2 CameraPlace() { return engine::Camera::Main()->object().localPosition().xy(); }

// ---- The buttons

namespace {

// Shows the map around the camera.
class ClickMiniMap : public ZorvikUIButton {
    void OnCreated() override {
        // The texture is redrawn on events and not in each frame: when a turn is taken back, when
        // the map is completed, and when the button is enabled.
        Turns().OnTurnReverted.Add({this, &ClickMiniMap::Refresh});
        if (MiniMap* const map = MiniMap::instance())
            map->OnInitCompleted.Add({this, &ClickMiniMap::Refresh});
    }
    void OnEnabled() override {
        DestinationMarks::Remind();
        Refresh();
    }
    // Moves the visible part of the texture along with the camera, without the cost of redrawing
    // it.
    void OnLateUpdate() override { Follow(false); }
    void Refresh() {
        MiniMap* const map = MiniMap::instance();
        auto* const view = Thumbnail();
        if (!map || !view) return;
        map->RefreshTexture();
        view->SetTexture(map->texture());
        Follow(true);
    }
    void Follow(bool anyway) {
        constexpr float seen = 8;
        const MiniMap* const map = MiniMap::instance();
        auto* const view = Thumbnail();
        if (!map || !view || !engine::Camera::Main()) return;
        const engine::Vec2 place = CameraPlace();
        // The exchange stands before the "||" so that the place is remembered even when the update
        // is forced. m_place is empty at first, so the first call counts as a movement; a camera
        // at rest costs no new rectangle.
        if (std::exchange(m_place, place) != place || anyway)
            view->part = map->GetLocalViewportRect(place, seen);
    }
    engine::TextureView* Thumbnail() const {
        return Util::GetSpecificComponent<engine::TextureView>(&object(), "MiniMapBtnFrame/MiniMapTexture");
    }
    static bool IsTroopShown() { return UIComponents::instance().IsActiveInHierarchy("OwnTroopPanel"); }

    void UpdateButtonState() override {
        if (!IsTroopShown()) UIComponents::instance().TurnOffAllButtons();
    }
    void OnClickImpl() override {
        // While the troop panel is open the click does nothing, in keeping with UpdateButtonState,
        // which then leaves the other buttons alone.
        engine::Object* const found =
            IsTroopShown() ? nullptr : UIComponents::instance().Item("MiniMapPanel");
        if (auto* const panel = found ? found->Get<MiniMapPanelController>() : nullptr) panel->ShowPanel();
    }

    std::optional<engine::Vec2> m_place;
};

// Shows or hides the map's grid. The device remembers the choice.
class ClickShowMapGrid : public ZorvikUIButton {
    static constexpr const char* key = "btn_show_map_grid";
    static engine::Preferences& Preferences() { return engine::Stored(); }

    void OnCreated() override { Show(Preferences().GetInt(key, 0) == 1); }
    void UpdateButtonState() override {}
    void OnClickImpl() override {
        Show(!m_on);
        // Show has already changed m_on, so the new choice is what gets stored.
        Preferences().SetInt(key, m_on);
        Preferences().Flush();
    }
    void Show(bool on) {
        m_on = on;
        // The grid is created when it is first wanted, and from then on it is merely switched on
        // and off.
        if (on && !m_grid) {
            m_grid = engine::Stage::Current().Create("BattleMapGrid");
            m_grid->Add<BattleMapGrid>()->SetSortingLayer("DownDecoMapObjects");
        }
        if (m_grid) m_grid->SetActive(on);
        Util::SetObjectVisible(object().Find("Check"), on);
    }

    bool m_on = false;
    engine::Ref<engine::Object> m_grid;
};

// Shows where arrows will fall in a competition.
class ClickPvpDamageArea : public ZorvikUIButton {
    void UpdateButtonState() override {}
    void OnClickImpl() override {
        // The warning appears if the toggle reports true; otherwise the click ends here without a
        // text.
        if (!DangerAreas::Shown() || !DangerAreas::Shown()->ToggleShowAlertArea()) return;
        const auto& stage = Battle::ArrowRain::instance().stage();
        PanelPopupCenterText::Show(
            stage.mpDamage != 0
                ? LocalizedText(
                      "다음 턴 시작 시, 위험 지역에 HP {0}%, MP {1}% 피해. (퇴각하지 않음, 치명상 부여)",
                      stage.damage, stage.mpDamage)
                : LocalizedText("다음 턴 시작 시, 위험 지역에 HP {0}% 피해. (퇴각하지 않음, 치명상 부여)",
                                stage.damage),
            2);
    }
};

COMPONENT(ClickMiniMap)
COMPONENT(ClickShowMapGrid)
COMPONENT(ClickPvpDamageArea)

}  // namespace

// ---- The panel

void MiniMapPanelController::Describe(engine::ComponentClass& type) {
    ZorvikUIPanel::Describe(type);
    type.Operation("OnGrab", &MiniMapPanelController::OnGrab);
    type.Operation("OnDrag", &MiniMapPanelController::OnDrag);
}

void MiniMapPanelController::ShowPanelImpl() {
    // The designed size must be read before FitTexture first changes the widget. Read at each
    // opening, it would be the fitted size, and a map of another shape would then have too little
    // room.
    if (!m_texture) {
        m_texture = Util::GetSpecificComponent<engine::TextureView>(&object(), "MiniMapTexture");
        m_border = Util::GetSpecificComponent<engine::Sprite>(&object(), "CameraBorder");
        if (m_texture) m_designed = {m_texture->width(), m_texture->height()};
    }
    if (MiniMap* const map = MiniMap::instance(); map && m_texture && m_border) {
        map->RefreshTexture();
        // The fitting comes first, because the conversion of the camera's place relies on the
        // texture's current size.
        FitTexture();
        MoveCameraBorder(GetPanelPosFromWorldPos(CameraPlace()));
    }
    ShowLegend();
}

// Makes the map as large as fits the panel, in its own shape.
void MiniMapPanelController::FitTexture() {
    const MiniMap& map = *MiniMap::instance();
    m_texture->SetTexture(map.texture());
    const float shape = map.worldSize().x / map.worldSize().y;
    // The narrower of the two limits wins. In a designed 400 x 300, a map of 20 x 10 has shape 2
    // and becomes min(400, 600) = 400 wide and 200 high; a square map becomes 300 x 300.
    const float width = std::min(m_designed.x, m_designed.y * shape);
    m_texture->SetSize({width, width / shape});
}

engine::Rect MiniMapPanelController::MapRect() const {
    const engine::Vec2 size{m_texture->width(), m_texture->height()};
    // The widget's position is taken as its middle, so half the size leads to the corner.
    const engine::Vec2 middle = m_texture->object().localPosition().xy();
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}

engine::Vec2 MiniMapPanelController::GetPanelPosFromWorldPos(engine::Vec2 place) const {
    const MiniMap& map = *MiniMap::instance();
    const engine::Rect rect = MapRect();
    const engine::Vec2 offset = place - map.object().position().xy();
    // The map object stands in the middle of the world's area, hence the 0.5. With a world width
    // of 20 and a rectangle from -200 with width 400, a place 5 to the right gives -200 + 400 *
    // 0.75 = 100.
    return {rect.x + rect.width * (0.5f + offset.x / map.worldSize().x),
            rect.y + rect.height * (0.5f + offset.y / map.worldSize().y)};
}

// Keeps a value between two borders, or in their middle when there is no room.
static float Within(float value, float low, float high) {
    // std::clamp is undefined when the low border is above the high one, so that case is taken out
    // first. Borders 10 and 6 give 8.
    return low > high ? (low + high) / 2 : std::clamp(value, low, high);
}

void MiniMapPanelController::MoveCameraBorder(engine::Vec2 place) {
    const MiniMap& map = *MiniMap::instance();
    const engine::Rect rect = MapRect();
    // The camera's size is half the height it sees, hence the 2. With a map 300 high on the panel,
    // a world height of 30 and size 5, the frame is 300 * 2 * 5 / 30 = 100 high and about 178
    // wide. It never exceeds the map.
    const float height =
        std::min(rect.height, rect.height * 2 * engine::Camera::Main()->size() / map.worldSize().y);
    const float width = std::min(rect.width, height * 16 / 9);
    // The frame's middle stays half a frame away from the map's edges, so the whole frame remains
    // on the map.
    place = {Within(place.x, rect.x + width / 2, rect.x + rect.width - width / 2),
             Within(place.y, rect.y + height / 2, rect.y + rect.height - height / 2)};
    m_border->SetSize({width, height});
    m_border->object().SetLocalPosition(place);
    // The reverse of GetPanelPosFromWorldPos: in its example, 100 leads back to (300 / 400 - 0.5)
    // * 20 = 5. The place used is the one already limited, so frame and camera agree. Opening the
    // panel passes here too and can therefore shift a camera that stood too near the edge.
    if (auto* const camera = BattleCameraController::Main())
        camera->MoveCamera(map.object().position().xy() +
                               engine::Vec2{((place.x - rect.x) / rect.width - 0.5f) * map.worldSize().x,
                                            ((place.y - rect.y) / rect.height - 0.5f) * map.worldSize().y},
                           true);
}

void MiniMapPanelController::OnGrab(bool grabbed) {
    // A press moves the frame to the pointer at once, without waiting for a drag; letting go
    // changes nothing.
    if (grabbed) OnDrag();
}
void MiniMapPanelController::OnDrag() {
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    if (!pointer || !m_texture || !MiniMap::instance()) return;
    const engine::Vec2 place = object().placement().Undo(pointer->place).xy();
    // Outside the map the pointer is ignored, and the frame stays where it was last.
    if (MapRect().Contains(place)) MoveCameraBorder(place);
}

void MiniMapPanelController::ShowLegend() const {
    const bool isBattleField = TheBattle().isBattleFieldMode();
    Util::SetUILabel(object().Find("Legend/LegendBaseTitle"), isBattleField ? "성채" : "내성");
    // One map object with a marker is enough for the legend to explain the base; icon and title
    // appear or vanish together.
    const bool hasBase = std::ranges::any_of(GeoMan::instance().mapObjects(), [](const auto& mapObject) {
        return !mapObject->row.marker.empty();
    });
    for (const char* const part : {"Legend/BaseIcon", "Legend/LegendBaseTitle"})
        Util::SetObjectVisible(object().Find(part), hasBase);
    // The icon's colour depends on the unit material that the player has chosen in the options.
    const bool isUsual = UserOptions::instance().unitMtrlType == EnumData::UnitMaterialType::Default;
    Util::SetUISpriteColor(object().Find("Legend/LegendAllyIcon"),
                           Util::ToColor(isUsual ? engine::Rgba{166, 107, 208} : engine::Rgba{78, 154, 120}));
}
