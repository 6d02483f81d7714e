/*
 * Lists the player's heroes and turns taps into calls of the defence controller, which holds the
 * picks and the arranged unit. Nothing is stored here about who is picked: after a change the
 * controller's events come back, and the list is drawn from its state. A change of picks marks the
 * list as old, so OnLateUpdate() sorts and fills the grid again, while a change of mode just calls
 * UpdateUI() for the buttons, the counter and the selection. The tabs set m_sortTileId, the ground
 * by which the heroes are sorted.
 */
#include "pvp/battlefield/popup_battle_field_unit_list.h"

#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/battle_fields.h"
#include "data/tables/tiles.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "heroes/lists/hero_list_item.h"
#include "player/units/compare_func.h"
#include "player/units/unit_sorting.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "pvp/battlefield/panel_battle_field_defense.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/popup_quick_battle_deck.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(PopupBattleFieldUnitList)

static const BattleField* ActingField() { return Rows<BattleField>()[ActingFieldId()]; }

void PopupBattleFieldUnitList::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickDefense", &PopupBattleFieldUnitList::OnClickDefense);
    type.Operation("OnClickBtnAutoAssign", &PopupBattleFieldUnitList::OnClickBtnAutoAssign);
    type.Operation("OnClickBtnAutoAssignCancel", &PopupBattleFieldUnitList::OnClickBtnAutoAssignCancel);
    type.Operation("OnClickQuickDefense", &PopupBattleFieldUnitList::OnClickQuickDefense);
}

void PopupBattleFieldUnitList::OnCreated() {
    // Added once on creation, while the controller's events are added and removed each time the
    // list is shown or hidden.
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true))
        tabs->OnTabChanged.Add({this, &PopupBattleFieldUnitList::OnTabChanged});
}
void PopupBattleFieldUnitList::OnEnabled() {
    if (!FieldDefence()) return;
    FieldDefence()->onUpdatePickedUnitIdsCallback.Add({this, &PopupBattleFieldUnitList::OnPicksChanged});
    FieldDefence()->onControlModeChanged.Add({this, &PopupBattleFieldUnitList::UpdateUI});
    // The tabs come before the grid, because selecting the stored tab can set m_sortTileId through
    // OnTabChanged(), and the grid is sorted by it.
    UpdateTabUI();
    UpdateUnitGrid();
}
void PopupBattleFieldUnitList::OnDisabled() {
    if (!FieldDefence()) return;
    FieldDefence()->onUpdatePickedUnitIdsCallback.Remove({this, &PopupBattleFieldUnitList::OnPicksChanged});
    FieldDefence()->onControlModeChanged.Remove({this, &PopupBattleFieldUnitList::UpdateUI});
}
void PopupBattleFieldUnitList::OnLateUpdate() {
    // Joins several changes of picks in one frame into one sort and fill.
    if (m_isOld) UpdateUnitGrid();
}

// ---- The tabs: heroes are sorted by one of the field's grounds. The chosen tab is stored for each field

struct GroundTab {
    const char* button;
    int index;  // index in BattleField::tileId
};
// The names must match the button objects under the strip: they serve to find the labels, to
// recognise the tapped tab and as the stored value. The first entry is also the default for a
// field with no stored tab.
static constexpr GroundTab tabs[] = {{"Btn_TileAttribute1", 0}, {"Btn_TileAttribute2", 2}};
// Guilds arrange the defence of their facilities on the same list: those have no grounds and no stored decks.
static const BattleField* ShownField() {
    return TheBattle().isBattleFieldDefenseMode() ? ActingField() : nullptr;
}
static std::string TabKey() {
    // For the field with id 7 the key is "BattleFieldDefenseTabBtn_7". The 0 is not used as a key,
    // because both callers leave earlier when there is no field.
    return Format("BattleFieldDefenseTabBtn_{0}", ShownField() ? ShownField()->id : 0);
}

void PopupBattleFieldUnitList::UpdateTabUI() {
    auto* const strip = object().GetInChildren<ZorvikTabButtons>(true);
    Util::SetObjectVisible(object().Find("BtnQuickDefense"), ShownField() != nullptr);
    if (strip) strip->object().SetActive(ShownField() != nullptr);
    // Without a field there are no grounds to name, and m_sortTileId keeps its value.
    if (!strip || !ShownField()) return;
    for (const GroundTab& tab : tabs)
        if (const Tile* const ground = Rows<Tile>()[ShownField()->tileId.Get(tab.index, 0)])
            Util::SetUILabel(strip->object().Find(std::string(tab.button) + "/Label"), ground->name);
    strip->SelectTab(engine::Stored().GetText(TabKey(), tabs[0].button));
}
void PopupBattleFieldUnitList::OnTabChanged(ZorvikButton& button) {
    const auto tab = std::ranges::find(tabs, button.object().name(), &GroundTab::button);
    // A button that is not in the table, or a tap without a field, changes neither the sorting nor
    // the stored tab.
    if (tab == std::end(tabs) || !ShownField()) return;
    m_sortTileId = ShownField()->tileId.Get(tab->index, 0);
    engine::Stored().SetText(TabKey(), tab->button);
    // The grid is filled in OnLateUpdate(); it is moved to its start here because the order of the
    // heroes is about to change.
    m_isOld = true;
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->SetPostion(0);
}

// ---- The list

PopupBattleFieldUnitList::Heroes PopupBattleFieldUnitList::SortUnits(Heroes heroes) const {
    // The controller must exist; UpdateUnitGrid() checks this before the call.
    const BattleFieldDefenceController& defence = *FieldDefence();
    // The order of the names is the order on the screen, since the groups are joined by index at
    // the end. The last name gives the size of the array and has to stay last.
    enum Group { picked, favourite, ordinary, setAside, elsewhere, count };
    std::array<Heroes, count> groups;
    for (const auto& hero : heroes) {
        // Heroes without the persist mark are left out of the list altogether.
        if (!hero->persist) continue;
        // The first test that fits decides. A hero of another defence group goes to the end even
        // if he is a favourite, and a picked hero with the mark 2 stands among the picked ones
        // rather than with those set aside. Note that 0 is the mark of a favourite; values other
        // than 0 and 2 are ordinary.
        const Group group = defence.IsOtherDefenceGroupUnit(hero->id) ? elsewhere
                            : defence.IsPicked(hero->id)              ? picked
                            : hero->isFavorite() == 0                 ? favourite
                            : hero->isFavorite() == 2                 ? setAside
                                                                      : ordinary;
        groups[group].push_back(hero);
    }
    // Picked heroes follow their index in the defence and not their fitness for the ground.
    std::ranges::sort(groups[picked], {}, [&](const auto& hero) { return defence.GetBFIndex(hero->id); });
    const auto bySuiting =
        Util::GetSortingTileJobDefensePositive(EnumData::SortType::LEV, false, m_sortTileId);
    // The group of heroes from elsewhere is not sorted and keeps the order in which the controller
    // gave them.
    for (const Group group : {favourite, ordinary, setAside}) CompareFunc::Sort(groups[group], bySuiting);
    // The groups hold their own shared pointers, so the parameter can be emptied and used again
    // for the result.
    heroes.clear();
    for (const Heroes& group : groups) heroes.insert(heroes.end(), group.begin(), group.end());
    return heroes;
}

void PopupBattleFieldUnitList::UpdateUnitGrid() {
    m_isOld = false;
    if (!FieldDefence()) return;
    // All cells of one filling share this object. Keeping it in m_list lets UpdateUI() move the
    // selection without filling the grid again.
    m_list = std::make_shared<HeroListSettings>();
    m_list->useCost = false;
    m_list->OnSelect = {this, &PopupBattleFieldUnitList::OnClickHero};
    std::vector<UnitCellData> entries;
    for (const auto& hero : SortUnits(FieldDefence()->GetUserUnits()))
        entries.push_back({.list = m_list, .userUnit = hero, .tileId = m_sortTileId});
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(entries));
    // Needed after the filling, because the new settings do not have a selected hero yet.
    UpdateUI();
}

void PopupBattleFieldUnitList::UpdateUI() {
    const BattleFieldDefenceController* const defence = FieldDefence();
    if (!defence) return;
    const int unitId = defence->arrangedUnitId();
    const auto hero = defence->GetUserUnitFromID(unitId);
    const bool isPicked = defence->IsPicked(unitId);
    // The button is on only when there is an arranged hero and the controller gives no reason
    // against him. Its label depends on whether he is picked: the same button places a hero or
    // takes him back.
    Util::SetButtonEnable(object().Find("BtnDefense"), hero && defence->WhyNotPick(unitId).IsEmpty());
    Util::SetUILabel(object().Find("BtnDefense/Label"), isPicked ? "배치취소" : "방어배치");
    // With 3 heroes picked and room for 10 this reads "3/10".
    Util::SetUILabel(object().Find("UnitNum"), {"{0}/{1}", static_cast<int>(defence->pickedUnitIds().size()),
                                                defence->GetDefUnitMaxNum()});
    // Set before Refresh(), so that the cells are redrawn with the new selection. Without a hero
    // it becomes null and no cell is selected.
    if (m_list) m_list->selected = hero.get();
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->Refresh();
}

// ---- Taps

void PopupBattleFieldUnitList::OnClickHero(UserUnit& hero) {
    // Done before the attempt to pick, so the tapped hero becomes the arranged one even if he
    // cannot be picked.
    FieldDefence()->SetArrangedUnitId(hero.id);
    // The camera moves only if the attempt succeeded and the hero is picked afterwards.
    if (!FieldDefence()->TryPick(hero.id) || !FieldDefence()->IsPicked(hero.id)) return;
    const UnitData* const unit = TroopMan::instance().GetUnitBySrl(hero.srl);
    if (const auto* const panel = object().GetInParents<PanelBattleFieldDefense>(); panel && unit)
        panel->FocusUnit(*unit);
}

void PopupBattleFieldUnitList::OnClickDefense() {
    BattleFieldDefenceController& defence = *FieldDefence();
    const auto hero = defence.GetUserUnitFromID(defence.arrangedUnitId());
    if (!hero) return;
    // A hero who is not picked is made ready for placing; from here on the code deals with a
    // picked one, who is taken off the map.
    if (!defence.IsPicked(hero->id)) return defence.ReadyArrangeUnit();
    if (UnitData* const unit = TroopMan::instance().GetUnitBySrl(hero->srl)) defence.PullOutUniArrange(*unit);
    defence.SetArrangedUnitId(hero->id);  // the removed hero stays selected, and can be placed again at once
}

void PopupBattleFieldUnitList::OnClickBtnAutoAssign() {
    FieldDefence()->SetAutoDefenceDeck();
    if (auto* const panel = object().GetInParents<PanelBattleFieldDefense>()) panel->ShowUnitList(false);
}
void PopupBattleFieldUnitList::OnClickBtnAutoAssignCancel() { FieldDefence()->UnPickAll(); }

// The panel runs the question, because this list can be hidden before the player answers.
void PopupBattleFieldUnitList::OnClickQuickDefense() {
    auto* const panel = object().GetInParents<PanelBattleFieldDefense>();
    if (!panel) return;
    // Started before the list is hidden in the next line.
    panel->StartRoutine(AskForQuickDeck());
    panel->ShowUnitList(false);
}
// Static, so the routine has no pointer to the list while it waits.
engine::Routine PopupBattleFieldUnitList::AskForQuickDeck() {
    constexpr auto mode = EnumData::BattleMode::BattleFieldDefenseDeck;
    auto* const popup = PanelPopup3Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("확인");
    popup->SetLabel2(Util::GetQuickBattleDeckConfirmPopupCenterText(mode));
    popup->SetButton2("저장");
    popup->SetButton3("배치");
    popup->ShowPanel();
    const PopupAnswer answer = co_await WaitForAnswer(popup);
    using enum EnumData::QuickBattleDeckAction;
    // The answers match the labels above: the second button saves a deck and the third one places
    // it. Another answer ends the routine without opening anything.
    if (answer == PopupAnswer::second) PopupQuickBattleDeck::Show(mode, save);
    if (answer == PopupAnswer::third) PopupQuickBattleDeck::Show(mode, assign);
}
