/*
 * Keeps a building's object in step with its data. RenderringInit must run first: it builds the
 * picture and records strength and owner, against which RenderingUpdate then finds changes. Two
 * kinds of sight matter: the camera's switches the whole object, while the guild's decides on
 * effects, clip, damage numbers and the sign.
 */
#include "guildwar/render/renderer_build.h"

#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/localization.h"
#include "data/tables/guild_war.h"
#include "ui/construction.h"

COMPONENT(GuildWarRendererBuild)

using namespace GuildWar;

std::string_view GuildWarRendererBuild::PrefabName(const BuildingData& building) {
    const WorldData* const world = building.GetDataTables()->worldData();
    const int grade = world ? world->town_grade() : 0;
    if (!building.p_building || grade < 1) return "";
    const Texts& looks = building.p_building->prefab;
    // Grades count from 1: grade 1 takes the first look, and grade 3 with only two looks gives an
    // empty name.
    return grade <= static_cast<int>(looks.size()) ? looks[static_cast<std::size_t>(grade - 1)]
                                                   : std::string_view();
}

void GuildWarRendererBuild::RenderringInit(BuildingData& building, const GuildWarMapInfo& mapInfo) {
    // Shared ownership keeps the data valid after the building has left the tables, so
    // RenderingUpdate can still ask it for them.
    m_building = building.shared_from_this();
    m_hp = building.CurrentHP();
    m_ownerGuildId = building.owner_guild_id();
    object().SetPosition(mapInfo.GetHexTileWorldPosition(building.GridPos()));
    // A repeated call replaces the earlier picture instead of adding a second one.
    if (m_picture) m_picture->Destroy();
    const std::string_view name = PrefabName(building);
    m_picture = name.empty() ? nullptr
                             : Util::InstantiateOn(PrefabsLib::GetGuildWarBuildObj(name), &object(),
                                                   {.preserveLocalPosition = true});
    SetPicture(m_picture);
    SetRow(building.GridPos().y, 0);
    SetLook(LookOfBuilding(name));
    SetDefaultClip(AnimationState(*m_building));
    if (m_information) {
        m_information->isBuilding = true;
        m_information->SetName(building.p_building ? Localization::Get(building.p_building->name) : "");
    }
    object().SetActive(building.isInCameraSight());
}

const char* GuildWarRendererBuild::AnimationState(const BuildingData& building) {
    const int hp = building.CurrentHP();
    // With a maximum of 1000, 500 is still "Idle", 499 is "Crush" and 0 is "Destroy".
    return hp == 0 ? "Destroy" : hp * 2 < building.MaxHP() ? "Crush" : "Idle";
}

bool GuildWarRendererBuild::RenderingUpdate() {
    const DataTables* const tables = m_building->GetDataTables();
    if (!tables) return false;
    if (m_building->isInCameraSight() != IsSeen()) object().SetActive(m_building->isInCameraSight());
    // These three run even when the building isn't seen. Strength and owner are recorded so that
    // old changes aren't shown late, and a repair effect is handed back to its pool.
    UpdateRepair();
    UpdateHP();
    UpdateOwner();
    if (!IsSeen()) return true;
    SetColors(m_building->GetGuildColors());
    // Comes before the guild's sight is tested, since it must also hide the sign. Out of that
    // sight the walls keep the clip they last had.
    UpdateInformation();
    if (!IsInSight()) return true;
    SetDefaultClip(AnimationState(*m_building));
    ShowPassiveDamages(m_building->passiveDamages, *tables, m_building->MaxHP(), false);
    return true;
}

void GuildWarRendererBuild::UpdateRepair() {
    const bool isShown = m_building->repairing() && IsInSight();
    if (isShown && !m_repairingEffect) m_repairingEffect = ShowLastingEffect("FX_B_Restoration", object());
    // The exchange empties the reference, so the effect is handed back only once and can be taken
    // anew at the next repair.
    if (!isShown) DisposeGuildWarEffect(std::exchange(m_repairingEffect, nullptr));
}

void GuildWarRendererBuild::UpdateHP() {
    const int hp = m_building->CurrentHP(), before = std::exchange(m_hp, hp);
    if (hp == before || !IsInSight()) return;
    const int whole = m_building->MaxHP(), half = whole / 2;
    if (hp == 0) ShowGuildWarEffect("FX_B_Destroy", object(), false);
    if (hp == whole) ShowGuildWarEffect("FX_B_Recover", object(), false);
    // Only crossing the half counts: of 1000, a fall from 600 to 450 shows it, a further one to
    // 400 doesn't.
    if (hp <= half && before > half) ShowGuildWarEffect("FX_B_Crush", object(), false);
}

// The flash also ends when the camera leaves the building meanwhile.
static engine::Routine ChangeBuildOwnerEffect(engine::Ref<engine::Object> flash) {
    co_await engine::Seconds(1);
    if (flash) flash->Destroy();
}

void GuildWarRendererBuild::UpdateOwner() {
    const std::uint64_t owner = m_building->owner_guild_id();
    // The exchange stands first so that the new owner is stored even out of sight.
    if (std::exchange(m_ownerGuildId, owner) == owner || !IsInSight()) return;
    // The pool runs the routine, so its wait isn't tied to this building's object.
    GameObjectPool::instance().StartRoutine(
        ChangeBuildOwnerEffect(Util::InstantiateOn(PrefabsLib::m_townUpgradeShortEffect(), &object())));
}

void GuildWarRendererBuild::UpdateInformation() {
    if (!m_information) return;
    const bool isKnown = IsInSight();
    m_information->object().SetActive(isKnown);
    if (!isKnown) return;
    const int now = m_building->GetDataTables()->GetCurrentTimeStamp();
    // Once the end date has passed the difference is 0 or less, and the gauge shows the strength
    // again.
    m_information->SetGauge(m_building->CurrentHP(), m_building->MaxHP(),
                            m_building->repairing() ? m_building->repair_end_date() - now : 0);
}
