/*
 * Turns the store's messages into answers that a routine can wait for. Ask listens for a pair of
 * messages, calls the platform and waits for whichever comes first or for the time to run out.
 * Sell doesn't wait: its outcome goes to listeners that ZorvikIABManager sets. Where HasNoStore
 * holds, the platform isn't called at all and the answers are made up here.
 */
#include "commerce/purchase/store_back_end.h"

#include "core/build.h"
#include "net/platform.h"

namespace {

// China's builds have no store: they show what one would look like and sell nothing.
bool HasNoStore() { return Util::GetCountryCode() == EnumData::CountryCode::CHN; }

// Has the shape that Inventory::Read expects, pairs of an id and a record's text. With no
// purchases in it, nothing is left to settle at the start.
json::value ShownWithoutStore() {
    constexpr const char* id = "editor_9700008";
    const json::object product{{"itemType", "inapp"},
                               {"sku", id},
                               {"type", "inapp"},
                               {"price", "₩10,000"},
                               {"priceMicros", "10000000000"},
                               {"title", "한정 꾸러미1 (Zorvik online)"},
                               {"currencyCode", "KRW"},
                               {"description", "한정 판매! 4400 금전 100 공적 가죽 20개 공예 도구 2개"},
                               {"json", "{}"}};
    return {{"skuMap", json::array(1, {id, ToJson(product)})}, {"purchaseMap", json::array()}};
}

}  // namespace

namespace StoreBackEnd {

std::string_view GetMarketName() { return HasNoStore() ? "EDT" : "GP"; }
std::string_view GetMarketDescription() { return HasNoStore() ? "Editor" : "Google Play"; }

engine::RoutineOf<Answer> Ask(std::string method, json::array arguments, std::string subject) {
    if (HasNoStore()) {
        if (method == "QueryInventory") co_return Answer{true, ToJson(ShownWithoutStore())};
        // Other questions succeed with their first argument as the text, or with an empty text
        // when there are none, as from Start.
        co_return Answer{true, arguments.empty() ? "" : std::string(arguments[0].as_string())};
    }
    constexpr float patience = 60;
    // Shared with both listeners and the condition below, so that it lives as long as one of them
    // does.
    const auto answer = std::make_shared<std::optional<Answer>>();
    const std::string succeeded = "On" + subject + "Succeed", failed = "On" + subject + "Failed";
    auto& listeners = Platform::instance().listeners;
    // Both listeners have to be there before Call, or an answer given during the call would be
    // lost. A second question on the same subject would replace them, so only one may wait at a
    // time.
    listeners[succeeded] = [answer](const std::string& text) { *answer = {true, text}; };
    listeners[failed] = [answer](const std::string& text) { *answer = {false, text}; };
    Platform::instance().Call(method, arguments);
    const double end = engine::Application::instance().time().sinceStart + patience;
    co_await engine::Until([answer, end] {
        return answer->has_value() || engine::Application::instance().time().sinceStart > end;
    });
    // After this, an answer that comes too late no longer reaches these listeners.
    for (const std::string& message : {succeeded, failed}) Platform::instance().listeners.erase(message);
    // Written like the store's own errors, code before the colon: GetErrorMessage reads the 2 and
    // picks the third message.
    constexpr const char* noAnswer = "2:the store doesn't answer";
    co_return answer->value_or(Answer{false, noAnswer});
}

engine::RoutineOf<Answer> Start() {
    if (!HasNoStore()) Platform::instance().Call("enableDebugLogging", {Debug::isDebugBuild});
    return Ask("InitIabHelper", {}, "BillingInit");
}

bool Sell(std::string_view method, std::string_view itemId, std::string_view payload) {
    if (HasNoStore()) return false;
    Platform::instance().Call(method, {itemId, payload});
    return true;
}

std::string GetErrorMessage(std::string_view error) {
    if (HasNoStore()) return "Editor - Error";
    // Takes what stands before the colon, "-1005" from "-1005:canceled"; without a colon find
    // gives npos and the whole text is tried.
    const auto code = text::Parse<int>(text::Trim(error.substr(0, error.find(':'))));
    if (!code) return {};
    constexpr const char* canceled = "결제를 취소하셨습니다.";
    constexpr const char* messages[] = {"정상적으로 결제되었습니다.",
                                        canceled,
                                        "결제 서버와 통신에 실패했습니다.",
                                        "결제 API 버전이 달라 요청된 처리를 할 수 없습니다.",
                                        "구매할 수 없는 상품입니다.",
                                        "앱이 변조되었거나 인증되지 않았습니다.",
                                        "결제 API에서 치명적 에러가 발생했습니다.",
                                        "이미 보유한 상품이라 구매가 불가능합니다.",
                                        "보유하지 않은 상품은 사용할 수 없습니다."};
    // The code is the place in the list, so the order of the messages must not change.
    if (*code >= 0 && *code < static_cast<int>(std::size(messages))) return messages[*code];
    // Has to come before the range from -1010 to -1001, which includes it and would show the bare
    // code.
    if (*code == -1005) return canceled;
    if (*code == -2000) return "구글 플레이 스토어 업데이트가 필요합니다.";
    const bool isInternal = (*code >= -1010 && *code <= -1001) || (*code >= -9999 && *code <= -9997);
    return isInternal ? "ErrorCode: " + std::to_string(*code) : "";
}

}  // namespace StoreBackEnd
