/*
 * Puts a label on the UI root for a while, managed by a component on the object it is about.
 */
#include "ui/show_info_msg.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "ui/construction.h"
#include "ui/ui_label_localized.h"

COMPONENT(ShowInfoMsg)

ShowInfoMsg& ShowInfoMsg::On(engine::Object& about, const LocalizedText& text, float seconds) {
    ShowInfoMsg& message = *about.GetOrAdd<ShowInfoMsg>();
    message.StopAllRoutines();
    // Removes the former label once its timer has stopped; otherwise the old timer could take away
    // the new line early.
    message.OnDisabled();
    message.StartRoutine(message.Show(text, seconds));
    return message;
}

// Takes the text by value, because the routine outlives the call that passed it.
engine::Routine ShowInfoMsg::Show(LocalizedText text, float seconds) {
    m_message = Util::InstantiateOnUIRoot(PrefabsLib::m_infoMsgLabel());
    if (auto* const label = Util::GetSpecificComponent<UILabelLocalized>(m_message, "Label"))
        label->SetContext(std::move(text));
    co_await engine::RealSeconds(seconds);
    OnDisabled();
}

void ShowInfoMsg::OnDisabled() {
    if (m_message) m_message->Destroy();
    // Makes isPlaying() false and a repeated call harmless.
    m_message = nullptr;
}
