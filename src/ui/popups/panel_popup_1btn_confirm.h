// Notices with one button. Closing a notice in any way counts as pressing its button.
//
//     PanelPopup1BtnConfirm::ShowPopup("로그아웃", "성공적으로 로그아웃 되었습니다.", {.onConfirm =
//     Util::Restart});
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

namespace PanelPopup1BtnConfirm {

struct Options {
    engine::Callback<void()> onConfirm = {};
    LocalizedText confirm = "확인";
    DepthManager::Grade depthGrade = DepthManager::Grade::Normal5th;
    bool ignoreTappingOutside = false;  // the back key still closes the notice
};
PanelPopup2Buttons* ShowPopup(LocalizedText title, LocalizedText desc, const Options& options = {});
// Shows a notice that can be answered whatever else has stopped the input.
PanelPopup2Buttons* ShowUrgentPopup(LocalizedText title, LocalizedText desc,
                                    engine::Callback<void()> onConfirm);

}  // namespace PanelPopup1BtnConfirm

namespace PanelPopupConfirm = PanelPopup1BtnConfirm;
