// Fast forward hurries through the battle while the player has nothing to decide. Without a subscription the
// player pays for it once a battle.
#pragma once

#include "core/singleton.h"
#include "engine/objects/callback.h"

class FastForward : public SceneSingleton<FastForward> {
public:
    void ToggleFastForward();  // asks the player first for what is still to pay
    engine::Routine Hurry();   // pays the price without asking the player
    // asks the player, and tells how long the subscription still lasts
    engine::Routine HurryBySubscription();
    static int GetFastForwardCost();  // in gold
    static bool WasPaidWithGold();    // in this battle

    void SetFastforward(bool on);
    void GoOnAsLastTime();  // restores the setting that a subscriber has left in the last battle
    engine::Event<bool> OnFastForwardChange;
    static bool skipAnimate();  // attacks are carried out without being shown

private:
    engine::Routine PayFastForward();
};
