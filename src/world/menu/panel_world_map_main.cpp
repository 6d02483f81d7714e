/*
 * Runs the buttons laid over the world map: it shows and hides their groups, marks those where
 * something waits and opens the screen behind a tapped one. The static functions reach the live
 * panel through ms_self, which OnStarted sets. Two timers keep the marks fresh: TimerJob sends
 * requests whose coroutines finish with UpdateAlarms, and UpdateInstanceBtn rewrites the
 * expedition button by itself. ShowAlarms then gathers the state of many features, together with
 * the stored m_hasEventReward, into the marks. What OnStarted subscribes to, OnDestroyed must give
 * up again.
 */
#include "world/menu/panel_world_map_main.h"

#include "commerce/attendance/panel_attendance.h"
#include "commerce/events/panel_custom_events.h"
#include "commerce/events/shop_events.h"
#include "core/central_timer.h"
#include "core/game_time.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/grid.h"
#include "guild/guild_manager.h"
#include "guild/guild_panel_main.h"
#include "guild/guild_permission.h"
#include "guild/guild_popup_create.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "modes/raids/raid_achievements.h"
#include "modes/raids/raid_manager.h"
#include "modes/world_boss/worldboss_data_set.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/land/management_alarm.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instance_expedition.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "pvp/history/panel_history.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/instance_button.h"
#include "ui/widgets/goods/top_goods_info.h"
#include "world/areainfo/panel_area_info.h"
#include "world/lobby/zorvik_lobby.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/menu/navigator.h"
#include "world/menu/panel_town_list.h"
#include "world/menu/panel_user_info.h"
#include "world/nation/popularity.h"

using EnumData::ExpeditionStateType;
using WorldMapMenu::Navigator;

COMPONENT(PanelWorldMapMain)

void PanelWorldMapMain::Describe(engine::ComponentClass& type) {
    // The click functions are private, so they are reached by the names registered here. A name
    // can differ from its member: "title" fills m_backButtonLabel.
    type.Field("mainButtons", &PanelWorldMapMain::m_mainButtons);
    type.Field("leftButtons", &PanelWorldMapMain::m_leftButtons);
    type.Field("rightButtons", &PanelWorldMapMain::m_rightButtons);
    type.Field("pedlarButtons", &PanelWorldMapMain::m_pedlarButtons);
    type.Field("title", &PanelWorldMapMain::m_backButtonLabel);
    type.Operation("ClickHistory", &PanelWorldMapMain::ClickHistory);
    type.Operation("ClickShop", &PanelWorldMapMain::ClickShop);
    type.Operation("ClickManagement", &PanelWorldMapMain::ClickManagement);
    type.Operation("ClickBattle", &PanelWorldMapMain::ClickBattle);
    type.Operation("ShowTownList", &PanelWorldMapMain::ShowTownList);
    type.Operation("ClickSwitchMode", &PanelWorldMapMain::ClickSwitchMode);
    type.Operation("ClickPopularity", &PanelWorldMapMain::ClickPopularity);
    type.Operation("ClickGuild", &PanelWorldMapMain::ClickGuild);
    type.Operation("ClickTreasureCraft", &PanelWorldMapMain::ClickTreasureCraft);
    type.Operation("ClickDailyGift", &PanelWorldMapMain::ClickDailyGift);
}

// ---- Visibility

void PanelWorldMapMain::SetActive(bool active) {
    if (ms_self) ms_self->object().SetActive(active);
}
void PanelWorldMapMain::Toggle(bool active) {
    ToggleAllButton(active);
    UpdateAlarms();
}
void PanelWorldMapMain::ToggleWorldmapUI(bool active) {
    if (!ms_self) return;
    // Switches the left group alone; the main, right and pedlar groups stay as they were.
    ms_self->m_leftButtons->SetActive(active);
    ms_self->UpdateFeatures();
    UpdateAlarms();
}
void PanelWorldMapMain::ToggleAllButton(bool active) {
    if (!ms_self) return;
    for (const auto& group :
         {ms_self->m_mainButtons, ms_self->m_leftButtons, ms_self->m_rightButtons, ms_self->m_pedlarButtons})
        group->SetActive(active);
    // Runs after the switch, so the guild button again follows its server option and the grids are
    // laid out for the new state.
    ms_self->UpdateFeatures();
}
void PanelWorldMapMain::SetVisibleMainButtons(bool isVisible) {
    // Also the handler of OnTownListToggled. The label's parent holds the picture too, so hiding
    // it removes the whole back button. The right and pedlar groups are left alone.
    if (ms_self)
        for (engine::Object* const part : {ms_self->m_mainButtons.get(), ms_self->m_leftButtons.get(),
                                           ms_self->m_backButtonLabel->object().parent()})
            part->SetActive(isVisible);
    // Stands outside the check of ms_self, since the profile is a panel of its own and has its own
    // guard.
    PanelUserInfo::Toggle(isVisible);
}
void PanelWorldMapMain::SetVisibleAllUI(bool isVisible) {
    const bool isOnMap = isVisible && !GuildPanelMain::isVisible();  // the guild's hall has menus of its own
    SetActive(isOnMap);
    PanelUserInfo::Toggle(isOnMap);
    // The goods follow isVisible, not isOnMap. If a screen closes while the guild's hall is open,
    // the call with true gives isOnMap = false: the buttons and the profile stay hidden, but the
    // goods come back.
    if (isVisible)
        TopGoodsInfo::Show();
    else
        TopGoodsInfo::Hide();
}
void PanelWorldMapMain::UpdateTitleLabel(bool isLobbyOn) {
    if (!ms_self) return;
    // A forced lobby outweighs the argument: with forcedLobby set, even UpdateTitleLabel(false)
    // shows the hall's name and picture.
    const bool isHall = isLobbyOn || ZorvikLobby::Controller::forcedLobby;
    ms_self->m_backButtonLabel->SetKey(isHall ? "대기실" : "전략지도");
    Util::SetUISprite(ms_self->m_backButtonLabel->object().parent()->Find("Image"), isHall ? "Lobby" : "Map");
    UpdateAlarms();
}

// Features that the server has switched off have no button.
void PanelWorldMapMain::UpdateFeatures() const {
    const UserOptions& options = UserOptions::instance();
    Util::SetObjectVisible(m_mainButtons->Find("Btn_Guild"), options.guildEnabled);
    // "Offers" may be missing and a group may have no grid; both cases are passed over.
    for (const engine::Object* const group :
         {m_mainButtons->Find("Offers"), m_leftButtons.get(), m_rightButtons.get(), m_pedlarButtons.get()})
        if (auto* const grid = group ? group->Get<engine::Grid>() : nullptr) grid->Reposition();
}

// ---- Lifetime

void PanelWorldMapMain::OnStarted() {
    // Must come first: UpdateTitleLabel and ToggleAllButton below return at once while ms_self is
    // empty.
    ms_self = this;
    UpdateFeatures();
    TopGoodsInfo::Show();
    // Subscribed before RestoreTownList, so that a list reopened there finds its listener in
    // place.
    PanelTownList::OnTownListToggled.Add(SetVisibleMainButtons);
    MarkedMenu::OnStarted();
    const WorldMapController* const map = WorldMapController::instance();
    // A scene without a map controller counts as not being in the hall, so its buttons stay
    // visible.
    const bool isInHall = map && map->OpensWithLobby();
    if (!isInHall) RestoreTownList();
    UpdateTitleLabel(isInHall);
    if (isInHall) ToggleAllButton(false);
    RequestEventRankReward();
    // Called once by hand, like UpdateInstanceBtn below, so that the marks and the countdown don't
    // have to wait for the first tick of their timers.
    TimerJob();
    CentralTimer::instance().AddTimer(CentralTimer::MIN, {this, &PanelWorldMapMain::TimerJob});
    UpdateInstanceBtn();
    CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &PanelWorldMapMain::UpdateInstanceBtn});
}

// The event and the timer service outlive the panel, so handlers left behind would call into a
// destroyed object. Each timer is removed by the same pair of object and function with which it
// was added.
void PanelWorldMapMain::OnDestroyed() {
    MarkedMenu::OnDestroyed();
    PanelTownList::OnTownListToggled.Remove(SetVisibleMainButtons);
    CentralTimer::instance().RemoveTimer({this, &PanelWorldMapMain::TimerJob});
    CentralTimer::instance().RemoveTimer({this, &PanelWorldMapMain::UpdateInstanceBtn});
}

// ---- Marks

static bool HasNewBattles() {
    // The raid counts are added only while raids are switched on; the storybook and world boss
    // counts matter regardless of that option.
    return Mine().storybooks->NewCount() > 0 || Worldboss::WorldBossUtil::CheckBadgeCount() > 0 ||
           (UserOptions::instance().raidEnable &&
            RaidManager::CheckBadgeCount() + RaidAchievementPopup::CountWaiting() > 0);
}

// Whether a button bears a mark, also one that it has set by itself.
static bool IsAnyMarked(const engine::Object& buttons) {
    // Searches depth first and skips an inactive child with everything below it, so an active
    // "newtag" under a hidden Btn_Guild doesn't count. The state of the object passed in isn't
    // looked at. This lets the search work in the hall, where the groups themselves are switched
    // off but their buttons keep their own state.
    for (int i = 0; i < buttons.childCount(); ++i) {
        const engine::Object& each = *buttons.Child(i);
        if (each.IsActiveSelf() && (each.name() == "newtag" || IsAnyMarked(each))) return true;
    }
    return false;
}

// Each row pairs a button's path below this panel with the condition for its mark. To mark another
// button, add a row; its object needs a child called "newtag".
void PanelWorldMapMain::ShowAlarms() const {
    const std::pair<const char*, bool> marks[] = {
        {"Main_Btn/Btn_Battle", HasNewBattles()},
        {"Main_Btn/Btn_Shop", IsMarkedShop()},
        {"Main_Btn/Btn_Management", Util::CheckManagementBtnAlarm()},
        {"Main_Btn/Btn_Guild", GuildPanelMain::CountApplicants() > 0},
        {"Left_Btn/Btn_Popularity", Mine().towns->GetPopularityRewardReceivableCount() > 0},
        {"Left_Btn/Btn_History", PanelHistory::HasNewHistory()},
        {"Left_Btn/Btn_Event", m_hasEventReward},
        {"Right_Btn/Btn_DailyGift", PanelAttendance::HasMilestone()}};
    // A button that this scene lacks is skipped, so one table serves all layouts.
    for (const auto& [button, isMarked] : marks)
        if (const engine::Object* const found = object().Find(button))
            Util::SetObjectVisible(found->Find("newtag"), isMarked);
    Util::SetObjectVisible(object().Find("Main_Btn/Btn_Shop/Limit"), ShopEvents::HasNews());
    // In the hall all buttons are hidden, and the way to the map is marked in their place.
    const WorldMapController* const map = WorldMapController::instance();
    // Must follow the loop, because IsAnyMarked reads the marks just set there. It also finds the
    // mark on Btn_Instance, which UpdateInstanceBtn sets and the table doesn't list.
    Util::SetObjectVisible(
        object().Find("Btn_SwitchLobbyAndMap/newtag"),
        map && map->isLobbyOn() &&
            (IsAnyMarked(*m_mainButtons) || IsAnyMarked(*m_leftButtons) || IsAnyMarked(*m_rightButtons)));
}

// The flag is stored because ShowAlarms can't work it out by itself. It holds until the next call
// or until CheckEvents gets a usable answer.
void PanelWorldMapMain::MarkEvents(bool hasReward) {
    if (ms_self) ms_self->m_hasEventReward = hasReward;
    UpdateAlarms();
}
void PanelWorldMapMain::CheckInstanceButtonLimitTag() {
    if (!ms_self) return;
    if (auto* const button = ms_self->object().GetInChildren<InstanceButton>(true)) button->CheckLimitTag();
}

// The button shows how long the heroes on an expedition still take to clear their instance.
void PanelWorldMapMain::UpdateInstanceBtn() {
    const engine::Object* const button = m_rightButtons->Find("Btn_Instance");
    // With expeditions switched off, both the label and the mark of the button are left untouched.
    if (!button || !UserOptions::instance().instanceExpeditionEnabled) return;
    const UserInstanceExpedition& expedition = *Mine().instanceExpedition;
    const ExpeditionStateType state = expedition.GetExpeditionStateType();
    Util::SetObjectVisible(button->Find("newtag"), state == ExpeditionStateType::CompleteNotReward);
    // The clock shows whole seconds, so one is added to keep it from reading zero while time is
    // left: 0.4 s becomes 1.4 s and shows 00:00:01, and 59.4 s shows 00:01:00.
    const TimeSpan left = expedition.GetExpeditionRemainTime() + TimeSpan::FromSeconds(1);
    // In every state but a running expedition the button bears its plain name again, so the
    // countdown disappears at the first tick after the end.
    Util::SetUILabel(button->Find("Name"),
                     state == ExpeditionStateType::Expedition
                         ? LocalizedText("{0:00}:{1:00}:{2:00}", left.hours(), left.minutes(), left.seconds())
                         : LocalizedText("사건"));
}

// ---- Regular requests to the server

void PanelWorldMapMain::TimerJob() {
    // Stands before the check below, so guild members' raid data is requested even while this
    // panel is hidden.
    if (GuildManager::isGuildMember())
        RaidManager::instance().StartRoutine(RaidManager::instance().RequestGetRaidAwakenInfos());
    // A hidden panel sends none of the requests below; its marks catch up at the first tick after
    // it is shown again.
    if (!object().IsActive()) return;
    HttpRequest& host = HttpRequest::instance();  // other screens may hide this one before the answers come
    // Applicants are requested only for players who may accept them.
    if (GuildPermission::HasPermission(GuildPermission::AcceptJoin)) host.StartRoutine(CheckApplicants());
    host.StartRoutine(CheckEvents());
    host.StartRoutine(CheckWorldBoss());
}
engine::Routine PanelWorldMapMain::CheckWorldBoss() {
    co_await BossTrial().RequestWorldBossInfo(false);
    UpdateAlarms();
}
engine::Routine PanelWorldMapMain::CheckApplicants() {
    co_await GuildManager::RequestApplicants(false);
    UpdateAlarms();
}
engine::Routine PanelWorldMapMain::CheckEvents() {
    const Reply reply = co_await HttpRequest::SendAndWait("/customEvent/getAvailableEvent", {},
                                                          {.showNetworkIndicator = false});
    const JsonObject packet = reply.packet();
    auto* const icon = object().GetInChildren<CustomEventIcon>(true);
    // A failed request leaves the icon, the shop's events and m_hasEventReward as they were, so
    // the marks don't flicker when the network drops.
    if (!reply.success()) co_return;
    // The shop's part is read and shown first, since it needs neither the icon nor the
    // "eventIngames" list, without which the function ends below.
    ShopEvents::Deserialize(packet);
    UpdateAlarms();
    if (!packet.Find("eventIngames") || !icon) co_return;
    const auto events = packet.Get("eventIngames", std::vector<CustomEventIngame>());
    const bool areOn = std::ranges::any_of(events, &CustomEventIngame::IsActivated);
    icon->ToggleIconActive(areOn);
    // HasReward is awaited only if at least one event is on. With none on, the flag becomes false
    // without another request.
    m_hasEventReward = areOn && co_await PanelCustomEvents::HasReward();
    // The second update is needed because the flag was still the old one at the first.
    UpdateAlarms();
}

// The reward is asked for once a day; days begin by the game's time zone.
void PanelWorldMapMain::RequestEventRankReward() const {
    engine::Preferences& kept = engine::Stored();
    // The key contains the player's uid, so several accounts on one device each have their own
    // record of the last day.
    const std::string key = Format("EVENT_RANK_REWARD_{0}", Mine().info->uid);
    // Both sides are compared as text of year, month and day, so the time of day plays no part.
    // The server's clock is used, so changing the device's clock doesn't start a new day.
    const std::string today = Util::GetGMTTime(ServerTime::Now()).ToString("yyyyMMdd");
    if (kept.GetText(key) == today) return;
    HttpRequest::Send("/customEvent/giveEventRankReward", {}, {}, {.showNetworkIndicator = false});
    kept.SetText(key, today);
    kept.Flush();
}

// ---- Buttons

static void ShowMenu(std::string_view page) {
    // The popup of an area belongs to the map, so it is closed before a menu page covers it.
    PanelAreaInfo::ClosePopup();
    Navigator::Show(page);
}
void PanelWorldMapMain::ClickShop() { ShowMenu("상점"); }
void PanelWorldMapMain::ClickManagement() { ShowMenu("관리"); }
void PanelWorldMapMain::ClickBattle() { ShowMenu("전투"); }

void PanelWorldMapMain::ClickHistory() {
    PanelAreaInfo::ClosePopup();
    PanelHistory::Show();
}
// Despite its name this toggles: a second tap closes the list. The list comes from the shared UI
// components, and without it the tap does nothing.
void PanelWorldMapMain::ShowTownList() {
    engine::Object* const found = UIComponents::instance().Item("TownList");
    if (auto* const list = found ? found->Get<PanelTownList>() : nullptr)
        list->TogglePanel(!found->IsActiveSelf());
}
void PanelWorldMapMain::RestoreTownList() {
    const WorldMapController* const map = WorldMapController::instance();
    engine::Object* const found = UIComponents::instance().Item("TownList");
    // The list is reopened only over the map. In the hall the remembered state is left alone, so
    // it can still be used on a later call.
    if (found && WorldMapControlFlow::instance().isOpenTownList && !(map && map->isLobbyOn()))
        found->Get<PanelTownList>()->ShowPanel();
}
void PanelWorldMapMain::ClickSwitchMode() {
    PanelAreaInfo::ClosePopup();
    if (WorldMapController* const map = WorldMapController::instance()) map->SwitchMode();
}
void PanelWorldMapMain::ClickPopularity() {
    PanelAreaInfo::ClosePopup();
    PanelPopupPopularityNation::Show();
}
void PanelWorldMapMain::ClickGuild() {
    PanelAreaInfo::ClosePopup();
    ShowGuild();
}
// Opens the guild without closing the area popup; ClickGuild does that before it calls this.
void PanelWorldMapMain::ShowGuild() {
    if (ms_self) ms_self->StartRoutine(ms_self->OpenGuild());
}
static void EnterGuild() {
    if (WorldMapController* const map = WorldMapController::instance()) map->ShowGuildMain(true, false);
}
// A player without a guild can found or join one. The server is asked first, as a guild may have taken the
// player in meanwhile.
engine::Routine PanelWorldMapMain::OpenGuild() {
    // Known members go in at once, without a request.
    if (GuildManager::isGuildMember()) {
        EnterGuild();
        co_return;
    }
    // Added just before the request and removed right after it, so that a "not in guild" answer is
    // taken as handled here but is still reported for other guild requests.
    GuildManager::OnGuildError.Add({this, &PanelWorldMapMain::OnErrorUpdateMyGuild});
    const Reply reply = co_await GuildManager::RequestMyGuild();
    GuildManager::OnGuildError.Remove({this, &PanelWorldMapMain::OnErrorUpdateMyGuild});
    // Any error but notInGuild ends the attempt; having no guild is an expected answer and leads
    // on to the popup.
    if (!reply.success() && reply.errorType() != GuildManager::notInGuild) co_return;
    // The server says that there is no guild, so the player's own data is requested again before
    // membership is checked below.
    if (!reply.success()) co_await GuildManager::RequestMe();
    // Membership is read anew, since the answers above may have changed it: a player taken in
    // meanwhile enters the guild instead of being offered to found one.
    if (GuildManager::isGuildMember())
        EnterGuild();
    else
        GuildPopupCreateJoin::Show();
}
// Other errors keep isHandled as it came, so their usual treatment goes on.
void PanelWorldMapMain::OnErrorUpdateMyGuild(const std::string& error, bool& isHandled) {
    if (error == GuildManager::notInGuild) isHandled = true;
}
void PanelWorldMapMain::ClickTreasureCraft() {
    PanelAreaInfo::ClosePopup();
    PanelTreasureCraft::Show();
}
void PanelWorldMapMain::ClickDailyGift() { PanelAttendance::ShowByUser(); }
