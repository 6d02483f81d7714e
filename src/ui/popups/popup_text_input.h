// Asks the player for a line of text.
//
//     const auto name = co_await PopupTextInput::Ask({.title = "국명 입력"});
//     if (!name) co_return;  // thought better of it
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
        LocalizedText emptyText = {};          // stands in the empty field
        LocalizedText notInputAlertText = {};  // refuses an empty text; without it that is an answer, too
        std::string defaultValue = {};         // such as what was refused a moment ago
        DepthManager::Grade depth = DepthManager::Grade::Normal5th;
        int limitTimeSec = 0;          // the player has so long; 0: any time
        LocalizedText expireMsg = {};  // tells that it is over
    };

    static void Describe(engine::ComponentClass& type);
    // None when the player has closed it, or has read that the time is over. A new question takes the place
    // of one that is still open.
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
    std::shared_ptr<Outcome> m_outcome = std::make_shared<Outcome>();  // outlives the popup
    LocalizedText m_notInputAlertText;
    DateTime m_end;
    TimeSpan m_limit;
};

// Takes the code of a coupon. What it is worth comes by mail.
class PanelPopupCoupon : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void UseCoupon();
};
