/*
 * Ties the war's tables, the tile map, the camera and the player's input together while the scene
 * lives. OnStarted builds m_field on the tables and subscribes to answers, pings and the world's
 * news; without tables it stops early and Field() stays empty. In each late update m_field first
 * drops selections that were lost, and then the map is refreshed. Orders leave through Manager
 * under a number, and OnResponse brings the outcome by that number to m_field and to routines that
 * wait in Await.
 */
#include "guildwar/battlefield/battle_field_controller.h"

#include "battle/hud/popup_finish.h"
#include "core/looks/bgm_player.h"
#include "core/looks/sounds_lib.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/guild_war.h"
#include "engine/widgets/toggle.h"
#include "guild/guild_manager.h"
#include "guildwar/backend/manager.h"
#include "guildwar/battlefield/battle_field_camera_controller.h"
#include "guildwar/hud/popup_siege_weapon_create.h"
#include "guildwar/lobby/season.h"
#include "guildwar/render/battle_field_tile_map.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"

COMPONENT(GuildWarBattleFieldController)

using namespace GuildWar;
using engine::Vec2;

namespace {

GuildWarBattleFieldCameraController* Camera() { return GuildWarBattleFieldCameraController::instance(); }

// Answers null when no popup could be made; the callers then take it as if the player had
// declined.
PanelPopup2Buttons* Ask(const char* title, LocalizedText question, const char* yes) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetTitle(title);
    popup->SetLabel4(std::move(question));
    popup->SetYes(yes);
    popup->SetCancel("취소");
    popup->ShowPanel();
    return popup;
}

}  // namespace

void GuildWarBattleFieldController::Describe(engine::ComponentClass& type) {
    type.Field("tileMap", &GuildWarBattleFieldController::m_tileMap);
    type.Operation("Leave", &GuildWarBattleFieldController::OnClickBack);
    type.Operation("ShowNames", &GuildWarBattleFieldController::OnCorpsDetailToggleChange);
}

GuildWarBattleFieldManager* GuildWarBattleFieldController::Field() {
    // m_field was built on the war's tables, so it is handed out only while they exist.
    return ms_instance && WarTables() ? ms_instance->m_field.get() : nullptr;
}

// ---- Entering and leaving a war

void GuildWarBattleFieldController::OnStarted() {
    BGMPlayer::instance().Play(SoundsLib::GetAudioClip("BGM/Track28"), true);
    DataTables* const tables = WarTables();
    if (!tables || !tables->worldData()) return;
    const UserKey me(GuildManager::myGuildId(), Mine().info->uid);
    // The field must exist before the map's clicks are bound, since their handler uses it without
    // a check.
    m_field = std::make_unique<GuildWarBattleFieldManager>(*tables, me);
    tables->clientVisionData.SetClientVisionGuildId(me.guild_id());
    m_tileMap->RenderingDataInit(*tables, Manager::instance().world().map);
    m_tileMap->OnClicked().Add({this, [this](TileKey tile) { m_field->TrySelectTile(tile); }});
    if (Camera()) Camera()->Init(m_tileMap->mapInfo().Size());
    MoveCameraInitPos();

    // Funds that were supplied since the player joined.
    const UserTradingPostData* const post = tables->myUser() ? tables->myUser()->tradingPost : nullptr;
    if (post && post->get_gold() != MyGuildWar::season().myUser.gold)
        Manager::instance().RequestRefreshTrandingPost();

    Manager::instance().onResponse.Add({this, &GuildWarBattleFieldController::OnResponse});
    Manager::instance().onShutOut.Add({this, &GuildWarBattleFieldController::OnShutOut});
    tables->onDirectionPing.Add({this, &GuildWarBattleFieldController::OnDirectionPing});
    tables->worldData()->onUpdate.Add({this, [this](WorldData&) { UpdateWorldStatus(); }});
    // The event tells only of later updates. This first look shows the result at once when the war
    // is already over as the scene starts.
    UpdateWorldStatus();
}

void GuildWarBattleFieldController::OnDestroyed() {
    // The field goes first, because it works on the tables of the war that is being left.
    m_field.reset();
    Manager::OnLogout();
}

engine::Routine GuildWarBattleFieldController::Leave() {
    auto* const question =
        Ask("알림",
            "해당 전장에서 나가시겠습니까?\n생성한 군단이 있다면 그대로 유지되며\n재입장 시 "
            "이어서 공성 전투를 진행합니다.",
            "확인");
    // Only the scene is changed here; the war itself is left in OnDestroyed.
    if (question && co_await WaitForYes(question)) GoToWorldMap();
}
void GuildWarBattleFieldController::GoToWorldMap() { ZorvikLoadIndicator::instance().LoadScene("WorldMap"); }

void GuildWarBattleFieldController::OnShutOut(const std::string& why) {
    // The flag is shared with UpdateWorldStatus: whichever of the two comes first speaks to the
    // player, and the other stays silent.
    if (!std::exchange(m_popupFinished, true))
        PanelPopup1BtnConfirm::ShowPopup("알림", why,
                                         {.onConfirm = {this, &GuildWarBattleFieldController::GoToWorldMap}});
}

void GuildWarBattleFieldController::OnCorpsDetailToggleChange() {
    if (const auto* const toggle = engine::Toggle::current()) CorpsToggleValue = toggle->value();
}

void GuildWarBattleFieldController::UpdateWorldStatus() {
    const WorldData& world = *WarTables()->worldData();
    const auto status = EGuildWarWorldStatus{world.status()};
    const bool hasEnded = status == EGuildWarWorldStatus::End || status == EGuildWarWorldStatus::Close;
    // The flag is touched only once the war has ended, thanks to the short circuit. Swapping the
    // two conditions would set it on the first update of a running war, and the result would never
    // be shown.
    if (!hasEnded || std::exchange(m_popupFinished, true)) return;
    engine::Object* const panel = UIComponents::instance().Item("VictoryPanel");
    if (auto* const finish = panel ? panel->Get<PopupFinish>() : nullptr)
        finish->ShowFinishPanel(world.victory_guild_id() == GuildManager::myGuildId());
}

void GuildWarBattleFieldController::OnLateUpdate() {
    if (!Field()) return;
    m_field->UpdateSelectState();
    m_tileMap->UpdateDatas();
}

// ---- The camera

void GuildWarBattleFieldController::MoveCamera(TileKey tile) {
    constexpr float time = 0.2f;
    if (Camera()) Camera()->MoveCamera(m_tileMap->mapInfo().GetHexTileWorldPosition(tile), time);
}

// The camera begins at the player's corps. Without one, it shows a place where the guild can raise corps.
void GuildWarBattleFieldController::MoveCameraInitPos() {
    const DataTables& tables = *WarTables();
    // Entries of userCorps can be without a corps; they are passed over, and the first one that
    // has a corps decides.
    if (const GuildWar::UserData* const me = tables.myUser())
        for (const UserCorpsData& command : me->userCorps)
            if (command.corps) return MoveCamera(command.corps->GridPos());
    const BuildingData* const home = tables.myGuild() ? GetMyGuildBuilding(*tables.myGuild()) : nullptr;
    if (home) MoveCamera(home->GridPos());
}

void GuildWarBattleFieldController::OnMinimapClicked(Vec2 place) {
    if (!Field() || !Camera()) return;
    const GuildWarMapInfo& land = m_tileMap->mapInfo();
    const engine::Rect area = land.GetHexTileWorldPositionRange();
    // The sides of the minimap at -1 and 1 fall on the edges of the area. With a center of (0, 0)
    // and a size of 40 by 20, the place (0.5, -1) becomes (10, -10).
    const Vec2 there = area.center() + place * area.size() / 2;
    // Without a ping to set, a click moves the camera. With one, the click counts as a tap on the
    // tile there and the camera stays.
    if (!m_field->GetTargetPing()) return Camera()->MoveCamera(there, 0.2f);
    // This tile may lie beside the land, whose rim is jagged.
    const TileKey tile = land.GetHexTilePosByWorldPosition(there);
    // On a land of 30 columns, an x of -1 becomes 0 and an x of 30 becomes 29, so a click at the
    // rim still hits a tile.
    m_field->TrySelectTile(
        {std::clamp(tile.x, 0, land.TileXCount - 1), std::clamp(tile.y, 0, land.TileYCount - 1)});
}
void GuildWarBattleFieldController::OnMinimapDragging(Vec2 place) {
    // A drag does nothing while a ping waits for its tile, which OnMinimapClicked chooses.
    if (!Field() || !Camera() || m_field->GetTargetPing()) return;
    const engine::Rect area = m_tileMap->mapInfo().GetHexTileWorldPositionRange();
    Camera()->MoveCamera(area.center() + place * area.size() / 2);
}

void GuildWarBattleFieldController::OnDirectionPing(const DirectionPing& ping) {
    // Pings of other guilds and pings whose id has no row in the table are dropped, before the map
    // or a panel hears of them.
    const GuildWarPing* const row = Rows<GuildWarPing>()[ping.ping_id()];
    if (!row || ping.guild_id() != GuildManager::myGuildId()) return;
    const TileKey tile(ping.pos_x(), ping.pos_y());
    m_tileMap->AddPing(*row, tile);
    onPing.Raise(*row, tile);
}

// ---- New corps

void GuildWarBattleFieldController::ShowCreateCorpsPosition(
    const GuildWarBattleFieldManager::NewCorps& corps) {
    if (!Field()) return;
    // The places of an earlier call are dropped. If the guild has none now, StartCreateCorps
    // leaves the state as it was and the camera doesn't move either.
    m_createPlaces.clear();
    for (const BuildingData* const building : GetCreateCorpsPosition(*WarTables(), GuildManager::myGuildId()))
        m_createPlaces.push_back(building->GridPos());
    m_field->StartCreateCorps(corps);
    ShowNextCreatePosition();
}
void GuildWarBattleFieldController::ShowNextCreatePosition() {
    if (m_createPlaces.empty()) return;
    MoveCamera(m_createPlaces.front());
    // The place just shown goes to the end. With A, B, C the camera shows A and the list becomes
    // B, C, A, so the next call shows B, and after C it begins again with A.
    std::ranges::rotate(m_createPlaces, m_createPlaces.begin() + 1);
}

// ---- Orders

void GuildWarBattleFieldController::OnResponse(int requestIndex, const std::string& refusal) {
    constexpr float toRead = 2;
    if (m_field) m_field->OnResponse(requestIndex);
    // Only numbers that a routine waits for have an entry. Looking them up with find keeps the
    // answers to other orders from piling up in the map.
    if (const auto awaited = m_answers.find(requestIndex); awaited != m_answers.end())
        awaited->second = refusal.empty();
    // An empty refusal means success. Once the player has been told that the war is over, refusals
    // are no longer shown.
    if (!refusal.empty() && !m_popupFinished) PanelPopupCenterText::Show(refusal, toRead);
}

engine::RoutineOf<bool> GuildWarBattleFieldController::Await(int requestIndex) {
    // A negative number means that no order went out, so there is no answer to wait for.
    if (requestIndex < 0) co_return false;
    // This creates the empty entry that OnResponse fills. It must be there before the answer
    // arrives, or the answer is passed over and the loop below never ends.
    m_answers[requestIndex];
    while (!m_answers[requestIndex]) co_await engine::NextFrame();
    co_return *m_answers.extract(requestIndex).mapped();
}

void GuildWarBattleFieldController::StartCorpsCustomFunction(ECorpsCustomActionType type, int key) {
    constexpr float toRead = 2;
    const CorpsData* const corps = Field() ? m_field->GetSelectedMyCorps() : nullptr;
    if (!corps) return;
    // Moving only starts the choice of a tile, so it comes before the checks of the cooldown.
    if (type == ECorpsCustomActionType::Move) return m_field->StartCorpsMove();
    // A corps without a tile, or a tile without a type, counts as unsuitable ground too.
    if (type == ECorpsCustomActionType::MountSiegeWeapon &&
        !(corps->tile && corps->tile->p_tileType && corps->tile->p_tileType->canSetSiegeWeapon))
        return PanelPopupCenterText::Show("사용할 수 없는 지형입니다.", toRead);
    const auto resource = corps->CalculateCustomActionCooltime(type, key);
    if (!resource) return;
    const int now = WarTables()->GetCurrentTimeStamp();
    // An action that is available has no end of its own, so only the cooldown of the whole corps
    // counts. In milliseconds, with now at 10000, globalCoolTime at 12000 and cooldown_time at
    // 15000, the player reads 5 seconds if the action is unavailable and 2 if it is available. The
    // division drops the rest: 2900 reads as 2.
    const std::int64_t ownEnd = resource->available ? 0 : resource->cooldown_time;
    const std::int64_t end = std::max<std::int64_t>(corps->globalCoolTime, ownEnd);
    if (!resource->available || now < corps->globalCoolTime)
        return PanelPopupCenterText::Show({"군단이 전투 중입니다. (남은 시간 {0}초)", (end - now) / 1000},
                                          toRead);
    // Aiming ends even if input turns out to be blocked and nothing is started. A corps that was
    // aiming is selected again, and the routines below read that selection first.
    m_field->CancelTargeting();
    if (m_field->IsBlockInput()) return;
    if (type == ECorpsCustomActionType::Dismiss) StartRoutine(Dismiss());
    if (type == ECorpsCustomActionType::MountSiegeWeapon) StartRoutine(MountSiegeWeapon());
    if (type == ECorpsCustomActionType::DismountSiegeWeapon) StartRoutine(DismountSiegeWeapon());
}

// The corps may fall, or another one be selected, before the player answers.
engine::Routine GuildWarBattleFieldController::Dismiss() {
    // The id is kept over the wait instead of the pointer, because the data behind the pointer may
    // be gone when the player answers.
    const int corpsId = m_field->GetSelectedMyCorps()->corps_id();
    auto* const question =
        Ask("군단 해산",
            {"군단을 해산 하시겠습니까?\n군단 해산 시 다시 군단을 생성하기 위하여\n{0} 초의 대기 시간이 "
             "필요합니다",
             GetPermanentDataGuildWarConst(EGuildWarConstantsId::corpsRegenerationCoolTime)},
            "해산");
    // Field() is asked again after the wait, since the war may have gone in the meantime.
    if (!question || !co_await WaitForYes(question) || !Field()) co_return;
    const CorpsData* const corps = m_field->GetSelectedMyCorps();
    // Await of m_field only notes the number as unanswered and returns, unlike the Await of this
    // class.
    if (corps && corps->corps_id() == corpsId)
        m_field->Await(Manager::instance().RequestCorpsDismiss(corpsId));
}
engine::Routine GuildWarBattleFieldController::MountSiegeWeapon() {
    const int corpsId = m_field->GetSelectedMyCorps()->corps_id();
    std::optional<int> chosen;
    // The callback writes into a variable of this routine, which stays alive while the loop below
    // waits for the choice.
    UIGuildWarPopupSiegeWeaponCreate::Show({this, [&chosen](int weapon) { chosen = weapon; }});
    while (!chosen) co_await engine::NextFrame();
    const CorpsData* const corps = Field() ? m_field->GetSelectedMyCorps() : nullptr;
    // A choice of 0 or less orders nothing, and neither does a choice made after another corps was
    // selected.
    if (*chosen > 0 && corps && corps->corps_id() == corpsId)
        m_field->Await(Manager::instance().RequestMountSiegeWeapon(*corps, *chosen));
}
engine::Routine GuildWarBattleFieldController::DismountSiegeWeapon() {
    auto* const question = Ask("알림", "공성 병기 사용을 해제합니다.", "확인");
    if (!question || !co_await WaitForYes(question) || !Field()) co_return;
    const CorpsData* const corps = m_field->GetSelectedMyCorps();
    // The weapon is read only after the answer, so one that was lost during the question leads to
    // no order.
    if (corps && corps->siegeWeapon)
        m_field->Await(
            Manager::instance().RequestDismountSiegeWeapon(*corps, corps->siegeWeapon->p_siege_weapon()));
}
