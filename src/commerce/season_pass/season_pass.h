// The pass of a month, as screens ask for it: which one runs, what its levels bring, and the server's
// answers.
#pragma once

#include <vector>

#include "engine/objects/routine.h"
#include "net/http_request.h"

struct SeasonPass;
struct SeasonPassReward;

namespace SeasonPassUIUtil {

const SeasonPass* FindRunningPass();  // none while no pass runs or the feature is off
enum class Track { normal = 1, elite = 2 };
// The rewards are sorted by the level at which they can be taken.
std::vector<const SeasonPassReward*> RewardsOf(const SeasonPass& pass, Track track);
int TakenLevel(Track track);  // the highest level whose reward the player has taken this month
bool CanTake(const SeasonPassReward* reward, Track track);
// Whether a reward above the level `seenLevel` waits.
bool HasReward(const SeasonPass& pass, int seenLevel = 0);

// Whether the reply is good; if not, the player is told why.
bool CheckResponse(const Reply& reply);
void ShowErrorMessage(std::string_view errorType);

// Asks the server what the pass costs, and whether the player has it.
engine::RoutineOf<bool> RequestInfo(bool showNetworkIndicator = true);

}  // namespace SeasonPassUIUtil
