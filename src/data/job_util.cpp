/*
 * Answers questions about classes and heroes by reading rows of the game data, without changing
 * anything. Several hero questions go through LineOf, which steps from a unit to its line of
 * classes, and then search a list of level thresholds with LastReached. A lookup by id can yield a
 * null pointer, so unknown ids end in a neutral answer such as 0 or an empty list.
 */
#include "data/job_util.h"

#include "core/client_const.h"
#include "data/level_util.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"

namespace {

const JobType* LineOf(int unitId) {
    const Unit* const unit = Rows<Unit>()[unitId];
    return unit ? Rows<JobType>()[unit->jobType] : nullptr;
}

// The place of the last threshold that a level reaches; 0 when it reaches none.
int LastReached(const Ints& thresholds, int level) {
    // Walks down from the highest threshold, so the list must ascend. With {1, 20, 40} and level
    // 25 it passes 40 and stops at 20, which is place 1. An empty list starts at -1, which the
    // final max turns into 0.
    int place = thresholds.size() - 1;
    while (place > 0 && thresholds[static_cast<std::size_t>(place)] > level) --place;
    return std::max(0, place);
}

// The bound comes from the number of classes, not from the length of lv: with five classes, places
// 0 to 3 are read and other places give the fallback.
int LevelAt(const JobType& jobType, int place, int otherwise) {
    return place >= 0 && place < jobType.job.size() - 1 ? jobType.lv[static_cast<std::size_t>(place)]
                                                        : otherwise;
}

}  // namespace

namespace Util {

float GetJobTypeFxOffset(int unitId) {
    const JobType* const line = LineOf(unitId);
    return line ? 0.01f * static_cast<float>(line->fxOffset) : 0;
}

int GetIndexByLevel(const Ints& levels, int level) {
    // Empty lists are caught here because LastReached answers 0 for them, which callers couldn't
    // tell from the first band.
    return levels.empty() ? -1 : LastReached(levels, level);
}

// ---- Lines of classes

int GetJobId(int jobTypeId, int jobLevel) {
    const JobType* const jobType = Rows<JobType>()[jobTypeId];
    return jobType ? jobType->job.Nearest(jobLevel) : 0;
}
std::vector<const Job*> GetJobsByJobType(int jobTypeId) {
    std::vector<const Job*> jobs;
    if (const JobType* const jobType = Rows<JobType>()[jobTypeId])
        for (const int jobId : jobType->job) jobs.push_back(Rows<Job>()[jobId]);
    return jobs;
}
int GetStartUnitLvByJobLv(const JobType& jobType, int jobLevel) { return LevelAt(jobType, jobLevel + 1, 1); }
int GetEndUnitLvByJobLv(const JobType& jobType, int jobLevel) { return LevelAt(jobType, jobLevel + 2, 255); }
int GetDictatedJobLevel(const JobType& jobType, int level) {
    return LevelUtil::GetJobLevelFromUnitLevel(jobType.id, level);
}

// ---- Heroes

bool IsHero(const Unit& unit) {
    const Hero* const hero = Rows<Hero>()[unit.heroId];
    return hero && hero->kingdom != 0;
}
int GetUnitCost(const Unit& unit, int jobLevel) {
    constexpr auto& added = ClientConst::addCostByUnitPromotion;
    // The clamp keeps the index inside the table: job levels past its end add as much as the last
    // entry.
    return unit.cost + added[std::clamp(jobLevel, 0, static_cast<int>(std::size(added)) - 1)];
}
// Integer division starts a new job level every twenty levels: 45 / 20 + 1 = 3.
int GetArenaUnitCost(const Unit& unit, int unitLevel) { return GetUnitCost(unit, unitLevel / 20 + 1); }
int GetMinJobLevelByLevel(int unitId, int level) {
    const JobType* const jobType = LineOf(unitId);
    return jobType ? LastReached(jobType->lv, level) : 0;
}
int GetMinLevelByJobLevel(int unitId, int jobLevel) {
    const JobType* const jobType = LineOf(unitId);
    return jobType && jobLevel >= 1 ? jobType->lv[static_cast<std::size_t>(jobLevel - 1)] : 0;
}
int GetReinforceLevelByLevel(int unitId, int level) {
    const JobType* const jobType = LineOf(unitId);
    const AutoEquip* const weapons = jobType ? Rows<AutoEquip>()[jobType->autoWeaponId] : nullptr;
    return weapons ? LastReached(weapons->Lv, level) : 0;
}
int GetMaxTrainStatByUnitCost(int unitCost, int jobLevel) {
    // Below the highest job level the cost brings nothing; from there on, a cost of 20 allows 20 *
    // 5 - 70 = 30.
    return jobLevel < ClientConst::maxJobLv ? 0 : unitCost * 5 - 70;
}
int GetUnitGenderByUnitId(int unitId) {
    const Unit* const unit = Rows<Unit>()[unitId];
    const Hero* const hero = unit ? Rows<Hero>()[unit->heroId] : nullptr;
    return hero ? hero->gender : 0;
}

}  // namespace Util
