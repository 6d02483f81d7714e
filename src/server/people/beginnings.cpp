/*
 * Fills the records of a nation that begins, from the game's tables: for a player who starts an
 * account, and for the six nations of the computer. BeginWith gives the lord's experience and the
 * heroes to whomever it is called for, and goes on to goods, treasures, runes, map, stories, arena
 * and soldiers only where the standing owns everything. The heroes have to come first, because the
 * king and the rune pages are taken from the "units" records. SettleNations uses the same way for
 * the computer's nations, then adds their names, food and silver, a home town and its defenders.
 * All of them write straight into the holder's records.
 */
#include "server/people/beginnings.h"

#include "core/client_const.h"
#include "core/enums/items.h"
#include "data/item_kinds.h"
#include "data/job_util.h"
#include "data/kinds.h"
#include "data/level_util.h"
#include "data/tables/arena.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/runes.h"
#include "data/tables/soldiers.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "data/town_util.h"
#include "player/units/user_soldiers.h"
#include "server/heroes/decks.h"

using EnumData::ItemSlotType;
using EnumData::TownBuildingType;

namespace {

// Treasures that heroes of a level can wear, by the place where they are worn, the best first.
std::array<std::vector<const Item*>, 3> TreasuresByPlace(int level) {
    // The index is the distance from WEAPON_TREASURE, so the three treasure slots must follow each
    // other in the enum, in the order in which AddHeroes names its places.
    std::array<std::vector<const Item*>, 3> places;
    for (const Item& item : Rows<Item>())
        if (Util::IsTreasure(ItemSlotType{item.slot}) && item.unitLv <= level)
            places[static_cast<std::size_t>(item.slot - ToInt(ItemSlotType::WEAPON_TREASURE))].push_back(
                &item);
    // The sort is stable, so treasures of one tier stay in the order of the table and each world
    // deals them out alike.
    for (auto& place : places) std::ranges::stable_sort(place, std::greater(), &Item::tier);
    return places;
}

// Answers the key of the new record, not the item's id: worn treasures and enhancements refer to
// this one piece by it.
std::uint64_t NewItem(Holder& player, const Item& item, int amount, int exp = 0) {
    ServerRecords& items = player["items"];
    return items.KeyOf(items.Add({{"item_id", item.id}, {"exp", exp}, {"amount", amount}, {"locked", 0}}));
}

// The best item for a slot that the hero's class can wear and its level allows.
const Item* BestPiece(const Unit& unit, ItemSlotType slot, int level) {
    // A hero whose class is not in the table gets no piece at all, as the loop then passes over
    // every item.
    const JobType* const job = Rows<JobType>()[unit.jobType];
    const Item* best = nullptr;
    for (const Item& item : Rows<Item>()) {
        if (item.slot != ToInt(slot) || item.unitLv > level || !job) continue;
        if (!Util::IsAvailableItemWithItemType(*job, EnumData::ItemType{item.itemType})) continue;
        // Only a higher tier replaces the choice, so the first in the table wins among equals.
        if (!best || item.tier > best->tier) best = &item;
    }
    return best;
}

void AddHeroes(Holder& player, const Standing& standing) {
    const auto treasures = TreasuresByPlace(standing.unitLevel);
    // One position per place, shared by all heroes and only ever moving forward. That keeps two
    // heroes from wearing the same treasure; it also means that what is passed over for one hero
    // is not offered to the next.
    std::array<std::size_t, 3> nextTreasure{};
    ServerRecords& units = player["units"];
    int count = 0;
    for (const Unit& unit : Rows<Unit>()) {
        // The count rises for heroes only, since other units leave the condition before it is
        // reached. So "heroes" limits how many of them are given, in the order of the table.
        if (!Util::IsHero(unit) || count++ >= standing.heroes) continue;
        const JobType* const job = Rows<JobType>()[unit.jobType];
        const int jobLevel = job ? Util::GetDictatedJobLevel(*job, standing.unitLevel) : 0;
        // The class may allow less than the standing asks for: with 85 asked and 60 allowed, the
        // hero gets 60. Experience, reinforcement and ordinary pieces all follow this lower level.
        const int level = std::min(standing.unitLevel, LevelUtil::GetMaxLevel(unit.jobType));
        json::object hero;
        // Starts from a copy of the record that the player may have already, so that members not
        // set below keep their values.
        if (const json::object* const known = units.First("unit_id", unit.id)) hero = *known;
        hero["unit_id"] = unit.id;
        hero["exp"] = LevelUtil::GetUnitExpSum(level);
        hero["job_level"] = jobLevel;
        hero["reinforce_lev"] = Util::GetReinforceLevelByLevel(unit.id, level);
        hero["energy"] = ClientConst::UNIT_MAX_ENERGY;
        if (!hero.contains("is_favorite")) hero["is_favorite"] = "N";
        constexpr std::pair<ItemSlotType, const char*> pieces[] = {
            {ItemSlotType::WEAPON, "weapon"}, {ItemSlotType::ARMOR, "armor"}, {ItemSlotType::KIT, "kit"}};
        // Ordinary equipment is noted by the item's id and makes no item record, unlike the
        // treasures below. Where nothing fits, the member stays as it was.
        for (const auto& [slot, member] : pieces)
            if (const Item* const piece = job ? BestPiece(unit, slot, level) : nullptr)
                hero[member] = piece->id;
        // Each hero wears treasures of its own, as far as there are any.
        constexpr const char* places[] = {"weapon_tr", "armor_tr", "kit_tr"};
        for (std::size_t place = 0; place < 3; ++place) {
            const auto& kind = treasures[place];
            for (std::size_t& next = nextTreasure[place]; next < kind.size(); ++next) {
                const Item& treasure = *kind[next];
                // A treasure with unitId 0 is for anybody; any other belongs to that one hero.
                if (treasure.unitId != 0 && treasure.unitId != unit.id) continue;
                if (!job || !Util::IsAvailableItemWithItemType(*job, EnumData::ItemType{treasure.itemType}))
                    continue;
                hero[places[place]] = NewItem(player, treasure, 1);
                // The break skips the loop's own step, so the position must move on here, or the
                // next hero would be given the same treasure.
                ++next;
                break;
            }
        }
        units.Add(std::move(hero));
    }
}

// Several of each treasure that the workshop works with; the best are enhanced as far as their effects need.
void AddTreasures(Holder& player) {
    using EnumData::TreasureType;
    constexpr int each = 3;
    for (const Item& item : Rows<Item>()) {
        const TreasureType type{item.tresureType};
        if (type != TreasureType::MULTIPLAY1 && type != TreasureType::HERO_OWNED &&
            type != TreasureType::SCENARIO)
            continue;
        // Of a MULTIPLAY1 treasure with tier 7 or more there are three copies: one plain, one at
        // level 6 and one at level 11. With a lower tier all three stay plain. The other kinds
        // have a single copy, which takes levels[0] and so is never enhanced.
        for (int i = 0; i < (type == TreasureType::MULTIPLAY1 ? each : 1); ++i) {
            const std::uint64_t srl = NewItem(player, item, 1);
            constexpr int levels[each] = {0, 6, 11};
            if (item.tier < 7 || levels[i] == 0) continue;
            // The enhancement has the same key as the item that it belongs to.
            json::object& enhancement = player["treasureEnhances"].ChangeOrAdd(srl);
            enhancement = {{"item_srl", srl}, {"level", levels[i]}, {"max_level", levels[i]}};
        }
    }
}

void AddRunes(Holder& player) {
    // Both tables are needed: the passives are dealt out in turn from a pointer to the first,
    // which must not be read when there is none.
    if (Rows<Rune>().empty() || Rows<RunePassive>().empty()) return;
    const RunePassive* passive = Rows<RunePassive>().begin();
    for (const Rune& rune : Rows<Rune>()) {
        player["runeItems"].Add({{"item_id", rune.id}, {"passive", passive->id}, {"amount", 3}});
        // Starts over after the last passive: with three of them, the fourth rune gets the first
        // one again.
        if (++passive == Rows<RunePassive>().end()) passive = Rows<RunePassive>().begin();
    }
    // The first heroes wear a page of the best runes.
    std::vector<const Rune*> best;
    for (const Rune& rune : Rows<Rune>()) best.push_back(&rune);
    std::ranges::stable_sort(best, std::greater(), &Rune::tier);
    std::size_t next = 0;
    for (const auto& [srl, unit] : player["units"]) {
        // A page needs four runes, and a hero gets a full page or none. With ten runes two heroes
        // get one, and the last two runes are left over.
        if (next + 4 > best.size()) break;
        json::object page{{"unit_id", NumberOf(unit, "unit_id")}, {"slot_index", 1}};
        for (int place = 1; place <= 4; ++place) {
            const std::string slot = "slot_" + std::to_string(place);
            page[slot] = best[next++]->id;
            page[slot + "_passive"] = Rows<RunePassive>().begin()->id;
            page[slot + "_exp"] = 0;
        }
        player["runeSlots"].Add(std::move(page));
        // Must be the slot_index of the page above, as it tells which page the hero wears.
        player["units"].Change(srl)["rune_slot_index"] = 1;
    }
}

// Half of what the player's store holds at a level, so that there is room for taxes.
int HalfOfStore(TownBuildingType store, int level) {
    // The division drops a remainder, and a level that the table lacks gives 0.
    const int group = TownUtil::GetFunctionGroupId(0, store);
    const TownFunction* const function = Rows<TownFunction>()[TownUtil::GetFunctionIdByLevel(group, level)];
    return function ? function->resultValue / 2 : 0;
}
void AddGoods(Holder& player, int stored) {
    constexpr int storeLevel = 10;
    json::object& user = player.ChangeUser();
    SetAll(user, {"stamp", "fame", "trace"}, 5'000'000);
    // A given amount replaces the usual one for silver and food alike; 0 or less means half of the
    // store.
    SetAll(user, {"silver", "free_silver"},
           stored > 0 ? stored : HalfOfStore(TownBuildingType::USER_TOTAL_SILVER, storeLevel));
    user["food"] = stored > 0 ? stored : HalfOfStore(TownBuildingType::USER_TOTAL_FOOD, storeLevel);
    SetAll(user, {"gold", "free_gold"}, 500'000);
    user["activity_point"] = 1000;
    user["annihilation_ticket"] = 5;
    // The same level from which HalfOfStore reckons, so the usual stock fits the stores that the
    // player has.
    SetAll(user, {"max_food_lev", "max_silver_lev"}, storeLevel);
    json::object& points = player["userUnitPassiveInfo"].ChangeOrAdd(0);
    SetAll(points, {"current_point", "max_point"}, 100);
    // Takes the points of the last row, so the table has to end with the highest rank.
    if (!Rows<Vip>().empty()) user["vip_point"] = (Rows<Vip>().end() - 1)->vipPointSum;
    ServerRecords& items = player["items"];
    for (const Item& item : Rows<Item>()) {
        // Treasures come one by one with records of their own, from AddHeroes and AddTreasures,
        // and are never stacked here.
        if (Util::IsTreasure(ItemSlotType{item.slot})) continue;
        const int amount = Util::isUniqueItem(EnumData::ItemType{item.itemType}) ? 1 : 500;
        // An item that the player has already is set to the amount, not raised by it, so that no
        // second stack appears.
        if (const json::object* const owned = items.First("item_id", item.id))
            items.Change(items.KeyOf(*owned))["amount"] = amount;
        else
            NewItem(player, item, amount);
    }
}

void AddMap(Holder& player) {
    std::map<int, int> townsOfState;
    for (const Town& town : Rows<Town>()) {
        // The lord owns two of three towns in each state, so that there is something left to conquer.
        const bool isOwn = townsOfState[town.state]++ % 3 != 2;
        json::object& record = player["towns"].ChangeOrAdd(static_cast<std::uint64_t>(town.id));
        record["owner"] = isOwn ? player.uid : 0;
        record["popularity"] = std::min(5000, Util::GetMaxPopularity(town.grade));
        // The stores are full.
        SetAll(record, {"food_harvest_date", "silver_harvest_date"}, "2020-01-01 00:00:00");
        // Towns without an owner get no building levels here.
        if (!isOwn) continue;
        constexpr std::pair<const char*, int Town::*> buildings[] = {
            {"durability", &Town::castleMaxLV},
            {"farm", &Town::foodPlantMaxLV},
            {"market", &Town::silverPlantMaxLV},
            {"food_storage", &Town::foodStorageMaxLV},
            {"silver_storage", &Town::silverStorageMaxLV},
            {"depository", &Town::safeMaxLV}};
        // Half of the highest level, rounded up and at least 1: 5 gives 3, and 0 gives 1.
        for (const auto& [member, highest] : buildings) record[member] = std::max((town.*highest + 1) / 2, 1);
    }
    for (const State& state : Rows<State>())
        player["states"].ChangeOrAdd(static_cast<std::uint64_t>(state.id))["isConquered"] = false;
    // These records have no date yet; MakeAccount sets "open_date" for all of them once BeginWith
    // is done.
    for (const Instance& instance : Rows<Instance>()) {
        json::object& record = player["instances"].ChangeOrAdd(static_cast<std::uint64_t>(instance.id));
        record["active"] = 1;
        record["stamp"] = 3;
    }
}

// Three runs through the arena, the last of them complete. Ways that have to be bought first are new.
void AddArenaRuns(Holder& player) {
    int run = 0;
    for (const ArenaScenario& scenario : Rows<ArenaScenario>()) {
        if (scenario.isLock != 0) continue;
        player["userArenaScenarios"].ChangeOrAdd(static_cast<std::uint64_t>(scenario.id)) = {
            {"scenario_id", scenario.id},
            {"user_id", player.uid},
            {"try_cnt", 9},
            {"win_cnt", 31},
            {"clear_cnt", 2},
            {"perfect_cnt", 0},
            {"best_level", 5},
            {"best_stamp", 12}};
    }
    // Each run has one fighter more than its level, so 3, 5 and 6. They are the first heroes of
    // the table, whether or not the player has them.
    for (const int level : {2, 4, 5}) {
        json::array fighters;
        for (const Unit& unit : Rows<Unit>())
            if (Util::IsHero(unit) && std::ssize(fighters) < level + 1)
                fighters.push_back({{"u", unit.id}, {"w", 0}, {"a", 0}, {"k", 0}, {"p", json::array()}});
        player["userArenaRecords"].Add({{"clear_level", level},
                                        {"stamp", 2 * level},
                                        {"unit_group", ToJson(fighters)},
                                        {"battle_date", "2026-01-0" + std::to_string(++run) + " 12:00:00"},
                                        {"is_lock", 0}});
    }
}

void AddStories(Holder& player) {
    // Lights lead newcomers to the first storybook until they have had its gifts.
    constexpr int firstTreasure = 3009, companion = 3022;
    for (const int flag : {Ids::guildsAreOpen, firstTreasure, companion})
        player["saveFlags"].ChangeOrAdd(static_cast<std::uint64_t>(flag))["save_value"] = 1;
    for (const UnitTree& tree : Rows<UnitTree>())
        player["unitTrees"].ChangeOrAdd(static_cast<std::uint64_t>(tree.id))["status"] = "purchased";
    // The record stays empty: that it exists is all that is noted here.
    for (const Storybook& book : Rows<Storybook>())
        player["storybooks"].ChangeOrAdd(static_cast<std::uint64_t>(book.id));
    for (const Scenario& scenario : Rows<Scenario>()) {
        json::object& record = player["scenarios"].ChangeOrAdd(static_cast<std::uint64_t>(scenario.id));
        const bool isBattle = scenario.scenarioKind != ToInt(EnumData::ScenarioKind::Ending);
        // Each scenario has its members twice, plain and with "_h", and both sets are filled
        // alike. Endings are not fought, so their grade is 0, yet they count as played.
        for (const char* const mode : {"", "_h"}) {
            record[std::string("victorygrade") + mode] = isBattle ? 3 : 0;
            SetAll(record, {std::string("playcnt") + mode, std::string("victorycnt") + mode}, 1);
        }
    }
}

void AddSoldiers(Holder& player, int level) {
    for (const Soldier& soldier : Rows<Soldier>())
        player["soldiers"].Add({{"soldier_id", soldier.id}, {"lev", level}});
    json::object& deck = player["soldierDecks"].ChangeOrAdd(1);
    // The members count from 1: "soldier1", "soldier2" and so on.
    int place = 0;
    for (const int soldierId : UserSoldierDeck::firstSoldiers)
        deck["soldier" + std::to_string(++place)] = soldierId;
    // With every technology at its highest level, Research refuses any further step with "max
    // level".
    for (const Tech& tech : Rows<Tech>())
        player["techs"].ChangeOrAdd(static_cast<std::uint64_t>(tech.id))["lev"] = tech.maxLv;
}

}  // namespace

// MakeAccount calls this after the player has taken the newcomer's records, so what is added here
// must get along with records that exist already.
void BeginWith(Holder& player, const Standing& standing) {
    json::object& user = player.ChangeUser();
    user["exp"] = LevelUtil::GetUserExpSum(standing.lordLevel);
    AddHeroes(player, standing);
    // A king whom the newcomer's data names is kept. Otherwise it is the first hero on record,
    // which is why AddHeroes runs before.
    if (!user.contains("king_unit") && player["units"].size() > 0)
        player.ChangeUser()["king_unit"] = NumberOf(player["units"].begin()->second, "unit_id");
    if (!standing.ownsEverything) return;
    player["saveFlags"].ChangeOrAdd(ClientConst::ProloguBattleDoneFlag)["save_value"] = 1;
    AddGoods(player, standing.stored);
    AddTreasures(player);
    AddRunes(player);
    AddMap(player);
    AddStories(player);
    AddArenaRuns(player);
    AddSoldiers(player, standing.unitLevel);
}

void SettleNations(World& world) {
    constexpr std::uint64_t first = 1001;
    // The first nation stands for all: once it exists, nothing is made again, so this may be
    // called for every new account. Without units in the tables there would be no heroes to give.
    if (world.Find(first) || Rows<Unit>().empty()) return;
    constexpr struct {
        const char* name;
        int lordLevel, unitLevel, heroes;
    } nations[] = {{"갈대벌", 3, 3, 3},      {"모래여울", 9, 10, 8},   {"솔고개", 28, 20, 12},
                   {"흰바위성", 62, 35, 16}, {"검은나루", 85, 55, 20}, {"해돋이곶", 99, 85, 30}};
    std::uint64_t uid = first;
    for (const auto& nation : nations) {
        Holder& holder = world.Of(uid++);
        BeginWith(holder, {nation.lordLevel, nation.unitLevel, nation.heroes});
        // As there is no "auth_id", DropIdleNewcomers passes these nations over too.
        holder["auth"].ChangeOrAdd(0) = {{"user_id", std::to_string(holder.uid)},
                                         {"nation_name", nation.name}};
        for (const char* const good : {"silver", "food"}) holder.ChangeUser()[good] = nation.lordLevel * 3000;
        if (!Rows<Town>().empty()) {
            // Uids in a row lead to towns in a row: with 100 towns, 1001 gets the row at index 1
            // and 1002 the one at index 2. The homes differ as long as there are at least six
            // towns.
            const Town& home =
                Rows<Town>().begin()[static_cast<std::ptrdiff_t>(holder.uid) % Rows<Town>().size()];
            json::object& town = holder["towns"].ChangeOrAdd(static_cast<std::uint64_t>(home.id));
            town["owner"] = holder.uid;
            town["is_capital"] = "Y";
            // Up to five heroes defend the town, as far as the lord can lead them; the second is its mayor.
            const LevelExp* const level = Rows<LevelExp>()[nation.lordLevel];
            int place = 0, budget = level ? level->maxCost : 0;
            for (const auto& [srl, unit] : holder["units"]) {
                if (place >= 5) break;
                const int cost = CostOf(unit);
                // Goes on instead of stopping, so that a cheaper hero may still fit: with a budget
                // of 10 and costs of 6, 5 and 3, the first and the third defend.
                if (cost > budget) continue;
                budget -= cost;
                const auto unitId = NumberOf(unit, "unit_id");
                if (place == 1) town["mayor_unit"] = unitId;
                // The place rises only here, for heroes who are really taken, so "bf_index" runs
                // from 0 without gaps.
                holder["townDefenseDecks"].ChangeOrAdd(static_cast<std::uint64_t>(unitId)) = {
                    {"unit_id", unitId},
                    {"user_id", holder.uid},
                    {"town_id", home.id},
                    {"bf_index", place++}};
            }
        }
    }
}
