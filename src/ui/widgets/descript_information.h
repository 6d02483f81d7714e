// Where scripts tell what happens. The longer a message, the longer it stays; some wait for a tap after that.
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
        bool waiting = false;  // for the player, unless the script goes on without taps
        bool ongoing = false;  // the next one follows in the same box
    };
    void ShowDescription(Message message, engine::Callback<void()> onClosed = {});
    // Without force, a box that the next message needs stays.
    void Close(bool force);

    engine::Callback<void()> OnUpdateOnce;  // in the next frame

    void OnCreated() override;
    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override { engine::TakeAndCall(OnUpdateOnce); }

private:
    void OnClick();
    void OnSkip(bool skip);
    engine::Routine StayAndClose();
    void ShowWaitingIcon(bool show) const;

    engine::Ref<engine::Object> m_WaitingIcon;  // asks for the tap
    engine::Ref<UILabelLocalized> m_label;
    Message m_message;
    engine::Callback<void()> m_onClosed;
    bool m_isShown = false;
    bool m_isTapped = false;
    float m_fCheckTimesUpInterval = 1;  // seconds; that of the longest message so far
};
