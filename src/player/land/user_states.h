// The provinces of the world map, and how much of them is the player's.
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
    bool didLost = false;  // conquered once, and lost since

    void Read(const JsonObject& json) {
        json.Read("id", stateId);
        json.Read("isConquered", isConquered);
        json.Read("everConquered", everConquered);
        json.Read("didLost", didLost);
    }
    const State* stateData() const;  // its row, or none

    // ---- Its towns. These go by those of the player who plays here.

    int conqueredCount() const;
    int conqueredCastleCount() const;
    int notConqueredCount() const;
    int GetAnyConqueredTownId() const;  // 0 when there is none

    // Of the player's castles in it.
    int popularity() const;
    int maxPopularity() const;
    float popularityPercent() const;
    int popularityGrade() const;
    std::string_view popularityState() const;  // a key

    // ---- Its instances, but for those of events

    bool AllInstancesCleared() const;
    bool CanAutoClearState() const;  // all that aren't cleared can be cleared without a battle: these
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

    // A conquered state whose reward waits, or any for the reward of the whole map; 0 when there is none.
    int GetStateIdForNotReceivedConquerReward() const;
    int lastConqueredState = 0;  // the world map still has to celebrate it
};
