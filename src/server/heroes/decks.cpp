// Heroes in battle and in the defence of towns, and the line-ups that players store.

#include "server/heroes/decks.h"
#include "battle/deck/battle_modes.h"
#include "core/client_const.h"
#include "core/features.h"
#include "core/texts/format.h"
#include "core/texts/number_util.h"
#include "data/job_util.h"
#include "data/leader_effect.h"
#include "data/level_util.h"
#include "data/tables/battle_fields.h"
#include "data/tables/competitions.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/story.h"
#include "data/tables/thousand_battles.h"
#include "data/tables/units.h"
#include "server/commerce/shops.h"
#include "server/goods.h"
#include "server/land/open_battles.h"
#include "server/land/towns.h"

using EnumData::BattleMode;
using EnumData::GoodsType;
using Key = ServerRecords::Key;

namespace {

// ---- Marching

// The serials of the heroes come as the text of a list.
std::vector<Key> PickedUnits(const Call& call) {
    std::vector<Key> srls;
    ReadJson(call.arguments.Nested("unitSrls"), srls);
    // The set drops repeats, so {7, 7} leaves 1 serial against 2 in the list and is refused.
    // PayMarch relies on this: it divides by the number of heroes.
    const std::set<Key> each(srls.begin(), srls.end());
    Require(!srls.empty() && each.size() == srls.size(), "invalid units");
    return srls;
}

void PayGoBattleCost(Call& call) {
    const int scenarioId = call.arguments.Get("scenarioID", 0);
    const BattleMode mode{call.arguments.Get("mode", ToInt(BattleMode::None))};
    Require(mode != BattleMode::Scenario || Rows<Scenario>()[scenarioId], "invalid scenario");
    const bool isFree = call.arguments.Get("isTutorial", "0") == "1";
    // A tutorial march skips this question and costs nothing. If the march isn't open, this
    // handler charges nothing and sets no "cost".
    if (!isFree && !IsMarchOpen(call, mode, scenarioId)) return;
    call.reply["cost"] = PayMarch(
        call, {.mode = mode, .scenarioId = scenarioId, .modeLevel = ModeOf(call.arguments, "hardMode")},
        isFree);
}

// ---- Defending a town

void SetDefenseDeck(Call& call) {
    const int townId = call.arguments.Get("townID", 0);
    if (TellFallen(call, townId)) return;
    json::object& town = call.player["towns"].Change(static_cast<Key>(townId));
    town["tactic_type"] = call.arguments.Get("tacticType", 0);

    ServerRecords& defenders = call.player["townDefenseDecks"];
    // The new deck replaces the old one as a whole, so a hero who isn't named again stops
    // defending. The keys are collected first, so that no record is removed while the loop walks
    // them.
    std::vector<Key> former;
    for (const auto& [key, defender] : defenders)
        if (NumberOf(defender, "town_id") == townId) former.push_back(key);
    for (const Key key : former) defenders.Remove(key);
    const json::value deck = call.arguments.Nested("townDeck");
    for (const json::value& each : JsonObject(deck).Array("townDefenseDeck")) {
        const JsonObject pick(each);
        const int unitId = pick.Get("unit_id", 0);
        Require(call.player["units"].First("unit_id", unitId), "invalid units");
        // The key is the hero's Units id, so a hero defends one town at most. If hero 12 stands in
        // town 3 and is named for town 5, record 12 is found again and moves to town 5.
        json::object& defender = defenders.ChangeOrAdd(static_cast<Key>(unitId));
        defender["unit_id"] = unitId;
        defender["user_id"] = call.player.uid;
        defender["town_id"] = townId;
        defender["bf_index"] = pick.Get("bf_index", -1);
    }
}

// ---- Stored line-ups

constexpr std::ptrdiff_t mostInDeck = 50;

// The owner, the user or a stored deck, keeps the serial of its group under this member. If that
// is 0 or its group is gone, a new group is added. The serial is written back, so the next call
// finds the same group.
json::object& GroupOf(Call& call, json::object& owner, const char* member) {
    const Key srl = IdOf(owner, member);
    ServerRecords& groups = call.player["unitGroups"];
    json::object& group = srl != 0 && groups.Find(srl) ? groups.Change(srl) : groups.Add({});
    owner[member] = groups.KeyOf(group);
    return group;
}

// C++ evaluates the right side of an assignment first, so LineUp checks the request before GroupOf
// may add a group. Keep that order when splitting the statement, or a refused line-up could leave
// a group without heroes.
void SetRepresentDeck(Call& call) {
    GroupOf(call, call.player.ChangeUser(), "represent_group")["unit_list"] =
        LineUp(call, "units", mostInDeck);
}

// Doesn't check the mode and the field of the request: both callers run CountDecks first, which
// does. The deck has no heroes until UpdateQuickDeck links a group to it.
json::object& AddDeck(Call& call, int slot) {
    return call.player["quickBattleDecks"].Add({{"battle_type", call.arguments.Get("battleType", 0)},
                                                {"battlemap_id", call.arguments.Get("fieldId", 0)},
                                                {"slot_num", slot},
                                                {"nickname", ""}});
}
// Clients number the fields of a mode: by their rows, where it has some, else by a few kinds.
bool HasField(BattleMode mode, int field) {
    constexpr int mostKinds = 10;
    switch (mode) {
        case BattleMode::BattleFieldDefenseDeck:
            return Rows<BattleField>()[field] != nullptr;
        case BattleMode::BattleField:
            return field == 0 || Rows<BattleField>()[field];
        case BattleMode::AnnihilationWar:
            return field == 0 || Rows<AnnihilationWar>()[field];
        case BattleMode::ThousandBattle:
            return field == 0 || Rows<ThousandBattle>()[field];
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl:  // the last digit tells friendly battles
            // 34 ends in 4 and needs the CompetitionMap row 3, as 30 does; 35 is refused. 0 and 4
            // name no map and pass without a row.
            return (field % 10 == 0 || field % 10 == 4) && (field < 10 || Rows<CompetitionMap>()[field / 10]);
        default:
            return TableOf<BattleMode>().Find(ToInt(mode)) && field >= 0 && field < mostKinds;
    }
}
int CountDecks(Call& call) {
    // GetQuickDecks adds a deck whenever the count is 0, so without this test each unknown field
    // in a request would leave a deck among the player's records.
    Require(HasField(BattleMode{call.arguments.Get("battleType", 0)}, call.arguments.Get("fieldId", 0)),
            "no such field");
    int count = 0;
    for (const auto& [srl, deck] : call.player["quickBattleDecks"])
        count += NumberOf(deck, "battle_type") == call.arguments.Get("battleType", 0) &&
                 NumberOf(deck, "battlemap_id") == call.arguments.Get("fieldId", 0);
    return count;
}
// The first deck is free for everybody.
void GetQuickDecks(Call& call) {
    if (CountDecks(call) == 0) AddDeck(call, 1);
}
// The number of decks for this field sets the limit, the price and the slot: with 2 decks, the
// next costs 2 times the base price and gets slot 3.
void PurchaseQuickDeck(Call& call) {
    const int count = CountDecks(call);
    Require(count < ClientConst::QUICK_BATTLEDECK_DEF_MAX_SLOT, "no more places");
    Pay(call.player, GoodsType::Gold, count * ClientConst::QUICK_BATTLEDECK_DEF_BATTLEFIELD_COST);
    call.packet["newDeckSrl"] = call.player["quickBattleDecks"].KeyOf(AddDeck(call, count + 1));
}
void UpdateQuickDeck(Call& call) {
    json::object& deck = call.player["quickBattleDecks"].Change(call.arguments.Get("deckSrl", Key{0}));
    GroupOf(call, deck, "unit_group_srl")["unit_list"] = LineUp(call, "unitGroup", mostInDeck);
    const json::value formation = call.arguments.Nested("battleDeckFormation");
    const BattleMode mode{Number(deck, "battle_type")};
    const bool hasAreas = mode == BattleMode::BattleFieldDefenseDeck || mode == BattleMode::GuildWar;
    // The heroes are stored by now. Without a list of areas in the request, a formation that was
    // stored earlier stays as it was.
    if (!hasAreas || !formation.is_array()) return;
    json::array areas;
    for (const JsonObject told : formation.get_array()) {
        const auto places = told.Get("p", std::vector<int>());
        // Tested before the area is added, so no more than 50 areas are kept. Only the id and the
        // places of an area are taken over.
        Require(std::ssize(areas) < mostInDeck && std::ssize(places) <= mostInDeck, "invalid units");
        areas.push_back({{"area_id", told.Get("area_id", -1)}, {"p", json::value_from(places)}});
    }
    ServerRecords& formations = call.player["battleDeckFormations"];
    const Key known = IdOf(deck, "formation_info_srl");
    json::object& record =
        known != 0 && formations.Find(known) ? formations.Change(known) : formations.Add({});
    record["field_id"] = deck["battlemap_id"];
    record["info"] = std::move(areas);
    deck["formation_info_srl"] = formations.KeyOf(record);
}
void NameQuickDeck(Call& call) {
    constexpr std::size_t longest = 200;
    const std::string name = call.arguments.Get("new_name", "");
    // size() counts bytes: of letters that take three bytes each in UTF-8, a name can have 66.
    Require(name.size() <= longest, "too long");
    call.player["quickBattleDecks"].Change(call.arguments.Get("deck_srl", Key{0}))["nickname"] = name;
}

// ---- The heroes' equipment

void Wear(Holder& player, Key unitSrl, const char* slot, Key item) {
    if (item != 0 && !player["items"].Find(item)) return;  // the item was sold since
    // An item has one wearer per slot. When item 9 goes from hero 1 to hero 2, hero 1's slot
    // becomes 0 before hero 2 gets it. Item 0 bares the slot and looks for no wearers. The serials
    // are collected first, so that the loop doesn't change the records it walks.
    std::vector<Key> wearers;
    for (const auto& [srl, unit] : player["units"])
        if (item != 0 && IdOf(unit, slot) == item) wearers.push_back(srl);
    for (const Key srl : wearers) player["units"].Change(srl)[slot] = 0;
    player["units"].Change(unitSrl)[slot] = item;
}
void EquipQuickDeck(Call& call) {
    const json::object& deck = call.player["quickBattleDecks"][call.arguments.Get("deck_srl", Key{0})];
    const json::object& group = call.player["unitGroups"][IdOf(deck, "unit_group_srl")];
    const json::array units = JsonObject(group).Array("unit_list");
    for (const json::value& each : units) {
        const JsonObject wanted(each);
        // Entries without a hero of this player are skipped. The others are handled in order, so
        // if two name the same item, Wear takes it from the earlier hero again.
        const json::object* const unit = call.player["units"].First("unit_id", wanted.Get("u", 0));
        if (!unit) continue;
        const Key srl = call.player["units"].KeyOf(*unit);
        Wear(call.player, srl, "weapon_tr", wanted.Get("w", Key{0}));
        Wear(call.player, srl, "armor_tr", wanted.Get("a", Key{0}));
        Wear(call.player, srl, "kit_tr", wanted.Get("k", Key{0}));
    }
}
void ChangeRuneSlot(Call& call) {
    constexpr int pages = ClientConst::maxRuneSlotCount;
    const int page = call.arguments.Get("runeSlotIndex", 0);
    const json::object* const unit = call.player["units"].First("unit_id", call.arguments.Get("unitId", 0));
    Require(unit && page >= 0 && page < pages, "invalid rune slot");
    call.player["units"].Change(call.player["units"].KeyOf(*unit))["rune_slot_index"] = page;
}

// The handlers are local to this file, so this table is what makes them reachable; a new handler
// needs an entry with its path.
const Serves decks({{"/battle/payGoBattleCost", PayGoBattleCost},
                    {"/defensedeck/setDefenseDeck", SetDefenseDeck},
                    {"/user/setRepresentDeck", SetRepresentDeck},
                    {"/quickBattleDeck/get", GetQuickDecks},
                    {"/quickBattleDeck/purchase", PurchaseQuickDeck},
                    {"/quickBattleDeck/update", UpdateQuickDeck},
                    {"/quickBattleDeck/changeName", NameQuickDeck},
                    {"/quickBattleDeck/EquipTreasure", EquipQuickDeck},
                    {"/rune/changeRuneSlot", ChangeRuneSlot}});

}  // namespace

json::object& HeroOf(Call& call, const char* argument) {
    const json::object* const unit = call.player["units"].First("unit_id", call.arguments.Get(argument, 0));
    Require(unit, "invalid unit");
    return call.player["units"].Change(call.player["units"].KeyOf(*unit));
}
// The level isn't stored but follows from the exp, capped by the job level. With exp for level 25
// and a cap of 20 the hero has level 20, but keeps the exp, which counts once a promotion raises
// the cap. A cap below 1 is ignored.
int LevelOf(const json::object& unit) {
    const Unit* const row = Rows<Unit>()[Number(unit, "unit_id")];
    const int most =
        LevelUtil::GetMaxLevel(Rows<JobType>()[row ? row->jobType : 0], Number(unit, "job_level"));
    const int level = LevelUtil::GetUnitLevel(Number(unit, "exp"));
    return most < 1 ? level : std::min(level, most);
}
int CostOf(const json::object& unit) {
    const Unit* const row = Rows<Unit>()[Number(unit, "unit_id")];
    return row ? Util::GetUnitCost(*row, Number(unit, "job_level")) : 0;
}

LeaderEffect EffectOfLord(Holder& player) {
    const json::object* const lord = player["units"].First("unit_id", NumberOf(player.user(), "king_unit"));
    return lord ? LeaderEffect::OfLord(Number(*lord, "unit_id"), LevelOf(*lord)) : LeaderEffect();
}
EnumData::ScenarioModeLevel ModeOf(const JsonObject& arguments, const char* member) {
    const int level = arguments.Get(member, 0);
    Require(level >= 0 && level < ToInt(EnumData::ScenarioModeLevel::Num), "no such mode");
    return EnumData::ScenarioModeLevel{level};
}

// In the classic mode of a story, the map dictates the heroes' level.
static March::Hero HeroOnMarch(const json::object& unit, const March& march) {
    const bool isClassic =
        march.mode == BattleMode::Scenario && march.modeLevel == EnumData::ScenarioModeLevel::Classic;
    const int level = isClassic ? Util::GetClassicLevel(march.scenarioId) : 0;
    const Unit* const row = Rows<Unit>()[Number(unit, "unit_id")];
    const JobType* const line = row ? Rows<JobType>()[row->jobType] : nullptr;
    // Level 0 means that nothing is dictated. A line is found only with a row, so both may be
    // dereferenced below.
    if (level == 0 || !line) return {LevelOf(unit), CostOf(unit)};
    return {level, Util::GetUnitCost(*row, Util::GetDictatedJobLevel(*line, level))};
}

json::array LineUp(Call& call, const char* argument, std::ptrdiff_t most) {
    const json::value list = call.arguments.Nested(argument);
    Require(list.is_array() && std::ssize(list.get_array()) <= most, "invalid units");
    json::array heroes;
    std::set<int> known;
    for (const JsonObject told : list.get_array()) {
        const int id = told.Get("u", 0);
        // Id 0 is an empty place and may repeat; other heroes may occur once. So 5, 0, 0, 7
        // passes, while 5, 7, 5 fails at the last 5, which insert reports as known.
        Require(id == 0 || (call.player["units"].First("unit_id", id) && known.insert(id).second),
                "invalid units");
        json::object hero{{"u", id}, {"h", told.Get("h", false)}};
        for (const char* const worn : {"w", "a", "k"}) hero[worn] = told.Get(worn, Key{0});
        for (const char* const number : {"idx", "s"}) hero[number] = told.Get(number, 0);
        heroes.push_back(std::move(hero));
    }
    return heroes;
}

// The march comes by value and without heroes: they are added here from the request, and the food
// is worked out only after that. What LevelOfMarch and GiveProvisions need later is noted in
// "_battle", even for a free march.
int PayMarch(Call& call, March march, bool isFree) {
    ServerRecords& units = call.player["units"];
    const bool isTiring = !isFree && Util::UsesEnergy(march.mode) &&
                          !IsSubscribed(call, EnumData::SubScriptionType::Energy_Day_31);
    int sumOfLevels = 0;
    for (const Key srl : PickedUnits(call)) {
        const March::Hero& hero = march.heroes.emplace_back(HeroOnMarch(units[srl], march));
        sumOfLevels += hero.level;
        const LevelExp* const row = Rows<LevelExp>()[hero.level];
        // EnergyOf first adds what has come back by now, then the need is taken off, down to 0 at
        // the least: 30 less 8 leaves 22, 5 less 8 leaves 0.
        if (isTiring && row) SetEnergy(call, srl, std::max(EnergyOf(call, units[srl]) - row->needEnergy, 0));
    }
    json::object& battle = call.player["_battle"].ChangeOrAdd(1);
    battle["march"] = ToInt(march.mode);
    // Rounded down: levels 10, 11, 12 and 14 give 47 / 4 = 11. PickedUnits has refused an empty
    // list.
    battle["marchLevel"] = sumOfLevels / static_cast<int>(march.heroes.size());
    // Expeditions get no discount from the lord. Their food is noted as 0, so that the next
    // victory in battle doesn't make up for it.
    const bool isThrifty = march.mode != BattleMode::InstanceExpeditionDeck;
    const int food =
        isFree
            ? 0
            : Util::Percent(march.food(), 100 - (isThrifty ? EffectOfLord(call.player).ThriftInBattle() : 0));
    Pay(call.player, GoodsType::Food, food);
    battle["marchFood"] = isThrifty ? food : 0;
    return food;
}

int LevelOfMarch(Holder& player) { return Number(player["_battle"].ChangeOrAdd(1), "marchLevel", 1); }
int LevelOfBest(Holder& player) {
    constexpr std::size_t sent = 5;
    std::vector<int> levels;
    for (const auto& [srl, hero] : player["units"]) levels.push_back(LevelOf(hero));
    std::ranges::sort(levels, std::greater());
    // Keeps the best five, or all if there are fewer. Without heroes the list grows to a single 1,
    // so the division has a divisor. Levels 30, 28, 20, 10, 9 and 3 give 97 / 5 = 19.
    levels.resize(std::clamp(levels.size(), std::size_t{1}, sent), 1);
    int sum = 0;
    for (const int level : levels) sum += level;
    return sum / static_cast<int>(levels.size());
}

void GiveProvisions(Call& call, json::object& rewards) {
    // The difference in stock shows what the provisions brought. After a march for 120 food,
    // provisions of 90 leave 30 missing, which are given as well; provisions of 150 leave nothing
    // to add.
    const int before = GoodsOf(call.player, GoodsType::Food);
    GiveProvisions(call, rewards, LevelOfMarch(call.player));
    const int given = GoodsOf(call.player, GoodsType::Food) - before;
    json::object& battle = call.player["_battle"].ChangeOrAdd(1);
    const int missing = Number(battle, "marchFood") - given;
    battle["marchFood"] = 0;  // a beast that is summoned again is fought without another march
    const json::object rest{{"goodsType", ToInt(GoodsType::Food)}, {"amount", missing}};
    if (missing > 0) GiveDrawn(call, {{"goods", json::array{rest}}}, rewards);
}
// Leaves "marchFood" alone, so an expedition can call it for each instance without using up what a
// battle's march may still get back.
void GiveProvisions(Call& call, json::object& rewards, int averageUnitLevel) {
    constexpr int provisions = 6620002;  // a row of RewardLvs
    GiveReward(call, EnumData::RewardType::AvgUnitLev, provisions, rewards, averageUnitLevel);
}

int MaxEnergyOf(Holder& player) {
    int trained = 0;
    for (const int training : {2501004, 2501005}) {
        const Tech* const tech = Rows<Tech>()[training];
        const int level = ResearchOf(player, training);
        // The better of the two trainings counts, not their sum: 10 and 15 add 15.
        if (tech && level > 0) trained = std::max(trained, Features::ValueAtLevel(*tech, level));
    }
    return ClientConst::UNIT_MAX_ENERGY + trained;
}
int EnergyOf(const Call& call, const json::object& unit) {
    constexpr double secondsPerEnergy = ClientConst::ENERGY_RECOVER_TIME;
    const auto energy = Number(unit, "energy");
    const int most = MaxEnergyOf(call.player);
    const DateTime since = JsonObject(unit).Get("last_recover_date", DateTime::MinValue);
    if (since == DateTime::MinValue) return std::max(energy, most);
    const double rest = (call.world.Now() - since).totalSeconds() / secondsPerEnergy;
    // The cap is applied to the double, so a long absence can't overflow the int. 40 stored and
    // 2.5 come back make 42. Energy above the cap, say 120 of 100, stays.
    return std::max(energy, static_cast<int>(std::min<double>(energy + rest, most)));
}
// Recovery starts anew from now, so the caller has to pass an amount based on EnergyOf; one based
// on the stored number would lose what has come back since.
void SetEnergy(Call& call, Key unitSrl, int energy) {
    json::object& unit = call.player["units"].Change(unitSrl);
    unit["energy"] = energy;
    unit["last_recover_date"] = DateOf(call.world.Now());
}

// Empty places don't count. The decks {5, 7} and {5, 0} hold 3 heroes: 5 gets 2 and "66.67", 7
// gets 1 and "33.33". Without heroes the map is empty and nothing is divided.
json::array CountHeroes(const std::vector<json::array>& decks) {
    std::map<int, int> counts;
    int all = 0;
    for (const json::array& deck : decks)
        for (const json::value& unit : deck)
            if (const int id = JsonObject(unit).Get("u", 0); id != 0) {
                ++counts[id];
                ++all;
            }
    json::array units;
    for (const auto& [id, count] : counts)
        units.push_back({{"id", id}, {"cnt", count}, {"percent", Format("{0:0.00}", 100.0 * count / all)}});
    return units;
}
