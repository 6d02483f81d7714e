// What members change about their guild, or about their place in it, as far as their office allows.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

namespace GuildManagement {

void ShowMenu();  // from the hall

// Whoever may take the place of a commander who hasn't played for long is asked once a day, and by a button.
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
