// A row of the list of languages.
#pragma once

#include "core/enums/platform.h"
#include "engine/objects/callback.h"
#include "engine/widgets/label.h"

class LocaleItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    using ClickCallback = engine::Callback<void(LocaleItem&)>;
    // The text is the language's name in that language.
    void SetData(std::string_view text, EnumData::Locale locale, ClickCallback onClick);
    void SelectItem(bool select);
    EnumData::Locale locale() const { return m_locale; }

private:
    void OnClick() { m_onClick(*this); }

    engine::Ref<engine::Label> m_label;
    engine::Ref<engine::Object> m_selectGo;
    EnumData::Locale m_locale = EnumData::Locale::NONE;
    ClickCallback m_onClick;
};

// Holds the number of a button's filter.
struct FilterButton : engine::Component {
    static void Describe(engine::ComponentClass& type) { type.Field("filterID", &FilterButton::filterID); }
    int filterID = 0;
};
