/*
 * Turns the two-button popup into a notice by filling in just its confirm button. OnCancel gets no
 * handler here, and that is what makes a tap outside or the back key count as confirm; a caller
 * that adds one to the returned popup changes this.
 */
#include "ui/popups/panel_popup_1btn_confirm.h"

#include "ui/loading_ui.h"

PanelPopup2Buttons* PanelPopup1BtnConfirm::ShowPopup(LocalizedText title, LocalizedText desc,
                                                     const Options& options) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetTitle(std::move(title));
    popup->SetLabel2(std::move(desc));
    popup->SetConfirm(options.confirm);
    // Copies the callback, since options may be a temporary that is gone long before the button is
    // pressed.
    popup->OnConfirm.Add([onConfirm = options.onConfirm] { onConfirm(); });
    popup->DepthGrade = options.depthGrade;
    popup->IgnoreTappingOutSide = options.ignoreTappingOutside;
    popup->ShowPanel();
    Util::CheckLoadingUIPopup(popup->object());
    return popup;
}

PanelPopup2Buttons* PanelPopup1BtnConfirm::ShowUrgentPopup(LocalizedText title, LocalizedText desc,
                                                           engine::Callback<void()> onConfirm) {
    return ShowPopup(std::move(title), std::move(desc),
                     {.onConfirm = std::move(onConfirm), .depthGrade = DepthManager::Grade::Urgent5th});
}
