// Items that raise a hero to a set level at once, with the class and the equipment that go with it.
#pragma once

#include "engine/objects/routine.h"

class UserUnit;

namespace LevelTicket {

// The class and the reinforcement that go with that level; nothing gets worse.
struct Outcome {
    int jobLevel, reinforceLevel;
};
Outcome GetOutcome(const UserUnit& hero, int level);

// False when the hero has got there already, or the server says no.
engine::RoutineOf<bool> Use(std::shared_ptr<UserUnit> hero, int itemId, int mailSrl = 0);
// On the deck's screen; false where there is none. The ticket may still lie in a letter.
bool ChooseHero(int itemId, int mailSrl = 0);

}  // namespace LevelTicket
