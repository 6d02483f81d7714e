// Facts about a kind of soldiers (Soldiers): its strength, the limits of its training, and the prices.
#pragma once

#include <memory>

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"

class UserUnit;
struct Soldier;

namespace Soldiers {

bool IsOwned(int soldierId);
std::shared_ptr<UserUnit> MakeUnit(const Soldier& soldier, int level);  // a unit with the stats of that level

bool IsMaxLevel(int level);                             // true when no rank allows a higher level
bool IsLimitLevel(int level);                           // true when the player's rank allows no higher level
int GetNextRankForTraining(int level);                  // the lowest rank that allows a higher level
LocalizedText WhyNotRecruited(const Soldier& soldier);  // empty when the soldiers can be hired
LocalizedText WhyNotTrained(int level);

int GetTrainingCost(const Soldier& soldier, int from, int to);

// Fills a card with name, level and figure.
void Show(engine::Object* card, int soldierId, int level);
// Places the soldiers anew on the map of the coming battle, if it is open.
void RefreshRecon();

}  // namespace Soldiers
