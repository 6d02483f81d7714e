// Names of the battle modes, and the conditions under which the player can enter them.
#pragma once

#include <optional>
#include <string_view>

#include "core/enums/battle.h"

namespace Util {

std::string_view GetBattleModeName(EnumData::BattleMode battleMode);  // a text's key; empty for some modes

// The ground of the mode's next battle, where it is known before the heroes are chosen. By mode, it is an id
// of AnnihilationWars, ThousandBattles, BattleFields, CompetitionMaps or ArenaStages.
std::optional<int> GetBattleGround(EnumData::BattleMode battleMode);

bool UsesEnergy(EnumData::BattleMode battleMode);  // whether battles of the mode cost heroes energy

// For so long after its begin, a siege that was left can be gone on with.
constexpr int minutesOfSavedSiege = 50;

// What the heroes of the coming battle can cost together: as much as they like, or no more than the lord's
// limit, which refuses each pick beyond it or just the whole deck.
enum class Budget { none, ofPicks, ofDeck };
Budget GetBudget();

// Two questions about the coming battle: whether heroes go into it without spending energy, and the price in
// gold of one more quick deck for it; 0 where there are none.
bool DoNotUseEnergy();
int GetCurrentQuickBattleDeckAddSlotCost();

}  // namespace Util
