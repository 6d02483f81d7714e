// The buttons of the settings that lead to other pages: help, gifts, the forum, the makers.
#pragma once

#include "ui/settings/option_controls.h"

class ServicePages : public OptionControl {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI() override;

private:
    void SetLocale();
    void ShowPrivacy();
    void ShowHelp();
    void ShowQNA();
    void ShowCoupon();
    void ShowCafe();
    void ShowAttendance();
    void ShowCredit();
    void ShowZtArenaCustomerSupport();
};
