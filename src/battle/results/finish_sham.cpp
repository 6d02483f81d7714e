/*
 * Ends a practice battle: it shows what was taken, reports the battle to the server and puts the
 * new rank on the screen. ShowFinish fills what is known at once and starts the report as a
 * routine, so the screen stands while the request is under way. A successful reply goes through
 * OnProcessBattleEnd, which shows rewards and score, checks missions and starts the inherited
 * OnPostEffect. A failed one goes to ShowResultFail and changes none of these.
 */
#include "battle/results/finish_sham.h"

#include "battle/flow/battle_statistics.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "player/land/user_towns.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "script/event_scenario.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(FinishSham)

void FinishSham::ShowFinish() {
    FinishBase::ShowFinish();
    // No leaders' bonus counts here, so the percentage on the screen is the one that is reported.
    const float occupationPct = ShowOccupation(0);
    if (isWin())
        Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::VICTORY_SHAM_BATTLE, 0, 1);
    StartRoutine(SendShamBattleEnd(occupationPct));
}

engine::Routine FinishSham::SendShamBattleEnd(float occupationPct) {
    const int townId = ActingTownId();
    const auto& town = (*Mine().towns)[townId];
    // A town without an entry is reported with opponent 0; the battle's end is still sent.
    const std::uint64_t opponentId = town ? town->shamOpponentId : 0;
    const std::string result = PrepareBattleResult(isWin(), true, false);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/sham/shamBattleEnd", {{"townId", townId},
                                {"opponentId", opponentId},
                                {"isWin", isWin()},
                                {"occupationPct", TruncToInt(occupationPct)},
                                {"battlePlayTime", RoundToInt(runningBattle.used.battlePlayTime)},
                                {"battleStartDateTime", TheBattle().battleStartDateTime},
                                {"data", result},
                                {"foodPlunder", 0},
                                {"silverPlunder", 0},
                                {"gainedItems", EventScenario::instance().SerializeGainedRewards()}});
    if (reply.success())
        OnProcessBattleEnd(reply);
    else
        co_await ShowResultFail(reply);
}

void FinishSham::OnProcessBattleEnd(const Reply& reply) {
    const int addUserExp = TakeResult(reply, [&] {
        TakeRewards(reply);
        UpdateShamPointInfo(reply.body());
        BattleStatistics::TrackBattleFinish(
            isWin(), reply.body().Get("occupationPoint", 0) + reply.body().Get("bonusPoint", 0));
    });
    CommonMissionsDistribution::CheckMissions();
    // OnPostEffect comes from FinishSiege. AfterVictory is empty in this class, so a victory
    // brings no choice of mayor and no taunt.
    StartRoutine(OnPostEffect(addUserExp));
}

void FinishSham::UpdateShamPointInfo(const JsonObject& reply) const {
    const engine::Object* const info = object().Find("ShamBattleInfo");
    // A layout without this panel simply shows no rank.
    if (!info) return;
    const int change = reply.Get("rankDiff", 0), bonusPct = reply.Get("bonusPct", 0);
    Util::SetUILabel(info->Find("Rank"), {"{0}위", reply.Get("rank", 0)});
    // The server counts in thousandths of a percent: 12340 is shown as 12.34.
    Util::SetUILabel(info->Find("RankPct"), {"({0:0.00})%", reply.Get("rankPct", 0) / 1000.0});
    Util::SetUILabel(info->Find("Score"), Util::Commify(reply.Get("occupationPoint", 0)));
    Util::SetObjectVisible(info->Find("BonusScore"), bonusPct > 0);
    Util::SetUILabel(info->Find("BonusScore"), {"+ {0}", Util::Commify(reply.Get("bonusPoint", 0))});
    Util::SetUILabel(info->Find("BonusScore/Per"), {"{0}%", bonusPct});
    // A rankDiff of -3 shows "down" with 3; a rankDiff of 0 hides both signs.
    for (const auto& [marker, isShown] : {std::pair("up", change > 0), {"down", change < 0}}) {
        engine::Object* const sign = info->Find("ChangeMatter/" + std::string(marker));
        Util::SetObjectVisible(sign, isShown);
        if (sign) Util::SetUILabel(sign->Find("ChangeMatterNum"), {"{0}위", std::abs(change)});
    }
}
