/*
 * Reports the end of a competition match to the server and shows what the server makes of it.
 * ShowFinish starts the routine SendCompetitionEnd, which controls the rest: it ends the match,
 * sends the report, takes the verdict, fills the window, counts missions and achievements, and
 * enables the buttons at the end. The order matters, because the verdict can reverse the result
 * that the later steps read through isWin(). Friendly matches take the same path, but hide points
 * and rewards and lead back to the room after a countdown.
 */
#include "pvp/competition/finish_competition.h"

#include "battle/hud/popup_finish.h"
#include "battle/units/troop_man.h"
#include "commerce/events/hot_times.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/sprites_lib.h"
#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/rankings.h"
#include "data/tables/time_boxes.h"
#include "guild/guild_ui_mark_name.h"
#include "guild/missions/guild_missions.h"
#include "player/contests/user_competition_stats.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/competition_rewards.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/profile/popup_user_info.h"
#include "ui/widget_util.h"

COMPONENT(FinishCompetition)

static const BattlePlay::BattleUser* OpponentOfMatch() {
    // Null when there is no play data. Users of the result have to test it, or run only after
    // SendCompetitionEnd has done so.
    return Match().battlePlayData ? Match().battlePlayData->opponent() : nullptr;
}

void FinishCompetition::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("GoToCompetitionWar", &FinishCompetition::GoToCompetitionWar);
    type.Operation("OnBtnUserInfo", &FinishCompetition::OnBtnUserInfo);
}
// The report is tied to this override. TakeVerdict therefore redraws through
// FinishBase::ShowFinish, which doesn't start the routine a second time.
void FinishCompetition::ShowFinish() {
    FinishBase::ShowFinish();
    StartRoutine(SendCompetitionEnd());
}

void FinishCompetition::GoToCompetitionWar() {
    // The match's steps are reset before the scene is left, so that the competition's scene
    // doesn't find the finished match.
    Match().InitBattleStep();
    LeaveBattle("Competition", false);
}
void FinishCompetition::OnBtnUserInfo() {
    if (OpponentOfMatch()) PopupUserInfo::Show(OpponentOfMatch()->uid);
}

// ---- The report

static void CountAchievements(bool isWin) {
    using enum EnumData::AchievementCheckType;
    CompetitionManager& competition = Competition();
    // The counts are taken out before any return, so those of a lost or friendly match don't leak
    // into the next one.
    const auto counted = std::exchange(competition.achievementValues, {});
    if (!isWin || !Match().battlePlayData || Match().battlePlayData->friendly) return;
    UserAchievements& achievements = *Mine().achievements;
    const auto set = [&](EnumData::AchievementCheckType type, int value) {
        achievements.OnUpdateAchievement(type, value, value, true);
    };
    // Turns are counted from 0 inside the battle: a currentTurn of 4 is passed on as 5, as in the
    // report to the server.
    const int turn = runningBattle.currentTurn + 1;
    achievements.OnUpdateAchievement(COMPETITION_BATTLE_VICTORY, 0, 1);
    const UserCompetitionInfo* const season = Mine().competitionStats->getLatest();
    // The streak, the tier and the achievements of the modes below need the season's record;
    // without one, only the victory itself has been counted.
    if (!season) return;
    achievements.OnUpdateAchievement(COMPETITION_VICTORY_STREAK, 0, season->streakWinCnt, true);
    achievements.OnUpdateAchievement(COMPETITION_ADVANCE_IN_TIER, 0, season->tierGrade, true);
    // A type that the battle never counted reads as 0.
    const auto count = [&](EnumData::AchievementCheckType type) {
        const auto found = counted.find(type);
        return found == counted.end() ? 0 : found->second;
    };
    if (TheBattle().isCompetitionBrawlMode()) {
        set(COMPETITION_TURN_COUNT_VICTORY, turn);
        set(COMPETITION_TAG_COUNT_VICTORY, count(COMPETITION_TAG_COUNT_VICTORY));
    } else {
        // Here the counter speaks against the achievement: it is reported, together with the turn,
        // only when the count is 0 or missing.
        if (count(COMPETITION_ARROWRAIN_NO_DAMAGE) < 1)
            achievements.OnUpdateAchievement(COMPETITION_ARROWRAIN_NO_DAMAGE, turn, 1, true);
        set(COMPETITION_UNIT_SAVE_VICTORY, TroopMan::instance().GetAliveUnitCnt(Zorvik::UnitSide::OWN));
    }
}
static void CountGuildMissions(bool isWin) {
    using enum EnumData::GuildMissionCheckType;
    // Both updates leave the sending to the Flush below, so a victory and the participation go out
    // together.
    GuildMissions::OnUpdateMission(DO_COMPETITION, 1, GuildMissions::FlushType::Manually);
    if (isWin) GuildMissions::OnUpdateMission(VICTORY_COMPETITION, 1, GuildMissions::FlushType::Manually);
    GuildMissions::Flush();
}

// The whole course after a battle, from the report to the buttons. Each return before the end has
// to leave the player a way out of the screen.
engine::Routine FinishCompetition::SendCompetitionEnd() {
    Match().GoToStep(Multiplay::Step::Result);
    Match().EndBattle(isWin());
    // The match has been ended above in any case, but without an opponent there is nothing to
    // report, so the menu appears at once.
    if (!OpponentOfMatch()) {
        OnAppearBottomMenu(0);
        SetButtonsEnable(true);
        co_return;
    }
    ShowOpponent();
    // The words appear after some seconds, and stay until the server has decided.
    MultiplayIndicator::On(isWin() ? "전투에서 승리 하였습니다.\n결과 처리를 기다리고 있습니다."
                                   : "전투에서 패배 하였습니다.\n결과 처리를 기다리고 있습니다.",
                           std::numeric_limits<float>::max());
    const SceneDataPipe& battle = TheBattle();
    // Has to be read before the report is sent, because the reply can change the player's tier. It
    // is compared with the new tier further down.
    const Tier* const previousTier = PermanentDataUtil::GetCompetitionTier(Competition().tierGrade);
    const Reply reply = co_await CompetitionManager::ReportEnd(
        {.competitionId = Competition().competitionId(),
         .isWin = isWin(),
         .seconds = RoundToInt(runningBattle.used.battlePlayTime),
         .start = battle.battleStartDateTime,
         .opponentId = OpponentOfMatch()->uid},
        {{"turn", runningBattle.currentTurn + 1}, {"maxDmg", battle.highestDamage}});
    // Taken away before success and failure part, since the message would otherwise stay without
    // limit.
    MultiplayIndicator::Off();
    if (!reply.success()) {
        co_await ShowResultFail(reply);
        co_return;
    }
    // Declared outside the callback, which sets them by reference, because the steps after
    // TakeResult depend on them.
    bool isFriendly = false, isNoGame = false;
    const int addUserExp = TakeResult(reply, [&] {
        isFriendly = reply.packet().Get("friendlyBattle", false);
        isNoGame = reply.packet().Get("noGame", false);
        // The verdict comes before the figures, whose titles depend on isWin().
        TakeVerdict(reply.packet().Get("isWin", isWin()), isNoGame);
        SetRewardsGainedInThisBattle(reply.packet().Array("gainedItemsInBattle"));
        Util::SetObjectVisible(object().Find("Detail"), true);
        isFriendly ? UpdateFriendlyCompetitionInfo() : UpdateCompetitionInfo(reply.packet());
    });
    // Guild missions count neither friendly nor void matches. CountAchievements is called
    // regardless, because it also empties the counts, and it tests for friendly matches itself.
    if (!isFriendly && !isNoGame) CountGuildMissions(isWin());
    CountAchievements(isWin());
    CommonMissionsDistribution::CheckMissions();
    co_await ShowCelebrations(addUserExp);
    // Leaving the old tier for none also counts as a change, but the popup shows nothing then, and
    // the match's tier and points are updated only if there is a new tier.
    if (const Tier* const tier = Mine().competitionStats->GetTier(); tier != previousTier && !isFriendly) {
        PopupCompetitionTierChange::Show(previousTier, tier);
        if (tier && Mine().competitionStats->getLatest())
            Match().UpdateTierPoint(Mine().competitionStats->getLatest()->point, tier->tier);
    }
    SetButtonsEnable(true);
    if (isFriendly) co_await ReturnToRoom();
}
// The server has heard both players, and may have decided otherwise than this client thought.
void FinishCompetition::TakeVerdict(bool hasWon, bool isNoGame) {
    // When the server agrees, the screen that is already shown stays. A void match is always
    // redrawn, even if the winner is the same.
    if (hasWon == isWin() && !isNoGame) return;
    // Stored before the redraw, so that the stored result is already the server's when the screen
    // is drawn again.
    TheBattle().lastBattleResult = hasWon ? EnumData::BattleResult::WIN : EnumData::BattleResult::LOSE;
    FinishBase::ShowFinish();
    if (const auto* const end = m_trParent ? m_trParent->Get<PopupFinish>() : nullptr) end->ShowResult();
    if (isNoGame && m_trParent) Util::SetUILabel(m_trParent->Find("Title"), "무효 처리");
    // A void match has neither winner nor loser, so this part of the title is hidden; a reversed
    // result keeps it.
    if (m_trParent) Util::SetObjectVisible(m_trParent->Find("SmT"), !isNoGame);
    PanelPopupCenterText::Show(isNoGame ? "무효 처리된 대전입니다." : "서버의 판정으로 승패가 바뀌었습니다.",
                               3);
}
// Friends wait in their room. The button tells how much time is left to read the result.
engine::Routine FinishCompetition::ReturnToRoom() {
    // Counts from 20 down to 1 with a real second after each number, independent of the speed of
    // the game's time.
    for (int left = 20; left > 0; --left) {
        Util::SetUILabel(object().Find("BottomMenu/BtnClose/Label"), {"경쟁전 ({0})", left});
        co_await engine::RealSeconds(1);
    }
    // If something is already loading when the time is up, the scene isn't left a second time.
    if (!ZorvikLoadIndicator::instance().isLoading()) GoToCompetitionWar();
}

// ---- Display

void FinishCompetition::ShowOpponent() const {
    // Dereferenced without a test, since SendCompetitionEnd calls this only after it has found an
    // opponent.
    const BattlePlay::BattleUser& opponent = *OpponentOfMatch();
    Util::SetUILabel(object().Find("Enemy/Name"), {"{0}", text::AsWritten(opponent.nationName)});
    Util::SetUITexture(object().Find("Enemy/Face"), SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                                                        opponent.faceUnitID, opponent.skinItemID));
    if (auto* const guild = object().GetInChildren<GuildUIMarkName>(true)) guild->SetUserId(opponent.uid);
}
void FinishCompetition::ShowTier(const Tier* tier) const {
    const Tier* const next = Mine().competitionStats->GetNextTier();
    const UserCompetitionInfo* const season = Mine().competitionStats->getLatest();
    Util::SetUILabel(object().Find("Tier"), tier ? tier->name : Text());
    Util::SetUITexture(object().Find("TierIcon"), CompetitionPictures::TierIcon(tier));
    // With 1130 points and a next tier that begins at 1200, 70 are missing. Without a season's
    // record the player counts as having 1000, the value that CompetitionManager also starts with.
    Util::SetUILabel(object().Find("NextTier"),
                     next ? LocalizedText("등급 \"{0}\"까지 {1}점 남음", LocalizedText(next->name).Build(),
                                          next->minPoint - (season ? season->point : 1000))
                          : LocalizedText("최고 등급"));
}

// Fills the window of a ranked match from the reply. Season and tier come from the player's stats,
// the rest mostly from the packet.
void FinishCompetition::UpdateCompetitionInfo(const JsonObject& packet) {
    // A number that the packet lacks reads as 0, so the lines below need no tests of their own.
    const auto points = [&](const char* key) { return packet.Get(key, 0); };
    const auto show = [this](const char* label, LocalizedText text) {
        Util::SetUILabel(object().Find(label), std::move(text));
    };
    const UserCompetitionInfo* const season = Mine().competitionStats->getLatest();
    Util::SetObjectVisible(object().Find("Victories"), season != nullptr);
    if (season) show("Victories", {"{0} 연승", season->streakWinCnt});

    // The server counts places from 0, the stats from 1. With an earlier rank of 12 and a
    // currentRank of 8, the player is now 9th and has risen by 3.
    const int place = points("currentRank"), before = Mine().competitionStats->rank;
    const float percent =
        Mine().competitionStats->GetSeasonRankPercent(place, packet.Get("participantCnt", 1));
    // The percentage is cut to one decimal, not rounded: 12.38 becomes 123 and then 12.3.
    show("Rank", {"{0}위 ({1:0.#}%)", place + 1, static_cast<int>(percent * 10) / 10.0});
    // Without an earlier rank there is nothing to compare with, so the change is 0 and its label
    // stays empty.
    const int risen = before < 1 ? 0 : before - (place + 1);
    show("RankChange", risen == 0 ? LocalizedText() : LocalizedText("{0:+0;-0}", risen));
    if (risen < 0) Util::SetLabelColor(object().Find("RankChange"), {1, 0.42f, 0.34f});
    ShowTier(Mine().competitionStats->GetTier());

    // The gain joins both parts: 10 base points and 3 relative ones appear as +13 behind the
    // total. With a penalty, the base line disappears, and the line for the relative points shows
    // the penalty under another title.
    const int gain = points("basePoint") + points("relativePoint"), penalty = points("earlyRetreatPenalty");
    Util::SetObjectVisible(object().Find("Detail/Base"), penalty == 0);
    show("Detail/BaseTitle", packet.Get("noGame", false) ? "무효 처리"
                             : penalty != 0              ? ""
                             : isWin()                   ? "획득 승점"
                                                         : "잃은 승점");
    show("Detail/Base", {"{0}점", points("basePoint")});
    show("Detail/RelativeTitle", penalty != 0 ? "총 퇴각 승점" : "상대 점수");
    show("Detail/Relative", {"{0}점", penalty != 0 ? penalty : points("relativePoint")});
    show("Detail/Total", {"{0}점 ({1:+0;-0;0})", Util::Commify(points("totalPoint")), gain});
    // The opponent's points are those from before the match, so the change is added here: 1480 and
    // -12 give 1468.
    show("Enemy/Score",
         {"{0}점 ({1:+0;-0;0})", Util::Commify(OpponentOfMatch()->point + points("opponentDeltaPoint")),
          points("opponentDeltaPoint")});

    UpdateRewardUI(1, RewardInfo::Deserialize(packet.Object("rewardSet")), object().Find("Item/Grid"), false);
    // A reply without a box gives the id 0. When no row is found for the id, the box's widgets are
    // hidden and the text in the item grid stays.
    const TimeBox* const box = Rows<TimeBox>()[points("rewardTimeBoxId")];
    Util::SetObjectVisible(object().Find("Box"), box != nullptr);
    if (box) {
        Util::SetObjectVisible(object().Find("Item/Dimtext"), false);
        Util::SetUITexture(object().Find("Box/Icon"), SpritesLib::GetCompetitionBoxTexture(box->icon));
        Util::SetUILabel(object().Find("Box/Name"), box->name);
    }
    ShowHotTime(packet);
}

// Shows what a timed event has added to the result. Without the event in the packet nothing here
// is touched, the mark of an upgraded box included.
void FinishCompetition::ShowHotTime(const JsonObject& packet) const {
    if (!packet.Find("hotTimeEvent")) return;
    CustomEventHotTime hotTime;
    hotTime.Read(packet.Object("hotTimeEvent"));
    const std::string title = LocalizedText(hotTime.title).Build();
    if (hotTime.IsActivated())
        Util::SetUILabel(object().Find("HotTime/Notice"), {"'{0}'이 진행 중입니다. ({1})", title,
                                                           Util::GetRemainingTime(hotTime.RemainTime())});
    // Points and loot are shown even if the event is no longer active by now; only the notice with
    // the remaining time depends on that.
    if (const int bonus = packet.Get("eventPoint", 0); bonus > 0)
        Util::SetUILabel(object().Find("HotTime/Point"), {"+ {0}", bonus});
    if (packet.Get("eventRewardId", 0) > 0)
        Util::SetUILabel(object().Find("HotTime/Reward"), {"{0} 전리품", title});
    Util::SetObjectVisible(object().Find("Box/Upgraded"), packet.Get("boxUpgraded", false));
}

// Friends fight for no points, places or rewards, so the opponent stands alone.
void FinishCompetition::UpdateFriendlyCompetitionInfo() const {
    // "Detail" is among them because SendCompetitionEnd has made it visible just before this call.
    for (const char* const part : {"Info", "Rank", "Tier", "TierIcon", "NextTier", "Detail", "Item"})
        Util::SetObjectVisible(object().Find(part), false);
    // Moves the opponent to the middle of its parent and keeps the height.
    if (engine::Object* const enemy = object().Find("Enemy"))
        enemy->SetLocalPosition({0, enemy->localPosition().y, 0});
    // ShowOpponent has already given this label its user, so it is switched off here.
    if (auto* const guild = object().GetInChildren<GuildUIMarkName>(true)) guild->object().SetActive(false);
}
