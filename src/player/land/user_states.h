// The provinces of the world map, and how much of each the player has conquered.
#pragma once

#include "player/records.h"

class UserInstance;
class UserTown;
struct Instance;
struct State;

struct UserState {
    int stateId = 0;  // States id
    bool isConquered = false;
    bool everConquered = false;
    bool didLost = false;  // the state was conquered once and has been lost since

    void Read(const JsonObject& json) {
        json.Read("id", stateId);
        json.Read("isConquered", isConquered);
        json.Read("everConquered", everConquered);
        json.Read("didLost", didLost);
    }
    const State* stateData() const;  // null for an unknown id

    // ---- Towns of the state, as this player knows them

    int conqueredCount() const;
    int conqueredCastleCount() const;
    int notConqueredCount() const;
    int GetAnyConqueredTownId() const;  // 0 when the player has no town in the state

    // The popularity in the player's castles of this state.
    int popularity() const;
    int maxPopularity() const;
    float popularityPercent() const;
    int popularityGrade() const;
    std::string_view popularityState() const;  // a key

    // ---- Instances of the state, except those of events

    bool AllInstancesCleared() const;
    bool CanAutoClearState() const;  // all instances are cleared, or can be cleared without a battle
    std::vector<std::shared_ptr<UserInstance>> GetAutoClearInstanceList() const;

private:
    std::vector<std::shared_ptr<UserTown>> Castles() const;
};

class UserStates : public Records<UserState, int> {
public:
    UserStates() : Records("states", "id") {}

    const Pointer& GetStateWithTownID(int townID) const;
    bool isAllStatesConquered() const;
    bool didLostState() const { return Any(&UserState::didLost); }
    float GetNationPopularityPercent() const;  // 0 to 1

    // The id of a conquered state whose reward waits, or of any state when the reward for the whole map
    // waits; 0 when none does.
    int GetStateIdForNotReceivedConquerReward() const;
    int lastConqueredState = 0;  // the state whose conquest the world map still has to celebrate
};
