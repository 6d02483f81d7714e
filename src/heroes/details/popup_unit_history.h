// A hero's biography, and the strengths of its class.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;

class PopupUnitHistory : public ZorvikUIModalPopup {
public:
    // the unit may be a soldier, who has no serial
    static void Show(const std::shared_ptr<UserUnit>& userUnit);
};
