// Lists the heroes without whom a story can't be played, and leads to their lineages.
#pragma once

#include <vector>

#include "ui/zorvik_ui_modal_popup.h"

class PopupStageNeedUnit : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(const std::vector<int>& unitIds);  // Units ids
};
