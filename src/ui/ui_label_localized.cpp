/*
 * Keeps a label's text as a list of parts and builds the shown text from them. The setters store
 * their change and then call LocalizeNow, which joins the parts in order. A listener registered at
 * program start does the same for the labels on the stage when the language changes.
 */
#include "ui/ui_label_localized.h"

#include "core/texts/localization.h"
#include "engine/objects/stage.h"
#include "engine/widgets/text_input.h"

// A template's text is a key.
static bool ReadField(engine::Object&, std::string_view text, std::vector<LocalizedText>& parts) {
    parts.assign(1, LocalizedText(text));
    return true;
}

void UILabelLocalized::Describe(engine::ComponentClass& type) {
    Label::Describe(type);
    type.Copied(&UILabelLocalized::m_translates);
    type.Field("text", &UILabelLocalized::parts, &UILabelLocalized::SetParts);
}
COMPONENT(UILabelLocalized)

void UILabelLocalized::SetParts(const std::vector<LocalizedText>& parts) {
    m_parts = parts;
    // An empty list leaves the last text standing, where LocalizeNow would blank it.
    if (!parts.empty()) LocalizeNow();
}

void UILabelLocalized::Append(LocalizedText text) {
    m_parts.push_back(std::move(text));
    LocalizeNow();
}

const std::string& UILabelLocalized::key() const {
    // Static, because the returned reference must outlive the call.
    static const std::string none;
    return m_parts.empty() ? none : m_parts.back().key();
}

void UILabelLocalized::SetTransalatable(bool translates) {
    m_translates = translates;
    LocalizeNow();
}

void UILabelLocalized::LocalizeNow() {
    std::string text;
    for (const LocalizedText& part : m_parts) text += part.Build(m_translates);
    // The label of an input field holds the text that stands there before anything is typed.
    engine::TextInput* const input = object().GetInParents<engine::TextInput>();
    // Only the field's own label is diverted to the placeholder; another label inside the same
    // field still sets its text itself.
    if (input && input->label() == this) {
        input->SetPlaceholder(text);
    } else {
        SetText(text);
    }
}

// All labels change with the language.
static const bool follows = [] {
    Localization::changed.Add([] {
        for (UILabelLocalized* const label : engine::Stage::Current().FindComponents<UILabelLocalized>(true))
            label->LocalizeNow();
    });
    return true;
}();
