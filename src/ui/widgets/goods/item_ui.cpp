/*
 * Draws an icon for an item, a time box or an empty slot and keeps it up to date. The setters of
 * items and rewards build a Content and hand it to Show, which follows the user item's events and
 * calls UpdateItem; that redraws the parts of the icon from the stored state. Wearing is judged
 * against the hero in m_equippedUserUnit, so the hero is set before the content. ItemUIRotator
 * leads an icon below it through a list of items by a timer, and ItemOverUI writes a count with a
 * plus sign.
 */
#include "ui/widgets/goods/item_ui.h"

#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/battle_fields.h"
#include "data/tables/items.h"
#include "data/tables/time_boxes.h"
#include "engine/objects/routine.h"
#include "engine/widgets/sprite.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/goods/goods.h"
#include "player/goods/item_stats.h"
#include "player/goods/user_items.h"
#include "player/goods/user_treasures.h"
#include "player/land/user_battle_fields.h"
#include "player/my_user_data.h"
#include "player/units/unit_picks.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(ItemUI)
COMPONENT(ItemUIRotator)
COMPONENT(ItemOverUI)

using EnumData::ItemSlotType;
using EnumData::TreasureType;

// Badges for items that the shown hero wears, and for those that other heroes wear.
static constexpr const char* wornByIt = "deck_defense_bg";
static constexpr const char* wornByOther = "deck_defensesub_bg";

void ItemUI::Describe(engine::ComponentClass& type) {
    // Registers the touch operations that IconFrame looks for; the fields below come on top of
    // them.
    Icon::Describe(type);
    type.Field("showDesc", &ItemUI::showDesc);
    type.Field("IsCountable", &ItemUI::IsCountable);
}

// ---- Contents

void ItemUI::Show(Content content) {
    // Adds or removes OnItemUpdated at both events of an item; an empty pointer is skipped.
    const auto follow = [this](const ItemPointer& item, bool starts) {
        if (!item) return;
        for (engine::Event<>* const change : {&item->deserializeCallback, &item->updatedCallback})
            starts ? change->Add({this, &ItemUI::OnItemUpdated})
                   : void(change->Remove({this, &ItemUI::OnItemUpdated}));
    };
    // The old item is let go before m_content is replaced. Otherwise its events would still reach
    // this icon, and OnItemUpdated would then work on the new item. Setting the same item again
    // leaves one registration, not two.
    follow(m_content.userItem, false);
    m_content = std::move(content);
    follow(m_content.userItem, true);
    // Without an item the slot type stays, so an emptied treasure slot still looks like one.
    if (m_content.item) m_slotType = ItemSlotType{m_content.item->slot};
    UpdateItem();
}

// An id without a row leaves the item null, and the icon is drawn as an empty slot.
void ItemUI::SetItem(int itemID, int amount) { Show({.item = Rows<Item>()[itemID], .amount = amount}); }
void ItemUI::SetUserItem(ItemPointer item) {
    const Item* const row = item ? item->itemInfo : nullptr;
    // UpdateItem looks for the wearer only when m_showEquippedInfo is on, so the mark of the
    // former item is cleared here.
    if (!item) m_worn.reset();
    Show({.userItem = std::move(item), .item = row, .itemId = row ? row->id : 0});
}
void ItemUI::SetUserItemWithUnit(ItemPointer item, UnitPointer userUnit) {
    // The hero comes first, because SetUserItem redraws at once and compares the item with the
    // hero.
    SetEquippedUserUnit(std::move(userUnit));
    SetUserItem(std::move(item));
}
void ItemUI::SetUserItemWithFlicker(ItemPointer item, UnitPointer userUnit) {
    // Has to be worked out before the new content replaces the old. The same pointer counts as
    // newly put on when its id differs from the one stored at the last Show.
    const bool isPutOn = item && (item != userItem() || item->id != m_content.itemId);
    SetUserItemWithUnit(std::move(item), std::move(userUnit));
    if (isPutOn && IsActive()) StartRoutine(PlayEquipEffect());
}
void ItemUI::SetDefaultEquip(EnumData::ItemType itemType) { Show({.emptyType = itemType}); }
void ItemUI::SetDefaultEquipWithUnit(EnumData::ItemType itemType, UnitPointer userUnit) {
    SetEquippedUserUnit(std::move(userUnit));
    SetDefaultEquip(itemType);
}

void ItemUI::SetReward(const RewardInfo& reward) {
    Content content{.reward = reward, .level = reward.level, .amount = reward.amountToShow()};
    if (reward.type == RewardInfo::Type::Item) {
        content.item = Rows<Item>()[reward.id];
    } else if (reward.type == RewardInfo::Type::TimeBox) {
        content.timeBox = Rows<TimeBox>()[reward.id];
    } else {
        // Thrown before Show, so the icon keeps its former content.
        throw std::invalid_argument("ItemUI : invalid reawrdInfo.type : " + EnumName(reward.type));
    }
    Show(std::move(content));
}

void ItemUI::SetSlotType(ItemSlotType slotType) {
    // Holds until an item is shown, as Show takes the slot type from the item's row.
    m_slotType = slotType;
    UpdateItem();
}
bool ItemUI::isTreasure() const { return Util::IsTreasure(m_slotType); }

void ItemUI::SetEquippedUserUnit(UnitPointer userUnit) {
    // Moves the listening from the old hero to the new one. Nothing is redrawn here; that is left
    // to the callers.
    if (m_equippedUserUnit) m_equippedUserUnit->deserializeCallback.Remove({this, &ItemUI::UpdateItem});
    m_equippedUserUnit = std::move(userUnit);
    if (m_equippedUserUnit) m_equippedUserUnit->deserializeCallback.Add({this, &ItemUI::UpdateItem});
}

void ItemUI::OnItemUpdated() {
    // The item may point to another row by now, so the row is read again. m_content.itemId keeps
    // the id from the last Show, which lets SetUserItemWithFlicker notice the change. The callback
    // comes last, so that its listeners find the icon redrawn.
    m_content.item = userItem()->itemInfo;
    UpdateItem();
    itemUpdatedCallback();
}

// ---- Looks

void ItemUI::UpdateItem() {
    ShowPicture();
    ShowFrame();
    ShowText();
    ShowStars();
    // Has to run before ShowMark and ShowPocket, since both read m_worn. While m_showEquippedInfo
    // is off, m_worn keeps its last value.
    if (m_showEquippedInfo) FindWearer();
    ShowMark();
    ShowPocket();
}

void ItemUI::ShowPicture() const {
    const auto& [userItem, item, itemId, timeBox, reward, emptyType, level, amount] = m_content;
    // An item goes before a time box; with neither, the default picture for emptyType fills the
    // slot.
    auto picture = item      ? SpritesLib::GetItemTexture(item)
                   : timeBox ? SpritesLib::GetCompetitionBoxTexture(timeBox->icon)
                             : SpritesLib::GetItemTexture("Item1", Util::GetDefaultItemIcon(emptyType));
    if (item && !picture) picture = SpritesLib::GetNoItemTexture();
    Util::SetUITexture(object().Find("iconFrame/icon"), std::move(picture));
}

// Gives the base name, to which SetLook adds the endings for the button states. Treasure slots are
// settled first, even when empty, so the frame of a reward counts only for what is no treasure,
// skin or time box. Among other treasures the tier decides: tier 2 gives "itembox_treasure1", tier
// 5 gives "itembox_treasure4", and tier 7 falls through to "itembox_treasure".
std::string_view ItemUI::FrameName() const {
    const auto& [userItem, item, itemId, timeBox, reward, emptyType, level, amount] = m_content;
    if (isTreasure()) {
        if (!item) return "itembox_treasure";
        if (TreasureType{item->tresureType} == TreasureType::HERO_OWNED) return "itembox_C_treasure";
        if (TreasureType{item->tresureType} == TreasureType::MULTIPLAY2) return "itembox_P_treasure";
        return item->tier >= 1 && item->tier <= 3   ? "itembox_treasure1"
               : item->tier == 4 || item->tier == 5 ? "itembox_treasure4"
               : item->tier == 6                    ? "itembox_treasure6"
                                                    : "itembox_treasure";
    }
    if (item && m_slotType == ItemSlotType::SKIN) return "itembox_Skin";
    if (timeBox) return "itembox_treasure";
    return reward ? reward->iconFrame() : "itembox";
}

void ItemUI::ShowFrame() const {
    // IsMine() is false without a user item, so the pointer is not followed in that case.
    Util::SetObjectVisible(object().Find("iconFrame/new"), IsMine() && userItem()->isAdded);
    IconFrame* const shown = frame();
    if (!shown) return;
    const std::string name(FrameName());
    // A slot with an emptyType does not count as empty here, because ShowPicture gives it a
    // default picture and it keeps the normal frame.
    const bool isEmpty = !itemData() && !m_content.timeBox && m_content.emptyType == EnumData::ItemType::NONE;
    // Being disabled goes before being empty. With checkIsOwned, an item known just by its table
    // row is drawn as disabled, too.
    if (checkIsDisable || (checkIsOwned && !userItem())) {
        shown->SetPicture("itembox_d");
    } else if (isEmpty) {
        // An empty treasure slot gets "itembox_treasure_noitem". SetPicture is used because this
        // one picture serves all button states.
        shown->SetPicture(isTreasure() ? name + "_noitem" : "itembox_n_noitem");
    } else {
        shown->SetLook(name);
    }
}

// Gives one text at most, tried in this order: the enhance level of a user's treasure, the level
// of a weapon or armour, then the count.
LocalizedText ItemUI::Text() const {
    const Item* const item = itemData();
    if (!showDesc || !item) return {};
    if (userItem() && userItem()->isTreasure()) {
        // The shown hero's own treasure gives EnhanceLevel(), another gives dbEnhanceLevel().
        // Whether there is a text at all depends on dbEnhanceLevel() in both cases, so a 0 there
        // shows nothing.
        const int level = IsWornByIt() ? userItem()->EnhanceLevel() : userItem()->dbEnhanceLevel();
        return userItem()->dbEnhanceLevel() > 0 ? LocalizedText("+{0}", level) : LocalizedText();
    }
    if (ShowsLevel()) {
        // Rewards have no user item, so their level comes from the content.
        const int level = userItem() ? userItem()->level() : m_content.level;
        return level >= 1 ? LocalizedText("LV.{0}", level) : LocalizedText();
    }
    const int count = userItem() ? userItem()->count : m_content.amount;
    if (count <= 0) return {};
    // A count of 3 gives "x3". Without this form, only EXP items show their count, as a bare
    // number.
    if (countEnabled && (IsCountable || Util::IsCountable(m_slotType))) return {"x{0}", Util::Commify(count)};
    return m_slotType == ItemSlotType::EXP ? Util::Commify(count) : LocalizedText();
}

// Text and ShowText both ask this, so the level and its gauge follow the same rule. IsCountable
// turns levels off, and a weapon then shows its count instead.
bool ItemUI::ShowsLevel() const {
    return showDesc && itemData() && !IsCountable &&
           (m_slotType == ItemSlotType::WEAPON || m_slotType == ItemSlotType::ARMOR);
}

void ItemUI::ShowText() const {
    // The tint for the fair rule applies just to an item that the shown hero wears. It is
    // multiplied with m_color, so a colour from SetColor still shows through.
    const bool isRuled = userItem() && IsWornByIt() && userItem()->isFairRuleAppliedToEnhanceLevel();
    Util::SetUILabel(object().Find("desc"), isRuled ? m_color * Util::ToColor(Util::fairRuledColor) : m_color,
                     Text());

    // The gauge needs a user item, since a table row or a reward has no progress within its level.
    const bool showsGauge = ShowsLevel() && userItem();
    Util::SetObjectVisible(object().Find("expGaugeFrame"), showsGauge);
    // At the highest level the bar is full, whatever levelPercentage() gives: level 30 with a
    // maxLv of 30 gives 1.
    if (showsGauge)
        Util::SetUIGauge(object().Find("expGaugeFrame/expGaugeValue"),
                         userItem()->level() >= itemData()->maxLv ? 1 : userItem()->levelPercentage());

    // The lock is shown for the player's own treasures outside battle maps, and not while the icon
    // stands for another player's hero.
    Util::SetObjectVisible(object().Find("TreasureLock"),
                           showDesc && IsMine() && userItem()->isTreasure() && userItem()->locked &&
                               !LoadedSceneCheckUtil::isBattleMap() &&
                               (!m_equippedUserUnit || m_equippedUserUnit->isMyUnit()));
}

void ItemUI::ShowStars() const {
    // Colours by the treasure's tier.
    static const engine::Rgba colors[] = {{202, 202, 202}, {255, 255, 92}, {255, 223, 0}, {255, 237, 0},
                                          {255, 206, 0},   {255, 111, 0},  {255, 47, 0}};
    // Both tables need the same number of entries: with different lengths the choice below would
    // no longer yield an array that a span can take.
    static const engine::Rgba japaneseColors[] = {{226, 226, 226}, {226, 226, 226}, {226, 226, 226},
                                                  {255, 216, 0},   {255, 216, 0},   {255, 47, 0},
                                                  {238, 40, 255}};
    const Item* const item = itemData();
    const bool hasStars = isTreasure() && item && TreasureType{item->tresureType} == TreasureType::MULTIPLAY1;
    const bool inJapan = Util::IsValidCountryCode(EnumData::CountryCode::JPN);
    // A tier 4 treasure lights four stars in the fourth colour, {255, 237, 0}, or {255, 216, 0} in
    // Japan. A count of 0 hides the stars of everything else.
    Util::ShowStars(object().Find("Star"), hasStars ? item->tier : 0, inJapan ? japaneseColors : colors);
}

void ItemUI::ShowMark() const {
    // A mark for a wearer goes before the one for isOwned, and the check for availability below
    // replaces either. With no word left, ShowBadge hides the badge.
    Mark mark = m_worn.value_or(Mark{wornByOther, isOwned ? "귀속" : ""});
    if (showAvailable && userItem() && m_equippedUserUnit &&
        !userItem()->IsAvailableForUnit(*m_equippedUserUnit))
        mark = {wornByOther, "미적용"};
    Util::ShowBadge(object().Find("WearNow"), mark.sprite, std::move(mark.text));
}

// Shows how many items are left for a treasure that uses them up by itself, until the treasure is worn.
void ItemUI::ShowPocket() const {
    engine::Object* const pocket = object().Find("Pocket");
    if (!pocket) return;
    // The index of the auto-use passive, or a negative number when the pocket has to stay hidden.
    // A worn treasure has m_worn set and so shows none.
    const int passive =
        userItem() && isTreasure() && !m_worn && m_equippedUserUnit && m_equippedUserUnit->isMyUnit()
            ? itemData()->passive.IndexOf(ClientConst::AUTOUSE_ITEM_PASSIVE_ID)
            : -1;
    pocket->SetActive(passive >= 0);
    if (passive < 0) return;
    // passive and passiveVal run in parallel: a match at index 2 finds its item id in
    // passiveVal[2].
    const int usedItemId = itemData()->passiveVal[static_cast<std::size_t>(passive)];
    if (auto* const label = pocket->GetInChildren<UILabelLocalized>(true))
        label->SetKey(std::to_string(Util::GetItemCount(usedItemId)));
}

// Looks the srl up among the player's own items and compares the pointers, so an item from another
// player's data does not count even if its srl is the same.
bool ItemUI::IsMine() const { return userItem() && (*Mine().items)[userItem()->srl] == userItem(); }

void ItemUI::SetIsSelected(bool isSelected) {
    m_isSelected = isSelected;
    Util::SetObjectVisible(object().Find("iconFrame/selected"), isSelected);
}
void ItemUI::SetSelectedColor(engine::Color color) {
    // Giving a colour also selects the icon.
    SetIsSelected(true);
    Util::SetUISpriteColor(object().Find("iconFrame/selected"), color);
}
void ItemUI::SetSelectedCount(int count) {
    engine::Object* const shown = object().Find("SelectedItemNum");
    Util::SetObjectVisible(shown, count >= 1);
    // A count below 1 ends the selection as well, while a count of 1 or more leaves the selected
    // sign as it is.
    if (count < 1) return SetIsSelected(false);
    if (shown) Util::SetUILabel(shown->Find("Num"), Util::Commify(count));
}
void ItemUI::SetColor(engine::Color color) {
    m_color = color;
    if (auto* const picture = Util::GetSpecificComponent<engine::TextureView>(&object(), "iconFrame/icon"))
        picture->SetColor(color);
    // The picture is tinted above; the redraw brings the new m_color to the text.
    UpdateItem();
}
UILabelLocalized* ItemUI::centerDesc() const {
    return Util::GetSpecificComponent<UILabelLocalized>(&object(), "CenterDesc");
}

// ---- Wearers

void ItemUI::SetShowEquippedInfo(UnitPointer userUnit, bool showEquippedInfo, bool showDeckNumber) {
    // The flags and the hero have to be in place before UpdateItem, which reads them to find the
    // wearer.
    m_showEquippedInfo = showEquippedInfo;
    m_showDeckNumber = showDeckNumber;
    SetEquippedUserUnit(std::move(userUnit));
    UpdateItem();
}

void ItemUI::HideEquippedInfo() {
    Util::SetObjectVisible(object().Find("SelectedMember"), false);
    // Forgets the wearer and redraws the two parts that depend on it. m_showEquippedInfo is left
    // alone, so while it is on, the next UpdateItem looks for the wearer again.
    m_worn.reset();
    ShowMark();
    ShowPocket();
}

bool ItemUI::IsWornByIt() const {
    const UserUnit* const hero = m_equippedUserUnit.get();
    if (!userItem() || !hero) return false;
    // Ordinary items are compared by id, so two items with the same id both count as worn.
    // Treasures are compared by srl, which means this very piece in one of the three treasure
    // slots.
    if (!userItem()->isTreasure()) return hero->IsEquippedItemId(userItem()->id);
    using enum UserUnit::EquipSlot;
    return std::ranges::any_of(std::initializer_list{WeaponTreasure, ArmorTreasure, KitTreasure},
                               [&](auto slot) { return hero->EquippedTreasureSrl(slot) == userItem()->srl; });
}

const UserUnit* ItemUI::Wearer() const {
    // arenaItem decides whose heroes are searched. The cast gives both branches of the choice a
    // common type.
    const UserData& owner = arenaItem ? static_cast<const UserData&>(ArenaOwnData::instance()) : Mine();
    return userItem() ? owner.units->WearerOf(userItem()->srl) : nullptr;
}

void ItemUI::FindWearer() {
    // ShowDeckNumber can switch this badge on but not off, so it starts hidden and an earlier
    // number does not stay.
    Util::SetObjectVisible(object().Find("SelectedMember"), false);
    m_worn.reset();
    if (!userItem()) return;
    // While the player arranges the defence of a battle field, only heroes who are picked for it count as
    // wearers, and the defenders of any field.
    const bool isDefence = TheBattle().isBattleFieldDefenseMode();
    // Outside the defence mode the shown hero is asked first and wins over the search among the
    // owner's heroes.
    const UserUnit* wearer = !isDefence && IsWornByIt() ? m_equippedUserUnit.get() : Wearer();
    if (isDefence && wearer && !BattleFieldDefenceController::IsArranged(wearer->id)) wearer = nullptr;
    if (wearer) {
        // Compares ids, as Wearer() may return another object for the same hero.
        const bool isLookedAt = m_equippedUserUnit && m_equippedUserUnit->id == wearer->id;
        m_worn = {isLookedAt ? wornByIt : wornByOther, "착용중"};
        if (m_showDeckNumber) ShowDeckNumber(*wearer);
    }
    const BattleFieldDefenseUnit* const defender =
        isDefence ? Mine().battleFieldDefenseGroups->GetDefenseUnitEquippedItem(userItem()->srl) : nullptr;
    // Comes after the mark for a wearer and replaces it: a defender's badge names the battle field
    // instead.
    if (defender)
        m_worn = {BattleFieldDefenceController::IsArranged(defender->unitId) ? wornByIt : wornByOther,
                  GetBattleFiledNameEquippedItem(userItem()->srl)};
}

LocalizedText ItemUI::GetBattleFiledNameEquippedItem(std::uint64_t itemSrl) {
    const MyUserData& mine = Mine();
    for (const auto& [srl, group] : mine.battleFieldDefenseGroups->byKey()) {
        const BattleField* const field = Rows<BattleField>()[group->FieldID];
        // A group counts when its field has a table row, is among the player's own fields and has
        // a defender who wears the item. The first such group gives the name; without one the text
        // is empty.
        if (field && (*mine.battleFields)[group->FieldID] && group->GetDefenseUnitEquippedItem(itemSrl))
            return {"{0} 방어", field->npcName};
    }
    return {};
}

void ItemUI::ShowDeckNumber(const UserUnit& wearer) const {
    if (!m_equippedUserUnit) return;
    // The place counts from 0 and the badge from 1, so place 0 shows "1". A hero without a place
    // leaves the badge as it was.
    const std::optional<int> place = Util::GetUnitPickInfos(wearer).bfIndex;
    engine::Object* const badge = object().Find("SelectedMember");
    constexpr int mostPlaces = 1000;  // arena heroes who are still to be placed have greater numbers
    if (!place || *place >= mostPlaces || !badge) return;
    badge->SetActive(true);
    Util::SetUILabel(badge->Find("Number"), std::to_string(*place + 1));
}
void ItemUI::ShowEquippedDeckNumber() const {
    // Works without m_showDeckNumber, but ShowDeckNumber still needs a shown hero.
    if (const UserUnit* const wearer = Wearer()) ShowDeckNumber(*wearer);
}

void ItemUI::ShowQuickSlotInfo(UnitPointer userUnit) {
    if (!userUnit || !userItem()) return;
    // Read before the pointer is moved away in the next step.
    const int jobType = userUnit->jobType();
    SetEquippedUserUnit(std::move(userUnit));
    const auto sets = Mine().treasureQuickSlots->GetQuickSlotsByItem(userItem()->srl);
    // Sets of any job count here, while the badge lists just those of the hero's job.
    m_isEquippedQuickSlot = !sets.empty();
    std::string numbers;
    for (const auto& set : sets)
        if (set->jobType == jobType) numbers += std::to_string(set->deckId);
    engine::Object* const badge = object().Find("SelectedQuickEquip");
    Util::SetObjectVisible(badge, !numbers.empty());
    if (badge) Util::SetUILabel(badge->Find("Number"), numbers);
}
void ItemUI::HideQuickSlotInfo() {
    m_isEquippedQuickSlot = false;
    Util::SetObjectVisible(object().Find("SelectedQuickEquip"), false);
}

engine::Routine ItemUI::PlayEquipEffect() {
    // Clears the rest of a flicker that still runs, so that two effects do not lie on each other.
    ClearEquipEffect();
    auto* const picture = Util::GetSpecificComponent<engine::TextureView>(&object(), "iconFrame/icon");
    // The name and the place matter, because ClearEquipEffect finds the effect as
    // "iconFrame/itemEquipFx".
    engine::Object* const effect =
        picture ? Util::InstantiateOn(PrefabsLib::itemEquipEffect(), picture->object().parent(),
                                      {.preserveLocalPosition = true, .targetName = "itemEquipFx"})
                : nullptr;
    if (!effect) co_return;
    if (auto* const shown = effect->GetInChildren<engine::TextureView>(true)) {
        // The effect takes over the item's texture and depth, so it can stand in for the picture
        // that is switched off below.
        shown->SetTexture(picture->texture());
        shown->SetDepth(picture->depth());
    }
    picture->SetEnabled(false);
    // Real seconds, so the flicker also ends while the game time is stopped.
    co_await engine::RealSeconds(0.5f);
    ClearEquipEffect();
}
void ItemUI::ClearEquipEffect() const {
    // Destroyed at once, since PlayEquipEffect adds a new effect under the same name right
    // afterwards.
    if (engine::Object* const effect = object().Find("iconFrame/itemEquipFx")) effect->DestroyNow();
    if (auto* const picture = Util::GetSpecificComponent<engine::TextureView>(&object(), "iconFrame/icon"))
        picture->SetEnabled(true);
}

// ---- Touches

void ItemUI::OnClick() {
    // The handler in Icon runs while isAdded is still set and only for a valid icon. The second
    // handler comes after the sign is cleared and is called without that check.
    Icon::OnClick();
    ClearIsAdded();
    OnClickNoCheckValidHandler(*this);
}
void ItemUI::OnSelect(bool selected) {
    Icon::OnSelect(selected);
    if (selected) ClearIsAdded();
}
void ItemUI::OnDisabled() {
    // An item counts as seen once its icon is disabled. The effect is cleared as well, so a
    // flicker cut short does not leave the picture switched off.
    ClearIsAdded();
    ClearEquipEffect();
}
void ItemUI::ClearIsAdded() const {
    if (!userItem()) return;
    // The flag belongs to the user item, so other icons of the same item lose their sign at their
    // next redraw.
    userItem()->isAdded = false;
    Util::SetObjectVisible(object().Find("iconFrame/new"), false);
}

// ---- Companions

void ItemUIRotator::Describe(engine::ComponentClass& type) {
    type.Field("interval", &ItemUIRotator::interval);
}

void ItemUIRotator::SetItemIds(std::span<const int> ids) {
    m_itemIds.assign(ids.begin(), ids.end());
    // Starts again from the first id and shows it at once. OnEnabled then restarts the timer, so
    // the first item gets a full interval.
    m_next = 0;
    SetNextItem();
    OnEnabled();
}
void ItemUIRotator::SetNextItem() {
    auto* const icon = object().GetInChildren<ItemUI>();
    // The index wraps around: with three ids, the fourth step shows the first one again.
    if (icon && !m_itemIds.empty()) icon->SetItem(m_itemIds[m_next++ % m_itemIds.size()]);
}
void ItemUIRotator::OnEnabled() {
    // Removes the timer before adding it, because SetItemIds also calls this while a timer may be
    // running.
    OnDisabled();
    if (IsActive() && !m_itemIds.empty())
        CentralTimer::instance().AddTimer(interval, {this, &ItemUIRotator::SetNextItem});
}
void ItemUIRotator::OnDisabled() {
    // Asks for an instance first, so that being disabled does not depend on the timer still
    // existing.
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &ItemUIRotator::SetNextItem});
}

void ItemOverUI::SetCount(int overCount) const {
    // A count of 5 shows "+5".
    Util::SetUILabel(object().Find("Label"), {"+{0}", overCount});
}
