/*
 * Shows short messages that go away by themselves. The static functions differ in which Overlay
 * template they take; ShowOn then fills the toast, shows it and clears older ones from its place.
 * UpdateUI times the alpha tween on "BG", and the end of that tween destroys the object.
 * Destruction in turn runs the close callback, so a toast that fades out reports its end like one
 * that is closed.
 */
#include "ui/popups/panel_popup_center_text.h"

#include "core/scene_util.h"
#include "engine/objects/stage.h"
#include "engine/objects/tweener.h"
#include "ui/overlay.h"
#include "ui/ui_label_localized.h"

COMPONENT(PanelPopupCenterText)

// Removes older toasts that still fade in the same place, since their texts would mix with the new one.
static void ClearPlaceOf(const PanelPopupCenterText& toast) {
    const auto* const band = toast.object().Find("BG");
    for (const PanelPopupCenterText* const other :
         engine::Stage::Current().FindComponents<PanelPopupCenterText>()) {
        const auto* const fade = Util::GetSpecificComponent<engine::TweenAlpha>(&other->object(), "BG");
        // A toast without a duration has its tween disabled and so survives this, as does one
        // whose "BG" lies elsewhere.
        if (other != &toast && band && fade && fade->IsEnabled() &&
            fade->object().position() == band->position())
            other->object().DestroyNow();
    }
}

static PanelPopupCenterText* ShowOn(PanelPopupCenterText* toast, const LocalizedText& text,
                                    std::optional<float> duration, PanelPopupCenterText::Color color) {
    if (!toast) return nullptr;
    toast->UpdateUI(text, duration, color);
    toast->ShowNoBgPanel();
    ClearPlaceOf(*toast);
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

// The seconds that a toast stays at least, whatever duration its caller has chosen. Bytes are counted: an
// Asian letter has three, and says as much as three Latin ones.
static float TimeToRead(std::string_view text) {
    constexpr float toNotice = 0.6f, bytesInASecond = 30;
    return toNotice + static_cast<float>(text.size()) / bytesInASecond;
}

void PanelPopupCenterText::UpdateUI(const LocalizedText& text, std::optional<float> duration, Color color) {
    float toRead = 0;
    if (auto* const label = Util::GetSpecificComponent<UILabelLocalized>(&object(), "BG/Text")) {
        label->SetContext(text);
        // Measured after SetContext, so that the time follows the new text. Without a label it
        // stays 0 and the caller's duration alone counts.
        toRead = TimeToRead(label->text());
        label->style.outlineColor =
            color == Color::red ? engine::Color{0.75f, 0.05f, 0.03f} : engine::Color{0, 0, 0};
    }
    auto* const fade = Util::GetSpecificComponent<engine::TweenAlpha>(&object(), "BG");
    if (!fade) return;
    fade->SetEnabled(duration.has_value());
    // The caller's duration includes the fade, so the tween's own length is taken off the wait.
    // With a duration of 1 and a tween of 0.5 that leaves 0.5 seconds, but a text of 30 bytes
    // needs 0.6 + 30 / 30 = 1.6, and the larger value wins.
    fade->delay = std::max(duration.value_or(0) - fade->duration, toRead);
    fade->ResetToBeginning();
    // Cleared first, since a second UpdateUI on the same toast would otherwise add another
    // Destroy.
    fade->finished.Clear();
    fade->finished.Add({&object(), &engine::Object::Destroy});
}

void PanelPopupCenterText::OnCreated() {
    object().SetName("popup_center_text");
    HasBg = false;
}

void PanelPopupCenterText::OnDestroyed() { ClosePanelImpl(); }
