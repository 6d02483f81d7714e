/*
 * Fills three views of the thousand battle: the list of gates with their rewards, the counter of
 * exchange tokens, and the closing popup with the gate reached. The first two read the player's
 * position from the shared ride's currentId, so the ride must be up to date before they are shown.
 * The popups create themselves from prefabs and do nothing more when that fails.
 */
#include "modes/thousand_battle/popup_thousand_reward.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/battle_maps.h"
#include "data/tables/thousand_battles.h"
#include "data/tables/tiles.h"
#include "engine/objects/tween.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "player/goods/reward_info.h"
#include "ui/construction.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(PopupThousandReward)
COMPONENT(UIThousandBattleTreasurePiece)
COMPONENT(UIThousandBattleResult)

static void ShowRewards(const engine::Object& row, const ThousandBattle& gate) {
    const int current = RideOfThousand().currentInfo.currentId;
    // With currentId 4, stages 0 to 3 are marked as fallen and stage 4 as the present one, which
    // is labelled gate 5.
    Util::SetObjectVisible(row.Find("Now"), gate.stage == current);
    Util::SetObjectVisible(row.Find("Fallen"), gate.stage < current);
    Util::SetObjectVisible(row.Find("Boss"), !gate.bossId.empty());
    Util::SetUILabel(row.Find("Name"), {"제 {0} 관문", gate.stage + 1});
    const Tile* const tile = Rows<Tile>()[gate.tileId];
    Util::SetUILabel(row.Find("Tile"), tile ? tile->name : Text());
    // A gate without a map row keeps whatever level text the prefab has, whereas a missing tile
    // empties its label.
    if (const BattleMap* const map = Rows<BattleMap>()[gate.battleMap])
        Util::SetUILabel(row.Find("Level"), {"LV {0}", map->maxLv});
    const engine::Object* const grades = row.Find("Grades");
    // Grades count from 0, so needUpgrade 2 lights three children. The loop is skipped when the
    // row has no Grades object.
    for (int grade = 0; grades && grade < static_cast<int>(grades->childCount()); ++grade)
        grades->Child(grade)->SetActive(grade <= gate.needUpgrade);
    std::vector<RewardInfo> rewards =
        RewardInfo::GetRewardInfos(gate.reward1, EnumData::RewardType{gate.Type1}, 1);
    // Shows the upper bound of each reward as its count.
    for (RewardInfo& reward : rewards) reward.count = reward.max;
    Util::AddRewardUI(row.Find("Rewards"), rewards, {.scale = 0.7f, .depth = 4, .showLimit = 4});
}

void PopupThousandReward::Show() {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupThousandReward>(PrefabsLib::thousandBattlePopupReward());
    if (!popup) return;
    popup->ShowPanel();
    engine::Object* const list = popup->object().Find("List/Scroll View/Grid");
    for (const ThousandBattle& gate : Rows<ThousandBattle>())
        if (const auto* const row = Util::InstantiateOn(PrefabsLib::thousandBattleRewardListItem(), list))
            ShowRewards(*row, gate);
}

// ---- The season's tokens

void UIThousandBattleTreasurePiece::Describe(engine::ComponentClass& type) {
    type.Field("animationTime", &UIThousandBattleTreasurePiece::m_animationTime);
}

void UIThousandBattleTreasurePiece::UpdateUI(bool isNews) {
    const auto countBefore = [](int stage) {
        return ThousandBattleManager::GetTotalRewardCount(stage, EnumData::ItemType::TOKEN_EXCHANGE_TREASURE);
    };
    // The total must be set before Show, which prints it after the slash. The bound is one past
    // the last stage, so that the last gate is counted too.
    m_totalRewardCount = countBefore(ThousandBattleManager::lastStage() + 1);
    const int acquired = countBefore(RideOfThousand().currentInfo.currentId);
    // Stops a count left from an earlier call, whose updates would otherwise overwrite the new
    // number.
    engine::Tween::Stop({object(), "value"});
    Show(isNews ? 0 : acquired);
    // News counts up from 0 to the acquired number over m_animationTime. Values in between are
    // rounded, so 2.6 reads as 3.
    if (isNews)
        engine::Tween::ValueTo(
            object(), 0.0f, static_cast<float>(acquired),
            {.time = m_animationTime,
             .onUpdate = {this, [this](float count) { Show(static_cast<int>(std::lround(count))); }}});
}
void UIThousandBattleTreasurePiece::Show(int acquired) const {
    Util::SetUILabel(object().Find("Value"), {"{0} / {1}", acquired, m_totalRewardCount});
}

// ---- The last ride

void UIThousandBattleResult::Show(int gate) {
    auto* const popup = Util::InstantiateOnUIRoot<UIThousandBattleResult>(PrefabsLib::thousandBattleResult());
    if (!popup) return;
    popup->ShowPanel();
    // The gate is printed as given, so the caller passes the number counted from 1, unlike the
    // stages in the reward list.
    Util::SetUILabel(popup->object().Find("Stage"), {"제 {0} 관문", gate});
}
