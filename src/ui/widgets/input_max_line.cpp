/*
 * Cuts the text just before the line break that would begin one line too many.
 */
#include "ui/widgets/input_max_line.h"

#include "engine/widgets/text_input.h"

COMPONENT(InputMaxLine)

void InputMaxLine::Describe(engine::ComponentClass& type) {
    type.Field("MAX_LINE", &InputMaxLine::m_maxLine);
    type.Operation("OnTextChanged", &InputMaxLine::OnTextChanged);
}

void InputMaxLine::OnTextChanged() {
    auto* const input = object().Get<engine::TextInput>();
    if (!input) return;
    const std::string& text = input->value();
    std::size_t end = text.find('\n');
    // With a limit of 3 the search ends at the third break, so four lines lose the last one. Text
    // with fewer breaks is not written back.
    for (int line = 1; line < m_maxLine && end != std::string::npos; ++line) end = text.find('\n', end + 1);
    if (end != std::string::npos) input->SetValue(text.substr(0, end));
}
