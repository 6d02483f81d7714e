// A list of the hall's pages, over the hall: its states, or the days of the week.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/math.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace engine {
class Texture;
}

class InstanceList : public ZorvikUIModalPopup {
public:
    struct Row {
        LocalizedText name, levels;
        bool isCurrent = false, isCleared = false, isBright = true;
        std::shared_ptr<engine::Texture> picture = {};  // what the page looks like, if the rows shall show it
        engine::Rect part = {};                    // of that picture
    };
    // The callback hears which row was chosen.
    static void Show(const LocalizedText& title, const std::vector<Row>& rows,
                     const engine::Callback<void(int)>& onChosen);
};
