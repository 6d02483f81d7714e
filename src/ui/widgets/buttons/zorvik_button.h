// A button that shows whether it is selected, as tabs do. The names of its pictures end with "_s" (selected)
// or "_n", followed by "_n", "_o" or "_p" for normal, hovered and pressed: "tab_s_p".
#pragma once

#include "engine/widgets/button.h"

class ZorvikButton : public engine::Button {
public:
    static void Describe(engine::ComponentClass& type);

    engine::Event<ZorvikButton&> OnButtonClicked;

    void UpdateButtonUI(bool selected);
    void UpdateButtonSprites(bool selected);
    void UpdateTextColor(bool selected);

    // Colours of the button's labels.
    engine::Color selectedColorTop{1, 227 / 255.0f, 143 / 255.0f},
        selectedColorBottom{229 / 255.0f, 144 / 255.0f, 0};
    engine::Color unselectedColor{143 / 255.0f, 138 / 255.0f, 135 / 255.0f};

    void OnCreated() override;

private:
    void RaiseClicked() { OnButtonClicked.Raise(*this); }
};
