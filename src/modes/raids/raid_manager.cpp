/*
 * Turns raid actions into server requests and answers screens' questions from the player's stored
 * raid data. Requests made through Send share one treatment of refusals: the player reads the
 * reason in a popup, and the caller gets a reply to test with success(). Paid actions first wait
 * for the payment popup and give a dropped reply when it is declined. StartBattle takes its target
 * and heroes from TheBattle(), so both must be chosen beforehand. The periodic guild check goes
 * around Send and may summon a reserved boss by itself.
 */
#include "modes/raids/raid_manager.h"

#include "battle/record/battle_save.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/raids.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_permission.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_raids.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

COMPONENT(RaidManager)

using EnumData::GoodsType;

// ---- Refusals of the server

static LocalizedText ErrorText(int code) {
    // The position in this list is the server's code minus 1000: the first text belongs to 1000,
    // the eighteenth to 1017, the last to 1019. A new text goes at the end, since one put in
    // between would shift the meaning of those after it.
    static constexpr const char* texts[] = {"데이터가 손상되었습니다.",
                                            "데이터가 존재하지 않습니다.",
                                            "이미 종료된 토벌입니다.",
                                            "재소환 할 수 없습니다.",
                                            "재화가 부족합니다.",
                                            "입장 횟수가 남아있습니다.",
                                            "보스 데이터가 손상되었습니다.",
                                            "이전 토벌이 아직 진행 중입니다.",
                                            "더 이상 소환 할 수 없습니다.",
                                            "소환 할 수 없는 등급입니다.",
                                            "소환 할 수 없습니다.",
                                            "중복된 유닛이 선택되었습니다.",
                                            "더 이상 입장 할 수 업습니다.",
                                            "비정상적인 유닛이 선택되었습니다.",
                                            "전투 정보가 손상되었습니다.",
                                            "이미 만료되었습니다.",
                                            "비정상적인 토벌이 선택되었습니다.",
                                            "소속 연합이 없습니다.",
                                            "권한이 없습니다.",
                                            "더 이상 예약할 수 없습니다."};
    constexpr int first = 1000;
    // Codes outside 1000 to 1019 get the general text with the number in it. That includes 0,
    // which Send passes when errorType is no number.
    if (code < first || code >= first + std::ssize(texts))
        return {"오류가 발생했습니다. 다시 시도해 주세요. (code : {0})", code};
    return texts[code - first];
}

// Sends the request and deals with a refusal, meaning an answer that arrived but carries success =
// false and an errorType. With leadsToMap a refusal also takes the player to the world map, for
// requests whose screen can't go on without a good answer.
RaidManager::Answer RaidManager::Send(const char* path, RequestArguments arguments, bool leadsToMap) {
    const Reply reply = co_await HttpRequest::SendAndWait(path, std::move(arguments));
    const bool isRefused = !reply.packet().Get("success", true) && reply.packet().Find("errorType");
    // Replies that did not succeed, and those without a refusal, go back untouched, so the caller
    // still has to test success().
    if (!reply.success() || !isRefused) co_return reply;
    const int code = text::Parse<int>(reply.packet().Get("errorType", "")).value_or(0);
    // Waits until the popup is answered, so that the scene doesn't change while the player is
    // still reading the reason.
    co_await WaitForAnswer(PanelPopup1BtnConfirm::ShowPopup("안내", ErrorText(code)));
    constexpr int someoneWasFaster = 1010, noGuild = 1017;
    // The server no longer counts the player as a guild member, so the client's own membership
    // ends too; otherwise screens would go on offering guild raids.
    if (code == noGuild) GuildManager::EndMembership();
    // Comes before the exception for code 1010, so a request that leads to the map ends in a
    // dropped reply whatever the code was.
    if (leadsToMap) ZorvikLoadIndicator::instance().LoadScene("WorldMap");
    // Screens are redrawn when another player was faster.
    if (!leadsToMap && code == someoneWasFaster) co_return reply;
    co_return Reply::Dropped();  // the player has been told already
}

static RequestArguments Which(const Raid& raid) {
    return {{"raidType", raid.raidType}, {"useType", raid.useType}, {"difficulty", raid.difficulty}};
}
// Adds the id of the summoned raid to the three values that name its table row; requests about a
// running raid need both.
static RequestArguments Which(const Raid& raid, const IRaidInfo& info) {
    RequestArguments arguments = Which(raid);
    arguments.emplace_back("raidId", info.RaidId);
    return arguments;
}

// ---- Requests

RaidManager::Answer RaidManager::RequestGetRaidInfos() { return Send("/raid/getRaidInfos", {}); }

// A guild summon sends the multiplier and asks for no payment here. Other summons ignore the
// multiplier and first ask for entCost in traces.
RaidManager::Answer RaidManager::RequestSummon(const Raid& raid, int multiplier) {
    RequestArguments arguments = Which(raid);
    if (raid.useType == ToInt(RaidUseType::GUILD))
        arguments.emplace_back("multiplier", multiplier);
    else if (!co_await ConsumingGoodsPopupController::WaitForPayment(
                 {.title = "사신 소환", .text = "사신을 소환합니다.", .button = "소환"},
                 {{GoodsType::Trace, raid.entCost}}))
        co_return Reply::Dropped();
    const Reply reply = co_await Send("/raid/summon", std::move(arguments));
    // Remembers the summoned type in the stored preferences, so it outlasts the session. The type
    // is read after the reply, not before it.
    if (reply.success())
        engine::Stored().SetInt("raidSummonTabType", Mine().raidInfos->GetCurrentSummonRaidType());
    co_return reply;
}

RaidManager::Answer RaidManager::RequestCancelSummon(const Raid& raid) {
    return Send("/raid/cancelSummon", Which(raid));
}

RaidManager::Answer RaidManager::RequestRefreshSummon(const Raid& raid) {
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "추가 소환", .text = " 소환을 추가로 할 수 있습니다.", .button = "추가"},
            {{GoodsType::Gold, raid.recallCost}}))
        co_return Reply::Dropped();
    co_return co_await Send("/raid/refreshSummon", {{"raidType", raid.raidType}});
}

RaidManager::Answer RaidManager::RequestRefreshEnter(const Raid& raid, const IRaidInfo& info,
                                                     int entryRefreshCount) {
    // Built before the popup opens: a coroutine keeps just the reference to info, so the raid id
    // is copied now and info isn't read after the wait.
    RequestArguments arguments = Which(raid, info);
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "초기화", .text = "입장 횟수를 초기화 합니다.", .button = "초기화"},
            {{GoodsType::Gold, GetReentCost(RaidUseType{raid.useType}, entryRefreshCount)}}))
        co_return Reply::Dropped();
    co_return co_await Send("/raid/refreshEnter", std::move(arguments));
}

RaidManager::Answer RaidManager::RequestRefreshUnits(const Raid& raid, const IRaidInfo& info) {
    // As with the entries, the raid id is copied before the player starts to decide.
    RequestArguments arguments = Which(raid, info);
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "장수 회복",
             .text = "출진이 불가능한 장수들을 출진 가능 상태로 변경합니다.",
             .button = "회복"},
            {{GoodsType::Gold, ClientConst::RaidRefreshUnitsCost}}))
        co_return Reply::Dropped();
    co_return co_await Send("/raid/refreshUnits", std::move(arguments));
}

// Raises the mission counter for taking part by one and then checks the missions. Both ways of
// taking part, a started battle and an automatic clear, come through here after a successful
// reply.
static void CountAttendance() {
    Mine().commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::ATTEND_RAID, 0, 1, false);
    CommonMissionsDistribution::CheckMissions();
}

RaidManager::Answer RaidManager::RequestAutoClear(const Raid& raid, const IRaidInfo& info) {
    const Reply reply = co_await Send("/raid/autoClearRaid", Which(raid, info));
    if (reply.success()) CountAttendance();
    co_return reply;
}

// A refused result can't be mended on the battle's screen, so the player is led to the world map
// after reading the reason.
RaidManager::Answer RaidManager::RequestEndRaidBattle(RequestArguments arguments) {
    return Send("/raid/endRaidBattle", std::move(arguments), true);
}

// Sends the refresh and then the summon, without the payment popups of RequestRefreshSummon and
// RequestSummon. The order matters, as the refresh makes room for another summon; if it doesn't
// succeed, its reply is returned and no summon is sent.
RaidManager::Answer RaidManager::RequestSummonAgain(const Raid& raid) {
    const RequestArguments which = Which(raid);
    const Reply refreshed = co_await Send("/raid/refreshSummon", {{"raidType", raid.raidType}});
    if (!refreshed.success()) co_return refreshed;
    co_return co_await Send("/raid/summon", which);
}

// ---- The guild's awakened boss

engine::Routine RaidManager::RequestGetRaidAwakenInfos() {
    // Goes directly through HttpRequest, without an indicator and without Send's popups, because
    // it runs in the background and must not interrupt the player.
    const Reply reply =
        co_await HttpRequest::SendAndWait("/raid/getRaidInfos", {}, {.showNetworkIndicator = false});
    if (reply.success()) ProcessReserve();
}

// Sends the reserved summon when the player has a guild, a valid reserve exists, the guild's raid
// data is there with no active boss, and the rage covers the price.
void RaidManager::ProcessReserve() {
    const MyUserData& mine = Mine();
    const auto& reserve = mine.raidAwakenReserves->GetValidReserve();
    const auto& guild = mine.raidAwakenInfos->GetRaidAwakenInfo(GuildManager::myGuildId());
    if (GuildManager::myGuildId() == 0 || !reserve || !guild || guild->IsActive()) return;
    const Raid* const raid =
        PermanentDataUtil::GetRaidData(reserve->RaidType, ToInt(RaidUseType::GUILD), reserve->Difficulty);
    // the server lowers the multiplier to what the rage can pay
    const int multiplier = reserve->Calibrate ? 1 : reserve->Multiplier;
    // With entCost 100, multiplier 3 and rage 250, a plain reserve waits for 300, while a
    // calibrated one needs just 100 and goes out now.
    if (!raid || guild->Rage < raid->entCost * multiplier) return;
    HttpRequest::Send("/raid/summonReserve", {{"idx", reserve->Idx}}, {}, {.showNetworkIndicator = false});
}

// Tells whether the ranking of this raid may be asked again, and notes the time when it says yes.
// Call it right before the request, since a yes uses up the minute even if nothing is sent.
bool RaidManager::CheckRankingRequestTime(std::uint64_t raidId) {
    constexpr double interval = 60;
    const double now = engine::Application::instance().time().sinceStart;
    const auto [asked, isFirst] = m_rankingRequestTime.try_emplace(raidId, now);
    // A no leaves the noted time alone, so repeated calls don't prolong the wait. Asked at second
    // 100, the raid is refused at 160 and allowed at 160.5.
    if (!isFirst && now - asked->second <= interval) return false;
    asked->second = now;
    return true;
}
RaidManager::Answer RaidManager::RequestGetRaidRanking(std::uint64_t raidId) {
    return Send("/raid/getRaidRanking", {{"raidId", raidId}});
}
RaidManager::Answer RaidManager::RequestAddReserve(RequestArguments reserve) {
    return Send("/raid/addReserve", std::move(reserve));
}
RaidManager::Answer RaidManager::RequestDeleteReserve(int index) {
    return Send("/raid/deleteReserve", {{"idx", index}});
}
RaidManager::Answer RaidManager::RequestCalibrateReserve(bool calibrate) {
    return Send("/raid/calibrateReserve", {{"calibrate", int{calibrate}}});
}

// Reads the boss from raidSelectInfo, which must be filled before this is called.
RequestArguments RaidManager::AboutTarget() {
    const RaidSelectInfo& raid = TheBattle().raidSelectInfo;
    return {{"raidType", raid.RaidType},
            {"useType", raid.UseType},
            {"difficulty", raid.Difficulty},
            {"raidId", raid.RaidId}};
}
engine::Routine RaidManager::StartBattle() {
    SceneDataPipe& battle = TheBattle();
    RequestArguments march = AboutTarget();
    march.emplace_back("units", battle.GetPickedUnitIdsString());
    march.emplace_back("avrLv", battle.GetPickedUnitAverageLvel());
    march.emplace_back("combatPower", battle.GetPickedUnitCombatPower());
    const Reply reply = co_await Send("/raid/startRaidBattle", std::move(march), true);
    // The battle's result screen has gone already.
    if (reply.failed() && LoadedSceneCheckUtil::isBattleMap())
        ZorvikLoadIndicator::instance().LoadScene("WorldMap");
    // Past this point the server has accepted the battle. Attendance, rewards and the battle's
    // number must not be touched for a reply that didn't succeed.
    if (!reply.success()) co_return;
    CountAttendance();
    if (const json::value* const rewards = reply.body().Find("battleRewardItems"))
        battle.DeserializeBattleRewards(*rewards);
    battle.battleSrl = reply.packet().Get("battleSrl", std::uint64_t{0});
    // The save is started after the rewards and battleSrl are in place and before the scene
    // changes, so it can't miss them.
    if (battle.isBattleSave()) BattleRecorder::Manager::SaveStartBattle();
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
}

// ---- Questions of screens

std::shared_ptr<const IRaidInfo> RaidManager::FindMyRaidInfo(int raidType, int useType, int difficulty) {
    const MyUserData& mine = Mine();
    // A guild has one boss at a time, so raidType and difficulty are ignored here, and the boss
    // returned may differ from the one asked about. The result is null when there is no such raid
    // or the use type is another one.
    if (useType == ToInt(RaidUseType::GUILD))
        return mine.raidAwakenInfos->GetRaidAwakenInfo(GuildManager::myGuildId());
    if (useType == ToInt(RaidUseType::PERSONAL)) return mine.raidInfos->GetRaidInfo(raidType, difficulty);
    return nullptr;
}

// Personal raids keep the used heroes in the raid's own info. For the guild's boss they stand in a
// separate record for this player and raid id, and an inactive boss yields an empty list.
std::vector<int> RaidManager::GetUsedUnits(int raidType, int useType, int difficulty) {
    const MyUserData& mine = Mine();
    if (useType == ToInt(RaidUseType::PERSONAL)) {
        const auto& info = mine.raidInfos->GetRaidInfo(raidType, difficulty);
        return info ? info->Units : std::vector<int>();
    }
    const auto info = FindMyRaidInfo(raidType, useType, difficulty);
    if (!info || !info->IsActive()) return {};
    const auto& attack = mine.raidAwakenAttackInfos->GetRaidAwakenAttackInfo(mine.info->uid, info->RaidId);
    return attack ? attack->Units : std::vector<int>();
}
bool RaidManager::IsUsedUnit(int raidType, int useType, int difficulty, const UserUnit& unit) {
    // Builds the whole list anew on each call; for many heroes, call GetUsedUnits once and search
    // its result.
    return std::ranges::count(GetUsedUnits(raidType, useType, difficulty), unit.id) > 0;
}

// The price of the next entry; beyond the last row it stays the same.
int RaidManager::GetReentCost(RaidUseType useType, int entryRefreshCount) {
    // Looks for the row with rCount one above the refreshes already made, and keeps the highest
    // row seen as a fallback. With rows 1 to 3, a count of 0 takes row 1 and a count of 5 takes
    // row 3. The rows need no order.
    const ReentCost* found = nullptr;
    for (const ReentCost& row : Rows<ReentCost>()) {
        if (!found || row.rCount > found->rCount) found = &row;
        if (row.rCount != entryRefreshCount + 1) continue;
        found = &row;
        break;
    }
    if (found && useType == RaidUseType::GUILD) return found->reentCost1;
    if (found && useType == RaidUseType::PERSONAL) return found->reentCost0;
    engine::LogError(found
                         ? Format("Invalid raidUseType {0}", EnumName(useType))
                         : Format("Can't find reent cost for {0},{1}", EnumName(useType), entryRefreshCount));
    // Returned for an empty table or an unknown use type, so that such an entry comes out very
    // expensive rather than free.
    constexpr int unpayable = 99999;
    return unpayable;
}

int RaidManager::CheckBadgeCount() {
    const std::uint64_t guildId = GuildManager::myGuildId();
    return guildId == 0 ? 0
                        : Mine().raidAwakenInfos->GetActiveOrSummonableCount(
                              guildId, GuildPermission::HasPermission(GuildPermission::SummonRaidAwaken));
}
