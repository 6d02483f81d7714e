/*
 * Draws a hero's reinforcement level, its gear slot by slot and a preview of the next level, and
 * runs the swap of a single piece or the whole reinforcement. UpdateUI redraws all of it from the
 * hero, and GetSlotState settles for each slot which notice shows and whether its button works.
 * The buttons enter through Start, which keeps Change and Reinforce on the one handle m_work, so
 * that they exclude each other. Both leave the actual work to GrowthPlan and then call Invalidate
 * so that the page shows the result. An update of the player's items also invalidates the page
 * while it is enabled.
 */
#include "heroes/growth/panel_unit_reinforce.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/growth_price.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "heroes/growth/growth_plan.h"
#include "heroes/items/popup_item_craft.h"
#include "heroes/items/popup_item_place.h"
#include "player/goods/crafting.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/unit_growth.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/reinforce_lev.h"
#include "ui/widgets/heroes/stat_meters.h"

COMPONENT(PanelUnitReinforce)
COMPONENT(TooltipReinforce)

using EnumData::GoodsType;
using EnumData::ItemSlotType;

void PanelUnitReinforce::Describe(engine::ComponentClass& type) {
    type.Operation("AutoReinforceUnit", &PanelUnitReinforce::AutoReinforceUnit);
    type.Operation("ShowTooltip", &PanelUnitReinforce::ShowTooltip);
}
// The pair of object and method added here must be the same one that OnDisabled removes, or the
// page would stay subscribed while disabled.
void PanelUnitReinforce::OnEnabled() {
    Mine().items->deserializeCallback.Add({this, &PanelUnitReinforce::OnItemsUpdated});
}
void PanelUnitReinforce::OnDisabled() {
    Mine().items->deserializeCallback.Remove({this, &PanelUnitReinforce::OnItemsUpdated});
}
// The hero's equipment may have risen in level.
void PanelUnitReinforce::OnItemsUpdated() {
    // Items can arrive while no hero is set, hence the test. The hero's stats depend on its gear,
    // so they are marked stale before the redraw reads them.
    if (userUnit()) userUnit()->InvalidateStat();
    Invalidate();
}

// True in battle modes that set their own unit levels. Growth is then closed on this page: slots
// show a notice, the main button loses its price, and clicks on a next item do nothing.
static bool IsDictated() { return TheBattle().isUsingUnitCustomLevel(); }

// ---- Display

void PanelUnitReinforce::UpdateUI() {
    const UserUnit& hero = *userUnit();
    if (const auto* const tag = Util::GetSpecificComponent<ReinforceLev>(&object(), "Now/Tag"))
        tag->UpdateUI(hero.reinforceLevel());
    Util::SetUILabel(object().Find("Now/Power"), Util::Commify(hero.combatPower()));
    if (auto* const meter = object().GetInChildren<TroopsStatMeter>(true)) meter->SetUserUnitStat(hero);
    // At the last level there is no level + 1 to preview, so "Last" replaces "Next" and ShowNext
    // is skipped.
    const bool isLast = UnitGrowth::IsMaxReinforceLevel(hero);
    Util::SetObjectVisible(object().Find("Next"), !isLast);
    Util::SetObjectVisible(object().Find("Last"), isLast);
    if (!isLast) ShowNext();
    bool wearsAny = false;
    for (const ItemSlotType slot : EnumData::gearSlots) {
        // Slots are numbered from 1 but the class's item types from 0, so slot 1 reads entry 0. A
        // type of 0 means that the class has no gear in this slot, and its row is hidden.
        const bool isWorn = hero.job()->itemType.Get(static_cast<std::size_t>(ToInt(slot)) - 1, 0) != 0;
        wearsAny |= isWorn;
        engine::Object* const row = object().Find(EnumName(slot));
        Util::SetObjectVisible(row, isWorn);
        if (row && isWorn) ShowSlot(slot, *row);
    }
    Util::SetObjectVisible(object().Find("WearsNothing"), !wearsAny);
    ShowButton();
}

// Shows the hero as it would be with equipment of the next tier.
void PanelUnitReinforce::ShowNext() const {
    const UserUnit& hero = *userUnit();
    UserUnit next;
    // The preview is built on a copy, so nothing below touches the real hero.
    hero.DeepCopy(next, true);
    next.SetReinforceLevel(hero.reinforceLevel() + 1);
    for (const ItemSlotType slot : EnumData::gearSlots) {
        const Item* const item = UnitGrowth::GetNextItem(hero, slot);
        // A piece that was already replaced for this level stays as copied, with its experience.
        // Only pieces still to be replaced are swapped for the next item.
        if (!item || UnitGrowth::DidUpgradeItem(hero, slot)) continue;
        const UserUnit::EquipSlot place{ToInt(slot) - 1};
        // The new piece is previewed without experience; keeping the old piece's would make the
        // preview too strong.
        next.SetPieceExp(place, 0);
        next.SetPiece(place, item->id);
    }
    using enum UserUnit::EquipSlot;
    // Treasures are not replaced by reinforcement, so the preview wears the ones the hero has now.
    for (const auto place : {WeaponTreasure, ArmorTreasure, KitTreasure})
        next.SetEquipment(hero.GetEquippedEquipment(place), place);
    // Has to follow all changes of level and gear, because the power and the meter below read the
    // resulting stats.
    next.SetStat(true);
    if (const auto* const tag = Util::GetSpecificComponent<ReinforceLev>(&object(), "Next/Tag"))
        tag->UpdateUI(next.reinforceLevel());
    Util::SetUILabel(object().Find("Next/Power"), Util::Commify(next.combatPower()));
    if (const auto* const meter = object().GetInChildren<TroopsStatMeter>(true)) meter->SetNextStats(next);
}

// The tests run from the most general obstacle to the most specific, and the first that applies
// gives the notice. A piece below its maximum level therefore asks for levels even if the hero's
// own level is too low as well. canChange is set in one case alone, when every earlier test has
// passed and the next item is ready.
PanelUnitReinforce::SlotState PanelUnitReinforce::GetSlotState(ItemSlotType slot) const {
    const UserUnit& hero = *userUnit();
    if (IsDictated()) return {"현재 모드에서는 강화 불가"};
    const bool isLast = UnitGrowth::IsMaxReinforceLevel(hero);
    // An empty slot still counts as done at the last level, which hides its change button while
    // the notice asks for equipment.
    if (!hero.GetEquipment(slot)) return {.notice = "장비 착용 필요", .isDone = isLast};
    if (isLast || UnitGrowth::DidUpgradeItem(hero, slot))
        return {.notice = "교체 완료", .isGood = true, .isDone = true};
    if (!UnitGrowth::IsEquipMaxLevel(hero, slot)) return {"최대 레벨로 강화 필요"};
    if (!UnitGrowth::CanEquipNextItem(hero, slot))
        return {{"장수 LV.{0} 필요", UnitGrowth::GetNextItemMinLevel(hero, slot)}};
    if (UnitGrowth::IsNextItemReady(hero, slot))
        return {.notice = "교체 가능", .isGood = true, .canChange = true};
    return {"다음 단계 장비 획득 필요"};
}

// Gives null both when the row lacks the holder and when the holder has no item icon, so callers
// test just once.
static ItemUI* ItemIn(const engine::Object& row, std::string_view holder) {
    const engine::Object* const found = row.Find(holder);
    return found ? found->GetInChildren<ItemUI>(true) : nullptr;
}
void PanelUnitReinforce::ShowSlot(ItemSlotType slot, engine::Object& row) {
    const UserUnit& hero = *userUnit();
    const SlotState state = GetSlotState(slot);
    constexpr engine::Color good{0.1f, 1, 0.1f};
    Util::SetUILabel(row.Find("Texts/Notice"), state.isGood ? good : Util::lacking, state.notice);
    Util::SetObjectVisible(row.Find("BtnChange"), !state.isDone);
    Util::SetButtonEnable(row.Find("BtnChange"), state.canChange);
    // Rows are filled again at each redraw, so the click is replaced and not added; otherwise one
    // press would start several handlers.
    Util::ReplaceButtonClick(row.Find("BtnChange"), {this, [this, slot] { Start(Change(slot)); }});

    const auto& worn = hero.GetEquipment(slot);
    if (ItemUI* const icon = ItemIn(row, "Worn")) {
        // With nothing worn, the icon falls back to the default picture for the item type that the
        // class uses in this slot.
        worn ? icon->SetUserItemWithUnit(worn, userUnit())
             : icon->SetDefaultEquip(EnumData::ItemType{
                   hero.job()->itemType.Get(static_cast<std::size_t>(ToInt(slot)) - 1, 0)});
        icon->OnClickHandler = {
            this, [this](ItemUI& touched) {
                Util::ShowTooltip(
                    PrefabsLib::itemTooltip(),
                    {.id = touched.userItem()->id, .userUnit = userUnit(), .userItem = touched.userItem()});
            }};
    }

    const Item* const next =
        UnitGrowth::IsMaxReinforceLevel(hero) ? nullptr : UnitGrowth::GetNextItem(hero, slot);
    // True when the player still has to obtain the next item. It implies that next is set, which
    // the hint below relies on when it reads next->id.
    const bool isMissing = next && !state.isDone && !IsDictated() && !UnitGrowth::IsNextItemReady(hero, slot);
    for (const char* const part : {"Next", "Arrow"}) Util::SetObjectVisible(row.Find(part), next);
    // Without a next item the texts take its place.
    if (engine::Object* const texts = row.Find("Texts"))
        texts->SetLocalPosition({next ? -160.0f : -284.0f, 0, 0});
    // The name is that of the next item, else of the worn one, else empty.
    Util::SetUILabel(row.Find("Texts/Name"), next ? next->name : worn ? worn->itemInfo->name : Text());
    Util::SetUILabel(row.Find("Texts/Hint"), !isMissing                                    ? ""
                                             : Crafting().CanCraftRecursively(next->id, 1) ? "조합 가능"
                                                                                           : "입수 정보");
    if (ItemUI* const icon = next ? ItemIn(row, "Next") : nullptr) {
        icon->checkIsDisable = isMissing;
        icon->SetItem(next->id);
        icon->OnClickHandler = {this, [this, slot](ItemUI&) { ClickNextItem(slot); }};
    }
}

void PanelUnitReinforce::ShowButton() const {
    const UserUnit& hero = *userUnit();
    engine::Object* const button = object().Find("BtnReinforce");
    // Separates "not possible at all" from "not yet". A hero whose level is too low still sees the
    // price on a dimmed button, while at the last level the plain label replaces it.
    const bool canEver = !IsDictated() && !UnitGrowth::IsMaxReinforceLevel(hero);
    for (const char* const part : {"Label", "Icon"})
        Util::SetObjectVisible(button ? button->Find(part) : nullptr, canEver);
    Util::SetObjectVisible(button ? button->Find("LabelOnly") : nullptr, !canEver);
    // The price belongs to the level to be reached: a hero at level 3 sees the price of level 4.
    if (canEver)
        Price(GoodsType::Silver, GrowthPrice::OfReinforcement(hero.reinforceLevel() + 1))
            .Show(button ? button->Find("Icon") : nullptr);
    ButtonDim::Toggle(button, !canEver || hero.level() < UnitGrowth::GetMinLevelToReinforce(hero));
}

// Opens the place where the player can get the next item.
void PanelUnitReinforce::ClickNextItem(ItemSlotType slot) {
    const Item* const next = UnitGrowth::GetNextItem(*userUnit(), slot);
    if (!next || IsDictated()) return;
    // An unworn copy in the bag comes first, and its tooltip opens. Without one, a usable recipe
    // leads to crafting, and a missing or disabled recipe leads to the places where the item is
    // found.
    if (const auto item = Mine().items->GetItemNotEquipped(next->id))
        return Util::ShowTooltip(PrefabsLib::itemTooltip(), {.id = next->id, .userItem = item});
    const Mix* const recipe = Rows<Mix>()[next->id];
    recipe && recipe->isUse == 1 ? PopupItemCraft::Show(*next) : PopupItemPlace::Show(*next, 1);
}

void PanelUnitReinforce::ShowTooltip() {
    if (auto* const help = Util::InstantiateOnUIRoot<TooltipReinforce>(PrefabsLib::reinforceTooltip()))
        help->ShowPanel();
}

// ---- Reinforcing

void PanelUnitReinforce::Start(engine::Routine work) {
    // isProcessing reads the same m_work, so a second press cannot overwrite the handle of work
    // that is still running.
    if (!isProcessing()) m_work = StartRoutine(std::move(work));
}
engine::Routine PanelUnitReinforce::Change(ItemSlotType slot) {
    co_await GrowthPlan::PutOnNextItem(userUnit(), slot);
    Invalidate();
}

void PanelUnitReinforce::AutoReinforceUnit() { Start(Reinforce()); }
engine::Routine PanelUnitReinforce::Reinforce() {
    // Kept in a local so that the plan, the question and the final step concern the same hero,
    // even if the page's hero changes during a wait.
    const UnitPointer hero = userUnit();
    // The conditions that dim the button are tested again here, before any plan is made.
    if (IsDictated() || UnitGrowth::IsMaxReinforceLevel(*hero) ||
        hero->level() < UnitGrowth::GetMinLevelToReinforce(*hero))
        co_return;
    const GrowthPlan plan(*hero, hero->reinforceLevel() + 1, hero->level(),
                          "재료가 부족하여 강화를 할 수 없습니다.");
    // A plan that cannot be carried out ends here with its reason, before the player is asked to
    // pay.
    if (!plan.refusal.IsEmpty()) {
        PanelPopupCenterText::Show(plan.refusal, 1.6f);
        co_return;
    }
    const std::string_view name = hero->unitInfo()->name;
    PaymentQuestion question{.title = "장수 강화", .text = {"{0}을(를) 강화합니다.", name}, .button = "강화"};
    // Without changes to the gear the question names the hero alone. Otherwise it lists the items,
    // and a single craft among them is enough for the wording about crafting.
    if (!plan.changes.empty())
        question.text = {plan.HasCrafts() ? "{0}의 {1}을(를)\n조합하여 강화합니다."
                                          : "{0}의 {1}을(를)\n교체하여 강화합니다.",
                         name, plan.NamesOfItems()};
    // The materials are copied into the callback, which therefore doesn't depend on the plan.
    if (plan.HasCrafts())
        question.fill = [materials = plan.materials](PanelPopup2Buttons& popup) {
            PopupCenter::SetItemList(popup, materials);
        };
    // Declining ends the routine with the gear and level untouched.
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(question, {{GoodsType::Silver, plan.silver}}))
        co_return;
    co_await GrowthPlan::CarryOut(hero, plan);
    Invalidate();
}
