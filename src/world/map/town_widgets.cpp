/*
 * Fills in what belongs to a town on the world map: its labels, its owner, the shine of a new town
 * and the panel of shortcuts. For an owner, SetTown stores the town and requests the user's info,
 * UpdateUI receives it and plans a second look for the end of the match-up, and UpdateOwnerUI
 * decides from the current data what is visible. That planned call refers to the component, so it
 * has to be withdrawn on destruction. The shortcuts act on the acting town and use the stored
 * object just to aim the camera.
 */
#include "world/map/town_widgets.h"

#include "core/central_timer.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/competitions.h"
#include "engine/drawing/renderer.h"
#include "engine/drawing/text_mesh.h"
#include "engine/objects/tween.h"
#include "player/land/user_towns.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "player/user_data_set.h"
#include "player/user_info.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/place_marks.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"

COMPONENT(TownData)
COMPONENT(TownAppearEffect)

void MapLabel::Show(engine::Object* label, LocalizedText text, engine::Color color) {
    auto* const mesh = label ? label->Get<engine::TextMesh>() : nullptr;
    // A missing label or mesh is accepted, so callers can pass the result of Find without testing
    // it.
    if (!mesh) return;
    // A CustomPlaceLabel takes the text itself, and the colour passed in isn't used for it.
    if (auto* const place = label->Get<CustomPlaceLabel>()) {
        place->SetText(std::move(text));
    } else {
        mesh->SetText(text.Build());
        mesh->tint = color;
    }
    constexpr float margin = 0.5f;  // the soft ends of a plate that is one unit wide
    // The plate is measured after the text is set, so it fits the new text: a width of 2 gives a
    // scale of 2.5. The height stays.
    if (engine::Object* const plate = label->Find("Plate"))
        plate->SetLocalScale({mesh->Bounds().width + margin, plate->localScale().y});
}

// ---- The owner of a town

void TownData::SetTown(const UserTown& userTown) {
    // The id is stored before the request, because UpdateUI and UpdateOwnerUI find the town by it
    // when the answer arrives.
    m_townId = userTown.id;
    const std::uint64_t owner = userTown.owner();
    // No info is requested for a town without an owner or for the player's own.
    if (owner != 0 && owner != Mine().info->uid)
        UserDataSet::instance().GetUserInfoAsync(owner, {this, &TownData::UpdateUI});
}

void TownData::UpdateUI(UserInfo& userInfo) {
    // The info is kept because the timer calls UpdateOwnerUI later without passing it.
    m_userInfo = &userInfo;
    UpdateOwnerUI();
    // The town's owner is judged anew just after the match-up ends.
    CentralTimer& timer = CentralTimer::instance();
    // An earlier plan is withdrawn first, so a second answer replaces the timer instead of adding
    // to it.
    timer.RemoveTimer({this, &TownData::UpdateOwnerUI});
    // With 30 seconds left the timer is set to 31, past the end of the match-up. A negative
    // remainder means that there is nothing to wait for.
    if (const auto& town = (*Mine().towns)[m_townId]; town && town->remainSec() >= 0)
        timer.AddTimer(static_cast<float>(town->remainSec() + 1), {this, &TownData::UpdateOwnerUI}, 1);
}

void TownData::UpdateOwnerUI() {
    const MyUserData& player = Mine();
    const auto& town = (*player.towns)[m_townId];
    // The labels need all of this: the info has arrived, the town is known, someone other than the
    // player owns it, and the match-up hasn't expired. The info is tested first, which also guards
    // the use of m_userInfo below.
    const bool isHeld = m_userInfo && town && town->owner() != 0 && town->owner() != player.info->uid &&
                        !town->IsMatchingExpired();
    Util::SetObjectVisible(object().Find("Level"), isHeld && m_userInfo->level() > 0);
    Util::SetObjectVisible(object().Find("Owner"), isHeld);
    if (!isHeld) return;
    MapLabel::Show(object().Find("Level/Value"), std::to_string(m_userInfo->level()));
    MapLabel::Show(object().Find("Owner"), {"{0}", NationName(m_userInfo->uid, m_userInfo->nationName)});
    // This must follow the normal name, since a matching preset overwrites the owner's label.
    CheckMatchPreset(m_townId);
}

void TownData::CheckMatchPreset(int townId) {
    for (const MatchPreset& preset : Rows<MatchPreset>()) {
        const auto& flag = (*Mine().saveflags)[preset.saveflagId];
        // A preset applies if its town matches and its flag exists with exactly the preset's
        // value. The first match in the table wins, and without one the owner's own name stays.
        if (preset.town != townId || !flag || flag->saveValue != preset.value) continue;
        return MapLabel::Show(object().Find("Owner"), preset.nationName);
    }
}

void TownData::OnDestroyed() {
    // At shutdown the central timer may be gone before the towns are, so it is asked for just if
    // it still exists.
    if (CentralTimer::HasInstance()) CentralTimer::instance().RemoveTimer({this, &TownData::UpdateOwnerUI});
}

// ---- The effect of a new town

void TownAppearEffect::OnStarted() {
    const auto shine = [this](float strength) {
        // The picture is looked up at each step, so the tween goes on without effect if there is
        // none.
        if (auto* const picture = Util::GetSpecificComponent<engine::Renderer>(&object(), "Img"))
            picture->overrides.Set("_StatusColor", engine::Color{1, 1, 1, strength});
    };
    // The strength falls from 1 to 0 within 3 seconds, quickly at first and slower towards the
    // end; then the component removes itself.
    engine::Tween::ValueTo(object(), 1.0f, 0.0f,
                           {.name = "TownAppearAnim",
                            .time = 3,
                            .easeType = engine::EaseType::easeOutQuad,
                            .onUpdate = {this, shine},
                            .onComplete = {this, &TownAppearEffect::Destroy}});
}

// ---- Shortcuts

void TownShortcuts::Describe(engine::ComponentClass& type) {
    type.Operation("ClickTax", &TownShortcuts::ClickTax);
    type.Operation("ClickManage", &TownShortcuts::ClickManage);
    type.Operation("ClickDetail", &TownShortcuts::ClickDetail);
    type.Operation("ClosePanel", &TownShortcuts::ClosePanel);
}
COMPONENT(TownShortcuts)

void TownShortcuts::Show(engine::Object& town, int /*townId*/) {
    UIComponents& screens = UIComponents::instance();
    // An existing panel is reused, so opening the shortcuts for another town just replaces the
    // stored object.
    engine::Object* const panel = screens.IsExist("TownShortcuts")
                                      ? screens.Item("TownShortcuts")
                                      : Util::InstantiateOnUIRoot(PrefabsLib::townShortcuts());
    if (auto* const shortcuts = panel ? panel->Get<TownShortcuts>() : nullptr) shortcuts->m_town = &town;
}

void TownShortcuts::ClickTax() {
    if (WorldMapController* const map = WorldMapController::instance()) map->HarvestTownGoods(ActingTownId());
}
void TownShortcuts::ClickManage() { WorldMapControlFlow::instance().ManageTown(); }
void TownShortcuts::ClickDetail() {
    WorldMapController* const map = WorldMapController::instance();
    auto* const camera = WorldMapCameraController::instance();
    if (map && camera && m_town) {
        // The camera aims 2.5 units beside the town rather than at it, so the town doesn't end up
        // in the centre of the view.
        camera->ZoomAndMoveCamera(m_town->position().xy() + engine::Vec2{2.5f, 0}, 1, 0.5f);
        map->isMovingCameraByClickTown = true;
        PanelAreaInfo::Show(ActingTownId());
    }
    // The shortcuts close even when the map, the camera or the town is missing and nothing was
    // shown.
    ClosePanel();
}
