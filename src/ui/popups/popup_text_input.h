// Asks the player for a line of text.
//
//     const auto name = co_await PopupTextInput::Ask({.title = "국명 입력"});
//     if (!name) co_return;  // the player has closed the popup
#pragma once

#include <optional>

#include "core/date_time.h"
#include "core/texts/localized_text.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupTextInput : public ZorvikUIModalPopup {
public:
    struct Question {
        LocalizedText title, subTitle = {};
        LocalizedText emptyText = {};  // the text in the empty field
        // the refusal of an empty text; without one an empty text is accepted
        LocalizedText notInputAlertText = {};
        std::string defaultValue = {};  // the first value, such as a name that was refused a moment ago
        DepthManager::Grade depth = DepthManager::Grade::Normal5th;
        int limitTimeSec = 0;          // the time to answer; 0: no limit
        LocalizedText expireMsg = {};  // tells that the time is over
    };

    static void Describe(engine::ComponentClass& type);
    // Gives none when the player has closed the popup, or has read that the time is over. A new question
    // replaces one that is still open.
    static engine::RoutineOf<std::optional<std::string>> Ask(Question question);
    static void Close();

    void OnUpdate() override;

private:
    struct Outcome {
        std::optional<std::string> text;
        bool isLate = false;
    };

    void Fill(const Question& question);
    void Confirm();

    static inline engine::Ref<PopupTextInput> s_open;
    std::shared_ptr<Outcome> m_outcome = std::make_shared<Outcome>();  // the outcome outlives the popup
    LocalizedText m_notInputAlertText;
    DateTime m_end;
    TimeSpan m_limit;
};

// Takes the code of a coupon, whose rewards come by mail.
class PanelPopupCoupon : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void UseCoupon();
};
