/*
 * Puts a question into a two-button popup and waits for the player; if the popup can't be created,
 * the result is false, as if the player had declined.
 */
#include "ui/popups/popup_question.h"

#include "ui/popups/panel_popup_2buttons.h"

engine::RoutineOf<bool> PopupQuestion::Ask(Question question) {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return false;
    // An empty title leaves the popup's title untouched.
    if (!question.title.IsEmpty()) popup->SetTitle(std::move(question.title));
    popup->SetLabel2(std::move(question.text));
    popup->SetYes(std::move(question.yes));
    popup->SetCancel(std::move(question.no));
    popup->DepthGrade = question.depth;
    popup->ShowPanel();
    co_return co_await WaitForYes(popup);
}
