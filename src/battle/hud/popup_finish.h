// Victory or defeat, in every mode.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupFinish : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    // Shows the end once for each battle; `why` is the condition that has decided it, where that is told.
    void ShowFinishPanel(bool isWin, const std::string& why = {});
    void ShowResult() const;  // again, when a server has decided otherwise
    void OnTappingOutSide() override {}
};
