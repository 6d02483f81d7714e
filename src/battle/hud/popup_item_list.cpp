/*
 * Lists the player's consumables on tabs and passes the chosen one on to BattleChoice. The first
 * click on an icon selects and describes it, a second click on the same icon uses it, as the
 * button does. The popup lives under the name "ItemList", by which Show and Close find it. The
 * last tab and item are static, so they outlast the popup; tapping outside clears them.
 */
#include "battle/hud/popup_item_list.h"

#include "battle/deck/battle_modes.h"
#include "battle/flow/control_flow.h"
#include "battle/hud/battle_choice.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "engine/widgets/grid.h"
#include "player/goods/user_items.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/prefab_instance.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PopupItemList)

using EnumData::ItemType;

void PopupItemList::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("tabs", &PopupItemList::m_tabs);
    type.Operation("Leave", &PopupItemList::OnTappingOutSide);
    type.Operation("UseItem", &PopupItemList::UseItem);
}

void PopupItemList::Show() {
    // Needs a unit under control, and the lookup by name keeps a second list from opening over the
    // first.
    if (!Turns().controllingUnit() || UIComponents::instance().IsExist("ItemList")) return;
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupItemList>(PrefabsLib::itemListPopup(), {.targetName = "ItemList"});
    if (popup) popup->ShowPanel();
}

void PopupItemList::Close() {
    if (!UIComponents::instance().IsExist("ItemList")) return;
    if (auto* const popup = UIComponents::instance().Item("ItemList")->Get<PopupItemList>())
        popup->ClosePanel();
}

// A player who leaves the list without an item begins anew at its next opening.
void PopupItemList::OnTappingOutSide() {
    Forget();
    ClosePanel();
    // Cancels only while the battle still waits for an item, so that closing the list in another
    // state doesn't undo a different action.
    if (runningBattle.controlStatus == ControlStatus::USEITEM) Turns().OnCancelAction();
}

// ---- The list

static bool IsOnTab(int tab, const Item& item) {
    using enum ItemType;
    const auto is = [&](std::initializer_list<ItemType> types) {
        return std::ranges::any_of(types, [&](ItemType type) { return item.itemType == ToInt(type); });
    };
    // Index 2 and any other beyond the first two share the last group, so an unexpected index
    // still shows a list.
    switch (tab) {
        case 0:
            return is({CONSUME_HPMP_HEAL, CONSUME_HP_HEAL, CONSUME_MP_HEAL, CONSUME_CONDITION_HEAL,
                       CONSUME_ENERGY_HEAL});
        case 1:
            return is({CONSUME_SKILL_ATK});
        default:
            return is({CONSUME_PASSIVE, CONSUME_SPACTION});
    }
}

// One test for the icon's disabled state, the preselection and UseItem, so that the three agree.
static bool IsAllowed(const Item& item) {
    return Util::CanUseItemInBattleMode(TheBattle().battleMode(), &item);
}

void PopupItemList::ShowPanelImpl() {
    if (!Mine().items->HasConsumables()) {
        PanelPopupCenterText::Show("보유하고 있는 도구가 없습니다.", 1);
        // The popup already exists here, so it leaves as a tap outside would: the choice is
        // cleared, the panel closed and a waiting item action cancelled.
        return OnTappingOutSide();
    }
    if (m_tabs) {
        // Selected before the handler is added: OnTabChanged sets ms_itemId to 0, which would lose
        // the remembered item at each opening.
        m_tabs->SelectTab(ms_tab);
        m_tabs->OnTabChanged.Add({this, &PopupItemList::OnTabChanged});
    }
    UpdateUI();
}

void PopupItemList::OnTabChanged(ZorvikButton& tab) {
    const auto& tabs = m_tabs->buttons();
    const auto found = std::ranges::find_if(tabs, [&](const auto& each) { return each == &tab; });
    ms_tab = static_cast<int>(found - tabs.begin());
    // The remembered item belongs to the former tab; without it UpdateUI falls back to the first
    // usable one here.
    ms_itemId = 0;
    UpdateUI();
}

void PopupItemList::UpdateUI() {
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!grid) return;
    Extensions::DeleteChild(*grid);
    // The old icons have just been deleted. A selection left over would have OnItemClicked work on
    // one of them.
    m_selectedItem = nullptr;
    ItemUI* chosen = nullptr;  // the item of the last time, or else the first that can be used
    for (const auto& item : Mine().items->GetConsumables()) {
        const Item* const row = item->itemInfo;
        if (!IsOnTab(ms_tab, *row)) continue;
        engine::Object* const cell = Util::InstantiateOn(PrefabsLib::itemUI(), grid);
        auto* const icon = cell ? cell->GetInChildren<ItemUI>(true) : nullptr;
        if (!icon) continue;
        icon->checkIsDisable = !IsAllowed(*row);
        icon->SetUserItem(item);
        icon->OnClickHandler = {this, &PopupItemList::OnItemClicked};
        // The remembered item wins wherever it stands. With usable items 10, 20 and 30 and 30
        // remembered, 10 is taken first and then replaced by 30; if 30 has been used up, 10 stays.
        // A remembered item is taken even if it isn't allowed in this mode.
        if (row->id == ms_itemId || (!chosen && IsAllowed(*row))) chosen = icon;
    }
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
    Util::SetObjectVisible(object().Find("List/Empty"), grid->childCount() == 0);
    // Stays hidden when the tab has only items that can't be used here; clicking one of them
    // brings it back.
    Util::SetObjectVisible(object().Find("DescArea"), chosen != nullptr);
    if (chosen) OnItemClicked(*chosen);
}

// ---- The chosen item

void PopupItemList::OnItemClicked(ItemUI& icon) {
    // UpdateUI's own call can't end here, since it has cleared the selection before.
    if (m_selectedItem == &icon) return UseItem();
    if (m_selectedItem) m_selectedItem->SetIsSelected(false);
    m_selectedItem = &icon;
    icon.SetIsSelected(true);
    const Item& item = *icon.itemData();
    ms_itemId = item.id;
    Util::SetObjectVisible(object().Find("DescArea"), true);
    Util::SetUITexture(object().Find("DescArea/Icon"), SpritesLib::GetItemTexture(&item));
    Util::SetUILabel(object().Find("DescArea/Name"), item.name);
    Util::SetUILabel(object().Find("DescArea/LongDesc"), item.desc);
}

static void CountUse() {
    const MyUserData& mine = Mine();
    mine.commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::USE_ITEM, 0, 1, false);
    mine.achievements->OnUpdateAchievement(EnumData::AchievementCheckType::USE_ITEM, 0, 1, false);
    // Checked once both counters have been raised, so that it sees this use.
    CommonMissionsDistribution::CheckMissions();
}

void PopupItemList::UseItem() {
    if (!m_selectedItem) return;
    const Item& item = *m_selectedItem->itemData();
    if (!IsAllowed(item))
        return PanelPopupCenterText::Show(
            {"{0}에서 사용 할 수 없는 아이템입니다.", Util::GetBattleModeName(TheBattle().battleMode())}, 1);
    // An item that carries a skill goes the way of skills and brings its own id along. If
    // TakeSkill refuses, the list stays open and no use is counted.
    if (item.itemType != ToInt(ItemType::CONSUME_SKILL_ATK))
        BattleChoice::TakeItem(item.id);
    else if (!BattleChoice::TakeSkill(item.skillId, item.id))
        return;
    // Compares the numbers of the kinds, so whatever lies between these two in the enum counts as
    // a use, and an item kind inserted there would count too.
    if (item.itemType >= ToInt(ItemType::CONSUME_HPMP_HEAL) &&
        item.itemType <= ToInt(ItemType::CONSUME_SKILL_ATK))
        CountUse();
    ClosePanel();
}
