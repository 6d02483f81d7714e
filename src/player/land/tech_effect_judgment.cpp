/*
 * Adds the values of a player's researched technologies to the base numbers that callers pass in.
 * Each function picks technology ids by job or weapon type and reads their values from
 * Features::Manager, through Best where several ids serve the same purpose. Where the bonus
 * depends on a job, IsNotNullUserData has to agree before a value is read.
 */
#include "player/land/tech_effect_judgment.h"

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/enums/items.h"
#include "core/features.h"
#include "data/kinds.h"
#include "data/tables/jobs.h"
#include "player/user_data_set.h"

// A player also counts as known when the running multiplayer match carries the technologies for
// this uid. HasInstance comes first, so that instance() isn't called while there is no
// UserDataSet.
bool TechEffectJudgment::IsNotNullUserData(std::uint64_t uid) {
    return (UserDataSet::HasInstance() && UserDataSet::instance().GetUserData(uid)) ||
           (runningMatch.techs.contains(uid) && TheBattle().isMultiplayMode());
}
int TechEffectJudgment::Best(std::uint64_t uid, std::initializer_list<int> techIds) {
    // Values of 3 and 5 give 5, not 8. Starting at 0 means that the result is never negative.
    int best = 0;
    for (const int id : techIds) best = std::max(best, Features::Manager::GetValue(id, uid));
    return best;
}

int TechEffectJudgment::GetValue_2500002(std::uint64_t uid, int factor) {
    return factor + Best(uid, {2500002, 2500003});
}
int TechEffectJudgment::GetValue_2501004(std::uint64_t uid, int energy) {
    return energy + Best(uid, {2501004, 2501005});
}

int TechEffectJudgment::GetValue_2501010(int jobType, std::uint64_t uid) {
    if (!IsNotNullUserData(uid)) return 0;
    // Returns the bonus alone, without a base. Towers read 2501006, gates 2501010, and other jobs
    // get 0.
    if (Util::IsTower(jobType)) return Features::Manager::GetValue(2501006, uid);
    return jobType == Ids::gate ? Features::Manager::GetValue(2501010, uid) : 0;
}

int TechEffectJudgment::GetValue_2500025(std::uint64_t uid, int jobType, int baseDefense) {
    constexpr int riders[] = {1210001, 1210007, 1210009, 1210017, 1210069, 1210070, 1210078};
    return std::ranges::count(riders, jobType) > 0 && IsNotNullUserData(uid)
               ? baseDefense + Features::Manager::GetValue(2500025, uid)
               : baseDefense;
}

int TechEffectJudgment::GetIncreasedAtkAsTech(std::uint64_t uid, const Job& job, int atk) {
    using enum EnumData::ItemType;
    // Only the first entry of itemType decides about the weapon, so it must be checked for
    // emptiness before the switch reads it.
    if (job.itemType.empty() || !IsNotNullUserData(uid)) return atk;
    switch (static_cast<EnumData::ItemType>(job.itemType[0])) {
        case SWORD:
            return atk + Best(uid, {2500004, 2500005});
        case SPEAR:
            return atk + Best(uid, {2500008, 2500009});
        case BOW:
        case CROSSBOW:
            return atk + Best(uid, {2500012, 2500013});
        case CLUB:
            return atk + Best(uid, {2500016});
        case CANNON:
            return atk + Best(uid, {2500018});
        case FAN:
        case KNIFE:
            return atk + Best(uid, {2500017});
        default:
            return atk;
    }
}
