/*
 * Turns the state of a battle into records for Statistics::Track, which takes a list of words and
 * a list of numbers. A battle's words begin with what names it, followed by the event, such as
 * entry, victory or defeat, and then the details. The entries carry no labels, so their order
 * matters, and a missing value usually leaves a filler word or an empty string in its place.
 * TrackBattleEnter passes the annihilation war and the thousand battle on to records of their own;
 * for their ends the caller has to choose the matching method.
 */
#include "battle/flow/battle_statistics.h"

#include "battle/field/battle_missions.h"
#include "battle/flow/control_flow.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/rounding.h"
#include "core/texts/format.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/competitions.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "data/tables/thousand_battles.h"
#include "data/tables/towns.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "net/statistics.h"
#include "player/contests/opponent_user_data.h"
#include "player/contests/user_battle_formations.h"
#include "player/contests/user_pvp_stats.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

namespace {

// Either row may be null: its half then becomes the Korean word for "none", so the result still
// has two halves. The names are pointers to members, which std::invoke reads only when the row
// exists.
std::string Join(const auto* first, const auto* second, const auto& firstName, const auto& secondName) {
    return Format("{0}_{1}", first ? std::invoke(firstName, *first) : Text("없음"),
                  second ? std::invoke(secondName, *second) : Text("없음"));
}

// The name of the place where the battle is fought. The name of a story is enough once its battle is over.
std::string PlaceOfBattle(bool isOver) {
    const WorldMapControlFlow& map = WorldMapControlFlow::instance();
    // isOver shortens only the names of stories and relations; the other places are named alike at
    // the start and at the end. A mode without a case gives an empty string, which still takes its
    // position in the record.
    switch (TheBattle().battleMode()) {
        case BattleMode::Scenario: {
            const Scenario* const story = Rows<Scenario>()[TheBattle().scenarioId];
            if (isOver) return std::string(story ? story->accidentName : "");
            return Join(Rows<Storybook>()[TheBattle().storybookId], story, &Storybook::name,
                        &Scenario::accidentName);
        }
        case BattleMode::Instance: {
            const Instance* const instance = Rows<Instance>()[map.controlInstanceId];
            return Join(instance ? Rows<State>()[instance->state] : nullptr, instance, &State::name,
                        &Instance::name);
        }
        case BattleMode::Relation: {
            const RelationList* const relation = Rows<RelationList>()[TheBattle().relationId];
            if (isOver) return std::string(relation ? relation->scenarioName : "");
            // Both halves come from the same row, so a missing relation gives the filler twice.
            return Join(relation, relation, &RelationList::name, &RelationList::scenarioName);
        }
        case BattleMode::Arena: {
            const ArenaStage* const stage = Rows<ArenaStage>()[TheBattle().arenaStageId];
            // The map is found through the stage, so the stage is tested before its battleMap is
            // read.
            return Join(stage, stage ? Rows<BattleMap>()[stage->battleMap] : nullptr, &ArenaStage::name,
                        &BattleMap::mapTitle);
        }
        case BattleMode::Siege: {
            const Town* const town = Rows<Town>()[map.controlTownId];
            return Join(town ? Rows<State>()[town->state] : nullptr, town, &State::name, &Town::name);
        }
        default:
            return "";
    }
}

// A mode that isn't listed here, such as the competitions, gets noName from NameOfMode.
constexpr std::pair<BattleMode, const char*> modeNames[] = {
    {BattleMode::Scenario, "연의"},        {BattleMode::Sham, "모의전"},
    {BattleMode::Instance, "인던"},        {BattleMode::Relation, "인연"},
    {BattleMode::Arena, "무장전"},         {BattleMode::Siege, "공성전"},
    {BattleMode::Tutorial, "튜토리얼"},    {BattleMode::AnnihilationWar, "섬멸전"},
    {BattleMode::ThousandBattle, "천리행"}};
constexpr const char* noName = "ERROR";
const char* NameOfMode() {
    const auto name =
        std::ranges::find(modeNames, TheBattle().battleMode(), &std::pair<BattleMode, const char*>::first);
    return name == std::end(modeNames) ? noName : name->second;
}
const char* HardnessOfStory() {
    // Other modes give an empty string instead of dropping the word, which keeps the srl in third
    // place in KindOfBattle.
    return !TheBattle().isScenarioMode() ? "" : TheBattle().isScenarioHardMode() ? "극한" : "일반";
}

// The battle's mode and how hard it is, or what kind of town is besieged.
std::vector<std::string> KindOfBattle() {
    const BattleMode mode = TheBattle().battleMode();
    const std::string srl = std::to_string(TheBattle().battleSrl);
    if (mode == BattleMode::Siege) {
        const Town* const town = Rows<Town>()[ActingTownId()];
        constexpr int base = 0, boss = 10;
        // A town without a row gets -1, which is neither base nor boss, so it is named like a town
        // that is no base.
        const int type = town ? town->type : -1;
        return {type == base ? "거점" : type == boss ? "보스전" : "비거점", "", srl};
    }
    // A tutorial is named only where an item was used in it.
    return {mode == BattleMode::Tutorial ? noName : NameOfMode(), HardnessOfStory(), srl};
}

// How long the battle took, and what was used in it.
std::vector<int> NumbersOfBattle() {
    const RunningBattle::Used& used = runningBattle.used;
    // The turn is counted from 0, so a battle that ends with currentTurn at 3 is sent as 4 turns.
    // TrackBattleFinish may append the rank point as a seventh number, so new entries here would
    // shift it.
    return {RoundToInt(used.battlePlayTime), runningBattle.currentTurn + 1, runningBattle.ownerActionCount,
            used.usedUndoActionCount,        Turns().usedUndoTurnCount,     used.fastforwardPaid ? 1 : 0};
}

void Track(const std::vector<std::string>& words, const std::vector<int>& numbers) {
    Statistics::Track("Battle", TheBattle().isSiegeMode() ? "Siege" : "Battle", words, numbers);
}

// An empty slot becomes "none", so there are three parts in any case: a hero with nothing but a
// weapon gives the weapon's name followed by "_none_none".
std::string TreasuresOf(const UserUnit& hero) {
    const auto name = [](const UserUnit::ItemPointer& treasure) {
        return treasure ? treasure->itemInfo->name : Text("none");
    };
    return Format("{0}_{1}_{2}", name(hero.weaponTreItem()), name(hero.armorTreItem()),
                  name(hero.kitTreItem()));
}

// ---- The annihilation war, which tells of both sides

std::vector<std::string> NameOfWar() {
    const AnnihilationWarManager& war = WarOfAnnihilation();
    const AnnihilationWar* const row = Rows<AnnihilationWar>()[war.selectedAnnihilationWarId];
    constexpr const char* opponents[] = {"약한 상대", "대등한 상대", "강한 상대"};
    const auto& enemy = war.matchInfo.selectedEnemy;
    return {std::string(row ? row->name : ""),
            enemy ? opponents[static_cast<std::size_t>(ToInt(enemy->difficulty()))] : "??",
            "C_" + std::to_string(TheBattle().battleSrl)};
}

// Sends the record of one side. The words are the three of NameOfWar, the side, the formation, and
// then three lists with one entry for each place, so n places make 5 + 3n words. rating and last
// go out as the final two numbers, and the meaning of last is up to the caller.
void TrackSide(const char* side, const UserData& player, int rating, int last) {
    constexpr std::size_t places = ClientConst::annihilationWarDeckMaxUnitCount;
    std::vector<std::string> words = NameOfWar();
    words.emplace_back(side);
    const auto formation = player.currentUserBattleFormation();
    words.push_back(formation ? Format("{0}_{1}", formation->formationName, formation->level) : "");
    // Each place starts as "none", which remains where the group has no unit. A unit whose hero
    // can't be found leaves empty strings instead, so the two cases can be told apart.
    std::vector<std::string> heroes(places, "none"), treasures = heroes, passives = heroes;
    int power = 0;
    const auto group = player.currentUserUnitGroup();
    // A missing group skips the loop and leaves the power at 0. Units beyond the number of places
    // are left out, of the power too.
    for (std::size_t i = 0; group && i < std::min(places, group->unitList.size()); ++i) {
        heroes[i] = treasures[i] = passives[i] = "";
        const auto& hero = player.units->GetUserUnitFromID(group->unitList[i]->unitId);
        if (!hero) continue;
        heroes[i] =
            Format("{0}_{1}_{2}", hero->jobDesc() ? hero->jobDesc()->name : Text(), hero->id, hero->level());
        treasures[i] = TreasuresOf(*hero);
        const auto passive = [&](int place) {
            const int id = hero->GetUnitPassive(place);
            // An id of 0 stands for a place without a passive.
            return id == 0 ? "none" : std::to_string(id);
        };
        passives[i] = Format("{0}_{1}_{2}", passive(0), passive(1), passive(2));
        power += hero->combatPower();
    }
    // The lists follow each other whole, so the treasures of a hero stand as many words after the
    // hero as there are places, and the passives twice as many.
    for (const auto* const list : {&heroes, &treasures, &passives})
        words.insert(words.end(), list->begin(), list->end());

    // A player without a latest result is sent with 1000 points, and one without a tier with tier
    // 0.
    constexpr int firstPoint = 1000;
    const UserPvpStats& stats = *player.pvpStats;
    Statistics::Track(
        "Battle", "Annihilation", words,
        Statistics::Owned({power, stats.GetTier() ? stats.GetTier()->tier : 0,
                           stats.getLatest() ? stats.getLatest()->point : firstPoint, stats.rank,
                           stats.pvpStat.winCount(), stats.pvpStat.loseCount(), rating, last}));
}

// Sends two records, told apart by their fourth word. The last number differs in meaning: for the
// player it is 1 if the own group goes first, for the opponent it is the level.
void TrackAnnihilationStart() {
    const AnnihilationWarManager& war = WarOfAnnihilation();
    const UserData& opponent = OpponentUserData::instance();
    TrackSide("입장1", Mine(), war.mmr, runningBattle.isOwnGroupFirst ? 1 : 0);
    TrackSide("입장2", opponent, war.matchInfo.selectedEnemy ? war.matchInfo.selectedEnemy->mmr : 0,
              opponent.info->level());
}

// ---- The thousand battle

std::string NameOfMap() {
    const BattleMap* const map = Rows<BattleMap>()[TheBattle().battlemapID];
    return std::string(map ? map->mapTitle : "");
}
// The name is empty when all gates have fallen.
std::vector<std::string> NameOfGate() {
    const ThousandBattle* const gate = RideOfThousand().currentStage();
    if (!gate) return {};
    // Stages are counted from 0 and shown from 1, so stage 0 is named gate 1. These four words put
    // the event in fifth place in the records that use them.
    return {NameOfMap(), Format("제 {0} 관문", gate->stage + 1), gate->type != 0 ? "보스" : "일반",
            "l_" + std::to_string(TheBattle().battleSrl)};
}

// Sends two records with the same beginning and the same combat power, one for the heroes and one
// for their treasures. The fifth word tells them apart, and both go through the heroes in the same
// order, so their entries match by position.
void TrackThousandBattleStart() {
    std::vector<std::string> heroes = NameOfGate(), treasures = heroes;
    if (heroes.empty()) return;
    heroes.emplace_back("입장");
    treasures.emplace_back("보물");
    for (const UserUnit* const hero : TheBattle().GetPickedUserUnits()) {
        heroes.push_back(Format("{0}_{1}_{2}", hero->id, hero->jobLevel(), hero->level()));
        treasures.push_back(TreasuresOf(*hero));
    }
    for (const auto& words : {heroes, treasures})
        Statistics::Track("Battle", "ThousandBattle", words,
                          Statistics::Owned({TheBattle().GetPickedUnitCombatPower()}));
}

}  // namespace

// The two modes with records of their own return first. For the others the heroes come last, since
// their number varies and anything behind them would have no fixed position.
void BattleStatistics::TrackBattleEnter() {
    const BattleMode mode = TheBattle().battleMode();
    if (mode == BattleMode::AnnihilationWar) return TrackAnnihilationStart();
    if (mode == BattleMode::ThousandBattle) return TrackThousandBattleStart();
    std::vector<std::string> words = KindOfBattle();
    words.emplace_back("입장");
    words.push_back(PlaceOfBattle(false));
    // The else belongs to the test for the arena. A picked unit that the player's units don't
    // contain adds no word.
    for (const auto& [place, pick] : TheBattle().pickedUnitSrls)
        if (mode == BattleMode::Arena)  // its heroes aren't the player's own, and all have one level
            words.push_back(std::to_string(pick.unitID));
        else if (const auto& unit = (*Mine().units)[pick.srl])
            words.push_back(Format("{0}_{1}", unit->id, unit->level()));
    Track(words, Statistics::Owned());
}

// A siege has no victory grade, so its record ends with the place as the fifth word, while other
// modes add the grade as the sixth. The place is asked for with isOver set, which gives a story's
// short name.
void BattleStatistics::TrackBattleFinish(bool win, int rankPoint) {
    std::vector<std::string> words = KindOfBattle();
    words.emplace_back(win ? "승" : "패");
    words.push_back(PlaceOfBattle(true));
    if (!TheBattle().isSiegeMode())
        words.push_back(std::to_string(BattleMissions::instance().GetVictoryGrade()));
    std::vector<int> numbers = NumbersOfBattle();
    // Only -1 means that there is no rank point; a gain of 0 is still sent.
    if (rankPoint != -1) numbers.push_back(rankPoint);
    Track(words, numbers);
}

// Sends nothing for an unknown item or outside a battle map. The number is the count that the
// player's items show at the moment of the call, so it matters whether the item has been taken off
// by then.
void BattleStatistics::TrackUseItemInBattle(int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    if (item && LoadedSceneCheckUtil::isBattleMap())
        Statistics::Track("Item", "UseItem",
                          {NameOfMode(), HardnessOfStory(), NameOfMap(), std::string(item->name)},
                          {Mine().items->GetItemCount(itemId)});
}

// One record covers the end, unlike the two at the start. The opponent is named by uid after the
// result, and the numbers tell whether silver was paid for the AI mode where NumbersOfBattle would
// give the undo counts.
void BattleStatistics::TrackAnnihilationEnd(bool win, int gainPoint) {
    std::vector<std::string> words = NameOfWar();
    words.emplace_back(win ? "승" : "패");
    words.push_back(std::to_string(OpponentUserData::instance().info->uid));
    const RunningBattle::Used& used = runningBattle.used;
    Statistics::Track("Battle", "Annihilation", words,
                      {RoundToInt(used.battlePlayTime), runningBattle.currentTurn + 1,
                       runningBattle.ownerActionCount, used.AIModeSilverPaid ? 1 : 0, gainPoint});
}

// The gate is the one that is current when this is called, so a call after the ride has moved on
// would name another gate. Without a current gate nothing is sent.
void BattleStatistics::TrackThousandBattleEnd(bool win) {
    std::vector<std::string> words = NameOfGate();
    if (words.empty()) return;
    words.emplace_back(win ? "승" : "패");
    Statistics::Track("Battle", "ThousandBattle", words, NumbersOfBattle());
}
void BattleStatistics::TrackThousandBattleUnitRecover() {
    // The empty words keep the event in fifth place, where the other records of the thousand
    // battle have entry, victory or defeat. The stage is sent as it is counted, from 0, so gate 3
    // appears here as 2.
    if (const ThousandBattle* const gate = RideOfThousand().currentStage())
        Statistics::Track("Battle", "ThousandBattle", {NameOfMap(), "", "", "", "장수회복"}, {gate->stage});
}
