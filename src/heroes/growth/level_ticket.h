// Tickets that raise a hero to a fixed level at once, with the class and equipment for that level.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/routine.h"

class UserUnit;

namespace LevelTicket {

// The class and the reinforcement after the ticket; neither becomes lower than before.
struct Outcome {
    int jobLevel, reinforceLevel;
};
Outcome GetOutcome(const UserUnit& hero, int level);

// False when the hero already has that level, or the server refuses.
engine::RoutineOf<bool> Use(std::shared_ptr<UserUnit> hero, int itemId, int mailSrl = 0);
// Opens the deck's screen to choose a hero; false in scenes without a deck. `mailSrl` is the letter that
// still holds the ticket. onRaised is called when the server has agreed.
bool ChooseHero(int itemId, int mailSrl = 0, engine::Callback<void()> onRaised = {});

}  // namespace LevelTicket
