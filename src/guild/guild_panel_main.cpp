/*
 * Runs the guild's hall, the screen from which the other guild screens are reached. One instance
 * is kept in ms_self and shown or hidden again. Its handlers on MyGuildData and GuildManager keep
 * the labels, badges and marks current, while each Show starts the routine Open, which refreshes
 * the guild and then brings up what the player should notice: a new level, a possible succession,
 * the result of a guild war season. Leaving through ClosePanel also tells the world map, whereas
 * Hide only takes the hall off the screen.
 */
#include "guild/guild_panel_main.h"

#include "commerce/store/panel_store.h"
#include "core/client_const.h"
#include "core/looks/bgm_player.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/level_util.h"
#include "data/tables/guilds.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/text.h"
#include "engine/widgets/progress_bar.h"
#include "guild/board/panel_guild_board_list.h"
#include "guild/guild_management.h"
#include "guild/guild_manager.h"
#include "guild/guild_panel_information.h"
#include "guild/guild_permission.h"
#include "guild/guild_texts.h"
#include "guild/guild_ui_mark_name.h"
#include "guild/missions/guild_popup_mission.h"
#include "guild/presents/guild_panel_present.h"
#include "guild/presents/popup_get_guild_reward.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guildwar/lobby/season.h"
#include "guildwar/lobby/ui_guild_war_result.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "social/ranking/panel_ranking.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "world/map/world_map_controller.h"
#include "world/menu/navigator.h"

COMPONENT(GuildPanelMain)
COMPONENT(GuildMainController)

static const Guild* RowOf(int level) {
    // Row 0 belongs to level 1. Levels outside the table get the nearest row: with 30 rows, level
    // 0 gives the first and level 31 the last. Null comes back only for an empty table.
    const auto& levels = Rows<Guild>();
    return levels.empty() ? nullptr : &levels.begin()[std::clamp(level - 1, 0, levels.size() - 1)];
}

void GuildPanelMain::Describe(engine::ComponentClass& type) {
    type.Operation("ClosePanel", &GuildPanelMain::ClosePanel);
    type.Operation("OnSettingClicked", &GuildPanelMain::OnSettingClicked);
    type.Operation("OnInfoClicked", &GuildPanelMain::OnInfoClicked);
    type.Operation("OnMissionClicked", &GuildPanelMain::OnMissionClicked);
    type.Operation("OnShopClicked", &GuildPanelMain::OnShopClicked);
    type.Operation("OnStorageClicked", &GuildPanelMain::OnStorageClicked);
    type.Operation("OnRankingClicked", &GuildPanelMain::OnRankingClicked);
    type.Operation("OnBattleClicked", &GuildPanelMain::OnBattleClicked);
    type.Operation("OnGuildBoardClicked", &GuildPanelMain::OnGuildBoardClicked);
    type.Operation("OnRewardsClicked", &GuildPanelMain::OnRewardsClicked);
    type.Operation("OnSuccessionClicked", &GuildPanelMain::OnSuccessionClicked);
    type.Operation("CloseLevelUp", &GuildPanelMain::CloseLevelUp);
}

// ---- Opening and closing

void GuildPanelMain::Show() {
    // Creates the hall only if there is none yet, so a later Show finds the state of the former
    // one, such as m_isFresh.
    if (!ms_self) ms_self = Util::InstantiateOnUIRoot<GuildPanelMain>(PrefabsLib::panelGuildMain());
    if (!ms_self) return;
    ms_self->ShowPanel();
    // Hide switches the object off, so it is switched on again before its routine starts.
    ms_self->object().SetActive(true);
    ms_self->StartRoutine(ms_self->Open());
}
void GuildPanelMain::Hide() {
    if (!isVisible()) return;
    // The class name is needed: a plain ClosePanel() would call the one below, which calls Hide
    // again.
    ms_self->PanelSelfRegister2UIComponentsBehaviour::ClosePanel();
    ms_self->object().SetActive(false);
}
void GuildPanelMain::ClosePanel() {
    if (!isVisible()) return;
    // The next Show plays the opening again. Hide alone leaves the flag, so coming back from the
    // board goes straight to the hall.
    m_isFresh = true;
    Hide();
    if (WorldMapController* const map = WorldMapController::instance()) map->ShowGuildMain(false, true);
}

// Called with true to attach the handlers and with false to detach them. When detaching, a data
// set that is already gone is left alone and not asked for its instance.
void GuildPanelMain::OnAwake(bool awake) {
    PanelSelfRegister2UIComponentsBehaviour::OnAwake(awake);
    if (!awake && !GuildDataSet::HasInstance()) return;
    MyGuildData& guild = MyGuildData::instance();
    // One list serves both directions, so each handler that is added is also removed. Removing
    // works with a newly built handler because it is equal to the one added.
    const auto follow = [awake](auto& event, auto handler) {
        if (awake)
            event.Add(std::move(handler));
        else
            event.Remove(handler);
    };
    using Handler = engine::Event<>::Handler;
    follow(guild.deserializeCallback, Handler(this, &GuildPanelMain::OnUpdateMyGuild));
    follow(guild.members.deserializeCallback, Handler(this, &GuildPanelMain::OnMemberListChange));
    follow(guild.deserializeMeCallback, Handler(this, &GuildPanelMain::OnUpdateMe));
    follow(guild.applicants.deserializeCallback, Handler(this, &GuildPanelMain::OnApplicantListChange));
    follow(GuildManager::OnGuildError,
           engine::Event<const std::string&, bool&>::Handler(this, &GuildPanelMain::OnGuildError));
    if (!awake) return;
    // The events only report later changes, so the hall is filled once by hand with what is
    // already known.
    OnUpdateMyGuild();
    OnMemberListChange();
    OnUpdateMe();
}

// Runs at each Show, one step after another. The steps after the refresh need a guild and the
// player's own entry in it, so the routine ends early if the request fails or the player is in no
// guild.
engine::Routine GuildPanelMain::Open() {
    Util::SetObjectVisible(object().Find("Menu/Board"), UserOptions::instance().guildBoardEnabled);
    const UserOptions& options = UserOptions::instance();
    Util::SetButtonEnable(object().Find("Menu/Battle"), options.raidEnable || options.guildSiegeWarEnable);
    // Only officers who may accept players need the list; OnApplicantListChange shows its size
    // when it arrives.
    if (GuildPermission::HasPermission(GuildPermission::AcceptJoin)) GuildManager::RequestApplicants();
    // Reads the flag and clears it in one step, so the opening plays once for each time the hall
    // is entered anew.
    if (std::exchange(m_isFresh, false)) {
        Util::SetObjectVisible(object().Find("Opening"), true);
        co_await engine::Seconds(1.4f);
        Util::SetObjectVisible(object().Find("Opening"), false);
    }
    const Reply reply = co_await GuildManager::RequestMyGuild(false);  // the hall already shows what is known
    if (!reply.success() || !GuildManager::isGuildMember()) co_return;
    // An empty name of the player's own entry is the sign that the members' details are still to
    // be loaded. The routine doesn't wait for them.
    if (GuildManager::myInfo()->name.empty()) GuildManager::GetGuildMembersDetail(GuildManager::myGuildId());
    const std::string key = GuildManager::SeenLevelKey();
    engine::Preferences& stored = engine::Stored();
    // A stored 0 means no level has been seen yet. Entering a guild of level 7 for the first time
    // therefore announces nothing, and going from 5 to 6 does. The step from 1 to 2 isn't
    // announced either, as the old level must be at least 2.
    const int before = stored.GetInt(key, 0), now = GuildManager::myGuild().level;
    // Stored before the announcement, so the same level isn't announced at the next visit.
    stored.SetInt(key, now);
    if (before >= 2 && before < now) ShowLevelUp(before);
    GuildManagement::OfferSuccession();
    if (options.guildSiegeWarEnable) co_await SiegeWar().GetSchedule(false);
    co_await CheckGuildWarSeason();
}

// Compares the table rows of the level last seen and the present one, which may be several levels
// apart.
void GuildPanelMain::ShowLevelUp(int before) {
    const GuildInfo& guild = GuildManager::myGuild();
    const Guild *const old = RowOf(before), *const now = RowOf(guild.level);
    engine::Object* const show = object().Find("LevelUp");
    // Testing one row is enough: RowOf gives null only for an empty table, and then for both.
    if (!show || !now) return;
    // Takes the column as a pointer to a member, so one function serves each value. A maximum
    // going from 30 to 35 reads "30 > 35" with the new number coloured; an unchanged one reads
    // just "30".
    const auto tell = [&](const char* label, int Guild::*value) {
        if (old->*value == now->*value)
            Util::SetUILabel(show->Find(label), std::to_string(now->*value));
        else
            Util::SetUILabel(show->Find(label), {"{0} > [FFCD00FF]{1}[-]", old->*value, now->*value});
    };
    Util::ShowGuildMark(show->Find("GuildMarkBig/Mark"), guild.markTextureIndex(), guild.guildwarRank(),
                        true);
    Util::SetUILabel(show->Find("Level"), std::to_string(guild.level));
    tell("Member", &Guild::maxUser);
    tell("Shop", &Guild::guildShopGrade);
    show->SetActive(true);
}
void GuildPanelMain::CloseLevelUp() { Util::SetObjectVisible(object().Find("LevelUp"), false); }

// Shows the result of the guild war's last season, once.
engine::Routine GuildPanelMain::CheckGuildWarSeason() {
    // Runs without the network indicator, since the player can already use the hall meanwhile.
    const Reply reply = co_await HttpRequest::SendAndWait("/guildWar/getCurrentSeasonKey", {},
                                                          {.showNetworkIndicator = false});
    if (!reply.success()) co_return;
    GuildWarSeason season;
    season.Read(reply.packet().Object("guild_war"));
    engine::Preferences& stored = engine::Stored();
    // The key contains the player's id, so accounts that share a device each see the result.
    const std::string key = "GuildWarSeasonKey_" + std::to_string(Mine().info->uid);
    const int now = season.GetCurrentSeasonKey(ServerTime::Now());
    // Ends when there are no seasons or when this season's key is already stored.
    if (season.schedules.empty() || stored.GetInt(key) == now) co_return;
    // Joining at the very start of the season counts as too late as well. The key is stored all
    // the same, so the next visit ends at the test above. If the season isn't found among the
    // schedules, the result is shown.
    const GuildWarSchedule* const current = season.schedules.Find(now);
    // The player joined after that season.
    if (current && GuildManager::myInfo()->joinDate >= current->seasonStart)
        co_return stored.SetInt(key, now);
    // The key is stored only when the result screen calls back, so a result that was cut short
    // comes up again. The callback holds copies, because this routine has ended by then.
    UIGuildWarResult::Show([key, now] { engine::Stored().SetInt(key, now); });
}

// ---- Display

void GuildPanelMain::OnUpdateMyGuild() {
    const GuildInfo& guild = GuildManager::myGuild();
    const std::string name = text::AsWritten(guild.name);
    for (const char* const mark : {"GuildMarkBig/Mark", "Opening/GuildMarkBig/Mark"})
        Util::ShowGuildMark(object().Find(mark), guild.markTextureIndex(), guild.guildwarRank(), true);
    for (const char* const label : {"Name", "Opening/Name"})
        Util::SetUILabel(object().Find(label), {"{0}", name});
    Util::SetUILabel(object().Find("Level"), {"LV.{0}", guild.level});
    // The guild's experience is a running total, so the sum for the present level is taken off.
    // With a total of 1500, a sum of 1200 and 500 needed, the label reads 300/500 and the bar
    // stands at 0.6.
    const int gained = guild.exp - LevelUtil::GetGuildExpSum(guild.level);
    // A negative need becomes 0, which stands for the highest level: the label then reads Max and
    // the bar is full, without a division by 0.
    const int needed = std::max(LevelUtil::GetGuildNeedExp(guild.level), 0);
    Util::SetUILabel(object().Find("Exp/Label"),
                     needed == 0 ? LocalizedText("Max") : LocalizedText("{0}/{1}", gained, needed));
    if (auto* const bar = object().GetInChildren<engine::ProgressBar>(true))
        bar->SetValue(needed == 0 ? 1 : static_cast<float>(gained) / static_cast<float>(needed));
    Util::SetUILabel(object().Find("Notice/List/Scroll View/Text"),
                     guild.motd.empty() ? LocalizedText("아직 공지가 없습니다.")
                                        : LocalizedText("{0}", text::AsWritten(guild.motd)));
    // The picture of the hall and the limit of members depend on the level, so they change
    // together with it.
    if (const Guild* const row = RowOf(guild.level)) {
        Util::SetUITexture(object().Find("Hall"), SpritesLib::GetGuildLobbyBg(row->bgTexture));
        Util::SetUILabel(object().Find("Members/Value"), {"{0} / {1}", guild.userNum, row->maxUser});
    }
}

// The player's own entry may be missing, in which case the name is left empty. Whether the player
// can take over command depends on the members, so that button is updated here too.
void GuildPanelMain::OnMemberListChange() {
    const GuildMember* const me = GuildManager::myInfo();
    Util::SetUILabel(object().Find("Me/Name"), {"{0}", me ? text::AsWritten(me->name) : ""});
    Util::SetObjectVisible(object().Find("Succession"), MyGuildData::instance().canSucceedToMaster());
}

// Closes the hall as soon as the player's entry is gone or no longer that of a member. OnAwake
// calls this as well, so the test also applies to the first filling.
void GuildPanelMain::OnUpdateMe() {
    const GuildMember* const me = GuildManager::myInfo();
    if (!me || !me->isGuildMember()) return ClosePanel();
    OnMemberListChange();
    Util::SetUILabel(object().Find("Me/Job"), Util::GetGuildJobDesc(me->guildJob));
    Util::SetUILabel(object().Find("Contribution/Value"), Util::Commify(me->totalContribution));
    OnApplicantListChange();  // a new office may allow the player to see applicants, or no longer
}

// Without the permission the count is 0 even if applicants are still held from an earlier office,
// which hides the badge.
int GuildPanelMain::CountApplicants() {
    return GuildPermission::HasPermission(GuildPermission::AcceptJoin)
               ? MyGuildData::instance().applicants.size()
               : 0;
}
void GuildPanelMain::OnApplicantListChange() {
    const int count = CountApplicants();
    Util::SetObjectVisible(object().Find("Menu/Info/Badge"), count > 0);
    Util::SetUILabel(object().Find("Menu/Info/Badge/Label"), std::to_string(count));
}

// The same rule as in the information window: only the loss of the guild closes the hall, and the
// error isn't marked as handled.
void GuildPanelMain::OnGuildError(const std::string& errorType, bool& /*isHandled*/) {
    if (errorType == "guild_err_not_in_guild") ClosePanel();
}

// ---- Ways to other screens

void GuildPanelMain::OnSettingClicked() { GuildManagement::ShowMenu(); }
void GuildPanelMain::OnInfoClicked() { GuildPanelInformation::Show(); }
void GuildPanelMain::OnMissionClicked() { GuildPopupMission::Show(); }
void GuildPanelMain::OnShopClicked() { PanelStore::Show(EnumData::ShopMode::GUILD); }
void GuildPanelMain::OnStorageClicked() { GuildPanelPresent::Show(); }
void GuildPanelMain::OnRankingClicked() {
    constexpr int guildWar = ClientConst::GuildWarWarPointRankingID;
    PanelRanking::Show(guildWar);
}
void GuildPanelMain::OnBattleClicked() { WorldMapMenu::Navigator::ShowGuildNavigator("연합 전투"); }
void GuildPanelMain::OnRewardsClicked() { PopupGetGuildReward::Toggle(); }
void GuildPanelMain::OnGuildBoardClicked() {
    // Hide and not ClosePanel: the world map isn't told that the player leaves the guild, and the
    // opening isn't played on the way back.
    Hide();
    PanelGuildBoardList::Show(false);
}

// Succession is a routine with waits of its own, so it is started on this component and the click
// returns at once.
void GuildPanelMain::OnSuccessionClicked() { StartRoutine(GuildManagement::Succeed()); }

// Starting this component is enough to enter the hall; the music is started here and not in Show,
// so reopening the hall from elsewhere doesn't start the track again.
void GuildMainController::OnStarted() {
    GuildPanelMain::Show();
    BGMPlayer::instance().Play(ResourceManager::instance().LoadResource<engine::AudioClip>("BGM/Track16"),
                               true);
}
