/*
 * Shows the details of the unit that the defence controller names as the arranged one. Between
 * OnEnabled() and OnDisabled() it listens to the controller and to the stored defence groups.
 * Those callbacks just set m_isOld, and OnLateUpdate() then calls UpdateUI(), which reads
 * everything anew. UpdateUI() sets m_userUnit first, because the two update methods below it and
 * the click handlers work on that hero.
 */
#include "pvp/battlefield/popup_battle_field_unit_info.h"

#include "battle/units/troop_man.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "data/tables/tiles.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "heroes/items/popup_item_equip.h"
#include "heroes/treasures/popup_quick_equip.h"
#include "player/my_user_data.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/equip_ui.h"
#include "ui/widgets/heroes/reinforce_lev.h"
#include "ui/widgets/heroes/unit_common_profile.h"

COMPONENT(PopupBattleFieldUnitInfo)

void PopupBattleFieldUnitInfo::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickQuickEquip", &PopupBattleFieldUnitInfo::OnClickQuickEquip);
    type.Operation("OnClickUnitInfo", &PopupBattleFieldUnitInfo::OnClickUnitInfo);
}

// Changes of heroes are heard through the defence, which has to take them over first.
void PopupBattleFieldUnitInfo::OnEnabled() {
    // Without a controller there is nothing to listen to or to draw, so the defence groups are not
    // subscribed to either.
    if (!FieldDefence()) return;
    const engine::Callback<void()> change{this, &PopupBattleFieldUnitInfo::OnChanged};
    FieldDefence()->onControlModeChanged.Add(change);
    FieldDefence()->onUpdatePickedUnitIdsCallback.Add(change);
    Mine().battleFieldDefenseGroups->deserializeCallback.Add(change);
    // Draws at once, because the callbacks report later changes only.
    UpdateUI();
}
void PopupBattleFieldUnitInfo::OnDisabled() {
    // Builds the callback from the same object and method as OnEnabled(). Remove() depends on that
    // pair to find the entry, so both places must change together.
    const engine::Callback<void()> change{this, &PopupBattleFieldUnitInfo::OnChanged};
    // Comes before the check of the controller: this subscription sits in the player's data and
    // has to go even when the controller no longer exists.
    Mine().battleFieldDefenseGroups->deserializeCallback.Remove(change);
    if (!FieldDefence()) return;
    FieldDefence()->onControlModeChanged.Remove(change);
    FieldDefence()->onUpdatePickedUnitIdsCallback.Remove(change);
}
void PopupBattleFieldUnitInfo::OnLateUpdate() {
    // Several changes within one frame lead to a single redraw.
    if (m_isOld) UpdateUI();
}

// The handler holds the hero by shared pointer, so a tap still works on the right hero after
// m_userUnit has moved on to another. A tap on an empty slot opens the choice of items for that
// slot, and a tap on a filled one opens the item's tooltip.
static engine::Callback<void(ItemUI&)> ShowsItem(std::shared_ptr<UserUnit> hero) {
    return [hero](ItemUI& icon) {
        if (!icon.itemData()) return PopupItemEquip::ShowPopup(hero, icon.slotType());
        Util::ShowTooltip(PrefabsLib::itemTooltip(),
                          {.id = icon.itemData()->id, .userUnit = hero, .userItem = icon.userItem()});
    };
}
static void ShowTreasures(engine::Object* strip, const std::shared_ptr<UserUnit>& hero, bool canChange) {
    auto* const treasures = strip ? strip->Get<EquipUI>() : nullptr;
    if (!treasures) return;
    treasures->SetUserUnitForTresureEquip(hero);
    // Where the equipment cannot be changed, an empty callback is set on purpose: it replaces the
    // handler that belonged to the hero shown before.
    treasures->SetOnClickNoCheckValidHandler(canChange ? ShowsItem(hero) : engine::Callback<void(ItemUI&)>());
}

void PopupBattleFieldUnitInfo::UpdateUI() {
    m_isOld = false;
    const BattleFieldDefenceController* const defence = FieldDefence();
    // With no arranged unit m_userUnit becomes null, and both click handlers then do nothing.
    m_userUnit = defence ? defence->arrangedUnit() : nullptr;
    if (!m_userUnit) return;
    if (auto* const profile = object().GetInChildren<UnitCommonProfile>(true)) profile->UpdateUI(*m_userUnit);
    if (auto* const tag = object().GetInChildren<ReinforceLev>(true))
        tag->UpdateUI(m_userUnit->reinforceLevel());
    // The controller needs no check from here on, since a hero can only have come from it.
    const bool canChange = defence->IsEquipmentWearable(*m_userUnit);
    ShowTreasures(object().Find("Treasures"), m_userUnit, canChange);
    Util::SetButtonEnable(object().Find("BtnQuickEquip"), canChange);
    // Towers and other obstacles have no page of their own.
    Util::SetButtonEnable(object().Find("BtnUnitInfo"), defence->arrangedUnitId() != 0);
    UpdateTileAttribute();
    UpdateDefenseTreasure();
}

// Needs m_userUnit to be set. The unit on the map is found by the hero's srl; if it is absent or
// inactive, there is no tile to judge and the block "Ground" is hidden. With a ground named Plain
// and a defence of 20 the label reads "Plain 20%", in the colour for 20.
void PopupBattleFieldUnitInfo::UpdateTileAttribute() const {
    const UnitData* const unit = TroopMan::instance().GetUnitBySrl(m_userUnit->srl);
    const Tile* const ground = unit && unit->isActive() ? Rows<Tile>()[unit->GetTileId()] : nullptr;
    Util::SetObjectVisible(object().Find("Ground"), ground);
    if (!ground) return;
    const int defence = unit->GetTileJobDefenese();
    Util::SetUILabel(object().Find("Ground/Value"), Util::GetTileAttrColor(defence),
                     {"{0} {1}%", ground->name, defence});
}

// Shows the treasures that the hero had when he was sent to defend a field.
void PopupBattleFieldUnitInfo::UpdateDefenseTreasure() {
    const auto* const stored = Mine().battleFieldDefenseGroups->GetDefenseServerUnit(m_userUnit->id, 0);
    Util::SetObjectVisible(object().Find("Defense"), stored);
    if (!stored) return;
    const UserUnit& hero = *m_userUnit;
    // Works on a separate hero, so that putting on the stored treasures does not alter the
    // equipment of the player's own one. Level, experience and skin are those the hero has now.
    // The copy is shared because the tap handler still needs it after this method has returned.
    const auto copy = std::make_shared<UserUnit>(UserUnit::Description{.uid = hero.uid,
                                                                       .srl = hero.srl,
                                                                       .id = hero.id,
                                                                       .nickName = hero.nickName,
                                                                       .jobLevel = hero.jobLevel(),
                                                                       .exp = hero.exp(),
                                                                       .skinItemId = hero.skinItemId});
    // Must come before ShowTreasures(), which would otherwise get a copy that does not wear the
    // stored treasures yet.
    stored->EquipOn(*copy);
    ShowTreasures(object().Find("Defense/Treasures"), copy, true);
}

void PopupBattleFieldUnitInfo::OnClickQuickEquip() {
    // The popup gets OnChanged() as its callback, which marks the details for a redraw in
    // OnLateUpdate().
    if (m_userUnit) PopupQuickEquip::Show(m_userUnit, {this, &PopupBattleFieldUnitInfo::OnChanged});
}
void PopupBattleFieldUnitInfo::OnClickUnitInfo() {
    if (m_userUnit) PanelUnitTreeInfo::ShowPopup(m_userUnit);
}
