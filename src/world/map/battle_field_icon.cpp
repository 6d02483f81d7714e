/*
 * Draws the markers of battle fields and notices when they may be out of date. An icon takes its
 * place, picture and name from the table and its colours from the player's data, and passes taps
 * to the map. The parent checks on a timer whether the day has changed, a kept time has passed or
 * an occupation has run out, and then has the map show the fields anew. Init sets the day and time
 * that these checks compare with, so it has to follow each change of the data.
 */
#include "world/map/battle_field_icon.h"

#include "core/battle/coordinate_system.h"
#include "core/central_timer.h"
#include "core/game_time.h"
#include "core/resource_manager.h"
#include "core/scene_util.h"
#include "data/tables/battle_fields.h"
#include "engine/drawing/sprite_renderer.h"
#include "net/server_time.h"
#include "player/land/user_battle_fields.h"
#include "player/my_user_data.h"
#include "ui/click_handler.h"
#include "world/map/town_widgets.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_controller.h"

COMPONENT(BattleFieldIcon)
COMPONENT(BattleFieldRefreshIcons)

void BattleFieldIcon::SetPermanentDataId(int fieldId) {
    // The same id draws nothing again, so a change of owner needs a call of UpdateUI. A new icon
    // has id 0.
    if (std::exchange(m_id, fieldId) != fieldId) UpdateUI();
}

void BattleFieldIcon::UpdateUI() {
    const BattleField* const field = Rows<BattleField>()[m_id];
    if (!field) return;
    object().SetName(std::to_string(m_id));
    object().SetLayerInTree("WorldMapObject");
    const engine::Vec2 pixel{static_cast<float>(field->position_X), static_cast<float>(field->position_Y)};
    object().SetPosition(Util::GetScreenPosByPixelPos(pixel, object().position().z));
    // The handler is added only together with its component, so repeated updates do not make one
    // tap count several times.
    if (!object().Get<ClickHandler>())
        object().Add<ClickHandler>()->OnClickEvent.Add({this, &BattleFieldIcon::ClickIcon});

    constexpr engine::Color grey{0.5f, 0.5f, 0.5f}, white, blue{0.094f, 0.686f, 1},
        paleGrey{0.596f, 0.596f, 0.596f};
    // A field can be both held and open to attack; the choices below test isHeld first, so the
    // player's own colours win.
    const bool isHeld = (*Mine().battleFields)[m_id] != nullptr,
               isOpen = Mine().battleFieldAttackGroups->IsAttackField(m_id);
    if (auto* const picture = Util::GetSpecificComponent<engine::SpriteRenderer>(&object(), "Img")) {
        const std::string path = Format("TextureAtlas/WorldMap/Place/{0}", field->prefab);
        picture->SetSprite(engine::Textures::Current().LoadFrame("", path));
        picture->overrides.Set("_DyeTex",
                               ResourceManager::instance().LoadResource<engine::Texture>(path + "_mask"));
        picture->flipX = field->isFlip == 1;
        WorldMapController::DyeTownColor(*picture, isHeld   ? WorldMapController::ownTownColor
                                                   : isOpen ? WorldMapController::enemyTownColor
                                                            : grey);
    }
    MapLabel::Show(
        object().Find("Name"),
        isHeld || isOpen ? LocalizedText(field->npcName) : LocalizedText("{0} 폐쇄", field->npcName),
        isHeld   ? white
        : isOpen ? blue
                 : paleGrey);
    constexpr engine::Color plain{1, 1, 1, 0}, reddish{0.8f, 0, 0, 0.6f}, greyish{0.5f, 0.5f, 0.5f, 0.6f};
    if (auto* const plate = Util::GetSpecificComponent<engine::SpriteRenderer>(&object(), "Name/Plate"))
        plate->overrides.Set("_StatusColor", isHeld ? plain : isOpen ? reddish : greyish);
}

void BattleFieldIcon::ClickIcon() const {
    const auto* const camera = WorldMapCameraController::instance();
    WorldMapController* const map = WorldMapController::instance();
    // A drag of the map or a tap on something above it must not open the field.
    if (!map || !camera || camera->isPanning() || Util::IsClickCovered()) return;
    map->ClickBattleField(object(), m_id, true);
}

// ---- News

void BattleFieldRefreshIcons::OnEnabled() {
    constexpr float interval = 30;
    CentralTimer::instance().AddTimer(interval, {this, &BattleFieldRefreshIcons::CheckIcons});
}
void BattleFieldRefreshIcons::OnDisabled() {
    // At shutdown the timer object may be gone before this one, so its existence is checked first.
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &BattleFieldRefreshIcons::CheckIcons});
}

void BattleFieldRefreshIcons::Init() {
    const DateTime now = ServerTime::Now();
    m_day = Util::GetGMTTime(now).date();
    // MaxValue means that there is nothing to wait for, as no time is later than it.
    m_defCheckTime = DateTime::MaxValue;
    for (const auto& held : *Mine().battleFields) {
        // Past dates are left out, or each check would ask for news at once. At 12:00, dates of
        // 11:50, 12:20 and 13:00 give 12:20.
        if (!held->IsSearching() && !held->IsSafeguard() && held->SearchAvailableDate >= now)
            m_defCheckTime = std::min(m_defCheckTime, held->SearchAvailableDate);
    }
}

void BattleFieldRefreshIcons::CheckIcons() const {
    const DateTime now = ServerTime::Now();
    const auto isOver = [now](const auto& held) {
        const BattleField* const field = Rows<BattleField>()[held->FieldId];
        // With a change of owner at 10:00 and a maxOccupation of 3600, the occupation is over from
        // 11:00 on. A field without a table row never counts as over.
        return field && now >= held->OwnerChangeDate + TimeSpan::FromSeconds(field->maxOccupation);
    };
    WorldMapController* const map = WorldMapController::instance();
    // Without icons there is nothing to renew. The day and time change only in Init, so until it
    // runs again each check repeats the request to the map.
    if (map && object().childCount() > 0 &&
        (Util::GetGMTTime(now).date() != m_day || now > m_defCheckTime ||
         std::ranges::any_of(*Mine().battleFields, isOver)))
        map->ShowBattleField();
}
