// Victory or defeat, in every mode.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupFinish : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    void ShowFinishPanel(bool isWin);  // shows the end once for each battle
    void ShowResult() const;           // again, when a server has decided otherwise
    void OnTappingOutSide() override {}
};
