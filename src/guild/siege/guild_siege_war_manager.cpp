/*
 * Keeps the last known schedule and league of the player's guild and sends the requests that
 * change them. Questions about the present join two sources: the schedule, read against the clock,
 * and the war's phase, which comes from the server. Replies go through CommonCallback, which
 * stores the news or shows a refusal; only AskForSchedule reads its reply by itself. For a battle,
 * the public fields of the attack must be filled in first, because StartBattle and EndBattle both
 * send them.
 */
#include "guild/siege/guild_siege_war_manager.h"

#include "core/texts/time_texts.h"
#include "guild/guild_errors.h"
#include "guild/guild_manager.h"
#include "guild/siege/guild_siege_war.h"
#include "net/server_time.h"
#include "player/user_data_util.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

COMPONENT(GuildSiegeWarManager)

using Answer = GuildSiegeWarManager::Done;
using Phase = GuildSiegeWarWar::GuildSiegeWarPhase;

static void Notify(const LocalizedText& text) { PanelPopup1BtnConfirm::ShowPopup("알림", text); }

void GuildSiegeWarManager::Clear() {
    // Without a schedule the next GetSchedule has to ask the server again.
    m_schedule.reset();
    league.Clear();
}

// ---- The present state

const GuildSiegeWarWar* GuildSiegeWarManager::GetCurrentAtkWar() const {
    // The order is 1 or 2 whatever the time, so null means that there is no schedule or that the
    // league has no such war for the guild.
    return m_schedule ? league.GetAtkWar(m_schedule->warOrder()) : nullptr;
}
const GuildSiegeWarWar* GuildSiegeWarManager::GetCurrentDefWar() const {
    return m_schedule ? league.GetDefWar(m_schedule->warOrder()) : nullptr;
}
DateTime GuildSiegeWarManager::GetWarBegin() const {
    return m_schedule ? m_schedule->GetWarBegin(m_schedule->warOrder()) : DateTime::MinValue;
}
DateTime GuildSiegeWarManager::GetWarEnd() const {
    return m_schedule ? m_schedule->GetWarEnd(m_schedule->warOrder()) : DateTime::MinValue;
}
bool GuildSiegeWarManager::IsWarStarted() const {
    const GuildSiegeWarWar* const war = GetCurrentAtkWar();
    // Goes by the phase and not by the clock, and stays true in the Result phase.
    return war && war->phase > Phase::Stanby;
}
bool GuildSiegeWarManager::IsWarEnded() const {
    const GuildSiegeWarWar* const war = GetCurrentAtkWar();
    return war && war->phase == Phase::Result;
}
bool GuildSiegeWarManager::CanAttackNow() const {
    // Clock and phase must agree: the time lies in Atk1 or Atk2, and the war is in Facility or
    // Fortress. The time alone isn't enough, since the war can still be in Stanby when its attack
    // sequence begins.
    return isAttackSequence() && IsWarStarted() && !IsWarEnded();
}
GuildSiegeWarManager::UsedType GuildSiegeWarManager::GetAttackUnitUsedType(const GuildSiegeWarWar* war) {
    // Without a war the heroes count as Loaded. Stanby and Facility both give UsedToFacility,
    // Fortress and Result both UsedToFortress.
    if (!war) return UsedType::Loaded;
    return war->phase < Phase::Fortress ? UsedType::UsedToFacility : UsedType::UsedToFortress;
}

static std::string Until(DateTime date) { return Util::GetRemainingTime(date - ServerTime::Now(), 3); }
std::string GuildSiegeWarManager::GetTimeRemainedUntilLeagueEnd() const {
    return m_schedule ? Until(m_schedule->end) : std::string();
}
// Without a schedule GetWarEnd is DateTime::MinValue, which lies far in the past, so the war
// counts as over.
std::string GuildSiegeWarManager::GetTimeRemainedUntilWarEnd() const { return Until(GetWarEnd()); }

std::shared_ptr<GuildData> GuildSiegeWarManager::GetEnemyGuildData() const {
    // GetEnemyGuildId answers with an id even when there is no league, hence the check before the
    // lookup.
    return isInLeagueNow() ? GuildDataSet::instance()[league.GetEnemyGuildId()] : nullptr;
}
void GuildSiegeWarManager::UpdateMemberRankInfo() {
    if (isInLeagueNow()) league.UpdateMemberRankInfo();
}

// ---- Replies

bool GuildSiegeWarManager::CommonCallback(const Reply& reply) {
    // After a refusal nothing of the reply is stored. GuildManager deals with a player who is in
    // no guild; otherwise a popup appears only if the reply counts as failed, with a general text
    // when the error has none of its own.
    if (!reply.success()) {
        const std::string why = GetGuildErrorMsg(reply.errorType());
        if (reply.errorType() == GuildManager::notInGuild)
            GuildManager::OnGuildResponse(reply);
        else if (reply.failed())
            Notify(why.empty() ? "요청이 실패했습니다." : why);
        return false;
    }
    const JsonObject packet = reply.packet();
    packet.Read("leagueData", league);
    if (packet.Find("myGuildData")) {
        MyGuildData& mine = MyGuildData::instance();
        const JsonObject told = packet.Object("myGuildData");
        mine.Read(told);
        mine.ReadMembers(told);
        mine.siegeWar().Read(told);
    }
    // Members and siege data of the enemy are stored in the object that AddGuildInfo returns, so
    // without a "guild" they are skipped.
    if (const JsonObject enemy = packet.Object("enemyGuildData"); enemy.Find("guild"))
        if (const auto guild = GuildDataSet::instance().AddGuildInfo(enemy.Object("guild"))) {
            guild->ReadMembers(enemy);
            guild->siegeWar().Read(enemy);
        }
    // Looked up after the members have been read, since that may have changed the list. It is null
    // when the player has no entry.
    if (GuildMember* const me = GuildManager::myInfo()) {
        packet.Object("myData").Read("stat", me->stat);
        packet.Object("myData").Read("warStat", me->warStat);
    }
    return true;
}

// The arguments are taken by value because the request may be sent after the caller's own objects
// are gone. The path is kept as a bare pointer, so pass a literal or a text that outlives the
// request.
Answer GuildSiegeWarManager::Send(const char* path, RequestArguments arguments) {
    co_return CommonCallback(co_await HttpRequest::SendAndWait(path, std::move(arguments)));
}

// ---- Requests

Answer GuildSiegeWarManager::GetSchedule(bool showIndicator) {
    if (m_schedule && m_schedule->isValid()) co_return true;
    co_return co_await AskForSchedule(showIndicator);
}
Answer GuildSiegeWarManager::AskForSchedule(bool showIndicator) {
    const Reply reply = co_await HttpRequest::SendAndWait("/guildSiegeWar/getSchedule",
                                                          {{"guild_id", GuildManager::myGuildId()}},
                                                          {.showNetworkIndicator = showIndicator});
    // CommonCallback is left out so that no popup appears. The known schedule stays as it was when
    // the request fails.
    if (!reply.success() || !reply.With("schedule").Find("schedule")) co_return false;
    if (!m_schedule) m_schedule.emplace();
    m_schedule->Read(reply.With("schedule").Object("schedule"));
    // A schedule that hasn't begun or is already over is stored all the same, so schedule() can
    // hold a value although the answer is false.
    co_return m_schedule->isValid();
}

Answer GuildSiegeWarManager::Apply() {
    // A true answer also means that m_schedule is set, which the lines below rely on.
    if (!co_await GetSchedule()) {
        Notify("지금은 연합 공방전 기간이 아닙니다.");
        co_return false;
    }
    // Counts as success, because the guild already takes part; no request is sent.
    if (m_schedule->isAppliedNext) {
        Notify("이미 연합전에 참가 신청하였습니다.");
        co_return true;
    }
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return false;
    popup->SetTitle("신청");
    popup->SetLabel2("공방전에 참가 신청하시겠습니까?");
    popup->SetYes("예");
    popup->SetCancel("아니오");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return false;
    if (!co_await Send("/guildSiegeWar/apply", {{"guild_id", GuildManager::myGuildId()}})) co_return false;
    // With the mark set here, a second Apply in this season stops at the check above without a new
    // schedule from the server.
    m_schedule->isAppliedNext = true;
    Notify("연합전에 참가 신청하였습니다.");
    co_return true;
}

Answer GuildSiegeWarManager::SetAutoApply() {
    const bool applies = !GuildManager::myGuild().autoApplySiegeWar;
    if (!co_await Send("/guildSiegeWar/setAutoApply",
                       {{"guild_id", GuildManager::myGuildId()}, {"autoApply", applies}}))
        co_return false;
    // Changed only after the server has agreed, so a refusal leaves the old setting in place.
    GuildManager::myGuild().autoApplySiegeWar = applies;
    // The result isn't looked at: the setting has been accepted even if this request fails.
    co_await AskForSchedule(true);  // tells whether the guild takes part in the next season
    Notify(applies ? "자동 참가 신청이 설정되었습니다." : "자동 참가 신청이 해제되었습니다.");
    co_return true;
}

Answer GuildSiegeWarManager::GetGuildSiegeWarInfo() {
    return Send("/guildSiegeWar/getInfo", {{"guild_id", GuildManager::myGuildId()},
                                           {"autoApply", !GuildManager::myGuild().autoApplySiegeWar}});
}
Answer GuildSiegeWarManager::GetLeagueData() {
    // The answer tells only whether it worked; the data itself reaches the league through
    // CommonCallback.
    return Send("/guildSiegeWar/getLeagueData", {{"guild_id", GuildManager::myGuildId()}});
}

Answer GuildSiegeWarManager::StartWar() {
    const GuildSiegeWarWar* const war = GetCurrentAtkWar();
    // The war's id is copied into the arguments before the wait. Don't use the pointer afterwards,
    // since the reply can change the list of wars.
    if (!war || !co_await Send("/guildSiegeWar/startWar", {{"war_id", war->warId}})) co_return false;
    Notify("연합 공방전이 개전 되었습니다.");
    co_return true;
}
Answer GuildSiegeWarManager::ChangePhase(std::uint64_t changedWar) {
    // The phase isn't set here. It changes when a reply brings the war's new state in its
    // "leagueData".
    if (!co_await Send("/guildSiegeWar/changePhase", {{"war_id", changedWar}})) co_return false;
    Notify("요새 공략단계로 전환되었습니다.");
    co_return true;
}

// ---- Battles

RequestArguments GuildSiegeWarManager::AboutTarget() const {
    return {{"war_id", warId},
            {"facility_id", facilityId},
            {"enemy_guild_id", enemyGuildId},
            {"enemy_user_id", enemyUserId},
            {"defence_deck_slot", defencedeckSlot}};
}
// Built anew from the fields for the start and for the end of a battle. They must stay the same in
// between, or the end would be reported for another target or deck.
RequestArguments GuildSiegeWarManager::AboutBattle() const {
    return {{"league_id", leagueId},
            {"war_id", warId},
            {"guild_id", GuildManager::myGuildId()},
            {"deck_srl", atkDeckSrl},
            {"unit_list", unitList},
            {"used_type", ToInt(usedType)},
            {"facility_id", facilityId},
            {"enemy_guild_id", enemyGuildId},
            {"enemy_user_id", enemyUserId},
            {"defence_deck_slot", defencedeckSlot}};
}
Answer GuildSiegeWarManager::StartBattle() {
    // Copied before the first wait, because the public field could be changed while the request is
    // under way.
    const std::uint64_t defender = enemyUserId;
    const Reply reply = co_await HttpRequest::SendAndWait("/guildSiegeWar/startBattle", AboutBattle());
    if (!CommonCallback(reply)) co_return false;
    GuildManager::OnGuildResponse(reply);  // the reply tells which heroes of the attack deck can still attack
    // The computer's defenders have no user data to ask for. For others the answer is that of the
    // last request, so it can be false although the server has accepted the start.
    if (GuildMember::IsNpcId(defender)) co_return true;
    co_return co_await UserDataUtil::RequestOpponentUserData(defender);
}
engine::RoutineOf<Reply> GuildSiegeWarManager::EndBattle(RequestArguments outcome) {
    RequestArguments arguments = AboutBattle();
    // The outcome is added behind the fields that name the battle, so both travel in one request.
    std::ranges::move(outcome, std::back_inserter(arguments));
    Reply reply = co_await HttpRequest::SendAndWait("/guildSiegeWar/endBattle", std::move(arguments));
    // The result is dropped here, though a refusal has been shown to the player. The caller has to
    // check the returned reply itself.
    CommonCallback(reply);
    co_return reply;
}
