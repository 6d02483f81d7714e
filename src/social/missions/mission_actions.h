// What players do with missions, on every screen that lists them. UserCommonMissions::updateCallback tells
// these when to draw them anew.
#pragma once

#include "engine/objects/routine.h"
#include "net/http_request.h"

struct CommonMission;

namespace MissionActions {

// The reward of a finished mission: asks the server for it, and shows what it has given. Nothing is asked
// for a mission that isn't finished.
void TakeReward(int missionId);

// The same for an achievement.
void TakeAchievement(int achievementId);
// … for screens that show in their own way what it has brought. Without success nothing was given: the player
// may have thought better of it when there was a treasure to choose.
engine::RoutineOf<Reply> ClaimAchievement(int achievementId);

// To where it can be done. Only the world map has the way.
void GoTo(const CommonMission& mission);

}  // namespace MissionActions

// The player's levels at some moment.
class LevelsBefore {
public:
    LevelsBefore();
    void CelebrateNewOnes() const;  // that have come since
    void ForgetPass();              // its new ones have been celebrated

private:
    int m_level, m_seasonPassLevel;
};
