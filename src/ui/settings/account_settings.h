// With which account the player plays, and what can be done with it.
#pragma once

#include "engine/objects/object.h"
#include "ui/settings/option_controls.h"

class AccountSettings : public OptionControl {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void UpdateUI() override;

private:
    void LinkAccount();
    void LogoutAccount();
    void WithdrawAccount();
    void SetAutoLogin(bool isOn);
    engine::Routine SetGpgsLogin(bool isOn);
};
