// Lets the player choose the languages of texts and voices. A new language is used after the client has
// started again.
#pragma once

#include "core/enums/platform.h"
#include "ui/widgets/locale_item.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupLocaleSetting : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    struct List {
        engine::Ref<engine::Object> grid;
        EnumData::Locale selected = EnumData::Locale::NONE;
    };
    void ShowPanelImpl() override;
    void Fill(List& list, std::span<const std::pair<std::string_view, EnumData::Locale>> languages,
              bool translates);
    static void Select(List& list, EnumData::Locale locale);
    void OnOK();

    List m_language, m_voice;
};
