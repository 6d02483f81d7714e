#include "pvp/annihilation/finish_annihilation_war.h"

#include "battle/flow/battle_statistics.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/sprites_lib.h"
#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "guild/guild_ui_mark_name.h"
#include "guild/missions/guild_missions.h"
#include "player/contests/opponent_user_data.h"
#include "player/contests/user_pvp_stats.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "pvp/annihilation/annihilation_war_lobby.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "ui/profile/popup_user_info.h"
#include "ui/widget_util.h"

COMPONENT(FinishAnnihilationWar)

using EnumData::GuildMissionCheckType;

void FinishAnnihilationWar::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("GoToAnnihilationWar", &FinishAnnihilationWar::GoToAnnihilationWar);
    type.Operation("OnBtnUserInfo", &FinishAnnihilationWar::OnBtnUserInfo);
}

void FinishAnnihilationWar::OnBtnUserInfo() { PopupUserInfo::Show(OpponentUserData::instance().info->uid); }

static void CountVictory() {
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::VICTORY_ANNIHILATIONWAR, 0, 1);
    const auto count = [](GuildMissionCheckType type, int value) {
        GuildMissions::OnUpdateMission(type, 1, GuildMissions::FlushType::Manually, {value});
    };
    count(GuildMissionCheckType::VICTORY_ANNIHILATIONWAR_TURN, runningBattle.currentTurn + 1);
    if (const auto& enemy = WarOfAnnihilation().matchInfo.selectedEnemy)
        count(GuildMissionCheckType::VICTORY_STRONG_ANNIHILATIONWAR, ToInt(enemy->difficulty()) + 1);
    if (const auto group = Mine().currentUserUnitGroup())
        count(GuildMissionCheckType::VICTORY_ANNIHILATIONWAR_RETREAT,
              static_cast<int>(std::ranges::count_if(group->unitList, [](const auto& entry) {
                  const auto& hero = Mine().units->GetUserUnitFromID(entry->unitId);
                  return hero && hero->isDead();
              })));
}

void FinishAnnihilationWar::ShowFinish() {
    FinishBase::ShowFinish();
    if (isWin()) CountVictory();
    const UserInfo& opponent = *OpponentUserData::instance().info;
    Util::SetUILabel(object().Find("Enemy/Name"), {"{0}", NationName(opponent.uid, opponent.nationName)});
    Util::SetUITexture(object().Find("Enemy/Face"), SpritesLib::GetUserVisibleFaceUnitTexture(&opponent));
    const auto& enemy = WarOfAnnihilation().matchInfo.selectedEnemy;
    if (auto* const guild = object().GetInChildren<GuildUIMarkName>(true))
        guild->SetUserId(enemy && enemy->isNpc ? 0 : opponent.uid);
    StartRoutine(SendAnnihilationWarEnd());
}

engine::Routine FinishAnnihilationWar::SendAnnihilationWarEnd() {
    const SceneDataPipe& battle = TheBattle();
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/pvp/end", {{"battlemap_id", WarOfAnnihilation().selectedAnnihilationWarId},
                     {"point", 0},
                     {"isAttack", true},
                     {"isWin", isWin()},
                     {"battlePlayTime", RoundToInt(runningBattle.used.battlePlayTime)},
                     {"battleStartDateTime", battle.battleStartDateTime},
                     {"opponentId", OpponentUserData::instance().info->uid},
                     {"turn", runningBattle.currentTurn + 1},
                     {"maxDmg", battle.highestDamage}});
    if (!reply.success()) {
        co_await ShowResultFail(reply);
        co_return;
    }
    const int addUserExp = TakeResult(reply, [&] {
        SetRewardsGainedInThisBattle(reply.packet().Array("gainedItemsInBattle"));
        UpdateAnnihilationWarInfo(reply.packet());
    });
    CommonMissionsDistribution::CheckMissions();
    co_await ShowCelebrations(addUserExp);
    SetButtonsEnable(true);
}

void FinishAnnihilationWar::UpdateAnnihilationWarInfo(const JsonObject& packet) {
    const auto points = [&](const char* key) { return packet.Get(key, 0); };
    const auto show = [this](const char* label, LocalizedText text) {
        Util::SetUILabel(object().Find(label), std::move(text));
    };
    const int gain = points("basePoint") + points("relativePoint") + points("streakWinPoint");
    BattleStatistics::TrackAnnihilationEnd(isWin(), gain);
    const UserPvpStats& stats = *Mine().pvpStats;
    const UserPvpInfo* const season = stats.getLatest();
    Util::SetObjectVisible(object().Find("Victories"), season != nullptr);
    if (season) show("Victories", {"{0} 연승", season->streakWinCnt});

    const int place = points("currentRank"), before = packet.Get("previousRank", -1);
    const int tenths =
        static_cast<int>(stats.GetSeasonRankPercent(place, packet.Get("participantCnt", 1)) * 10);
    show("Rank", {"{0}위 ({1:0.#}%)", place + 1, tenths / 10.0});
    const int risen = before < 0 ? 0 : before - place;
    show("RankChange", risen == 0 ? LocalizedText() : LocalizedText("{0:+0;-0}", risen));
    if (risen < 0) Util::SetLabelColor(object().Find("RankChange"), {1, 0.42f, 0.34f});
    const Tier* const next = stats.GetNextTier();
    AnnihilationWarScreens::ShowTier(object(), stats.GetTier());
    show("NextTier", next ? LocalizedText("등급 \"{0}\"까지 {1}점 남음", LocalizedText(next->name).Build(),
                                          next->minPoint - (season ? season->point : 1000))
                          : LocalizedText("최고 등급"));

    show("Detail/BaseTitle", isWin() ? "승리 점수" : "패배 점수");
    show("Detail/Base", {"{0}점", points("basePoint")});
    show("Detail/Relative", {"{0}점", points("relativePoint")});
    show("Detail/StreakTitle", isWin() ? "연승 점수" : "");
    show("Detail/Streak", isWin() ? LocalizedText("{0}점", points("streakWinPoint")) : LocalizedText());
    show("Detail/Total", {"{0}점 ({1:+0;-0;0})", Util::Commify(points("totalPoint")), gain});
    UpdateRewardUI(1, RewardInfo::Deserialize(packet.Object("rewardSet")), object().Find("Item/Grid"), false);
}
