// A small menu for an entry of a list.
//
//     PopupSubMenuButtons::Show(member.nationName, {{"국가 정보", showProfile}, {"내보내기", expel}});
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupSubMenuButtons : public ZorvikUIModalPopup {
public:
    struct Entry {
        LocalizedText label;
        engine::Callback<void()> action;  // a button without an action can't be pressed
    };

    // Returns the menu, which stands in the middle of the screen; none without entries.
    static PopupSubMenuButtons* Show(const LocalizedText& title, const std::vector<Entry>& entries,
                                     DepthManager::Grade depth = DepthManager::Grade::Normal5th);
    void MoveToTouch();  // where the player touches the screen, as far as the menu fits there
    static void Close();
    // Offers what the player can do with another player. Computer players have no menu.
    static void ShowUserMenu(std::uint64_t uid, const std::string& nationName);

private:
    void Fill(const LocalizedText& title, const std::vector<Entry>& entries);

    static inline engine::Ref<PopupSubMenuButtons> s_open;
};
