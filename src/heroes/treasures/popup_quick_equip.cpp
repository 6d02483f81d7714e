/*
 * Shows the treasure sets for a hero's class as numbered rows and lets the player fill, name, buy
 * or put them on. Rows keep only their number and look up the set in the player's data whenever
 * they need it, so they follow changes made by the server. Their requests end in the popup:
 * OnChanged redraws the rows and tells the caller, while OnEquipped notes the set, tells the
 * caller and closes.
 */
#include "heroes/treasures/popup_quick_equip.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/jobs.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/text_input.h"
#include "heroes/items/equipping.h"
#include "heroes/items/popup_item_equip.h"
#include "net/http_request.h"
#include "player/goods/user_items.h"
#include "player/goods/user_treasures.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/messages/message_check.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/equip_ui.h"

COMPONENT(PopupQuickEquip)
COMPONENT(QuickEquipListItem)

using engine::Routine;
using EnumData::GoodsType;
using EnumData::ItemSlotType;
using Toast = PanelPopupCenterText;

// ---- The popup

void PopupQuickEquip::Show(UnitPointer userUnit, engine::Callback<void()> updateCallback) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupQuickEquip>(PrefabsLib::popupQuickEquip(),
                                                                   {.preserveLocalPosition = true});
    if (!popup) return;
    // The hero must be set before the panel opens, because UpdateUI, which also runs whenever the
    // popup regains focus, uses it without a check.
    popup->m_userUnit = std::move(userUnit);
    popup->m_updateCallback = std::move(updateCallback);
    popup->ShowPanel();
    popup->UpdateUI();
}

// The key joins player and hero, such as "7,120", so that accounts sharing a device keep separate
// entries.
static std::string LastSetKey(const UserUnit& hero) { return Format("{0},{1}", Mine().info->uid, hero.id); }
const UserTreasureQuickSlot* PopupQuickEquip::LastEquipped(const UserUnit& hero) {
    // Text that isn't a number is looked up as serial 0.
    const std::string srl = engine::Stored().GetText(LastSetKey(hero));
    return (*Mine().treasureQuickSlots)[text::Parse<std::uint64_t>(srl).value_or(0)].get();
}

void PopupQuickEquip::UpdateUI() {
    Util::SetUILabel(object().Find("Job"), m_userUnit->jobDesc()->name);
    int deckId = 0;
    // Rows are numbered from 1 in the order in which they are found, so their order in the
    // template decides which set each one shows.
    for (auto* const row : object().GetAllInChildren<QuickEquipListItem>(true)) row->UpdateUI(++deckId);
}
void PopupQuickEquip::OnChanged() {
    UpdateUI();
    m_updateCallback();
}
void PopupQuickEquip::OnEquipped(const UserTreasureQuickSlot* quickSlot) {
    // Stored before the callback runs, so that a caller who asks LastEquipped there gets the new
    // set. Without a set the earlier entry stays.
    if (quickSlot) engine::Stored().SetText(LastSetKey(*m_userUnit), text::From(quickSlot->srl));
    m_updateCallback();
    ClosePanel();
}

// ---- A treasure set

void QuickEquipListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnEquip", &QuickEquipListItem::OnBtnEquip);
    type.Operation("OnBtnBuy", &QuickEquipListItem::OnBtnBuy);
    type.Operation("OnSubmitName", &QuickEquipListItem::OnSubmitName);
}

// Null when the player has no record for this number, which can also be true of a free set. Fetch
// it again after waiting for a request instead of keeping the pointer.
const UserTreasureQuickSlot* QuickEquipListItem::quickSlot() const {
    return Mine().treasureQuickSlots->GetQuickSlot(popup().userUnit()->jobType(), m_deckId).get();
}

// Some sets are free for every player. Each bought set makes the next one more expensive.
static int PriceOfNext(int jobType) {
    int bought = 0;
    // Counts the sets numbered above the free ones. If two were free and the base cost were 100, a
    // player with sets 1, 2 and 3 would have bought one and would pay 200 for the next.
    for (const auto& set : Mine().treasureQuickSlots->GetQuickSlots(jobType))
        bought += set->deckId > ClientConst::QuickEquipFreeNum;
    return ClientConst::QuickSlotCost * (bought + 1);
}

void QuickEquipListItem::UpdateUI(int deckId) {
    m_deckId = deckId;
    const auto& hero = popup().userUnit();
    const UserTreasureQuickSlot* const set = quickSlot();
    // A free set is usable without a record; a set beyond the free ones opens only once its record
    // exists.
    const bool isOpen = set || deckId <= ClientConst::QuickEquipFreeNum;
    Util::SetUILabel(object().Find("DeckNum"), std::to_string(deckId));
    for (const char* const part : {"Name", "BtnEquip"}) Util::SetObjectVisible(object().Find(part), isOpen);
    for (const char* const part : {"Dim", "BtnBuy"}) Util::SetObjectVisible(object().Find(part), !isOpen);
    if (!isOpen) Price(GoodsType::Gold, PriceOfNext(hero->jobType())).Show(object().Find("BtnBuy/Icon"));
    ShowName();
    if (auto* const treasures = object().GetInChildren<EquipUI>(true)) {
        treasures->SetUserQuickSlotForTreasureEquip(hero, set);
        for (ItemUI* const icon : {treasures->weaponUI(), treasures->armorUI(), treasures->kitUI()})
            if (icon) icon->SetShowEquippedInfo(hero, true, true);
        // The handler copies isOpen, so a row that has just been bought reacts to taps only after
        // UpdateUI has run again. On a closed row a tap does nothing.
        treasures->SetOnClickNoCheckValidHandler(
            {this, [this, isOpen](ItemUI& icon) { isOpen ? OnClickItem(icon.slotType()) : void(); }});
    }
}

void QuickEquipListItem::ShowName() const {
    auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "Name");
    if (!input) return;
    const UserTreasureQuickSlot* const set = quickSlot();
    // The placeholder carries the number, so that a set without a name can still be told apart.
    input->SetPlaceholder(LocalizedText("장비 {0}", m_deckId).Build());
    input->SetValue(set ? set->name : "");
}
// A typed name that wasn't submitted is replaced by the old one.
void QuickEquipListItem::OnLateUpdate() {
    const auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "Name");
    const UserTreasureQuickSlot* const set = quickSlot();
    // The text is left alone while the field is selected or the row's routine runs, so that a name
    // being typed or sent isn't overwritten. After that, text differing from the stored name is
    // reset, including a name that Rename has turned down.
    if (input && !input->IsSelected() && !m_work.IsRunning() && input->value() != (set ? set->name : ""))
        ShowName();
}

void QuickEquipListItem::OnClickItem(ItemSlotType slot) {
    const UserTreasureQuickSlot* const set = quickSlot();
    const auto& hero = popup().userUnit();
    const auto item = set ? (*Mine().items)[set->GetEquippedItemSrl(slot)] : std::shared_ptr<UserItem>();
    // An empty slot has nothing to show or clear, so the choice of a treasure opens at once.
    if (!item) return PopupItemEquip::ShowPopup(hero, slot, m_deckId);
    const auto change = [hero, slot, deckId = m_deckId] { PopupItemEquip::ShowPopup(hero, slot, deckId); };
    const auto clear = [this, hero, slot] {
        // Serial 0 in place of a treasure's serial empties the slot.
        Equipping::EquipToQuickSlot(*hero, m_deckId, slot, 0, {&popup(), &PopupQuickEquip::OnChanged});
    };
    Util::ShowTooltip(PrefabsLib::itemTooltip(),
                      {.id = item->id,
                       .userUnit = hero,
                       .buttons = {{"BtnClear", {this, clear}}, {"BtnChange", change}},
                       .userItem = item});
}

void QuickEquipListItem::Start(Routine work) {
    // Buying, renaming and taking off share this handle, so a row runs one of them at a time. A
    // routine that comes meanwhile is dropped, not queued.
    if (!m_work.IsRunning()) m_work = StartRoutine(std::move(work));
}

void QuickEquipListItem::OnBtnEquip() {
    const UserTreasureQuickSlot* const set = quickSlot();
    if (!set) return Start(TakeAllOff());
    // The set is looked up again once it has been put on, instead of carrying the old pointer
    // through the request.
    set->EquipToUnit(*this, *popup().userUnit(), {this, [this] { popup().OnEquipped(quickSlot()); }});
}
// A set that was never filled takes all treasures off the hero.
Routine QuickEquipListItem::TakeAllOff() {
    // This copy of the shared pointer keeps the hero alive while the routine waits.
    const auto hero = popup().userUnit();
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/user/EquipQuickSlotEmpty",
        {{"jobType", hero->jobType()}, {"deckId", m_deckId}, {"unitSrl", hero->srl}});
    if (!reply.success()) co_return;
    Toast::Show(UserTreasureQuickSlot::emptyNotice, Toast::toRead);
    // If the set still has no record, this stores nothing as last equipped, but still tells the
    // caller and closes the popup.
    popup().OnEquipped(quickSlot());
}

// Sets are bought by giving them a name, which is empty at first.
Routine QuickEquipListItem::Buy() {
    const auto hero = popup().userUnit();
    // The player confirms the price first; without payment no request is sent and the row stays
    // closed.
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "구매",
             .text = {"{0}의 빠른 착용 칸을 구매합니다.", hero->jobDesc()->name},
             .button = "구매"},
            {{GoodsType::Gold, PriceOfNext(hero->jobType())}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/user/updateQuickSlotName",
        {{"jobType", hero->jobType()}, {"deckId", m_deckId}, {"name", std::string()}});
    if (reply.errorType() == "not enough goods") Toast::Show("금전이 부족합니다.", 2);
    // Redraws all rows, not just this one: the new record opens this row and raises the price on
    // those still closed.
    if (reply.success()) popup().OnChanged();
}

Routine QuickEquipListItem::Rename() {
    const auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "Name");
    const UserTreasureQuickSlot* const set = quickSlot();
    const std::string name = input ? input->value() : "";
    // An unchanged name costs no request. For a set without a record, unchanged means empty.
    if (name == (set ? set->name : "")) co_return;
    if (const LocalizedText fault = Util::FaultOfSetName(name); !fault.IsEmpty()) {
        Toast::Show(fault, Toast::toRead);
        co_return;
    }
    const int jobType = popup().userUnit()->jobType();
    co_await HttpRequest::SendAndWait("/user/updateQuickSlotName",
                                      {{"jobType", jobType}, {"deckId", m_deckId}, {"name", name}});
    // Runs whatever the reply was: the redraw shows the name now stored, so a refused one gives
    // way to the old.
    popup().OnChanged();
}
