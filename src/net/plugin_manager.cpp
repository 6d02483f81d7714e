/*
 * Turns the game's wishes about accounts, permissions, pages and achievements into named calls to
 * the Platform, and the answers into results. Tell sends a call and drops its answer; Ask waits in
 * a routine until the future is ready, and Read makes a QBResult of it. LoginReq ends in
 * GetUserInfoReq, which fills the shared BRX values and the stored preferences, while Logout and
 * UnregisterService undo part of that through ForgetLogin. What is stored there outlasts the
 * restart and decides what the next start does.
 */
#include "net/plugin_manager.h"

#include "core/build.h"
#include "core/client_const.h"
#include "core/restart.h"
#include "core/texts/languages.h"
#include "core/texts/localization.h"
#include "data/tables/missions.h"
#include "engine/application.h"
#include "engine/background.h"
#include "engine/device/preferences.h"
#include "engine/files/settings.h"
#include "engine/web/web.h"
#include "net/http_request.h"
#include "net/platform.h"
#include "net/server_setting.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "ui/network_indicator.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

using namespace engine;
using EnumData::CountryCode, EnumData::Locale, EnumData::QBErrorCode;

namespace {

// An answer of the publisher's library. It is a success unless it says otherwise; no answer is a failure.
struct QBResult {
    // Stays at -1 when no answer can be read, so that silence isn't taken for a success.
    int errorCode = -1;
    json::value resultJson = json::object();

    JsonObject json() const { return resultJson; }
    bool Is(QBErrorCode code) const { return errorCode == static_cast<int>(code); }
    bool success() const { return Is(QBErrorCode::Success); }
};

// Empties the future, so it can be called once for each answer.
QBResult Read(std::future<json::value>& answer) {
    QBResult result;
    try {
        json::value json = answer.get();
        if (!json.is_object()) return result;
        // An object that names no code counts as 0, a success: {} succeeds, while a bare number or
        // null keeps -1. The code is read before the move empties the object.
        const int errorCode = JsonObject(json).Get("errorCode", 0);
        // Also catches broken_promise, as when a popup goes away without an answer.
        result = {errorCode, std::move(json)};
    } catch (const std::exception& error) {
        LogInfo(std::string("no answer of the platform: ") + error.what());
    }
    return result;
}

// The future is destroyed at once. One made by std::async would wait in its destructor and hold up
// the game, so a platform has to answer by other means.
void Tell(const char* method, json::array arguments = {}) { Platform::instance().Call(method, arguments); }

RoutineOf<QBResult> Ask(const char* method, json::array arguments = {}) {
    auto answer = Platform::instance().Call(method, arguments);
    // Looks again and again instead of blocking in get(), since the answer may hang on a popup
    // that the game itself has to keep running. The future lives in the routine's frame, so the
    // reference holds through the wait.
    co_await While([&answer] { return !IsReady(answer); });
    co_return Read(answer);
}

// Starts a routine that goes on when its caller is gone.
RoutineHandle Start(Routine routine) { return HttpRequest::instance().StartRoutine(std::move(routine)); }

}  // namespace

namespace PluginManager {

// ---- The publisher's account

static AccountResult WhyFailed(const QBResult& result) {
    // The platform judges the code, because which errors call for a new login is its own affair.
    return Platform::instance().IsAuthCrashError(result.errorCode) ? AccountResult::authCrash
                                                                   : AccountResult::failed;
}

void BRXSetEntrance() {
    const Settings& settings = Application::instance().settings();
    // The defaults fill only what is empty; the values of a login that came before stay.
    if (BRXqbsn.empty()) BRXqbsn = settings.Text("BRX_DEFAULT_QBSN");
    if (BRXKivToken.empty()) BRXKivToken = settings.Text("BRX_DEFAULT_KIV_TOKEN");

    // The publisher's library numbers countries by ISO 3166, and languages in its own way.
    constexpr std::pair<CountryCode, int> countries[] = {
        {CountryCode::TWN, 158}, {CountryCode::CHN, 156}, {CountryCode::JPN, 392}, {CountryCode::KOR, 410}};
    const auto country =
        std::ranges::find(countries, Util::GetCountryCode(), &std::pair<CountryCode, int>::first);
    // A country that isn't in the table goes as 840, the United States.
    Tell("setCountry", {country == std::end(countries) ? 840 : country->second});
    // The place in the list is the value of Locale, so a change in the order of Locale needs the
    // same change here. The assertion below notices a missing entry but not a swapped one.
    constexpr int locales[] = {114, 25, 2, 8, 9, 114, 27, 26, 2};
    static_assert(std::size(locales) == static_cast<std::size_t>(Locale::COUNT));
    Tell("setLocale", {locales[static_cast<std::size_t>(Localization::language())]});
    Tell("setOptions", {json::object()});
    // Comes last, so that country, language and options have been sent before the library is
    // entered. Its result is dropped.
    Start([]() -> Routine { co_await EnterKivReq(); }());
}

Routine GetCountryFromServer() {
    const QBResult result = co_await Ask("loadLocatedCountry");
    // The device's country stands in first and is replaced only if the answer names one, so a
    // failure still leaves a usable code.
    BRXCountryCode = Util::GetCountryCodeTo2letter();
    if (result.success())
        Guard("country", [&] { result.json().Object("result").Read("country", BRXCountryCode); });
}

RoutineOf<AccountResult> EnterKivReq() {
    constexpr int maintenance = -9;
    const QBResult result = co_await Ask("enterKiv");
    // Has to come before the check for success, which would turn maintenance into a common
    // failure.
    if (result.errorCode == maintenance) co_return AccountResult::maintenance;
    if (!result.success()) co_return WhyFailed(result);
    // Notices are set up only after the library has let the game in.
    PushInit();
    co_return AccountResult::succeeded;
}

void PushInit() { Tell("pushInit", {ServerSetting::instance().GOOGLE_PUSH_SENDER_ID}); }

RoutineOf<AccountResult> GetUserInfoReq() {
    const QBResult result = co_await Ask("getUserInfo");
    if (!result.success()) co_return WhyFailed(result);
    // If a field can't be read, those before it have already been taken over, and the result is
    // still a failure.
    const bool isRead = Guard("getUserInfo", [&] {
        const JsonObject info = result.json().Object("result");
        // Both 123 and "123" end up as the text 123.
        if (const json::value* const number = info.Find("qbsn"))  // some platforms send the number as a text
            BRXqbsn = number->is_string() ? std::string(number->get_string()) : ToJson(*number);
        info.Read("qbToken", BRXKivToken);
        info.Read("brxCode", BRXCode);
        // For Twitter the name stands in for the mail address.
        const bool isTwitter = Platform::instance().GetLoginType() == QBLoginType::twitter;
        Stored().SetText(ClientConst::KIV_LOGIN_MAIL_ADDR,
                         info.Object("qbsnUserInfo").Get(isTwitter ? "name" : "email", ""));
        // A missing answer counts as 0 and so as "disagree"; the desktop's answer has no such
        // field.
        SetUserCustomCohort(EnumData::ZZCohort::PushAgree,
                            info.Get("pushAgree", 0) == 1 ? "agree" : "disagree");
    });
    Stored().Flush();
    SetLinkedAccountTag(IsSNSAccount());
    co_return isRead ? AccountResult::succeeded : AccountResult::failed;
}

// Goes between a refused login and GetUserInfoReq. A cancel calls nothing, so the account stays
// closed.
static RoutineOf<AccountResult> RecoverUser() {
    const Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return AccountResult::failed;
    popup->SetTitle("계정 복구");
    popup->SetLabel2("탈퇴한 계정으로, 탈퇴 취소가 가능합니다.\n탈퇴를 취소하시겠습니까?");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return AccountResult::canceled;
    // Switched on only after the player has answered, so it doesn't lie over the question. Both
    // outcomes pass the line that switches it off.
    NetworkIndicator::On();
    const QBResult result = co_await Ask("recoverUser");
    NetworkIndicator::Off();
    co_return result.success() ? AccountResult::succeeded : AccountResult::failed;
}

// Three ways lead on to GetUserInfoReq: a plain success, a login that was there already, and a
// closed account that has been recovered. On the desktop a closed account goes through "login",
// the question, "recoverUser" and "getUserInfo".
RoutineOf<AccountResult> LoginReq() {
    const QBResult result = co_await Ask("login");
    if (result.Is(QBErrorCode::CODE_LOGIN_USER_CANCELED)) co_return AccountResult::canceled;
    if (result.Is(QBErrorCode::CODE_WITHDRAWAL_PROCESSING_BY_THE_USER)) {
        const AccountResult recovered = co_await RecoverUser();
        if (recovered != AccountResult::succeeded) co_return recovered;
    } else if (!result.success() && !result.Is(QBErrorCode::CODE_ALREADY_LOGIN)) {
        co_return AccountResult::failed;
    }
    co_return co_await GetUserInfoReq();
}

// The next start doesn't log in by itself.
static void ForgetLogin() {
    // Written as "0" rather than deleted; the desktop's Account knows "0" as no number and passes
    // over it.
    Stored().SetText(ClientConst::STORED_UID_KEY, "0");
    Stored().SetText(ClientConst::KIV_LOGIN_MAIL_ADDR, "");
    // Must be on the disk before Logout restarts the game, or the next start could find the old
    // login.
    Stored().Flush();
    BRXCode.clear();
}

static Routine Logout() {
    // The answer isn't looked at: the login is forgotten on this device even if the library fails.
    co_await Ask("logout");
    Tell("logoutGamePlatform");
    ForgetLogin();
    const auto* const popup =
        PanelPopup1BtnConfirm::ShowUrgentPopup("로그아웃", "성공적으로 로그아웃 되었습니다.", Util::Restart);
    // Without a popup there is no button to bring the restart, and the game would run on without
    // its login.
    if (!popup) Util::Restart();
}
void LogoutReq() { Start(Logout()); }

RoutineOf<AccountResult> UnregisterService() {
    const QBResult result = co_await Ask("unregisterService");
    // Unlike Logout, this forgets the login only after a success, since a failed call leaves the
    // account as it was.
    if (result.success()) ForgetLogin();
    co_return result.success() ? AccountResult::succeeded : WhyFailed(result);
}

RoutineOf<std::string> GetLauncherToken(bool isSteam) {
    const QBResult result = co_await Ask(isSteam ? "getSteamTicket" : "Arena_GetToken");
    // A failed call has an empty object, so the token comes out as an empty text, and callers have
    // to check for that.
    co_return result.json().Get("result", "");
}
RoutineOf<std::string> GetSteamCountryCode() {
    const QBResult result = co_await Ask("getSteamCountryCode");
    co_return result.json().Get("result", "");
}
RoutineOf<std::string> GetPublicIP() {
    const std::string url = Application::instance().settings().Text("PUBLIC_IP_URL");
    // Without an address in the settings no request is sent. A failed request gives the same empty
    // text.
    if (url.empty()) co_return "";
    const WebCall call = Application::instance().web().Send({.url = url, .timeout = 5000});
    // The call has to outlive the wait; it stays in the routine's frame, to which the lambda
    // refers.
    co_await Until([&call] { return call.IsDone(); });
    co_return call.answer().result == WebResult::ok ? call.answer().body : "";
}

bool IsSNSAccount() {
    const QBLoginType type = Platform::instance().GetLoginType();
    // A linked account on the desktop reports googlePlus and so counts here.
    return type != QBLoginType::none && type != QBLoginType::default_ && type != QBLoginType::guest;
}

std::string GetKivLoginMailAddr() {
    const std::string address = Stored().GetText(ClientConst::KIV_LOGIN_MAIL_ADDR);
    // Facebook lets players withhold the address, so an empty one gets an explanation there. For
    // other accounts it stays empty.
    const bool isHidden = address.empty() && Platform::instance().GetLoginType() == QBLoginType::facebook;
    return isHidden ? "앱 공개 범위 설정으로 표시 제한" : address;
}

std::string_view GetAccountInfoSprite() {
    switch (Platform::instance().GetLoginType()) {
        case QBLoginType::facebook:
            return "btn_account_facebook";
        case QBLoginType::twitter:
            return "btn_account_twitter";
        case QBLoginType::googlePlus:
            return "btn_account_google";
        // Covers guest, default_ and none alike.
        default:
            return "btn_account_guest";
    }
}

// ---- Permissions of the device

static bool hasReturned = false;  // whether the player has returned to the game

enum class PermissionRequest { toStart = 0, microphone = 2 };  // numbers of the publisher's library

static RoutineOf<bool> AskForPermission(PermissionRequest request, std::string name, int option,
                                        std::string cautionText) {
    const json::object permission{{"name", name}, {"option", option}, {"description", ""}};
    const QBResult result = co_await Ask(
        "requestPermissions", {json::object{{"title", ""},
                                            {"cautionText", cautionText},
                                            {"visiblePrefix", true},
                                            {"visibleImage", false},
                                            {"requestPermissionsHashMap", json::object{{name, permission}}}},
                               ToInt(request)});
    const json::array& grants = result.json().Array("grantResults");
    // The order matters: grants[0] may be touched only after the list is known to hold something.
    // One permission is asked for, so the first grant decides, and 0 means granted.
    co_return result.success() && !grants.empty() && grants[0] == 0;
}

Routine RequestPermissions() {
    constexpr int canAskAgain = 0;
    for (const char* const name : {"android.permission.WRITE_EXTERNAL_STORAGE"}) {
        // Goes round until the permission is given, so whoever waits for this routine doesn't go
        // on without it.
        while (!co_await AskForPermission(
            PermissionRequest::toStart, name, 1,
            Localization::Get("권한을 허용하지 않으시면 게임 플레이가 불가능합니다."))) {
            const QBResult answer = co_await Ask(
                "ShouldShowRequestPermissionRationale",
                {name, Localization::Get("권한 동의는 앱설정에서 가능합니다."), Localization::Get("확인")});
            // With 0, or without an answer, the system can still ask, so the loop does so at once.
            // Otherwise only the device's settings help, and the routine waits until the player
            // comes back from there.
            if (answer.json().Get("result", canAskAgain) == canAskAgain) continue;
            // Has to be cleared before the wait, or an earlier return would end it at once.
            hasReturned = false;
            co_await Until([] { return hasReturned; });
        }
    }
}

// Losing the focus passes false and changes nothing, so a return isn't forgotten before
// RequestPermissions has seen it.
void RetryPermissionRequest(bool hasFocus) { hasReturned |= hasFocus; }

RoutineOf<bool> RequestPermission(std::string usePermission) {
    return AskForPermission(PermissionRequest::microphone, std::move(usePermission), 0,
                            "음성 대화를 위해서 마이크 권한이 필요합니다.");
}

// ---- Pages of the publisher over the game

static Routine Show(const char* method, json::array arguments) { co_await Ask(method, std::move(arguments)); }

// The handle lets a caller follow the banner until its answer has come, which Tell wouldn't allow.
RoutineHandle ShowBanner(int groupCode) { return Start(Show("showBanner", {groupCode})); }

static Routine AskToLeave() {
    const QBResult result = co_await Ask("showEndingBanner");
    // A failed or cancelled question has no "exit", and the game goes on.
    if (result.json().Get("exit", false)) Util::QuitApplication();
}
void ShowEndingBanner() { Start(AskToLeave()); }

void ShowNotice() { Tell("showNotice"); }
void ShowWebView(std::string_view title, std::string_view url) { Tell("showWeb", {title, url}); }

static Routine ShowPlate(int groupCode) {
    // The reference is used only while the arguments are put together, before the wait, so the
    // player's data may change while the plate is open.
    const UserInfo& user = *Mine().info;
    const QBResult result =
        co_await Ask("showPlate", {groupCode, json::object{{"nation_name", user.nationName},
                                                           {"auth_id", user.authid},
                                                           {"game_version", CurrentBundleVersion::version},
                                                           {"market_name", "no_name"},
                                                           {"vip_level", std::to_string(user.vipLevel())}}});
    // The base plate lets the player switch the publisher's notices on and off.
    constexpr int pushTurnedOn = 39, pushTurnedOff = 40;
    // A failure gives 0, which fits neither number. Tag 39 stores "agree", 40 "disagree", and
    // others leave the choice as it was.
    const int requestTag = result.success() ? result.json().Get("requestTag", 0) : 0;
    if (requestTag == pushTurnedOn) SetUserCustomCohort(EnumData::ZZCohort::PushAgree, "agree");
    if (requestTag == pushTurnedOff) SetUserCustomCohort(EnumData::ZZCohort::PushAgree, "disagree");
}
void ShowBasePlate(int groupCode) { Start(ShowPlate(groupCode)); }

void OfferWallConnect() {
    if (!IsAvailableOfferwall()) return;
    for (const char* const placement : {"AppLaunch1", "AppLaunch2", "AppLaunch3"})
        ShowPlacementContent(placement);
}
bool IsAvailableOfferwall() { return Platform::instance().HasOfferwall(); }
void ShowOfferwall() { Tell("showOfferwall"); }

RoutineOf<QBErrorCode> ShowSettlementFund(std::string itemName, std::string itemPrice,
                                          std::string productId) {
    // Elsewhere nothing is shown, and Success lets the caller carry on as if the player had been
    // through it.
    if (Util::GetCountryCode() != CountryCode::JPN) co_return QBErrorCode::Success;
    const QBResult result = co_await Ask("showSettlementFund", {itemName, itemPrice, productId});
    // When no answer came, this carries the -1 of QBResult.
    co_return QBErrorCode{result.errorCode};
}

// ---- The games of the device's maker

constexpr const char* firstLoginKey = "GPGS_REQUEST_FIRSTLOGIN";  // whether the first login has succeeded
constexpr const char* isGameLoginKey = "GPGS_RESULT_LOGIN";

// More than a question: it also stores the state that QBGpgsGFSetNationNameLogin goes by.
bool QBGpgsIsLogin() {
    const bool isLoggedIn = Platform::instance().IsGamePlatformOn();
    Stored().SetInt(isGameLoginKey, isLoggedIn ? 1 : 0);
    return isLoggedIn;
}

// Unlocks what the player had achieved before signing in.
static void UnlockAchieved() {
    for (const auto& held : *Mine().achievements)
        if (const Achievement* const row = held->achievement(); row && held->IsCompleted())
            QBGpgsUnlockAchievement(row->gpgsId[static_cast<std::size_t>(Util::GetCountryCodeIndex())]);
}

RoutineOf<bool> QBGpgsLogin() {
    const bool isLoggedIn = (co_await Ask("connectGamePlatform")).success();
    // Read before it is overwritten, because the unlocking depends on the old value. Empty means
    // that no login has been tried: if the first try succeeds, the text goes from empty to "TRUE"
    // and the achievements are unlocked; the next login finds "TRUE" and skips that. Once "TRUE",
    // it stays.
    const std::string first = Stored().GetText(firstLoginKey);
    if (first != "TRUE") Stored().SetText(firstLoginKey, isLoggedIn ? "TRUE" : "FALSE");
    if (first.empty() && isLoggedIn) UnlockAchieved();
    // Stored before the event is raised, so that listeners already find the new state.
    Stored().SetInt(isGameLoginKey, isLoggedIn ? 1 : 0);
    QBGpgsLoginChanged.Raise(isLoggedIn);
    co_return isLoggedIn;
}
RoutineOf<bool> QBGpgsLogout() {
    const bool isLoggedOut = (co_await Ask("logoutGamePlatform")).success();
    // A failed logout raises true, since the player is still signed in.
    QBGpgsLoginChanged.Raise(!isLoggedOut);
    co_return isLoggedOut;
}
void QBGpgsGFSetNationNameLogin() {
    // The default of 1 means that a device without a stored result tries the login once. After a
    // failed one the key holds 0, and this doesn't try again.
    if (Stored().GetInt(isGameLoginKey, 1) == 1) Start([]() -> Routine { co_await QBGpgsLogin(); }());
}
void QBGpgsShowAchievement() { Tell("showAchievement"); }
void QBGpgsLoadAchievementData() { Tell("loadAchievementData", {1}); }
void QBGpgsUnlockAchievement(std::string_view achievementId) {
    // Dropping an empty id here lets UnlockAchieved pass on ids unchecked.
    if (!achievementId.empty()) Tell("unlockAchievement", {achievementId});
}

void SteamAchievementAdvance(EnumData::SteamAchievement achievement, int value, bool isOverwrite) {
    // The enumerator's name is what goes out, so renaming it changes what the platform gets.
    Tell("steamAchievementAdvance", {EnumName(achievement), value, isOverwrite});
}

// The number has to equal the "notificationID" with which the notice was sent, because the desktop
// keeps its notices by it.
void CancelLocalPush(ZorvikPushType type) { Tell("cancelLocalPush", {static_cast<int>(type)}); }

}  // namespace PluginManager
