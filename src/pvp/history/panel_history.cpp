/*
 * Fills a panel of three tabs from the player's data and answers the clicks in it. UpdateUI is the
 * hub: a change of tab, the callback of the histories, Refresh and a successful claim of honour
 * lead there, and it rebuilds just the chosen tab and the mark on the battle button. Between those
 * calls a timer keeps the harvest figures up to date. Select may start a claim, which changes the
 * list of battles only after the server has agreed and then redraws.
 */
#include "pvp/history/panel_history.h"

#include "commerce/banners/kiv_placement.h"
#include "core/central_timer.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/battle_fields.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_histories.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"
#include "player/units/unit_growth.h"
#include "player/units/user_units.h"
#include "pvp/history/history_rows.h"
#include "pvp/history/panel_battle_detail.h"
#include "ui/construction.h"
#include "ui/effects.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/icon_label_ui.h"
#include "world/map/world_map_controller.h"
#include "world/menu/panel_town_list.h"
#include "world/menu/panel_user_info.h"
#include "world/menu/panel_world_map_main.h"

COMPONENT(PanelHistory)

using EnumData::GoodsType;
using EnumData::ScenarioModeLevel;

// Show creates the panel under this name and Open finds it by the same one. If they differed, Show
// would miss the open panel and make another.
static constexpr const char* panelName = "PanelHistory";

void PanelHistory::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OpenBattleHistory", &PanelHistory::OpenBattleHistory);
    type.Operation("OpenEventHistory", &PanelHistory::OpenEventHistory);
    type.Operation("GoToUnitManagement", &PanelHistory::GoToUnitManagement);
    type.Operation("ShowTownList", &PanelHistory::ShowTownList);
    type.Operation("ShowNotice", &PanelHistory::ShowNotice);
    type.Operation("ShowZtArenaNotice", &PanelHistory::ShowZtArenaNotice);
}

// ---- Opening and closing

PanelHistory* PanelHistory::Open() {
    if (!UIComponents::hasInstance() || !UIComponents::instance().IsActiveSelf(panelName)) return nullptr;
    return UIComponents::instance().Item(panelName)->Get<PanelHistory>();
}
void PanelHistory::Show() {
    if (Open()) return;
    auto* const panel =
        Util::InstantiateOnUIRoot<PanelHistory>(PrefabsLib::historyPanel(), {.targetName = panelName});
    if (panel) panel->ShowPanel();
}
void PanelHistory::Close() {
    if (PanelHistory* const panel = Open()) panel->ClosePanel();
}
void PanelHistory::Refresh() {
    if (PanelHistory* const panel = Open()) panel->UpdateUI();
}

void PanelHistory::ShowPanelImpl() {
    PanelUserInfo::Toggle(false);
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>();
    tabs->OnTabChanged.Add({this, &PanelHistory::OnTabChanged});
    // A new panel already has All in m_historyTab, so OnTabChanged finds no change here and draws
    // nothing. The first drawing is the UpdateUI further down.
    tabs->SelectTab("BtnAll");
    if (auto* const kinds = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Event/Kinds")) {
        kinds->OnTabChanged.Add({this, &PanelHistory::OnEventTabChanged});
        kinds->SelectTab(ToInt(EventTab::Scenario));
    }
    // The histories belong to the player's data, not to the panel, so ClosePanelImpl has to take
    // this callback off again.
    Mine().histories->deserializeCallback.Add({this, &PanelHistory::UpdateUI});
    CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &PanelHistory::UpdateHarvestAmount});
    UpdateUI();
    if (LoadedSceneCheckUtil::lastLoadedScene == "BattleMap")  // the last battle may have been for a town
        HttpRequest::Send("/history/getBattleHistory", {{"uid", Mine().info->uid}});
}
void PanelHistory::ClosePanelImpl() {
    if (MyUserData::hasInstance())
        Mine().histories->deserializeCallback.Remove({this, &PanelHistory::UpdateUI});
    PanelUserInfo::Toggle(true);
    WorldMapController* const map = WorldMapController::instance();
    using Step = WorldMapController::WorldMapStep;
    if (map && !map->isLobbyOn() && map->worldMapStep() != Step::Lobby) map->SetWorldMapStep(Step::StandBy);
}

// ---- Tabs

void PanelHistory::SelectTab(HistoryTab tab) {
    // The buttons carry the enum's names behind three letters: Battle gives BtnBattle here, and
    // OnTabChanged cuts the three off to get Battle back.
    object().GetInChildren<ZorvikTabButtons>()->SelectTab("Btn" + std::string(EnumName(tab)));
}
void PanelHistory::OnTabChanged(ZorvikButton& tab) {
    const HistoryTab chosen = ParseEnum<HistoryTab>(tab.object().name().substr(3)).value_or(HistoryTab::All);
    // exchange stores the new tab and returns the old one, so m_historyTab is right when UpdateUI
    // reads it, and choosing the current tab redraws nothing.
    if (std::exchange(m_historyTab, chosen) != chosen) UpdateUI();
}

void PanelHistory::OnEventTabChanged(ZorvikButton& tab) {
    for (const auto kind : {EventTab::Event, EventTab::Scenario})
        Util::SetObjectVisible(object().Find("Event/" + std::string(EnumName(kind))),
                               tab.object().name() == EnumName(kind));
}
void PanelHistory::OpenEventHistory() {
    SelectTab(HistoryTab::Event);
    // The kind is chosen by its number, while OnEventTabChanged goes by the button's name, so the
    // buttons have to agree with EventTab in both.
    if (auto* const kinds = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Event/Kinds"))
        kinds->SelectTab(ToInt(EventTab::Event));
}

// Hidden tabs keep their old contents until OnTabChanged comes here for them. The mark on the
// battle button is renewed whatever the tab, because it sits on the button and not inside the
// tab's own object.
void PanelHistory::UpdateUI() {
    for (const auto tab : {HistoryTab::All, HistoryTab::Battle, HistoryTab::Event})
        Util::SetObjectVisible(object().Find(EnumName(tab)), tab == m_historyTab);
    if (m_historyTab == HistoryTab::All) UpdateAllTab();
    if (m_historyTab == HistoryTab::Battle) UpdateBattleTab();
    if (m_historyTab == HistoryTab::Event) UpdateScenarioList();
    UpdateBattleCount();
}

namespace {

// The call gets the shared history as well as the list inside it, so that a caller who keeps the
// list can keep its owner alive.
template <class Call>
void ForEachBattleList(Call call) {
    for (const auto& [townId, history] : Mine().histories->battleHistory)
        for (BattleList& battles : history->battleLists) call(history, battles);
}

// Heroes who can be promoted or reinforced, or who are tired. One of them is shown, the others are only
// counted.
struct HeroesToManage {
    std::vector<std::shared_ptr<UserUnit>> promotable, reinforceable, tired;
    HeroesToManage() {
        for (const auto& hero : *Mine().units) {
            if (UnitGrowth::canPromote(*hero)) promotable.push_back(hero);
            if (UnitGrowth::canReinforce(*hero)) reinforceable.push_back(hero);
            if (!hero->isEnoughEnergy()) tired.push_back(hero);
        }
    }
    // Promotion goes before reinforcement, and both before tiredness. With 0, 2 and 5 heroes in
    // the groups, the first of the two reinforceable ones is returned; if all are empty, it is the
    // king.
    std::shared_ptr<UserUnit> First() const {
        for (const auto* const group : {&promotable, &reinforceable, &tired})
            if (!group->empty()) return group->front();
        return Mine().kingUnit();
    }
};

int OpenInstances() {
    const UserInstances& instances = *Mine().instances;
    return static_cast<int>(instances.GetWorldmapActiveUserInstances().size() +
                            instances.GetWorldmapNewUserInstances().size());
}

}  // namespace

// Works without an open panel. The heroes are counted last, and only if neither honour nor an
// instance has settled the answer. Tired heroes do not count here, though the tab All lists them.
bool PanelHistory::HasNewHistory() {
    bool isHonorWaiting = false;
    ForEachBattleList([&](const auto&, const BattleList& battles) { isHonorWaiting |= battles.honor() > 0; });
    return isHonorWaiting || OpenInstances() > 0 || Mine().units->Count([](const UserUnit& hero) {
        return UnitGrowth::canPromote(hero) || UnitGrowth::canReinforce(hero);
    }) > 0;
}

void PanelHistory::UpdateBattleCount() const {
    bool isHonorWaiting = false;
    ForEachBattleList([&](const auto&, const BattleList& battles) { isHonorWaiting |= battles.honor() > 0; });
    Util::SetObjectVisible(object().Find("Tabs/BtnBattle/newtag"), isHonorWaiting);
}

// ---- The tab All: what waits for the player

static void SetCount(engine::Object* counter, int count) {
    if (auto* const label = counter ? counter->Get<IconLabelUI>() : nullptr) label->SetCount(count);
}

void PanelHistory::UpdateHarvestAmount() {
    // The timer does not know the tab, so the sums are skipped while their labels are hidden.
    if (m_historyTab != HistoryTab::All) return;
    int towns = 0, food = 0, silver = 0;
    for (const int townId : Mine().towns->GetMyCastleIDs()) {
        const UserTown& town = *(*Mine().towns)[townId];
        const int foodHere = town.GetHarvestAmount(GoodsType::Food),
                  silverHere = town.GetHarvestAmount(GoodsType::Silver);
        // A town counts once even if it has both goods. Towns with food and silver of 120 and 0, 0
        // and 0, 30 and 45 give 2 towns, 150 food and 45 silver.
        towns += foodHere > 0 || silverHere > 0;
        food += foodHere;
        silver += silverHere;
    }
    Util::SetUILabel(object().Find("All/Towns/Notice"), {"{0}개 거점에서 자원 수거가 가능합니다", towns});
    SetCount(object().Find("All/Towns/Food"), food);
    SetCount(object().Find("All/Towns/Silver"), silver);
}

void PanelHistory::UpdateAllTab() {
    UpdateHarvestAmount();

    const HeroesToManage heroes;
    m_unitToManage = heroes.First();
    const auto promotable = std::ssize(heroes.promotable), reinforceable = std::ssize(heroes.reinforceable),
               tired = std::ssize(heroes.tired);
    Util::SetUILabel(object().Find("All/Heroes/Notice"),
                     {"관리가 필요한 장수가 {0}명 있습니다", promotable + reinforceable + tired});
    SetCount(object().Find("All/Heroes/Promotion"), static_cast<int>(promotable));
    SetCount(object().Find("All/Heroes/Reinforce"), static_cast<int>(reinforceable));
    SetCount(object().Find("All/Heroes/Heal"), static_cast<int>(tired));

    int wins = 0, losses = 0, food = 0, silver = 0, honor = 0;
    ForEachBattleList([&](const auto&, const BattleList& battles) {
        wins += battles.winCount();
        losses += battles.loseCount();
        food += battles.foodGain();
        silver += battles.silverGain();
        honor += battles.totalHonor();
    });
    Util::SetUILabel(object().Find("All/Battles/Notice"),
                     {"[FF7900]{0}[FFFFFF]승 [FF7900]{1}[FFFFFF]패", wins, losses});
    SetCount(object().Find("All/Battles/Food"), food);
    SetCount(object().Find("All/Battles/Silver"), silver);
    SetCount(object().Find("All/Battles/Honor"), honor);

    Util::SetUILabel(object().Find("All/Events/Notice"),
                     {"진행 가능한 사건이 {0}개 있습니다", OpenInstances()});
}

void PanelHistory::GoToUnitManagement() {
    if (!m_unitToManage) return;
    using Page = PanelUnitTreeInfo::UnitInfo;
    // The hero's state is tested anew at the click, reinforcement before promotion, so a hero
    // ready for both opens at Reinforce. One who is ready for neither, such as a tired one, opens
    // at Info.
    const UserUnit& hero = *m_unitToManage;
    PanelUnitTreeInfo::ShowPopup(m_unitToManage, {},
                                 UnitGrowth::canReinforce(hero) ? Page::Reinforce
                                 : UnitGrowth::canPromote(hero) ? Page::Promition
                                                                : Page::Info);
    ClosePanel();
}
void PanelHistory::ShowNotice() { PluginManager::ShowNotice(); }
void PanelHistory::ShowZtArenaNotice() { KivPlacement::ShowPlacement("notice"); }
void PanelHistory::ShowTownList() {
    ClosePanel();
    engine::Object* const found = UIComponents::instance().Item("TownList");
    if (auto* const list = found ? found->Get<PanelTownList>() : nullptr) list->TogglePanel(true);
}

// ---- The tab Battle: places to attack, and past battles

void PanelHistory::UpdateBattleTab() {
    std::vector<HistoryRow> rows;
    const auto addHeading = [&](const char* text) { rows.push_back({.heading = text}); };

    const auto& fields = Rows<BattleField>();
    const UserBattleFields& held = *Mine().battleFields;
    // Once the player holds as many fields as the table has, the whole section is dropped, heading
    // included.
    if (held.size() < std::ssize(fields) && Util::IsPlayBattleField()) {
        addHeading("점령 가능한 중립 거점 목록입니다.");
        for (const BattleField& field : fields)
            if (!held[field.id] && Mine().battleFieldAttackGroups->IsAttackField(field.id))
                rows.push_back({.battleFieldId = field.id});
    }

    const UserTowns& towns = *Mine().towns;
    const auto invadable =
        towns.Where([&](const UserTown& town) { return towns.IsBorder(town.id) && !town.IsOwnTerritory(); });
    if (!invadable.empty()) addHeading("침공 가능한 거점 목록입니다.");
    for (const auto& town : invadable) rows.push_back({.townId = town->id});
    const int rested =
        towns.Count([](const UserTown& town) { return town.IsOwnCastle() && !town.isOnCoolTime(); });
    if (rested > 0) rows.push_back({.shamBattles = rested});
    if (invadable.empty() && rested == 0) addHeading("침공 가능한 거점이 없습니다.");

    addHeading("최근 일주일 간의 공성전 결과입니다.");
    // An index, because the rows added below can move the vector's storage and make an iterator
    // invalid. With 6 rows so far, the battles start at index 6 and the sort leaves rows 0 to 5 in
    // place.
    const auto firstBattle = std::ssize(rows);
    ForEachBattleList([&](const std::shared_ptr<BattleHistory>& history, BattleList& battles) {
        // Sharing the history keeps its battles alive when newer ones replace it.
        rows.push_back({.battles = {history, &battles}});
    });
    // Puts the list with the latest battle on top: times of 100, 300 and 200 become 300, 200, 100.
    // Each list must hold at least one battle, since battles[0] is read unchecked. Lists with
    // equal times keep the order in which they were added.
    std::ranges::stable_sort(rows.begin() + firstBattle, rows.end(), std::greater(),
                             [](const HistoryRow& row) { return row.battles->battles[0].time; });
    Util::GetSpecificComponent<UIReuseGrid>(&object(), "Battle/List/Scroll View/Grid")
        ->ChangeItem(std::move(rows));
}

bool PanelHistory::IsSelected(const BattleList& battles) const {
    // Compares srl instead of addresses, because fresh histories can bring new list objects. The
    // selection survives such a change as long as the list gets no newer battle.
    return battles.battles[0].srl == m_selectedSrl;
}
void PanelHistory::Select(const std::shared_ptr<BattleList>& battles) {
    m_selectedSrl = battles->battles[0].srl;
    if (WorldMapController* const map = WorldMapController::instance())
        map->MoveCameraToFocusedTown(battles->battles[0].townID);
    Util::SetObjectVisible(object().Find("Battle/Hint"), false);
    if (auto* const detail = object().GetInChildren<PanelBattleDetail>(true)) detail->Show(battles);
    // The claim goes on by itself while the tab is redrawn at once; a list without a reward sends
    // nothing.
    if (battles->haveReward()) StartRoutine(ClaimHonor(battles));
    UpdateBattleTab();
}

// Takes its own share of the list by value, because the routine outlives the call to Select that
// started it, and a reference could be gone when the reply comes.
engine::Routine PanelHistory::ClaimHonor(std::shared_ptr<BattleList> battles) {
    JsonWriter srls;
    battles->Serialize(srls);
    // Noted before GotRewards changes the list, so the effect at the end goes by what was waiting
    // when the claim was made.
    const bool isHonor = battles->honor() > 0;
    const Reply reply = co_await HttpRequest::SendAndWait("/history/setReadBattleHistory",
                                                          {{"uid", Mine().info->uid}, {"srls", srls.text()}});
    if (!reply.success()) co_return;
    // Has to come before UpdateUI, which works out the mark from the honour that is left.
    battles->GotRewards();
    UpdateUI();
    PanelWorldMapMain::UpdateAlarms();
    if (isHonor) Util::PlayOnTopGoods(PrefabsLib::harvestHonor(), GoodsType::Stamp);
}

// ---- The tab Event: storybooks; open instances are listed by HistoryEventList

void PanelHistory::UpdateScenarioList() {
    std::vector<int> open;
    for (const auto& storybook : *Mine().storybooks) {
        if (!Mine().storybooks->CanEnter(storybook->id)) continue;
        for (const auto level :
             {ScenarioModeLevel::Normal, ScenarioModeLevel::Hard, ScenarioModeLevel::Classic})
            if (storybook->GetFirstNotClearedScenarioId(level) != 0) {
                // One open level is enough, and the break keeps the book from being added again
                // for another: open on both Normal and Hard, it is listed once. An id of 0 is
                // taken to mean that the level has nothing left.
                open.push_back(storybook->id);
                break;
            }
    }
    Util::SetUILabel(object().Find("Event/Scenario/Notice"),
                     open.empty() ? "진행 가능한 연의가 없습니다." : "진행 가능한 연의가 있습니다.");
    Util::GetSpecificComponent<UIReuseGrid>(&object(), "Event/Scenario/List/Scroll View/Grid")
        ->ChangeItem(std::move(open));
}
