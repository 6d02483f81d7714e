/*
 * Fills a message's values into its key, translating both on request.
 */
#include "core/texts/localized_text.h"

#include "core/texts/josa.h"
#include "core/texts/localization.h"

std::string LocalizedText::Build(bool translates) const {
    std::string format = translates ? Localization::Get(m_key) : m_key;
    // Without values the text is returned as it stands, so braces and particle markers in it are
    // not worked on.
    if (m_values.empty()) return format;

    std::vector<std::string> texts;
    texts.reserve(m_values.size());  // the values below point into it
    std::vector<FormatValue> values;
    for (const Value& value : m_values) {
        if (const auto* const text = std::get_if<std::string>(&value)) {
            texts.push_back(translates ? Localization::Get(*text) : *text);
            values.emplace_back(texts.back());
        } else {
            values.push_back(std::get<FormatValue>(value));
        }
    }
    // Particles come last, because their form depends on the values now in place.
    return Util::ReplaceJosa(FormatWith(format, values));
}
