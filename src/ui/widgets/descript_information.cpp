/*
 * Shows one message of a script at a time, fades it in and out, and calls back when it has closed.
 * ShowDescription stores the message and starts StayAndClose, which waits for the time or a tap,
 * then if needed for the player, fades out and calls Close. A skip goes straight to Close.
 * m_isShown is true from ShowDescription to Close and tells OnStarted and OnEnabled whether a
 * message is still due.
 */
#include "ui/widgets/descript_information.h"

#include "core/battle/running_script.h"
#include "core/looks/sounds_lib.h"
#include "engine/application.h"
#include "engine/device/sound.h"
#include "engine/drawing/text.h"
#include "engine/drawing/tint.h"
#include "engine/objects/tween.h"

COMPONENT(DescriptInformation)

constexpr float fadeTime = 0.5f;

void DescriptInformation::Describe(engine::ComponentClass& type) {
    type.Field("m_WaitingIcon", &DescriptInformation::m_WaitingIcon);
    type.Operation("OnClick", &DescriptInformation::OnClick);
}

void DescriptInformation::OnCreated() {
    m_label = object().GetInChildren<UILabelLocalized>(true);
    runningScript.OnSkip.Add({this, &DescriptInformation::OnSkip});
}
void DescriptInformation::OnStarted() {
    if (!m_isShown) object().SetActive(false);
}
// A message that was hidden with the whole screen is shown anew, since its script waits for the end.
void DescriptInformation::OnEnabled() {
    if (m_isShown) StartRoutine(StayAndClose());
}

void DescriptInformation::ShowDescription(Message message, engine::Callback<void()> onClosed) {
    object().SetActive(true);
    if (!m_label) return onClosed();
    const bool isOpen = !m_label->text().empty();
    m_message = std::move(message);
    const auto replaced = std::exchange(m_onClosed, std::move(onClosed));  // the callback of another script
    m_isShown = true;
    m_isTapped = false;
    m_label->SetContext(m_message.text);
    // A long text gets more time, 0.05 seconds a character: 60 characters need at least 3 seconds.
    m_fCheckTimesUpInterval =
        std::max(m_fCheckTimesUpInterval, 0.05f * static_cast<float>(text::Length(m_label->text())));

    // If the box is still open from an ongoing message, only the text fades in.
    engine::Object& fading = isOpen ? m_label->object() : object();
    engine::SetAlpha(m_label->object(), 1);  // the last message may have faded without the box
    engine::SetAlpha(fading, 0);
    engine::Tween::AlphaTo(fading, 1, {.time = fadeTime});
    // Also ends the routine that OnEnabled may have started above for the previous message.
    StopAllRoutines();
    StartRoutine(StayAndClose());
    // Called last, when the new message is fully set up, so that the script it replaced can go on.
    replaced();
}

engine::Routine DescriptInformation::StayAndClose() {
    ShowWaitingIcon(false);
    constexpr float grace = 0.8f;
    const double end = engine::Application::instance().time().now + m_fCheckTimesUpInterval + grace;
    co_await engine::Until(
        [this, end] { return m_isTapped || engine::Application::instance().time().now > end; });
    const auto waitsForPlayer = [this] {
        // Checked again during the wait, so switching to auto mode ends it as well as a tap.
        return m_message.waiting && !m_isTapped && !runningScript.isAuto();
    };
    if (waitsForPlayer()) {
        ShowWaitingIcon(true);
        co_await engine::While(waitsForPlayer);
        ShowWaitingIcon(false);
    }
    // From here on OnClick ignores taps, and a restart by OnEnabled doesn't wait for the player
    // again.
    m_message.waiting = false;
    if (!m_isTapped && runningScript.isAutoProcess && !runningScript.isFastForwardProcess)
        co_await engine::Seconds(1.5f);
    engine::Tween::AlphaTo(m_message.ongoing ? m_label->object() : object(), 0, {.time = fadeTime});
    co_await engine::Seconds(fadeTime);
    Close(false);
}

void DescriptInformation::Close(bool force) {
    m_isShown = false;
    // An ongoing message keeps its box and text, by which the next ShowDescription sees that the
    // box is open. A skip clears both all the same.
    if (force || !m_message.ongoing) {
        if (m_label) m_label->SetKey("");
        object().SetActive(false);
    }
    engine::TakeAndCall(m_onClosed);
}

void DescriptInformation::OnClick() {
    if (!m_isShown || !m_message.waiting || m_isTapped) return;
    m_isTapped = true;
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_enter());
}
void DescriptInformation::OnSkip(bool skip) {
    if (skip && object().IsActive()) Close(true);
}

void DescriptInformation::ShowWaitingIcon(bool show) const {
    if (m_WaitingIcon) m_WaitingIcon->SetActive(show);
}
