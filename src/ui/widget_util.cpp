/*
 * Changes the visibility, texts, colours, pictures and clicks of widgets through the objects that
 * bear them. The setters look for the component they need and do nothing if it isn't there, so
 * callers needn't check a template first. The click functions are the exception, as they add a
 * button where there is none. Where a sprite and a button share an object, name and colour go to
 * both.
 */
#include "ui/widget_util.h"

#include "core/scene_util.h"
#include "engine/objects/template_machine.h"
#include "engine/widgets/button.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/sprite.h"
#include "ui/ui_label_localized.h"

namespace Util {

void SetObjectVisible(engine::Object* object, bool isActive) {
    if (object) object->SetActive(isActive);
}

void SetUILabel(engine::Object* object, LocalizedText text) {
    if (auto* const label = GetSpecificComponent<UILabelLocalized>(object))
        label->SetContext(std::move(text));
}
void SetUILabel(engine::Object* object, engine::Color color, LocalizedText text) {
    SetUILabel(object, std::move(text));
    // The two steps look for different components: the text needs a UILabelLocalized, the colour
    // any engine::Label.
    SetLabelColor(object, color);
}
void SetUILabels(std::span<engine::Object* const> labels, const std::vector<LocalizedText>& texts) {
    for (std::size_t i = 0; i < labels.size(); ++i) {
        // With three labels and two texts the third label is hidden and keeps its old text. Texts
        // beyond the last label are dropped.
        SetObjectVisible(labels[i], i < texts.size());
        if (i < texts.size()) SetUILabel(labels[i], texts[i]);
    }
}
void SetLabelColor(engine::Object* object, engine::Color color) {
    if (auto* const label = GetSpecificComponent<engine::Label>(object)) label->SetColor(color);
}

// Buttons show the looks of their states anew whenever they are touched, so that these change, too.
void SetUISprite(engine::Object* object, std::string_view spriteName) {
    if (auto* const sprite = GetSpecificComponent<engine::Sprite>(object)) sprite->SetSprite(spriteName);
    // Only the normal state gets the new name; the pictures of other states stay.
    if (auto* const button = GetSpecificComponent<engine::Button>(object))
        button->SetSprite(engine::Button::State::normal, spriteName);
}
void SetUISprite(engine::Object* object, engine::SpriteFrame frame) {
    // The states of a button aren't touched here, unlike in the overload that takes a name.
    if (auto* const sprite = GetSpecificComponent<engine::Sprite>(object)) sprite->SetFrame(std::move(frame));
}
void SetUISpriteColor(engine::Object* object, engine::Color color) {
    using engine::Button;
    if (auto* const sprite = GetSpecificComponent<engine::Sprite>(object)) sprite->SetColor(color);
    if (auto* const button = GetSpecificComponent<Button>(object))
        for (const auto state : {Button::State::normal, Button::State::hover, Button::State::pressed})
            button->SetColor(state, color);
}
void SetUIGauge(engine::Object* object, float share) {
    auto* const sprite = GetSpecificComponent<engine::Sprite>(object);
    if (!sprite) return;
    // A bar that isn't awake yet would replace the sprite's share by its own value.
    engine::Object* const around = object->parent();
    auto* const bar = around ? around->Get<engine::ProgressBar>() : nullptr;
    // The bar is set only if this sprite is its fill; another sprite that merely lies under a bar
    // must not move it.
    if (bar && bar->fill() == sprite) bar->SetValue(share);
    // Set after the bar, so that the sprite ends with exactly this share, and also works without a
    // bar.
    sprite->fillAmount = share;
}
void SetUITexture(engine::Object* object, std::shared_ptr<engine::Texture> texture) {
    if (auto* const view = GetSpecificComponent<engine::TextureView>(object))
        view->SetTexture(std::move(texture));
}

void SetButtonEnable(engine::Object* object, bool isEnable) {
    // Switches the component and not the object, so the button's picture stays in sight.
    if (auto* const button = GetSpecificComponent<engine::Button>(object)) button->SetEnabled(isEnable);
}
void SetButtonClick(engine::Object* object, engine::Callback<void()> callback) {
    if (object) object->GetOrAdd<engine::Button>()->clicked.Add(std::move(callback));
}
void ReplaceButtonClick(engine::Object* object, engine::Callback<void()> callback) {
    if (!object) return;
    // Must come before the new callback is added, or that would be cleared as well.
    object->GetOrAdd<engine::Button>()->clicked.Clear();
    SetButtonClick(object, std::move(callback));
}
void SendFsmEvent(engine::Object* object, std::string_view event) {
    if (auto* const machine = GetSpecificComponent<engine::TemplateMachine>(object)) machine->Send(event);
}

}  // namespace Util
