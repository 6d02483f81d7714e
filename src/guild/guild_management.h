// Requests with which members change their guild or their place in it, as far as their office allows.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

namespace GuildManagement {

void ShowMenu();  // opened from the guild's hall

// OfferSuccession asks a player who may take the place of a commander who hasn't played for long, once a day;
// a button calls Succeed.
void OfferSuccession();
engine::Routine Succeed();

}  // namespace GuildManagement

// The commander's message to all members.
class GuildPopupChangeNotice : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    void OnCompleteClicked();

private:
    engine::Routine Save(std::string notice);
};
