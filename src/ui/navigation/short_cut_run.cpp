/*
 * Carries out the moves of shortcuts one after another, across changes of scene. OnUpdate looks at
 * the first step in the queue and waits until scene and map are ready for it; Take then loads a
 * scene, opens a panel, goes to a place, opens the store or lets the player choose a hero. Panels
 * and places have a table each, which Go searches by type. If a target can't be reached, some of
 * them offer the way to the world map instead.
 */
#include "ui/navigation/short_cut_run.h"

#include "battle/deck/battle_deck.h"
#include "commerce/boxes/panel_popup_box_shop.h"
#include "commerce/events/panel_custom_events.h"
#include "commerce/shop/panel_popup_cash_shop.h"
#include "commerce/store/panel_exchange_store.h"
#include "commerce/store/panel_store.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/format.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/towns.h"
#include "engine/application.h"
#include "engine/files/resources.h"
#include "heroes/growth/level_ticket.h"
#include "heroes/lineage/unit_tree_ui.h"
#include "heroes/relations/popup_relation_book.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "modes/instances/panel_instance_lobby.h"
#include "modes/raids/raid_lobby.h"
#include "player/land/user_battle_fields.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "pvp/history/panel_history.h"
#include "script/event_scenario.h"
#include "social/missions/panel_daily_common_mission.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/nation/panel_nation.h"
#include "world/nation/popularity.h"
#include "world/recon/panel_sham_battle.h"
#include "world/storybook/storybook_select_popup.h"

COMPONENT(ShortCutRun)

using enum EnumData::ShortCutType;
using EnumData::ShortCutType;

namespace {

// ---- Scenes

constexpr std::pair<ShortCutType, const char*> scenes[] = {{SCENE_STAGE, "StageSelect"},
                                                           {SCENE_WORLDMAP, "WorldMap"},
                                                           {SHOW_GUILD_LOBBY, "WorldMap"},
                                                           {SHOW_GUILD_SHOP, "WorldMap"},
                                                           {SCENE_ANNIHILATIONWAR, "AnnihilationWar"},
                                                           {SCENE_THOUSAND, "ThousandBattle"},
                                                           {SHOW_INSTANCE_NORMAL, "Instance"},
                                                           {SHOW_INSTANCE_SPECIAL, "Instance"},
                                                           {SHOW_INSTANCE_LIMIT, "Instance"},
                                                           {SCENE_ARENA, "Arena"}};

void LoadScene(ShortCutType type) {
    // The competition is entered through a routine of its own rather than by a scene's name, so it
    // has no line in the list of scenes.
    if (type == SCENE_COMPETITION) {
        if (!LoadedSceneCheckUtil::isCompetitionScene())
            ZorvikLoadIndicator::instance().StartInScene(EnterCompetition());
        return;
    }
    const auto scene = std::ranges::find(scenes, type, &std::pair<ShortCutType, const char*>::first);
    // Nothing is loaded if the player is already there. For SHOW_GUILD_SHOP on the world map this
    // step does nothing, and the showPanel step after it opens the shop.
    if (scene == std::end(scenes) || LoadedSceneCheckUtil::currentScene() == scene->second) return;
    // A scene that is missing must not leave the player before a dark screen.
    if (!engine::Application::instance().resources().Has(std::string("Scenes/") + scene->second, {".xml"})) {
        engine::LogWarning(std::string("a shortcut leads to a scene that isn't there: ") + scene->second);
        return;
    }
    const bool opensByItself = std::string_view(scene->second) == "Instance";  // once it knows its instances
    ZorvikLoadIndicator::instance().LoadScene(scene->second, !opensByItself);
}

// ---- Screens, and places in them: a line for each. Its function tells whether the target was there.

struct Target {
    // The key of the line. A type can stand in both tables, as SHOW_STORYBOOK does: showPanel
    // opens the list and focus then looks for one storybook in it.
    ShortCutType type;
    bool (*go)(int detail);
    bool offersWorldMap = false;  // a missing target can be looked for on the world map
};

bool ShowEvents(int) {
    ShortCutRun::instance().StartRoutine(PanelCustomEvents::Open());
    return true;
}
bool ShowDailyMissions(int) {
    PanelDailyCommonMission::Show();
    return true;
}
bool ShowStorybooks(int) {
    StorybookSelectPopup::Show();
    return true;
}
bool ShowTownList(int) {
    // The list is found by the name it is registered under; without it, or if it doesn't take the
    // message, the target counts as missing.
    engine::Object* const list = UIComponents::instance().Item("TownList");
    return list && list->Send("ShowPanel");
}

bool ShowPopularity(int) {
    PanelPopupPopularityNation::Show();
    return true;
}

using Workshop = PanelTreasureCraft::TreasureCraftType;
// The tab is a template parameter because Target holds a plain function pointer, which can't carry
// a captured value.
template <Workshop tab>
bool ShowWorkshop(int) {
    PanelTreasureCraft::Show(tab);
    return true;
}

bool ShowGuild(int) {
    // There is a map only in the world map's scene, which is why the guild's shortcuts load that
    // scene first.
    WorldMapController* const map = WorldMapController::instance();
    if (map) map->ShowGuildMain(true, false);
    return map;
}

bool ShowRuneBoxes(int) {
    PanelPopupBoxShop::ShowTab(PanelPopupBoxShop::TabMenu::RUNE_BOX);
    return true;
}
bool ShowLineage(int treeId) {
    UnitTreeUI* const screen = UnitTreeUI::instance();
    if (screen) screen->ShowUnitTreeList(treeId);
    return screen;
}

template <PanelPopupCashShop::TabMenu tab>
bool ShowShop(int) {
    PanelPopupCashShop::ShowTab(tab);
    return true;
}
bool ShowExchange(int) {
    PanelExchangeStore::Show();
    return true;
}
bool ShowGuildShop(int) {
    // The store is shown even without the map; the result only tells whether the guild's screen
    // could be opened.
    const bool isThere = ShowGuild(0);
    PanelStore::Show(EnumData::ShopMode::GUILD);
    return isThere;
}

// Targets of Move::showPanel. No line here offers the world map, so a target that is missing
// passes without a question.
constexpr Target panels[] = {
    {SCENE_RAID,
     [](int raidType) {
         RaidLobby2::Show(raidType);
         return true;
     }},
    {SHOW_STORYBOOK, ShowStorybooks},
    {SHOW_UNIT_TREE, ShowLineage},
    {SHOW_POPURALITY, ShowPopularity},
    {SHOW_DAILY_MISSION, ShowDailyMissions},
    {SHOW_PVE, [](int) { return PanelShamBattle::Show(), true; }},
    {OPEN_TOWNLIST, ShowTownList},
    {SHOW_TREASUREBOX_SHOP, [](int) { return PanelPopupBoxShop::Show(), true; }},
    {SHOW_RUNE_BOXSHOP, ShowRuneBoxes},
    {SHOW_RECOMMEND_SHOP, ShowShop<PanelPopupCashShop::TabMenu::RECOMMEND>},
    {SHOW_GOLD_SHOP, ShowShop<PanelPopupCashShop::TabMenu::GOLD>},
    {SHOW_PACKAGE_SHOP, ShowShop<PanelPopupCashShop::TabMenu::PACKAGE>},
    {SHOW_GOLD_GOODS_SHOP, ShowShop<PanelPopupCashShop::TabMenu::GOODS>},
    {SHOW_SEASON_TICKET_SHOP, ShowShop<PanelPopupCashShop::TabMenu::SEASON_TICKET>},
    {SHOW_SPECIAL_SHOP, ShowShop<PanelPopupCashShop::TabMenu::SPECIAL>},
    {SHOW_EXCHANGE, ShowExchange},
    {SHOW_TREASURE_COMPOSE, ShowWorkshop<Workshop::Compose>},
    {SHOW_TREASURE_ENHANCE, ShowWorkshop<Workshop::Enhance>},
    {SHOW_TREASURE_PIECE_CRAFT, ShowWorkshop<Workshop::Piece>},
    {SHOW_TREASURE_CRAFT_OWNED, ShowWorkshop<Workshop::TreasureCreate>},
    {SHOW_TREASURE_PASSIVE_CHANGE, ShowWorkshop<Workshop::PassiveChange>},
    {SHOW_EVENT, ShowEvents},
    {SHOW_GUILD_LOBBY, ShowGuild},
    {SHOW_GUILD_SHOP, ShowGuildShop},
    {SHOW_RELATION_BOOK, [](int relationId) { return PopupRelationBook::Show(relationId), true; }},
};

bool ShowBattleField(int battleFieldId) {
    WorldMapController* const map = WorldMapController::instance();
    // Battlefields are looked up among the towns' markers, by their own id. Without a map or a
    // marker the result is false, and the player is offered the world map.
    const engine::Object* const marker = map ? map->GetTownObj(battleFieldId) : nullptr;
    if (marker) map->ClickBattleField(*marker, battleFieldId, true);
    return marker;
}
bool ShowRegion(int cloudId) {
    const WorldMapController* const map = WorldMapController::instance();
    auto* const camera = WorldMapCameraController::instance();
    if (!map || !camera) return false;
    // The cloud over a region hides itself when the region is open.
    if (const engine::Object* const cloud = map->object().Find(Format("Clouds/{0:00}", cloudId)))
        camera->ZoomAndMoveCamera(cloud->position().xy(), 1, 0.5f);
    return true;
}
bool ShowTown(int townId) {
    WorldMapController* const map = WorldMapController::instance();
    if (!map) return false;
    const engine::Object* const marker = map->GetTownObj(townId);
    if (!marker) {  // it lies under the clouds of a region that the player has to open first
        const Town* const town = Rows<Town>()[townId];
        // A town that isn't in the table gives false, so the player is offered the world map.
        return town && ShowRegion(town->cloud);
    }
    map->ClickTown(*marker, townId);
    return true;
}
bool ShowUnitInfo(int unitId) {
    BattleDeck* const deck = BattleDeck::instance();
    if (deck) deck->SelectMyUnit(unitId);
    return deck;
}
bool ShowHeroOfLineage(int nodeId) {
    UnitTreeUI* const screen = UnitTreeUI::instance();
    // The node is looked for only in a lineage screen that is already there; the showPanel step of
    // the same shortcut comes before this one.
    return screen && screen->ShowUnitTreeNode(nodeId);
}
bool EnterTown(int townId) {
    WorldMapControlFlow::instance().ManageTown(townId);
    return true;
}

bool ShowSpecialInstances(int) {
    PanelInstanceLobby* const lobby = PanelInstanceLobby::instance();
    if (lobby) lobby->ChangeTab(EnumData::EventType::Special);
    return lobby;
}
// Leads to the first limited instance that is still to be played.
bool ShowLimitedInstance(int) {
    PanelInstanceLobby* const lobby = PanelInstanceLobby::instance();
    const auto limited = Mine().instances->GetLimitedUserInstances(false);
    // Takes the first instance that isn't cleared. If all are cleared the lobby stays as it is,
    // and that still counts as reached; only a missing lobby or an empty list gives false.
    const auto next = std::ranges::find_if_not(limited, &UserInstance::IsCleared);
    if (lobby && next != limited.end())
        lobby->Go({.Mode = EnumData::EventType::Limited, .InstanceId = (*next)->instId});
    return lobby && !limited.empty();
}
bool ShowInstance(int instanceId) {
    PanelInstanceLobby* const lobby = PanelInstanceLobby::instance();
    if (lobby) lobby->GoToNormalInstance(instanceId);
    return lobby;
}

// Targets of Move::focus. The instances don't offer the world map, as their shortcuts load the
// scene themselves, and EnterTown reports success in any case. The other lines depend on what is
// open at the moment, so they do offer it.
constexpr Target places[] = {
    {SCENE_BATTLEFIELD, ShowBattleField, true},
    {SHOW_STORYBOOK, StorybookSelectPopup::SetFocusSpecificStorybook, true},
    {SHOW_INSTANCE_NORMAL, ShowInstance},
    {SHOW_INSTANCE_SPECIAL, ShowSpecialInstances},
    {SHOW_INSTANCE_LIMIT, ShowLimitedInstance},
    {SHOW_TOWN, EnterTown},
    {SHOW_UNIT_TREE_SPECIFIC, ShowHeroOfLineage, true},
    {FOCUS_CLOUD, ShowRegion, true},
    {FOCUS_TOWN, ShowTown, true},
    {SHOW_TECH, PanelNation::ShowTech, true},
    {SHOW_UNIT_INFO, ShowUnitInfo, true},
};

void OfferWorldMap() {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->SetTitle("바로 가기 확인");
    popup->SetLabel2("이 화면에서는 바로 이동할 수 없습니다.\n전략 지도로 이동하시겠습니까?");
    popup->SetYes("확인");
    popup->SetCancel("취소");
    // Leads to the map only. The step that failed has already left the queue, so the player has to
    // take the shortcut again from there.
    popup->OnYes.Add(
        [] { CommonMissionShortCut::ShortCut(SCENE_WORLDMAP, 0, {.closeAllPanelPopup = true}); });
    popup->ShowPanel();
}

void Go(std::span<const Target> targets, ShortCutType type, int detail) {
    const auto target = std::ranges::find(targets, type, &Target::type);
    // A type without a line does nothing. The order matters: the target is tried first, and only
    // its failure can bring up the question.
    if (target != targets.end() && !target->go(detail) && target->offersWorldMap) OfferWorldMap();
}

// Why the player can't take a shortcut yet; empty when nothing is in the way.
const char* Refusal(ShortCutType type) {
    constexpr int raidsOpenFlag = 3068;
    if (type == SCENE_RAID && Mine().saveflags->GetSaveFlagValue(raidsOpenFlag) == 0)
        return "[일일]도전! 사신전 임무는 익주(중) 지역을 탐색하신 후 임무 수행이 가능합니다.";
    if (type == SCENE_BATTLEFIELD && !Util::IsPlayBattleField())
        return "[일일]도전! 격전지 임무는 천하통일을 달성한 후 임무 수행이 가능합니다.";
    return "";
}

// Places on the world map aren't seen while the hall covers it: it closes first. Tells whether the map is
// open and has shown its news.
bool IsMapOpenFor(ShortCutType type) {
    // The types whose target lies on the map or over it; for others the hall can stay open.
    constexpr ShortCutType onMap[] = {OPEN_TOWNLIST, SCENE_BATTLEFIELD, FOCUS_CLOUD, FOCUS_TOWN};
    WorldMapController* const map = WorldMapController::instance();
    // A refused step passes at once, so that Take shows the reason without closing the hall.
    // Without a map the step passes too: FOCUS_TOWN then fails in ShowTown, and the player is
    // offered the world map, where waiting would never end.
    if (!map || std::ranges::find(onMap, type) == std::end(onMap) || *Refusal(type)) return true;
    // This runs again on each update while the step waits. Without the check for a running
    // transition the mode could be switched back before the hall has closed.
    if (map->isLobbyOn() && !map->isLobbyTransiting()) map->SwitchMode();
    // The step stays at the head of the queue, and the next update asks again.
    if (map->worldMapStep() != WorldMapController::WorldMapStep::StandBy) return false;
    PanelHistory::Close();  // it opens by itself when the map is first seen, and would lie over the place
    return true;
}

}  // namespace

// A move to another scene waits until this one is loaded and its scripts are over; other moves only wait
// until the scene is seen.
bool ShortCutRun::IsReadyFor(Move move) {
    const ZorvikLoadIndicator& loader = ZorvikLoadIndicator::instance();
    if (move != Move::loadScene) return loader.isSceneShown();
    // hasInstance is asked first, so that instance() is used only when there is a scenario to ask.
    return !loader.isLoading() &&
           !(EventScenario::hasInstance() && EventScenario::instance().isRunningOrExistQueue());
}

void ShortCutRun::OnUpdate() {
    // The order of the checks matters: IsMapOpenFor can close the hall and the history, which must
    // not happen before the scene is ready. A step that has to wait holds back those behind it, so
    // a focus can't overtake the scene it needs.
    if (m_shortCuts.empty() || !IsReadyFor(m_shortCuts.front().move) ||
        !IsMapOpenFor(m_shortCuts.front().type))
        return;
    // Copied, because pop_front destroys the original. It leaves the queue before it runs, so a
    // step that fails isn't tried again. One step at most is taken per update, which lets the next
    // one see the state that this one has caused.
    const Step step = m_shortCuts.front();
    m_shortCuts.pop_front();
    Take(step);
}

void ShortCutRun::Take(const Step& step) {
    // Loading a scene comes before the refusal; reasons are given only for moves within a scene.
    if (step.move == Move::loadScene) return LoadScene(step.type);
    // Asked when the step is taken, not when the shortcut is chosen, so it reflects what the
    // player has reached by then.
    if (const char* const refusal = Refusal(step.type); *refusal)
        return PanelPopupCenterText::Show(refusal, 2);
    switch (step.move) {
        case Move::showPanel:
            return Go(panels, step.type, step.detail);
        case Move::focus:
            return Go(places, step.type, step.detail);
        case Move::market:
            return PanelStore::Show(EnumData::ShopMode{step.detail});
        case Move::chooseHero:
            // onRaised is the onSuccess that came with UNIT_SELECT; it is passed on and not called
            // here. If the choice can't be opened, the world map is offered as for a missing
            // place.
            if (!LevelTicket::ChooseHero(step.detail, 0, step.onRaised)) OfferWorldMap();
            return;
        // Already dealt with above the switch.
        case Move::loadScene:
            break;
    }
}
