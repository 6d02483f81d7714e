// What soldiers of a kind (Soldiers) are to the player: how good, how far they can be trained, and for what.
#pragma once

#include <memory>

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"
#include "player/goods/goods.h"

class UserUnit;
struct Soldier;

namespace Soldiers {

bool IsOwned(int soldierId);
std::shared_ptr<UserUnit> MakeUnit(const Soldier& soldier, int level);  // as it fights at that level

bool IsMaxLevel(int level);                             // of all players
bool IsLimitLevel(int level);                           // of this one, for now
int GetNextRankForTraining(int level);                  // the player's level that lets it grow beyond that
LocalizedText WhyNotRecruited(const Soldier& soldier);  // empty when nothing is in the way
LocalizedText WhyNotTrained(int level);

int GetTrainingCost(const Soldier& soldier, int from, int to);

// A card: name, level and figure.
void Show(engine::Object* card, int soldierId, int level);
// The battle map on which they are seen, if it is shown.
void RefreshRecon();

}  // namespace Soldiers
