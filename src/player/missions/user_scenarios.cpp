/*
 * Keeps the player's progress in each scenario and mode, and decides which scenarios are open.
 * Deserialize takes in the records and then stores whether hard and classic mode may be entered,
 * which stays as it is until SetEnterState runs again. CanPlayScenario joins locks, entry, story
 * and opening date, while GetUIState judges the place in the chart. Whether the story leads to a
 * scenario is found by walking the chart from its first row, or in one storybook by the ambition
 * that UserSaveFlags works out.
 */
#include "player/missions/user_scenarios.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "core/texts/format.h"
#include "data/tables/story.h"
#include "net/server_time.h"
#include "player/missions/user_interactives.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserScenarios)

using EnumData::ScenarioModeLevel;
using EnumData::ScenarioModeUI;

void UserScenario::Read(const JsonObject& json) {
    json.Read("scenario_id", id);
    // Stands in the order of ScenarioModeLevel, by whose value modes is indexed: modes[1], hard
    // mode, reads "victorycnt_h".
    constexpr const char* suffixes[] = {"", "_h", "_c"};
    for (std::size_t i = 0; i < modes.size(); ++i) {
        const std::string suffix = suffixes[i];
        json.Read("victorygrade" + suffix, modes[i].victoryGrade);
        json.Read("playcnt" + suffix, modes[i].playCount);
        json.Read("victorycnt" + suffix, modes[i].victoryCount);
        json.Read("islock" + suffix, modes[i].isLock);
    }
    json.Read("resetcnt_c", resetCountClassic);
    json.Read("clear_c", clearClassic);
}

const UserScenario::Mode& UserScenario::operator[](ScenarioModeLevel modeLevel) const {
    static constexpr Mode none;
    // A negative level becomes a huge index, so one comparison catches both ends. none is static
    // because a reference to it is returned.
    const auto index = static_cast<std::size_t>(modeLevel);
    return index < modes.size() ? modes[index] : none;
}

void UserScenarios::Deserialize(const JsonObject& myData) {
    if (!myData.Find("scenarios")) return;
    Records::Deserialize(myData);
    // CanEnter looks at victories in other scenarios, so the states are set once all records are
    // in.
    SetEnterStates();
}

// ---- Victories

int UserScenarios::ScenarioNormalVictoryCount() const {
    return Count([](const UserScenario& scenario) { return scenario.modes[0].victoryCount > 0; });
}
int UserScenarios::ScenarioHardVictoryCount() const {
    return Count([](const UserScenario& scenario) { return scenario.modes[1].victoryCount > 0; });
}
int UserScenarios::ScenarioClassicVictoryCount() const {
    return Count([](const UserScenario& scenario) { return scenario.modes[2].victoryGrade > 0; });
}

int UserScenarios::SumGrades(ScenarioModeLevel mode,
                             const std::function<bool(const Scenario&)>& counts) const {
    int sum = 0;
    for (const Pointer& scenario : *this) {
        const Scenario* const row = Rows<Scenario>()[scenario->id];
        // Grades below 0 count as 0: 3, -1 and 2 add up to 5.
        if (row && counts(*row)) sum += std::max(0, scenario->GetVictoryGrade(mode));
    }
    return sum;
}
int UserScenarios::GetAchievedGradesCount(int storybookId, ScenarioModeLevel mode) const {
    return SumGrades(mode, [&](const Scenario& row) { return row.StorybookId == storybookId; });
}
int UserScenarios::GetAllAchievedGradesCount(ScenarioModeLevel mode) const {
    return SumGrades(mode, [](const Scenario&) { return true; });
}

// ---- Playable scenarios

std::vector<UserScenarios::Pointer> UserScenarios::GetPlayableStorybookScenarios(int storybookId) const {
    // Having a record is enough here; locks, story and opening date are left to CanPlayScenario.
    return Where([&](const UserScenario& scenario) {
        const Scenario* const row = Rows<Scenario>()[scenario.id];
        return row && row->StorybookId == storybookId;
    });
}

bool UserScenarios::CanPlayScenario(int scenarioId, ScenarioModeLevel modeLevel) const {
    const Pointer& scenario = (*this)[scenarioId];
    // IsAvailableScenario is false for an id without a table row, which is what lets the row be
    // dereferenced below.
    if (!scenario || !Util::IsAvailableScenario(scenarioId, modeLevel)) return false;
    if (scenario->GetLockedState(modeLevel) || !scenario->GetEnterState(modeLevel)) return false;
    const Scenario& row = *Rows<Scenario>()[scenarioId];
    if (modeLevel == ScenarioModeLevel::Classic &&
        !PermanentDataUtil::IsStorybookClassicModeOpened(row.StorybookId))
        return false;
    // A date that can't be read counts as MinValue, so the scenario is open.
    return DateTime::Parse(row.openDate).value_or(DateTime::MinValue) <= Util::GetGMTTime(ServerTime::Now());
}
bool UserScenarios::CanPlayScenarioNew(int scenarioId, ScenarioModeLevel modeLevel) const {
    return CanPlayScenario(scenarioId, modeLevel) &&
           GetUIState(modeLevel, scenarioId) == ScenarioModeUI::Playable;
}

ScenarioModeUI UserScenarios::GetUIState(ScenarioModeLevel scenarioModeLevel, int scenarioId) const {
    const Scenario* const target = Rows<Scenario>()[scenarioId];
    if (!target) return ScenarioModeUI::Hide;
    if (target->chartRow == 1) {
        const Pointer& scenario = (*this)[scenarioId];
        return scenario && scenario->GetEnterState(scenarioModeLevel) ? ScenarioModeUI::Playable
                                                                      : ScenarioModeUI::Lock;
    }
    const Storybook* const storybook = Rows<Storybook>()[target->StorybookId];
    // Scenarios beyond the player's place in the chart are locked.
    if (storybook && storybook->rollBack == 1) {
        // With the player at chart row 3, a target in row 5 is locked and one in row 3 goes on to
        // the search below. A place without a table row locks nothing.
        const Scenario* const current =
            Rows<Scenario>()[Mine().interactives->GetCurScenarioId(target->StorybookId, scenarioModeLevel)];
        if (current && current->chartRow < target->chartRow) return ScenarioModeUI::Lock;
    }

    auto state = ScenarioModeUI::Hide;
    for (const Pointer& scenario : *this) {
        const Scenario* const row = Rows<Scenario>()[scenario->id];
        // A scenario that needs "Plus" leads only to targets that need "Plus" too; one with "None"
        // isn't held back by the target's need.
        const bool leadsHere = row && row->StorybookId == target->StorybookId &&
                               row->chartRow <= target->chartRow && row->nextScenario.Contains(scenarioId) &&
                               (row->needAmbition == target->needAmbition || row->needAmbition == "None");
        if (!leadsHere) continue;
        if (scenario->GetEnterState(scenarioModeLevel) && scenario->GetVictoryCount(scenarioModeLevel) > 0)
            return ScenarioModeUI::Playable;
        // No return yet, as another record may lead here and be won in this mode. Hide is left for
        // a target to which no owned scenario leads.
        state = ScenarioModeUI::Lock;
    }
    return state;
}

std::unordered_set<int> UserScenarios::ReachableFrom(const Scenario& root,
                                                     ScenarioModeLevel modeLevel) const {
    // The root isn't put in unless some way leads back to it. The walk goes by isLock and not by
    // isEnter, since CanEnter itself depends on its result.
    std::unordered_set<int> reached;
    std::vector<const Scenario*> ways{&root};
    while (!ways.empty()) {
        // Refers to the table's row, not to the vector's element, so it outlives pop_back.
        const Scenario& from = *ways.back();
        ways.pop_back();
        for (const int next : from.nextScenario) {
            const Pointer& scenario = (*this)[next];
            const Scenario* const row = Rows<Scenario>()[next];
            // insert comes last so that only open scenarios are marked, and its result stops loops
            // and repeats. If 1 leads to 2 and 3, and both lead to 4, a locked 2 leaves 4
            // reachable through 3.
            if (scenario && row && (*scenario)[modeLevel].isLock == 0 && reached.insert(next).second)
                ways.push_back(row);
        }
    }
    return reached;
}
bool UserScenarios::IsAvailableRoot(int scenarioId, ScenarioModeLevel scenarioModeLevel) const {
    const auto& scenarios = Rows<Scenario>();
    const Scenario* const target = scenarios[scenarioId];
    if (!target || target->chartRow == 1) return target != nullptr;
    const std::pair version(this->version(), TableBase::version());
    // One walk serves all questions about a storybook and mode until the records or tables change.
    if (std::exchange(m_reachableVersion, version) != version) m_reachable.clear();
    const auto [reachable, isNew] = m_reachable.try_emplace({target->StorybookId, scenarioModeLevel});
    if (isNew) {
        const Pointer& root = First([&](const UserScenario& scenario) {
            const Scenario* const row = scenarios[scenario.id];
            return row && row->StorybookId == target->StorybookId && row->chartRow == 1;
        });
        // Without a record in the first row the set stays empty, and later rows are unavailable.
        if (root) reachable->second = ReachableFrom(*scenarios[root->id], scenarioModeLevel);
    }
    return reachable->second.contains(scenarioId);
}

// ---- Hard and classic mode

bool UserScenarios::CanEnter(const UserScenario& scenario, ScenarioModeLevel modeLevel) const {
    const Scenario* const row = Rows<Scenario>()[scenario.id];
    if (!row || row->chartRow < 1) return false;
    const auto isWon = [this](int id) { return (*this)[id] && (*this)[id]->modes[0].victoryCount > 0; };
    // The first row opens when one of the storybook's last scenarios has been won in Normal mode.
    // Later rows don't ask for this here.
    if (row->chartRow == 1 &&
        !std::ranges::any_of(UserStorybooks::GetLastScenarioIdInStorybook(row->StorybookId), isWon))
        return false;
    return Util::IsAvailableScenario(scenario.id, modeLevel);
}
void UserScenarios::SetEnterState(int scenarioId, ScenarioModeLevel modeLevel) {
    const Pointer& scenario = (*this)[scenarioId];
    if (scenario && (modeLevel == ScenarioModeLevel::Hard || modeLevel == ScenarioModeLevel::Classic))
        scenario->modes[static_cast<std::size_t>(modeLevel)].isEnter = CanEnter(*scenario, modeLevel);
}
void UserScenarios::SetEnterStates() {
    for (const Pointer& scenario : *this)
        for (const auto modeLevel : {ScenarioModeLevel::Hard, ScenarioModeLevel::Classic})
            SetEnterState(scenario->id, modeLevel);
}

bool Util::IsAvailableScenario(int scenarioId, ScenarioModeLevel scenarioModeLevel) {
    const Scenario* const scenario = Rows<Scenario>()[scenarioId];
    const MyUserData& mine = Mine();
    // One of these flags above 0 is enough to close the scenario, whatever the mode.
    if (!scenario || mine.saveflags->CheckNoneZeroValue(scenario->checkSaveFlag)) return false;
    return scenario->StorybookId == ClientConst::STORYBOOK_ZORVIK
               ? CheckAmbitionZORVIK(*scenario)
               : mine.scenarios->IsAvailableRoot(scenarioId, scenarioModeLevel);
}
bool Util::CheckAmbitionZORVIK(const Scenario& scenario) {
    if (scenario.needAmbition != "Minus" && scenario.needAmbition != "Plus") return true;
    const int ambition = Mine().saveflags->GetAmbition(scenario.id, true, scenario.StorybookId);
    // Compares two truths: "Plus" needs an ambition of at least AMBITION_DEFAULT, "Minus" one
    // below it.
    return (ambition >= ClientConst::AMBITION_DEFAULT) == (scenario.needAmbition == "Plus");
}
std::string Util::GetScenarioSaveKey() { return Format("ScenarioSave_{0}", Mine().info->uid); }
std::string Util::GetLastPlayScenarioSaveKey() {
    static constexpr std::string_view keys[] = {"{0}_lastScenario_{1}", "{0}_lastScenario_hardmode_{1}",
                                                "{0}_lastScenario_classicMode_{1}"};
    const SceneDataPipe& scene = TheBattle();
    // The keys stand in the order of ScenarioModeLevel. User 7 in storybook 3 and hard mode gets
    // "7_lastScenario_hardmode_3", so the scene's storybook and mode have to be set before the
    // call.
    return Format(keys[ToInt(scene.scenarioModeLevel)], Mine().info->uid, scene.storybookId);
}
