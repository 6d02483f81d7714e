/*
 * Fills a row with a language's name and remembers the locale and the callback, which gets the
 * whole row on a click.
 */
#include "ui/widgets/locale_item.h"

#include "core/texts/languages.h"
#include "engine/drawing/font.h"
#include "engine/drawing/text.h"

COMPONENT(LocaleItem)
COMPONENT(FilterButton)

void LocaleItem::Describe(engine::ComponentClass& type) {
    type.Field("label", &LocaleItem::m_label);
    type.Field("selectGo", &LocaleItem::m_selectGo);
    type.Operation("OnClick", &LocaleItem::OnClick);
}

// Whether the device's letters are enough to show a language's name.
static bool CanBeRead(std::string_view name, const std::string& font) {
    engine::Font& letters = engine::Fonts::Current().Find(font);
    // Each pass takes one character off the front of the view, and the first one that the font
    // lacks decides. An empty name counts as readable.
    while (!name.empty())
        if (!letters.Has(text::TakeCodePoint(name))) return false;
    return true;
}

void LocaleItem::SetData(std::string_view text, EnumData::Locale locale, ClickCallback onClick) {
    // One missing letter is enough to replace the whole name by the one from GetFullLanguageName,
    // so that no name is shown in part.
    if (m_label)
        m_label->SetText(CanBeRead(text, m_label->style.font) ? text : Util::GetFullLanguageName(locale));
    m_locale = locale;
    m_onClick = std::move(onClick);
}

void LocaleItem::SelectItem(bool select) {
    if (m_selectGo) m_selectGo->SetActive(select);
}
