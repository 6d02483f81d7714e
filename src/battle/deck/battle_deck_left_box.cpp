/*
 * Builds the list of heroes beside the deck and turns taps on it into picks. Rebuild gathers the
 * heroes, groups and sorts them, hands them to the grid and then refreshes the counters, cost bar
 * and missions. It runs from OnLateUpdate when m_isOld is set, so several changes within one frame
 * cost one rebuild. A tap reaches SelectUnit through the settings shared by all cells; it changes
 * the selection, and the pick too where the deck's type has picks. Picks live in TheBattle(),
 * while order, filter switch and selection are held here.
 */
#include "battle/deck/battle_deck_left_box.h"

#include "battle/deck/battle_deck.h"
#include "battle/deck/battle_deck_right_box.h"
#include "battle/deck/deck_rules.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/sounds_lib.h"
#include "core/scene_util.h"
#include "data/tables/missions.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/device/sound.h"
#include "engine/objects/tween.h"
#include "engine/widgets/anchor.h"
#include "engine/widgets/progress_bar.h"
#include "heroes/lists/hero_list_filter.h"
#include "heroes/lists/hero_list_item.h"
#include "heroes/lists/list_sort_popups.h"
#include "heroes/lists/panel_popup_hero_list_filter.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "player/units/compare_func.h"
#include "player/units/unit_picks.h"
#include "player/units/unit_sorting.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "script/commands/battle_settings.h"
#include "social/missions/mission_info_ui.h"
#include "ui/price.h"
#include "ui/widget_util.h"

COMPONENT(BattleDeckLeftBox)

using EnumData::BattleMode;
using Type = BattleDeck::Type;
using UnitPointer = BattleDeckLeftBox::UnitPointer;

// Dereferences the result unchecked, so this component must sit beneath a BattleDeck. The deck's
// type is asked anew each time, since one deck serves several purposes.
BattleDeck& BattleDeckLeftBox::deck() const { return *object().GetInParents<BattleDeck>(); }
bool BattleDeckLeftBox::IsForBattle() const { return deck().type() == Type::BattleDeck; }
bool BattleDeckLeftBox::IsForRepresentatives() const { return deck().type() == Type::RepresentDeck; }

// Finds the list's own pointer to a hero by srl. In arena mode the heroes come from the arena's
// collection, so the lookup has to go there and not to the player's ordinary units.
static UnitPointer PointerOf(const UserUnit& unit) {
    const auto& units = TheBattle().isArenaMode() ? *ArenaOwnData::instance().units : *Mine().units;
    return units[unit.srl];
}

// ---- Order and filter

constexpr const char* sortTypeKey = "BattleDeckSortType";
constexpr const char* sortReverseKey = "BattleDeckSortReverse";
// The uid in the key gives each account on a device its own filter switch. The two sorting keys
// above have no uid and are shared by all accounts.
static std::string FilterOnKey() { return Format("DeckFilterOn_{0}", Mine().info->uid); }

// Constructor and destructor stand here, where HeroListFilter is a complete type, because
// std::unique_ptr needs that to delete it.
BattleDeckLeftBox::BattleDeckLeftBox() : m_filter(std::make_unique<HeroListFilter>()) {}
BattleDeckLeftBox::~BattleDeckLeftBox() = default;

void BattleDeckLeftBox::Describe(engine::ComponentClass& type) {
    type.Operation("OpenSorting", &BattleDeckLeftBox::OpenSorting);
    type.Operation("OnFilterPress", &BattleDeckLeftBox::OnFilterPress);
}

void BattleDeckLeftBox::LoadSorting() {
    const auto stored = SortType{engine::Stored().GetInt(sortTypeKey)};
    // A stored number outside START up to, but not including, END falls back to LEV, so a missing
    // or outdated value can't select an order that doesn't exist.
    const bool canSort = stored >= SortType::START && stored < SortType::END;
    m_curSortType = canSort ? stored : SortType::LEV;
    m_reverse = engine::Stored().GetBool(sortReverseKey);
}

void BattleDeckLeftBox::OnEnabled() {
    LoadSorting();
    // The player picks from all heroes for these purposes, so the list begins without a filter.
    const bool isForAll = deck().type() == Type::UnitSelect || IsForRepresentatives() ||
                          TheBattle().isMultiplayMode() || TheBattle().isGuildWarMode();
    // Load comes first in the chain so that short-circuiting can't skip it: the filter's content
    // is read even where the list begins unfiltered. The switch is set directly, not through
    // SetFilter, which would overwrite the stored choice and play a sound.
    m_turnOnFilter = m_filter->Load(EnumData::FilterMode::BattleDeck) && !isForAll &&
                     engine::Stored().GetBool(FilterOnKey());
    // OnDisabled must remove exactly what is added here; keep both lists of events alike.
    for (auto* const event :
         {&Mine().units->deserializeCallback, &Mine().userArenaUnits->deserializeCallback})
        event->Add({this, &BattleDeckLeftBox::UpdateUI});
    // Makes the next Rebuild begin at the top of the list; later rebuilds leave the scroll
    // position alone.
    m_isOpening = true;
    UpdateUI();
}
void BattleDeckLeftBox::OnDisabled() {
    for (auto* const event :
         {&Mine().units->deserializeCallback, &Mine().userArenaUnits->deserializeCallback})
        event->Remove({this, &BattleDeckLeftBox::UpdateUI});
}

void BattleDeckLeftBox::OpenSorting() {
    auto* const popup = object().GetInChildren<PanelHeroDeckListSort>(true);
    if (!popup) return;
    using enum SortType;
    popup->Show(
        m_curSortType,
        {this,
         [this, popup](SortType type) {
             SetSortType(type);
             popup->Close();
         }},
        {CHARTYPE, JOBTYPE, TOWN, WEAPON, ARMOR, KIT, WEAPON_T, ARMOR_T, KIT_T, DIFFICULTY, ENEMY_LEV});
}

void BattleDeckLeftBox::SetSortType(SortType type) {
    // Choosing the current type again flips the direction, and another type starts unreversed:
    // LEV, LEV, LEV gives normal, reversed, normal. This must be worked out before m_curSortType
    // is overwritten.
    m_reverse = type == m_curSortType && !m_reverse;
    m_curSortType = type;
    // In guild war mode the choice lasts until LoadSorting next runs, which brings back the order
    // stored before.
    if (!TheBattle().isGuildWarMode()) {  // each barracks is sorted by its own stat
        engine::Stored().SetInt(sortTypeKey, ToInt(type));
        engine::Stored().SetBool(sortReverseKey, m_reverse);
    }
    UpdateUI();
}

void BattleDeckLeftBox::OnFilterPress() {
    // The button works as a switch: pressed while the filter is on, it turns it off without
    // opening the popup.
    if (m_turnOnFilter) return SetFilter(false);
    auto* const popup = PanelPopupHeroListFilter::Create(EnumData::FilterMode::BattleDeck);
    if (!popup) return;
    popup->onClickConfirm = {this, [this](const HeroListFilter& filter) {
                                 *m_filter = filter;
                                 // The filter is copied before it is switched on, since the
                                 // popup's own filter arrives by reference. Cancelling stores the
                                 // switch as off.
                                 SetFilter(true);
                             }};
    popup->onCancel = {this, [this] { SetFilter(false); }};
    popup->ShowPanel();
}
void BattleDeckLeftBox::SetFilter(bool isOn) {
    m_turnOnFilter = isOn;
    engine::Stored().SetBool(FilterOnKey(), isOn);
    engine::SoundManager::PlaySE(isOn ? SoundsLib::m_audioclip_confirm() : SoundsLib::m_audioclip_close());
    UpdateUI();
}

void BattleDeckLeftBox::ShowFilterButton() const {
    Util::ShowFilterButton(object().Find("Filter"), m_turnOnFilter);
    Util::SetUILabel(object().Find("Sort/Label"),
                     {"{0} {1}", Util::GetSortingLabel(m_curSortType), m_reverse ? "▲" : "▼"});
}

// ---- The listed heroes

std::vector<UnitPointer> BattleDeckLeftBox::GetSource() const {
    // For a battle the heroes come from TheBattle().GetUnits(), which yields plain pointers, so
    // each is exchanged for the list's own pointer.
    std::vector<UnitPointer> units;
    if (IsForBattle()) {
        for (const UserUnit* const unit : TheBattle().GetUnits()) units.push_back(PointerOf(*unit));
        return units;
    }
    if (deck().type() == Type::UnitManage && TheBattle().isArenaMode())
        return ArenaOwnData::instance().GetUserUnits();
    const UserUnits& mine = *Mine().units;
    units.assign(mine.begin(), mine.end());
    // Keeps heroes the book can still lift: with a growUpLevel of 30, a hero of level 29 stays and
    // one of level 30 is dropped.
    if (deck().type() == Type::UnitSelect)
        std::erase_if(units, [level = deck().growUpLevel()](const UnitPointer& unit) {
            return unit->level() >= level;
        });
    return units;
}

std::vector<UnitPointer> BattleDeckLeftBox::SortUnits() const {
    // The order of these names is the order of the groups in the list, and count sizes the array,
    // so it has to stay last.
    enum Group { isFixed, favourite, ordinary, setAside, barred, used, count };
    const bool isCompetition = TheBattle().isMultiplayMode();
    const std::vector<int> ofGuild = BattleDeck::GuildDeckUnits();
    // The first matching test decides. A hero already used goes to the end even if the scenario
    // forces it, and a favourite banned by the scenario still stands among the favourites, because
    // barred is tested last.
    const auto groupOf = [&](const UserUnit& unit) {
        if (IsForBattle() && TheBattle().IsUsedInMode(unit)) return used;
        const bool hasNoChoice = IsForBattle() && (TheBattle().IsForcePickByScenario(unit.id) ||
                                                   TheBattle().IsDefenseTownMayor(unit.id));
        // Picked heroes move to the head of the list for competitions and representatives.
        const bool keepsPlace =
            (isCompetition || IsForRepresentatives()) && TheBattle().IsPicked(Util::GetPickSrl(unit));
        if (hasNoChoice || keepsPlace || std::ranges::count(ofGuild, unit.id) > 0) return isFixed;
        if (unit.isFavorite() == 0) return favourite;
        if (unit.isFavorite() == 2) return setAside;
        return TheBattle().IsBannedByScenario(unit.id) || TheBattle().IsDefenseUnit(unit) ? barred : ordinary;
    };
    std::array<std::vector<UnitPointer>, count> groups;
    for (const UnitPointer& unit : m_source)
        if (unit && unit->persist && (!m_turnOnFilter || m_filter->IsCheckedFilter(*unit)))
            groups[groupOf(*unit)].push_back(unit);

    const Util::UnitComparison asAsked = Util::GetSortingTileJobDefensePositive(m_curSortType, m_reverse);
    std::vector<UnitPointer> sorted;
    // Each group is sorted by itself and then appended, so the chosen order never carries a hero
    // across groups. The used group isn't sorted and keeps the order of m_source.
    for (std::size_t group = 0; group < count; ++group) {
        if (group == isFixed && isCompetition)
            CompareFunc::Sort(groups[group], Util::GetSortingCompetitionPickUnits());
        else if (group == barred && TheBattle().isDefenseDeckMode())
            CompareFunc::Sort(groups[group], CompareFunc::SortDefenseUnits(asAsked));
        else if (group != used)
            CompareFunc::Sort(groups[group], asAsked);
        sorted.insert(sorted.end(), groups[group].begin(), groups[group].end());
    }
    return sorted;
}

// Finds the heroes who will be challenged in the chosen battle.
void BattleDeckLeftBox::FindDuelUnits() {
    const Scenario* const scenario =
        TheBattle().isScenarioMode() ? Rows<Scenario>()[TheBattle().scenarioId] : nullptr;
    const RelationList* const relation =
        TheBattle().isRelationMode() ? Rows<RelationList>()[TheBattle().relationId] : nullptr;
    // A scenario's map goes before a relation's; 0 means there is no map to search.
    const int mapId = scenario ? scenario->BattlemapId : relation ? relation->battleMapId : 0;
    // The event script is searched again when the map differs from last time. Going from map 12 to
    // 0 empties the set and stops; staying on 12 keeps it.
    if (std::exchange(m_duelMap, mapId) == mapId) return;
    m_duelUnits.clear();
    if (mapId == 0) return;
    for (const DuelOfUnitsCmd* const duel : EventScenario::Find<DuelOfUnitsCmd>(deck().ScriptOf(mapId)))
        m_duelUnits.insert(duel->targetUnitInfo1.unitID);
}

// ---- Showing the heroes

// A battle that lets everybody go can still ask for heroes who cost little.
static const Mission* CostMission() {
    for (const auto& [mission, isKept] : DeckRules::GetTroopMissions())
        if (mission->mission == ToInt(EnumData::BattleMissionType::LessCost)) return mission;
    return nullptr;
}

UIReuseGrid* BattleDeckLeftBox::grid() const { return object().GetInChildren<UIReuseGrid>(true); }

void BattleDeckLeftBox::OnLateUpdate() {
    // The mark is cleared before rebuilding, so if something called by Rebuild sets it again,
    // another rebuild follows instead of the mark being lost.
    if (std::exchange(m_isOld, false)) Rebuild();
}

// The order matters: SortUnits reads m_source, and the entries need both m_listed and m_duelUnits.
void BattleDeckLeftBox::Rebuild() {
    m_source = GetSource();
    FindDuelUnits();
    m_listed = SortUnits();
    // Tested against m_source rather than m_listed, so a selected hero whom the filter hides stays
    // selected. Otherwise the first listed hero takes over, or nobody when the list is empty.
    if (m_selectedUserUnit && std::ranges::count(m_source, m_selectedUserUnit) == 0)
        SetSelectedUserUnit(nullptr);
    if (!m_selectedUserUnit && !m_listed.empty()) SetSelectedUserUnit(m_listed.front());

    // One settings object is shared by all entries, so a later change of selection reaches every
    // cell. The selection is set again below because SetSelectedUserUnit, called above, wrote to
    // the previous object.
    m_list = std::make_shared<HeroListSettings>();
    m_list->deckType = deck().type();
    m_list->useCost = !IsForRepresentatives() && (DeckRules::HasBudget() || CostMission());
    m_list->curSortType = m_curSortType;
    m_list->selected = m_selectedUserUnit.get();
    m_list->OnSelect = {this, [this](UserUnit& unit) { SelectUnit(unit); }};
    std::vector<UnitCellData> entries;
    entries.reserve(m_listed.size());
    for (const UnitPointer& unit : m_listed)
        entries.push_back({m_list, unit, m_duelUnits.contains(unit->id)});
    if (UIReuseGrid* const cells = grid()) cells->ChangeItem(std::move(entries));

    // Both marks are used up here, after the grid has its new entries. A wish to see the selected
    // hero wins over starting at the top.
    const bool isOpening = std::exchange(m_isOpening, false);
    if (std::exchange(m_seeksSelected, false))
        ScrollToSelected();
    else if (isOpening && grid())
        grid()->SetPostion(0);

    ShowFilterButton();
    Util::SetObjectVisible(object().Find("Empty"), m_listed.empty());
    UpdatePicks();
    if (auto* const details = deck().battleDeckRightBox()) details->SetUserUnit(m_selectedUserUnit);
}

// Refreshes what depends on picks without gathering or sorting the heroes again.
void BattleDeckLeftBox::UpdatePicks() {
    const bool isDeck = IsForBattle() || IsForRepresentatives();
    Util::SetObjectVisible(object().Find("UnitNum"), isDeck);
    Util::SetUILabel(
        object().Find("UnitNum/Label"),
        {"{0}/{1}", static_cast<int>(TheBattle().pickedUnitSrls.size()), TheBattle().GetMaxUnit()});
    Util::SetUILabel(object().Find("UnitNum/Title"), IsForBattle() ? "출진 부대" : "선택");
    ShowTotalCost();
    ShowMissions();
    if (grid()) grid()->Refresh();
}

// The missions about who is sent stand below the heroes, for whom they leave less room.
void BattleDeckLeftBox::ShowMissions() const {
    using enum EnumData::MISSION_STATUS;
    // With nobody picked a mission shows None, so an untouched deck doesn't start out with
    // failures.
    std::vector<MissionInfoUI::Line> lines;
    if (IsForBattle())
        for (const auto& [mission, isKept] : DeckRules::GetTroopMissions())
            lines.push_back({mission->id, TheBattle().pickedUnitSrls.empty() ? None
                                          : isKept                           ? Success
                                                                             : Fail});
    std::ranges::reverse(lines);  // the list is built from the bottom up
    if (auto* const list = Util::GetSpecificComponent<MissionInfoUI>(&object(), "Missions"))
        list->SetMissions(lines);
    auto* const heroes = Util::GetSpecificComponent<engine::Anchor>(&object(), "Unit_List");
    constexpr float lineHeight = 36;
    const float room = lineHeight * static_cast<float>(lines.size());
    // Two missions need a margin of 72, none need 0. When the margin already fits, the layout
    // isn't applied again.
    if (!heroes || heroes->margin.bottom == room) return;
    heroes->margin.bottom = room;
    heroes->Apply();
}

void BattleDeckLeftBox::ShowTotalCost() const {
    const bool hasBudget = IsForBattle() && DeckRules::HasBudget();
    const Mission* const mission = IsForBattle() && !hasBudget ? CostMission() : nullptr;
    Util::SetObjectVisible(object().Find("Cost"), hasBudget || mission);
    if (!hasBudget && !mission) return;
    const int cost = TheBattle().GetPickedUnitCosts();
    // The mission wants a cost below its count: with a count of 30 the label shows 29 as the most,
    // and a cost of 30 is coloured as lacking. A budget, when there is one, takes precedence over
    // the mission.
    const int most = hasBudget ? Mine().maxUnitCost() : mission->count - 1;
    Util::SetUILabel(object().Find("Cost/Current"), cost > most ? Util::lacking : Util::payable,
                     {"{0}/{1}", cost, most});
    auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(&object(), "Cost/bg");
    if (!bar) return;
    // The check avoids dividing by zero when nothing may be spent.
    const float share = most > 0 ? static_cast<float>(cost) / static_cast<float>(most) : 0;
    // Stops a slide still running from the last pick, so that two don't move the bar at once. The
    // name has to match the one given below.
    engine::Tween::StopByName(bar->object(), "costSlider");
    engine::Tween::ValueTo(bar->object(), bar->value(), share,
                           {.name = "costSlider",
                            .time = 0.3f,
                            .easeType = engine::EaseType::easeInSine,
                            .onUpdate = {bar, &engine::ProgressBar::SetValue}});
}

// ---- Taps

void BattleDeckLeftBox::SetSelectedUserUnit(UnitPointer unit) {
    // The shared settings are updated before listeners are told, and listeners receive nullptr
    // when nobody is selected.
    m_selectedUserUnit = std::move(unit);
    if (m_list) m_list->selected = m_selectedUserUnit.get();
    OnSelectedUnitChanged.Raise(m_selectedUserUnit.get());
}

void BattleDeckLeftBox::SelectUnit(UserUnit& unit, bool scrollToUnit) {
    // Tapping the selected hero again skips the details and the voice, but still goes on to change
    // the pick.
    if (m_selectedUserUnit.get() != &unit) {
        SetSelectedUserUnit(PointerOf(unit));
        if (auto* const details = deck().battleDeckRightBox()) details->SetUserUnit(m_selectedUserUnit);
        const engine::AudioClipPtr voice = SoundsLib::GetUnitVoice(&unit);
        // The clip is compared because the source may be playing something else by now, which
        // should not be cut off.
        if (m_voice && m_voice->clip == m_voiceClip) m_voice->Stop();
        m_voiceClip = voice;
        m_voice = engine::SoundManager::PlayVoice(voice);
    }
    const std::uint64_t srl = Util::GetPickSrl(unit);
    // For a battle TryPick decides; for representatives, whether there is room. In the other types
    // both sides are false, so a tap just selects.
    const bool canChange = IsForBattle()
                               ? BattleDeck::TryPick(unit)
                               : IsForRepresentatives() && BattleDeck::IsAllowed(DeckRules::WhyNoRoom(unit));
    if (canChange) {
        // Read before the change, since the sound afterwards depends on what the state was.
        const bool isPicked = TheBattle().IsPicked(srl);
        if (isPicked)
            TheBattle().UnpickUnit(srl);
        else
            TheBattle().PickUnit(srl, unit.id, true);
        engine::SoundManager::PlaySE(isPicked ? SoundsLib::m_audioclip_close()
                                              : SoundsLib::m_audioclip_confirm());
        deck().OnPicksChanged();
    } else if (grid()) {
        grid()->Refresh();
    }
    if (!scrollToUnit) return;
    // While a rebuild is pending m_listed is out of date, so scrolling is left to Rebuild, which
    // does it once the new order is in the grid.
    m_seeksSelected = m_isOld;
    if (!m_isOld) ScrollToSelected();
}
void BattleDeckLeftBox::ScrollToSelected() const {
    // The position in m_listed equals the cell's index, as the entries are made in the same order.
    // A hero hidden by the filter isn't found, and the list stays where it is.
    const auto place = std::ranges::find(m_listed, m_selectedUserUnit);
    if (grid() && place != m_listed.end()) grid()->SetPostion(static_cast<int>(place - m_listed.begin()));
}
