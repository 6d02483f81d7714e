/*
 * Picks the icon widget that suits a reward's type and hands the reward to it. SetRewardInfo
 * stores the tap handler, then MakeIcon finds or creates the icon below "reward" and leaves it as
 * the one active child. ShowTooltip later depends on that to learn which kind is on show. The
 * smaller setters switch child objects by name and keep no state of their own.
 */
#include "ui/widgets/goods/reward_item_ui.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "ui/construction.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/good_ui.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/goods/rune_ui.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(RewardItemUI)
COMPONENT(ExploitRewardUI)

// Gives the icon for one kind of reward, which is made when it is first needed, and hides the others.
template <class Icon>
Icon* RewardItemUI::MakeIcon(const engine::Object* prefab) {
    engine::Object* const parent = object().Find("reward");
    if (!parent || !prefab) return nullptr;
    // Holders are looked up by the prefab's name, so a place that shows an item, then a hero, then
    // an item again reuses the first icon. This works as long as the copy keeps the prefab's name.
    engine::Object* holder = parent->Find(prefab->name());
    if (!holder) holder = Util::InstantiateOn(prefab, parent, {.preserveLocalPosition = true});
    for (int i = 0; i < parent->childCount(); ++i) parent->Child(i)->SetActive(parent->Child(i) == holder);
    auto* const icon = holder->GetInChildren<Icon>(true);
    // m_onClick is read at the moment of the tap, so an icon that is reused calls the handler
    // given last.
    if (icon) icon->OnClickHandler = {this, [this](Icon&) { m_onClick(*this); }};
    return icon;
}

void RewardItemUI::SetRewardInfo(const RewardInfo& reward) {
    SetRewardInfo(reward, [](RewardItemUI& place) { place.ShowTooltip(); });
}
void RewardItemUI::SetRewardInfo(const RewardInfo& reward, ClickHandler onClick) {
    m_onClick = std::move(onClick);
    switch (reward.type) {
        using enum RewardInfo::Type;
        case Good:
            if (auto* const icon = MakeIcon<GoodUI>(PrefabsLib::goodUI())) icon->SetReward(reward);
            break;
        case Item:
        case TimeBox:
            if (auto* const icon = MakeIcon<ItemUI>(PrefabsLib::itemUI())) {
                // Set before SetReward, which draws the icon; a later change would need a call to
                // UpdateItem.
                icon->IsCountable = true;
                icon->SetReward(reward);
            }
            break;
        case Unit:
            if (auto* const icon = MakeIcon<UnitUI>(PrefabsLib::unitUI())) icon->SetReward(reward);
            break;
        case Rune:
            if (auto* const icon = MakeIcon<RuneUI>(PrefabsLib::runeUI())) icon->SetReward(reward, true);
            break;
    }
}

void RewardItemUI::ShowTooltip() const {
    const engine::Object* const parent = object().Find("reward");
    if (!parent) return;
    // Icons of earlier kinds stay below "reward", switched off. So these searches leave out the
    // true that MakeIcon passes to reach inactive children too.
    if (const auto* const item = parent->GetInChildren<ItemUI>()) return IconTooltip::Show(*item);
    if (const auto* const good = parent->GetInChildren<GoodUI>()) return IconTooltip::Show(*good);
    if (const auto* const unit = parent->GetInChildren<UnitUI>()) return IconTooltip::Show(*unit);
    if (const auto* const rune = parent->GetInChildren<RuneUI>()) IconTooltip::Show(*rune);
}

void RewardItemUI::SetIsDim(bool isDim) const { Util::SetObjectVisible(object().Find("dim"), isDim); }
bool RewardItemUI::selected() const {
    const engine::Object* const mark = object().Find("select");
    // The mark's own active flag is the only record of the selection. Without a "select" child the
    // answer is false, even after SetSelected(true).
    return mark && mark->IsActiveSelf();
}
void RewardItemUI::SetSelected(bool selected) const {
    Util::SetObjectVisible(object().Find("select"), selected);
}
void RewardItemUI::SetFrame(FrameType frame) const {
    if (frame != FrameType::none)
        Util::SetUISprite(object().Find("frame"), frame == FrameType::gold ? "goldFrame" : "silverFrame");
}
void RewardItemUI::SetDesc(LocalizedText text) const {
    Util::SetObjectVisible(object().Find("desc"), !text.IsEmpty());
    Util::SetUILabel(object().Find("desc"), std::move(text));
}

void ExploitRewardUI::UpdateUI(int itemId, std::string_view icon, bool isObtained) const {
    engine::Object* const item = object().Find("Item");
    if (auto* const itemUI = item ? item->Get<ItemUI>() : nullptr) {
        itemUI->SetReward({.type = RewardInfo::Type::Item, .id = itemId});
        itemUI->OnClickHandler = [](const ItemUI& touched) { IconTooltip::Show(touched); };
        // The mission's picture goes in after SetReward, which draws the item's own. If no texture
        // has this name, the item's picture stays.
        if (auto picture = SpritesLib::GetItemTexture("Etc", icon))
            Util::SetUITexture(item->Find("iconFrame/icon"), std::move(picture));
    }
    if (engine::Object* const effect = object().Find("effect")) effect->SetActive(isObtained);
}
