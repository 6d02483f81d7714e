// A label that is given keys in place of texts. It shows them in the player's language, also when that
// changes.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/widgets/label.h"

class UILabelLocalized : public engine::Label {
public:
    static void Describe(engine::ComponentClass& type);

    void SetKey(std::string_view key) { SetContext(LocalizedText(key)); }
    void SetContext(LocalizedText text) { SetParts({std::move(text)}); }
    // Adds a text behind the others, such as a line of a list.
    void Append(LocalizedText text);
    void AppendLine() { Append("\n"); }

    // The last key, as it was given.
    const std::string& key() const;
    // Turns translation off for names, chat and other texts that are no keys.
    void SetTransalatable(bool translates);

    void LocalizeNow();

private:
    const std::vector<LocalizedText>& parts() const { return m_parts; }
    void SetParts(const std::vector<LocalizedText>& parts);

    std::vector<LocalizedText> m_parts;
    bool m_translates = true;
};
