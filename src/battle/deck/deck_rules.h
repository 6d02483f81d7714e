// Checks which heroes can be picked for the coming battle, and tells why others can't.
#pragma once

#include <optional>
#include <vector>

#include "core/texts/localized_text.h"

class UserUnit;

namespace DeckRules {

// Why a tap on the hero can't change the deck; empty when nothing speaks against it. Heroes of a stored deck
// take the place of others: for them there is always room, and what they cost is checked by the code that
// loads the deck.
LocalizedText WhyNot(const UserUnit& hero, bool isStoredDeck = false);
// A refusal when every place is taken, and none by this hero.
LocalizedText WhyNoRoom(const UserUnit& hero);

// Units ids of the heroes who are left after the bans of a match. None before the bans, and in other modes.
std::optional<std::vector<int>> GetUnitsLeftInMatch();

// Whether lists show the hero as one who can be picked: there is a place and enough cost left, or the hero
// has its place. While only a leader is missing in a brawl, those who could lead it stand out even from the
// picked ones.
bool CanPick(const UserUnit& hero);

// Whether the mode limits what the heroes cost together.
bool HasBudget();
// Whether the battle costs energy, and the hero has too little.
bool IsTooTired(const UserUnit& hero);

}  // namespace DeckRules
