/*
 * Logs the player in by one of three ways, which meet in SendLoginRequest. Each click handler sets
 * m_waiting and starts a routine that gets credentials and has the game server check them; the id
 * that comes of it is put in m_authid, which the common request then sends. OnLogin passes the
 * reply to OnAccepted, which fills the player's data and starts the game's flow, or to OnRefused,
 * which tells the reason. End releases m_waiting and the buttons, so it has to run before another
 * attempt can begin.
 */
#include "startup/login_ui.h"

#include "battle/record/battle_save.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "core/build.h"
#include "core/client_const.h"
#include "core/client_const_parser.h"
#include "core/looks/bgm_player.h"
#include "core/looks/sounds_lib.h"
#include "core/resource_manager.h"
#include "core/restart.h"
#include "core/texts/localization.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/button.h"
#include "net/login_steps.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "net/regional_platform.h"
#include "net/server_setting.h"
#include "patch/patch_processor.h"
#include "patch/patcher_util.h"
#include "player/goods/user_subscriptions.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_ban_contents.h"
#include "player/user_options.h"
#include "startup/command_line_reader.h"
#include "startup/game_flow_controller.h"
#include "startup/heart_beats.h"
#include "ui/application_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"

using PluginManager::AccountResult;
using Grade = DepthManager::Grade;

COMPONENT(LoginUI)

namespace {

// Empty when the argument is missing, which the functions below take for a start without a
// launcher.
std::string Launcher() { return CommandLineReader::GetLauncherArg("--ztapp").value_or(""); }
bool IsSteam() { return Launcher() == "ztsteam"; }
bool HasLauncher() { return IsSteam() || Launcher() == "ztl"; }
// An empty name makes OnEnabled show the plain version text. Another launcher is named "Unknown"
// here, yet HasLauncher() is false for it.
std::string_view GetLauncherName() {
    return Launcher().empty() ? "" : IsSteam() ? "Steam" : Launcher() == "ztl" ? "Arena" : "Unknown";
}

std::string_view GetOsPlatform() {
    if (Util::GetPlatformType() != EnumData::PlatformType::Standalone) return "Mobile";
    // On the desktop, whatever isn't Steam counts as Arena, a start without a launcher included.
    return IsSteam() ? "Steam" : "Arena";
}

// Requests the player's data that the login's reply doesn't contain.
engine::Routine RequestRest() {
    const RequestOptions hidden = {.showNetworkIndicator = false};
    constexpr int combatPowerRanking = 7300006;
    const int combatPower = Mine().units->totalCombatPower();
    // The requests go out one after another, and this one's reply isn't looked at: a failed
    // ranking update doesn't stop the rest.
    co_await HttpRequest::SendAndWait("/ranking/updateRankPoint",
                                      {{"rankId", combatPowerRanking}, {"point", combatPower}}, hidden);
    // A reply that can't be read doesn't keep the others from being asked for.
    const Reply subscriptions = co_await HttpRequest::SendAndWait("/cashshop/getSubscriptions", {}, hidden);
    engine::Guard("subscriptions", [&] { Mine().subScriptions->Deserialize(subscriptions.body()); });
    const Reply bans = co_await HttpRequest::SendAndWait("/bancontents/getContentsList", {}, hidden);
    engine::Guard("bans", [&] { Mine().banContents->Deserialize(bans.body()); });
    const Reply constants = co_await HttpRequest::SendAndWait("/option/getConstData", {}, hidden);
    engine::Guard("constants", [&] { ClientConstParser::Deserialize(constants.body()); });
}

}  // namespace

// The first member is the click handler itself, not the routine behind it, so a retry from the
// popup passes the same m_waiting check as a tap.
constexpr LoginUI::Road LoginUI::publisher = {
    &LoginUI::ClickBRXLoginRequest, "인증 정보가 유효하지 않거나 인증에 실패하였습니다.", "인증 실패"};
constexpr LoginUI::Road LoginUI::launcher = {&LoginUI::ClickZtArenaLoginRequest,
                                             "아레나 인증 정보가 유효하지 않거나 인증에 실패하였습니다.",
                                             "아레나 인증 실패"};

void LoginUI::Describe(engine::ComponentClass& type) {
    type.Field("m_LoginLog", &LoginUI::m_LoginLog);
    type.Field("m_version", &LoginUI::m_version);
    type.Field("m_login", &LoginUI::m_login);
    type.Field("m_launcher", &LoginUI::m_launcher);
    type.Field("m_region", &LoginUI::m_region);
    type.Field("m_logout", &LoginUI::m_logout);
    type.Operation("ClickBRXLoginRequest", &LoginUI::ClickBRXLoginRequest);
    type.Operation("ClickBRXLogoutRequest", &LoginUI::ClickBRXLogoutRequest);
    type.Operation("ClickZtArenaLoginRequest", &LoginUI::ClickZtArenaLoginRequest);
    type.Operation("ClickVQRLoginRequest", &LoginUI::ClickVQRLoginRequest);
}

void LoginUI::OnEnabled() {
    // TryAutoLogin judges by this stored id whether the player was logged in before.
    m_authid = engine::Stored().GetText(ClientConst::STORED_UID_KEY);
    if (!m_version) return;
    const std::string& server = ServerSetting::instance().NAME;
    if (const auto launcher = GetLauncherName(); !launcher.empty())
        m_version->SetContext({"{0} : {1} {2}", launcher, CurrentBundleVersion::version, server});
    else
        m_version->SetContext({"Version : {0} {1}", CurrentBundleVersion::version, server});
}

void LoginUI::OnStarted() {
    // Clears what an earlier login left behind. BRXCode matters most: OnAccepted takes a code that
    // isn't empty for a login with the publisher's account, whichever way the player really came.
    HttpRequest::instance().ExpireSession();
    PluginManager::BRXCode.clear();
    PluginManager::ZtArenaToken.clear();
    UserOptions::instance().Load();
    BGMPlayer::instance().Play(SoundsLib::GetAudioClip("BGM/Track22"), true);
    // Outside China, a device without the store gets no further: the return keeps the flow below
    // from starting, and the popup's button quits.
    if (Util::GetCountryCode() != EnumData::CountryCode::CHN && !Platform::instance().HasStore()) {
        PanelPopup1BtnConfirm::ShowUrgentPopup(
            "플레이 불가", "Zorvik을 플레이 하려면 GooglePlayStore가 설치되어 있어야 합니다.",
            Util::QuitApplication);
        return;
    }
    GameFlowController::instance().DoLogic(GameFlow::NodeType::GFShowCI);
}

void LoginUI::ShowButtons() {
    Util::SetObjectVisible(m_login, true);
    // The second button is the launcher's account for players whom the launcher has started, else the
    // region's.
    Util::SetObjectVisible(HasLauncher() ? m_launcher : m_region, true);
    // The login type is read when the buttons are shown, so this one doesn't follow a later change
    // by itself.
    if (m_logout) m_logout->SetActive(Platform::instance().GetLoginType() != QBLoginType::none);
}

void LoginUI::TryAutoLogin() {
    // "0" is a stored id too, but it marks a player who has logged out, so a check for an empty
    // text isn't enough.
    const bool hasLoggedOut = m_authid == "0";
    // The automatic login takes the publisher's way, whatever way was used last.
    if (UserOptions::instance().autoLogin() && !m_authid.empty() && !hasLoggedOut) ClickBRXLoginRequest();
}

// ---- With the publisher's account

void LoginUI::ClickBRXLoginRequest() {
    // The flag is set before the routine starts, so a second tap, or a tap during an automatic
    // login, returns here and no two logins run side by side.
    if (m_waiting) return;
    SetWaiting(true);
    StartRoutine(LoginWithAccount());
}

void LoginUI::ClickBRXLogoutRequest() { PluginManager::LogoutReq(); }

engine::Routine LoginUI::LoginWithAccount() {
    // Has to be finished before the next line, which copies the country that SendLoginRequest
    // sends later.
    co_await PluginManager::GetCountryFromServer();
    m_loggedInCountryCode = PluginManager::BRXCountryCode;
    AccountResult result = co_await PluginManager::EnterKivReq();
    // If entering succeeds, only the user's info is still needed; authCrash leads to a login from
    // the start. Other results go to the switch unchanged. The second call's result is final: an
    // authCrash from LoginReq isn't tried again but logs the player out.
    if (result == AccountResult::succeeded) {
        result = co_await PluginManager::GetUserInfoReq();
    } else if (result == AccountResult::authCrash) {
        result = co_await PluginManager::LoginReq();
    }
    switch (result) {
        case AccountResult::succeeded:
            SendBRXLoginRequest();
            break;
        case AccountResult::authCrash:
            LogOut("BRX 로그인 인증에 실패하였습니다. 로그아웃 합니다.");
            break;
        case AccountResult::failed:
            LogOut("BRX 유저 정보를 가져오지 못했습니다.");
            break;
        case AccountResult::maintenance:
            // Doesn't go through End, so the buttons stay disabled under the popup.
            SetLoginResult("BRX 점검 중 입니다.");
            Util::ShowMaintenancePopup();
            break;
        case AccountResult::canceled:
            // Unlike the failures above, a cancelled login doesn't log the player out at the
            // publisher.
            End("로그인을 취소하였습니다.");
    }
}

void LoginUI::SendBRXLoginRequest() {
    // Replaces the stored id, so that the check and the login after it speak of the same account.
    m_authid = PluginManager::BRXqbsn;
    HttpRequest::Send("/user/brxLogin",
                      {{"qbsn", m_authid},
                       {"qbToken", PluginManager::BRXKivToken},
                       {"brxCode", PluginManager::BRXCode},
                       {"svcId", ServerSetting::instance().BRX_SERVICE_ID},
                       {"loginJson", ""},
                       {"getUserInfoJson", ""}},
                      {this, &LoginUI::OnBRXLoginValidationResult},
                      {.disableAutoRetry = true, .retryPopupCallback = {this, [this](const std::string&) {
                                                                            // The checks of the publisher's reply give -1 to -3,
                                                                            // so -6 in the popup tells that the request itself
                                                                            // failed.
                                                                            InformValidationFailed(publisher,
                                                                                                   -6);
                                                                        }}});
    SetLoginResult("BRX 로그인 중입니다...");
}

void LoginUI::OnBRXLoginValidationResult(const Reply& reply) {
    // A dropped reply neither ends the login nor carries it on; m_waiting stays as it is.
    if (reply.wasDropped()) return;
    int code = -1;  // -1 also stands for a reply that can't be read
    engine::Guard("/user/brxLogin", [&] {
        const JsonObject packet = reply.packet();
        // The first match wins: a reply with both flags set gives -2. For 0, the reply needs to be
        // a success and also to contain a packet.
        code = packet.Get("kivSvrErrOccured", false)              ? -2
               : packet.Get("kivValidationFailed", false)         ? -3
               : !reply.success() || !reply.body().Find("packet") ? -1
                                                                  : 0;
    });
    if (code != 0) return InformValidationFailed(publisher, code);
    // The publisher's account is now checked, but the player's data comes only with this second
    // request.
    SendLoginRequest();
}

// ---- With the account of the desktop's launcher

void LoginUI::ClickZtArenaLoginRequest() {
    if (m_waiting) return;
    SetWaiting(true);
    StartRoutine(LoginWithLauncher());
}

engine::Routine LoginUI::LoginWithLauncher() {
    if (!HasLauncher()) {
        End("런처 정보가 유효하지 않습니다.");
        const auto* const popup = PanelPopup1BtnConfirm::ShowUrgentPopup(
            "로그인 실패", "런처 정보를 확인할 수 없습니다.\n게임을 종료합니다.", Util::QuitApplication);
        // Without the popup there is no button that would quit, so it is done here.
        if (!popup) Util::QuitApplication();
        co_return;
    }
    // The argument chooses between Steam's ticket and Arena's token, which go to different
    // addresses below.
    const std::string token = co_await PluginManager::GetLauncherToken(IsSteam());
    if (token.empty()) {
        LogOut("잘못된 로그인 토큰 정보 입니다. 재실행 해 주세요.");
        co_return;
    }
    const HttpRequest::ResponseCallback checked = {this, &LoginUI::OnLauncherLoginValidationResult};
    // Here a failed request logs the player out, while the publisher's way offers a retry with a
    // code.
    const RequestOptions options = {
        .disableAutoRetry = true,
        .retryPopupCallback = {
            this, [this](const std::string&) { LogOut("아레나 유저 정보를 가져오지 못했습니다."); }}};
    if (IsSteam()) {
        // Steam's country comes from the plugin before the request. Arena's comes with the
        // server's reply, so OnLauncherLoginValidationResult reads it there.
        m_loggedInCountryCode = co_await PluginManager::GetSteamCountryCode();
        SetLoginResult("스팀 로그인 중입니다...");
        HttpRequest::Send("/user/steamLogin", {{"steamTicket", token}}, checked, options);
    } else {
        const std::string publicIp = co_await PluginManager::GetPublicIP();
        SetLoginResult("아레나 로그인 중입니다...");
        HttpRequest::Send("/user/arenaLogin", {{"arenaToken", token}, {"publicIp", publicIp}}, checked,
                          options);
    }
}

void LoginUI::OnLauncherLoginValidationResult(const Reply& reply) {
    if (reply.wasDropped()) return;
    // Stays -1 when reading the packet fails before a code is chosen.
    int code = -1;
    engine::Guard("launcher login", [&] {
        const JsonObject packet = reply.packet();
        const auto authId = packet.Get("authID", std::uint64_t{0});
        const std::string iabToken = packet.Get("iabToken", "");
        // A Steam reply may leave the number out and then counts as 1; the table below decides
        // whether a number is known.
        const int membershipNo = packet.Get("membershipNo", IsSteam() ? 1 : 0);
        // Has to come before the codes, which test the country for both launchers.
        if (!IsSteam()) m_loggedInCountryCode = packet.Get("countryCode", "");
        // The tests run from top to bottom and the first that holds gives the code. A packet with
        // authID 42, no error flags and an empty iabToken gives -4, even if the country is missing
        // as well, which alone would give -6.
        code = !reply.body().Find("packet")                                ? -1
               : packet.Get("arenaSvrErrOccured", false)                   ? -2
               : packet.Get("arenaValidationFailed", false) || authId == 0 ? -3
               : iabToken.empty()                                          ? -4
               : !TableOf<EnumData::QKAMembershipNo>().Find(membershipNo)  ? -5
               : m_loggedInCountryCode.empty()                             ? -6
               : !reply.success()                                          ? -1
                                                                           : 0;
        // Returns before anything is stored, so a failed check leaves neither an id nor a token
        // for purchases behind.
        if (code != 0) return;
        m_authid = std::to_string(authId);
        PluginManager::ZtArenaToken = iabToken;
        ZorvikIABManager::SetArgument("arenaToken", iabToken);
        ZorvikIABManager::SetArgument("membershipNo", std::to_string(membershipNo));
    });
    if (code != 0) return InformValidationFailed(launcher, code);
    SendLoginRequest();
}

void LoginUI::InformValidationFailed(const Road& road, int code) {
    // Forgets the id that failed, so that it can't be taken for a checked one.
    m_authid.clear();
    // Has to run before the popup's button can be pressed: the retry calls a click handler, which
    // would return at once if m_waiting were still set.
    End(road.failed);
    const auto* const popup = PanelPopup1BtnConfirm::ShowUrgentPopup(
        road.title,
        {"인증이 정상적으로 완료되지 않았습니다.\n확인을 누르시면 재시도합니다.\n code : {0}", code},
        {this, [this, begin = road.begin] {
             // Empties the request queue first, so that the new attempt doesn't start behind
             // leftovers of the failed one.
             HttpRequest::instance().Clear();
             (this->*begin)();
         }});
    // Without the popup the player has no way to retry, so the whole client starts again.
    if (!popup) Util::Restart();
}

// ---- With the account of a region's platform

void LoginUI::ClickVQRLoginRequest() {
    if (m_waiting) return;
    SetWaiting(true);
    StartRoutine(LoginWithRegion());
}

engine::Routine LoginUI::LoginWithRegion() {
    const auto login = co_await VQRBridge::Call(VQRRequestType::Login);
    // Login may hold nothing, so it is tested before its status. A cancelled login gets its own
    // message; other failures leave cityKey empty and end further down.
    if (login && login->status == VQRStatusCode::LOGIN_CANCEL) {
        End("로그인을 취소하였습니다.");
        co_return;
    }
    std::string cityKey;
    int channel = 0;
    // Data that can't be read is treated like a failed login: with an empty cityKey no request is
    // sent.
    engine::Guard("the regional login", [&] {
        if (!login || login->status != VQRStatusCode::LOGIN_SUCCESS) return;
        const JsonObject data = login->data;
        data.Read("channelid", channel);
        data.Read("citykey", cityKey);
    });
    // Needed because OnEnabled has put the stored id here. Without this, a failed regional login
    // would pass the test for an empty id below and go on with the old account.
    m_authid.clear();
    if (!cityKey.empty()) {
        // The game server asks the platform whether the account's key is valid.
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/user/quellanLogin", {{"citykey", cityKey}, {"channelid", channel}}, {.disableAutoRetry = true});
        engine::Guard("/user/quellanLogin", [&] {
            if (!reply.success()) return;
            const JsonObject account = reply.body().Object("authRes");
            // The server's answer, not the platform's own data, has the last word on the channel
            // that goes into the login.
            account.Read("p", channel);
            account.Read("uid", m_authid);
        });
    }
    if (m_authid.empty())
        End("로그인에 실패하였습니다.");
    else
        SendLoginRequest(channel);
}

// ---- Login

void LoginUI::SendLoginRequest(int channelType) {
    // Ends the session once more, as OnStarted did, since the requests for the check have been
    // sent in between.
    HttpRequest::instance().ExpireSession();
    // Saved battles are looked up by account, so m_authid must be final here. Whether there is one
    // is sent apart from its number, because a 0 alone couldn't tell a missing battle from one
    // numbered 0.
    const auto savedBattle = BattleRecorder::Manager::ReadBattleSrl(m_authid);
    HttpRequest::Send("/user/login",
                      {{"authID", m_authid},
                       {"channelType", channelType},
                       {"clientBattleSrl", savedBattle.value_or(0)},
                       {"hasClientBattle", savedBattle.has_value()},
                       {"buildTarget", PatcherUtil::GetBundleTarget()},
                       {"assetBundle", ResourceManager::instance().patchProcessor().GetAssetBundlePassword()},
                       {"countryCode", m_loggedInCountryCode},
                       {"language", ToInt(Localization::language())},
                       {"country", ToInt(Util::GetCountryCode())},
                       {"platform", ToInt(Util::GetPlatformType())},
                       {"osPlatform", GetOsPlatform()}},
                      {this, &LoginUI::OnLogin}, {.disableAutoRetry = true});
    SetLoginResult("로그인 중입니다...");
}

void LoginUI::OnLogin(const Reply& reply) {
    if (reply.wasDropped()) return;
    if (!reply) return End("서버가 응답하지 않습니다.");
    // Guard is false when a handler breaks off. The player then gets the general message and free
    // buttons, though OnAccepted may already have stored the id and run some of its steps.
    const bool isRead =
        engine::Guard("/user/login", [&] { reply.success() ? OnAccepted(reply) : OnRefused(reply); });
    if (!isRead) End("로그인에 실패하였습니다.");
}

void LoginUI::OnAccepted(const Reply& reply) {
    SetLoginResult("서버로 부터 데이터를 받아오고 있습니다...");
    const JsonObject auth = reply.packet().Object("myData").Object("auth");
    // The id from the reply replaces the one that was sent, and is stored at once for the
    // automatic login of the next start.
    m_authid = auth.Get("auth_id", "");
    engine::Stored().SetText(ClientConst::STORED_UID_KEY, m_authid);
    engine::Stored().Flush();

    MyUserData& me = Mine();
    UserOptions::instance().ParseUserOptions(reply.body());
    // Set before the first steps run and emptied after the last, so the reply is at hand for all
    // of them and isn't kept longer.
    loginReply = reply;
    Steps<LoginStep>::Run(LoginStep::dropBattleSave, LoginStep::readPedlarShop);
    me.TurnOffUpsertedMark();
    me.SetRetrieveDatasCallback();
    if (!PluginManager::BRXCode.empty()) PluginManager::CommunitySyncGameUserId(PluginManager::BRXCode);
    PluginManager::CrashReport_SetUserIdentifier(auth.Get("user_id", ""));
    // Players with a publisher's code are known by it; the others, such as those from a launcher,
    // by the game server's id.
    PluginManager::SetUserID(PluginManager::BRXCode.empty() ? m_authid : PluginManager::BRXCode);
    PluginManager::SetUserLevel(me.info->level());
    PluginManager::SendFunnelEvent(1, 3);
    PluginManager::TrackLogin();
    Steps<LoginStep>::Run(LoginStep::readInterruptedMatch);

    GameFlowController& flow = GameFlowController::instance();
    // Both flags are set before DoLogic, so that the logic it starts finds this login's values and
    // not older ones.
    flow.userCreated = reply.packet().Get("userCreated", false);
    flow.minorAgreed = auth.Get("minor_agreed", 0) != 0;
    flow.DoLogic(GameFlow::NodeType::GFOnLogin);
    SetLoginResult("로그인 성공하였습니다...");
    Steps<LoginStep>::Run(LoginStep::checkMissions);
    // The result isn't used: asking for the instance is what brings the heartbeats to life, now
    // that there is a player to report.
    HeartBeats::instance();
    Steps<LoginStep>::Run(LoginStep::scheduleNotices, LoginStep::readSiegeDeck);
    loginReply = {};
    // Runs on the flow controller instead of this component, so the requests don't depend on the
    // login screen staying there.
    flow.StartRoutine(RequestRest());
}

void LoginUI::OnRefused(const Reply& reply) {
    constexpr std::pair<std::string_view, const char*> reasons[] = {
        {"banUser", "제재 사용자입니다."},
        {"invalid asset bundle", "새로운 리소스를 다운로드 하기 위해 앱을 재시작합니다."},
        {"Invalid UserID", "부적절한 유저아이디입니다."},
        {"Fail to join", "계정생성이 실패하였습니다. 재시도해주세요."},
        {"Limited channel", "접근이 제한되었습니다."},
        {"Less than 10000 ID", "10000이하의 ID는 사용이 불가능합니다."},
        {"UnregistedUser", "탈퇴된 계정입니다."}};
    const std::string errorType = reply.errorType();
    // Compares only the first half of each pair. An error that isn't in the list gets the general
    // text below.
    const auto reason =
        std::ranges::find(reasons, errorType, &std::pair<std::string_view, const char*>::first);
    End(reason == std::end(reasons) ? "로그인에 실패하였습니다." : reason->second);
    if (errorType == "invalid asset bundle") Util::ShowNewResourcesPopup();
    if (errorType != "banUser") return;

    // A missing date becomes the greatest one and so counts as a ban for good. A date in 2030 is
    // shown in local time, while one in 2101 reads as permanent.
    const DateTime banDate = reply.body().Get("banDate", DateTime::MaxValue);
    const bool isForever = banDate > DateTime::Make(2100, 1, 1);
    PanelPopup1BtnConfirm::ShowPopup(
        "이용이 제한된 사용자입니다",
        {"{0}\n{1} : {2}\n{3} : {4}", Localization::Get("이용 제한에 대한 문의는 고객센터로 연락해 주세요."),
         Localization::Get("제한 사유"), reply.body().Get("cause", ""), Localization::Get("해제일"),
         isForever ? Localization::Get("영구 이용 제한")
                   : banDate.ToLocalTime().ToString("yyyy/MM/dd HH:mm:ss")},
        {.depthGrade = Grade::Urgent5th, .ignoreTappingOutside = true});
}

// ---- Display

void LoginUI::SetWaiting(bool waiting) {
    // Disabled buttons alone wouldn't do, because TryAutoLogin calls a click handler without a
    // button; the handlers therefore test this flag.
    m_waiting = waiting;
    for (engine::Button* const button : object().GetAllInChildren<engine::Button>(true))
        button->SetEnabled(!waiting);
}

void LoginUI::SetLoginResult(const char* text) {
    // The label is optional: without it the login runs the same, only silently.
    if (!m_LoginLog) return;
    m_LoginLog->object().SetActive(true);
    // The text is a key for the localization, so callers pass it untranslated.
    m_LoginLog->SetKey(text);
}

void LoginUI::End(const char* loginResult) {
    SetWaiting(false);
    SetLoginResult(loginResult);
}

void LoginUI::LogOut(const char* loginResult) {
    End(loginResult);
    // Comes after End, so the buttons are already free when the logout begins. The stored id isn't
    // touched here.
    PluginManager::LogoutReq();
}
