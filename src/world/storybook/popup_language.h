// The popup lists the languages in which a storybook can be read.
#pragma once

#include <vector>

#include "core/enums/platform.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupLanguage : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(std::vector<EnumData::Locale> supportedLanguages);

private:
    void ShowPanelImpl() override;

    std::vector<EnumData::Locale> m_supportedLanguages;
};
