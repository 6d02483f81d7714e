/*
 * Lists the heroes of the current run with their treasures and passives, and offers promotion if
 * the popup was opened for it. UpdateGridUI rebuilds the rows in the stored order and ends in
 * OnSelectItem, which marks the selected row and sets up the promotion button. It runs on opening,
 * on a change of tab, when the units' data is read anew and after a promotion. m_selected holds
 * the srl of the chosen hero and links the rows, which are named by it, with Promote.
 */
#include "pvp/arena/popup_arena_units_info.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/arena.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/grid.h"
#include "heroes/growth/popup_get_unit_effect.h"
#include "heroes/items/popup_item_equip.h"
#include "net/http_request.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "pvp/arena/arena_synergy.h"
#include "pvp/arena/arena_util.h"
#include "pvp/arena/popup_arena_passive_equip.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/popup_question.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(PopupArenaUnitsInfo)

using UnitSortType = PopupArenaUnitsInfo::UnitSortType;
using EnumData::ArenaLockState;

// The user's id is part of the key, so players sharing a device keep their own order.
static std::string SortKey() { return Format("ArenaUnitFilter_{0}", Mine().info->uid); }
static UnitSortType SortNow() {
    return UnitSortType{engine::Stored().GetInt(SortKey(), ToInt(UnitSortType::Join))};
}
// Null means that the hero can't be promoted: its preset is unknown or names no existing next one.
static const ArenaPreset* NextOf(const UserArenaUnit& unit) {
    const ArenaPreset* const preset = Rows<ArenaPreset>()[unit.presetId];
    return preset ? Rows<ArenaPreset>()[preset->nextPreset] : nullptr;
}

void PopupArenaUnitsInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnTreasureListButton", &PopupArenaUnitsInfo::OnTreasureListButton);
    type.Operation("OnPassiveListButton", &PopupArenaUnitsInfo::OnPassiveListButton);
    type.Operation("OnPromotionButton", &PopupArenaUnitsInfo::OnPromotionButton);
}

void PopupArenaUnitsInfo::Show(bool showPromotion) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupArenaUnitsInfo>(PrefabsLib::popupArenaUnitsInfo());
    if (!popup) return;
    // Must be set before ShowPanel, because filling the panel already decides whether the
    // promotion button shows.
    popup->m_showPromotion = showPromotion;
    popup->ShowPanel();
}

void PopupArenaUnitsInfo::ShowPanelImpl() {
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) {
        // Tabs count from 0 but the stored order from 1, so the third tab is stored as 3 and
        // selected again as 2. A stored 0 would give -1 and is raised to the first tab. The
        // handler is added afterwards, so this selection neither stores the order nor draws the
        // grid.
        tabs->SelectTab(std::max(0, ToInt(SortNow()) - 1));
        tabs->OnTabChanged.Add({this, &PopupArenaUnitsInfo::OnTabChanged});
    }
    Mine().userArenaUnits->deserializeCallback.Add({this, &PopupArenaUnitsInfo::UpdateGridUI});
    UpdateGridUI();
}

void PopupArenaUnitsInfo::OnTabChanged(ZorvikButton& tab) {
    // Stored first, since UpdateGridUI sorts by the stored order.
    engine::Stored().SetInt(SortKey(), tab.object().siblingIndex() + 1);
    UpdateGridUI();
}

// ---- The list

std::vector<PopupArenaUnitsInfo::UnitPointer> PopupArenaUnitsInfo::Sorted(UnitSortType order) {
    std::vector<UnitPointer> units;
    for (const UnitPointer& unit : *Mine().userArenaUnits)
        if (!unit->deleted) units.push_back(unit);
    const auto group = Mine().userArenas->GetCurrentUnitGroup();
    // The keys sort upwards and ties keep the order of userArenaUnits. In the default case the
    // keys are equal, so that order stays as it is.
    std::ranges::stable_sort(units, {}, [&](const UnitPointer& unit) {
        const Unit* const row = Rows<Unit>()[unit->unitId];
        const ArenaPreset* const preset = Rows<ArenaPreset>()[unit->presetId];
        switch (order) {
            case UnitSortType::Deck:
                // The key is the hero's index in the deck. One who isn't in it gets the list's
                // size and comes after the deck: with a deck of 5, its heroes have the keys 0 to 4
                // and the others 5.
                return group ? static_cast<int>(std::ranges::find(group->unitList, unit->srl) -
                                                group->unitList.begin())
                             : 0;
            case UnitSortType::Preset:
                // Negated to put the highest group first: groups 1 and 4 give -1 and -4, so 4
                // leads.
                return preset ? -preset->group : 0;
            case UnitSortType::Synergy:
                // The largest key puts a hero without a table row at the end.
                return row ? row->arenaSynergy : INT_MAX;
            default:
                return 0;
        }
    });
    return units;
}

void PopupArenaUnitsInfo::UpdateGridUI() {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!run || !grid) return;
    Util::SetUILabel(object().Find("Coin/Value"), Util::Commify(run->coin));
    Extensions::DeleteChild(*grid);
    const std::vector<UnitPointer> units = Sorted(SortNow());
    for (const UnitPointer& unit : units)
        if (engine::Object* const row = Util::InstantiateOn(PrefabsLib::popupArenaUnitsInfoItem(), grid,
                                                            {.targetName = std::to_string(unit->srl)}))
            UpdateRow(*row, unit);
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
    // The selection survives a redraw if its hero is still listed, otherwise the first row takes
    // it: 12 stays selected among 12 and 15, but among 15 and 20 it passes to 15. For an empty
    // list the old value is kept, and there is no row to mark.
    const bool isThere =
        std::ranges::count(units, m_selected, [](const auto& unit) { return unit->srl; }) > 0;
    OnSelectItem(isThere || units.empty() ? m_selected : units.front()->srl);
}

void PopupArenaUnitsInfo::UpdateRow(engine::Object& row, const UnitPointer& unit) {
    const Unit* const data = Rows<Unit>()[unit->unitId];
    const JobType* const job = data ? Rows<JobType>()[data->jobType] : nullptr;
    const ArenaPreset* const preset = Rows<ArenaPreset>()[unit->presetId];
    if (!job) return;
    // The skin comes from the player's own collection, not from the run's hero; if the player
    // doesn't own the hero, 0 is passed.
    const auto& own = Mine().units->GetUserUnitFromID(data->id);
    Util::SetUITexture(row.Find("Face"),
                       SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(data->id, own ? own->skinItemId : 0));
    if (auto* const synergy = Util::GetSpecificComponent<ArenaSynergyTypeUI>(&row, "Type"))
        synergy->SetSynergyType(data->arenaSynergy);
    Util::SetUILabel(row.Find("Name"), data->name);
    Util::SetUILabel(row.Find("Job"), job->name);
    Util::SetUILabel(row.Find("Preset"), preset ? preset->presetName : Text());
    const auto group = Mine().userArenas->GetCurrentUnitGroup();
    // A hero outside the deck gets the list's size as place, which hides the number. Places count
    // from 0, so place 0 is shown as 1.
    const auto place = group ? std::ranges::find(group->unitList, unit->srl) - group->unitList.begin() : 0;
    Util::SetObjectVisible(row.Find("Number"), group && place < std::ssize(group->unitList));
    Util::SetUILabel(row.Find("Number/Label"), {"{0}", static_cast<int>(place) + 1});
    UpdateTreasures(row, unit);
    UpdatePassives(row, unit);
    Util::ReplaceButtonClick(&row, {this, [this, srl = unit->srl] { OnSelectItem(srl); }});
}

void PopupArenaUnitsInfo::UpdateTreasures(const engine::Object& row, const UnitPointer& unit) {
    using enum EnumData::ItemSlotType;
    // The equipment hangs on the hero in ArenaOwnData, which goes by a different srl than the
    // run's unit, hence the conversion.
    const auto& hero = (*ArenaOwnData::instance().units)[Mine().userArenaUnits->Srl2UnitSrl(unit->srl)];
    const engine::Object* const places = row.Find("Treasure");
    // Icon i, slots[i] and entry i of the job's itemType belong together. The row may hold no more
    // than three treasure icons, since slots is read by the icon's index.
    constexpr EnumData::ItemSlotType slots[] = {WEAPON_TREASURE, ARMOR_TREASURE, KIT_TREASURE};
    for (int i = 0; hero && places && i < places->childCount(); ++i) {
        auto* const icon = places->Child(i)->GetInChildren<ItemUI>(true);
        if (!icon) continue;
        const EnumData::ItemSlotType slot = slots[i];
        const auto& treasure = hero->GetEquipment(slot);
        if (treasure)
            icon->SetUserItemWithUnit(treasure, hero);
        else if (hero->job())
            icon->SetDefaultEquipWithUnit(EnumData::ItemType{hero->job()->itemType.Get(i, 0)}, hero);
        icon->OnClickNoCheckValidHandler = {
            this, [this, srl = unit->srl, hero, treasure, slot](ItemUI&) {
                OnSelectItem(srl);
                if (!treasure) return PopupItemEquip::ShowPopup(hero, slot);
                Util::ShowTooltip(PrefabsLib::itemTooltip(),
                                  {.id = treasure->id, .userUnit = hero, .userItem = treasure});
            }};
    }
}

// Shows the hero's passives: a line separates the fixed ones from those that can be changed.
void PopupArenaUnitsInfo::UpdatePassives(const engine::Object& row, const UnitPointer& unit) {
    const engine::Object* const places = row.Find("Passive");
    const int count = places ? std::min(places->childCount(), static_cast<int>(unit->passives.size())) : 0;
    int bound = 0;
    for (int i = 0; i < count; ++i) {
        const auto& passive = (*Mine().userArenaPassives)[unit->passives[static_cast<std::size_t>(i)]];
        const ArenaPassiveList* const entry =
            passive ? Rows<ArenaPassiveList>()[passive->passiveId] : nullptr;
        // Counts the unbroken run of fixed passives from the start, as bound grows just while it
        // equals i. Locked, locked, free, locked gives 2, because the last one follows a free
        // place.
        if (bound == i && passive && passive->lockState == ArenaLockState::CompleteLock) ++bound;
        auto* const icon = places->Child(i)->GetInChildren<PassiveUI>(true);
        if (!icon) continue;
        icon->SetPassive(entry ? Rows<Passive>()[entry->passive] : nullptr, entry ? entry->value : 0);
        icon->SetShowMinusVal(true);
        icon->SetEquipStateType(entry ? SpecialStateUI::EquipStateType::None
                                      : SpecialStateUI::EquipStateType::EnableEquip);
        // The index is kept for an empty place, where the popup needs to know which place of the
        // hero to fill; a filled one shows its passive's tooltip.
        Util::ReplaceButtonClick(places->Child(i), {this, [this, unit, passive, i] {
                                                        OnSelectItem(unit->srl);
                                                        if (!passive)
                                                            return PopupArenaPassiveEquip::Show(unit, i);
                                                        auto* const tooltip =
                                                            Util::ShowTooltip(PrefabsLib::passiveTooltip());
                                                        if (tooltip)
                                                            tooltip->UpdateArenaPassiveTooltip(passive);
                                                    }});
    }
    engine::Object* const divider = row.Find("Divider");
    // The line needs a place on both sides. This also keeps bound - 1 and bound within the
    // children read below, as the position is set just while the line is active.
    Util::SetObjectVisible(divider, bound > 0 && bound < count);
    // Halfway between the last fixed icon and the first changeable one. Their positions are
    // relative to places, whose own offset is added: icons at 100 and 140 with places at 30 give
    // 120 + 30 = 150.
    if (divider && divider->IsActiveSelf())
        divider->SetLocalPosition(
            {(places->Child(bound - 1)->localPosition().x + places->Child(bound)->localPosition().x) / 2 +
                 places->localPosition().x,
             places->localPosition().y});
}

void PopupArenaUnitsInfo::OnSelectItem(std::uint64_t srl) {
    m_selected = srl;
    const engine::Object* const grid = object().Find("List/Scroll View/Grid");
    for (int i = 0; grid && i < grid->childCount(); ++i)
        Util::SetObjectVisible(grid->Child(i)->Find("Select"), grid->Child(i)->name() == std::to_string(srl));
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    const auto& unit = (*Mine().userArenaUnits)[srl];
    engine::Object* const button = object().Find("Bottom/BtnUnitUpgrade");
    Util::SetObjectVisible(button, m_showPromotion);
    if (!button || !unit || !run) return;
    const bool canRise = NextOf(*unit) != nullptr;
    // NextOf gives null for an unknown preset, so canRise proves that the row read here exists.
    const int cost = canRise ? Rows<ArenaPreset>()[unit->presetId]->upgradeCost : 0;
    Util::SetButtonEnable(button, canRise);
    Util::SetObjectVisible(button->Find("Icon"), canRise);
    Util::SetUILabel(button->Find("Icon/Label"), ArenaUtil::CoinColor(cost), Util::Commify(cost));
}

void PopupArenaUnitsInfo::OnTreasureListButton() {
    PopupItemEquip::ShowPopup(nullptr, EnumData::ItemSlotType::ALL);
}

void PopupArenaUnitsInfo::OnPassiveListButton() { PopupArenaPassiveEquip::Show(nullptr, 0); }

// ---- Promotion

void PopupArenaUnitsInfo::OnPromotionButton() {
    // A tap does nothing in a popup opened without promotion, or while a promotion is running, its
    // question included.
    if (m_showPromotion && !m_request.IsRunning()) m_request = StartRoutine(Promote());
}
engine::Routine PopupArenaUnitsInfo::Promote() {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    // m_selected is read once, so selecting another row while the question or the request is open
    // doesn't change which hero is promoted.
    const UnitPointer unit = (*Mine().userArenaUnits)[m_selected];
    const ArenaPreset* const preset = unit ? Rows<ArenaPreset>()[unit->presetId] : nullptr;
    const Unit* const row = unit ? Rows<Unit>()[unit->unitId] : nullptr;
    const Item* const coin = Rows<Item>()[ClientConst::ArenaCoinItemId];
    if (!run || !preset || !row || !coin) co_return;
    // Fetched before the request and used to the end: should the reply move the unit on to its new
    // preset, NextOf would by then give the one after it.
    const ArenaPreset* const next = NextOf(*unit);
    if (!next) {
        PanelPopup1BtnConfirm::ShowPopup("승급 불가", "해당 장수는 더 이상 승급할 수 없습니다.");
        co_return;
    }
    if (!ArenaUtil::CheckCoins(preset->upgradeCost)) co_return;
    if (!co_await PopupQuestion::Ask(
            {.title = "장수 승급",
             .text = {"{0} {1}개로 {2}을(를) 다음 단계로 승급합니다.\n{3} → {4}", coin->name,
                      preset->upgradeCost, row->name, preset->presetName, next->presetName}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/arena/promotionUnit",
                                                          {{"arena_srl", run->srl}, {"unit_srl", unit->srl}});
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    UpdateGridUI();
    using enum EnumData::AchievementCheckType;
    // The cost is that of the preset before the promotion. A free promotion isn't counted as
    // spending coins, but the next line still counts it as a promotion.
    if (preset->upgradeCost > 0)
        Mine().achievements->OnUpdateAchievement(ARENA_USE_COIN, 0, preset->upgradeCost);
    Mine().achievements->OnUpdateAchievement(ARENA_PROMOTION, 0, 1);
    CommonMissionsDistribution::CheckMissions();
    PopupGetUnitEffect::ShowArenaGetUnit(unit->srl, next->id);
}
