// Shows the player's account, and lets the player link it, log out or leave the game.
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
