/*
 * Keeps one player's side of a match and turns it into JSON and back. The picked heroes are the
 * base: SetPickedUnits takes a whole new list, makes the fighting heroes from it and then gives
 * out the brawl roles by place in the list. Read takes over what a message holds, while Tell
 * writes the part that belongs to one step. The order of turns is a row of places with 0 for a
 * free one; UnitTag changes it during a brawl, and BeginAgain brings back the saved one.
 */
#include "pvp/multiplay/battle_user.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/texts/format.h"
#include "data/tables/battle_formations.h"
#include "data/tables/units.h"
#include "player/contests/user_battle_formations.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"

using namespace BattlePlay;
using EnumData::Brawl_Unit_State;
using Multiplay::Step;

// ---- The formation

// The formation is stored as pairs of a position and a unit's id.
void BattleFormationData::Read(const JsonObject& json) {
    json.Read("id", id);
    json.Read("level", level);
    // Without the list the default is empty, and the formation ends up with no places.
    const auto pairs = json.Get("formation", std::vector<int>());
    places.clear();
    // The index stands on the second number of a pair, so a last number without a partner is
    // dropped: 1, 501, 2 gives just unit 501 at position 1. Of two pairs with the same position
    // the first wins, because Add refuses the second.
    for (std::size_t i = 1; i < pairs.size(); i += 2) Add(pairs[i - 1], pairs[i]);
}
void BattleFormationData::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("id", id);
    writer.Write("level", level);
    // Written flat, in the form that Read expects: unit 501 at 1 and unit 502 at 2 become 1, 501,
    // 2, 502.
    writer.Key("formation");
    writer.BeginArray();
    for (const Place& place : places) {
        writer.Write(place.position);
        writer.Write(place.unitId);
    }
    writer.EndArray();
    writer.EndObject();
}
void BattleFormationData::SetBattleFormation(const UserBattleFormation& formation) {
    const BattleFormation* const row = formation.battleFormation();
    // Takes over the kind and the level but leaves the places alone, so heroes who are already
    // placed stay there. A formation without a row gets the id 0.
    id = row ? row->id : 0;
    level = formation.level;
}
void BattleFormationData::Add(int position, int unitId) {
    // Compares positions, not units: the same unit can be added at two positions, and
    // GetIndexByUnitId then finds the one added first.
    if (std::ranges::find(places, position, &Place::position) == places.end())
        places.push_back({position, unitId});
}
int BattleFormationData::GetUnitIdByIndex(int position) const {
    const auto place = std::ranges::find(places, position, &Place::position);
    return place == places.end() ? 0 : place->unitId;
}
int BattleFormationData::GetIndexByUnitId(int unitId) const {
    const auto place = std::ranges::find(places, unitId, &Place::unitId);
    return place == places.end() ? 0 : place->position;
}
int BattleFormationData::GetEffectValue(EnumData::BattleFormationEffectType type) const {
    // The effect is looked up through a UserBattleFormation that is made for this call and gets
    // just the row's name; the level is handed over separately. An id without a row, such as 0,
    // gives 0.
    const BattleFormation* const row = Rows<BattleFormation>()[id];
    UserBattleFormation formation;
    if (row) formation.formationName = row->name;
    return row ? formation.GetEffectValue(type, level) : 0;
}

void BattleTech::Read(const JsonObject& json) {
    json.Read("id", id);
    json.Read("level", level);
}
void BattleTech::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("id", id);
    writer.Write("level", level);
    writer.EndObject();
}

// ---- The player

BattleUser::BattleUser(const UserInfo& player, int point, int tierGrade, int unitCount)
    : uid(player.uid),
      nationName(player.nationName),
      level(player.level()),
      point(point),
      tierGrade(tierGrade),
      faceUnitID(player.VisibleFaceUnitID()),
      skinItemID(player.SkinItemID),
      order(static_cast<std::size_t>(std::max(unitCount, 0))) {}

// Takes the list by value, so that BeginAgain can hand in pickedUnits itself: the contents are in
// the parameter before the member is assigned again.
void BattleUser::SetPickedUnits(std::vector<BattleUnit> units) {
    // New belongings each time, so the treasures and runes of the former heroes don't pile up
    // beside those of the new ones. The uid must be known by now, as it is copied into them.
    m_belongings = std::make_shared<UserData>(false);
    m_belongings->info->uid = uid;
    pickedUnits = std::move(units);
    for (BattleUnit& unit : pickedUnits) unit.MakeUserUnit(m_belongings);
    // Comes after the list is in place, since the roles depend on the positions in it.
    SetBrawlUnitList();
}

void BattleUser::SetDeckUnit(const UserUnitGroup& group) {
    std::vector<BattleUnit> units;
    // Goes through the deck twice, first for the held heroes and then for the rest, each time in
    // deck order. A deck of A, B and C with B held gives B, A, C. This matters in brawls, where
    // the first places fight.
    for (const bool held : {true, false})
        for (const auto& entry : group.unitList) {
            const auto& hero = Mine().units->GetUserUnitFromID(entry->unitId);
            // An entry whose hero the player doesn't own is skipped, so the list can be shorter
            // than the deck.
            if (!hero || entry->holdUnit != held) continue;
            TheBattle().PickUnit(hero->srl, hero->id, false);
            units.push_back(BattleUnit::Of(*hero));
        }
    SetPickedUnits(std::move(units));
}

void BattleUser::EquipAnew() {
    std::vector<BattleUnit> units = pickedUnits;
    // A hero whom the player no longer owns keeps the description from before. The change is made
    // in a copy, because the fighting heroes have to be made again by SetPickedUnits.
    for (BattleUnit& unit : units)
        if (const auto& hero = Mine().units->GetUserUnitFromID(unit.unitId)) unit = BattleUnit::Of(*hero);
    SetPickedUnits(std::move(units));
}

// The pointer leads into pickedUnits and is valid until the list is replaced, which SetDeckUnit,
// EquipAnew, BeginAgain and ReadUnits do. Don't keep it across those calls.
BattleUnit* BattleUser::GetBattleUnit(int unitId) {
    const auto unit = std::ranges::find(pickedUnits, unitId, &BattleUnit::unitId);
    return unit == pickedUnits.end() ? nullptr : &*unit;
}
std::shared_ptr<UserUnit> BattleUser::GetUserUnit(int unitId) const {
    const BattleUnit* const unit = GetBattleUnit(unitId);
    return unit ? unit->hero : nullptr;
}
std::shared_ptr<UserUnit> BattleUser::GetUserUnitBySrl(std::uint64_t srl) const {
    const auto unit = std::ranges::find(pickedUnits, srl, &BattleUnit::srl);
    return unit == pickedUnits.end() ? nullptr : unit->hero;
}
// Banned heroes stay in pickedUnits, where their places still count, and are left out here.
std::vector<std::shared_ptr<UserUnit>> BattleUser::battleUnits() const {
    std::vector<std::shared_ptr<UserUnit>> heroes;
    for (const BattleUnit& unit : pickedUnits)
        if (!IsBanned(unit.unitId)) heroes.push_back(unit.hero);
    return heroes;
}

void BattleUser::BeginAgain() {
    // The exchange also empties the saved order, so the first UnitTag of the next battle saves a
    // new one.
    if (!m_orderBefore.empty()) order = std::exchange(m_orderBefore, {});
    // Makes the heroes again from their descriptions and resets the roles and the queue that
    // UnitTag has changed.
    SetPickedUnits(std::move(pickedUnits));
}

std::optional<int> BattleUser::GetEmptyOrder() const {
    const auto place = std::ranges::find(order, 0);
    // Gives the index of the first free place, counted from 0; nothing when all places are taken
    // or there are none.
    return place == order.end() ? std::nullopt : std::optional(static_cast<int>(place - order.begin()));
}
void BattleUser::SwapOrder(int unitId, int other) {
    // The writes below need at least one place.
    if (order.empty()) return;
    std::size_t first = 0, second = 0;
    // Both places are looked up before either is written, as the first write would otherwise
    // mislead the search. Swapping 11 and 13 in 11, 12, 13 gives 13, 12, 11.
    for (std::size_t i = 0; i < order.size(); ++i) {
        if (order[i] == unitId) first = i;
        if (order[i] == other) second = i;
    }
    order[first] = other;
    order[second] = unitId;
}

// ---- Brawls

void BattleUser::SetBrawlUnitList() {
    constexpr std::size_t fighters = ClientConst::competitionBrawlGoingToWarCnt,
                          support = ClientConst::competitionBrawlSupportBFIndex;
    // Starts from nothing, since this runs again whenever the list is replaced.
    queueUnits.clear();
    supportUnitId = 0;
    for (std::size_t i = 0; i < pickedUnits.size(); ++i) {
        BattleUnit& unit = pickedUnits[i];
        // The place in the list alone decides the role. With three fighters and a support index of
        // 3, say, heroes 0 to 2 fight, hero 3 supports and those from 4 on wait in the queue, in
        // list order.
        unit.brawlUnitState = i < fighters   ? Brawl_Unit_State::Fight
                              : i == support ? Brawl_Unit_State::Support
                                             : Brawl_Unit_State::Queue_Hide;
        if (i == support)
            supportUnitId = unit.unitId;
        else if (i >= fighters)
            queueUnits.push_back(unit.unitId);
    }
}
void BattleUser::UnitTag(int fightingUnitId, int waitingUnitId) {
    // Saves the order before the first change only. Later changes leave it alone, so BeginAgain
    // returns to the start of the battle and not to the last swap.
    if (m_orderBefore.empty()) m_orderBefore = order;
    if (const auto waiting = std::ranges::find(queueUnits, waitingUnitId); waiting != queueUnits.end())
        queueUnits.erase(waiting);
    // The hero who steps back goes to the end, because the front of the queue is next: with 14 and
    // 15 waiting, 14 replacing 11 leaves 15, 11. An id that isn't among the picked heroes is not
    // queued.
    if (GetBattleUnit(fightingUnitId)) queueUnits.push_back(fightingUnitId);
    SwapOrder(fightingUnitId, waitingUnitId);
}
Brawl_Unit_State BattleUser::GetBrawlUnitState(int unitId) const {
    const BattleUnit* const unit = GetBattleUnit(unitId);
    // An unknown hero counts as fighting. UnitTag moves ids and doesn't touch this state.
    return unit ? unit->brawlUnitState : Brawl_Unit_State::Fight;
}
int BattleUser::GetQueueUnitCount() const {
    // The dead stay in queueUnits and are just not counted, so this can be less than the size of
    // the queue.
    return static_cast<int>(std::ranges::count_if(queueUnits, [this](int unitId) {
        const auto hero = GetUserUnit(unitId);
        return hero && hero->isAlive();
    }));
}

// ---- Reading

void BattleUser::ReadUnits(const JsonObject& json) {
    constexpr std::size_t most = 20;
    // Without this check a message that lacks the heroes would clear them through the empty
    // default.
    if (!json.Find("units")) return;
    auto units = json.Get("units", std::vector<BattleUnit>());
    // The whole list is checked before SetPickedUnits, so a bad one leaves the present heroes as
    // they are. 20 heroes pass, 21 don't.
    if (units.size() > most) throw JsonError("too many heroes");
    for (const BattleUnit& unit : units)
        if (!Rows<Unit>()[unit.unitId]) throw JsonError(Format("there is no unit {0}", unit.unitId));
    SetPickedUnits(std::move(units));
}
void BattleUser::ReadOrder(const JsonObject& json) {
    auto read = json.Get("order", std::vector<int>());
    // A list that is too short is ignored, and so is a missing one, which reads as empty. With
    // three places 5, 6 is dropped, while 5, 6, 7, 8 is cut to 5, 6, 7. If there are no places
    // yet, the list sets their number.
    if (read.size() < order.size()) return;
    if (!order.empty()) read.resize(order.size());
    order = std::move(read);
}
void BattleUser::ReadTechs(const JsonObject& json) {
    json.Read("techs", techs);
    // Checked before clearing, so a message without relations keeps the known ones.
    if (!json.Find("unitRelations")) return;
    unitRelations.clear();
    for (const json::value& relation : json.Array("unitRelations"))
        unitRelations.push_back(JsonObject(relation).Get("id", 0));
}

void BattleUser::Read(const JsonObject& json) {
    // Must be read before the heroes, because SetPickedUnits copies it into their belongings.
    json.Read("uid", uid);
    json.Read("nationName", nationName);
    json.Read("level", level);
    json.Read("faceUnitID", faceUnitID);
    json.Read("skinItemID", skinItemID);
    json.Read("mmr", mmr);
    json.Read("point", point);
    json.Read("tierGrade", tierGrade);
    json.Read("slot", slot);
    json.Read("step", step);
    json.Read("result", result);
    ReadUnits(json);
    ReadBannedUnits(json);
    ReadFormation(json);
    ReadOrder(json);
    json.Read("readyToBattle", readyToBattle);
    ReadTechs(json);
}

// ---- Writing

std::string BattleUser::Tell(Step told) const {
    JsonWriter writer;
    writer.BeginObject();
    writer.Write("uid", uid);
    // The heroes go out with two steps, so what EquipAnew changes after the pick is told with the
    // formation.
    if (told == Step::Pick || told == Step::Formation) writer.Write("units", pickedUnits);
    if (told == Step::Pick) {
        writer.Write("techs", techs);
        writer.Key("unitRelations");
        writer.BeginArray();
        // Each relation is an object with an id, which is how ReadTechs takes it apart.
        for (const int relation : unitRelations) writer.Write(json::value{{"id", relation}});
        writer.EndArray();
    }
    if (told == Step::Ban) writer.Write("bannedUnits", bannedUnitIds);
    if (told == Step::Formation) writer.Write("formation", formation);
    if (told == Step::Order) writer.Write("order", order);
    if (told == Step::Ready) writer.Write("readyToBattle", readyToBattle);
    if (told == Step::Battle) writer.Write("startBattle", startBattle);
    writer.EndObject();
    return writer.text();
}
