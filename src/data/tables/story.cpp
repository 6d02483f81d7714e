/*
 * Answers questions about storybooks and their scenarios from the game tables: stage rewards,
 * opening dates, endings and mission counts. Country masks decide which storybooks get a scenario
 * list and which offer the classic mode, and a server reply can overwrite those masks. A lookup
 * that finds nothing gives null, false or the least date, so callers have to handle these results.
 */
#include "data/tables/story.h"

#include "core/build.h"
#include "core/json.h"
#include "data/derived.h"
#include "data/permanent_data.h"
#include "data/tables/battle_maps.h"
#include "engine/drawing/text.h"

void PermanentDataUtil::CorrectStoryBooks(const JsonObject& reply) {
    auto& storybooks = PermanentData::instance().storybooks;
    for (const JsonObject entry : reply.Array("storybooks")) {
        const Storybook* const storybook = storybooks[entry.Get("id", -1)];
        if (!storybook) continue;
        for (const auto& [key, column] : {std::pair("country", &Storybook::country),
                                          {"classicCountry", &Storybook::classicCountry},
                                          {"language", &Storybook::language}}) {
            // A column absent from the reply reads as -1 and keeps its present value, so a reply
            // may correct one column alone.
            const int value = entry.Get(key, -1);
            if (value != -1 && value != storybook->*column) storybooks.Correct(*storybook).*column = value;
        }
    }
}

std::array<PermanentDataUtil::StageReward, 4> PermanentDataUtil::GetStageRewards(
    const Scenario& s, EnumData::ScenarioModeLevel modeLevel) {
    switch (modeLevel) {
        case EnumData::ScenarioModeLevel::Hard:
            return {{{s.rewardH, s.typeH},
                     {s.rewardM1H, s.typeH1},
                     {s.rewardM2H, s.typeH2},
                     {s.rewardM3H, s.typeH3}}};
        case EnumData::ScenarioModeLevel::Classic:
            return {{{s.rewardC, s.typeC},
                     {s.rewardM1C, s.typeC1},
                     {s.rewardM2C, s.typeC2},
                     {s.rewardM3C, s.typeC3}}};
        // Every mode level other than Hard and Classic gets the normal rewards.
        default:
            return {
                {{s.reward0, s.type0}, {s.rewardM1, s.type1}, {s.rewardM2, s.type2}, {s.rewardM3, s.type3}}};
    }
}

bool PermanentDataUtil::IsStorybookClassicModeOpened(int storybookId) {
    const Storybook* const storybook = Rows<Storybook>()[storybookId];
    // The classic mask only narrows the storybook's own: both must admit the country.
    return storybook && storybook->classicModeFlag == 1 &&
           Util::OpenedContentByCountryCode(storybook->country) &&
           Util::OpenedContentByCountryCode(storybook->classicCountry);
}

const std::vector<const Scenario*>* PermanentDataUtil::GetScenarioListInStorybook(int storybookId) {
    static Derived lists([] {
        std::unordered_map<int, std::vector<const Scenario*>> result;
        // Open storybooks get their list first, so one without scenarios yields an empty list, not
        // null, and scenarios of closed storybooks find no list and are dropped.
        for (const Storybook& storybook : Rows<Storybook>())
            if (Util::OpenedContentByCountryCode(storybook.country)) result[storybook.id];
        for (const Scenario& scenario : Rows<Scenario>())
            if (const auto list = result.find(scenario.StorybookId); list != result.end())
                list->second.push_back(&scenario);
        return result;
    });
    const auto list = lists->find(storybookId);
    return list == lists->end() ? nullptr : &list->second;
}

DateTime PermanentDataUtil::GetOpenDateByEventScriptName(std::string_view scriptName) {
    const auto isNamed = [&](std::string_view path) {
        path.remove_prefix(path.find_last_of("/\\") + 1);  // nothing without a folder, as npos + 1 is 0
        // Compares the bare file name: "story/ch1/Intro.txt" becomes "Intro" and matches "intro".
        // Without a dot, rfind gives npos and the whole name stays.
        return text::EqualsIgnoreCase(path.substr(0, path.rfind('.')), scriptName);
    };
    const Scenario* const scenario = Rows<Scenario>().First([&](const Scenario& row) {
        // Undated rows are passed over, so a dated scenario that shares the script can still be
        // found.
        if (row.openDate.empty()) return false;
        const BattleMap* const map = row.BattlemapId == 0 ? nullptr : Rows<BattleMap>()[row.BattlemapId];
        return isNamed(row.eventScript) || (map && isNamed(map->eventScript));
    });
    // A date that cannot be parsed gives the same least date as an unknown script.
    return scenario ? DateTime::Parse(scenario->openDate).value_or(DateTime::MinValue) : DateTime::MinValue;
}

const Scenario* Util::GetScenarioFromBattleMapId(int battleMapId) {
    return Rows<Scenario>().First(&Scenario::BattlemapId, battleMapId);
}
static bool IsEndingRow(const Scenario& scenario) {
    return scenario.scenarioKind == ToInt(EnumData::ScenarioKind::Ending);
}
bool Util::IsEnding(int scenarioId) {
    const Scenario* const scenario = Rows<Scenario>()[scenarioId];
    return scenario && IsEndingRow(*scenario);
}
int Util::GetTotalScenarioMissionCount(int storybookId) {
    constexpr int perScenario = 3;
    // Five scenarios of which one is an ending give 3 * 4 = 12, whether or not the storybook is
    // open here.
    return perScenario *
           static_cast<int>(std::ranges::count_if(Rows<Scenario>(), [=](const Scenario& scenario) {
               return scenario.StorybookId == storybookId && !IsEndingRow(scenario);
           }));
}
