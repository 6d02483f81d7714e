// What the world map shows anew after a battle or a search: instances, battle fields, towns won and lost.
#include "core/coordinate_system.h"
#include "core/prefabs_lib.h"
#include "core/sprites_lib.h"
#include "core/zorvik_load_indicator.h"
#include "data/permanent_data.h"
#include "data/tables/battle_fields.h"
#include "data/tables/instances.h"
#include "engine/sound.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_battle_fields.h"
#include "player/user_instances.h"
#include "player/user_towns.h"
#include "pvp/history/panel_history.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/event_place.h"
#include "world/map/world_map_controller.h"
#include "world/map/world_map_instance.h"
#include "world/menu/panel_world_map_main.h"

// ---- Instances

void WorldMapController::ShowInstance(bool willFocusTown) { StartRoutine(CheckInstances(willFocusTown)); }
void WorldMapController::ShowInstanceResult(bool willFocusTown, bool waitWorldMapUIActive) {
    StartRoutine(UpdateInstances(willFocusTown, waitWorldMapUIActive));
}

// Whatever becomes of the request, the map goes on to show what is known.
engine::Routine WorldMapController::CheckInstances(bool willFocusTown) {
    UserInstances& instances = *MyUserData::instance().instances;
    co_await instances.CheckInstances(instances.GetIDsOnWorldMap());
    PanelWorldMapMain::CheckInstanceButtonLimitTag();
    co_await UpdateInstances(willFocusTown, true);
}

engine::Routine WorldMapController::UpdateInstances(bool /*willFocusTown*/, bool waitWorldMapUIActive) {
    const UserInstances& instances = *MyUserData::instance().instances;
    bool isChanged = false;
    for (const auto& instance : instances.GetWorldmapActiveUserInstances()) {
        isChanged = true;
        WorldMapInstance::Allocate(*instance, false);
        co_await engine::EndOfFrame();  // one a frame: there may be many
    }
    for (const auto& instance : instances.GetWorldmapRemovedUserInstances()) {
        isChanged = true;
        WorldMapInstance::Deallocate(*instance);
    }
    for (const auto& instance : instances.GetWorldmapNewUserInstances()) {
        isChanged = true;
        WorldMapInstance::Allocate(*instance, true);
    }
    if (isChanged && UIComponents::instance().IsExist("PanelHistory")) PanelHistory::Refresh();
    if (waitWorldMapUIActive) co_await engine::Until(PanelWorldMapMain::GetActive);
    if (PanelWorldMapMain::GetActive()) AutoShowHistoryPanel();
}

// ---- Battle fields

void WorldMapController::AllocateBattleField() {
    for (const BattleField& field : PermanentData::instance().battleFields) {
        engine::Object* const marker = Util::InstantiateOn(PrefabsLib::worldMapInstance(), m_battleFields);
        if (!marker) return;
        if (engine::Object* const old = GetTownObj(field.id)) old->DestroyNow();
        m_id2TownObj[field.id] = marker;
        marker->SetName(std::to_string(field.id));
        marker->SetActive(Util::IsPlayBattleField());
        const engine::Vec2 pixel{static_cast<float>(field.position_X), static_cast<float>(field.position_Y)};
        marker->SetPosition(Util::GetScreenPosByPixelPos(pixel, marker->position().z));
        EventPlace::Show(*marker, field.name, field.prefab, {this, [this, id = field.id] {
                                                                 if (const auto* const place = GetTownObj(id))
                                                                     ClickBattleField(*place, id, true);
                                                             }});
    }
}

void WorldMapController::ShowBattleField() { StartRoutine(RefreshBattleFields()); }

engine::Routine WorldMapController::RefreshBattleFields() {
    const std::string owned = MyUserData::instance().battleFields->SerializeToInfo();
    const Reply reply =
        co_await HttpRequest::SendAndWait("/battleField/getBattleFieldInfos", {{"ownedInfo", owned}});
    if (!reply.success() || !m_battleFields) co_return;
    for (int i = 0; i < m_battleFields->childCount(); ++i)
        m_battleFields->Child(i)->SetActive(Util::IsPlayBattleField());
    if (const BattleField* const shown = PanelAreaInfo::battleField())
        PanelAreaInfo::ShowBattleField(shown->id);
    NOT_BUILT("who holds battle fields, on the world map");
}

// ---- What the last battle has changed

engine::Routine WorldMapController::ShowBattleResult(int townId, int instId) {
    co_await engine::While([] {
        return UIComponents::instance().IsActiveInHierarchy("DailyGift") || PendingEffectManager::IsOn();
    });
    if (townId > 0) StartRoutine(ShowSiegeWinEffect(townId));
    const auto& boss = (*MyUserData::instance().instances)[instId];
    if (boss && boss->instData->type == bossInstance && !WorldMapInstance::Find(instId))
        WorldMapInstance::Allocate(*boss, false);
    ShowTownLostEffect();
}

engine::Routine WorldMapController::ShowSiegeWinEffect(int townId) {
    m_didShowConcqueredEffect = true;
    const engine::Ref marker = GetTownObj(townId);
    co_await engine::While([] { return ZorvikLoadIndicator::instance().isLoading(); });
    if (marker) Util::InstantiateOn(PrefabsLib::townOccupyEffect(), marker, {.preserveLocalPosition = true});
}

void WorldMapController::ShowTownLostEffect() {
    const UserTowns::LostTowns towns = MyUserData::instance().towns->GetLostTowns();
    bool isHeard = false;  // one of the new ones is enough
    for (const int townId : towns.lost) {
        engine::Object* const marker = GetTownObj(townId);
        if (!marker) continue;
        const bool isNew = std::ranges::count(towns.newly, townId) > 0;
        if (isNew) UpdateTownObj(marker, townId);
        ShowAttackMark(*marker, false);
        if (marker->Find("Fx_TownLost")) continue;
        engine::Object* const effect =
            Util::InstantiateOn(PrefabsLib::townLostEffect(), marker, {.preserveLocalPosition = true});
        auto* const sound = effect ? effect->GetInChildren<engine::AudioSource>() : nullptr;
        if (sound) sound->SetEnabled(isNew && !std::exchange(isHeard, true));
    }
}
