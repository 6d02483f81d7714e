/*
 * Works out how far the player has come in each state: the towns held, the popularity of the
 * castles, the instances cleared and the conquest rewards still to be claimed. The figures aren't
 * stored but computed on each call from the towns, instances and save flags of Mine(), so callers
 * that need one repeatedly should keep it. UserStates combines the single states into answers
 * about the whole nation.
 */
#include "player/land/user_states.h"

#include "core/client_const.h"
#include "core/rounding.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserStates)

namespace {

// A state that the game data doesn't know counts as rewarded, so it never shows up as a waiting
// reward.
bool IsRewarded(const State* state) { return !state || Mine().saveflags->GetSaveFlagValue(state->flag) > 0; }

bool IsCleared(const UserInstance* instance) { return instance && instance->IsCleared(); }
// Whether an instance can be cleared without a battle, because the player has all its stamps.
bool CanBeCleared(const UserInstance* instance) {
    // Cleared instances are ruled out here, so that GetAutoClearInstanceList returns only those
    // still to be cleared.
    return instance && !instance->IsCleared() && instance->HasAllStamps() &&
           instance->instData->autoClear == 1;
}

}  // namespace

const State* UserState::stateData() const { return Rows<State>()[stateId]; }

// ---- Towns

int UserState::conqueredCount() const { return static_cast<int>(Mine().towns->GetMyTownIDs(stateId).size()); }
int UserState::conqueredCastleCount() const { return Mine().towns->GetMyCastleCount(stateId); }
int UserState::notConqueredCount() const {
    const auto isHere = [this](const Town& town) { return town.state == stateId; };
    // Towns that nobody holds count as well as those of other players: with 12 towns in the state
    // and 5 of them held, the result is 7.
    return static_cast<int>(std::ranges::count_if(Rows<Town>(), isHere)) - conqueredCount();
}
int UserState::GetAnyConqueredTownId() const {
    const auto towns = Mine().towns->GetMyTownIDs(stateId);
    return towns.empty() ? 0 : towns[0];
}

std::vector<std::shared_ptr<UserTown>> UserState::Castles() const {
    return Mine().towns->Where(
        [this](const UserTown& town) { return town.IsOwnCastle() && town.townInfo->state == stateId; });
}
int UserState::popularity() const {
    int sum = 0;
    for (const auto& castle : Castles()) sum += castle->popularity;
    return sum;
}
int UserState::maxPopularity() const {
    int sum = 0;
    for (const auto& castle : Castles()) sum += castle->maxPopularity();
    return sum;
}
float UserState::popularityPercent() const {
    const int max = maxPopularity();
    // The result runs on a scale of 100 and weighs castles by their maximum: 50 of 100 and 100 of
    // 300 give 150 of 400, which is 37.5. A state without own castles has a maximum of 0 and must
    // not reach the division.
    return max == 0 ? 0 : 100.f * static_cast<float>(popularity()) / static_cast<float>(max);
}
int UserState::popularityGrade() const {
    const auto castles = Castles();
    int sum = 0;
    for (const auto& castle : castles) sum += castle->popularityGrade();
    // The mean grade is rounded to a whole one: grades 2, 3 and 3 give 8 / 3, about 2.67, and so
    // 3.
    return castles.empty() ? 0 : RoundToInt(static_cast<float>(sum) / static_cast<float>(castles.size()));
}
std::string_view UserState::popularityState() const {
    // Without castles popularityGrade() returns 0, so this case is told apart before the grade is
    // turned into words.
    return Castles().empty() ? "미점령" : Util::GetPopularityGradeString(popularityGrade());
}

// ---- Instances

bool UserState::AllInstancesCleared() const {
    const UserInstances& instances = *Mine().instances;
    // An instance that the player has no record of counts as not cleared, while a state without
    // normal instances counts as cleared.
    return std::ranges::all_of(
        PermanentDataUtil::GetNormalInstancesByStateId(stateId),
        [&](const Instance* instance) { return IsCleared(instances[instance->id].get()); });
}
bool UserState::CanAutoClearState() const {
    const UserInstances& instances = *Mine().instances;
    // This also holds when all instances are cleared already, and then GetAutoClearInstanceList is
    // empty. That list in turn can have entries while this is false, because it doesn't look at
    // the instances that still need a battle.
    return std::ranges::all_of(PermanentDataUtil::GetNormalInstancesByStateId(stateId),
                               [&](const Instance* instance) {
                                   const UserInstance* const record = instances[instance->id].get();
                                   return IsCleared(record) || CanBeCleared(record);
                               });
}
std::vector<std::shared_ptr<UserInstance>> UserState::GetAutoClearInstanceList() const {
    std::vector<std::shared_ptr<UserInstance>> result;
    for (const Instance* const instance : PermanentDataUtil::GetNormalInstancesByStateId(stateId)) {
        const auto& record = (*Mine().instances)[instance->id];
        if (CanBeCleared(record.get())) result.push_back(record);
    }
    return result;
}

// ---- All states

const UserStates::Pointer& UserStates::GetStateWithTownID(int townID) const {
    const Town* const town = Rows<Town>()[townID];
    return (*this)[town ? town->state : 0];
}
bool UserStates::isAllStatesConquered() const {
    return std::ranges::all_of(Rows<State>(), [this](const State& state) {
        // These two rows are exempt, so the answer doesn't depend on a conquered record for them.
        // Any other state without a record makes it false.
        return state.id == ClientConst::UNIFICATION_ID || state.id == ClientConst::BATTLEFIELD_ID ||
               ((*this)[state.id] && (*this)[state.id]->isConquered);
    });
}
float UserStates::GetNationPopularityPercent() const {
    int popularity = 0, max = 0;
    for (const Pointer& state : *this) {
        popularity += state->popularity();
        max += state->maxPopularity();
    }
    // Unlike popularityPercent() this is a fraction: 150 of 400 gives 0.375.
    return max == 0 ? 0 : static_cast<float>(popularity) / static_cast<float>(max);
}
int UserStates::GetStateIdForNotReceivedConquerReward() const {
    // Rewards of single states come before the one for unification.
    const Pointer& waiting =
        First([](const UserState& state) { return state.isConquered && !IsRewarded(state.stateData()); });
    if (waiting) return waiting->stateId;
    const State* const unification = Rows<State>()[ClientConst::UNIFICATION_ID];
    // For the unification reward the id of the player's first state is returned, not
    // UNIFICATION_ID; 0 means that no reward is waiting. The test for empty() protects the call of
    // begin().
    return !empty() && isAllStatesConquered() && !IsRewarded(unification) ? (*begin())->stateId : 0;
}
