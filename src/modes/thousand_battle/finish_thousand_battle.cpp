/*
 * Shows the end of a thousand battle and reports it to the server. ShowFinish fills in what is
 * known at once and starts the routine that sends the result. The reply then updates the shared
 * ride, the reward labels and the item list, and the buttons are enabled last. The ride's
 * needAnimate flag carries over whether the advance should be animated.
 */
#include "modes/thousand_battle/finish_thousand_battle.h"

#include "battle/flow/battle_statistics.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "data/tables/thousand_battles.h"
#include "guild/missions/guild_missions.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "player/missions/common_missions_distribution.h"
#include "script/event_scenario.h"
#include "ui/widget_util.h"

COMPONENT(FinishThousandBattle)

void FinishThousandBattle::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("GotoThousandBattle", &FinishThousandBattle::GotoThousandBattle);
}

void FinishThousandBattle::ShowFinish() {
    FinishBase::ShowFinish();
    // currentId counts from 0 and gates are shown from 1, so id 4 reads as gate 5. It is taken
    // before the request, as the reply rewrites the ride.
    const int gate = RideOfThousand().currentInfo.currentId + 1;
    Util::SetUILabel(object().Find("StageName"), {"제 {0} 관문", gate});
    if (isWin())
        GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::VICTORY_THOUSAND_BATTLE, 1,
                                       GuildMissions::FlushType::Manually, {gate});
    BattleStatistics::TrackThousandBattleEnd(isWin());
    StartRoutine(SendThousandBatleEnd());
}

engine::Routine FinishThousandBattle::SendThousandBatleEnd() {
    const ThousandBattle* const stage = RideOfThousand().currentStage();
    // Without a stage there is no battle_id to report, so the player leaves for the world map and
    // nothing is sent.
    if (!stage) co_return GoToWorldMap();
    const std::string result = PrepareBattleResult(isWin(), false, false);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/thousandbattle/end", {{"info_id", RideOfThousand().currentInfo.infoId},
                                {"battle_id", stage->id},
                                {"isWin", isWin()},
                                {"battlePlayTime", RoundToInt(runningBattle.used.battlePlayTime)},
                                {"battleStartDateTime", TheBattle().battleStartDateTime},
                                {"data", result},
                                {"gainedItems", EventScenario::instance().SerializeGainedRewards()}});
    if (!reply.success()) {
        // Clears the flag so that a failed report leaves no advance to animate.
        RideOfThousand().needAnimate = false;
        co_await ShowResultFail(reply);
        co_return;
    }
    const int addUserExp = TakeResult(reply, [&] {
        RideOfThousand().Deserialize(reply);
        // Set after Deserialize, so this value is the one that stands. A win whose reply carries
        // an errorType isn't animated.
        RideOfThousand().needAnimate = isWin() && reply.packet().Get("errorType", "").empty();
        // Pairs a label under Reward with its key in the reply; the names differ, as Stamp shows
        // addHonor. A missing key shows 0.
        for (const auto& [label, key] :
             {std::pair("Silver", "addSilver"), {"Stamp", "addHonor"}, {"UserExp", "addUserExp"}})
            Util::SetUILabel(object().Find("Reward/" + std::string(label)),
                             Util::Commify(reply.body().Get(key, 0)));
        SetRewardsGainedInThisBattle(reply.packet().Array("gainedItemsInBattle"));
        auto rewards = RewardInfo::Deserialize(reply.body().Object("successRewardItems"));
        std::erase_if(rewards, [](const RewardInfo& reward) {  // stands among the numbers already
            return reward.type == RewardInfo::Type::Good && reward.id == ToInt(EnumData::GoodsType::Silver);
        });
        UpdateRewardUI(1, std::move(rewards), object().Find("Item/Scroll View/Grid"), false);
    });
    // Missions are checked once the reply has been taken in, before the celebrations.
    CommonMissionsDistribution::CheckMissions();
    co_await ShowCelebrations(addUserExp);
    // Waits for the celebrations, so that the player can't leave the screen in the middle of them.
    SetButtonsEnable(true);
}
