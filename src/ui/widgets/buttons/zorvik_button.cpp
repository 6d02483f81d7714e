/*
 * Derives the pictures of all four states from the name of the current one and recolours the
 * labels to match the selection. UpdateButtonUI does both. The engine's click is passed on as
 * OnButtonClicked together with the button itself, so that one listener can serve many buttons.
 */
#include "ui/widgets/buttons/zorvik_button.h"

#include "engine/widgets/sprite.h"
#include "ui/ui_label_localized.h"

COMPONENT(ZorvikButton)

void ZorvikButton::Describe(engine::ComponentClass& type) {
    Button::Describe(type);
    type.Field("selectedColorTop", &ZorvikButton::selectedColorTop);
    type.Field("selectedColorBottom", &ZorvikButton::selectedColorBottom);
    type.Field("unselectedColor", &ZorvikButton::unselectedColor);
}

void ZorvikButton::OnCreated() { clicked.Add({this, &ZorvikButton::RaiseClicked}); }

void ZorvikButton::UpdateButtonUI(bool selected) {
    UpdateButtonSprites(selected);
    UpdateTextColor(selected);
}

// Turns "tab_n_p" into "tab".
static std::string_view WithoutSuffixes(std::string_view sprite) {
    // The minimum keeps short names from wrapping below zero: "tab" gives end 0 and stays whole,
    // while "tab_s_p" gives end 3 and loses "_s_p".
    const std::size_t end = sprite.size() - std::min<std::size_t>(sprite.size(), 4);
    const std::string_view suffixes = sprite.substr(end);
    const bool hasThem = suffixes.size() == 4 && suffixes[0] == '_' && suffixes[2] == '_' &&
                         (suffixes[1] == 'n' || suffixes[1] == 's') &&
                         std::string_view("nop").find(suffixes[3]) != std::string_view::npos;
    return hasThem ? sprite.substr(0, end) : sprite;
}

void ZorvikButton::UpdateButtonSprites(bool selected) {
    const auto* const picture = dynamic_cast<const engine::Sprite*>(target());
    // Without a normal picture of its own, the button goes by the name of its target's sprite.
    const std::string& shown =
        sprite(State::normal).empty() && picture ? picture->sprite() : sprite(State::normal);
    const std::string name = std::string(WithoutSuffixes(shown)) + (selected ? "_s" : "_n");
    SetSprite(State::normal, name + "_n");
    SetSprite(State::disabled, name + "_n");
    SetSprite(State::hover, name + "_o");
    SetSprite(State::pressed, name + "_p");
}

void ZorvikButton::UpdateTextColor(bool selected) {
    for (auto* const label : object().GetAllInChildren<UILabelLocalized>(true)) {
        label->style.hasGradient = selected;
        // An unselected label gets the same colour at both ends, so nothing of the selected
        // gradient stays behind.
        label->style.gradientTop = selected ? selectedColorTop : unselectedColor;
        label->style.gradientBottom = selected ? selectedColorBottom : unselectedColor;
        label->SetColor(selected ? engine::Color() : unselectedColor);
    }
}
