// Who can be picked for the coming battle, and why somebody can't.
#pragma once

#include <optional>
#include <vector>

#include "core/texts/localized_text.h"

class UserUnit;

namespace DeckRules {

// Why a tap on the hero can't change the deck; empty when nothing speaks against it. Heroes of a stored deck
// take the place of others: for them there is always room, and what they cost is weighed by whoever loads it.
LocalizedText WhyNot(const UserUnit& hero, bool isStoredDeck = false);
// Every place is taken, and not by this hero.
LocalizedText WhyNoRoom(const UserUnit& hero);

// From the bans of a match on only those who are left can be picked. None before, and elsewhere.
std::optional<std::vector<int>> GetUnitsLeftInMatch();

// The same at a glance, for lists: there is a place and enough cost left, or the hero has its place. While only
// a leader is missing in a brawl, those who could lead it stand out even from the picked ones.
bool CanPick(const UserUnit& hero);

// The mode limits what the heroes cost together.
bool HasBudget();
// Heroes who are sent out spend energy, and this one has too little.
bool IsTooTired(const UserUnit& hero);

}  // namespace DeckRules
