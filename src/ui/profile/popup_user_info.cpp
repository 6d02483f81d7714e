/*
 * Shows a nation's profile in a single popup, s_open, which is reused while it is open. Show
 * starts Load, which asks the server by id or by name; Fill then keeps the reply, draws the head,
 * hands the reply to each tab's content and opens the current tab. The head, the follower count
 * and the check for hidden tabs go on reading the kept reply, so it must be in place before they
 * run. A click on a tab passes through OnTabChanged and IsOpenTo before ShowTab draws the result.
 */
#include "ui/profile/popup_user_info.h"

#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/level_util.h"
#include "data/tables/units.h"
#include "engine/drawing/text.h"
#include "guild/guild_ui_mark_name.h"
#include "heroes/looks/popup_skin_item_info.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "player/user_options.h"
#include "pvp/competition/popup_competition_friendly_await.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "social/mail/panel_mail.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/profile/following.h"
#include "ui/profile/popup_privacy_setting.h"
#include "ui/profile/popup_visit.h"
#include "ui/profile/profile_tab.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/ui_dead_end_checker.h"

COMPONENT(PopupUserInfo)

namespace {

struct TabRow {
    const char* container;
    const char* openTo;  // the name of the player's choice who may see the tab
};
// The order is that of Tab's values and of the buttons in the tab strip: ShowTab uses one index
// for all three, and OnTabChanged turns a button's position back into a Tab. The first row has no
// choice, so that tab can't be hidden by its owner.
constexpr TabRow tabs[] = {{"BasicInfo", nullptr},
                           {"NationInfo", "open_nation_info"},
                           {"BattleInfo", "open_battlemap_info"},
                           {"CompetitionInfo", "open_competition_info"},
                           {"ArenaInfo", "open_arena_info"}};

bool IsMine(std::uint64_t uid) { return uid == Mine().info->uid; }

}  // namespace

void PopupUserInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnFavorite", &PopupUserInfo::OnFavorite);
    type.Operation("OnVisit", &PopupUserInfo::OnVisit);
    type.Operation("OnLetter", &PopupUserInfo::OnLetter);
    type.Operation("OnPrivacySetting", &PopupUserInfo::OnPrivacySetting);
    type.Operation("OnChangeFace", &PopupUserInfo::OnChangeFace);
    type.Operation("OnWatch", &PopupUserInfo::OnWatch);
    type.Operation("OnInviteButton", &PopupUserInfo::OnInvite);
}

// ---- Opening

void PopupUserInfo::Show(std::uint64_t uid, Tab tab, engine::Callback<void()> validCallback, Grade depth) {
    // Run by the request, because the popup may not exist until the reply is in.
    HttpRequest::instance().StartRoutine(
        Load({{"search_user_id", uid}, uid, tab, depth, std::move(validCallback)}));
}
void PopupUserInfo::Show(const std::string& nationName, engine::Callback<void()> validCallback) {
    // Only the name is known here; Load takes the uid from the reply.
    HttpRequest::instance().StartRoutine(
        Load({.whom = {"search_nation_name", nationName}, .validCallback = std::move(validCallback)}));
}
void PopupUserInfo::Close() {
    if (s_open) s_open->ClosePanel();
}
void PopupUserInfo::CheckReopen() {
    // Zero means that there is no profile to reopen; Fill sets it back to zero.
    if (s_reopened != 0) Show(s_reopened, Tab::RecentCompetition);
}

engine::Routine PopupUserInfo::Load(Search search) {
    const Reply profile = co_await HttpRequest::SendAndWait("/user/getUserDefaultInfo", {search.whom});
    // An id given by the caller wins over the reply's. If neither gives one, the uid is 0 and
    // counts as not found.
    const std::uint64_t uid =
        search.uid != 0 ? search.uid : profile.body().Object("user").Get("user_id", std::uint64_t{0});
    if (!profile.success() || uid == 0) {
        // Only an unknown nation is reported here; other failures end the routine without opening
        // or changing a popup.
        if (profile.errorType() == "Not exist user")
            PanelPopupCenterText::Show("찾을 수 없는 국가입니다.", 2);
        co_return;
    }
    const bool isNew = !s_open;
    if (isNew) s_open = Util::InstantiateOnUIRoot<PopupUserInfo>(PrefabsLib::popupUserInfo());
    if (!s_open) co_return;
    // A search that names no tab or depth leaves the popup's own values, so the next profile in an
    // open popup stays on the tab last viewed.
    s_open->m_tab = search.tab.value_or(s_open->m_tab);
    s_open->DepthGrade = search.depth.value_or(s_open->DepthGrade);
    if (isNew) s_open->ShowPanel();
    s_open->Fill(uid, profile);
    // Runs only once the profile is filled in; a failed search has returned before.
    search.validCallback();
}

void PopupUserInfo::OnStarted() {
    auto* const strip = Util::GetSpecificComponent<ZorvikTabButtons>(object().Find("TabButtons"));
    if (strip) strip->OnTabChanged.Add({this, &PopupUserInfo::OnTabChanged});
    // The popup closes itself when the match manager raises this callback, so OnWatch needn't
    // close it.
    Match().OnWatchMultiplayCallback.Add({this, &PopupUserInfo::ClosePanel});
}

void PopupUserInfo::Fill(std::uint64_t uid, const Reply& profile) {
    // Classic scenarios change the heroes' levels, while a profile shows them as they really are.
    SceneDataPipe& scene = TheBattle();
    // Both conditions are needed, as a classic scenario without a custom level has nothing to
    // lift. The flag is only ever set here, so filling a second profile into the open popup
    // doesn't lose the need to restore the mode.
    if (scene.isScenarioClassicMode() && scene.defaultUnitCustomLevel != 0) {
        scene.ResetScenarioClassicMode(false);
        m_hasLiftedClassic = true;
    }
    m_profile = profile;
    m_uid = uid;
    s_reopened = 0;  // an open profile needs no reopening
    // Must be read together with the fresh reply and before ShowHead: it tells whether the reply's
    // follower count already includes this player.
    m_wasFollowed = Following::IsFollowed(m_uid);
    ShowHead();
    for (const TabRow& tab : tabs)
        if (auto* const content = Util::GetSpecificComponent<ProfileTab>(object().Find(tab.container)))
            content->Init(m_uid, m_profile);
    ShowTab();
}

void PopupUserInfo::ClosePanelImpl() {
    // Restores the mode only if this popup lifted it; the exchange clears the flag, so a second
    // close does nothing.
    if (std::exchange(m_hasLiftedClassic, false)) TheBattle().SetScenarioClassicMode();
}

// ---- Head: name, face, followers

void PopupUserInfo::ShowHead() const {
    const engine::Object* const head = object().Find("Head");
    if (!head) return;
    const JsonObject user = m_profile.body().Object("user");
    if (auto* const guild = head->GetInChildren<GuildUIMarkName>(true)) guild->SetUserId(m_uid);
    if (auto* const name = Util::GetSpecificComponent<UILabelLocalized>(head->Find("Profile/Name"))) {
        // A nation without a name goes by its lord's name.
        const std::string written = user.Get("nation_name", "");
        const Unit* const lord = Rows<Unit>()[user.Get("king_unit", 0)];
        // A name is also taken as written when the lord is unknown, which leaves it empty but
        // avoids reading a missing row.
        const bool isNamed = !written.empty() || !lord;
        // A lord's name comes from the tables and is translated; a name chosen by a player must
        // stay as it is.
        name->SetTransalatable(!isNamed);
        name->SetContext(isNamed ? LocalizedText("{0}", text::AsWritten(written))
                                 : LocalizedText(lord->name));
    }
    Util::SetUILabel(head->Find("Profile/Rank"), {"LV {0}", LevelUtil::GetUserLevel(user.Get("exp", 0))});
    const int face = user.Get("face_unit_id", 0);
    // A face id of 0 means that none was chosen, and the lord's face is shown instead.
    Util::SetUITexture(head->Find("Profile/Face"),
                       SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                           face > 0 ? face : user.Get("king_unit", 0), user.Get("skinitem_id", 0)));
    Util::SetUILabel(head->Find("Recommend"), Util::Commify(user.Get("recommend_cnt", 0)));
    ShowFollowing();

    // Online means played within the last two minutes by the server's clock: at 12:00:00, a time
    // of 11:58:00 still counts and 11:57:59 doesn't. A missing time falls back to the smallest
    // date and counts as offline.
    const bool isOnline =
        user.Get("last_played", DateTime::MinValue) >= ServerTime::Now() - TimeSpan::FromMinutes(2);
    Util::SetUILabel(head->Find("Online/Label"), !isOnline ? "접속 안함"
                                                 : m_profile.body().Get("competition_matching", false)
                                                     ? "경쟁전 진행 중"
                                                     : "현재 접속 중");
    // Inviting and watching need both an online nation and the competition scene. When both are
    // lacking, the dimmed buttons name the first reason.
    const bool canMeet = isOnline && LoadedSceneCheckUtil::isCompetitionScene(), isMine = IsMine(m_uid);
    for (const char* const name : {"Buttons/BtnInvite", "Buttons/BtnWatch"})
        if (engine::Object* const button = head->Find(name))
            button->GetOrAdd<UIDeadEndChecker>()->SetDimmed(
                !canMeet, isOnline ? "경쟁전 로비에서 할 수 있습니다." : "지금 접속 중이 아닙니다.");
    Util::SetObjectVisible(head->Find("Buttons"), !isMine);
    const bool isPlayer = m_uid >= firstPlayerUid;
    Util::SetObjectVisible(head->Find("Buttons/BtnFavorite"), isPlayer);
    // Letters are addressed by nation name, so a nation without one can't get any, even if it
    // belongs to a player.
    Util::SetObjectVisible(head->Find("Buttons/BtnLetter"), isPlayer && !user.Get("nation_name", "").empty());
    Util::SetObjectVisible(head->Find("Online"), !isMine);
    Util::SetObjectVisible(head->Find("BtnPrivacySetting"), isMine);
    Util::SetObjectVisible(head->Find("BtnChangeFace"), isMine);
}

// The profile's number of followers is that from before the player's own change.
void PopupUserInfo::ShowFollowing() const {
    const bool isFollowed = Following::IsFollowed(m_uid);
    // With 120 followers in the reply and the nation not followed then, following it now shows
    // 121, and undoing that shows 120 again. If it was followed at loading, leaving it shows 119.
    const int change = (isFollowed ? 1 : 0) - (m_wasFollowed ? 1 : 0);
    const int followers = m_profile.body().Object("user").Get("follow_cnt", 0) + change;
    Util::SetUILabel(object().Find("Head/Favorite"), Util::Commify(followers));
    Util::SetObjectVisible(object().Find("Head/Buttons/BtnFavorite/Check/Ok"), isFollowed);
}

void PopupUserInfo::OnFavorite() {
    // Refused here, before any request is made.
    if (IsMine(m_uid)) return PanelPopupCenterText::Show("내 국가는 관심 국가로 등록할 수 없습니다.", 2);
    StartRoutine(ToggleFollowing());
}
engine::Routine PopupUserInfo::ToggleFollowing() {
    co_await Following::Toggle(m_uid, m_profile.body().Object("user").Get("nation_name", ""),
                               Following::ofProfile);
    // Only the count and the check mark are drawn again; the kept reply stays as loaded, and the
    // change is worked out against it.
    ShowFollowing();
}

void PopupUserInfo::OnVisit() {
    PopupVisit::Show({}, {this, [this] { ShowFollowing(); }}, DepthGrade);
}
void PopupUserInfo::OnLetter() {
    PanelMail::WriteTo(m_profile.body().Object("user").Get("nation_name", ""), DepthGrade);
}
void PopupUserInfo::OnPrivacySetting() { PopupPrivacySetting::Show(); }
void PopupUserInfo::OnChangeFace() {
    ClosePanel();  // it shows the old face
    PopupSkinItemInfo::ShowChanageLeaderFace();
}
void PopupUserInfo::OnWatch() {
    if (Match().isBusy())
        PanelPopupCenterText::Show("지금은 관전할 수 없습니다.", 1.6f, PanelPopupCenterText::Color::red);
    else
        Match().RequestWatch(m_uid);
}
void PopupUserInfo::OnInvite() { PopupCompetitionFriendlyAwait::InviteUser(m_uid, DepthGrade); }

// ---- Tabs

void PopupUserInfo::ShowTab() {
    auto* const strip = Util::GetSpecificComponent<ZorvikTabButtons>(object().Find("TabButtons"));
    for (int i = 0; i < static_cast<int>(std::size(tabs)); ++i) {
        engine::Object* const container = object().Find(tabs[i].container);
        auto* const content = Util::GetSpecificComponent<ProfileTab>(container);
        if (strip) Util::SetObjectVisible(strip->object().Child(i), content != nullptr);
        Util::SetObjectVisible(container, i == ToInt(m_tab));
        if (content && i == ToInt(m_tab)) content->Open();
    }
    if (strip) strip->SelectTab(ToInt(m_tab));
}

// Whether the player may open a tab; if its owner hides it, the player is told.
bool PopupUserInfo::IsOpenTo(Tab tab) const {
    // With the arena switched off in the options, the tab is refused without a message.
    if (tab == Tab::Arena && !UserOptions::instance().arenaEnabled) return false;
    const char* const choice = tabs[static_cast<std::size_t>(ToInt(tab))].openTo;
    const JsonObject choices = m_profile.body().Object("privacy_open_info");
    // Open if the tab has no choice, the profile is the player's own, the reply carries no choices
    // at all, or the choice isn't 0. When there are choices but this one is missing, it counts as
    // 0 and the tab stays closed.
    if (!choice || IsMine(m_uid) || choices.members().empty() || choices.Get(choice, 0) != 0) return true;
    PanelPopup1BtnConfirm::ShowPopup("알림", "정보 공개를 허용하지 않았습니다.", {.depthGrade = DepthGrade});
    return false;
}

void PopupUserInfo::OnTabChanged(ZorvikButton& button) {
    const Tab tab{button.object().siblingIndex()};
    // Also ends the matter if selecting the tab in ShowTab reports the current one again, as m_tab
    // is already set by then.
    if (tab == m_tab) return;
    if (IsOpenTo(tab)) m_tab = tab;
    // Called after a refusal, too: m_tab is unchanged then, and the strip goes back from the
    // clicked button to the tab that is really shown.
    ShowTab();
}
