// Who a hero was, and what its class is good at.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;

class PopupUnitHistory : public ZorvikUIModalPopup {
public:
    static void Show(const std::shared_ptr<UserUnit>& userUnit);  // also a soldier, who has no serial
};
