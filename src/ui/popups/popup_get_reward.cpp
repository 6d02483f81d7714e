/*
 * Builds lists of rewards and tells the caller when the player has closed them. Create makes the
 * popup, gives it the callback and fills the grid, but leaves it unshown, so that its callers can
 * still set texts before ShowPanel. ShowGetRewardPopup picks between this list and the popups for
 * treasures and runes, and hands the same callback to whichever it takes.
 */
#include "ui/popups/popup_get_reward.h"

#include "core/looks/prefabs_lib.h"
#include "engine/widgets/grid.h"
#include "heroes/runes/popup_rune_reward.h"
#include "heroes/treasures/popup_treasure_select.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/reward_list_item.h"

COMPONENT(PopupGetReward)

PopupGetReward* PopupGetReward::Create(const engine::Object* prefab, const std::vector<RewardInfo>& rewards,
                                       engine::Callback<void()> callback, const engine::Object* entry) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupGetReward>(prefab);
    if (!popup) {
        // Lets a caller who continues in the callback go on although nothing appears. The callback
        // may thus run before Create returns.
        callback();
        return nullptr;
    }
    popup->m_callback = std::move(callback);
    engine::Object* const grid = popup->object().Find("List/Scroll View/Grid");
    // A missing grid or row template costs rows, not the popup, so the callback still has a popup
    // that can be closed. Without an entry the standard row is used.
    for (const RewardInfo& reward : rewards)
        if (auto* const row =
                Util::InstantiateOn<RewardListItem>(entry ? entry : PrefabsLib::rewardListItem(), grid))
            row->SetReward(reward);
    if (auto* const layout = grid ? grid->Get<engine::Grid>() : nullptr) layout->Reposition();
    return popup;
}

void PopupGetReward::Show(const std::vector<RewardInfo>& rewards, LocalizedText desc,
                          engine::Callback<void()> callback) {
    // Three rewards still get the large template and four get the list; an empty list counts as
    // few.
    const bool areFew = rewards.size() <= 3;  // few rewards are shown large
    auto* const popup = Create(
        areFew ? PrefabsLib::GetPrefab("Prefabs/Popup/Popup_GetItemFew") : PrefabsLib::getRewardPopup(),
        rewards, std::move(callback),
        areFew ? PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/RewardBigItem") : nullptr);
    if (!popup) return;
    Util::SetObjectVisible(popup->object().Find("Desc"), !desc.IsEmpty());
    // Without a text the list moves up into its place.
    if (engine::Object* const list = popup->object().Find("List"); list && desc.IsEmpty())
        list->SetLocalPosition(list->localPosition() + engine::Vec3{0, 14, 0});
    // The text is moved away here, so the two checks for an empty one have to come before.
    Util::SetUILabel(popup->object().Find("Desc"), std::move(desc));
    popup->ShowPanel();
}

void PopupAutoClearInstanceReward::Show(const std::vector<RewardInfo>& rewards, LocalizedText title,
                                        bool isBonus, engine::Callback<void()> callback) {
    auto* const popup =
        PopupGetReward::Create(PrefabsLib::popupAutoClearReward(), rewards, std::move(callback));
    if (!popup) return;
    Util::SetUILabel(popup->object().Find("Title/Label"), std::move(title));
    Util::SetObjectVisible(popup->object().Find("Bonus"), isBonus);
    popup->ShowPanel();
}

void Util::ShowGetRewardPopup(const std::vector<RewardInfo>& rewards, engine::Callback<void()> callback,
                              EnumData::RewardPopupMode mode) {
    if (mode == EnumData::RewardPopupMode::Normal) return PopupGetReward::Show(rewards, std::move(callback));
    if (mode == EnumData::RewardPopupMode::Treasure)
        return PopupTreasureSelectDirect::Show(rewards, std::move(callback));
    // Modes other than Normal and Treasure end up here.
    PopupRuneCreate::Show(rewards, std::move(callback));
}
