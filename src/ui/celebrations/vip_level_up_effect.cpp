/*
 * Shows the new VIP level with the features it changes and the gifts it brings. A request stores
 * the level before the rise and queues a call; when the queue reaches it, ShowPanelImpl consumes
 * that stored level and covers every level gained since. A routine started there unlocks closing
 * after a delay, and ClosePanelImpl hands over to the next effect.
 */
#include "ui/celebrations/vip_level_up_effect.h"

#include "core/back_button.h"
#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/lords.h"
#include "data/tables/missions.h"
#include "engine/widgets/grid.h"
#include "player/goods/reward_info.h"
#include "player/my_user_data.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/construction.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(VipLevelUpEffect)

void VipLevelUpEffect::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnEndVIPEffect", &VipLevelUpEffect::OnEndVIPEffect);
}

void VipLevelUpEffect::ShowVipLevelUpEffect(int formerLevel) {
    // Only the first request sets the level. Going from 3 to 4 and then from 4 to 5 before the
    // effect is shown keeps 3, and the one queued call celebrates both levels.
    if (!*s_former) s_former = formerLevel;
    PendingEffectManager::instance().RegisterEffectCall(VipLevelUpEffectCall);
}
engine::Object* VipLevelUpEffect::VipLevelUpEffectCall() {
    auto* const effect = Util::InstantiateOnUIRoot<VipLevelUpEffect>(PrefabsLib::m_VipLevUpEffect());
    if (!effect) return nullptr;
    effect->ShowPanel();
    return &effect->object();
}

void VipLevelUpEffect::ShowPanelImpl() {
    const int level = Mine().info->vipLevel();
    Util::SetUILabel(object().Find("VIPLV/Value"), std::to_string(level));
    // Taking the value empties it, so the next rise starts afresh. If none is stored, only the
    // latest level is celebrated.
    const int former = std::exchange(*s_former, {}).value_or(level - 1);
    ListFeatures(former, level);
    ShowBonus(former, level);
    StartRoutine(LetClose());
}

void VipLevelUpEffect::ListFeatures(int formerLevel, int level) {
    engine::Object* const list = object().Find("Popup_bg/ScrollView/Grid");
    for (const VipFeature& feature : Rows<VipFeature>()) {
        if (feature.desc.empty() || !Util::OpenedContentByCountryCode(feature.descCountry)) continue;
        // Steps count when they lie above the former level and up to the new one. With vipLV 2, 5,
        // 8 and a rise from 3 to 8, indices 1 and 2 match, and val[2] is shown.
        int reached = -1;  // the last step, which has replaced those before
        for (int i = 0; i < feature.vipLV.size(); ++i)
            if (const int at = feature.vipLV[static_cast<std::size_t>(i)]; at > formerLevel && at <= level)
                reached = i;
        if (reached >= 0)
            Util::SetUILabel(Util::InstantiateOn(PrefabsLib::m_VipLevUpGridItem(), list),
                             {feature.desc, feature.val[static_cast<std::size_t>(reached)]});
    }
    Util::SetObjectVisible(object().Find("Popup_bg"), list && list->childCount() > 0);
    if (auto* const rows = Util::GetSpecificComponent<engine::Table>(list)) rows->Reposition();
}

void VipLevelUpEffect::ShowBonus(int formerLevel, int level) {
    std::vector<RewardInfo> gifts;
    // The former level's gift is left out and the new level's is included: a rise from 3 to 5
    // collects those of 4 and 5.
    for (int each = formerLevel + 1; each <= level; ++each) {
        const Vip* const vip = Rows<Vip>()[each];
        const Achievement* const gift = vip ? Rows<Achievement>()[vip->achievementID] : nullptr;
        if (gift && Util::OpenedContentByCountryCode(gift->country))
            std::ranges::copy(RewardInfo::GetRewardInfos(gift->reward0, EnumData::RewardType{gift->type0}),
                              std::back_inserter(gifts));
    }
    Util::SetObjectVisible(object().Find("Bonus"), !gifts.empty());
    Util::AddRewardUI(object().Find("Bonus/Actvate/Items"), RewardInfo::DistinctRewards(gifts),
                      {.scale = 0.8f, .depth = 40});
}

// The effect can't be closed before the player has had time to see it.
engine::Routine VipLevelUpEffect::LetClose() {
    co_await engine::RealSeconds(2);
    m_canClose = true;
    // The message's earlier state is remembered, so that ClosePanelImpl can put it back.
    if (BackButtonManager* const keys = BackButtonManager::instance())
        m_wasLocked = std::exchange(keys->showLockMessage, false);
}

void VipLevelUpEffect::OnEndVIPEffect() {
    if (m_canClose) ClosePanel();
}
// The next effect begins, also when a shortcut or a battle has closed this one.
void VipLevelUpEffect::ClosePanelImpl() {
    // If the panel closes before LetClose got this far, m_wasLocked is still false and the setting
    // stays untouched.
    if (BackButtonManager* const keys = BackButtonManager::instance(); keys && m_wasLocked)
        keys->showLockMessage = true;
    PendingEffectManager::instance().CallNext();
}
