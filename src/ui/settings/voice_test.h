// Lets the player hear the own microphone, in a voice room for nobody else.
#pragma once

#include "engine/objects/object.h"

class VoiceTest : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnCreated() override;
    void OnEnabled() override { ShowState(); }
    void OnUpdate() override;
    void OnDestroyed() override { Leave(); }

private:
    void OnBtnTest();
    void Leave();
    void ShowState() const;
    void ShowSpeaking(std::uint64_t uid, bool isSpeaking) const;

    bool m_isTesting = false;  // the voice room is that of this test
};
