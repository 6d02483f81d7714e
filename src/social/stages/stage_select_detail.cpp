/*
 * Fills the detail pane of one scenario from its table row, the player's record of it and the
 * difficulty currently set in the battle state. An ending shows its picture in place of the battle
 * block; other scenarios show seals, score, enemy level, time and rewards. The mode is read once
 * per update and passed to the helpers, so a change of difficulty shows only after UpdateUI runs
 * again.
 */
#include "social/stages/stage_select_detail.h"

#include "battle/field/map_loader.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/battle_maps.h"
#include "engine/widgets/scroll_view.h"
#include "player/goods/reward_info.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

using EnumData::ScenarioModeLevel;

// The level of the enemies goes by the heroes who are sent: as a rule, by the player's best.
static int LevelOfEnemies(const BattleMap* map, ScenarioModeLevel mode) {
    if (!map) return 1;
    std::vector<int> levels;
    for (const auto& hero : *Mine().units) levels.push_back(hero->level());
    std::ranges::sort(levels, std::greater());
    constexpr std::size_t usualTroop = 5;
    // The min keeps resize from padding a short list with zeros, which would count as heroes of
    // level 0. Levels 30, 28, 25, 20, 10, 5 become the first five; a player with three heroes
    // keeps three.
    levels.resize(std::min(levels.size(), usualTroop));
    return MapLoader::GetAdjustedLevelAvg(MapLoader::BoundsOf(*map), levels, mode) +
           (mode == ScenarioModeLevel::Hard ? ClientConst::m_scenarioHardModeModifyLv : 0);
}

static std::vector<RewardInfo> RewardsOf(const Scenario& scenario, ScenarioModeLevel mode) {
    std::vector<RewardInfo> rewards;
    const auto add = [&](const std::vector<RewardInfo>& more) {
        rewards.insert(rewards.end(), more.begin(), more.end());
    };
    for (const auto& [id, type] : PermanentDataUtil::GetStageRewards(scenario, mode))
        add(RewardInfo::GetRewardInfos(id, EnumData::RewardType{type}));
    add(RewardInfo::GetRewardInfosFromScenario(scenario.id));
    // Stage rewards and the scenario's own can overlap, so duplicates are dropped after both are
    // merged.
    return RewardInfo::ExceptNotItemRewards(RewardInfo::DistinctRewards(rewards));
}

void StageSelectDetail::UpdateUI(const engine::Object& info, const Scenario& scenario) {
    const ScenarioModeLevel mode = TheBattle().scenarioModeLevel;
    // Can be null, in which case grade, wins and plays all show as 0.
    const auto& record = (*Mine().scenarios)[scenario.id];
    const bool isEnding = Util::IsEnding(scenario.id);
    Util::SetObjectVisible(info.Find("CutImg"), isEnding);
    if (isEnding)
        Util::SetUITexture(info.Find("CutImg"), SpritesLib::GetChronicleEndingImage(scenario.cutInImage));
    if (engine::Object* const battle = info.Find("Battle")) {
        battle->SetActive(!isEnding);
        Util::SetUISprite(battle->Find("Map"), SpritesLib::GetBattleMapThumnail(scenario.battleImage));
        const int grade = record ? record->GetVictoryGrade(mode) : 0;
        // Seals light from the left: grade 2 gives seals 1 and 2 the "_s" sprite and seal 3 the
        // "_d" one.
        for (int i = 1; i <= 3; ++i)
            Util::SetUISprite(battle->Find("Right_Grade_0" + std::to_string(i)),
                              grade >= i ? "mission_seal_s" : "mission_seal_d");
        Util::SetUILabel(battle->Find("Stage_Score"),
                         {"승리/출진 : {0}/{1}", record ? record->GetVictoryCount(mode) : 0,
                          record ? (*record)[mode].playCount : 0});
        const BattleMap* const map = Rows<BattleMap>()[scenario.BattlemapId];
        Util::SetUILabel(battle->Find("Stage_Level"), {"적군 LV : 약 {0}", LevelOfEnemies(map, mode)});
        Util::SetUILabel(battle->Find("Stage_Time"), {"소요시간 : 약 {0}분", scenario.time});
        constexpr float scale = 0.64f;
        if (!isEnding) {
            const std::vector<RewardInfo> rewards = RewardsOf(scenario, mode);
            Util::SetObjectVisible(battle->Find("Rewards"), !rewards.empty());
            // Asks for the scenario's own rewards again, since the merged list no longer tells
            // where an entry came from.
            Util::SetObjectVisible(battle->Find("Rewards/Finds"),
                                   !RewardInfo::GetRewardInfosFromScenario(scenario.id).empty());
            Util::AddRewardUI(battle->Find("Grid"), rewards,
                              {.scale = scale, .depth = 60, .showLimit = 4, .countable = false});
        }
    }
    Util::SetUILabel(info.Find("Text/Scroll View/Content"), scenario.mapDescription);
    // Runs after the new text is set, so that a scroll position left by another scenario's
    // description does not carry over.
    const engine::Object* const text = info.Find("Text/Scroll View");
    if (auto* const scroll = text ? text->Get<engine::ScrollView>() : nullptr) scroll->ResetPosition();
}
