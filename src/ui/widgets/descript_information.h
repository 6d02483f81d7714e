// Shows the messages of scripts. A longer message stays longer; some messages then wait for a tap.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"
#include "ui/ui_label_localized.h"

class DescriptInformation : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    struct Message {
        LocalizedText text;
        bool waiting = false;  // waits for a tap, unless the script runs without taps
        bool ongoing = false;  // the next message follows in the same box
    };
    void ShowDescription(Message message, engine::Callback<void()> onClosed = {});
    // Closes the message. Without force, the box stays if the next message needs it.
    void Close(bool force);

    engine::Callback<void()> OnUpdateOnce;  // called once, in the next frame

    void OnCreated() override;
    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override { engine::TakeAndCall(OnUpdateOnce); }

private:
    void OnClick();
    void OnSkip(bool skip);
    engine::Routine StayAndClose();
    void ShowWaitingIcon(bool show) const;

    engine::Ref<engine::Object> m_WaitingIcon;  // the sign that asks for a tap
    engine::Ref<UILabelLocalized> m_label;
    Message m_message;
    engine::Callback<void()> m_onClosed;
    bool m_isShown = false;
    bool m_isTapped = false;
    float m_fCheckTimesUpInterval = 1;  // the seconds that messages stay: those of the longest so far
};
