/*
 * Lists the VIP levels with their benefits and lets the player take each level's reward, which is
 * stored as an achievement. ShowPanelImpl gathers the benefit texts by level, creates a row for
 * each level and places it by hand, since the heights differ with the text. Each row then works on
 * its own: it finds its achievement by m_vipLevel, claims it from the server and updates its
 * button. The panel updates all the buttons again when it regains the focus.
 */
#include "commerce/shop/panel_vip_lv_reward.h"

#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/format.h"
#include "core/texts/localization.h"
#include "data/tables/lords.h"
#include "data/tables/missions.h"
#include "engine/widgets/widget.h"
#include "heroes/treasures/popup_treasure_select.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "social/missions/mission_actions.h"
#include "social/missions/popup_mission_complete.h"
#include "ui/construction.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(PanelVipLvReward)
COMPONENT(VipLvRewardListItem)

// The achievement whose reward is the VIP level's own; none where this country has none.
static const Achievement* AchievementOf(int vipLevel) {
    // Gives null when the level has no row, when its achievement has none, or when the achievement
    // isn't open in this country. Callers must test for it.
    const Vip* const vip = Rows<Vip>()[vipLevel];
    const Achievement* const row = vip ? Rows<Achievement>()[vip->achievementID] : nullptr;
    return row && Util::OpenedContentByCountryCode(row->country) ? row : nullptr;
}

std::map<int, std::string> GetVipBenefits() {
    std::map<int, std::string> benefits;
    for (const VipFeature& feature : Rows<VipFeature>()) {
        if (feature.desc.empty() || !Util::OpenedContentByCountryCode(feature.descCountry)) continue;
        // vipLV and val belong together by index, and entries beyond the shorter of the two are
        // ignored.
        for (int i = 0; i < std::min(feature.vipLV.size(), feature.val.size()); ++i) {
            // Level 0 is counted as level 1, because the panel shows no row for level 0. With
            // vipLV {0, 2} and val {5, 10}, the line with 5 goes to level 1 and the line with 10
            // to level 2.
            std::string& lines = benefits[std::max(feature.vipLV[i], 1)];
            if (!lines.empty()) lines += '\n';
            lines += Format(Localization::Get(feature.desc), feature.val[i]);
        }
    }
    return benefits;
}

void PanelVipLvReward::Show() {
    if (auto* const panel = Util::InstantiateOnUIRoot<PanelVipLvReward>(PrefabsLib::panelVipLvReward()))
        panel->ShowPanel();
}

void PanelVipLvReward::ShowPanelImpl() {
    const UserInfo& player = *Mine().info;
    Util::SetUILabel(object().Find("MyVipLv"), {"VIP LV {0}", player.vipLevel()});
    Util::SetUILabel(object().Find("GaugeBar/Value"), player.vipGaugeText());
    Util::SetUIGauge(object().Find("GaugeBar/Gauge"), player.vipGaugeFillAmount());

    engine::Object* const list = object().Find("List/Scroll View/Grid");
    if (!list) return;
    const auto benefits = GetVipBenefits();
    constexpr float head = 52, line = 24, least = 116, gap = 8;
    float top = 0;
    for (const Vip& vip : Rows<Vip>()) {
        if (vip.id == 0) continue;
        const auto found = benefits.find(vip.id);
        const std::string text = found == benefits.end() ? "" : found->second;
        // Levels above the player's own use the dimmed prefab.
        auto* const row = Util::InstantiateOn<VipLvRewardListItem>(player.vipLevel() < vip.id
                                                                       ? PrefabsLib::vipLvRewardListItemDim()
                                                                       : PrefabsLib::vipLvRewardListItem(),
                                                                   list);
        if (!row) return;
        // Lines are the line breaks plus one, or 0 for an empty text. Three lines give 52 + 3 * 24
        // = 124, while two give 100 and are raised to the least height, 116.
        const auto lines = static_cast<float>(std::ranges::count(text, '\n') + !text.empty());
        const float height = std::max(head + lines * line, least);
        row->object().Get<engine::Widget>()->SetHeight(height);
        // A row is placed by its middle, and top moves down by the height and the gap. A first row
        // of 124 sits at -62 and leaves top at -132, so a second of 116 sits at -190.
        row->object().SetLocalPosition({0, top - height / 2});
        top -= height + gap;
        row->SetData(vip.id, text);
    }
}

void PanelVipLvReward::OnFocusOn() {
    // Only the buttons are updated; the rows and their texts stay as they were built.
    for (const auto* const row : object().GetAllInChildren<VipLvRewardListItem>()) row->UpdateReceiveButton();
}

// ---- VipLvRewardListItem

void VipLvRewardListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnReceiveButtonClick", &VipLvRewardListItem::OnReceiveButtonClick);
}

void VipLvRewardListItem::SetData(int vipLevel, const std::string& explain) {
    m_vipLevel = vipLevel;
    Util::SetUILabel(object().Find("LvTitle"), {"Lv.{0} 혜택", vipLevel});
    Util::SetUILabel(object().Find("Explain"), explain);
    if (const Achievement* const row = AchievementOf(vipLevel)) {
        auto rewards = RewardInfo::GetRewardInfos(row->reward0, EnumData::RewardType{row->type0});
        // A fixed amount is written into count: min and max of 50 give 50. A reward with a range,
        // such as 50 to 100, keeps the count it came with.
        for (RewardInfo& reward : rewards)
            if (reward.min == reward.max) reward.count = reward.max;
        Util::AddRewardUI(object().Find("Rewards"), rewards, {.scale = 0.8f});
    }
    UpdateReceiveButton();
}

void VipLvRewardListItem::UpdateReceiveButton() const {
    const Achievement* const row = AchievementOf(m_vipLevel);
    // The row test below hides the button where the level has no achievement. Otherwise the button
    // shows until the achievement is cleared, and then gives way to the completed mark.
    const auto& held = (*Mine().achievements)[row ? row->id : 0];
    const bool isReceived = held && held->IsCleared();
    Util::SetObjectVisible(object().Find("Completed"), isReceived);
    Util::SetObjectVisible(object().Find("BtnVipReward"), row && !isReceived);
}

void VipLvRewardListItem::OnReceiveButtonClick() {
    // Further taps are ignored while a claim is running, so a reward isn't asked for twice at
    // once.
    if (!m_receiving.IsRunning()) m_receiving = StartRoutine(Receive());
}

engine::Routine VipLvRewardListItem::Receive() {
    const Achievement* const row = AchievementOf(m_vipLevel);
    if (!row) co_return;
    const Reply reply = co_await MissionActions::ClaimAchievement(row->id);
    if (!reply.success()) co_return;
    // Reads the player's achievements anew, so it has to wait until the claim has succeeded.
    UpdateReceiveButton();
    const auto rewards = RewardInfo::Deserialize(reply.body().Object("rewards"));
    // Achievements without a treasure ticket show their rewards in the plain popup, and nothing if
    // the reply lists none. Those with one go to the mission popup, which is given the
    // achievement's row too.
    if (!Util::CheckTreasureTicketExist(row).isTreasure) {
        if (!rewards.empty()) Util::ShowGetRewardPopup(rewards, {});
    } else if (PopupMissionComplete* const popup = PopupMissionComplete::Open()) {
        popup->UpdateAchievementUI(row, rewards);
    }
}
