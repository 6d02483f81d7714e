/*
 * Shows one row for each chat language and lets the player mark exactly one. ShowPanelImpl builds
 * the rows, a tap moves the mark and m_selected, and Chatting hears of the choice only in OnOK.
 * The rows, locales and Chatting::Languages are matched by index alone, so their orders must
 * agree.
 */
#include "social/chat/popup_global_channel_setting.h"

#include "core/looks/prefabs_lib.h"
#include "engine/widgets/grid.h"
#include "ui/construction.h"
#include "ui/widgets/locale_item.h"

COMPONENT(PopupGlobalChannelSetting)

using EnumData::Locale;

// The languages of Chatting::Languages, in their order.
static constexpr Locale locales[] = {Locale::EN_US, Locale::ZH_TW, Locale::KO_KR, Locale::JA_JP};
// This catches a differing count but not a differing order, which would put a wrong locale beside
// a language's name.
static_assert(std::size(locales) == std::size(Chatting::Languages));

void PopupGlobalChannelSetting::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnOK", &PopupGlobalChannelSetting::OnOK);
}
void PopupGlobalChannelSetting::Show(DepthManager::Grade grade) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupGlobalChannelSetting>(PrefabsLib::chatGlobalChannelSetting());
    if (!popup) return;
    popup->DepthGrade = grade;
    popup->ShowPanel();
}

void PopupGlobalChannelSetting::ShowPanelImpl() {
    engine::Object* const grid = object().Find("Languages");
    if (!grid) return;
    // A player without a language's channel is among those who write English.
    if (const auto current = Chatting::instance().RoomLocale(); current != Chatting::EChatRoomLocale::Base)
        m_selected = current;
    for (std::size_t i = 0; i < std::size(locales); ++i) {
        auto* const row = Util::InstantiateOn<LocaleItem>(PrefabsLib::localeItem(), grid);
        if (!row) return;
        const auto& [name, channel] = Chatting::Languages[i];
        row->SetData(name, locales[i], {this, &PopupGlobalChannelSetting::OnSelectLanguage});
        row->SelectItem(channel == m_selected);
        m_languageItems.push_back(row);
    }
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
}
void PopupGlobalChannelSetting::OnSelectLanguage(LocaleItem& tapped) {
    for (std::size_t i = 0; i < m_languageItems.size(); ++i) {
        const bool isTapped = m_languageItems[i] == &tapped;
        m_languageItems[i]->SelectItem(isTapped);
        if (isTapped) m_selected = Chatting::Languages[i].second;
    }
}
void PopupGlobalChannelSetting::OnOK() {
    Chatting& chat = Chatting::instance();
    // The routine is started on chat, so it doesn't hang on this popup, which closes next. A
    // player whose locale is Base and who taps nothing still asks for US, since US differs from
    // Base.
    if (m_selected != chat.RoomLocale()) chat.StartRoutine(chat.ChooseChannel(m_selected));
    ClosePanel();
}
