/*
 * Checks typed texts through CheckString and words the refusal. IsValidMessage shows the notice
 * itself and returns only yes or no, while FaultOfSetName leaves showing to its caller and returns
 * an empty text for a good name.
 */
#include "ui/messages/message_check.h"

#include "core/client_const.h"
#include "core/looks/filter_manager.h"
#include "ui/popups/panel_popup_center_text.h"

using EnumData::StringValidation;

bool Util::IsValidMessage(std::string_view message, int letters, std::string_view emptyText) {
    const auto refuse = [](const LocalizedText& text) {
        if (!text.IsEmpty()) PanelPopupCenterText::ShowInputIgnored(text, 1.6f);
        return false;
    };
    // An empty emptyText refuses silently.
    if (message.empty()) return refuse(emptyText);
    // For 10 letters the limit passed is 21, while the notice names 10 and 20.
    const StringValidation fault = CheckString(message, 2 * letters + 1, true);
    if (fault == StringValidation::OverRange)
        return refuse({"한글 {0}자 / 영어 {1}자 이내로 입력해 주세요.", letters, 2 * letters});
    if (fault == StringValidation::Invalid) return refuse("부적절한 단어가 포함되어 있습니다.");
    return true;
}

LocalizedText Util::FaultOfSetName(std::string_view name) {
    constexpr int width = ClientConst::QuickSlotNameLen;
    static_assert(width == ClientConst::QUICK_BATTLEDECK_NAME_MAX_LENGTH);  // decks have sets of heroes
    switch (CheckString(name, width, false)) {
        case StringValidation::Invalid:
            return "부적절한 단어가 포함되어 있습니다.";
        case StringValidation::NotMarketLanguage:
            // The name is tested again without its spaces. One that had none, or consists only of
            // spaces, keeps the fault.
            if (std::string letters(name);
                std::erase(letters, ' ') > 0 && !letters.empty() && IsVaildMarketLanguage(letters))
                return {};  // proposed names have a space, too
            return "소속 국가 언어와 영어, 숫자만 사용할 수 있습니다.";
        case StringValidation::OverRange:
            return "한글 5자 / 영어 10자 이내로 입력해 주세요.";
        default:
            return {};
    }
}
