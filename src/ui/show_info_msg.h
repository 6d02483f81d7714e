// A short line on the screen that needs no answer, for something that an object of the scene is about. The
// next one for the same object takes its place.
//
//     ShowInfoMsg::On(object(), "이동할 수 없는 구간입니다.", 0.8f);
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class ShowInfoMsg : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    static ShowInfoMsg& On(engine::Object& about, const LocalizedText& text, float seconds);  // of real time
    bool isPlaying() const { return m_message != nullptr; }

    void OnDisabled() override;

private:
    engine::Routine Show(LocalizedText text, float seconds);
    engine::Ref<engine::Object> m_message;
};
