/*
 * Runs the hero popup: it holds one hero and one selected page, and redraws both when either
 * changes. Changes to the hero or the tab only set m_isOld; OnLateUpdate then calls UpdateUI,
 * which passes the hero to the summary, the equipment and the pages made so far. The selected page
 * follows the tab strip, so SelectTab presses a tab and OnTabChanged records the result. While a
 * HeroView has requests running, the popup refuses to change its hero or tab or to close on a tap.
 */
#include "heroes/details/panel_unit_tree_info.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/level_util.h"
#include "data/permanent_data.h"
#include "data/tables/battle_maps.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "heroes/details/hero_in_arena.h"
#include "heroes/lists/popup_hero_list.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "player/units/fair_rule.h"
#include "player/units/user_units.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/favorite_marks.h"

COMPONENT(PanelUnitTreeInfo)

namespace {

using UnitInfo = PanelUnitTreeInfo::UnitInfo;

// One entry for each value of UnitInfo: the name of its tab button, the path of its template, and
// the conditions for showing it.
struct Page {
    const char *tab, *path;
    bool isForOwn = false;          // only for the player's own heroes
    bool isBelowEquipment = false;  // leaves room for the equipment above
};
// PageOf uses the enum value as an index and OnTabChanged turns an index back into the enum, so a
// new page needs the same position in both lists.
constexpr Page pages[] = {
    // in the order of UnitInfo
    {"BtnBasicInfo", "Prefabs/Heroes/StatPage", false, true},
    {"BtnEffect", "Prefabs/Heroes/PassivePage", false, true},
    {"BtnPractice", "Prefabs/Heroes/TrainingPage", true},
    {"BtnRune", "Prefabs/Heroes/RunePage", true, true},
    {"BtnReinforce", "Prefabs/Heroes/ReinforcePage", true},
    {"BtnPromotion", "Prefabs/Heroes/PromotionPage", true},
};
const Page& PageOf(UnitInfo unitInfo) { return pages[ToInt(unitInfo)]; }
constexpr const char* objectName = "HeroInfo";

}  // namespace

void PanelUnitTreeInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ShowPrevUnit", &PanelUnitTreeInfo::ShowPrevUnit);
    type.Operation("ShowNextUnit", &PanelUnitTreeInfo::ShowNextUnit);
    type.Operation("ShowHeroListPopup", &PanelUnitTreeInfo::ShowHeroListPopup);
    type.Operation("OnClosePanel", &PanelUnitTreeInfo::OnTappingOutSide);
}

// ---- Opening and closing

void PanelUnitTreeInfo::ShowPopup(UnitPointer userUnit, engine::Callback<void()> closeCallback,
                                  UnitInfo selectedTab, DepthManager::Grade depth) {
    Show(std::move(userUnit), std::move(closeCallback), selectedTab, depth);
    PluginManager::ShowPlacementContent(objectName);
}

void PanelUnitTreeInfo::ShowInfoPopup(int unitId, int level, int jobLevel) {
    // The description takes experience instead of a level, so the level is turned into the sum of
    // experience that belongs to it.
    Show(std::make_shared<UserUnit>(UserUnit::Description{
             .id = unitId, .jobLevel = jobLevel, .exp = LevelUtil::GetUnitExpSum(level)}),
         {}, UnitInfo::Info, DepthManager::Grade::Normal5th);
}

PanelUnitTreeInfo* PanelUnitTreeInfo::instance() {
    UIComponents& screens = UIComponents::instance();
    return screens.IsExist(objectName) ? screens.Item(objectName)->Get<PanelUnitTreeInfo>() : nullptr;
}

void PanelUnitTreeInfo::Show(UnitPointer userUnit, engine::Callback<void()> closeCallback,
                             UnitInfo selectedTab, DepthManager::Grade depth) {
    // Checked before anything is created: a missing hero, or an id without a row in the unit
    // table, opens nothing.
    if (!userUnit || !Rows<Unit>()[userUnit->id]) return;
    PanelUnitTreeInfo* popup = instance();
    // An open popup that is waiting for a reply keeps its hero. The new call is dropped together
    // with its close callback.
    if (popup && popup->IsProcessing()) return;
    if (!popup)
        popup = Util::InstantiateOnUIRoot<PanelUnitTreeInfo>(PrefabsLib::unitTreeInfo(),
                                                             {.targetName = objectName});
    if (!popup) return;
    // When the popup was already open, this replaces the callback of the earlier call, which then
    // doesn't run.
    popup->m_closeCallback = std::move(closeCallback);
    // The hero must be set before the tab, because SelectTab asks HasPage, which depends on the
    // hero. SetUserUnit selects the previous tab again, and the next call then moves to the wanted
    // one.
    popup->SetUserUnit(std::move(userUnit));
    popup->SelectTab(selectedTab);
    popup->DepthGrade = depth;
    popup->LiftsOthers = true;
    popup->ShowPanel();
}

void PanelUnitTreeInfo::OnCreated() {
    if (ZorvikTabButtons* const strip = tabs()) {
        // A tab change is refused while requests run, so the page that started them stays in front
        // until they end.
        strip->OnCheckTabChange = {this, [this](ZorvikButton&) { return !IsProcessing(); }};
        strip->OnTabChanged.Add({this, &PanelUnitTreeInfo::OnTabChanged});
    }
}

void PanelUnitTreeInfo::OnTappingOutSide() {
    if (!IsProcessing()) ClosePanel();
}

// ---- Pages

ZorvikTabButtons* PanelUnitTreeInfo::tabs() const { return object().GetInChildren<ZorvikTabButtons>(true); }

bool PanelUnitTreeInfo::IsProcessing() const {
    // Goes through the summary and equipment views as well as the pages: a single busy one blocks
    // the whole popup.
    for (const HeroView* const view : object().GetAllInChildren<HeroView>(true))
        if (view->isProcessing()) return true;
    return false;
}

bool PanelUnitTreeInfo::HasPage(UnitInfo unitInfo) const {
    // Reads m_userUnit without a check, so a hero must be set before this is called. The rune page
    // also depends on a user option, and a page without a template counts as absent.
    if (PageOf(unitInfo).isForOwn && !m_userUnit->isMyUnit()) return false;
    if (unitInfo == UnitInfo::Rune && !UserOptions::instance().runeEnable) return false;
    return PrefabsLib::GetPrefab(PageOf(unitInfo).path) != nullptr;
}

HeroView* PanelUnitTreeInfo::GetPage(UnitInfo unitInfo) {
    // Pages that share the screen with the equipment go under "Page/Below", the others directly
    // under "Page". UpdateUI builds the same paths, so the two places must agree.
    engine::Object* const place = object().Find(PageOf(unitInfo).isBelowEquipment ? "Page/Below" : "Page");
    if (!place) return nullptr;
    // The made page is named after its enum value, which is how later calls find it instead of
    // making a second one.
    if (auto* const known = Util::GetSpecificComponent<HeroView>(place, EnumName(unitInfo))) return known;
    return Util::InstantiateOn<HeroView>(PrefabsLib::GetPrefab(PageOf(unitInfo).path), place,
                                         {.preserveLocalPosition = true, .targetName = EnumName(unitInfo)});
}

void PanelUnitTreeInfo::SelectTab(UnitInfo unitInfo) {
    // Falls back to the first page when the hero can't have the wanted one. For example, Training
    // asked for another player's hero selects "BtnBasicInfo", since that page is only for own
    // heroes.
    if (ZorvikTabButtons* const strip = tabs())
        strip->SelectTab(PageOf(m_userUnit && HasPage(unitInfo) ? unitInfo : UnitInfo::Info).tab);
}
void PanelUnitTreeInfo::OnTabChanged(ZorvikButton& tab) {
    // The position in `pages` is the enum value: "BtnRune" stands at index 3, which gives
    // UnitInfo::Rune. A tab with an unknown name leaves the mode as it was.
    const auto* const page = std::ranges::find(pages, tab.object().name(), &Page::tab);
    if (page != std::end(pages)) m_unitInfoMode = UnitInfo{static_cast<int>(page - pages)};
    Invalidate();
}

// ---- The hero

void PanelUnitTreeInfo::SetUserUnit(UnitPointer userUnit) {
    if (IsProcessing()) return;
    // The pointer is used right below without a check, so callers must not pass null.
    m_userUnit = std::move(userUnit);
    // looking at a hero during a battle must not heal it
    m_userUnit->SetUnitInfo(!runningBattle.isBattleStart);
    // The new hero may lack the page that is open now, so the tab is chosen again and may fall
    // back to the first one.
    SelectTab(m_unitInfoMode);
    // Needed even when the tab stays the same, because the pages still show the previous hero.
    Invalidate();
}

void PanelUnitTreeInfo::OnLateUpdate() {
    // Several changes in one frame lead to a single update. The flag is cleared before UpdateUI
    // runs, so a change made during the update is kept for the next one. Without a hero the flag
    // stays set.
    if (m_userUnit && std::exchange(m_isOld, false)) UpdateUI();
}

void PanelUnitTreeInfo::UpdateUI() {
    const bool isMine = m_userUnit->isMyUnit();
    if (engine::Object* const summary = object().Find("Summary"))
        for (HeroView* const part : summary->GetAllInChildren<HeroView>(true))
            part->ShowPanel(true, m_userUnit);
    Util::SetObjectVisible(object().Find("Summary/Energy"), isMine);
    if (auto* const mark = object().GetInChildren<UnitFavoriteUI>(true)) {
        mark->object().SetActive(isMine);
        mark->SetUserUnit(m_userUnit);
    }
    // The equipment is told to hide when the selected page takes up the whole area.
    if (auto* const equipment = Util::GetSpecificComponent<HeroView>(&object(), "Page/Equipment"))
        equipment->ShowPanel(PageOf(m_unitInfoMode).isBelowEquipment, m_userUnit);
    // Makes the selected page if it doesn't exist yet, so that the loop below finds it. The loop
    // itself only looks pages up, so those never opened are not created.
    GetPage(m_unitInfoMode);
    for (const UnitInfo each : {UnitInfo::Info, UnitInfo::Passive, UnitInfo::Training, UnitInfo::Rune,
                                UnitInfo::Reinforce, UnitInfo::Promition}) {
        // For example "Page/Below/Rune" for the rune page and "Page/Training" for the training
        // page.
        const std::string path =
            (PageOf(each).isBelowEquipment ? "Page/Below/" : "Page/") + std::string(EnumName(each));
        if (auto* const page = Util::GetSpecificComponent<HeroView>(&object(), path))
            page->ShowPanel(each == m_unitInfoMode, m_userUnit);
    }
    UpdateTabs();

    Util::SetObjectVisible(object().Find("BtnUnitList"), isMine);
    for (const auto& [button, step] : {std::pair("PreviousUnit", -1), std::pair("NextUnit", 1)}) {
        // Only the player's own heroes can be leafed through; for any other hero both arrows are
        // hidden.
        const UnitPointer neighbour = isMine ? GetNeighbour(step) : nullptr;
        Util::SetObjectVisible(object().Find(button), neighbour != nullptr);
        if (neighbour)
            Util::SetUILabel(object().Find(std::string(button) + "/Name"), neighbour->unitInfo()->name);
    }
    // The arena has no fair rule.
    const std::string rule = IsSeenInArena(*m_userUnit) ? "" : FairRuleManager::instance().GetFairRule().desc;
    // An empty rule text hides the whole block.
    Util::SetObjectVisible(object().Find("FairRule"), !rule.empty());
    Util::SetUILabel(object().Find("FairRule/Label"), rule);
    UpdateArenaTiles();
}

void PanelUnitTreeInfo::UpdateTabs() const {
    ZorvikTabButtons* const strip = tabs();
    if (!strip) return;
    // Heroes can't be made stronger in battles that dictate their level.
    const SceneDataPipe& battle = TheBattle();
    const bool isDictated = battle.isUsingUnitCustomLevel();
    for (const UnitInfo each : {UnitInfo::Info, UnitInfo::Passive, UnitInfo::Training, UnitInfo::Rune,
                                UnitInfo::Reinforce, UnitInfo::Promition}) {
        ZorvikButton* const tab = strip->GetButton(PageOf(each).tab);
        if (!tab) continue;
        tab->object().SetActive(HasPage(each));
        // Only these two pages are locked when the battle dictates levels. The training tab is not
        // affected by it.
        const bool isGrowth = each == UnitInfo::Reinforce || each == UnitInfo::Promition;
        // A disabled tab stays visible, unlike one whose page is absent. The rune tab is also
        // disabled while the hero is in rune filter mode.
        tab->SetEnabled(!(isDictated && isGrowth) &&
                        !(each == UnitInfo::Rune && m_userUnit->useRuneFilterMode()));
    }
    // Tabs may have been hidden or shown above, so the row is laid out again to close the gaps.
    if (auto* const row = strip->object().Get<engine::Grid>()) row->Reposition();
}

// The hero's defence on the ground of each arena map.
void PanelUnitTreeInfo::UpdateArenaTiles() const {
    const BattleDeck* const deck = BattleDeck::instance();
    // An active deck screen hides the list, unless its type is BattleDeck or UnitManage.
    const bool isShown = IsSeenInArena(*m_userUnit) &&
                         !(deck && deck->IsActive() && deck->type() != BattleDeck::Type::BattleDeck &&
                           deck->type() != BattleDeck::Type::UnitManage);
    engine::Object* const list = object().Find("ArenaTiles");
    Util::SetObjectVisible(list, isShown);
    if (!isShown || !list) return;
    const std::vector<int> maps = PermanentDataUtil::GetBattleMapsByMode(EnumData::BattleMapType::Arena);
    // The template fixes how many maps fit. With five children and three maps, children 3 and 4
    // are hidden; maps beyond the last child are not shown.
    for (int i = 0; i < list->childCount(); ++i) {
        const BattleMap* const map =
            i < std::ssize(maps) ? Rows<BattleMap>()[maps[static_cast<std::size_t>(i)]] : nullptr;
        list->Child(i)->SetActive(map);
        if (!map) continue;
        Util::SetUILabel(list->Child(i)->Find("Label"), map->mapTitle);
        // The table is indexed first by the hero's class type and then by the main tile of the
        // map.
        Util::SetUILabel(list->Child(i)->Find("Value"),
                         std::to_string(Tables().tileJobDefenses[m_userUnit->jobType()][map->mainTile]));
    }
}

// ---- Other heroes

PanelUnitTreeInfo::UnitPointer PanelUnitTreeInfo::GetNeighbour(int step) const {
    const UserUnits::List& heroes = Mine().units->unitList();
    if (heroes.empty()) return nullptr;
    // Compares pointers, not serials: a separate object for the same hero counts as not in the
    // list. Then a step forward leads to the first hero and a step back to the last.
    const auto place = std::ranges::find(heroes, m_userUnit);
    const auto count = std::ssize(heroes);
    if (place == heroes.end()) return step > 0 ? heroes.front() : heroes.back();
    // Wraps around at both ends. Adding the count keeps the sum from going negative: with five
    // heroes, a step of -1 from place 0 gives (0 - 1 + 5) % 5 = 4, and a step of 1 from place 4
    // gives 0.
    return heroes[static_cast<std::size_t>((place - heroes.begin() + step + count) % count)];
}
void PanelUnitTreeInfo::ShowNeighbour(int step) {
    // Goes through SetUserUnit, so nothing happens while requests are running.
    if (UnitPointer hero = GetNeighbour(step)) SetUserUnit(std::move(hero));
}
void PanelUnitTreeInfo::ShowHeroListPopup() {
    if (!IsProcessing()) PopupHeroList::Show(m_userUnit);
}
