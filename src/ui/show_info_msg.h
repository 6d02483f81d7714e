// Shows a short line about an object of the scene, which needs no answer. A new line for the same object
// replaces the last.
//
//     ShowInfoMsg::On(object(), "이동할 수 없는 구간입니다.", 0.8f);
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class ShowInfoMsg : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    // seconds of real time
    static ShowInfoMsg& On(engine::Object& about, const LocalizedText& text, float seconds);
    bool isPlaying() const { return m_message != nullptr; }

    void OnDisabled() override;

private:
    engine::Routine Show(LocalizedText text, float seconds);
    engine::Ref<engine::Object> m_message;
};
