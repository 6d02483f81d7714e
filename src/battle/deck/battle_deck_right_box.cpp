/*
 * Fills the panel about one hero, handed in through SetUserUnit, and answers the taps on it.
 * UpdateUI is the common way in: it hides the parts when there is no hero or the formation is
 * shown, and otherwise refreshes the stats and then the pages for equipment, runes and bonds.
 * Those pages do no work while they are inactive, so a change of tab first switches the pages and
 * then calls UpdateUI. The equipment popups get UpdateUI as their callback, and the rune request
 * calls it after the reply. The battle mode and the enclosing BattleDeck, which may be absent,
 * decide what is shown at all.
 */
#include "battle/deck/battle_deck_right_box.h"

#include "battle/deck/battle_deck.h"
#include "battle/deck/battle_deck_left_box.h"
#include "battle/deck/battle_modes.h"
#include "battle/deck/ui_tile_attribute_info.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/items.h"
#include "data/tables/relations.h"
#include "data/tables/runes.h"
#include "data/tables/units.h"
#include "engine/device/collider.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/sprite.h"
#include "guildwar/lobby/barracks.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "heroes/details/unit_energy.h"
#include "heroes/items/popup_item_equip.h"
#include "heroes/lists/popup_hero_list.h"
#include "heroes/relations/popup_relation_book.h"
#include "heroes/relations/relation_actions.h"
#include "heroes/runes/popup_rune_passive_list.h"
#include "heroes/runes/rune_requests.h"
#include "heroes/treasures/popup_quick_equip.h"
#include "net/http_request.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/goods/user_items.h"
#include "player/goods/user_runes.h"
#include "player/goods/user_treasures.h"
#include "player/my_user_data.h"
#include "player/units/unit_picks.h"
#include "player/units/user_unit_relations.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "pvp/arena/arena_synergy.h"
#include "social/board/panel_board.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/equip_ui.h"
#include "ui/widgets/heroes/favorite_marks.h"
#include "ui/widgets/heroes/rune_slot_ui.h"
#include "ui/widgets/heroes/stat_meters.h"
#include "ui/widgets/heroes/unit_common_profile.h"
#include "ui/widgets/heroes/unit_sprite_rotate.h"

COMPONENT(BattleDeckRightBox)

void BattleDeckRightBox::Describe(engine::ComponentClass& type) {
    type.Operation("ChangeRuneSlot", &BattleDeckRightBox::ChangeRuneSlot);
    type.Operation("EquipRecentQuickSlot", &BattleDeckRightBox::EquipRecentQuickSlot);
    type.Operation("OnBtnQuickEquip", &BattleDeckRightBox::OnBtnQuickEquip);
    type.Operation("ShowNextRelation", &BattleDeckRightBox::ShowNextRelation);
    type.Operation("OnClickUnitInfo", &BattleDeckRightBox::OnClickUnitInfo);
    type.Operation("OnClickUnitList", &BattleDeckRightBox::OnClickUnitList);
    type.Operation("OnBtnBoard", &BattleDeckRightBox::OnBtnBoard);
    type.Operation("OnClickRunePassiveListBtn", &BattleDeckRightBox::OnClickRunePassiveListBtn);
    type.Operation("ShowRelationBook", &BattleDeckRightBox::ShowRelationBook);
    type.Operation("ShowPrevRelation", &BattleDeckRightBox::ShowPrevRelation);
}

// In battles between players the details are about the fight alone; for a barracks, about what the hero is
// worth there.
void BattleDeckRightBox::ShowLayout() {
    using enum EnumData::BattleMode;
    // Without an enclosing BattleDeck the panel counts as one for battle, so the mode alone
    // decides.
    const auto* const deck = object().GetInParents<BattleDeck>();
    const bool isForBattle = !deck || deck->type() == BattleDeck::Type::BattleDeck;
    const auto mode = TheBattle().battleMode();
    const bool isGuildWar = isForBattle && mode == GuildWar;
    Util::SetObjectVisible(object().Find("Parts/GuildWar_Info"), isGuildWar);
    Util::SetObjectVisible(object().Find("Parts/EquipTabs"), !isGuildWar);
    Util::SetObjectVisible(object().Find("Parts/Unit_Info/Energy"), !isGuildWar);
    // The tabs are hidden in a guild war, so no tap on them could put these pages away; they are
    // hidden here, all four.
    if (isGuildWar)
        for (const char* const page : {"Equip_Info", "Rune_Info", "Relation_Info", "Ground_Info"})
            Util::SetObjectVisible(object().Find("Parts/" + std::string(page)), false);
    constexpr std::array fights{AnnihilationWar,
                                Competition_Annihilation,
                                Competition_Brawl,
                                ThousandBattle,
                                BattleField,
                                GuildWar,
                                Arena};
    engine::Object* const buttons = object().Find("Parts/Buttons");
    if (!buttons) return;
    // Both conditions count: in a deck of another type the button stays even if the mode is among
    // the fights above, while in a battle deck it goes for Arena and stays for Siege.
    Util::SetObjectVisible(buttons->Find("BtnBoard"), !isForBattle || std::ranges::count(fights, mode) == 0);
    Util::SetObjectVisible(buttons->Find("BtnUnitList"), mode != Arena);  // it lists the player's own heroes
    // The row is laid out last, when it is settled which buttons are visible.
    if (auto* const row = buttons->Get<engine::Grid>()) row->Reposition();
}

// Runs each time the panel is enabled, so everything it registers must either be taken off in
// OnDisabled or be removed before it is added.
void BattleDeckRightBox::OnEnabled() {
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Parts/EquipTabs")) {
        const engine::Event<ZorvikButton&>::Handler handler{this, &BattleDeckRightBox::OnEquipTab};
        // OnDisabled leaves this handler in place. Without the removal, each further enabling
        // would add it once more and one tap would run OnEquipTab several times.
        tabs->OnTabChanged.Remove(handler);
        tabs->OnTabChanged.Add(handler);
        tabs->CanSelectRepeatedly = true;
        const UserOptions& options = UserOptions::instance();
        // Whether a tab exists depends on the player's options and the mode. The ground tab asks
        // only whether there is an id, so an id of 0, as for a ThousandBattle without a stage,
        // still shows it.
        const std::pair<const char*, bool> pages[] = {
            {"BtnRune_Info",
             options.runeEnable && !TheBattle().isArenaMode() && !TheBattle().isScenarioClassicMode()},
            {"BtnRelation_Info", options.relationEnabled},
            {"BtnTitleAttribute", Util::GetBattleGround(TheBattle().battleMode()).has_value()}};
        for (const auto& [name, isOpen] : pages) Util::SetObjectVisible(tabs->object().Find(name), isOpen);
        if (auto* const row = tabs->object().Get<engine::Grid>()) row->Reposition();
        // Comes after the handler is set, so that a change made here can reach OnEquipTab.
        tabs->SelectTab(0);
    }
    // Has to follow the choice of the tab: OnEquipTab shows the page of its button, and in a guild
    // war ShowLayout must hide that page again.
    ShowLayout();
    // Each of these needs its counterpart in OnDisabled; otherwise a disabled panel would go on
    // being refreshed, and an enabled one would hear the same news twice.
    Mine().userRuneSlots->deserializeCallback.Add({this, &BattleDeckRightBox::UpdateUnitRune});
    Mine().userArenaUnits->deserializeCallback.Add({this, &BattleDeckRightBox::UpdateArenaUnit});
    UpdateUI();
}
void BattleDeckRightBox::OnDisabled() {
    Mine().userRuneSlots->deserializeCallback.Remove({this, &BattleDeckRightBox::UpdateUnitRune});
    Mine().userArenaUnits->deserializeCallback.Remove({this, &BattleDeckRightBox::UpdateArenaUnit});
}
// New arena data matters only while the heroes shown come from the arena. A missing hero needs no
// check here, as UpdateUI makes it.
void BattleDeckRightBox::UpdateArenaUnit() {
    if (TheBattle().isArenaMode()) UpdateUI();
}

// Keeps the chosen relation if the new hero belongs to it as well, so going from one member to
// another doesn't change the relation on view. Otherwise the id becomes 0, and ShownRelation falls
// back to the hero's first relation. An empty pointer is allowed and hides the parts.
void BattleDeckRightBox::SetUserUnit(UnitPointer unit) {
    m_userUnit = std::move(unit);
    if (!m_userUnit || !PermanentDataUtil::IsRelationUnit(m_userUnit->id, m_relationId)) m_relationId = 0;
    UpdateUI();
}

// The early return is what lets the methods below use m_userUnit: UpdateUnitInfo and
// UpdateUnitItems dereference it without a check of their own.
void BattleDeckRightBox::UpdateUI() {
    Util::SetObjectVisible(object().Find("Parts"), m_userUnit && !m_showsFormation);
    if (!m_userUnit || m_showsFormation) return;
    UpdateUnitInfo();
    UpdateUnitItems();
    UpdateUnitRune();
    UpdateUnitRelation();
    const auto* const ground = object().GetInChildren<UITileAttributeInfo>();
    // Modes without a ground give no id, and the ground page is then left untouched.
    const auto mapId = Util::GetBattleGround(TheBattle().battleMode());
    if (ground && mapId) ground->UpdateUI(TheBattle().battleMode(), *mapId, *m_userUnit);
}

// Swaps the hero's details for the formation and back. A brawl has its own view of the army, so at
// most one of the two objects is visible, and neither when isShown is false.
void BattleDeckRightBox::ShowFormation(bool isShown) {
    m_showsFormation = isShown;
    const bool isBrawl = TheBattle().isCompetitionBrawlMode();
    Util::SetObjectVisible(object().Find("Formation"), isShown && !isBrawl);
    Util::SetObjectVisible(object().Find("BrawlArmy"), isShown && isBrawl);
    if (auto* const deck = object().GetInParents<BattleDeck>()) {
        // The button names what the next tap leads to, not what is on view: the hero's info while
        // the formation is shown, the formation otherwise.
        Util::SetUILabel(deck->object().Find("BottomButtons/BtnFormation/Label"),
                         isShown ? "장수 정보" : "진형");
        // Needed only on showing, so that the view which has just appeared catches up with the
        // present picks.
        if (isShown) deck->OnPicksChanged();
    }
    UpdateUI();
}

// ---- The hero's stats

void BattleDeckRightBox::UpdateUnitInfo() const {
    // Parts/Unit_Info must exist in the layout, as it is dereferenced at once; the widgets inside
    // it are optional and checked one by one. SetUnitInfo comes before the power and the meters
    // are read from the hero.
    const engine::Object& info = *object().Find("Parts/Unit_Info");
    m_userUnit->SetUnitInfo(true);  // heroes go into battle at their full strength
    const UserUnit& hero = *m_userUnit;
    Util::SetUILabel(info.Find("Power/Value"), Util::Commify(hero.combatPower()));
    if (auto* const profile = info.GetInChildren<UnitCommonProfile>(true)) profile->UpdateUI(hero);
    if (auto* const meter = info.GetInChildren<UnitStatMeter>(true)) meter->SetUserUnit(&hero);
    if (auto* const meter = info.GetInChildren<TroopsStatMeter>(true)) {
        // These are the same unbuffed troop stats from which UpdateGuildWarInfo takes its value,
        // so the meter and the barracks' figure agree.
        if (TheBattle().isGuildWarMode())
            meter->SetStats(hero.GuildWarTroopStatNoBuff(), {});
        else
            meter->SetUserUnitStat(hero);
    }
    ShowStage();
    UpdateGuildWarInfo();
    if (auto* const energy = info.GetInChildren<UnitEnergy>(true)) energy->ShowPanel(true, m_userUnit);
    // Outside the arena 0 is set rather than nothing, so that the type of a hero shown earlier
    // doesn't linger.
    if (auto* const kind = info.GetInChildren<ArenaSynergyTypeUI>(true))
        kind->SetSynergyType(TheBattle().isArenaMode() ? hero.unitSynergyType() : 0);
    if (auto* const mark = info.GetInChildren<UnitFavoriteUI>(true)) {
        mark->SetUserUnit(m_userUnit);
        if (auto* const box = mark->object().Get<engine::BoxCollider>())
            box->SetEnabled(!TheBattle().isArenaMode());  // heroes of the arena aren't the player's own
        // A tap on the mark makes the left list gather its heroes anew. That call only sets a flag
        // there, so several taps within a frame cost one rebuild.
        mark->OnClickHandler = {this, [this](UnitFavoriteUI&) {
                                    if (auto* const deck = object().GetInParents<BattleDeck>())
                                        deck->battleDeckLeftBox()->UpdateUI();
                                }};
    }
}

// On high screens there is room for the hero's figure and story.
void BattleDeckRightBox::ShowStage() const {
    constexpr float neededHeight = 760;
    const auto* const area = Util::GetSpecificComponent<engine::Widget>(&object(), "Parts");
    engine::Object* const stage = object().Find("Parts/Stage");
    if (!area || !stage) return;
    // A height of exactly 760 still shows the stage; at 759 it is hidden, and the return below
    // spares the work of filling it.
    stage->SetActive(area->height() >= neededHeight);
    if (!stage->IsActive()) return;
    if (auto* const figure = stage->GetInChildren<UnitSpriteRotate>()) figure->Show(LookOf(*m_userUnit));
    // The row can be missing. The label is then set to an empty text, as it would otherwise keep
    // the story of the hero before.
    const Hero* const known = Rows<Hero>()[m_userUnit->unitInfo()->heroId];
    Util::SetUILabel(stage->Find("Story"), known ? LocalizedText(known->desc) : LocalizedText());
}

void BattleDeckRightBox::OnClickUnitInfo() { PanelUnitTreeInfo::ShowPopup(m_userUnit); }
void BattleDeckRightBox::OnClickUnitList() { PopupHeroList::Show(m_userUnit); }
void BattleDeckRightBox::OnBtnBoard() {
    if (m_userUnit) PanelBoard::Show(EnumData::BoardType::Unit, m_userUnit->id, m_userUnit->skinItemId);
}

// Shows what the barracks trains, and how much of it comes from the hero's runes and traits.
void BattleDeckRightBox::UpdateGuildWarInfo() const {
    const engine::Object* const area = object().Find("Parts/GuildWar_Info");
    // Nothing is filled while the area is hidden, which ShowLayout decides, or while no barracks
    // is picked, because None has no row in the table below.
    const auto barracks = GuildWarBarracks::instance().picked();
    if (!area || !area->IsActive() || barracks == GuildWarBarracks::Type::None) return;
    struct Stat {
        const char *name, *bonus;
    };
    constexpr std::array<Stat, GuildWarBarracks::kinds> stats{{{"장수 공격력", "공격력 +{0}%"},
                                                               {"장수 방어력", "방어력 +{0}%"},
                                                               {"장수 정신력", "정신력 +{0}%"},
                                                               {"장수 순발력", "순발력 +{0}%"},
                                                               {"장수 사기", "사기 +{0}%"}}};
    // The types count from 1 and the rows from 0: type 1 reads the first row, the attack. The rows
    // must therefore stay in the order of GuildWarBarracks::Type.
    const Stat& stat = stats[static_cast<std::size_t>(ToInt(barracks) - 1)];
    Util::SetUILabel(area->Find("Stat"), stat.name);
    // LookOf supplies a pointer to a member, which picks this barracks' one value out of the troop
    // stats.
    Util::SetUILabel(area->Find("StatValue"), Util::Commify(m_userUnit->GuildWarTroopStatNoBuff().*
                                                            GuildWarBarracks::LookOf(barracks).value));
    for (const auto& [name, points, most] :
         {std::tuple("Rune", m_userUnit->GetRunePoint(), UserUnit::mostRunePoints),
          {"Passive", m_userUnit->GetUsedPassivePoint(), UserUnit::mostPassivePoints}}) {
        const engine::Object* const row = area->Find(name);
        if (!row) continue;
        // The casts make this a division of floats, so half of the possible points fill half of
        // the gauge; whole numbers would leave it at 0 until the very end.
        if (auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(row, "Gauge"))
            bar->SetValue(static_cast<float>(points) / static_cast<float>(most));
        Util::SetUILabel(row->Find("Points"), Format("{0}/{1}", points, most));
        Util::SetUILabel(row->Find("Bonus"),
                         {stat.bonus, Util::Commify(points / UserUnit::pointsOfOnePercent)});
    }
}

// ---- The hero's equipment

void BattleDeckRightBox::OnEquipTab(ZorvikButton& tab) {
    // Pairs each tab button, by its object's name, with its page. Exactly the page whose button
    // matches is shown; a button with a name not listed here would hide all four.
    constexpr std::pair<const char*, const char*> pages[] = {{"BtnEquip_Info", "Parts/Equip_Info"},
                                                             {"BtnRune_Info", "Parts/Rune_Info"},
                                                             {"BtnRelation_Info", "Parts/Relation_Info"},
                                                             {"BtnTitleAttribute", "Parts/Ground_Info"}};
    for (const auto& [button, page] : pages)
        Util::SetObjectVisible(object().Find(page), tab.object().name() == button);
    // Must come after the pages are switched: a page that was inactive has skipped its updates and
    // may still show another hero.
    UpdateUI();
}

// Gear and treasures share one tap handler. It reads m_userUnit at the time of the tap, not the
// hero for whom it was set.
void BattleDeckRightBox::UpdateUnitItems() {
    const engine::Object* const area = object().Find("Parts/Equip_Info");
    if (!area || !area->IsActive()) return;
    const engine::Callback<void(ItemUI&)> showItem{
        this, [this](ItemUI& icon) {
            // An empty slot opens the popup for equipping that kind of slot; a filled one goes on
            // to the tooltip.
            if (!icon.itemData()) return PopupItemEquip::ShowPopup(m_userUnit, icon.slotType());
            Util::ShowTooltip(
                PrefabsLib::itemTooltip(),
                {.id = icon.itemData()->id, .userUnit = m_userUnit, .userItem = icon.userItem()});
        }};
    if (auto* const items = Util::GetSpecificComponent<EquipUI>(area, "Items")) {
        items->SetUserUnit(m_userUnit);
        items->SetOnClickHandler(showItem);
    }
    if (auto* const treasures = Util::GetSpecificComponent<EquipUI>(area, "Treasures")) {
        treasures->SetUserUnitForTresureEquip(m_userUnit);
        treasures->SetOnClickNoCheckValidHandler(showItem);
    }
    // Null in the arena and when there is no last set; the button is then disabled and its label
    // names only its purpose.
    const UserTreasureQuickSlot* const recent = RecentQuickSlot();
    Util::SetButtonEnable(area->Find("BtnQuickEquip"), !TheBattle().isArenaMode());
    Util::SetButtonEnable(area->Find("BtnRecentEquip"), recent);
    // Three cases: no set gives the general label, an unnamed set with deckId 2 gives "장비 2", and
    // a named one its name. The name goes in as an argument, so it isn't itself taken for the text
    // with placeholders.
    Util::SetUILabel(area->Find("BtnRecentEquip/Label"), !recent ? LocalizedText("최근 착용")
                                                         : recent->name.empty()
                                                             ? LocalizedText("장비 {0}", recent->deckId)
                                                             : LocalizedText("{0}", recent->name));
}

// The treasure set that the hero has last put on.
const UserTreasureQuickSlot* BattleDeckRightBox::RecentQuickSlot() const {
    // Dereferences m_userUnit outside the arena, so callers make sure of a hero first.
    return TheBattle().isArenaMode() ? nullptr : PopupQuickEquip::LastEquipped(*m_userUnit);
}
void BattleDeckRightBox::OnBtnQuickEquip() {
    if (m_userUnit) PopupQuickEquip::Show(m_userUnit, {this, &BattleDeckRightBox::UpdateUI});
}
// Puts the last treasure set on again, unless the hero already wears all of it; then a message
// takes the place of the request.
void BattleDeckRightBox::EquipRecentQuickSlot() {
    const UserTreasureQuickSlot* const recent = m_userUnit ? RecentQuickSlot() : nullptr;
    if (!recent) return;
    const UserItems& items = *Mine().items;
    const auto wears = [&](std::uint64_t wanted, std::uint64_t worn) {
        // A treasure of the set that the player no longer has counts as worn if the slot is empty:
        // with wanted 77 gone and worn 0 the result is true. Without this, a set with a lost piece
        // would never count as worn and each tap would send it again.
        return wanted == worn || (!items[wanted] && worn == 0);
    };
    if (wears(recent->weapon, m_userUnit->weaponTre()) && wears(recent->armor, m_userUnit->armorTre()) &&
        wears(recent->kit, m_userUnit->kitTre()))
        return PanelPopupCenterText::Show("현재 같은 장비들을 착용 중입니다.", PanelPopupCenterText::toRead);
    // The callback refreshes whichever hero is selected when it runs.
    recent->EquipToUnit(*this, *m_userUnit, {this, &BattleDeckRightBox::UpdateUI});
}

// ---- The hero's runes

void BattleDeckRightBox::UpdateUnitRune() {
    const engine::Object* const area = object().Find("Parts/Rune_Info");
    if (!m_userUnit || !area) return;
    // Stands before the check of the page because the tab's label is visible even when another
    // page is open. Page indexes start at 0 and are shown from 1.
    Util::SetUILabel(object().Find("Parts/EquipTabs/BtnRune_Info/Label"),
                     {"보패{0}", m_userUnit->runeSlotIndex() + 1});
    if (!area->IsActive()) return;
    const auto& page = Mine().userRuneSlots->GetPage(m_userUnit->id, m_userUnit->runeSlotIndex());
    int number = 0;
    for (RuneSlotUI* const rune : area->GetAllInChildren<RuneSlotUI>(true)) {
        // The slots are numbered from 1 in the order in which the children are found. The
        // increment happens here, so this line must stay ahead of SetUserRune, which uses the same
        // number. The tap handlers copy the place and so keep the page and number they were set up
        // with.
        const RuneUtil::Place place{m_userUnit, m_userUnit->runeSlotIndex(), ++number};
        rune->SetUserRune(page, number);
        rune->SetOnClick({this, [place] { RuneUtil::OnPlaceTapped(place); }});
        rune->SetOnPassiveClick({this, [place] { RuneUtil::OnPassiveTapped(place); }});
    }
}

void BattleDeckRightBox::OnClickRunePassiveListBtn() {
    if (m_userUnit) PopupRunePassiveList::Show(m_userUnit, m_userUnit->runeSlotIndex());
}

// Asks the server for the hero's next rune page. After an error neither the message nor the
// refresh follows.
engine::Routine BattleDeckRightBox::RequestRuneSlot() {
    constexpr int pages = ClientConst::maxRuneSlotCount;
    // The copy keeps the hero alive while the reply is awaited, and ties the message to the hero
    // for whom the request was sent, even if another is selected meanwhile.
    const UnitPointer hero = m_userUnit;
    // The remainder leads from the last page back to the first: at index pages - 1 the next index
    // is 0.
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/rune/changeRuneSlot",
        {{"unitId", hero->id}, {"runeSlotIndex", (hero->runeSlotIndex() + 1) % pages}});
    if (RuneUtil::ShowResponseError(reply)) co_return;
    // Reads the index from the hero again instead of reusing the requested one, so the message
    // names the page that the hero's data holds after the reply.
    PanelPopupCenterText::Show({"보패 조합 {0}번이 적용되었습니다.", hero->runeSlotIndex() + 1},
                               PanelPopupCenterText::toRead);
    UpdateUI();
}

// ---- The hero's bonds with others

static const UserUnits& Heroes() {
    // The faces must be looked up among the same heroes from which the deck is made, or a hero at
    // hand would look like a missing one.
    return TheBattle().isArenaMode() ? *ArenaOwnData::instance().units : *Mine().units;
}

// Gives the chosen relation, the first one if m_relationId isn't among the hero's relations, as
// with 0, or null if the hero has none. Needs a hero.
const RelationList* BattleDeckRightBox::ShownRelation() const {
    const auto relations = PermanentDataUtil::GetRelationList(m_userUnit->id);
    const auto shown = std::ranges::find(relations, m_relationId, &RelationList::id);
    return shown != relations.end() ? *shown : relations.empty() ? nullptr : relations.front();
}
void BattleDeckRightBox::ShowOtherRelation(int step) {
    const auto relations = PermanentDataUtil::GetRelationList(m_userUnit->id);
    if (relations.empty()) return;
    const int count = static_cast<int>(relations.size());
    // The list isn't empty here, so ShownRelation returns one of its entries and the search
    // succeeds.
    const int place = static_cast<int>(std::ranges::find(relations, ShownRelation()) - relations.begin());
    // Adding count keeps the sum from going negative: with 3 relations, a step of -1 from place 0
    // gives (0 - 1 + 3) % 3 = 2, the last one. A step of 1 from place 2 gives 0.
    m_relationId = relations[static_cast<std::size_t>((place + step + count) % count)]->id;
    UpdateUnitRelation();
}

// Opens the book at the relation on view, including the first one taken as a fallback.
void BattleDeckRightBox::ShowRelationBook() {
    const RelationList* const relation = m_userUnit ? ShownRelation() : nullptr;
    if (relation) PopupRelationBook::Show(relation->id);
}

// Makes its own checks of hero and page, since it is called from outside UpdateUI as well.
void BattleDeckRightBox::UpdateUnitRelation() {
    const engine::Object* const area = object().Find("Parts/Relation_Info");
    if (!m_userUnit || !area || !area->IsActive()) return;
    const RelationList* const relation = ShownRelation();
    const bool hasOthers = PermanentDataUtil::GetRelationList(m_userUnit->id).size() > 1;
    Util::SetUILabel(area->Find("Name"), relation ? LocalizedText(relation->name) : "인연이 없습니다.");
    for (const char* const arrow : {"Prev", "Next"}) Util::SetObjectVisible(area->Find(arrow), hasOthers);
    const bool isCompleted = relation && Mine().unitRelations->IsCompleted(relation->id);
    const engine::Object* const faces = area->Find("Face");
    // The layout sets how many faces there can be. Those beyond the members are hidden: 3 members
    // and 5 faces leave faces 3 and 4 inactive.
    for (int i = 0; faces && i < faces->childCount(); ++i) {
        const bool isMember = relation && i < static_cast<int>(relation->unitId.size());
        faces->Child(i)->SetActive(isMember);
        if (isMember) ShowFace(*faces->Child(i), relation->unitId[static_cast<std::size_t>(i)], isCompleted);
    }
}

// Shows one member of the relation. A hero the player lacks still gets a face, but a gray one with
// skin 0 and no number.
void BattleDeckRightBox::ShowFace(engine::Object& face, int unitId, bool isCompleted) {
    const auto& hero = Heroes().GetUserUnitFromID(unitId);
    constexpr engine::Color gold{1, 0.83f, 0.4f}, white, gray{0.4f, 0.4f, 0.4f};
    Util::SetUISpriteColor(&face, isCompleted ? gold : white);
    if (auto* const picture = Util::GetSpecificComponent<engine::TextureView>(&face, "Picture")) {
        picture->SetTexture(
            SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(unitId, hero ? hero->skinItemId : 0));
        picture->SetColor(hero ? white : gray);
    }
    const auto* const deck = object().GetInParents<BattleDeck>();
    const bool isDeck = deck && deck->type() == BattleDeck::Type::BattleDeck;
    // Only a battle deck asks for the picks; elsewhere, or without the hero, an empty place stands
    // in and the number stays hidden.
    const DeckPlace place = hero && isDeck ? Util::GetUnitPickInfos(*hero) : DeckPlace();
    Util::SetObjectVisible(face.Find("Num"), place.picked && place.bfIndex);
    Util::SetUISpriteColor(face.Find("Num"), Util::GetSquadFrameColor(place.squad.value_or(0)));
    // The index counts from 0 and the label from 1, so index 0 reads "1". It is checked separately
    // because it may be empty.
    if (place.bfIndex) Util::SetUILabel(face.Find("Num/Label"), std::to_string(*place.bfIndex + 1));
    // Replaces the former handler, since a face is filled again for other heroes; an added one
    // would answer for the earlier hero too. It holds the id, so the hero is looked up at the time
    // of the tap.
    Util::ReplaceButtonClick(&face, {this, [this, unitId] { OnClickRelationUnitFace(unitId); }});
}

// A missing hero opens the submenu for its id, one whom the battle lets in is selected and
// scrolled to, and anyone else gets a message, as happens too without a deck around the panel. The
// search goes through source(), not the filtered list, and compares pointers, so both must hold
// the same objects.
void BattleDeckRightBox::OnClickRelationUnitFace(int unitId) {
    const auto hero = Heroes().GetUserUnitFromID(unitId);
    auto* const deck = object().GetInParents<BattleDeck>();
    BattleDeckLeftBox* const list = deck ? deck->battleDeckLeftBox() : nullptr;
    if (!hero)
        UnitRelationUIUtil::OpenUnitSubmenuPopup(unitId, true);
    else if (list && std::ranges::count(list->source(), hero) > 0)
        list->SelectUnit(*hero, true);
    else
        PanelPopupCenterText::Show("이번 전투에 출진할 수 없는 장수입니다.", 1);
}
