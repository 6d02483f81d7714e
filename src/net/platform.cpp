/*
 * Plays the publisher's library on the desktop and picks the folder in which a server's saves
 * belong. Call sends a method by its name to a popup, to the store or to Answer, and hands back a
 * future in each case. The login's state lives in the stored preferences and the account's number
 * in a file of its own; Answer changes the one and reads the other through Account. A closing time
 * among the preferences makes the next login ask the player first, until IsClosed finds it too old
 * and clears the account away.
 */
#include "net/platform.h"

#include <random>

#include "core/account_rules.h"
#include "core/build.h"
#include "core/client_const.h"
#include "core/enums/platform.h"
#include "core/outside_pages.h"
#include "core/texts/languages.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/files/files.h"
#include "net/http_request.h"
#include "net/regional_platform.h"
#include "ui/popups/panel_popup_2buttons.h"

using EnumData::QBErrorCode;

namespace {

// SetInstance destroys the platform it replaces, so a reference from instance() mustn't be kept
// across it. After SetInstance with null, the next instance() makes a desktop platform again.
std::unique_ptr<Platform> platformInUse;

constexpr const char* accountFile = "account";
constexpr const char* formerAccountKey = "LOCAL_ACCOUNT";
constexpr const char* isLoggedInKey = "LOCAL_ACCOUNT_LOGGED_IN";
constexpr const char* isLinkedKey = "LOCAL_ACCOUNT_LINKED";
constexpr const char* closedAtKey = "LOCAL_ACCOUNT_CLOSED_AT";
constexpr const char* formerClosedKey = "LOCAL_ACCOUNT_CLOSED";  // without a date
constexpr const char* isInGamesKey = "LOCAL_ACCOUNT_IN_GAMES";

// Both bounds have 17 digits, so the number has no leading zero and passes IsAccount.
std::string NewAccount() {
    std::random_device random;
    return std::to_string(
        std::uniform_int_distribution(10'000'000'000'000'000, 99'999'999'999'999'999)(random));
}

// PluginManager stores "0" for a player who has logged out, so that text is no account, though it
// is a number.
bool IsAccount(const std::string& text) {
    return !text.empty() && text != "0" && text.find_first_not_of("0123456789") == text.npos;
}
// The number of the device's account. It stands in a file that is written once, because the player's nation
// can't be reached without it. Should the file be damaged, the last login has left the number, too.
std::string Account() {
    const engine::Files& files = engine::Application::instance().files();
    const std::optional<std::string> kept = files.Read(accountFile);
    if (kept && IsAccount(*kept)) return *kept;
    std::string former;
    // The first valid number wins, so the former key goes before the last login's.
    for (const char* const key : {formerAccountKey, ClientConst::STORED_UID_KEY})
        if (const std::string known = engine::Stored().GetText(key); former.empty() && IsAccount(known))
            former = known;
    // The file is there but can't be read, and no other place knows the number. A new one written
    // over it would cut the player off from the nation.
    if (former.empty() && !kept && files.Exists(accountFile))
        throw std::runtime_error("the account can't be read");
    std::string account = former.empty() ? NewAccount() : former;
    // A number from the preferences will be found there again, so a failed write does no harm. A
    // new one would be lost at the next start, and with it what the player had built up by then.
    if (!files.Write(accountFile, account) && former.empty())
        throw std::runtime_error("the account can't be kept");
    return account;
}

// A closed account that nobody has come back to makes way for a new one. Answers whether it still waits for
// its player.
bool IsClosed() {
    engine::Preferences& kept = engine::Stored();
    const DateTime now = DateTime::UtcNow();
    // Without a date the waiting time counts from now. The flag goes right after, or each call
    // would begin the wait anew.
    if (kept.GetBool(formerClosedKey)) kept.SetText(closedAtKey, now.ToString());
    kept.DeleteKey(formerClosedKey);
    const auto closed = DateTime::Parse(kept.GetText(closedAtKey));
    // No readable date means that the account isn't closed; a date within the waiting time means
    // that it is.
    if (!closed || !IsClosedForGood(*closed, now)) return closed.has_value();
    // From here the account is given up. The stored login isn't cleared here: PluginManager has
    // set it to "0" on closing, so Account finds no number and draws a new one.
    engine::Application::instance().files().Delete(accountFile);
    for (const char* const key : {formerAccountKey, isLinkedKey, closedAtKey}) kept.DeleteKey(key);
    return false;
}

// Asks the player of a closed account whether to open it again, before the login answers.
std::future<json::value> AskToComeBack(std::function<json::value()> login) {
    // Both handlers share the promise, since either may answer. If no popup can be made, the
    // promise dies on return and the future throws broken_promise, which PluginManager reads as a
    // failure.
    const auto answer = std::make_shared<std::promise<json::value>>();
    if (auto* const popup = PanelPopup2Buttons::CreateInstance()) {
        popup->SetTitle("계정 복구");
        popup->SetLabel2("탈퇴한 계정으로, 탈퇴 취소가 가능합니다.\n탈퇴를 취소하시겠습니까?");
        popup->OnYes.Add([answer, login] {
            // Dropping the date is what opens the account again; with it, the next login would ask
            // once more. A cancel leaves it in place.
            engine::Stored().DeleteKey(closedAtKey);
            answer->set_value(login());
        });
        popup->OnCancel.Add([answer] {
            answer->set_value({{"status", ToInt(VQRStatusCode::LOGIN_CANCEL)}});
        });
        popup->ShowPanel();
    }
    return answer->get_future();
}

}  // namespace

Platform& Platform::instance() {
    if (!platformInUse) platformInUse = std::make_unique<DesktopPlatform>();
    return *platformInUse;
}
void Platform::SetInstance(std::unique_ptr<Platform> platform) { platformInUse = std::move(platform); }

void Platform::Tell(std::string_view message, const std::string& text) const {
    // A message without a listener is dropped.
    const auto listener = listeners.find(message);
    if (listener != listeners.end()) engine::Guard(message, [&] { listener->second(text); });
}

// Two flags make three states. The first login gives guest, and a second one on top of it
// googlePlus. Logging out gives none but keeps the link, so the next login is googlePlus at once.
QBLoginType DesktopPlatform::GetLoginType() const {
    if (!engine::Stored().GetBool(isLoggedInKey)) return QBLoginType::none;
    return engine::Stored().GetBool(isLinkedKey) ? QBLoginType::googlePlus : QBLoginType::guest;
}
bool DesktopPlatform::IsGamePlatformOn() const { return engine::Stored().GetBool(isInGamesKey); }
// This is the code with which Answer turns down "enterKiv" while nobody is logged in.
bool DesktopPlatform::IsAuthCrashError(int errorCode) const {
    return errorCode == static_cast<int>(QBErrorCode::CODE_NOT_FOUND_LOGIN_INFO);
}

std::future<json::value> DesktopPlatform::Call(std::string_view method, const json::array& arguments) {
    if (method == "showEndingBanner") return AskToLeave();
    // IsClosed may delete the account, so it runs only once the method is known to match. The
    // popup goes on to Answer and not to Call, which would have to check again.
    if (method == "vqrPlatformLogin" && IsClosed())
        return AskToComeBack([this] { return Answer("vqrPlatformLogin", {}); });
    std::promise<json::value> answer;
    if (!m_store) m_store = std::make_unique<DesktopStore>();
    // The store comes before Answer, so a method it takes doesn't get there. The empty object
    // counts as a success.
    if (m_store->Call(method, arguments)) {
        answer.set_value(json::object());
        return answer.get_future();
    }
    answer.set_value(Answer(method, arguments));
    return answer.get_future();
}

// A method that isn't named here falls through to the empty object, a success without effect, so
// calls such as "setCountry" need no branch.
json::value DesktopPlatform::Answer(std::string_view method, const json::array& arguments) {
    if (method == "enterKiv" && GetLoginType() == QBLoginType::none)
        return {{"errorCode", static_cast<int>(QBErrorCode::CODE_NOT_FOUND_LOGIN_INFO)}};
    // LoginReq takes this code as a sign to ask the player and then to call "recoverUser", which
    // passes this check and opens the account again.
    if (method == "login" && IsClosed())
        return {{"errorCode", static_cast<int>(QBErrorCode::CODE_WITHDRAWAL_PROCESSING_BY_THE_USER)}};
    if (method == "login" || method == "recoverUser") {
        // The old state has to be looked at before it is set; the other way round, the first login
        // would already link the account.
        if (engine::Stored().GetBool(isLoggedInKey)) engine::Stored().SetBool(isLinkedKey, true);
        engine::Stored().SetBool(isLoggedInKey, true);
        engine::Stored().DeleteKey(closedAtKey);
    }
    if (method == "unregisterService") {
        engine::Stored().SetBool(isLoggedInKey, false);
        // Begins the waiting time that IsClosed measures.
        engine::Stored().SetText(closedAtKey, DateTime::UtcNow().ToString());
    }
    if (method == "connectGamePlatform") engine::Stored().SetBool(isInGamesKey, true);
    if (method == "logoutGamePlatform") engine::Stored().SetBool(isInGamesKey, false);
    if (method == "logout") {
        engine::Stored().SetBool(isLoggedInKey, false);
        return {{"status", ToInt(VQRStatusCode::LOGOUT_SUCCESS)}};
    }
    if (method == "vqrPlatformLogin") {
        constexpr int ownChannel = 1;
        return {{"status", ToInt(VQRStatusCode::LOGIN_SUCCESS)},
                {"data", {{"citykey", Account()}, {"channelid", ownChannel}}}};
    }
    if (method == "getUserInfo") {
        const std::string account = Account();
        return {{"result",
                 {{"qbsn", account},
                  {"qbToken", Util::GetDeviceId()},
                  {"brxCode", account},
                  {"qbsnUserInfo", {{"email", account + "@localhost"}}}}}};
    }
    if (method == "loadLocatedCountry") return {{"result", {{"country", Util::GetCountryCodeTo2letter()}}}};
    // A single 0, which AskForPermission takes as granted.
    if (method == "requestPermissions") return {{"grantResults", {0}}};
    if (method == "showPlate") Util::ShowQNA();
    if (method == "dispatchLocalPush") Keep(arguments.at(0));
    // The lookup makes an empty handle for a kind without a notice, here as in Keep, so Stop has
    // to bear having nothing to stop.
    if (method == "cancelLocalPush") m_notices[arguments.at(0).to_number<int>()].Stop();
    if (method == "showWeb") Util::OpenPage(std::string(arguments.at(1).as_string()));
    return json::object();
}

// The desktop has nobody to tell a notice while the game doesn't run, so the game tells it by itself.
void DesktopPlatform::Keep(const json::value& notice) {
    const JsonObject told(notice), time = told.Object("time");
    const auto due = DateTime::Make(time.Get("year", 0), time.Get("month", 0), time.Get("day", 0),
                                    time.Get("hour", 0), time.Get("minute", 0), time.Get("sec", 0));
    // Missing parts count as 0. When the parts make no date, the new notice is dropped and an
    // earlier one of its kind stays.
    if (!due) return;
    // The lambda captures nothing on purpose: a coroutine's parameters are copied into its frame,
    // but captures would die with the lambda, long before the wait is over.
    const auto tell = [](const Platform* platform, double seconds, std::string text) -> engine::Routine {
        co_await engine::RealSeconds(static_cast<float>(seconds));
        platform->Tell("OnReceivePush", text);
    };
    engine::RoutineHandle& kept = m_notices[told.Get("notificationID", 0)];
    // One notice of a kind waits at a time; without this the former would be told as well.
    kept.Stop();
    // The time is compared with Now, not with UtcNow as the closing time is: due at 10:00:30 and
    // now 10:00:00 make a wait of 30 seconds.
    kept = HttpRequest::instance().StartRoutine(
        tell(this, (*due - DateTime::Now()).totalSeconds(), ToJson(notice)));
}

std::future<json::value> DesktopPlatform::AskToLeave() {
    const auto answer = std::make_shared<std::promise<json::value>>();
    if (auto* const popup = PanelPopup2Buttons::CreateInstance()) {
        popup->SetTitle("종료");
        popup->SetLabel1("게임을 종료하시겠습니까?");
        popup->OnYes.Add([answer] { answer->set_value({{"exit", true}}); });
        // PluginManager looks for "exit" and takes its absence as staying.
        popup->OnCancel.Add([answer] { answer->set_value(json::object()); });
        popup->ShowPanel();
    }
    return answer->get_future();
}

// ---- Folders

static constexpr const char *ownWorld = "server/world", *ownAddress = "server/address",
                            *addressOfAccount = "account_address";

static void TakeSettings(const std::filesystem::path& from, const std::filesystem::path& to) {
    constexpr const char* settings = "preferences.json";
    std::error_code none;  // on a new device
    // Without settings at home there is nothing to copy, and the new folder starts empty.
    if (!std::filesystem::copy_file(from / settings, to / settings, none)) return;
    engine::Preferences kept(to / settings);
    // Works on the copy, so the settings at home keep their account.
    for (const char* const key : {ClientConst::STORED_UID_KEY, formerAccountKey, isLoggedInKey, isLinkedKey,
                                  closedAtKey, formerClosedKey, isInGamesKey})
        kept.DeleteKey(key);
    kept.Flush();
}

std::filesystem::path FolderForServer(const std::filesystem::path& home, const std::string& told) {
    const auto nameOf = [](std::string address) {
        // Makes a folder's name of an address: "host:80/a" becomes "host_80_a".
        std::ranges::replace_if(
            address, [](unsigned char c) { return !std::isalnum(c) && c != '.' && c != '-'; }, '_');
        return address;
    };
    // Spellings of one server have to meet in one folder, so localhost becomes its number and
    // closing slashes go.
    std::string address = text::Replace(told, "//localhost", "//127.0.0.1");
    while (address.ends_with('/')) address.pop_back();
    // The folder itself may hold the account of the first server that was played from it.
    const auto first = engine::ReadFile(home / addressOfAccount);
    // An account at home without a world of its own, and with no address noted, must come from
    // playing on a server. The next line notes this address for it, and later calls then find home
    // by the first comparison.
    const bool isFirst =
        !first && std::filesystem::exists(home / accountFile) && !std::filesystem::exists(home / ownWorld);
    if (first == address || (isFirst && engine::WriteFile(home / addressOfAccount, address))) return home;

    const std::filesystem::path servers = home / "servers", asTold = servers / nameOf(told);
    // A folder under the address as typed goes first, so that its saves stay within reach.
    if (std::filesystem::exists(asTold)) return asTold;
    const std::filesystem::path folder = servers / nameOf(address);
    std::error_code ignored;
    // False also when the folder is there already, so settings changed in it aren't overwritten by
    // those from home.
    if (!std::filesystem::create_directories(folder, ignored)) return folder;
    TakeSettings(home, folder);
    // The account goes along only to the address where home's own world is served.
    if (engine::ReadFile(home / ownAddress) == address)
        std::filesystem::copy_file(home / accountFile, folder / accountFile, ignored);
    return folder;
}
// FolderForServer compares this text letter by letter with its own form of the address, which has
// no closing slash and a number in place of localhost.
void NoteServedAt(const std::filesystem::path& home, const std::string& address) {
    if (!engine::WriteFile(home / ownAddress, address)) engine::LogWarning("the server's address isn't kept");
}
