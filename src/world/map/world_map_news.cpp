// News on the world map after a battle or a search: instances, battle fields, towns won and lost.
#include "core/guarded.h"
#include "core/looks/prefabs_lib.h"
#include "core/of_player.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_fields.h"
#include "data/tables/instances.h"
#include "engine/device/sound.h"
#include "net/http_request.h"
#include "net/statistics.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "pvp/history/panel_history.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/battle_field_icon.h"
#include "world/map/world_map_controller.h"
#include "world/map/world_map_instance.h"
#include "world/menu/panel_world_map_main.h"
#include "world/nation/popup_riot_occurred.h"

// ---- Instances

void WorldMapController::ShowInstance(bool willFocusTown) { StartRoutine(CheckInstances(willFocusTown)); }
void WorldMapController::ShowInstanceResult(bool willFocusTown, bool waitWorldMapUIActive) {
    StartRoutine(UpdateInstances(willFocusTown, waitWorldMapUIActive));
}

// The request names the instances that the map already knows, so the server can answer with regard
// to them. It is a routine of its own so that CheckInstances can run it under a guard.
static engine::Routine AskForInstances() {
    UserInstances& instances = *Mine().instances;
    co_await instances.CheckInstances(instances.GetIDsOnWorldMap());
}

// The map goes on to show the known instances even when the request fails or its reply can't be read.
engine::Routine WorldMapController::CheckInstances(bool willFocusTown) {
    // UpdateInstances below works on the player's records and not on the reply itself, so it has
    // something to show whether or not this step succeeded.
    co_await Guarded("the instances' news", AskForInstances());
    PanelWorldMapMain::CheckInstanceButtonLimitTag();
    co_await UpdateInstances(willFocusTown, true);
}

// Brings the markers in line with the player's records: first the active instances, then the
// removed ones, then the new ones. Only the last group is allocated as new.
engine::Routine WorldMapController::UpdateInstances(bool /*willFocusTown*/, bool waitWorldMapUIActive) {
    const UserInstances& instances = *Mine().instances;
    bool isChanged = false;
    // An instance in one of the three lists is enough to count as a change, even if its marker is
    // on the map already. With three empty lists the alarms and the history panel are left alone.
    for (const auto& instance : instances.GetWorldmapActiveUserInstances()) {
        isChanged = true;
        WorldMapInstance::Allocate(*instance, false);
        co_await engine::EndOfFrame();  // only one marker is made in a frame: there may be many
    }
    for (const auto& instance : instances.GetWorldmapRemovedUserInstances()) {
        isChanged = true;
        WorldMapInstance::Deallocate(*instance);
    }
    for (const auto& instance : instances.GetWorldmapNewUserInstances()) {
        isChanged = true;
        WorldMapInstance::Allocate(*instance, true);
    }
    // This comes after the loops, when the instances have been allocated or closed. True says that
    // the server's word is in, unlike the early call in OpenRegion.
    WorldMapInstance::CoverTowns(true);
    if (isChanged) PanelWorldMapMain::UpdateAlarms();
    if (isChanged && UIComponents::instance().IsExist("PanelHistory")) PanelHistory::Refresh();
    // With waitWorldMapUIActive the routine stays here until the menu is up, so the check below
    // passes. Without it, the history panel opens only if the menu happens to be active at this
    // moment.
    if (waitWorldMapUIActive) co_await engine::Until(PanelWorldMapMain::GetActive);
    if (PanelWorldMapMain::GetActive()) AutoShowHistoryPanel();
}

// ---- Battle fields

void WorldMapController::AllocateBattleField() {
    for (const BattleField& field : Rows<BattleField>()) {
        auto* const marker = Util::InstantiateOn(PrefabsLib::worldMapInstance(), m_battleFields);
        if (!marker) return;
        // Battle fields share m_id2TownObj with the towns, so their ids must not meet: a field
        // with a town's id would destroy that town's marker here. The old marker has to go before
        // its entry is overwritten, or nothing would lead to it any more.
        if (engine::Object* const old = GetTownObj(field.id)) old->DestroyNow();
        m_id2TownObj[field.id] = marker;
        // Markers are made even while battle fields aren't played. They only stay hidden, and
        // RefreshBattleFields sets their visibility again later.
        marker->SetActive(Util::IsPlayBattleField());
        marker->GetOrAdd<BattleFieldIcon>()->SetPermanentDataId(field.id);
    }
}

void WorldMapController::ShowBattleField() { StartRoutine(RefreshBattleFields()); }

engine::Routine WorldMapController::RefreshBattleFields() {
    const std::string owned = Mine().battleFields->SerializeToInfo();
    const Reply reply =
        co_await HttpRequest::SendAndWait("/battleField/getBattleFieldInfos", {{"ownedInfo", owned}});
    // The parent of the markers is tested after the wait, because the map may have been closed
    // before the reply came.
    if (!reply.success() || !m_battleFields) co_return;
    // Hidden icons must be reached too, since the SetActive below is what brings them back.
    for (auto* const icon : m_battleFields->GetAllInChildren<BattleFieldIcon>(true)) {
        icon->object().SetActive(Util::IsPlayBattleField());
        icon->UpdateUI();
    }
    m_battleFields->GetOrAdd<BattleFieldRefreshIcons>()->Init();
    // A panel that is open on a battle field is shown again for the same field, to take up the
    // fresh data.
    if (const BattleField* const shown = PanelAreaInfo::battleField())
        PanelAreaInfo::ShowBattleField(shown->id);
}

// ---- What the last battle has changed

engine::Routine WorldMapController::ShowBattleResult(int townId, int instId) {
    co_await engine::While([] {
        return UIComponents::instance().IsActiveInHierarchy("DailyGift") || PendingEffectManager::IsOn();
    });
    // The effect runs as a routine of its own, so the boss and the lost towns below don't wait for
    // it. A townId of 0 or less means that there is no won town to show.
    if (townId > 0) StartRoutine(ShowSiegeWinEffect(townId));
    const auto& boss = (*Mine().instances)[instId];
    // The search for a marker keeps a boss that is already on the map from being allocated twice.
    if (boss && boss->instData->type == Instance::boss && !WorldMapInstance::Find(instId))
        WorldMapInstance::Allocate(*boss, false);
    ShowTownLostEffect();
}

engine::Routine WorldMapController::ShowSiegeWinEffect(int townId) {
    m_didShowConcqueredEffect = true;
    // The marker is held by a Ref because AllocateTown may destroy and replace it during the wait.
    // The effect is then left out.
    const engine::Ref marker = GetTownObj(townId);
    co_await engine::While([] { return ZorvikLoadIndicator::instance().isLoading(); });
    if (marker) Util::InstantiateOn(PrefabsLib::townOccupyEffect(), marker, {.preserveLocalPosition = true});
}

void WorldMapController::ShowTownLostEffect() {
    const UserTowns::LostTowns towns = Mine().towns->GetLostTowns();
    std::vector<int> rebels;
    for (const auto& town : *Mine().towns)
        if (town->riotOccured) rebels.push_back(town->id);
    // The statistics get the full list of rebels, so this must come before the known ones are
    // erased.
    Statistics::TrackEnterWorldmap(towns.lost, rebels);
    static OfPlayer<std::vector<int>> told;
    // Keeps the present list and takes out the previous one, so only fresh riots are announced.
    // With 3 and 5 before and 5 and 8 now, the popup gets 8, and 5 and 8 are kept. Town 3 has
    // dropped out, so a later riot there is announced again.
    const std::vector<int> before = std::exchange(*told, rebels);
    std::erase_if(rebels, [&](int town) { return std::ranges::count(before, town) > 0; });
    PopupRiotOccurred::Show(rebels);
    bool isHeard = false;  // the sound plays for only one of the lost towns
    for (const int townId : towns.lost) {
        engine::Object* const marker = GetTownObj(townId);
        if (!marker) continue;
        const bool isNew = std::ranges::count(towns.newly, townId) > 0;
        if (isNew) UpdateTownObj(marker, townId);
        // Must follow UpdateTownObj, which may put the attack mark on a lost town at the border.
        // This takes it off again.
        ShowAttackMark(*marker, false);
        // The effect stays on the marker between calls, so a town that has it already doesn't get
        // a second one.
        if (marker->Find("Fx_TownLost")) continue;
        engine::Object* const effect =
            Util::InstantiateOn(PrefabsLib::townLostEffect(), marker, {.preserveLocalPosition = true});
        auto* const sound = effect ? effect->GetInChildren<engine::AudioSource>() : nullptr;
        // For an older loss the test stops at isNew and leaves isHeard false. The first new loss
        // finds false and sounds, and the next new one finds true and stays silent.
        if (sound) sound->SetEnabled(isNew && !std::exchange(isHeard, true));
    }
}
