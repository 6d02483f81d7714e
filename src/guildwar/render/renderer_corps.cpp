/*
 * Moves, dresses and animates a corps on the field from its data. After RenderringInit,
 * RenderingUpdate runs each frame: it settles first whether the corps is seen, then updates place,
 * look and sign and shows what has changed. The last place, level, look and size are kept to tell
 * changes from repeats, and place and level are reset when the corps comes into sight.
 */
#include "guildwar/render/renderer_corps.h"

#include "engine/drawing/text.h"
#include "engine/objects/tween.h"
#include "guildwar/battlefield/battle_field_controller.h"

COMPONENT(GuildWarRendererCorps)

using namespace GuildWar;

void GuildWarRendererCorps::Describe(engine::ComponentClass& type) {
    GuildWarRendererObject::Describe(type);
    type.Field("portrate", &GuildWarRendererCorps::m_portrate);
}

void GuildWarRendererCorps::RenderringInit(CorpsData& corps, const GuildWarMapInfo& mapInfo) {
    m_corps = corps.shared_from_this();
    m_mapInfo = mapInfo;
    // A negative place means "not placed yet": UpdateTransform then sets the corps on its tile
    // instead of sliding it there.
    m_place = {-1, -1};
    m_level = corps.level();
    SetPicture(m_portrate);
    if (m_information) m_information->SetName(text::AsWritten(corps.nationName()));
    // Switched off first, so that UpdateVisible finds a change if the corps is in sight and fills
    // in everything.
    object().SetActive(false);
    UpdateVisible();
    constexpr int fresh = 1000;  // milliseconds
    // A corps made 400 ms ago gets the effect; one that has stood for a second or more appears
    // without it.
    if (IsSeen() && corps.GetDataTables()->GetCurrentTimeStamp() - corps.create_date() < fresh)
        ShowGuildWarEffect("FX_CorpsSpawn", object(), IsMine());
}

bool GuildWarRendererCorps::IsMine() const { return IsMyEffect(m_corps->user_id(), 0); }

const char* GuildWarRendererCorps::Clip(std::string_view action) const {
    const auto facing = HexDirection{m_corps->forward_direction()};
    const bool isAway = facing == HexDirection::LEFTUP || facing == HexDirection::RIGHTUP;
    // An action other than "Attack" gives the ready clip. Plain LEFT and RIGHT count as seen from
    // the front.
    if (action == "Attack") return isAway ? "Attack_B" : "Attack_F";
    return isAway ? "Ready_B" : "Ready_F";
}

void GuildWarRendererCorps::Attack() {
    if (IsSeen()) PlayOnce(Clip("Attack"));
}

bool GuildWarRendererCorps::RenderingUpdate() {
    const DataTables* const tables = m_corps->GetDataTables();
    if (!tables) {
        // The effect hangs on the parent, at the corps' place, so that it doesn't depend on the
        // corps' own object.
        if (IsSeen() && object().parent())
            ShowGuildWarEffect("Fx_Corps_Death", *object().parent(), IsMine(), object().localPosition().xy());
        return false;
    }
    UpdateVisible();
    if (!IsSeen()) return true;
    UpdateTransform();
    UpdateLook();
    UpdateInformation();
    ShowPassiveDamages(m_corps->passiveDamages, *tables, m_corps->MaxMilitaryPower(), IsMine());
    // The new level is stored as it is compared, so each change shows the effect once.
    if (const int level = m_corps->level(); std::exchange(m_level, level) != level)
        ShowGuildWarEffect("Fx_CorpsLevelUp", object(), IsMine());
    const bool isPoisoned = m_corps->isCorpsPassiveActive(EPassiveId::PercentPoisonDamage);
    if (isPoisoned && !m_poison) m_poison = ShowLastingEffect("Fx_CorpsCondition_Poison", object());
    if (!isPoisoned) DisposeGuildWarEffect(std::exchange(m_poison, nullptr));
    return true;
}

// Events out of sight aren't shown later.
void GuildWarRendererCorps::UpdateVisible() {
    const bool isInSight = m_corps->isInGuildSight() && m_corps->isInCameraSight();
    if (isInSight == IsSeen()) return;
    object().SetActive(isInSight);
    // Out of sight RenderingUpdate returns before it looks at the poison, so the effect has to be
    // handed back here.
    if (!isInSight) return DisposeGuildWarEffect(std::exchange(m_poison, nullptr));
    // Forgetting the old tile keeps the corps from sliding across the land it crossed unseen. The
    // level is taken over silently for the same reason.
    m_place = {-1, -1};
    m_level = m_corps->level();
    UpdateTransform();
    UpdateLook();
    UpdateInformation();
}

void GuildWarRendererCorps::UpdateTransform() {
    constexpr float stepTime = 0.4f;
    const TileKey place = m_corps->GridPos(), before = std::exchange(m_place, place);
    if (place != before) {
        const engine::Vec2 to = m_mapInfo.GetHexTileWorldPosition(place);
        // A slide still under way is stopped, or two would pull the corps to different tiles.
        engine::Tween::Stop({object(), "moveTo"});
        if (before.x < 0) {
            object().SetPosition(to);
        } else {
            engine::Tween::MoveTo(object(), to, {.time = stepTime, .easeType = engine::EaseType::linear});
            ShowGuildWarEffect(m_corps->IsWater() ? "FX_Corps_MoveDust_Water" : "FX_Corps_MoveDust", object(),
                               IsMine());
        }
        SetRow(place.y, 1);
    }
    using enum HexDirection;
    const auto facing = HexDirection{m_corps->forward_direction()};
    const bool isRight = facing == RIGHT || facing == RIGHTDOWN || facing == RIGHTUP;
    // The pictures look to the left; a negative width mirrors them for the three directions to the
    // right.
    if (m_portrate) m_portrate->SetLocalScale({isRight ? -1.0f : 1.0f, 1});
    // Asked for each frame in sight, which also brings the ready clip back after an attack has
    // ended.
    SetDefaultClip(Clip("Ready"));
}

void GuildWarRendererCorps::UpdateLook() {
    const std::string_view look = m_corps->GetPrefabPrefix();
    const int size = GetCorpsSizeGrade(m_corps->CurrentMilitaryPower(), m_corps->IsSiegeWeapon());
    // Colours can change while look and size stay, so they come before the early return.
    SetColors(m_corps->GetGuildColors());
    if (look == m_look && size == m_size) return;
    m_look = look;
    m_size = size;
    SetLook(LookOfCorps(look, size));
}

void GuildWarRendererCorps::UpdateInformation() {
    if (!m_information) return;
    const auto* const field = GuildWarBattleFieldController::Field();
    m_information->isBuilding = m_corps->IsSiegeWeapon();
    // The selected corps keeps its name from further away; others show theirs only from near.
    m_information->isNamedFromFurther = field && field->GetSelectedCorps() == m_corps.get();
    m_information->SetGauge(m_corps->CurrentMilitaryPower(), m_corps->MaxMilitaryPower());
    m_information->PassiveMarkerSetActive(m_corps->GetCorpsPassiveMarkerTypes());
}
