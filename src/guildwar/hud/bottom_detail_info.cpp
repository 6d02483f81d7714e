/*
 * Shows the face, owner, strength, ground and passives of the selected corps or building, and
 * hides the panel when there is nothing to show. OnUpdate polls the selection about ten times a
 * second and hands it to one of the two Show methods, which fill their own parts and share
 * ShowCommon for the rest. The click handlers don't remember what was drawn; they read the
 * selection from the battlefield again.
 */
#include "guildwar/hud/bottom_detail_info.h"

#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/guild_war.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/drawing/text.h"
#include "guildwar/battlefield/battle_field_controller.h"
#include "guildwar/entities/names.h"
#include "guildwar/hud/corps_views.h"
#include "guildwar/hud/field_object_info.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_grade_frame_controller.h"

COMPONENT(UIGuildWarBottomDetailInfo)

using namespace GuildWar;

constexpr int mostSigns = 10;  // signs of the passives on the selected corps or building

void UIGuildWarBottomDetailInfo::Describe(engine::ComponentClass& type) {
    type.Operation("ShowInfo", &UIGuildWarBottomDetailInfo::OnClickProfile);
    type.Operation("ShowPassives", &UIGuildWarBottomDetailInfo::OnClickConditionGrid);
    type.Operation("ClickFace", &UIGuildWarBottomDetailInfo::OnClickUnitFace);
}

void UIGuildWarBottomDetailInfo::OnUpdate() {
    constexpr float often = 0.1f;  // seconds
    m_untilUpdate -= engine::Application::instance().time().unscaledDelta;
    if (m_untilUpdate > 0) return;
    // Set before the selection is examined, so that a hidden panel doesn't look it up in every
    // frame either.
    m_untilUpdate = often;
    const auto* const field = GuildWarBattleFieldController::Field();
    // A selected corps of the player's own leaves this null, and the panel then appears only for a
    // building.
    const CorpsData* const corps =
        field && !field->GetSelectedMyCorps() ? field->GetSelectedCorps() : nullptr;
    const BuildingData* const building = field ? field->GetSelectedBuild() : nullptr;
    // An entity without tables has gone from the war though it may still be selected. Both Show
    // methods read the clock through the tables, so it must not reach them.
    const bool isShown = (corps && corps->GetDataTables()) || (building && building->GetDataTables());
    Util::SetObjectVisible(object().Find("Panel"), isShown);
    if (!isShown) return;
    if (corps)
        Show(*corps);
    else
        Show(*building);
}

void UIGuildWarBottomDetailInfo::Show(const CorpsData& corps) {
    const engine::Object& panel = *object().Find("Panel");
    const GuildWarCorpsJob* const job = corps.info ? corps.info->p_job : nullptr;
    // Without the info the face and its frame stay as they were, and the kind below shows the
    // level alone.
    if (corps.info) {
        Util::SetUITexture(panel.Find("Face"),
                           SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(corps.info->face_unit_id(),
                                                                           corps.info->face_skinitem_id()));
        if (auto* const frame = panel.GetInChildren<UnitGradeFrameController>(true))
            frame->UpdateProfileFrame(corps.info->face_unit_id());
    }
    Util::SetUILabel(panel.Find("Name"), {"{0}", text::AsWritten(corps.nationName())});
    Util::SetUILabel(panel.Find("Kind"),
                     {"LV.{0} {1}", corps.level(), job ? LocalizedText(job->name).Build() : std::string()});
    // A siege weapon is drawn as a thing with durability, other corps as troops.
    ShowCommon(corps.owner_guild(), corps.GetGuildColors(), corps.tile, corps.IsSiegeWeapon(),
               corps.CurrentMilitaryPower(), corps.MaxMilitaryPower());
    ShowPassiveIcons(panel.Find("Passives"),
                     PassiveSummary::Of(corps.passives, corps.GetDataTables()->GetCurrentTimeStamp()),
                     mostSigns);
}

void UIGuildWarBottomDetailInfo::Show(const BuildingData& building) {
    const engine::Object& panel = *object().Find("Panel");
    const int now = building.GetDataTables()->GetCurrentTimeStamp();
    // When the table row is missing, the face, name and kind keep their former contents; the
    // owner, the bar and the passives are still updated.
    if (const GuildWarBuilding* const row = building.p_building) {
        // The face of a building is that of a hero; if the hero isn't in the tables, face id 0 is
        // asked for.
        const Hero* const keeper = Rows<Hero>()[row->faceHeroId];
        Util::SetUITexture(panel.Find("Face"),
                           SpritesLib::GetFaceTextureByFaceId(keeper ? keeper->faceId : 0));
        if (auto* const frame = panel.GetInChildren<UnitGradeFrameController>(true))
            frame->UpdateGuildWarBuildingProfileFrame(row->faceGradeType);
        Util::SetUILabel(panel.Find("Name"), row->name);
        Util::SetUILabel(panel.Find("Kind"), row->buildingType);
    }
    ShowCommon(building.ownerGuild, building.GetGuildColors(), building.tile, true, building.CurrentHP(),
               building.MaxHP());
    // Must follow ShowCommon, which writes the durability into the same label: while the building
    // is under repair, the time left takes its place.
    if (building.repairing()) {
        // Milliseconds become whole seconds, then minutes and seconds: 125000 left give 125, shown
        // as 2:05.
        const int left = (building.repair_end_date() - now) / 1000;
        Util::SetUILabel(panel.Find("Bar/Value"), {"복구 중 ({0}:{1:00})", left / 60, left % 60});
    }
    ShowPassiveIcons(panel.Find("Passives"), PassiveSummary::Of(building.passiveLists, now), mostSigns);
}

// Fills what corps and buildings have in common. With isThing the numbers are durability on a red
// bar, otherwise troops on a green one. The guild may be null, which empties its label.
void UIGuildWarBottomDetailInfo::ShowCommon(const GuildWar::GuildData* guild,
                                            const GuildWarGuildColors::TeamColors& colors,
                                            const TileData* tile, bool isThing, int power, int most) {
    const engine::Object& panel = *object().Find("Panel");
    Util::SetUILabel(panel.Find("Guild"),
                     {"{0}", guild ? text::AsWritten(guild->guild_name()) : std::string()});
    Util::SetUISpriteColor(panel.Find("Color"), colors[0]);
    // The share is kept between 0 and 1: 750 of 1000 fills three quarters, and 1200 of 1000 just
    // fills the bar, though the label still tells 1200. A maximum of 0 gives an empty bar instead
    // of a division by zero.
    Util::SetUIGauge(
        panel.Find("Bar/Fill"),
        most > 0 ? std::clamp(static_cast<float>(power) / static_cast<float>(most), 0.0f, 1.0f) : 0);
    Util::SetUISprite(panel.Find("Bar/Fill"), isThing ? "bar_red" : "bar_green");
    Util::SetUILabel(panel.Find("Bar/Value"), {"{0} {1} / {2}", isThing ? "내구도" : "병력",
                                               Util::Commify(power), Util::Commify(most)});
    ShowGround(panel, tile);
}

void UIGuildWarBottomDetailInfo::OnClickProfile() {
    const auto* const field = GuildWarBattleFieldController::Field();
    if (!field) return;
    // A selected building goes before a corps, here and in the two handlers below.
    if (const BuildingData* const building = field->GetSelectedBuild())
        UIGuildWarBuildingInfo::ShowInfo(*building);
    else if (const CorpsData* const corps = field->GetSelectedCorps())
        UIGuildWarCorpsDetails::ShowInfo(*corps);
}
void UIGuildWarBottomDetailInfo::OnClickConditionGrid() {
    const auto* const field = GuildWarBattleFieldController::Field();
    if (!field) return;
    // Opens the complete list, while the panel itself is limited to mostSigns.
    if (const BuildingData* const building = field->GetSelectedBuild())
        UIGuildWarPopupPassiveList::Show(*building);
    else if (const CorpsData* const corps = field->GetSelectedCorps())
        UIGuildWarPopupPassiveList::Show(*corps);
}

void UIGuildWarBottomDetailInfo::OnClickUnitFace() {
    auto* const scene = GuildWarBattleFieldController::instance();
    const auto* const field = GuildWarBattleFieldController::Field();
    // Both are needed: the field knows the selection, the scene moves the camera.
    if (!scene || !field) return;
    if (const BuildingData* const building = field->GetSelectedBuild())
        scene->MoveCamera(building->GridPos());
    else if (const CorpsData* const corps = field->GetSelectedCorps())
        scene->MoveCamera(corps->GridPos());
}
