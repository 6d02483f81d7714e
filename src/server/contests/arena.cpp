// Runs through the arena on the local game server: who meets whom, what is offered in between, and what a run
// earns in the end.
#include "server/contests/arena.h"

#include "core/client_const.h"
#include "core/enums/modes.h"
#include "data/job_util.h"
#include "data/kinds.h"
#include "data/tables/arena.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/missions.h"
#include "data/tables/units.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"

using EnumData::ArenaState;
using EnumData::GoodsType;
using Key = ServerRecords::Key;

namespace {

// The number of alternatives in one offer. OfferHeroes and OfferBonuses both draw this many, so a
// draw fails when fewer suitable rows are left.
constexpr int choices = 3;

// ---- The run

const json::object* FindRun(Holder& player) {
    // A run counts as current until its reward has been received, not until it ends. One that was
    // given up or completed is therefore still found here, and null means that a new one may
    // begin.
    for (const auto& [srl, run] : player["userArenas"])
        if (Number(run, "received_reward") == 0) return &run;
    return nullptr;
}
}  // namespace

// Finds the run by reading, then fetches the same record through Change by its key, since the
// callers write to it. Without an unrewarded run the request fails.
json::object& ServerArena::RunOf(Call& call) {
    const json::object* const run = FindRun(call.player);
    Require(run, "alreadyClosed");
    return call.player["userArenas"].Change(call.player["userArenas"].KeyOf(*run));
}
const ArenaLevel& ServerArena::RowOf(std::int64_t level) {
    // Levels below 1 are read as level 1. Level 0, on which the deck is put together, therefore
    // shares the limits and costs of the first level.
    const ArenaLevel* const row =
        Rows<ArenaLevel>().First(&ArenaLevel::level, static_cast<int>(std::max(level, std::int64_t{1})));
    Require(row, "invalidLevels");
    return *row;
}
// Gives the hero up to `count` of these treasures, each of a kind that the hero can wear.
static void PutOnTreasures(World& world, json::object& hero, const std::vector<int>& treasures, int count) {
    using enum EnumData::ItemSlotType;
    // An unknown unit or job leaves job null. Nothing fits then, and all three places are set to
    // 0.
    const Unit* const unit = Rows<Unit>()[Number(hero, "u")];
    const Job* const job = unit ? Rows<Job>()[Util::GetJobId(unit->jobType, 0)] : nullptr;
    constexpr std::pair<const char*, EnumData::ItemSlotType> places[] = {
        {"w", WEAPON_TREASURE}, {"a", ARMOR_TREASURE}, {"k", KIT_TREASURE}};
    for (const auto& [place, slot] : places) {
        std::vector<int> fitting;
        for (const int id : treasures)
            if (const Item* const item = Rows<Item>()[id];
                item && job && item->slot == ToInt(slot) && job->itemType.Contains(item->itemType))
                fitting.push_back(id);
        // The place is written even if it stays empty, so 0 stands for no treasure, which Join
        // relies on.
        hero[place] = 0;
        // The count goes down only for a place that something fits, because the empty check comes
        // first. With a count of 2 and no fitting weapon, armor and kit are both still filled;
        // with a count of 1 and a fitting weapon, only the weapon is.
        if (fitting.empty() || count-- <= 0) continue;
        hero[place] = fitting[static_cast<std::size_t>(world.Draw(0, static_cast<int>(fitting.size()) - 1))];
    }
}
// Builds a hero as he is offered, not yet as a record of the run; Join later reads the same short
// keys. The preset's group serves twice: as the tier of the treasures to draw from and as the
// greatest number of them, so group 2 gives at most two treasures of tier 2.
json::object ServerArena::HeroOf(World& world, int unitId, const ArenaPreset& preset, json::array passives) {
    json::object hero{{"s", preset.id}, {"u", unitId}, {"p", std::move(passives)}};
    std::vector<int> treasures;
    for (const ArenaGetTreasure& row : Rows<ArenaGetTreasure>())
        if (row.tier == preset.group) treasures.push_back(row.item);
    PutOnTreasures(world, hero, treasures, preset.group);
    return hero;
}
using ServerArena::HeroOf;
using ServerArena::RowOf;
using ServerArena::RunOf;

namespace {

// Narrower than FindRun: a run that has ended but still awaits its reward is found there, yet is
// not open.
bool IsOpen(const json::object& run) { return Number(run, "state") == ToInt(ArenaState::Open); }
// Enter stores the levels under their plain numbers, so the key here is the level and not its srl.
json::object& LevelAt(Call& call, std::int64_t level) {
    return call.player["userArenaLevels"].Change(static_cast<Key>(level));
}
// The level that the run has come to; the request must name it.
json::object& CurrentLevel(Call& call) {
    const json::object& run = RunOf(call);
    json::object& level = LevelAt(call, NumberOf(run, "cur_level"));
    Require(IsOpen(run), "alreadyClosed");
    // The request names the level by srl, which also depends on how many runs there have been. A
    // late request from an earlier run or another level is thus refused.
    Require(call.arguments.Get("level_srl", Key{0}) == IdOf(level, "srl"), "invalidLevels");
    return level;
}

// ---- Draws

template <class T>
const T& Any(World& world, const std::vector<const T*>& rows, const char* errorType) {
    // This must come before the draw, which would otherwise get the range 0 to -1. The caller
    // picks the error, since only it knows what ran out.
    Require(!rows.empty(), errorType);
    return *rows[static_cast<std::size_t>(world.Draw(0, static_cast<int>(rows.size()) - 1))];
}
const ArenaPreset& PresetOfGrade(int grade) {
    const ArenaPreset* const preset = Rows<ArenaPreset>().First(&ArenaPreset::group, grade);
    Require(preset, "invalidPreset");
    return *preset;
}
// Draws a hero of the preset's grade whom the player doesn't know yet.
int DrawUnit(World& world, const ArenaPreset& preset, std::set<int>& known) {
    std::vector<const Unit*> units;
    // When all heroes of a grade are known, the next grade follows.
    for (int row = preset.getUnit; units.empty() && Rows<ArenaGetUnit>()[row]; ++row)
        for (const int id : Rows<ArenaGetUnit>()[row]->unit)
            if (const Unit* const unit = Rows<Unit>()[id]; unit && !known.contains(id)) units.push_back(unit);
    const int id = Any(world, units, "invalidPreset").id;
    // Changes the caller's set, so that further draws with the same set can't return this hero.
    known.insert(id);
    return id;
}
std::set<int> UnitsOf(Holder& player) {
    std::set<int> units;
    // Collects the unit ids rather than the record keys, because offers and draws compare heroes
    // by id.
    for (const auto& [srl, unit] : player["userArenaUnits"]) units.insert(Number(unit, "unit_id"));
    return units;
}
// No hero is offered twice, since he can't fight beside himself.
json::array OfferHeroes(Call& call, int grade, std::set<int>& known) {
    const ArenaPreset& preset = PresetOfGrade(grade);
    json::array offer;
    // The filter lets every row through; it serves to turn the table into the list of pointers
    // that Any takes.
    const auto passives = Rows<ArenaGetPassive>().Where([](const ArenaGetPassive&) { return true; });
    // Heroes are drawn without repetition through the shared set, but two of them may bring the
    // same passive.
    for (int i = 0; i < choices; ++i)
        offer.push_back(HeroOf(call.world, DrawUnit(call.world, preset, known), preset,
                               {Any(call.world, passives, "invalidSupply").id}));
    return offer;
}
// The grade of the heroes one of whom joins before this level.
int GradeOf(const json::object& level) {
    // The index into the stage's list of grades. It matches the order in which EndBattle lays out
    // the offers: index 0 is the bonus, index 1 the heroes.
    constexpr int step = 1, common = 2;  // the first step brings a bonus
    const ArenaStage* const stage = Rows<ArenaStage>()[Number(level, "stage_id")];
    return stage ? stage->getPresetGroupMax.Get(step, common) : common;
}
// Offers bonuses, except the known ones, which were just shown.
json::array OfferBonuses(World& world, std::set<int> known = {}) {
    json::array offer;
    // Each drawn id joins the set, so the three bonuses differ. The set is a copy, and the
    // caller's stays as it was. After three shown ones are excluded, the table needs at least six
    // bonuses for a full new offer.
    for (int i = 0; i < choices; ++i) {
        const auto left = Rows<ArenaGetBonus>().Where(
            [&](const ArenaGetBonus& bonus) { return !known.contains(bonus.id); });
        const int id = Any(world, left, "invalidSupply").id;
        known.insert(id);
        offer.push_back({{"id", id}});
    }
    return offer;
}
json::array DrawEnemies(World& world, int level, const ArenaStage& stage) {
    const ArenaNPCFormation* const formation = Rows<ArenaNPCFormation>()[stage.npcFormation];
    Require(formation, "invalidStage");
    // Enemies grow stronger every second level up to grade 3: level 1 gives 1, levels 2 and 3 give
    // 2, and from level 4 on it is 3.
    const ArenaPreset& preset = PresetOfGrade(std::min(1 + level / 2, 3));
    const ArenaNPCTreasure* const treasures = Rows<ArenaNPCTreasure>()[level];
    // Starts empty for each level, so the enemies of one level differ from each other but may be
    // the same heroes that the player has.
    std::set<int> known;
    json::array enemies;
    for (const int setting : formation->npcSetting) {
        // Here "s" holds the setting from the formation, while in HeroOf it holds a preset id. An
        // enemy can therefore not be handed to Join.
        json::object enemy{{"u", DrawUnit(world, preset, known)}, {"s", setting}};
        PutOnTreasures(world, enemy,
                       treasures ? std::vector(treasures->treasure.begin(), treasures->treasure.end())
                                 : std::vector<int>(),
                       preset.group);
        enemies.push_back(std::move(enemy));
    }
    return enemies;
}

// ---- Rewards

}  // namespace

// An owner other than 0 binds the passive to that hero with CompleteLock, and PutOn then refuses
// to move or replace it. With owner 0 it is free for all heroes of the run.
Key ServerArena::AddPassive(Call& call, int passiveId, int ownerUnitId) {
    using enum EnumData::ArenaLockState;
    ServerRecords& records = call.player["userArenaPassives"];
    return records.KeyOf(records.Add({{"passive_id", passiveId},
                                      {"is_lock", ToInt(ownerUnitId != 0 ? CompleteLock : Unlock)},
                                      {"owner_unit", ownerUnitId},
                                      {"deleted", 0}}));
}
void ServerArena::Join(Call& call, const json::object& hero) {
    const ArenaPreset* const preset = Rows<ArenaPreset>()[Number(hero, "s")];
    Require(preset, "invalidPreset");
    // Joins the preset's passives with those that the offer brought; a hero without "p" counts as
    // bringing none.
    const std::vector<int> passives =
        PermanentDataUtil::GetPresetPassives(*preset, JsonObject(hero).Get("p", std::vector<int>()));
    // The first `basic` passives are taken as the preset's own and become bound to the hero. With
    // two of them and one drawn passive, places 1 and 2 are locked and place 3 is free.
    const auto basic = static_cast<std::size_t>(preset->defaultPassive.size());
    json::object unit{{"unit_id", hero.at("u")}, {"preset_id", preset->id}, {"deleted", 0}};
    ServerRecords& treasures = call.player["userArenaTreasures"];
    for (const auto& [slot, told] : {std::pair("weapon", "w"), {"armor", "a"}, {"kit", "k"}}) {
        const int id = Number(hero, told);
        constexpr int unlocked = ToInt(EnumData::ArenaLockState::Unlock);
        // The unit stores the key of the new treasure record, not the treasure id, so the record
        // has to be added first. Key 0 marks an empty slot.
        unit[slot] = id == 0 ? Key{0}
                             : treasures.KeyOf(treasures.Add(
                                   {{"treasure_id", id}, {"is_lock", unlocked}, {"deleted", 0}}));
    }
    constexpr std::size_t places = ClientConst::ArenaUnitPassiveNum;
    // Fills all places, with 0 where no passive is left. Passives beyond the last place are
    // dropped and get no record.
    for (std::size_t i = 0; i < places; ++i)
        unit["passive" + std::to_string(i + 1)] =
            i < passives.size() ? AddPassive(call, passives[i], i < basic ? Number(hero, "u") : 0) : Key{0};
    ServerRecords& units = call.player["userArenaUnits"];
    const Key srl = units.KeyOf(units.Add(std::move(unit)));
    ServerRecords& groups = call.player["userArenaUnitGroups"];
    // A run uses one group record, which the first hero to join creates.
    json::object& group = groups.size() > 0 ? groups.Change(groups.begin()->first) : groups.Add({});
    json::array members = ListIn(group, "unit_list");
    // When the group is full, the hero still belongs to the run through his unit record, and
    // SetGroupDeck can bring him in later.
    if (std::ssize(members) < ClientConst::ArenaBattleUnitNum) members.push_back(srl);
    group["unit_list"] = ToJson(members);
}
void ServerArena::GiveBonus(Call& call, const ArenaGetBonus& bonus) {
    // Lock is weaker than CompleteLock: the thing can be put on freely once, and PutOn then binds
    // it to that hero.
    const int lockState =
        ToInt(bonus.isLock != 0 ? EnumData::ArenaLockState::Lock : EnumData::ArenaLockState::Unlock);
    // A bonus gives a passive or a treasure, not both, and the passive comes first. The coins
    // below are added in either case.
    if (bonus.passive > 0)
        call.player["userArenaPassives"].Add(
            {{"passive_id", bonus.passive}, {"is_lock", lockState}, {"deleted", 0}});
    else if (bonus.treasure > 0)
        call.player["userArenaTreasures"].Add(
            {{"treasure_id", bonus.treasure}, {"is_lock", lockState}, {"deleted", 0}});
    json::object& run = RunOf(call);
    run["coin"] = NumberOf(run, "coin") + bonus.getCoinAmount;
}
// Opens the shop of a level; what was bought and refreshed in the last one no longer counts.
void ServerArena::OpenShop(json::object& run, std::int64_t level) {
    run["open_shop_level"] = level;
    SetAll(run, {"shop_item_cnt", "shop_refresh_cnt"}, 0);
}

namespace {

// ---- Requests: the run as a whole

// The count of tickets bought begins anew each day.
void BeginTicketsAnew(Call& call) {
    ServerRecords& missions = call.player["commonMissions"];
    const json::object* const bought = missions.Find(Ids::arenaTicketMission);
    const DateTime now = call.world.Now();
    // Compares calendar days of the world's clock, not elapsed hours: a purchase at 23:59 no
    // longer counts a minute later. A record without a date reads as the earliest one and so
    // starts anew as well.
    if (!bought || JsonObject(*bought).Get("upd_date", DateTime::MinValue).date() == now.date()) return;
    json::object& mission = missions.Change(Ids::arenaTicketMission);
    mission["record_value"] = 0;
    mission["upd_date"] = DateOf(now);
}
// The login has told the run, and so does each change.
void GetCurrentInfo(Call& call) { BeginTicketsAnew(call); }

// Tells all that the run has handed out once more.
void GetDetailInfo(Call& call) {
    for (const char* const kind :
         {"userArenaPassives", "userArenaTreasures", "userArenaUnits", "userArenaUnitGroups"}) {
        // The keys are copied out first, so that no loop runs over the records while Change
        // handles them. Calling Change is enough to have a record told, though no field is
        // altered.
        std::vector<Key> keys;
        for (const auto& [srl, record] : call.player[kind]) keys.push_back(srl);
        for (const Key srl : keys) call.player[kind].Change(srl);
    }
}

void PayGoodsForMission(Call& call) {
    const CommonMission* const row = Rows<CommonMission>()[call.arguments.Get("mission_id", 0)];
    Require(row && row->id == Ids::arenaTicketMission, "disabled");
    // The day may have turned since the last request for information, so the count is reset before
    // the limit is checked.
    BeginTicketsAnew(call);
    json::object& mission = call.player["commonMissions"].ChangeOrAdd(static_cast<Key>(row->id));
    const int amount = call.arguments.Get("amount", 0);
    // The limit holds for the day's total: with a limit of 5 and 3 already bought, 2 more pass and
    // 3 are refused. Zero and negative amounts are refused too, since they would turn payment and
    // gift around.
    Require(amount > 0 && NumberOf(mission, "record_value") + amount <= row->countVal, "disabled");
    // A ticket costs one unit of the goods that the mission row names, so the amount is also the
    // price.
    Pay(call.player, GoodsType{row->checkVal}, amount);
    GiveItems(call.player, Ids::arenaTicket, amount);
    mission["record_value"] = NumberOf(mission, "record_value") + amount;
    mission["upd_date"] = DateOf(call.world.Now());
    call.reply["cost"] = amount;
}

void Enter(Call& call) {
    // A finished run blocks a new one until GetResultReward has been called, which keeps at most
    // one unrewarded run.
    Require(!FindRun(call.player), "alreadyOpen");
    Require(CountItems(call.player, Ids::arenaTicket) > 0, "noTicket");
    PayItems(call.player, Ids::arenaTicket, 1);
    for (const char* const kind : {"userArenaUnits", "userArenaTreasures", "userArenaPassives",
                                   "userArenaUnitGroups", "userArenaLevels", "userArenaShopItems"}) {
        // What the last run left is cleared only now, so it can still be read after that run's
        // end. The userArenas records stay, and their growing count goes into the srl of the
        // levels below.
        ServerRecords& records = call.player[kind];
        while (records.size() > 0) records.Remove(records.begin()->first);
    }
    call.player["userArenas"].Add({{"state", ToInt(ArenaState::Open)},
                                   {"scenario", 0},
                                   {"cur_level", 0},
                                   {"coin", 0},
                                   {"received_reward", 0}});
    // Themes without stages are left out, because the loop below reads the first stage even for
    // level 0.
    const ArenaTheme& theme =
        Any(call.world, Rows<ArenaTheme>().Where([](const ArenaTheme& each) { return !each.stage.empty(); }),
            "invalidTheme");
    // Goes up to and including the number of stages, as level 0 comes on top for choosing the
    // deck. It has no enemies.
    for (int level = 0; level <= theme.stage.size(); ++level) {
        // Level 0 borrows the stage of level 1. With five stages there are six levels: 0 and 1 use
        // index 0, and level 5 uses index 4.
        const ArenaStage* const stage = Rows<ArenaStage>()[theme.stage[std::max(0, level - 1)]];
        Require(stage, "invalidStage");
        // The srl counts the run just added: in the third run level 0 gets 301 and level 5 gets
        // 306. The numbers of two runs stay apart as long as a run has fewer than 100 levels.
        call.player["userArenaLevels"].ChangeOrAdd(static_cast<Key>(level)) = {
            {"level", level},
            {"srl", 100 * call.player["userArenas"].size() + level + 1},
            {"user_id", call.player.uid},
            {"stage_id", stage->id},
            {"npc_group", ToJson(level == 0 ? json::array() : DrawEnemies(call.world, level, *stage))},
            {"supply_list", ""},
            {"decide_list", ""},
            {"clear", 0},
            {"mission1", 0},
            {"mission2", 0},
            {"mission3", 0},
            {"battle_cnt", 0},
            {"refresh_cnt", 0}};
    }
}

void GiveUp(Call& call) {
    json::object& run = RunOf(call);
    const ArenaState state{call.arguments.Get("state", ToInt(ArenaState::GiveUp))};
    const bool isClosed = Number(run, "state") == ToInt(ArenaState::ClosedByAdmin);
    // A run closed by the administration can only be confirmed, and an open one can only be given
    // up or lost. A completed run accepts neither. The run stays current afterwards, until its
    // reward is fetched.
    Require(isClosed ? state == ArenaState::ConfirmClosedByUser
                     : IsOpen(run) && (state == ArenaState::GiveUp || state == ArenaState::Fail),
            "alreadyClosed");
    run["state"] = ToInt(state);
}

// The record of what the player has reached with a story.
json::object& RecordOf(Call& call, int scenarioId) {
    // The id is written on every call, so a record just created is complete without a separate
    // case.
    json::object& record = call.player["userArenaScenarios"].ChangeOrAdd(static_cast<Key>(scenarioId));
    record["scenario_id"] = scenarioId;
    return record;
}
int TreasureOf(Call& call, const json::object& unit, const char* place) {
    // A unit's slot holds the key of a treasure record; this turns it into the treasure id. An
    // empty slot gives 0.
    const json::object* const treasure = call.player["userArenaTreasures"].Find(IdOf(unit, place));
    return treasure ? Number(*treasure, "treasure_id") : 0;
}
void GetResultReward(Call& call) {
    json::object& run = RunOf(call);
    // Rewards are worked out once the run has ended, however it ended.
    Require(!IsOpen(run), "disabled");
    int cleared = 0, stamps = 0;
    json::object rewards;
    for (const auto& [number, level] : call.player["userArenaLevels"]) {
        if (Number(level, "clear") == 0) continue;
        // Overwritten by each cleared level, so after the loop it holds the last one walked, which
        // decides the final reward.
        cleared = static_cast<int>(number);
        const ArenaLevel& row = RowOf(cleared);
        for (int i = 0; i < row.rewardMission.size(); ++i)
            if (Number(level, "mission" + std::to_string(i + 1)) != 0) {
                ++stamps;
                GiveReward(call, EnumData::RewardType::Normal, row.rewardMission[i], rewards);
            }
    }
    // Without a cleared level there is no reward and the story's record stays untouched, but the
    // run is still logged below with level 0.
    if (cleared > 0) {
        const ArenaLevel& row = RowOf(cleared);
        // Perfect means three stamps on each level up to the last one: a run of seven levels needs
        // 21.
        const bool isPerfect = row.isLast != 0 && stamps >= 3 * cleared;
        GiveReward(call, EnumData::RewardType::Normal, isPerfect ? row.rewardPerfect : row.rewardClear,
                   rewards);
        json::object& record = RecordOf(call, Number(run, "scenario"));
        record["best_stamp"] = std::max(Number(record, "best_stamp"), stamps);
        if (isPerfect) record["perfect_cnt"] = NumberOf(record, "perfect_cnt") + 1;
    }
    // The log keeps ids instead of record keys, because the next Enter removes the records that
    // the keys point to.
    json::array fighters;
    for (const auto& [srl, unit] : call.player["userArenaUnits"])
        fighters.push_back({{"u", unit.at("unit_id")},
                            {"w", TreasureOf(call, unit, "weapon")},
                            {"a", TreasureOf(call, unit, "armor")},
                            {"k", TreasureOf(call, unit, "kit")},
                            {"p", json::array()}});
    call.player["userArenaRecords"].Add({{"clear_level", cleared},
                                         {"stamp", stamps},
                                         {"unit_group", ToJson(fighters)},
                                         {"battle_date", DateOf(call.world.Now())},
                                         {"is_lock", 0}});
    // From here on FindRun passes over this run. A repeated request finds none and earns nothing,
    // and Enter is possible again.
    run["received_reward"] = 1;
    call.packet["rewards"] = std::move(rewards);
}

// ---- Requests: who goes along

const ArenaScenario& ScenarioOf(Call& call) {
    const ArenaScenario* const scenario = Rows<ArenaScenario>()[call.arguments.Get("scenarioId", 0)];
    Require(scenario, "invalidScenario");
    return *scenario;
}
void PurchaseScenario(Call& call) {
    const ArenaScenario& scenario = ScenarioOf(call);
    json::object& record = RecordOf(call, scenario.id);
    // Only a locked story can be bought, and only once; one that is free from the start gives the
    // same error.
    Require(scenario.isLock != 0 && Number(record, "purchased") == 0, "alreadyPurchased");
    Pay(call.player, GoodsType::Gold, scenario.price);
    record["purchased"] = 1;
    call.reply["cost"] = scenario.price;
}

// The story brings some heroes; the player chooses the others.
void SelectScenario(Call& call) {
    const ArenaScenario& scenario = ScenarioOf(call);
    json::object& record = RecordOf(call, scenario.id);
    json::object& run = RunOf(call);
    // A scenario of 0 means that none has been chosen, so the choice can't be made twice in one
    // run.
    Require(IsOpen(run) && Number(run, "scenario") == 0, "alreadySelectScenario");
    Require(scenario.isLock == 0 || Number(record, "purchased") != 0, "notPurchased");
    record["try_cnt"] = NumberOf(record, "try_cnt") + 1;
    run["scenario"] = scenario.id;
    const ArenaPreset& preset = PresetOfGrade(1);
    // The story's heroes have grade 1 and bring no drawn passive, while the offers below are of
    // grade 2.
    for (const int unitId : scenario.unit) ServerArena::Join(call, HeroOf(call.world, unitId, preset));
    json::array offers;
    // Must come after the joins, so that the story's own heroes are not offered again. The offers
    // share this set, so no hero appears in two of them.
    std::set<int> known = UnitsOf(call.player);
    // One offer for each place that the story leaves free: with five places and two story heroes
    // there are three offers of three heroes.
    for (int i = scenario.unit.size(); i < ClientConst::ArenaBattleUnitNum; ++i)
        offers.push_back(OfferHeroes(call, 2, known));
    // With a deck setting the heroes are chosen on level 0, and SelectSupply moves on to level 1
    // after the last choice. Otherwise the run begins on level 1 at once, and the offers lie
    // there.
    run["cur_level"] = scenario.deckSetting != 0 ? 0 : 1;
    LevelAt(call, NumberOf(run, "cur_level"))["supply_list"] = ToJson(offers);
}

void SelectSupply(Call& call) {
    json::object& level = CurrentLevel(call);
    const json::array offers = ListIn(level, "supply_list");
    json::array decisions = ListIn(level, "decide_list");
    // The number of decisions is also the index of the offer now being answered, so offers are
    // taken strictly in order.
    Require(decisions.size() < offers.size(), "InvalidSupplyOrder");
    const int unitId = call.arguments.Get("unit_id", 0), bonusId = call.arguments.Get("bonus_id", 0);
    const json::array& offer = offers[decisions.size()].as_array();
    const auto choice = std::ranges::find_if(offer, [&](const json::value& each) {
        const JsonObject one(each);
        // A unit id takes precedence over a bonus id. If both are 0 nothing matches and the
        // request is refused.
        return unitId > 0 ? one.Get("u", 0) == unitId : bonusId > 0 && one.Get("id", 0) == bonusId;
    });
    Require(choice != offer.end(), "invalidSupply");
    if (unitId > 0)
        ServerArena::Join(call, choice->as_object());
    else if (const ArenaGetBonus* const bonus = Rows<ArenaGetBonus>()[bonusId])
        ServerArena::GiveBonus(call, *bonus);
    decisions.push_back(*choice);
    // Only level 0 is left by choosing. On later levels a won battle moves the run on.
    const bool isDeckReady = Number(level, "level") == 0 && decisions.size() == offers.size();
    level["decide_list"] = ToJson(decisions);
    if (isDeckReady) RunOf(call)["cur_level"] = 1;
}

void RefreshSupply(Call& call) {
    json::object& level = CurrentLevel(call);
    const ArenaLevel& row = RowOf(NumberOf(level, "level"));
    Require(Number(level, "refresh_cnt") < row.refreshLimit, "overRefreshCnt");
    json::array offers = ListIn(level, "supply_list");
    // Only the offer now being answered is replaced; those already decided stay as they were.
    const std::size_t current = ListIn(level, "decide_list").size();
    Require(current < offers.size(), "invalidSupply");
    Pay(call.player, GoodsType{row.refreshType}, row.refreshCost);
    // The first choice tells the kind of offer: a hero carries his preset in "s", while a bonus
    // has no such key and is looked up with 0.
    const ArenaPreset* const ofHeroes =
        Rows<ArenaPreset>()[JsonObject(offers[current].as_array().at(0)).Get("s", 0)];
    std::set<int> known = UnitsOf(call.player), shown;
    // Heroes of all offers on this level count as known, including those about to be replaced, so
    // a refresh brings new faces and doesn't anticipate a later offer.
    for (const json::value& offer : offers)
        for (const json::value& choice : offer.as_array()) known.insert(JsonObject(choice).Get("u", 0));
    // For bonuses only those now on display are excluded; ones from an earlier refresh may return.
    for (const json::value& choice : offers[current].as_array())
        shown.insert(JsonObject(choice).Get("id", 0));
    // Other heroes are of the same grade.
    offers[current] =
        ofHeroes ? OfferHeroes(call, ofHeroes->group, known) : OfferBonuses(call.world, std::move(shown));
    level["supply_list"] = ToJson(offers);
    level["refresh_cnt"] = NumberOf(level, "refresh_cnt") + 1;
    const bool isGold = GoodsType{row.refreshType} == GoodsType::Gold;
    // The name of the cost in the reply depends on whether gold was paid.
    call.reply[isGold ? "costGold" : "cost"] = row.refreshCost;
    call.reply["costType"] = row.refreshType;
}

void SetGroupDeck(Call& call) {
    const auto units = call.arguments.Get("unit_list", std::vector<Key>());
    // The group must be full, and no hero may stand in it twice: the set is smaller than the list
    // if a key repeats.
    Require(std::ssize(units) == ClientConst::ArenaBattleUnitNum &&
                std::set(units.begin(), units.end()).size() == units.size(),
            "invalidUnitGroup");
    for (const Key srl : units) Require(call.player["userArenaUnits"].Find(srl), "invalidUnitGroup");
    ServerRecords& groups = call.player["userArenaUnitGroups"];
    Require(groups.size() > 0, "invalidUnitGroup");
    // Replaces the whole list and keeps the order from the request.
    groups.Change(groups.begin()->first)["unit_list"] = ToJson(json::array(units.begin(), units.end()));
}

// ---- Requests: what heroes have along

json::object& ArenaUnitOf(Call& call, const char* argument) {
    return call.player["userArenaUnits"].Change(call.arguments.Get(argument, Key{0}));
}
// Gives a hero a thing of the run, and takes it from the hero who had it. A locked thing stays with its first
// owner.
void PutOn(Call& call, const char* kind, const std::string& slot, Key srl) {
    json::object& unit = ArenaUnitOf(call, "unitSrl");
    // Checks both the thing to be put on and the one it would push out. Key 0 finds nothing and
    // passes, so a request with 0 empties the slot.
    for (const Key each : {srl, IdOf(unit, slot)})
        if (const json::object* const thing = call.player[kind].Find(each))
            Require(Number(*thing, "is_lock") != ToInt(EnumData::ArenaLockState::CompleteLock),
                    "lockedTreasure");
    if (srl != 0) {
        json::object& thing = call.player[kind].Change(srl);
        const int owner = Number(thing, "owner_unit"), unitId = Number(unit, "unit_id");
        Require(owner == 0 || owner == unitId, "lockedTreasure");
        // A thing with a plain lock is bound to its first wearer here. Unlocked things get no
        // owner and can keep changing hands.
        if (Number(thing, "is_lock") != ToInt(EnumData::ArenaLockState::Unlock)) thing["owner_unit"] = unitId;
        // The places are gathered first and cleared afterwards, so that no unit is changed while
        // the loop walks over the units.
        std::vector<std::pair<Key, std::string>> before;
        for (const auto& [wearer, record] : call.player["userArenaUnits"])
            for (const auto& [member, value] : record)
                if (member.starts_with(slot.substr(0, 5)) &&
                    NumberOf(record, member) == static_cast<std::int64_t>(srl))
                    before.emplace_back(wearer, member);
        for (const auto& [wearer, member] : before) call.player["userArenaUnits"].Change(wearer)[member] = 0;
    }
    // Comes after the clearing. If the thing is already in this slot, the reverse order would
    // leave it empty.
    unit[slot] = srl;
}
void EquipItem(Call& call) {
    const EnumData::ItemSlotType type{call.arguments.Get("slotType", 0)};
    const Key srl = call.arguments.Get("itemSrl", Key{0});
    using enum EnumData::ItemSlotType;
    // The slot type of a treasure and that of ordinary gear lead to the same slot. Whatever is
    // neither weapon nor armor goes to the kit.
    const char* const slot = type == WEAPON || type == WEAPON_TREASURE ? "weapon"
                             : type == ARMOR || type == ARMOR_TREASURE ? "armor"
                                                                       : "kit";
    PutOn(call, "userArenaTreasures", slot, srl);
    call.reply["itemSrl"] = srl;
}
void EquipPassive(Call& call) {
    constexpr int places = ClientConst::ArenaUnitPassiveNum;
    const int place = call.arguments.Get("passiveIndex", -1);
    const Key srl = call.arguments.Get("passiveSrl", Key{0});
    // The request counts places from 0 and the record from 1, so index 0 means "passive1". A
    // missing index reads as -1 and is refused.
    Require(place >= 0 && place < places, "invalidUnitGroup");
    PutOn(call, "userArenaPassives", "passive" + std::to_string(place + 1), srl);
    call.reply["passiveSrl"] = srl;
}

// ---- Requests: battles

void StartBattle(Call& call) {
    json::object& level = CurrentLevel(call);
    Require(Number(level, "stage_id") == call.arguments.Get("stage_id", 0), "invalidStage");
    // Has to come before the count is checked: a battle that was already counted could otherwise
    // not be continued.
    if (IsContinued(call, "arena", Number(level, "stage_id"))) return;
    Require(Number(level, "battle_cnt") == 0, "overBattleCnt");
    BeginBattle(call, "arena", Number(level, "stage_id"));
}
// The battle has really begun: a player who leaves it now has lost it.
void CountBattleCnt(Call& call) { CurrentLevel(call)["battle_cnt"] = 1; }

void EndBattle(Call& call) {
    json::object& level = CurrentLevel(call);
    CloseBattle(call, "arena", Number(level, "stage_id"));
    // A defeat closes the battle but leaves the level uncleared and the run open, and the battle
    // count stays. The run ends only through GiveUp.
    if (!call.arguments.Get("isWin", false)) return;
    json::object& run = RunOf(call);
    const int number = Number(level, "level");
    const ArenaLevel& row = RowOf(number);
    level["clear"] = 1;
    // The stamps 1 to 3 of the request become the level's missions 1 to 3, which GetResultReward
    // counts later. A missing stamp is 0.
    for (const char* const i : {"1", "2", "3"})
        level[std::string("mission") + i] = call.arguments.Get(std::string("stamp") + i, false) ? 1 : 0;
    // Should the upper bound be below the lower one, it is raised to it: 50 and 0 give exactly 50
    // coins.
    run["coin"] =
        NumberOf(run, "coin") + call.world.Draw(row.getCoinMin, std::max(row.getCoinMin, row.getCoinMax));
    json::object& record = RecordOf(call, Number(run, "scenario"));
    record["win_cnt"] = NumberOf(record, "win_cnt") + 1;
    record["best_level"] = std::max<std::int64_t>(NumberOf(record, "best_level"), number);
    // After the last level there is no next one to prepare, so the run is completed without a shop
    // or new offers.
    if (row.isLast != 0) {
        run["state"] = ToInt(ArenaState::Complete);
        record["clear_cnt"] = NumberOf(record, "clear_cnt") + 1;
        return;
    }
    run["cur_level"] = number + 1;
    ServerArena::OpenShop(run, number + 1);
    std::set<int> known = UnitsOf(call.player);
    json::object& next = LevelAt(call, number + 1);
    // The order matters: SelectSupply answers the bonus first and the heroes second, and GradeOf
    // reads the grade for that second step.
    next["supply_list"] =
        ToJson(json::array{OfferBonuses(call.world), OfferHeroes(call, GradeOf(next), known)});
}

// Ties the request paths to their handlers. The handlers are local to this unit, so a new one can
// be reached by a request only after it is entered here.
const Serves arena({{"/arena/getCurrentInfo", GetCurrentInfo},
                    {"/arena/getDetailInfo", GetDetailInfo},
                    {"/arena/payGoodsForMission", PayGoodsForMission},
                    {"/arena/Enter", Enter},
                    {"/arena/giveUp", GiveUp},
                    {"/arena/getResultReward", GetResultReward},
                    {"/arena/purchaseScenario", PurchaseScenario},
                    {"/arena/selectScenario", SelectScenario},
                    {"/arena/selectSupply", SelectSupply},
                    {"/arena/refreshSupply", RefreshSupply},
                    {"/arena/setGroupDeck", SetGroupDeck},
                    {"/arena/EquipItem", EquipItem},
                    {"/arena/EquipPassive", EquipPassive},
                    {"/arena/startBattle", StartBattle},
                    {"/arena/countBattleCnt", CountBattleCnt},
                    {"/arena/endBattle", EndBattle}});

}  // namespace
