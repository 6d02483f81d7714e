/*
 * Ends a world boss battle: it shows the finish screen, reports the damage to the server and fills
 * in scores and rewards from the reply. ShowFinish prepares the screen and starts
 * SendWorldBossEnd, which waits for the server and lets TakeResult call UpdateInfo. The battle's
 * data comes from the shared TheBattle(), and the buttons are enabled only after the celebrations.
 */
#include "modes/world_boss/finish_world_boss.h"

#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/world_boss.h"
#include "modes/world_boss/world_boss_battle.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"

COMPONENT(FinishWorldBoss)

static const WorldBoss* Boss() { return Rows<WorldBoss>()[TheBattle().worldBossInfo.WorldBossId]; }
static void CountAchievement(EnumData::AchievementCheckType type, int value, int amount) {
    Mine().achievements->OnUpdateAchievement(type, value, amount);
}

void FinishWorldBoss::ShowFinish() {
    FinishBase::ShowFinish();
    // The gauge starts empty here, and UpdateInfo lets it run up to the damage once the server has
    // answered.
    if (auto* const gauge = Util::GetSpecificComponent<WorldBossState>(&object(), "Battle_WorldBoss"))
        gauge->InitRes(0, 0);
    Util::SetUILabel(object().Find("Name"), Boss() ? Boss()->name : Text());
    if (isWin())
        CountAchievement(EnumData::AchievementCheckType::VICTORY_SPECIFIC_MAP, TheBattle().battlemapID, 1);
    StartRoutine(SendWorldBossEnd());
}

engine::Routine FinishWorldBoss::SendWorldBossEnd() {
    const WorldBossInfo& battle = TheBattle().worldBossInfo;
    // Read before the request, so the same figure is sent, shown and counted. Without a controller
    // it is 0.
    const int damage =
        WorldBossBattleController::hasInstance() ? WorldBossBattleController::instance().GetDeltaRes() : 0;
    const std::string result = PrepareBattleResult(isWin(), true, false);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/worldboss/end", {{"worldBossId", battle.WorldBossId},
                           {"isWin", isWin()},
                           {"damage", damage},
                           {"data", result},
                           {"yyyymmdd", battle.yyyymmdd},
                           {"phase", battle.phase},
                           {"battlePlayTime", RoundToInt(runningBattle.used.battlePlayTime)},
                           {"battlemap_id", Boss() ? Boss()->battleMapID : 0}});
    // A failed report ends here: no scores, no damage achievement and no celebrations.
    if (!reply.success()) {
        co_await ShowResultFail(reply);
        co_return;
    }
    const int addUserExp = TakeResult(reply, [&] { UpdateInfo(reply, damage); });
    CountAchievement(EnumData::AchievementCheckType::WORLDBOSS_TOTAL_DAMAGE, 0, damage);
    CommonMissionsDistribution::CheckMissions();
    co_await ShowCelebrations(addUserExp);
    SetButtonsEnable(true);
}

void FinishWorldBoss::UpdateInfo(const Reply& reply, int damage) {
    if (auto* const gauge = Util::GetSpecificComponent<WorldBossState>(&object(), "Battle_WorldBoss"))
        gauge->Animate(0, damage, 1);
    // Amounts below 1 show a text instead of a bare 0.
    const auto show = [this](const char* label, int amount) {
        Util::SetUILabel(object().Find(label),
                         amount < 1 ? LocalizedText("피해 없음") : LocalizedText(Util::Commify(amount)));
    };
    show("Info/Score", damage);
    // The label takes the server's highestDamage, not a sum. If the reply lacks it, this battle's
    // damage stands in.
    show("Info/TotalScore", reply.body().Get("highestDamage", damage));
    UpdateRewardUI(1, RewardInfo::Deserialize(reply.body().Object("rewardSet")),
                   object().Find("Item/Scroll View/Grid"), true);
}
