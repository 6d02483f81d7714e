/*
 * Opens three kinds of tooltips on the UI root and fills their frame "BG" from table rows and the
 * player's data. The static Show methods look up their data before opening, so unknown goods, an
 * unknown id or an empty slot open nothing. The money and goods tooltips keep a pointer to the row
 * they describe, which their buttons read later, and are placed beside the touched point. The item
 * tooltip is filled in two steps, UpdateInfo for the item and ShowLevel for its level, experience
 * or count.
 */
#include "ui/tooltips/goods_tooltips.h"

#include "core/client_const.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/passive_util.h"
#include "data/tables/items.h"
#include "data/tables/texts.h"
#include "data/tables/tutorials.h"
#include "engine/device/pointers.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/widget.h"
#include "player/goods/goods.h"
#include "player/goods/reward_info.h"
#include "player/land/user_towns.h"
#include "player/missions/raid_util.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/popup_select_short_cut.h"
#include "ui/price.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"
#include "world/town/panel_popup_upgrade_building.h"

COMPONENT(PanelTooltipMoney)
COMPONENT(PopupTooltipGoods)
COMPONENT(PanelTooltipItem)

using EnumData::GoodsType;
using EnumData::QuickFlag;
using EnumData::TownBuildingType;

namespace {

template <class T>
T* OpenTooltip(const char* path) {
    auto* const tooltip = Util::InstantiateOnUIRoot<T>(PrefabsLib::GetPrefab(path));
    if (tooltip) tooltip->ShowInvisibleBgPanel();
    return tooltip;
}

// Places a tooltip below the touched place, or above it near the screen's lower end. The frame "BG" hangs
// from the middle of its upper edge.
void PlaceBeside(const engine::Component& tooltip, engine::Vec3 touched) {
    engine::Object* const frame = tooltip.object().Find("BG");
    const engine::Vec2 size = frame->Get<engine::Widget>()->size(),
                       screen{ClientConst::SCREEN_WIDTH, ClientConst::SCREEN_HEIGHT};
    constexpr float aside = 36, distance = 22;
    // The touched point is in world space, so the frame is first moved onto it and its local
    // position read back. The limits below are measured in those local units, from the middle of
    // the screen.
    frame->SetPosition(touched);
    const engine::Vec3 place = frame->localPosition();
    // Below the point the frame needs distance + size.y. With a screen 720 high, a frame 200 high
    // and a point at y = -150, its lower edge would be at -372, under -360, so the frame goes
    // above the point.
    const bool fitsBelow = place.y - distance - size.y >= -screen.y / 2;
    // The farthest the frame's middle may lie from the screen's middle. On a screen 1280 wide a
    // frame 400 wide gets 440, so a point at x = 430 gives 466 and is held at 440. The frame must
    // not be wider than the screen, as std::clamp needs a lower bound that isn't above the upper
    // one.
    const float edge = (screen.x - size.x) / 2;
    frame->SetLocalPosition(
        {std::clamp(place.x + aside, -edge, edge), place.y + (fitsBelow ? -distance : distance + size.y), 0});
}

}  // namespace

// Closes this tooltip before the click is sent on, so that a tooltip opened by that click comes
// after the close. Without a pointer the panel just closes.
void GoodsTooltip::OnTappingOutSide() {
    ClosePanel();
    const engine::Pointers& pointers = engine::Pointers::Current();
    const engine::Pointer* const tap = pointers.current();  // the back key has no pointer
    if (engine::Object* const under = tap ? pointers.FindWidget(tap->position) : nullptr)
        under->Send("OnClick");
}

// ---- Food and silver

struct PanelTooltipMoney::Store {
    GoodsType goods;
    TownBuildingType plant, storage, ofNation;
    const char *icon, *name, *nameOfNation;
    // Pointers to members let one method serve both goods: UpdateDetailInfo applies max and level
    // to the player's data, and Show subscribes to changed.
    int (UserData::*max)() const;
    int UserInfo::*level;
    engine::Event<int> UserData::*changed;
};
const PanelTooltipMoney::Store PanelTooltipMoney::stores[] = {
    {GoodsType::Food, TownBuildingType::FOOD_PLANT, TownBuildingType::FOOD_STORAGE,
     TownBuildingType::USER_TOTAL_FOOD, "topinfo_icon_food", "군량", "국가 군량고", &UserData::GetUserMaxFood,
     &UserInfo::maxFoodLev, &UserData::OnFoodsUpdated},
    {GoodsType::Silver, TownBuildingType::SILVER_PLANT, TownBuildingType::SILVER_STORAGE,
     TownBuildingType::USER_TOTAL_SILVER, "topinfo_icon_coin_silver", "은전", "국가 은전고",
     &UserData::GetUserMaxSilver, &UserInfo::maxSilverLev, &UserData::OnSilverUpdated},
};

void PanelTooltipMoney::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnUpgradeButtonClicked", &PanelTooltipMoney::OnUpgradeButtonClicked);
}

void PanelTooltipMoney::Show(GoodsType goods, engine::Vec3 touched) {
    const Store* const store = std::ranges::find(stores, goods, &Store::goods);
    auto* const tooltip = store == std::end(stores)
                              ? nullptr
                              : OpenTooltip<PanelTooltipMoney>("Prefabs/GUIPrefabs/Tooltip_money");
    if (!tooltip) return;
    // m_store must be set first, because UpdateDetailInfo reads it. The handler added at the end
    // ignores the new amount it is given and reads everything again.
    tooltip->m_store = store;
    tooltip->UpdateDetailInfo();
    PlaceBeside(*tooltip, touched);
    (Mine().*store->changed).Add({tooltip, [tooltip](int) { tooltip->UpdateDetailInfo(); }});
}

void PanelTooltipMoney::UpdateDetailInfo() const {
    const MyUserData& mine = Mine();
    const engine::Object& frame = *object().Find("BG");
    const int current = mine.info->GetOwnedGoods(m_store->goods), max = (mine.*m_store->max)();
    // Amounts that leaders raise are green.
    const auto colorOf = [&](std::initializer_list<TownBuildingType> buildings) {
        // One own castle with a positive leader bonus in one of the given buildings is enough.
        // Towns that aren't own castles don't count.
        const bool isRaised = mine.towns->Any([buildings](const UserTown& town) {
            return town.IsOwnCastle() && std::ranges::any_of(buildings, [&](TownBuildingType building) {
                       return town.GetLeaderEffectBonus(building) > 0;
                   });
        });
        return isRaised ? Util::ToColor({25, 255, 24}) : Util::payable;
    };
    Util::SetUISprite(frame.Find("Icon"), m_store->icon);
    Util::SetUILabel(frame.Find("type"), m_store->name);
    Util::SetUILabel(frame.Find("total"), colorOf({m_store->plant}),
                     Util::Commify(mine.towns->GetSumTownFunction(m_store->plant)));
    // The amount may lie above the maximum. With a maximum of 5,000, an amount of 5,000 is still
    // shown as payable and 5,001 as lacking.
    Util::SetUILabel(frame.Find("current"), current > max ? Util::lacking : Util::payable,
                     Util::Commify(current));
    Util::SetUILabel(frame.Find("max"), colorOf({m_store->storage, m_store->ofNation}), Util::Commify(max));
    Util::SetUILabel(frame.Find("FacilitiesName"),
                     {"{0} LV.{1}", m_store->nameOfNation, (*mine.info).*m_store->level});
}

void PanelTooltipMoney::OnUpgradeButtonClicked() {
    PanelPopupUpgradeBuilding::ShowByShortcut(m_store->ofNation);
    ClosePanel();
}

// ---- Other goods

void PopupTooltipGoods::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnGainButton", &PopupTooltipGoods::OnGainButton);
    type.Operation("OnUseButton", &PopupTooltipGoods::OnUseButton);
}

// Whether a row can be shown is known only after UpdateUI has looked at its item and goods type,
// so a rejected tooltip is closed again and never placed.
void PopupTooltipGoods::Show(int itemLockerId, engine::Vec3 touched, engine::Callback<void()> onShortCut) {
    const ItemLocker* const locker = Rows<ItemLocker>()[itemLockerId];
    auto* const tooltip =
        locker ? OpenTooltip<PopupTooltipGoods>("Prefabs/GUIPrefabs/Tooltip_Goods") : nullptr;
    if (!tooltip) return;
    tooltip->m_onShortCut = std::move(onShortCut);
    if (!tooltip->UpdateUI(*locker)) return tooltip->ClosePanel();
    PlaceBeside(*tooltip, touched);
}

// Fills the tooltip for goods or materials of raids; false for anything else.
bool PopupTooltipGoods::UpdateUI(const ItemLocker& locker) {
    // Kept for the buttons, which read the flag and the shortcuts when they are pressed; the
    // table's row has to outlive the tooltip.
    m_locker = &locker;
    const auto& items = Rows<Item>();
    // Takes the first item in the table with this type, so if several share a type, their order
    // decides whose name is shown.
    const auto item = std::ranges::find(items, locker.itemtype, &Item::itemType);
    const auto stuff = item == items.end() ? Util::RaidStuffType{} : Util::GetRaidStuffTypeByItemId(item->id);
    const GoodsType goods{locker.goodsType};
    if (stuff == Util::RaidStuffType{} && goods == GoodsType::None) return false;

    const engine::Object& frame = *object().Find("BG");
    const bool isItem = item != items.end();
    // The raid material decides the icon if there is one, while the name below follows the item
    // row. Goods with an item row but no raid material therefore get the item's name with the icon
    // of the goods.
    Util::SetUISprite(frame.Find("Icon"), stuff != Util::RaidStuffType{}
                                              ? Util::GetRaidStuffSpriteName(stuff)
                                              : Util::GetGoodsSpriteNameOfIconAtlas(goods));
    Util::SetUILabel(frame.Find("Name"), isItem ? item->name : Util::GetGoodsTypeName(goods));
    Util::SetUILabel(frame.Find("Desc"), locker.popupDesc);
    const QuickFlag flag{locker.quickFlag};
    Util::SetObjectVisible(frame.Find("Buttons/Btn1"),
                           flag == QuickFlag::GAIN || flag == QuickFlag::USE_GAIN);
    Util::SetObjectVisible(frame.Find("Buttons/Btn2"), flag == QuickFlag::USE || flag == QuickFlag::USE_GAIN);
    if (auto* const buttons = frame.GetInChildren<engine::Grid>()) buttons->Reposition();
    return true;
}

// Two buttons take one shortcut each. A single button lets the player choose if there are two shortcuts.
void PopupTooltipGoods::OnGainButton() { TakeShortCut(m_locker->shortcutId1); }
// Takes the second shortcut only if both buttons show. With USE alone it starts from the first,
// and TakeShortCut then offers the second as a choice.
void PopupTooltipGoods::OnUseButton() {
    TakeShortCut(QuickFlag{m_locker->quickFlag} == QuickFlag::USE_GAIN ? m_locker->shortcutId2
                                                                       : m_locker->shortcutId1);
}
// Goes straight to the shortcut with the given id, or opens the choice when a second one exists
// and a single button stands for both. An id without a row just closes the tooltip.
void PopupTooltipGoods::TakeShortCut(int shortcutId) {
    const auto& shortcuts = Rows<Shortcut>();
    const Shortcut* const way = shortcuts[shortcutId];
    const Shortcut* const other = shortcuts[m_locker->shortcutId2];
    // Holds its own copy of the callback, since the choice can still be open after ClosePanel has
    // closed this tooltip.
    const auto leave = [onShortCut = m_onShortCut] { onShortCut(); };
    if (way && other && QuickFlag{m_locker->quickFlag} != QuickFlag::USE_GAIN) {
        PopupSelectShortCut::Show(*way, *other, leave);
    } else if (way) {
        CommonMissionShortCut::ShortCut(*way, leave);
    }
    ClosePanel();
}

// ---- Items

static Text Define(int id) {
    const StringDefine* const row = Rows<StringDefine>()[id];
    return row ? row->txt : Text();
}

PanelTooltipItem* PanelTooltipItem::Open(const Item& item, const UserItem* owned) {
    auto* const tooltip = OpenTooltip<PanelTooltipItem>("Prefabs/GUIPrefabs/Tooltip_Item");
    if (tooltip) tooltip->UpdateInfo(item, owned);
    return tooltip;
}

void PanelTooltipItem::Show(const UserUnit& hero, EnumData::ItemSlotType slot) {
    const auto& item = hero.GetEquippedEquipment(slot);
    const auto* const tooltip = item ? Open(*item->itemInfo, item.get()) : nullptr;
    if (!tooltip) return;
    const bool hasLevel = item->isBattleItem();
    tooltip->ShowLevel(hasLevel ? item->level() : 0,
                       hasLevel
                           ? LocalizedText{"{0} : {1}/{2}", Define(ClientConst::ITEM_TOOLTIP_TEXT_KEY_EXP),
                                           item->expOnCurrentLevToShow(), item->needExp()}
                           : LocalizedText());
    if (auto* const bar = tooltip->object().GetInChildren<engine::ProgressBar>(true))
        bar->SetValue(item->levelPercentage());
}

void PanelTooltipItem::Show(const RewardInfo& reward) {
    const Item* const item = Rows<Item>()[reward.id];
    const auto* const tooltip = item ? Open(*item, nullptr) : nullptr;
    if (!tooltip) return;
    // The line for experience doubles as the line for the count. Slots that aren't countable show
    // no count even if the reward carries one.
    const bool hasCount = reward.count > 0 && Util::IsCountable(EnumData::ItemSlotType{item->slot});
    tooltip->ShowLevel(Util::IsBattleItem(item) ? reward.level : 0,
                       hasCount ? LocalizedText{"x{0}", reward.count} : LocalizedText());
    // Has to follow ShowLevel, which shows the bar for a level above 0; a reward has no progress
    // to fill it with.
    Util::SetObjectVisible(tooltip->object().Find("BG/Equip_icon/Bar"), false);
}

void PanelTooltipItem::ShowLevel(int level, LocalizedText exp) const {
    const engine::Object& frame = *object().Find("BG");
    // Visibility is set before the text is moved out of exp, since IsEmpty must still see the
    // text.
    Util::SetObjectVisible(frame.Find("exp"), !exp.IsEmpty());
    Util::SetUILabel(frame.Find("exp"), std::move(exp));
    Util::SetObjectVisible(frame.Find("Equip_icon/Label"), level > 0);
    Util::SetUILabel(frame.Find("Equip_icon/Label"), {"LV.{0}", level});
    Util::SetObjectVisible(frame.Find("Equip_icon/Bar"), level > 0);
}

void PanelTooltipItem::UpdateInfo(const Item& item, const UserItem* owned) const {
    using namespace ClientConst;
    const engine::Object& frame = *object().Find("BG");
    Util::SetUILabel(frame.Find("name"), item.name);
    Util::SetUILabel(frame.Find("type"), {"{0}:{1}", Define(ITEM_TOOLTIP_TEXT_KEY_WHATKINDOF),
                                          Util::GetItemTypeDesc(EnumData::ItemType{item.itemType})});
    Util::SetUILabel(frame.Find("explain"), {"{0}\n{1}", Define(ITEM_TOOLTIP_TEXT_KEY_EXPLAIN), item.desc});
    Util::SetUITexture(frame.Find("Equip_icon/Item"), SpritesLib::GetItemTexture(&item));

    auto* const lines = Util::GetSpecificComponent<UILabelLocalized>(&frame, "specificate");
    if (!lines) return;
    lines->SetContext({"{0}\n", Define(ITEM_TOOLTIP_TEXT_KEY_EFFECT)});
    if (!Util::IsEquip(&item)) {
        lines->Append({"{0} : +{1}", Define(ITEM_EFFECT_1ST_NO + item.itemEffect), item.effectValue});
        return;
    }
    // Level 1 has the plain values, so growth counts from level 2. With atk 50, atkUp 3 and level
    // 5, gained is 4 and the line shows 50 + 3 * 4 = 62 with +3 per level. Without an owned item
    // gained is 0 and the plain values show.
    const int gained = owned ? owned->level() - 1 : 0;
    const std::tuple<int, int, int> stats[] = {{ITEM_TOOLTIP_TEXT_KEY_ATT, item.atk, item.atkUp},
                                               {ITEM_TOOLTIP_TEXT_KEY_DEF, item.def, item.defUp}};
    for (const auto& [name, value, growth] : stats)
        if (value != 0)
            lines->Append({"{0} : {1} ({2} +{3})\n", Define(name), value + growth * gained,
                           Define(ITEM_TOOLTIP_TEXT_KEY_EACH_LEVEL), growth});
    // Empty places are skipped without closing up, because passive and passiveVal share the index
    // i.
    for (std::size_t i = 0; i < static_cast<std::size_t>(item.passive.size()); ++i) {
        if (item.passive[i] == 0) continue;
        const int value = item.passiveVal.Get(i, 0);
        lines->Append({"[00ff00]{0}", Util::GetPassiveName(item.passive[i], value)});
        if (item.passiveVal.Get(0, 0) != 0) lines->Append({" +{0}", value});
    }
}
