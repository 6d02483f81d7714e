// The buttons for the store and the management on screens before a battle, marked while something waits
// there.
#pragma once

#include "world/menu/marked_menu.h"

class MenuButtons : public MarkedMenu {
public:
    static void Describe(engine::ComponentClass& type);

private:
    void ShowAlarms() const override;
    void ShowStore();
    void ShowManagement();
};
