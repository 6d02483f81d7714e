// A popup over the instances' hall that lists its pages: the states, or the days of the week.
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
        std::shared_ptr<engine::Texture> picture = {};  // the page's ground, where rows show one
        engine::Rect part = {};                         // the part of the picture that the row shows
    };
    // The callback gets the index of the chosen row.
    static void Show(const LocalizedText& title, const std::vector<Row>& rows,
                     const engine::Callback<void(int)>& onChosen);
};
