// The popup chooses the language whose chat channels the player wants to be in.
#pragma once

#include "social/chat/chatting.h"
#include "ui/zorvik_ui_modal_popup.h"

class LocaleItem;

class PopupGlobalChannelSetting : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(DepthManager::Grade grade);

private:
    void ShowPanelImpl() override;
    void OnSelectLanguage(LocaleItem& tapped);
    void OnOK();

    std::vector<engine::Ref<LocaleItem>> m_languageItems;  // in the order of Chatting::Languages
    Chatting::EChatRoomLocale m_selected = Chatting::EChatRoomLocale::US;
};
