/*
 * Opens a battle with the server and takes its reply into the state of the running battle.
 * SendStartBattleRequest leads: it lets Ask build the request that the mode calls for, then either
 * tells the refusal or stores the serial and the finds, writes the opening save and counts the
 * attempt for missions. The order matters, since the saves need the serial and the missions should
 * only count a battle that the server has taken. PayExpBoost and GiveExpBoost stand apart from
 * this and share runningBattle.used.unitExpBoost: the first sets it after a payment, the second
 * does nothing while it is unset.
 */
#include "battle/show/battle_start_request.h"

#include "battle/flow/battle_clock.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/battle_statistics.h"
#include "battle/record/battle_save.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/restart.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/instances.h"
#include "data/tables/thousand_battles.h"
#include "guild/missions/guild_missions.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "modes/instances/instance_missions.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/contests/opponent_user_data.h"
#include "player/contests/user_arenas.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_instance.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/user_info.h"
#include "pvp/arena/arena_util.h"
#include "pvp/battlefield/battle_field_controller.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/match_log.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

// Taking part in a battle of this kind counts for the player's missions.
static void CheckCommonMission() {
    using enum EnumData::CommonMissionCheckType;
    const MyUserData& mine = Mine();
    const auto count = [&](EnumData::CommonMissionCheckType what, int value = 0) {
        mine.commonMissions->OnUpdateCommonMission(what, value, 1);
    };
    // Modes that aren't listed count nothing of their own here, but still reach CheckMissions at
    // the end.
    switch (TheBattle().battleMode()) {
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl:
            count(ATTEND_COMPETITIONWAR);
            break;
        case BattleMode::WorldBoss:
            mine.achievements->OnUpdateAchievement(EnumData::AchievementCheckType::WORLDBOSS_INSTANCE_ATTEND,
                                                   0, 1);
            break;
        case BattleMode::Instance: {
            const Instance* const instance =
                Rows<Instance>()[WorldMapControlFlow::instance().controlInstanceId];
            // Without a row for the controlled instance there is nothing to count the attempt for.
            if (instance) InstanceMissions::CountAttempt(*instance);
            break;
        }
        case BattleMode::AnnihilationWar:
            count(ATTEND_ANNIHILATIONWAR);
            mine.achievements->OnUpdateAchievement(EnumData::AchievementCheckType::DO_ANNIHILATIONWAR, 0, 1);
            break;
        case BattleMode::ThousandBattle:
            count(ATTEND_THOUSAND);
            break;
        case BattleMode::BattleField:
            count(ATTEND_BATTLEFIELD);
            // The update is marked for manual flushing, which is why Flush follows at once.
            GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::DO_BATTLEFIELD, 1,
                                           GuildMissions::FlushType::Manually);
            GuildMissions::Flush();
            break;
        default:
            break;
    }
    CommonMissionsDistribution::CheckMissions();
}

// A saved battle goes on that the server may not have heard of.
static engine::RoutineOf<Reply> Send(const char* path, RequestArguments arguments) {
    // A fresh battle sends no such argument at all, rather than one that is false.
    if (TheBattle().isLoadedBattle) arguments.emplace_back("continued", true);
    return HttpRequest::SendAndWait(path, std::move(arguments));
}

// Tells the server of the battle; none when the mode has nothing to tell.
static engine::RoutineOf<std::optional<Reply>> Ask() {
    const WorldMapControlFlow& map = WorldMapControlFlow::instance();
    const int avrLv = TheBattle().GetPickedUnitAverageLvel();
    // The server hears how the heroes are equipped in modes where players meet.
    const BattleMode mode = TheBattle().battleMode();
    const bool isContest = mode == BattleMode::AnnihilationWar ||
                           mode == BattleMode::Competition_Annihilation ||
                           mode == BattleMode::Competition_Brawl || mode == BattleMode::BattleField;
    const std::string clientUnits = TheBattle().GetPickedUnitCombatPowerData(isContest);
    switch (mode) {
        case BattleMode::Scenario:
            co_return co_await Send("/battle/scenarioBattleStart",
                                    {{"scenarioId", TheBattle().scenarioId},
                                     {"modeLevel", ToInt(TheBattle().scenarioModeLevel)},
                                     {"avrLv", avrLv},
                                     {"clientUnits", clientUnits}});
        case BattleMode::Siege:
            co_return co_await Send(
                "/battle/multiBattleStart",
                {{"townID", map.controlTownId}, {"avrLv", avrLv}, {"clientUnits", clientUnits}});
        case BattleMode::Instance:
            co_return co_await Send(
                "/instance/instanceBattleStart",
                {{"instID", map.controlInstanceId}, {"avrLv", avrLv}, {"clientUnits", clientUnits}});
        case BattleMode::Sham:
            co_return co_await Send(
                "/sham/shamBattleStart",
                {{"townID", map.controlTownId}, {"avrLv", avrLv}, {"clientUnits", clientUnits}});
        case BattleMode::WorldBoss:
            co_return co_await Send("/worldboss/start", {{"clientUnits", clientUnits},
                                                         {"yyyymmdd", TheBattle().worldBossInfo.yyyymmdd},
                                                         {"phase", TheBattle().worldBossInfo.phase}});
        case BattleMode::Relation:
            co_return co_await Send("/relation/battleStart",
                                    {{"relation_id", TheBattle().relationId}, {"avrLv", avrLv}});
        case BattleMode::Arena: {
            // Lets at least one frame pass before the status is looked at, then waits frame by
            // frame for as long as the arena is being set up.
            co_await engine::EndOfFrame();
            while (runningBattle.controlStatus == ControlStatus::ARENA_SETTING) co_await engine::EndOfFrame();
            // Read after the wait, so that the request names the level that is current once the
            // setting up is over.
            const auto level = Mine().userArenas->GetCurrentArenaLevel();
            co_return co_await Send("/arena/startBattle", {{"stage_id", TheBattle().arenaStageId},
                                                           {"level_srl", level->srl},
                                                           {"avrLv", avrLv},
                                                           {"clientUnits", clientUnits}});
        }
        case BattleMode::AnnihilationWar:
            co_return co_await Send("/pvp/start", {{"avrLv", avrLv},
                                                   {"mapId", TheBattle().battlemapID},
                                                   {"opponentId", OpponentUserData::instance().info->uid},
                                                   {"clientUnits", clientUnits},
                                                   {"ztLogData", GetZtLogDataForMatch()}});
        case BattleMode::ThousandBattle: {
            const ThousandBattleManager& ride = RideOfThousand();
            // There may be no current stage; the request then carries 0 as its battle_id.
            const ThousandBattle* const stage = ride.currentStage();
            co_return co_await Send("/thousandbattle/start",
                                    {{"info_id", ride.currentInfo.infoId},
                                     {"battle_id", stage ? stage->id : 0},
                                     {"unit_srl", TheBattle().GetPickedUnitSrlsString()},
                                     {"avrLv", avrLv}});
        }
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl: {
            const BattleMatch* const match = BattleMatch::Current();
            // An empty answer makes SendStartBattleRequest stop quietly, so a match that isn't
            // fought is neither saved nor counted for missions.
            if (!match || !match->IsFought()) co_return std::nullopt;
            co_return co_await Send("/competition/start", {{"avrLv", avrLv},
                                                           {"mapId", TheBattle().battlemapID},
                                                           {"opponentId", runningMatch.opponentUid},
                                                           {"competitionId", Competition().competitionId()},
                                                           {"clientUnits", clientUnits},
                                                           {"ztLogData", GetZtLogDataForMatch()}});
        }
        case BattleMode::BattleField:
            co_return co_await Send("/battleField/startBattleFieldAttack",
                                    {{"fieldId", map.controlBattleFieldId},
                                     {"index", BattleFieldController::instance().opponentBFIndex()},
                                     {"attackGroup", TheBattle().GetPickedUnitIdsString()},
                                     {"ownedInfo", Mine().battleFields->SerializeToInfo()},
                                     {"avrLv", avrLv},
                                     {"clientUnits", clientUnits}});
        case BattleMode::GuildSiegeWarSham:
            // The siege flow makes this request itself. It doesn't pass through Send, so the
            // "continued" argument isn't added here.
            co_return co_await SiegeFlow().RequestStartSiegeWarSham();
        default:
            co_return std::nullopt;
    }
}

// Whether a refusal means that the battle can't be fought. When a saved one goes on, it may only mean that
// the server didn't expect to hear of its start again.
static bool IsClosed(const Reply& refusal, bool isContinued) {
    // For a fresh battle every refusal counts as closed. For a continued one only the error
    // "instance is closed" or a true battleSrlInvalid in the reply does; after another refusal the
    // caller stops without a popup and the save stays.
    return !isContinued || refusal.errorType() == "instance is closed" ||
           refusal.With("battleSrlInvalid").Get("battleSrlInvalid", false);
}

// Tells why the server has refused the battle: the player can't fight one whose end it wouldn't take, and
// isn't asked at the next login whether to go on with it.
static void TellRefusal(const Reply& reply) {
    using BattleRecorder::Manager::DeleteSaveFile;
    // Only an expired world boss battle leads back to the map. Every other refusal that gets here
    // ends in a restart of the game.
    if (TheBattle().isWorldBossMode() && reply.errorType() == "instance is closed")
        PanelPopup1BtnConfirm::ShowPopup(
            "시련 만료", "시련이 만료되어 전장에 진입할 수 없습니다.\n전략 지도로 돌아갑니다.",
            {.onConfirm =
                 [] {
                     // Runs when the player confirms, not when the popup opens; until then the
                     // save is still there.
                     DeleteSaveFile();
                     ZorvikLoadIndicator::instance().LoadScene("WorldMap");
                 },
             .depthGrade = DepthManager::Grade::Normal1st});
    else
        PanelPopup1BtnConfirm::ShowUrgentPopup(
            "오류", "전투 초기화 과정에서 오류가 발생했습니다. 게임을 다시 시작합니다.", [] {
                // The save has to go before the restart, which leads to the login that would ask
                // about it.
                DeleteSaveFile();
                Util::Restart();
            });
}

// ---- Twice the experience

engine::RoutineOf<bool> PayExpBoost() {
    using EnumData::GoodsType;
    // The last condition keeps the player from paying twice: once the boost is marked as used, the
    // routine returns true without a request.
    const bool isWanted =
        TheBattle().isInstanceMode() && TheBattle().willExpBoost && !runningBattle.used.unitExpBoost;
    // One ticket in stock is enough to bring the price down to 0; otherwise the full amount of
    // gold is due.
    const int price =
        Util::GetItemCount(UserInstance::expBoostTicket) > 0 ? 0 : ClientConst::costUnitExpBoost;
    // True means that the battle may go on, not that the boost was bought. Too little gold
    // therefore gives true as well, and the battle starts without the boost.
    if (!isWanted || !Mine().info->CanUseGoods(GoodsType::Gold, price)) co_return true;
    // Heroes at their highest level have no use for experience, so nothing is paid when all of
    // them are there. One hero below it is enough for the payment to go ahead. An empty selection
    // also counts as "all" and switches the boost off.
    if (std::ranges::all_of(TheBattle().GetPickedUserUnits(), &UserUnit::isMaxLevel)) {
        TheBattle().willExpBoost = false;
        co_return true;
    }
    const Reply reply = co_await HttpRequest::SendAndWait("/goods/PayBattleBonusExp", {});
    // The mark below stays unset after a refusal, so GiveExpBoost would give nothing.
    if (!reply.success()) co_return false;
    runningBattle.used.unitExpBoost = true;
    // Only gold is tracked as spent; with a ticket the price is 0 and this is passed over.
    if (price > 0) PluginManager::TrackCommodity(GoodsType::Gold, "장수 EXP 2배 증가 부스트", price, true);
    co_return true;
}
void GiveExpBoost() {
    if (!runningBattle.used.unitExpBoost) return;
    // Nothing here notes that the heroes have received the boost, so it is up to the caller to do
    // this once per battle.
    for (UserUnit* const hero : TheBattle().GetPickedUserUnits())
        hero->AddSpAction(ToInt(EnumData::spAction::ASS_EXP_PCT), ClientConst::percentUnitExpBoost,
                          SpActionBase::Origin::Item);
}

// ---- The start

// Whoever is cut off in a battle's opening begins it anew, without paying again.
static void SaveOpening() {
    if (!TheBattle().isBattleSave()) return;
    // A battle that is under way or comes from a save takes the full start save. The one without
    // history is for a battle that is still in its opening when the reply arrives.
    if (runningBattle.isBattleStart || TheBattle().isLoadedBattle)  // the reply has come late
        BattleRecorder::Manager::SaveStartBattle();
    else
        BattleRecorder::Manager::SaveStartBattleWithoutHistory();
}

engine::Routine SendStartBattleRequest() {
    const BattleMode mode = TheBattle().battleMode();
    // A scenario that the player's data doesn't hold is not announced to the server.
    if (mode == BattleMode::Scenario && !(*Mine().scenarios)[TheBattle().scenarioId]) co_return;
    // Ask reads the srl of this level, so there has to be one before it is called.
    if (mode == BattleMode::Arena && !Mine().userArenas->GetCurrentArenaLevel()) co_return;
    // These two modes send nothing from here. They only set the timer and return, so they also
    // pass by the saves and the mission count below; only the raid is tracked as entered.
    if (mode == BattleMode::Raid || mode == BattleMode::GuildSiegeWar) {
        BattleClock::instance().SetBattleTimer(false);
        if (mode == BattleMode::Raid) BattleStatistics::TrackBattleEnter();
        co_return;
    }
    // Noted before the request goes out, so that IsClosed judges the reply by what the battle was
    // at that time, whatever happens during the wait.
    const bool isContinued = TheBattle().isLoadedBattle;
    const std::optional<Reply> answer = co_await Ask();
    // The mode had nothing to tell, so there is no serial to store and no opening to save.
    if (!answer) co_return;
    const Reply& reply = *answer;
    if (reply.failed() && IsClosed(reply, isContinued)) TellRefusal(reply);
    if (!reply.success()) co_return;  // whoever is cut off from the server can go on after the next login
    // Even a successful reply can carry an error for this mode in its packet. The start then ends
    // before anything is taken over from the reply.
    if (mode == BattleMode::BattleField && BattleFieldController::ShowResponseError(reply.packet(), [] {
            ZorvikLoadIndicator::instance().LoadScene("WorldMap");
        }))
        co_return;
    // The rewards are optional: a reply without them leaves those of the battle as they are.
    if (const json::value* const rewards = reply.body().Find("battleRewardItems"))
        engine::Guard("the finds of a battle", [&] { TheBattle().DeserializeBattleRewards(*rewards); });
    // Set in every mode that gets here. A reply without the value resets it to 0, so that no
    // penalty is left over from an earlier battle.
    Competition().earlyRetreatPenalty = reply.packet().Get("earlyRetreatPenalty", 0);
    // Has to be set before the saves below, which are to hold the serial. It becomes 0 when the
    // reply has none.
    TheBattle().battleSrl = reply.packet().Get("battleSrl", std::uint64_t{0});
    // a save that was written before the reply doesn't have the battle's serial
    BattleRecorder::Manager::isHeaderWritten = false;
    // In a match the clock of the first turn runs already.
    if (!TheBattle().isMultiplayMode()) BattleClock::instance().SetBattleTimer(false);
    if (mode == BattleMode::Arena) {
        // Saved before the second request, so that a break between the two still finds a save with
        // the serial in it.
        BattleRecorder::Manager::SaveStartBattle();
        // Looked up again because the first request has been waited for in the meantime; if there
        // is no level now, 0 is sent.
        const auto level = Mine().userArenas->GetCurrentArenaLevel();
        const Reply counted = co_await HttpRequest::SendAndWait("/arena/countBattleCnt",
                                                                {{"level_srl", level ? level->srl : 0}});
        // The opening is already saved at this point, but an attempt whose count is refused
        // doesn't reach the missions.
        if (!ArenaUtil::CheckHttpResponse(counted)) co_return;
    }
    // The arena has written its save above and isn't tracked as entered here.
    if (mode != BattleMode::Arena) {
        SaveOpening();
        BattleStatistics::TrackBattleEnter();
    }
    // Comes last so that the returns above keep refused or unsent battles out of the missions.
    CheckCommonMission();
}
