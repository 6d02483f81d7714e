// Scores for how well a hero suits a deck that prefers a kind of troops.
#pragma once

#include "core/enums/units.h"

namespace Extensions {

// deckType is the deck class of the hero's job; it is numbered like the preference.
inline float GetJobTypeBonus(int deckType, EnumData::BattleOwnTeamDeckType optimal) {
    static constexpr float bonuses[4][4] = {
        {1, 1, 1, 1}, {1, 1.3f, 1.1f, 1}, {1, 1.1f, 1.3f, 1}, {1, 1, 1.1f, 1.3f}};
    const int preferred = ToInt(optimal);
    if ((preferred | deckType) & ~3) throw std::out_of_range("no such kind of troops");
    return bonuses[preferred][deckType];
}

template <class Unit>
float GetScoreForPick(const Unit& unit, EnumData::BattleOwnTeamDeckType optimal) {
    return static_cast<float>(unit.level()) * GetJobTypeBonus(unit.jobDesc()->deckType, optimal);
}

// The hero's score for each point of its cost.
template <class Unit>
float GetEfficiencyForPick(const Unit& unit, EnumData::BattleOwnTeamDeckType optimal) {
    return GetScoreForPick(unit, optimal) / static_cast<float>(unit.unitConsumptionCost());
}

}  // namespace Extensions
