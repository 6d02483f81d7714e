/*
 * Remembers how the button looks in the template and repaints it from one of two stored looks.
 * looks() reads sprite, height, position and label once; callers may change the copies, and
 * SetPressed or SetNormal applies them. SetClick goes through the parent's children, so buttons
 * form a group simply by having the same parent.
 */
#include "ui/widgets/buttons/zorvik_radio_button.h"

#include "engine/widgets/button.h"
#include "engine/widgets/sprite.h"
#include "ui/ui_label_localized.h"

COMPONENT(ZorvikRadioButton)

using ButtonState = engine::Button::State;

void ZorvikRadioButton::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &ZorvikRadioButton::SetClick);
}

ZorvikRadioButton::Looks& ZorvikRadioButton::looks() {
    // Read only once, before the first repaint: later the object may already wear the pressed
    // look.
    if (m_looks) return *m_looks;
    Look look;
    look.position = object().localPosition();
    if (const auto* const sprite = object().Get<engine::Sprite>()) {
        look.sprite = sprite->sprite();
        look.height = sprite->height();
    }
    if (const auto* const button = object().Get<engine::Button>())
        look.pressedSprite = button->sprite(ButtonState::pressed);
    if (const auto* const label = object().GetInChildren<UILabelLocalized>(true)) {
        look.hasGradient = label->style.hasGradient;
        look.gradientTop = label->style.gradientTop;
        look.gradientBottom = label->style.gradientBottom;
        look.color = label->color();
    }
    // Both start alike, so a press shows no difference until a caller has changed one of them.
    return m_looks.emplace(Looks{look, look});
}

void ZorvikRadioButton::Show(const Look& look) {
    if (auto* const button = object().Get<engine::Button>()) {
        button->SetSprite(ButtonState::normal, look.sprite);
        button->SetSprite(ButtonState::pressed, look.pressedSprite);
    }
    if (auto* const sprite = object().Get<engine::Sprite>()) sprite->SetHeight(look.height);
    object().SetLocalPosition(look.position);
    if (auto* const label = object().GetInChildren<UILabelLocalized>(true)) {
        label->style.hasGradient = look.hasGradient;
        label->style.gradientTop = look.gradientTop;
        label->style.gradientBottom = look.gradientBottom;
        label->SetColor(look.color);
    }
}

void ZorvikRadioButton::SetClick() {
    const engine::Object* const group = object().parent();
    // The others are released before this one is pressed, and listeners are told last, when the
    // whole group is up to date. Without a parent, only this button changes.
    for (int i = 0; group && i < group->childCount(); ++i) {
        auto* const sibling = group->Child(i)->Get<ZorvikRadioButton>();
        if (sibling && sibling != this) sibling->SetNormal();
    }
    SetPressed();
    OnClickCallback.Raise();
}
