/*
 * Holds what the client knows of the competition, such as its map and mode, the season's end, the
 * player's points and the rules for early retreats, and talks to the server about them. Map, mode
 * and the counts of units follow from competitionId(), which is the stored friendly map during
 * friendly battles. GetMatchInfo sets that id through DeserializeWarInfo; GetStat reads points and
 * fair rules and passes the counts on to the match, so it needs the id first. After a battle
 * ReportEnd repeats its report while the server is undecided.
 */
#include "pvp/competition/competition_manager.h"

#include "battle/units/troop_man.h"
#include "commerce/events/hot_times.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/format.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/competitions.h"
#include "data/tables/seasons.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "guild/guild_manager.h"
#include "net/server_time.h"
#include "player/contests/user_competition_stats.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/fair_rule.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

using EnumData::BattleMode;

// ---- The competition

static std::string FriendlyMapKey() {
    // The uid in the key gives each account on a device its own friendly map.
    return Format(ClientConst::COMPETITION_FRIENDLY_MAP_ID_KEY, Mine().info->uid);
}
int CompetitionManager::friendlyMatchId() const {
    // The stored id may be missing or belong to a row that the table doesn't have; both lead back
    // to m_competitionId.
    const int stored = engine::Stored().GetInt(FriendlyMapKey(), m_competitionId);
    return Rows<CompetitionMap>()[stored] ? stored : m_competitionId;
}
int CompetitionManager::competitionId() const {
    return runningMatch.isFriendlyBattle ? friendlyMatchId() : m_competitionId;
}
// Branches like competitionId(), so an id is read back from the place where it was set. A choice
// for friendly battles leaves m_competitionId alone.
void CompetitionManager::SetCompetitionId(int id) {
    if (runningMatch.isFriendlyBattle)
        engine::Stored().SetInt(FriendlyMapKey(), id);
    else
        m_competitionId = id;
}

const CompetitionMap* CompetitionManager::map() const { return Rows<CompetitionMap>()[competitionId()]; }
// The mode of the competition's map; the last one if several modes have the map.
const CompetitionMode* CompetitionManager::mode() const {
    const CompetitionMode* found = nullptr;
    for (const CompetitionMode& mode : Rows<CompetitionMode>())
        if (mode.battleMap.Contains(competitionId())) found = &mode;
    return found;
}
int CompetitionManager::pickCount() const { return mode() ? mode()->countUnit : 0; }
int CompetitionManager::banCount() const { return mode() ? mode()->countBanUnit : 0; }
int CompetitionManager::holdCount() const { return mode() ? mode()->countHoldUnit : 0; }
int CompetitionManager::battleUnitCount() const {
    // Units on hold aren't subtracted. With 7 picked, none banned and 3 in the queue, 4 enter the
    // battle.
    return mode() ? mode()->countUnit - mode()->countBanUnit - mode()->countQueueUnit : 0;
}
int CompetitionManager::ranking() const { return mode() ? mode()->ranking : 0; }

BattleMode CompetitionManager::GetCompetitionBattleMode() const {
    return map() ? BattleMode{map()->battleMode} : BattleMode::None;
}
BattleMode CompetitionManager::friendlyBattleMode() const {
    return runningMatch.isFriendlyBattle && map() ? BattleMode{map()->battleMode} : TheBattle().battleMode();
}
bool CompetitionManager::ChangeCompetitionBattleMode() const {
    const BattleMode battleMode = GetCompetitionBattleMode();
    if (!SceneDataPipe::IsCompetitionMode(battleMode)) return false;
    const bool hasSpells =
        battleMode == BattleMode::Competition_Annihilation && UserOptions::instance().userSpellEnabled;
    TheBattle().SetBattleMode(battleMode);
    // None is set explicitly, so that UserSpell doesn't stay from an earlier call.
    TheBattle().SetBattleOption(battleMode,
                                hasSpells ? EnumData::BattleOption::UserSpell : EnumData::BattleOption::None);
    return true;
}

// ---- The season's end

TimeSpan CompetitionManager::SeasonRemainingTime() const { return seasonEndTime - ServerTime::Now(); }
bool CompetitionManager::CanEnterBattle() const {
    // The comparison is strict: with exactly the limit left, entering is already closed.
    // CanMatchBattle has a limit of its own.
    return !isSeasonOff() &&
           SeasonRemainingTime().totalMinutes() > ClientConst::competitionEnterRemainingTime;
}
bool CompetitionManager::CanMatchBattle() const {
    return !isSeasonOff() &&
           SeasonRemainingTime().totalMinutes() > ClientConst::competitionMatchingExpiredTime;
}

// ---- The player

bool CompetitionManager::NeedToSetCompetitionDeck() const {
    const auto group = Mine().currentUserCompetitionUnitGroup();
    if (!Mine().currentUserCompetitionDeck() || !group) return true;
    constexpr std::size_t leader = ClientConst::competitionBrawlSupportBFIndex;
    // The size is tested first since the group may end before the leader's place. Such a group is
    // then judged by its length alone: 6 units with a pickCount of 7 still need a new deck.
    const bool hasWrongLeader = TheBattle().isCompetitionBrawlMode() && group->unitList.size() > leader &&
                                !IsInBrawlRotationJobType(group->unitList[leader]->unitId);
    return hasWrongLeader || std::ssize(group->unitList) != pickCount();
}

EnumData::MultiplayEarlyRetreatReason CompetitionManager::GetEarlyRetreatReason() const {
    using enum EnumData::MultiplayEarlyRetreatReason;
    const TroopMan& troops = TroopMan::instance();
    // None means that there is no reason for a penalty, which also holds when no own unit is
    // alive. With 3 for the turn and 2 for the dead units, currentTurn 0 and 1 give Turn (1 + 1 =
    // 2 is below 3). From 2 on the fallen units decide: one gives UnitDead, two give None.
    if (earlyRetreatPenalty == 0 || troops.GetAliveUnitCnt(Zorvik::UnitSide::OWN) == 0) return None;
    if (runningBattle.currentTurn + 1 < earlyRetreatPenaltyTurn) return Turn;
    return troops.GetDeadUnitCnt(Zorvik::UnitSide::OWN) < earlyRetreatPenaltyDeadUnitCount ? UnitDead : None;
}

// Points for what the player has built up. The server uses them to find opponents of the same strength for
// the first matches.
static int GetCompetitionCalibratingPoint() {
    constexpr int highJob = 3, highLevel = 11;
    const auto heroes =
        std::ranges::count_if(*Mine().units, [](const auto& hero) { return hero->jobLevel() > highJob; });
    const auto treasures = std::ranges::count_if(
        *Mine().items, [](const auto& item) { return item->EnhanceLevel() > highLevel; });
    // Only the highest step reached counts. 12 heroes above job level 3 and 20 treasures above
    // level 11 give 45 + 45 = 90 points; the most is 75 + 45 = 120.
    const int ofHeroes = heroes > 19 ? 75 : heroes > 9 ? 45 : heroes > 4 ? 15 : 0;
    return ofHeroes + (treasures > 19 ? 45 : treasures > 9 ? 30 : 0);
}

// ---- The server

static std::string ErrorOf(const Reply& reply) {
    // An empty string stands for success, so a failure without a type needs a text of its own, or
    // callers would take it for success.
    if (reply.success()) return {};
    const std::string errorType = reply.errorType();
    return errorType.empty() ? "Invalid Server Response" : errorType;
}

engine::RoutineOf<std::string> CompetitionManager::GetMatchInfo(bool registerNewSeason,
                                                                bool willEndPreviousBattle) {
    const EnumData::UserInfoOpenRange openRange = UserOptions::instance().replayOpenRange;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/competition/getCompetitionInfo", {{"calibratingPoint", GetCompetitionCalibratingPoint()},
                                            {"registerNewSeason", registerNewSeason},
                                            {"willEndPreviousBattle", willEndPreviousBattle},
                                            {"revision", Util::GetRevisionNumber()},
                                            {"openRange", ToInt(openRange)}});
    // After a failure the values read earlier stay as they are.
    if (reply.success()) {
        DeserializeWarInfo(reply.body());
        CustomEventHotTimes::instance().Deserialize(reply.body());
    }
    co_return ErrorOf(reply);
}

void CompetitionManager::DeserializeWarInfo(const JsonObject& reply) {
    mmr = reply.Get("mmr", 0);
    // A reply without warId keeps the current id, and 0 is accepted although it needs no row.
    // During a friendly battle the id goes to the stored friendly map.
    if (const int id = reply.Get("warId", competitionId()); id == 0 || Rows<CompetitionMap>()[id])
        SetCompetitionId(id);
    else  // the map is newer than the game's data
        SetCompetitionId(0);
    engine::Guard("the end of the season", [&] { reply.Read("seasonEnd", seasonEndTime); });
    weekFirst = reply.Get("weekFirst", false);
    earlyRetreatPenaltyTurn = reply.Get("earlyRetreatPenaltyTurn", 3);
    earlyRetreatPenaltyDeadUnitCount = reply.Get("earlyRetreatPenaltyDeadUnitCount", 2);
    brawlRotationIdx = reply.Get("brawlRotationIdx", 0);
    reply.Read("prevOpponents", Match().prevOpponents);
    // An unknown season falls back to the first row, so currentSeason ends up null only if the
    // table is empty.
    currentSeason = Rows<Season>()[reply.Get("seasonId", 0)];
    if (!currentSeason && Rows<Season>().begin() != Rows<Season>().end())
        currentSeason = &*Rows<Season>().begin();
    // Must follow SetCompetitionId, as map() looks up the new id. Without a map the old
    // battlemapID stays.
    if (map()) TheBattle().battlemapID = map()->battleMapId;
}

engine::RoutineOf<std::string> CompetitionManager::GetStat(bool registerNewSeason) {
    const Reply reply = co_await HttpRequest::SendAndWait("/competition/getCompetitionStat",
                                                          {{"registerNewSeason", registerNewSeason}});
    if (!reply.success()) co_return ErrorOf(reply);
    UserCompetitionStats& stats = *Mine().competitionStats;
    stats.DeserializeExtras(reply.body());
    const UserCompetitionInfo* const latest = stats.getLatest();
    point = latest ? latest->point : 1000;
    streak = latest ? latest->streakWinCnt : 0;
    tierGrade = latest ? latest->tierGrade : 1;
    applyFairRule = reply.body().Get("applyFairRule", false);
    // Without a map there is no mode to attach the rules to. UpdateFairRule comes last, when both
    // the tier's rules and the switch are in place.
    if (const BattleMode battleMode = GetCompetitionBattleMode(); battleMode != BattleMode::None) {
        FairRuleManager& rules = FairRuleManager::instance();
        rules.SetFairRulesByTier(battleMode, reply.body());
        rules.SetApplyFairRule(battleMode, applyFairRule);
        rules.UpdateFairRule();
    }
    MultiplayManager& match = Match();
    // The counts below come from mode() and are 0 if no mode has the map, so DeserializeWarInfo
    // must have set the id before.
    match.playerCount = 2;
    match.pickCount = pickCount();
    match.battleUnitCount = battleUnitCount();
    match.banCount = banCount();
    co_return std::string();
}

engine::RoutineOf<Reply> CompetitionManager::ReportEnd(MatchEnd end, RequestArguments more) {
    const EnumData::UserInfoOpenRange openRange = UserOptions::instance().replayOpenRange;
    RequestArguments arguments{
        {"battlemap_id", end.competitionId},     {"isWin", end.isWin},
        {"battlePlayTime", end.seconds},         {"battleStartDateTime", end.start},
        {"opponentId", end.opponentId},          {"guildId", GuildManager::myGuildId()},
        {"revision", Util::GetRevisionNumber()}, {"openRange", ToInt(openRange)}};
    std::ranges::move(more, std::back_inserter(arguments));
    // The server can only settle the match when it has heard of the other player, whose client may not have
    // come to the end yet, or may come back. It decides within 100 seconds.
    constexpr int mostTries = 130;
    Reply reply;
    for (int i = 0; i < mostTries; ++i) {
        // The arguments are passed without moving them, as the same report may go out 130 times.
        // Success or an error other than "undecided" ends the loop; after the last try the caller
        // gets the undecided reply.
        reply = co_await HttpRequest::SendAndWait("/competition/end", arguments);
        if (reply.errorType() != "undecided") break;
        co_await engine::RealSeconds(1);
    }
    co_return reply;
}

void CompetitionManager::ShowSeasonOffPopup() {
    PanelPopup1BtnConfirm::ShowPopup("경쟁전 준비 중", "현재 경쟁전 준비 중입니다.", {.onConfirm = [] {
                                         // Asked on confirming, not on showing: the player may
                                         // have left the competition's scene in between, and then
                                         // no other scene is loaded.
                                         if (!LoadedSceneCheckUtil::isCompetitionScene()) return;
                                         ZorvikLoadIndicator::instance().LoadScene("WorldMap");
                                     }});
}

bool CompetitionManager::ShowResponseError(const JsonObject& packet, engine::Callback<void()> onConfirm) {
    const std::string errorType = packet.Get("errorType", "");
    // A packet without "success" counts as successful. False means that no popup was shown and
    // onConfirm won't be called.
    if (packet.Get("success", true) || errorType.empty()) return false;
    constexpr struct {
        const char *errorType, *title, *text;
    } known[] = {
        {"replay disabled", "안내", "복기 기능을 점검중입니다."},
        {"continue expired", "입장 불가",
         "경쟁전 전장이 유효하지 않아\n더이상 전투를 이어서 진행할 수 없습니다.\n(이어하기는 전투 시작 후 "
         "1시간까지만 지원됩니다.)"},
        {"watch expired", "관전 불가", "관전할 수 없는 전투입니다."},
        {"map changed", "입장 불가", "경쟁전 전장이 변경되어 더이상 전투를 이어서 진행할 수 없습니다."},
        {"replay invalid nationName", "안내", "국명이 잘못 되었거나, 복기 가능한 상태가 아닙니다."},
        {"watch invalid nationName", "안내", "국명이 잘못 되었거나, 관전 가능한 상태가 아닙니다."},
        {"invalid battle data", "안내", "전투 데이터가 파손되었습니다."}};
    const auto* const row =
        std::ranges::find(known, errorType, [](const auto& each) { return each.errorType; });
    // Decided before row is read, since the end of the array can't be dereferenced. An unknown
    // type gets a general text with the type as its code.
    const bool isKnown = row != std::end(known);
    PanelPopup1BtnConfirm::ShowPopup(
        isKnown ? row->title : "안내",
        isKnown ? LocalizedText(row->text)
                : LocalizedText("오류가 발생했습니다. 다시 시도해 주세요. (code : {0})",
                                text::AsWritten(errorType)),
        {.onConfirm = std::move(onConfirm)});
    return true;
}

// ---- Commanders in brawls

const BrawlRotation* CompetitionManager::brawlRotation() const {
    const auto& rows = Rows<BrawlRotation>();
    const auto count = std::distance(rows.begin(), rows.end());
    // The index wraps around: with 5 rows, 7 gives the row at index 2. An empty table would divide
    // by zero and a negative index could step before the first row, so both give null.
    return count > 0 && brawlRotationIdx >= 0 ? &*std::next(rows.begin(), brawlRotationIdx % count) : nullptr;
}
bool CompetitionManager::IsInBrawlRotationJobType(int unitId) const {
    const Unit* const unit = Rows<Unit>()[unitId];
    const BrawlRotation* const rotation = brawlRotation();
    // An unknown unit is refused. For a known one, friendly battles, a missing rotation or an
    // isAllWhite of 1 allow its job type without a look at the white list.
    // NeedToSetCompetitionDeck asks this for the leader.
    return unit && (runningMatch.isFriendlyBattle || !rotation || rotation->isAllWhite == 1 ||
                    rotation->whiteList.Contains(unit->jobType));
}
