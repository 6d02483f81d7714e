#include "ui/widgets/locale_item.h"

COMPONENT(LocaleItem)
COMPONENT(FilterButton)

void LocaleItem::Describe(engine::ComponentClass& type) {
    type.Field("label", &LocaleItem::m_label);
    type.Field("selectGo", &LocaleItem::m_selectGo);
    type.Operation("OnClick", &LocaleItem::OnClick);
}

void LocaleItem::SetData(std::string_view text, EnumData::Locale locale, ClickCallback onClick) {
    if (m_label) m_label->SetText(text);
    m_locale = locale;
    m_onClick = std::move(onClick);
}

void LocaleItem::SelectItem(bool select) {
    if (m_selectGo) m_selectGo->SetActive(select);
}
