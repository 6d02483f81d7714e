/*
 * Opens a popup with a row for each language the game knows and highlights those in which the
 * storybook can be read. Show has to store the supported languages before it calls ShowPanel, as
 * ShowPanelImpl compares each row with them.
 */
#include "world/storybook/popup_language.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/languages.h"
#include "engine/widgets/grid.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/locale_item.h"

COMPONENT(PopupLanguage)

void PopupLanguage::Show(std::vector<EnumData::Locale> supportedLanguages) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupLanguage>(PrefabsLib::languagePopup());
    if (!popup) return;
    popup->m_supportedLanguages = std::move(supportedLanguages);
    popup->ShowPanel();
}

void PopupLanguage::ShowPanelImpl() {
    engine::Object* const grid = object().Find("Grid");
    if (!grid) return;
    // The old rows go first, or filling the grid again would double the list.
    Extensions::DeleteChild(*grid);
    for (const auto& [name, locale] : Util::GetLanguages2Locale()) {
        auto* const row = Util::InstantiateOn<LocaleItem>(PrefabsLib::localeItem(), grid);
        if (!row) return;
        const bool isSupported = std::ranges::count(m_supportedLanguages, locale) > 0;
        row->SetData(name, locale, nullptr);
        row->SelectItem(isSupported);
        Util::SetLabelColor(row->object().Find("Label"), isSupported ? engine::Color{0.953f, 0.78f, 0.4f}
                                                                     : engine::Color{0.557f, 0.541f, 0.529f});
    }
    // One layout after the last row is enough, since the rows get their places from the grid.
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
}
