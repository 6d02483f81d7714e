// A list of the hall's pages, over the hall: its states, or the days of the week.
#pragma once

#include "core/texts/localized_text.h"
#include "ui/zorvik_ui_modal_popup.h"

class InstanceList : public ZorvikUIModalPopup {
public:
    struct Row {
        LocalizedText name, levels;
        bool isCurrent = false, isCleared = false, isBright = true;
    };
    // The callback hears which row was chosen.
    static void Show(const LocalizedText& title, const std::vector<Row>& rows,
                     const engine::Callback<void(int)>& onChosen);
};
