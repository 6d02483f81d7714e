// Checks which heroes can be picked for the coming battle, and tells why others can't.
#pragma once

#include <optional>
#include <vector>

#include "core/texts/localized_text.h"

class UserUnit;
struct Mission;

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

// The missions of the coming battle that are about who is sent, with what the picks make of them.
struct TroopMission {
    const Mission* row;
    bool isKept;
};
std::vector<TroopMission> GetTroopMissions();
// Whether the hero would be one too many, too dear or of the wrong class for a mission that the picks keep
// to. What heroes wear doesn't count, since they can take it off.
bool WouldBreakMission(const UserUnit& hero);

// Whether the battle costs energy, and the hero has too little.
bool IsTooTired(const UserUnit& hero);

}  // namespace DeckRules
