/*
 * Sets an object active or inactive in OnCreated, by comparing a field from its template with the
 * player's country code, language or platform. Describe makes that field known to templates.
 * Nothing here listens for changes, so a part keeps its state when the language is switched later.
 */
#include "ui/widgets/activate_by.h"

#include "core/enum_field.h"
#include "core/texts/languages.h"
#include "core/texts/localization.h"

using EnumData::Locale;

COMPONENT(ActivateByCountryCode)
COMPONENT(ActivateByLanguage)
COMPONENT(ActivateByPlatform)

void ActivateByCountryCode::Describe(engine::ComponentClass& type) {
    type.Field("countryCode", &ActivateByCountryCode::m_countryCode);
}
void ActivateByCountryCode::OnCreated() {
    object().SetActive(Util::OpenedContentByCountryCode(m_countryCode));
}

void ActivateByLanguage::Describe(engine::ComponentClass& type) {
    type.Field("languages", &ActivateByLanguage::m_languages);
}
void ActivateByLanguage::OnCreated() {
    // An empty list matches no language and hides the object. The substitutions below work one
    // way: a part for TH_TH alone stays hidden from EN_US players.
    const Locale current = Localization::language();
    // Thai players see the English parts, and players of simplified Chinese those in traditional Chinese.
    object().SetActive(std::ranges::any_of(m_languages, [&](Locale language) {
        return language == current || (language == Locale::EN_US && current == Locale::TH_TH) ||
               (language == Locale::ZH_TW && (current == Locale::ZH_CN || current == Locale::GL_CN));
    }));
}

void ActivateByPlatform::Describe(engine::ComponentClass& type) {
    type.Field("platforms", &ActivateByPlatform::m_platforms);
}
void ActivateByPlatform::OnCreated() { object().SetActive(Util::OpenedContentByPlatformTypes(m_platforms)); }
