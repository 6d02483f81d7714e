// A player's actions with missions, on every screen that lists them. UserCommonMissions::updateCallback tells
// the screens when to draw missions anew.
#pragma once

#include "engine/objects/routine.h"
#include "net/http_request.h"

struct CommonMission;

namespace MissionActions {

// The reward of a finished mission: asks the server for it, and shows what it has given. Nothing is asked
// for a mission that isn't finished.
void TakeReward(int missionId);

// Like TakeReward, for an achievement.
void TakeAchievement(int achievementId);
// Like TakeAchievement, for screens that show the rewards in their own way. A reply without success has given
// nothing: the player may have cancelled the choice of a treasure.
engine::RoutineOf<Reply> ClaimAchievement(int achievementId);

// Leads to where the mission can be done; works only on the world map.
void GoTo(const CommonMission& mission);

}  // namespace MissionActions

// The player's levels when the object was made, to celebrate those that come later.
class LevelsBefore {
public:
    LevelsBefore();
    void CelebrateNewOnes() const;  // celebrates levels that have come since
    void ForgetPass();              // the season pass has celebrated its levels itself

private:
    int m_level, m_seasonPassLevel;
};
