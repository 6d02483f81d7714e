#include "battle/flow/battle_statistics.h"

#include "battle/field/battle_missions.h"
#include "battle/flow/control_flow.h"
#include "core/format.h"
#include "core/rounding.h"
#include "core/running_battle.h"
#include "core/scene_data_pipe.h"
#include "data/permanent_data.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "net/statistics.h"
#include "player/my_user_data.h"
#include "player/user_units.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

namespace {

const SceneDataPipe& Battle() { return SceneDataPipe::instance(); }

std::string Join(const auto* first, const auto* second, const auto& firstName, const auto& secondName) {
    return Format("{0}_{1}", first ? std::invoke(firstName, *first) : Text("없음"),
                  second ? std::invoke(secondName, *second) : Text("없음"));
}

// Where it is.
std::string PlaceOfBattle() {
    const PermanentData& data = PermanentData::instance();
    const WorldMapControlFlow& map = WorldMapControlFlow::instance();
    switch (Battle().battleMode()) {
        case BattleMode::Scenario:
            return Join(data.storybooks[Battle().storybookId], data.scenarios[Battle().scenarioId],
                        &Storybook::name, &Scenario::accidentName);
        case BattleMode::Instance: {
            const Instance* const instance = data.instances[map.controlInstanceId];
            return Join(instance ? data.states[instance->state] : nullptr, instance, &State::name,
                        &Instance::name);
        }
        case BattleMode::Relation:
            return Join(data.relationLists[Battle().relationId], data.scenarios[Battle().scenarioId],
                        &RelationList::name, &Scenario::accidentName);
        case BattleMode::Arena: {
            const ArenaStage* const stage = data.arenaStages[Battle().arenaStageId];
            return Join(stage, stage ? data.battleMaps[stage->battleMap] : nullptr, &ArenaStage::name,
                        &BattleMap::mapTitle);
        }
        case BattleMode::Siege: {
            const Town* const town = data.towns[map.controlTownId];
            return Join(town ? data.states[town->state] : nullptr, town, &State::name, &Town::name);
        }
        default:
            return "";
    }
}

// The mode and how hard it is, or what kind of town.
std::vector<std::string> KindOfBattle() {
    const BattleMode mode = Battle().battleMode();
    const std::string srl = std::to_string(Battle().battleSrl);
    if (mode == BattleMode::Siege) {
        const Town* const town =
            PermanentData::instance().towns[WorldMapControlFlow::instance().controlTownId];
        constexpr int base = 0, boss = 10;
        const int type = town ? town->type : -1;
        return {type == base ? "거점" : type == boss ? "보스전" : "비거점", "", srl};
    }
    constexpr std::pair<BattleMode, const char*> names[] = {{BattleMode::Scenario, "연의"},
                                                            {BattleMode::Sham, "모의전"},
                                                            {BattleMode::Instance, "인던"},
                                                            {BattleMode::Relation, "인연"},
                                                            {BattleMode::Arena, "무장전"}};
    const auto name = std::ranges::find(names, mode, &std::pair<BattleMode, const char*>::first);
    return {name == std::end(names) ? "ERROR" : name->second,
            mode != BattleMode::Scenario    ? ""
            : Battle().isScenarioHardMode() ? "극한"
                                            : "일반",
            srl};
}

void Track(const std::vector<std::string>& words, const std::vector<int>& numbers) {
    Statistics::Track("Battle", Battle().battleMode() == BattleMode::Siege ? "Siege" : "Battle", words,
                      numbers);
}

}  // namespace

void BattleStatistics::TrackBattleEnter() {
    std::vector<std::string> words = KindOfBattle();
    words.emplace_back("입장");
    words.push_back(PlaceOfBattle());
    for (const auto& [place, pick] : Battle().pickedUnitSrls)
        if (const auto& unit = (*MyUserData::instance().units)[pick.srl])
            words.push_back(Format("{0}_{1}", unit->id, unit->level()));
    Track(words, Statistics::Owned());
}

void BattleStatistics::TrackBattleFinish(bool win, int rankPoint) {
    std::vector<std::string> words = KindOfBattle();
    words.emplace_back(win ? "승" : "패");
    words.push_back(PlaceOfBattle());
    if (Battle().battleMode() != BattleMode::Siege)
        words.push_back(std::to_string(BattleMissions::instance().GetVictoryGrade()));
    const RunningBattle::Used& used = runningBattle.used;
    std::vector<int> numbers{RoundToInt(used.battlePlayTime),
                             runningBattle.currentTurn + 1,
                             runningBattle.ownerActionCount,
                             used.usedUndoActionCount,
                             ControlFlow::instance().usedUndoTurnCount,
                             used.fastforwardPaid ? 1 : 0};
    if (rankPoint != -1) numbers.push_back(rankPoint);
    Track(words, numbers);
}
