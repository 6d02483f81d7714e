/*
 * Runs the first screen of the guild siege. ShowPanel selects the league tab, starts the request
 * for the season and the guild's siege, and sets a timer that keeps the covers, countdowns and
 * buttons current. The display methods read what SiegeWar() and MyGuildData hold, so each routine
 * that waits for the server ends by calling UpdateUI. These routines share m_request, and a new
 * one starts only when none is running.
 */
#include "guild/siege/siege_lobby.h"

#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/guarded.h"
#include "core/texts/time_texts.h"
#include "core/zorvik_load_indicator.h"
#include "guild/guild_manager.h"
#include "guild/guild_permission.h"
#include "guild/guild_ui_mark_name.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_match.h"
#include "guild/siege/siege_popups.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(GuildPanelSiegeWarLobby)

using PanelType = EnumData::GuildSiegeWarOrderType;

void GuildPanelSiegeWarLobby::Describe(engine::ComponentClass& type) {
    type.Field("tabs", &GuildPanelSiegeWarLobby::m_tabs);
    type.Field("pages", &GuildPanelSiegeWarLobby::m_pages);
    type.Operation("ClosePanel", &GuildPanelSiegeWarLobby::ClosePanel);
    type.Operation("GoSiegeWarButton", &GuildPanelSiegeWarLobby::GoSiegeWarButton);
    type.Operation("StartSiegeWarButton", &GuildPanelSiegeWarLobby::StartSiegeWarButton);
    type.Operation("OnClickApplyGuildSiegeWarBtn", &GuildPanelSiegeWarLobby::OnClickApplyGuildSiegeWarBtn);
    type.Operation("ShowRankingButton", &GuildPanelSiegeWarLobby::ShowRankingButton);
    type.Operation("ShowRewardInfoButton", &GuildPanelSiegeWarLobby::ShowRewardInfoButton);
}

void GuildPanelSiegeWarLobby::Show() {
    engine::Object* const screen = UIComponents::instance().Item("GuildPanelSiegeWarLobby");
    if (auto* const panel = screen ? screen->Get<GuildPanelSiegeWarLobby>() : nullptr) panel->ShowPanel();
}

void GuildPanelSiegeWarLobby::ShowPanel() {
    PanelSelfRegister2UIComponentsBehaviour::ShowPanel();
    TheBattle().SetBattleMode(EnumData::BattleMode::GuildSiegeWar);
    setVisible(true);
    if (const engine::Object* const guild = object().Find("Guild"))
        if (auto* const tag = guild->Get<GuildUIMarkName>()) tag->SetUserId(Mine().info->uid);
    m_currentTab = Tab::LeagueInfo;
    // The listeners are cleared before the tab is selected and the own one is added after it, so
    // this selection can't call OnTabChanged. UpdateUI below draws the page.
    if (m_tabs) {
        m_tabs->OnTabChanged.Clear();
        m_tabs->SelectTab(ToInt(m_currentTab));
        m_tabs->OnTabChanged.Add({this, &GuildPanelSiegeWarLobby::OnTabChanged});
    }
    // Must be set before UpdateUI, which ends in UpdateByTimer. With an old time there, the
    // timer's code could start its own request first, and the one wrapped in PrepareScene would be
    // skipped.
    m_asked = ServerTime::Now();
    UpdateUI();
    if (!m_request.IsRunning()) m_request = StartRoutine(PrepareScene(RequestGuildSiegeWarInfo()));
    // The panel can be shown again without having been closed, as after a visit to the match
    // screen. Removing the timer first keeps it from being added twice.
    CentralTimer::instance().RemoveTimer({this, &GuildPanelSiegeWarLobby::UpdateByTimer});
    CentralTimer::instance().AddTimer(1, {this, &GuildPanelSiegeWarLobby::UpdateByTimer});
}

void GuildPanelSiegeWarLobby::ClosePanel() {
    PanelSelfRegister2UIComponentsBehaviour::ClosePanel();
    CentralTimer::instance().RemoveTimer({this, &GuildPanelSiegeWarLobby::UpdateByTimer});
    CommonMissionShortCut::ShortCut(EnumData::ShortCutType::SHOW_GUILD_LOBBY);
}

// Asks for the season and the guild's siege; a guild's first visit also founds its facilities.
engine::Routine GuildPanelSiegeWarLobby::RequestGuildSiegeWarInfo() {
    if (!GuildManager::isGuildMember()) co_return;  // the scene is being left
    m_asked = ServerTime::Now();
    // True only while no schedule has been loaded, so later calls pass false to GetSchedule.
    const bool isFirst = !SiegeWar().schedule();
    co_await SiegeWar().GetSchedule(isFirst);
    co_await SiegeWar().GetGuildSiegeWarInfo();
    // Stored after both answers are in. UpdateByTimer compares this number with the current one to
    // notice that the shown data belongs to an ended sequence.
    m_sequence = SiegeWar().sequence();
    // This is a reference, so each test below reads the state left by the requests before it. The
    // facilities come first, then the places they stand in.
    const GuildSiegeWar& mine = MyGuildData::instance().siegeWar();
    const RequestArguments arguments{{"guild_id", GuildManager::myGuildId()}};
    if (!mine.facilities.IsValid())
        co_await GuildManager::SendHttpRequest("/guildSiegeWar/initFacilities", arguments);
    if (!mine.facilityWars.IsValid())
        co_await GuildManager::SendHttpRequest("/guildSiegeWar/initFacilityWars", arguments);
    UpdateUI();
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
}

// ---- Display

void GuildPanelSiegeWarLobby::UpdateUI() {
    // The order has to match the Tab enum and m_pages, because m_currentTab indexes both.
    // DefenceStatus, for example, is 2: page 2 becomes visible and ShowDefenceStatus fills it.
    // Only the visible page is filled, so a page gets its data when its tab is chosen.
    constexpr void (*const show[])(engine::Object&) = {SiegeLobbyPages::ShowLeagueInfo,
                                                       SiegeLobbyPages::ShowWeeklyRecord,
                                                       SiegeLobbyPages::ShowDefenceStatus};
    const auto current = static_cast<std::size_t>(m_currentTab);
    for (std::size_t i = 0; i < m_pages.size(); ++i) Util::SetObjectVisible(m_pages[i], i == current);
    if (current < m_pages.size() && m_pages[current]) show[current](*m_pages[current]);

    Util::SetUILabel(object().Find("Guild/GuildScore/Value"),
                     {"{0}점", MyGuildData::instance().siegeWar().stat.mmr});
    const GuildMember* const me = GuildManager::myInfo();
    Util::SetUILabel(object().Find("Guild/MyScore/Value"), {"{0}기여도", me ? me->stat.point() : 0});
    // Draws the covers and the bottom bar at once instead of at the next tick.
    UpdateByTimer();
}

void GuildPanelSiegeWarLobby::OnTabChanged(ZorvikButton& tab) {
    // The tab's position among its siblings is taken as the Tab value, so the order of the buttons
    // in the template decides which page opens.
    m_currentTab = Tab{tab.object().siblingIndex()};
    UpdateUI();
}

// When the season's sequence changes, all data is asked for anew. Between seasons the server is asked once a
// minute at most.
void GuildPanelSiegeWarLobby::UpdateByTimer() {
    // While the lobby isn't active it asks for nothing. A changed sequence then closes the match
    // screen, unless a test is running, and closing it shows the lobby, which requests the new
    // data.
    if (!IsActive()) {
        if (m_sequence != SiegeWar().sequence()) GuildPanelSiegeWarMatch::LeaveEndedSequence();
        return;
    }
    const bool isNew =
        m_sequence != SiegeWar().sequence() || !SiegeWar().schedule() || !SiegeWar().schedule()->isValid();
    // The minute counts from the last request, whatever its cause. If the sequence changes 20
    // seconds after one, the next request waits another 40.
    if (isNew && !m_request.IsRunning() && ServerTime::Now() - m_asked >= TimeSpan::FromMinutes(1))
        m_request = StartRoutine(RequestGuildSiegeWarInfo());
    if (!SiegeWar().schedule()) return;
    UpdateDim(*SiegeWar().schedule());
    UpdateBottom();
}

// Covers the pages while the player has to wait for something, or to decide.
void GuildPanelSiegeWarLobby::UpdateDim(const GuildSiegeWarSchedule& schedule) {
    // The bar is the index of the one cover to show, from 0 to 3. With -1 all four are hidden, and
    // only then can the tabs be used.
    const auto cover = [this](int bar, const char* text, const std::string& time) {
        for (int i = 0; i < 4; ++i) {
            engine::Object* const dim = object().Find("Dims/" + std::to_string(i));
            Util::SetObjectVisible(dim, i == bar);
            if (i == bar && dim) Util::SetUILabel(dim->Find("Label"), {text, time});
        }
        if (m_tabs) m_tabs->SetActiveButtons(bar < 0);
    };
    // Outside a league the guild either has applied and waits for its match (cover 3) or can still
    // apply (cover 1).
    if (!SiegeWar().isInLeagueNow()) {
        const std::string left = SiegeWar().GetTimeRemainedUntilLeagueEnd();
        return schedule.isAppliedNext ? cover(3, "다음 공방전 매칭까지 {0} 남음.", left)
                                      : cover(1, "다음 공방전 참가 신청 마감까지 {0} 남음.", left);
    }
    const std::string left = SiegeWar().GetTimeRemainedUntilWarEnd();
    // No cover is needed outside the attack sequence, nor while the own attack is under way. What
    // remains is an attack that hasn't been started (cover 2, with the start button) or one that
    // is over (cover 0).
    if (!SiegeWar().isAttackSequence() || (SiegeWar().IsWarStarted() && !SiegeWar().IsWarEnded()))
        return cover(-1, "", "");
    // Members without the permission see the same cover and countdown, but can't start the war.
    Util::SetButtonEnable(object().Find("Dims/2/BtnStart"),
                          GuildPermission::HasPermission(GuildPermission::SiegeWarMng));
    SiegeWar().IsWarStarted() ? cover(0, "다음 공방전 방어준비까지 {0} 남음.", left)
                              : cover(2, "개전 가능시간 {0} 남음.", left);
}

void GuildPanelSiegeWarLobby::UpdateBottom() const {
    const bool isIn = SiegeWar().isInLeagueNow(), isAttack = SiegeWar().isAttackSequence(),
               isDefence = SiegeWar().isSetDefenceSequence();
    Util::SetObjectVisible(object().Find("Time"), isIn);
    // While the defence is prepared the countdown runs to the war's beginning, otherwise to its
    // end. Weekday and hour are given in local time, the remaining time by the server's clock.
    const DateTime end = isDefence ? SiegeWar().GetWarBegin() : SiegeWar().GetWarEnd();
    Util::SetUILabel(object().Find("Time/Label"),
                     {isDefence ? "{0} {1}시 개전 ({2} 남음)" : "{0} {1}시 마감 ({2} 남음)",
                      Util::GetDayOfWeekFullString(end.ToLocalTime().dayOfWeek()),
                      Util::GetPartsOftheDay(end.ToLocalTime().hour()),
                      Util::GetRemainingTime(end - ServerTime::Now(), 3)});
    // Null outside the attack sequence, which hides the number of battles as well.
    const GuildSiegeWarWar* const war = isIn && isAttack ? SiegeWar().GetCurrentAtkWar() : nullptr;
    Util::SetObjectVisible(object().Find("Guild/Participation"), war != nullptr);
    if (war) Util::SetUILabel(object().Find("Guild/Participation/Value"), {"{0}회", war->battleCnt});
    engine::Object* const go = object().Find("BtnGo");
    Util::SetObjectVisible(go, isIn && (isAttack || isDefence));
    if (!go) return;
    Util::SetUILabel(go->Find("Label"), isAttack ? "공략 진행" : "방어 준비");
    // An attack can be entered only after the war was started; the preparation of the defence is
    // open as long as the button is there.
    Util::SetButtonEnable(go, !isAttack || SiegeWar().IsWarStarted());
}

// ---- Buttons

void GuildPanelSiegeWarLobby::GoSiegeWarButton() {
    if (!SiegeWar().isInLeagueNow()) return;
    const bool isAttack = SiegeWar().isAttackSequence();
    const GuildSiegeWarWar* const war = isAttack                            ? SiegeWar().GetCurrentAtkWar()
                                        : SiegeWar().isSetDefenceSequence() ? SiegeWar().GetCurrentDefWar()
                                                                            : nullptr;
    if (!war) return;
    // Hidden, not closed: ClosePanel would remove the timer, which has to go on so that the match
    // screen is left when the sequence ends, and would lead to the guild's hall.
    setVisible(false);
    // In both cases the land shown is that of the war's defending guild; the panel type tells
    // attack from preparation.
    GuildPanelSiegeWarMatch::Show(war->defGuildId, isAttack ? PanelType::Attack : PanelType::DefenceSetting);
}

void GuildPanelSiegeWarLobby::StartSiegeWarButton() {
    // The press is ignored while any of the lobby's requests is running, the refresh by the timer
    // included.
    if (!m_request.IsRunning()) m_request = StartRoutine(StartWar());
}
engine::Routine GuildPanelSiegeWarLobby::StartWar() {
    co_await SiegeWar().StartWar();
    UpdateUI();
}

void GuildPanelSiegeWarLobby::OnClickApplyGuildSiegeWarBtn() {
    if (!m_request.IsRunning()) m_request = StartRoutine(Apply());
}
engine::Routine GuildPanelSiegeWarLobby::Apply() {
    // No result is tested. UpdateUI draws what the schedule says afterwards: cover 3 replaces
    // cover 1 once isAppliedNext is set.
    co_await SiegeWar().Apply();
    UpdateUI();
}

void GuildPanelSiegeWarLobby::ShowRankingButton() { GuildPopupSiegeWarRanking::Show(); }
void GuildPanelSiegeWarLobby::ShowRewardInfoButton() { GuildPopupSiegeWarReward::Show(); }
