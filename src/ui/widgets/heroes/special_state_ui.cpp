/*
 * Draws the small effect squares and decides which taps on them count. A new picture goes through
 * ShowIcon, which also sets whether it can be tapped, and ShowFrame then picks the frame from the
 * flags and from what the subclass reports through hasData and frameName. The treasure squares at
 * the end stand apart from this: they keep no state, resolve an id through the tables to a passive
 * and write straight to their child widgets.
 */
#include "ui/widgets/heroes/special_state_ui.h"

#include "core/looks/sprites_lib.h"
#include "core/resource_manager.h"
#include "data/passive_util.h"
#include "data/tables/conditions.h"
#include "data/tables/passives.h"
#include "data/tables/treasures.h"
#include "engine/widgets/button.h"
#include "player/goods/item_stats.h"
#include "player/goods/user_item.h"
#include "ui/widget_util.h"

COMPONENT(PassiveUI)
COMPONENT(ConditionUI)
COMPONENT(EnhancePassiveUI)

static engine::SpriteFrame FrameIn(const std::shared_ptr<const engine::Atlas>& atlas, std::string_view name) {
    // A missing atlas and an unknown name both end in an empty frame, for which ShowIcon hides the
    // picture.
    const engine::SpriteFrame* const frame = atlas ? atlas->Find(name) : nullptr;
    return frame ? *frame : engine::SpriteFrame();
}
engine::SpriteFrame PassiveUI::IconOf(const Passive& passive, int value) {
    return FrameIn(SpritesLib::GetPassiveAtlas(passive.id, value), Util::GetPassiveIcon(&passive, value));
}

// ---- SpecialStateUI

void SpecialStateUI::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &SpecialStateUI::OnClick);
}

void SpecialStateUI::ShowIcon(engine::SpriteFrame icon, bool canClick) {
    m_canClick = canClick;
    // The texture has to be tested before the next line moves the icon away.
    Util::SetObjectVisible(object().Find("Slot/bg"), icon.texture != nullptr);
    Util::SetUISprite(object().Find("Slot/bg"), std::move(icon));
    ShowFrame();
}

void SpecialStateUI::SetItemDefaultIcon(EnumData::ItemType itemType) {
    const std::string icon(Util::GetDefaultItemIcon(itemType));
    ShowIcon(SpritesLib::GetSprite("TextureAtlas/UI/Items/Item1/" + icon), false);
}
void SpecialStateUI::SetDefaultIcon(std::string_view atlas, std::string_view iconName) {
    ShowIcon(FrameIn(ResourceManager::instance().LoadResource<engine::Atlas>(atlas), iconName), false);
}
void SpecialStateUI::SetWeaknessIcon(EnumData::WeaknessType weakness, bool isRevealed) {
    object().SetActive(weakness != EnumData::WeaknessType::None);
    engine::SpriteFrame icon;
    icon.texture = SpritesLib::GetWeaknessIcon(weakness, isRevealed);
    // This picture is a whole texture and not a piece of an atlas, so the part must span all of
    // it: a texture of 64 by 48 gives {0, 0, 64, 48}.
    if (icon) icon.part = {0, 0, icon.texture->size().x, icon.texture->size().y};
    ShowIcon(std::move(icon), false);
}

void SpecialStateUI::SetIsLocked(bool isLocked) {
    m_isLocked = isLocked;
    Util::SetObjectVisible(object().Find("Lock"), isLocked);
    ShowFrame();
}
void SpecialStateUI::SetEquipStateType(EquipStateType state) const {
    const bool isEquipped = state == EquipStateType::Equipped;
    Util::SetObjectVisible(object().Find("Equip"), state != EquipStateType::None);
    Util::SetUILabel(object().Find("Equip"),
                     isEquipped ? engine::Color{1, 0.85f, 0.4f} : engine::Color{0.73f, 0.7f, 0.64f},
                     isEquipped ? "적용 중" : "착용가능");
}
void SpecialStateUI::SetButtonEnable(bool enable) {
    m_buttonEnable = enable;
    // This overwrites the flag of SetIsDim, so enabling the button also lights up a square that
    // was dimmed on its own. Call SetIsDim afterwards if the two should differ.
    SetIsDim(!enable);
}

void SpecialStateUI::ShowFrame() const {
    // The order is the priority: a square without a place looks the same whether or not it is
    // locked, and a dim or locked one hides the special frames of the subclass.
    Util::SetUISprite(object().Find("Slot"), m_isNone                ? "itembox_n_noitem"
                                             : m_isDim || m_isLocked ? "itembox_d"
                                                                     : frameName());
    // The empty mark needs a place that exists but holds nothing, so it also shows under default
    // icons, which leave hasData as it was.
    Util::SetObjectVisible(object().Find("Slot/Noitem"), !m_isNone && !hasData());
}

void SpecialStateUI::OnClick() {
    // The two flags have different owners: ShowIcon resets m_canClick with every picture, while
    // m_buttonEnable stays until SetButtonEnable changes it. A disabled square therefore stays
    // disabled when it gets a new passive.
    if (m_buttonEnable && m_canClick) OnClickCallback(*this);
}

// ---- PassiveUI, ConditionUI

void PassiveUI::SetPassive(const Passive* passive, int value) {
    // Both fields must be set before ShowIcon, because its ShowFrame reads them through hasData
    // and frameName.
    m_passive = passive;
    m_passiveValue = value;
    ShowIcon(passive ? IconOf(*passive, value) : engine::SpriteFrame(), passive != nullptr);
}
const char* PassiveUI::frameName() const {
    // The treasure frame wins over the one for negative values. Otherwise a value of -5 changes
    // the frame only after SetShowMinusVal(true).
    return m_isTreasurePassive                    ? "itembox_treasure_n"
           : m_showMinusVal && m_passiveValue < 0 ? "PassiveStateFrame01_n"
                                                  : "itembox_n";
}

void ConditionUI::SetCondition(const Condition* condition) {
    m_condition = condition;
    ShowIcon(condition ? FrameIn(SpritesLib::GetConditionAtlas(), condition->icon) : engine::SpriteFrame(),
             condition != nullptr);
}

// ---- EnhancePassiveUI

void EnhancePassiveUI::SetDim() const {
    Util::SetObjectVisible(object().Find("iconFrame/icon"), false);
    Util::SetObjectVisible(object().Find("Marker"), false);
    Util::SetObjectVisible(object().Find("Dim"), true);
}

void EnhancePassiveUI::UpdateUI(const UserItem* treasure, int index) const {
    // A fair rule can close a passive that the treasure has opened.
    const int passive = treasure ? treasure->GetEnhancePassiveId(index) : 0;
    // The passive in effect must also be the stored one: if GetEnhancePassiveId gives 12 and
    // GetDBEnhancePassiveId gives 15, the square is dark although it is unlocked. Without a
    // treasure the test stops at once.
    const bool isOpen = treasure && treasure->CheckEnhancePassiveUnlocked(index) &&
                        passive == treasure->GetDBEnhancePassiveId(index);
    isOpen ? UpdateUI(passive) : SetDim();
}
void EnhancePassiveUI::UpdateUI(int enhancePassiveId) const {
    const auto* const row = Rows<TreasureEnhancePassive>()[enhancePassiveId];
    // An unknown id becomes 0, which Show draws as an open, empty place. UpdateWithPassiveListId
    // treats the same 0 as closed and dims the square.
    Show(row ? row->passiveListId : 0);
}
void EnhancePassiveUI::UpdateGrowPassiveUI(const UserItem& treasure) const {
    UpdateWithPassiveListId(treasure.GetGrowPassiveListId());
}
void EnhancePassiveUI::UpdateGrowPassiveUI(int itemId, int enhanceLevel) const {
    UpdateWithPassiveListId(Util::GetTreasureGrowPassiveListId(itemId, enhanceLevel));
}
void EnhancePassiveUI::UpdateTreasureSocketPassiveUI(int socketPassiveId) const {
    const auto* const row = Rows<CraftTreasurePassive>()[socketPassiveId];
    Show(row ? row->passiveListId : 0);
}
void EnhancePassiveUI::UpdateWithPassiveListId(int passiveListId) const {
    passiveListId == 0 ? SetDim() : Show(passiveListId);
}

void EnhancePassiveUI::Show(int passiveListId) const {
    const PassiveList* const entry = Rows<PassiveList>()[passiveListId];
    const Passive* const passive = entry ? Rows<Passive>()[entry->passive] : nullptr;
    // 0 is a normal value here, so the log gets only ids that should have led to a passive.
    if (passiveListId != 0 && !passive)
        engine::LogWarning(Format("Can't find the passive of passive list {0}", passiveListId));
    Util::SetObjectVisible(object().Find("Dim"), false);
    Util::SetObjectVisible(object().Find("iconFrame/icon"), passive != nullptr);
    Util::SetObjectVisible(object().Find("Marker"), passive && passive->triggerType != 0);
    // A passive is found only through its list entry, so below this line the entry isn't null
    // either.
    if (!passive) return;
    Util::SetUISprite(object().Find("iconFrame/icon"), PassiveUI::IconOf(*passive, entry->val));
    if (passive->triggerType != 0)
        Util::SetUITexture(object().Find("Marker"),
                           SpritesLib::GetTexture(Format("TextureAtlas/Magic/{0}", passive->iconDeco)));
}

void EnhancePassiveUI::SetClickHandler(engine::Callback<void()> onClick) const {
    auto* const button = object().GetInChildren<engine::Button>(true);
    if (!button) return;
    // Clearing first makes the new handler replace the old ones; otherwise one tap would run the
    // handlers of earlier calls as well.
    button->clicked.Clear();
    button->SetEnabled(static_cast<bool>(onClick));
    if (onClick) button->clicked.Add(std::move(onClick));
}
