/*
 * Lets the player pick a language for the texts and one for the voices, and has the game restarted
 * if either changes. ShowPanelImpl starts both lists at the languages in use, and Fill adds a row
 * for each language. A tap only changes the selected value of its list; nothing is stored until
 * OnOK compares both lists with the settings.
 */
#include "ui/settings/popup_locale_setting.h"

#include "core/looks/prefabs_lib.h"
#include "core/restart.h"
#include "core/texts/languages.h"
#include "core/texts/localization.h"
#include "engine/widgets/grid.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

using EnumData::Locale;

COMPONENT(PopupLocaleSetting)

void PopupLocaleSetting::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnOK", &PopupLocaleSetting::OnOK);
}

void PopupLocaleSetting::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<PopupLocaleSetting>(PrefabsLib::popupLocaleSetting()))
        popup->ShowPanel();
}

void PopupLocaleSetting::ShowPanelImpl() {
    static constexpr std::pair<std::string_view, Locale> voices[] = {{"영어", Locale::EN_US},
                                                                     {"중국어", Locale::ZH_CN},
                                                                     {"일본어", Locale::JA_JP},
                                                                     {"한국어", Locale::KO_KR}};
    // Both lists are set before Fill, which needs the parent for the rows and the locale to mark.
    m_language = {object().Find("Languages"), Localization::language()};
    m_voice = {object().Find("Voices"), UserOptions::instance().voiceLanguage()};
    // Language names are shown as they are, while the voice names are keys that Localization::Get
    // translates.
    Fill(m_language, Util::GetLanguages2Locale(), false);
    Fill(m_voice, voices, true);
}

void PopupLocaleSetting::Fill(List& list, std::span<const std::pair<std::string_view, Locale>> languages,
                              bool translates) {
    if (!list.grid) return;
    for (const auto& [name, locale] : languages) {
        auto* const row = Util::InstantiateOn<LocaleItem>(PrefabsLib::localeItem(), list.grid);
        if (!row) return;
        // The handler keeps a reference to the list, so Fill must be given a member such as
        // m_voice, never a local variable.
        row->SetData(translates ? Localization::Get(name) : std::string(name), locale,
                     {this, [&list](LocaleItem& tapped) { Select(list, tapped.locale()); }});
    }
    if (auto* const grid = list.grid->Get<engine::Grid>()) grid->Reposition();
    Select(list, list.selected);
}

void PopupLocaleSetting::Select(List& list, Locale locale) {
    list.selected = locale;
    // Goes through all rows of the list, so the mark of the previous choice is removed in the same
    // pass.
    for (LocaleItem* const row : list.grid->GetAllInChildren<LocaleItem>())
        row->SelectItem(row->locale() == locale);
}

void PopupLocaleSetting::OnOK() {
    UserOptions& options = UserOptions::instance();
    // Without a change there is nothing to store and no restart.
    if (m_language.selected == Localization::language() && m_voice.selected == options.voiceLanguage())
        return;
    if (m_language.selected != Localization::language()) Localization::SetLanguage(m_language.selected);
    if (m_voice.selected != options.voiceLanguage()) options.SetVoiceLanguage(m_voice.selected);
    const bool isDesktop = Util::GetPlatformType() == EnumData::PlatformType::Standalone;
    // Comes after both choices are stored, since the popup is handed the function that ends or
    // restarts the game.
    PanelPopup1BtnConfirm::ShowUrgentPopup("알림", "변경된 설정을 적용하기 위해 게임을 재시작합니다.",
                                           isDesktop ? Util::QuitApplication : Util::Restart);
}
