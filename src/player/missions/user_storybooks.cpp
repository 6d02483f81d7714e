/*
 * Works out the player's progress in storybooks and which of them may be entered. A table derived
 * from the Scenario rows gives each storybook its scenario ids, its first scenario and those that
 * lead to an ending; the progress queries combine it with the player's own scenario records. A
 * storybook counts as finished when one of the scenarios before an ending was won, and that opens
 * storybooks which name it as preStorybook. The marks for storybooks already seen are kept in the
 * device's preferences, not in these records.
 */
#include "player/missions/user_storybooks.h"

#include "core/build.h"
#include "data/derived.h"
#include "data/tables/story.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_data.h"

PLAYER_PART(UserStorybooks)

using EnumData::ScenarioKind;
using EnumData::ScenarioModeLevel;

namespace {

struct Chart {
    std::vector<int> scenarioIds, lastScenarioIds;
    int firstScenarioId = 0;
};
Derived charts([] {
    std::unordered_map<int, Chart> result;
    for (const Scenario& scenario : Rows<Scenario>()) {
        Chart& chart = result[scenario.StorybookId];
        chart.scenarioIds.push_back(scenario.id);
        // Scenarios whose storybook has no Storybook row still get into scenarioIds, but
        // firstScenarioId stays 0 and lastScenarioIds stays empty.
        if (!Rows<Storybook>().Contains(scenario.StorybookId)) continue;
        // The first scenario in table order with chartRow 1 wins; later ones find firstScenarioId
        // already set.
        if (scenario.chartRow == 1 && chart.firstScenarioId == 0) chart.firstScenarioId = scenario.id;
        // any_of adds a scenario just once, even if two of its next scenarios are endings. Ids
        // without a row are passed over.
        if (std::ranges::any_of(scenario.nextScenario, [&](int id) {
                const Scenario* const next = Rows<Scenario>()[id];
                return next && next->scenarioKind == ToInt(ScenarioKind::Ending);
            }))
            chart.lastScenarioIds.push_back(scenario.id);
    }
    return result;
});
const Chart& ChartOf(int storybookId) {
    // The result is returned by reference, so the empty chart must outlive the call.
    static const Chart none;
    const auto chart = charts->find(storybookId);
    return chart == charts->end() ? none : chart->second;
}

std::string KeyOf(std::uint64_t userId, int storybookId, const char* what) {
    return std::to_string(userId) + "_storybook_" + std::to_string(storybookId) + what;
}
// The uid in the key keeps apart the marks of players who share a device.
std::string KeyOfNewView(int storybookId) { return KeyOf(Mine().info->uid, storybookId, "_newView"); }

// A victory counts without any of its seals, too.
bool HasFinished(int storybookId, ScenarioModeLevel modeLevel) {
    const UserScenarios& scenarios = *Mine().scenarios;
    return std::ranges::any_of(UserStorybooks::GetLastScenarioIdInStorybook(storybookId), [&](int id) {
        return scenarios[id] && (*scenarios[id])[modeLevel].victoryCount > 0;
    });
}

}  // namespace

// ---- UserStorybook

const Storybook* UserStorybook::data() const { return Rows<Storybook>()[id]; }
bool UserStorybook::CanUseModeLevel(ScenarioModeLevel modeLevel) const {
    return modeLevel != ScenarioModeLevel::Classic || PermanentDataUtil::IsStorybookClassicModeOpened(id);
}

int UserStorybook::GetTotalMissionCount() const {
    // The ids were taken from the Scenario table itself, so the row is dereferenced without a
    // check. 12 scenarios, 2 of them endings, give 3 * 10 = 30.
    return 3 * static_cast<int>(std::ranges::count_if(ChartOf(id).scenarioIds, [](int scenarioId) {
               return Rows<Scenario>()[scenarioId]->scenarioKind != ToInt(ScenarioKind::Ending);
           }));
}
int UserStorybook::GetMissionCompletedCount(ScenarioModeLevel modeLevel) const {
    return Mine().scenarios->GetAchievedGradesCount(id, modeLevel);
}
float UserStorybook::GetAchievementRate(ScenarioModeLevel modeLevel) const {
    // A storybook without missions gives 0 instead of dividing by zero. The cast keeps the
    // fraction: 15 of 30 gives 50, where integer division would give 0.
    const int total = GetTotalMissionCount();
    return total == 0 ? 0 : static_cast<float>(GetMissionCompletedCount(modeLevel)) / total * 100;
}
bool UserStorybook::IsCleared(ScenarioModeLevel modeLevel) const { return HasFinished(id, modeLevel); }
int UserStorybook::GetPlayCount(ScenarioModeLevel modeLevel) const {
    int count = 0;
    for (const auto& scenario : Mine().scenarios->GetPlayableStorybookScenarios(id))
        count += (*scenario)[modeLevel].playCount;
    return count;
}

std::vector<const Scenario*> UserStorybook::NotCleared(ScenarioModeLevel modeLevel) const {
    std::vector<const Scenario*> result;
    if (!data() || !CanUseModeLevel(modeLevel)) return result;
    const UserScenarios& scenarios = *Mine().scenarios;
    for (const int scenarioId : ChartOf(id).scenarioIds) {
        const auto& scenario = scenarios[scenarioId];
        const Scenario* const row = Rows<Scenario>()[scenarioId];
        // A victory without seals leaves the grade at 0, so such a scenario is still listed here
        // although HasFinished counts it.
        if (scenario && row->scenarioKind != ToInt(ScenarioKind::Ending) &&
            scenarios.CanPlayScenarioNew(scenarioId, modeLevel) && scenario->GetVictoryGrade(modeLevel) == 0)
            result.push_back(row);
    }
    return result;
}
int UserStorybook::GetFirstNotClearedScenarioId(ScenarioModeLevel modeLevel) const {
    const auto scenarios = NotCleared(modeLevel);
    return scenarios.empty() ? 0 : (*std::ranges::min_element(scenarios, {}, &Scenario::chartRow))->id;
}
int UserStorybook::GetLastNotClearedScenarioId(ScenarioModeLevel modeLevel) const {
    // max_element returns the first of equal elements: with chart rows 3, 5 and 5, the scenario of
    // row 5 that stands first in the table is chosen.
    const auto scenarios = NotCleared(modeLevel);
    return scenarios.empty() ? 0 : (*std::ranges::max_element(scenarios, {}, &Scenario::chartRow))->id;
}

// ---- UserStorybooks

bool UserStorybooks::CanEnter(int storybookId) const {
    return (*this)[storybookId] && CanPassNeedUnitsCondition(storybookId) &&
           CanPassPreStorybookClrearCondition(storybookId);
}
bool UserStorybooks::CanPassNeedUnitsCondition(int storybookId) const {
    const Storybook* const storybook = Rows<Storybook>()[storybookId];
    // all_of is true for an empty needUnit, so a storybook without needed units passes, while an
    // id without a row fails.
    return storybook && std::ranges::all_of(storybook->needUnit, [](int unitId) {
               return Mine().units->GetUserUnitFromID(unitId) != nullptr;
           });
}
bool UserStorybooks::CanPassPreStorybookClrearCondition(int storybookId) const {
    const Storybook* const storybook = Rows<Storybook>()[storybookId];
    // A preStorybook of 0 asks for nothing. Otherwise only a victory in the normal mode counts,
    // not one in the hard or classic mode.
    return storybook &&
           (storybook->preStorybook == 0 || HasFinished(storybook->preStorybook, ScenarioModeLevel::Normal));
}

bool UserStorybooks::IsNew(int storybookId) const {
    return !(*this)[storybookId] && !engine::Stored().GetBool(KeyOfNewView(storybookId));
}
int UserStorybooks::NewCount() const {
    return static_cast<int>(std::ranges::count_if(Rows<Storybook>(), [this](const Storybook& storybook) {
        return Util::OpenedContentByCountryCode(storybook.country) && IsNew(storybook.id);
    }));
}
void UserStorybooks::SetIsNewAll() {
    // Storybooks that the player owns aren't new, so they get no mark here.
    for (const Storybook& storybook : Rows<Storybook>())
        if (Util::OpenedContentByCountryCode(storybook.country) && IsNew(storybook.id))
            engine::Stored().SetBool(KeyOfNewView(storybook.id), true);
}
std::string UserStorybooks::GetPrefsKeyString_StorybookRecentPlayed(std::uint64_t userId, int storybookId) {
    return KeyOf(userId, storybookId, "_recentPlayed");
}

const std::vector<int>& UserStorybooks::GetScenarioIdsInStorybook(int storybookId) {
    return ChartOf(storybookId).scenarioIds;
}
int UserStorybooks::GetFirstScenarioIdInStorybook(int storybookId) {
    return ChartOf(storybookId).firstScenarioId;
}
const std::vector<int>& UserStorybooks::GetLastScenarioIdInStorybook(int storybookId) {
    return ChartOf(storybookId).lastScenarioIds;
}
