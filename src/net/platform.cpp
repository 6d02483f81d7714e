#include "net/platform.h"

#include <random>

#include "core/build.h"
#include "core/enums/platform.h"
#include "core/outside_pages.h"
#include "core/texts/languages.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "net/regional_platform.h"
#include "ui/popups/panel_popup_2buttons.h"

using EnumData::QBErrorCode;

namespace {

std::unique_ptr<Platform> platformInUse;

constexpr const char* accountKey = "LOCAL_ACCOUNT";
constexpr const char* isLoggedInKey = "LOCAL_ACCOUNT_LOGGED_IN";
constexpr const char* isLinkedKey = "LOCAL_ACCOUNT_LINKED";
constexpr const char* isClosedKey = "LOCAL_ACCOUNT_CLOSED";
constexpr const char* isInGamesKey = "LOCAL_ACCOUNT_IN_GAMES";

std::string NewAccount() {
    std::random_device random;
    return std::to_string(
        std::uniform_int_distribution(10'000'000'000'000'000, 99'999'999'999'999'999)(random));
}

}  // namespace

Platform& Platform::instance() {
    if (!platformInUse) platformInUse = std::make_unique<DesktopPlatform>();
    return *platformInUse;
}
void Platform::SetInstance(std::unique_ptr<Platform> platform) { platformInUse = std::move(platform); }

void Platform::Tell(std::string_view message, const std::string& text) const {
    const auto listener = listeners.find(message);
    if (listener != listeners.end()) engine::Guard(message, [&] { listener->second(text); });
}

QBLoginType DesktopPlatform::GetLoginType() const {
    if (!engine::Stored().GetBool(isLoggedInKey)) return QBLoginType::none;
    return engine::Stored().GetBool(isLinkedKey) ? QBLoginType::googlePlus : QBLoginType::guest;
}
bool DesktopPlatform::IsGamePlatformOn() const { return engine::Stored().GetBool(isInGamesKey); }
bool DesktopPlatform::IsAuthCrashError(int errorCode) const {
    return errorCode == static_cast<int>(QBErrorCode::CODE_NOT_FOUND_LOGIN_INFO);
}

std::future<json::value> DesktopPlatform::Call(std::string_view method, const json::array& arguments) {
    if (method == "showEndingBanner") return AskToLeave();
    std::promise<json::value> answer;
    if (!m_store) m_store = std::make_unique<DesktopStore>();
    if (m_store->Call(method, arguments)) {
        answer.set_value(json::object());
        return answer.get_future();
    }
    answer.set_value(Answer(method, arguments));
    return answer.get_future();
}

json::value DesktopPlatform::Answer(std::string_view method, const json::array& arguments) {
    if (method == "enterKiv" && GetLoginType() == QBLoginType::none)
        return {{"errorCode", static_cast<int>(QBErrorCode::CODE_NOT_FOUND_LOGIN_INFO)}};
    if (method == "login" && engine::Stored().GetBool(isClosedKey))
        return {{"errorCode", static_cast<int>(QBErrorCode::CODE_WITHDRAWAL_PROCESSING_BY_THE_USER)}};
    if (method == "login" || method == "recoverUser") {
        if (!engine::Stored().HasKey(accountKey)) engine::Stored().SetText(accountKey, NewAccount());
        if (engine::Stored().GetBool(isLoggedInKey)) engine::Stored().SetBool(isLinkedKey, true);
        engine::Stored().SetBool(isLoggedInKey, true);
        engine::Stored().SetBool(isClosedKey, false);
    }
    if (method == "unregisterService") {
        engine::Stored().SetBool(isLoggedInKey, false);
        engine::Stored().SetBool(isClosedKey, true);
    }
    if (method == "connectGamePlatform") engine::Stored().SetBool(isInGamesKey, true);
    if (method == "logoutGamePlatform") engine::Stored().SetBool(isInGamesKey, false);
    if (method == "logout") {
        engine::Stored().SetBool(isLoggedInKey, false);
        return {{"status", ToInt(VQRStatusCode::LOGOUT_SUCCESS)}};
    }
    if (method == "vqrPlatformLogin") {
        constexpr int ownChannel = 1;
        if (!engine::Stored().HasKey(accountKey)) engine::Stored().SetText(accountKey, NewAccount());
        return {{"status", ToInt(VQRStatusCode::LOGIN_SUCCESS)},
                {"data", {{"citykey", engine::Stored().GetText(accountKey)}, {"channelid", ownChannel}}}};
    }
    if (method == "getUserInfo") {
        const std::string account = engine::Stored().GetText(accountKey);
        return {{"result",
                 {{"qbsn", account},
                  {"qbToken", Util::GetDeviceId()},
                  {"brxCode", account},
                  {"qbsnUserInfo", {{"email", account + "@localhost"}}}}}};
    }
    if (method == "loadLocatedCountry") return {{"result", {{"country", Util::GetCountryCodeTo2letter()}}}};
    if (method == "requestPermissions") return {{"grantResults", {0}}};
    if (method == "showWeb") Util::OpenPage(std::string(arguments.at(1).as_string()));
    return json::object();
}

std::future<json::value> DesktopPlatform::AskToLeave() {
    const auto answer = std::make_shared<std::promise<json::value>>();
    if (auto* const popup = PanelPopup2Buttons::CreateInstance()) {
        popup->SetTitle("종료");
        popup->SetLabel1("게임을 종료하시겠습니까?");
        popup->OnYes.Add([answer] { answer->set_value({{"exit", true}}); });
        popup->OnCancel.Add([answer] { answer->set_value(json::object()); });
        popup->ShowPanel();
    }
    return answer->get_future();
}
