#include "ui/popups/panel_popup_center_text.h"

#include "core/scene_util.h"
#include "engine/objects/tweener.h"
#include "ui/overlay.h"
#include "ui/ui_label_localized.h"

COMPONENT(PanelPopupCenterText)

static PanelPopupCenterText* ShowOn(PanelPopupCenterText* toast, const LocalizedText& text,
                                    std::optional<float> duration, PanelPopupCenterText::Color color) {
    if (!toast) return nullptr;
    toast->UpdateUI(text, duration, color);
    toast->ShowNoBgPanel();
    return toast;
}

void PanelPopupCenterText::Show(const LocalizedText& text, float duration, Color color) {
    ShowOn(Overlay::InstantiateCenterPopupText(), text, duration, color);
}
void PanelPopupCenterText::ShowInputIgnored(const LocalizedText& text, float duration, Color color) {
    ShowOn(Overlay::InstantiateCenterPopupTextNoInput(), text, duration, color);
}
void PanelPopupCenterText::ShowCenterMiddle(const LocalizedText& text, float duration, Color color) {
    ShowOn(Overlay::InstantiateCenterMiddleAutoPopupText(), text, duration, color);
}
PanelPopupCenterText* PanelPopupCenterText::ShowAndNoHide(const LocalizedText& text, Color color) {
    return ShowOn(Overlay::InstantiateCenterPopupText(), text, std::nullopt, color);
}

void PanelPopupCenterText::UpdateUI(const LocalizedText& text, std::optional<float> duration, Color color) {
    if (auto* const label = Util::GetSpecificComponent<UILabelLocalized>(&object(), "BG/Text")) {
        label->SetContext(text);
        label->style.outlineColor =
            color == Color::red ? engine::Color{0.75f, 0.05f, 0.03f} : engine::Color{0, 0, 0};
    }
    auto* const fade = Util::GetSpecificComponent<engine::TweenAlpha>(&object(), "BG");
    if (!fade) return;
    fade->SetEnabled(duration.has_value());
    fade->delay = duration.value_or(0) - fade->duration;
    fade->ResetToBeginning();
    fade->finished.Clear();
    fade->finished.Add({&object(), &engine::Object::Destroy});
}

void PanelPopupCenterText::OnCreated() {
    object().SetName("popup_center_text");
    HasBg = false;
}

void PanelPopupCenterText::OnDestroyed() { ClosePanelImpl(); }
