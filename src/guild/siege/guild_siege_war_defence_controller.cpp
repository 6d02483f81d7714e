/*
 * Holds the arrangement of a defence deck on a siege facility's map, both while a member edits it
 * and when the deck meets an attack. The map's script first declares slots, rectangles and default
 * places; a deck's stored numbers are then resolved against that plan into tiles, and units are
 * created there. Heroes are recorded in `m_picked`, obstacles in `m_obstacles` and units that the
 * script spawns in `m_spawned`, and the battle index ties each record to its unit. `InitiateData`
 * must set the owner before heroes are looked up, because lookups go through `m_owner`. The result
 * leaves either as request arguments for a saved deck or as JSON after a battle.
 */
#include "guild/siege/guild_siege_war_defence_controller.h"

#include "battle/field/map_common_func.h"
#include "battle/field/map_loader.h"
#include "battle/rules/sides.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "data/level_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/guild_siege.h"
#include "data/tables/units.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guild/siege/siege_slots.h"
#include "player/my_user_data.h"
#include "player/units/npc_data.h"
#include "player/user_data_set.h"
#include "player/user_data_util.h"
#include "script/event_scenario.h"

using EnumData::GuildFacilityType;
using Deck = GuildSiegeWarDefenceDeck;
using ObjectType = EnumData::GuildSiegeObjectType;
using Zorvik::UnitSide;

namespace {

// Splits the controller's two uses: true while a deck is edited, false when it stands on the map
// as the opponent of an attack. Side, owner and the treatment of wounds depend on it.
bool IsArranging() { return TheBattle().isGuildSiegeWarDefenceMode(); }

// The facility on whose map the deck stands; none when it isn't known.
const GuildSiegeWarFacilityWar* Facility() {
    // The castle is looked up on each call, so the result follows the flow's current target and
    // slot. Callers have to cope with none.
    GuildSiegeWarFacilityWars* const castle = SiegeFlow().targetCastle();
    return castle ? (*castle)[SiegeFlow().controlFacilitySlot] : nullptr;
}
// The facilities of this type around a fortress that still stand: they help it.
std::vector<const GuildSiegeWarFacilityWar*> Helpers(GuildFacilityType type) {
    // The list keeps the order of `subFacilities`. Callers that use only `helpers[0]` therefore
    // take the first standing facility of the type, not the one with the highest level.
    std::vector<const GuildSiegeWarFacilityWar*> helpers;
    if (const GuildSiegeWarFacilityWar* const facility = Facility())
        for (const GuildSiegeWarFacilityWar* const sub : facility->subFacilities)
            if (sub && !SiegeFlow().HasFallen(*sub) && sub->IsOf(type)) helpers.push_back(sub);
    return helpers;
}
// In an attack the deck is the enemy. While it is edited, a member's heroes are on the own side
// and the computer's soldiers on the allied one.
UnitSide DeckSide() {
    if (!IsArranging()) return UnitSide::ENEMY;
    return SiegeFlow().isNpc ? UnitSide::ALLY : UnitSide::OWN;
}
// The row for the facility's present level, which names its rules, obstacles and soldiers. It is
// none when the facility is unknown, so each user checks it.
const GuildSiegeTownFacilityByLV* LevelRow() {
    const GuildSiegeWarFacilityWar* const facility = Facility();
    return facility ? facility->levelRow() : nullptr;
}

// ---- Passives and strength of units

void Give(const UnitData& unit, int passive, float value) {
    // `Create` can yield nothing for a passive; the hero then simply stays without it.
    UserUnit& hero = unit.userUnit();
    if (auto made = SpActionBase::Create(hero, passive, value, SpActionBase::Origin::Job))
        hero.AddSpAction(std::move(made));
}
void Apply(const BattleRule& rule, const std::vector<UnitData*>& units) {
    // Ids and values are paired by index, and the shorter list sets the end: three ids with two
    // values give two passives, and the third is left out.
    for (int i = 0; i < std::min(rule.passiveId.size(), rule.passiveVal.size()); ++i)
        for (const UnitData* const unit : units)
            Give(*unit, rule.passiveId[i], static_cast<float>(rule.passiveVal[i]));
}
std::vector<const BattleRule*> Rules() {
    // Ids without a row are dropped here, so callers can use each pointer unchecked.
    std::vector<const BattleRule*> rules;
    if (const GuildSiegeTownFacilityByLV* const level = LevelRow())
        for (const int id : level->battleRule)
            if (const BattleRule* const rule = Rows<BattleRule>()[id]) rules.push_back(rule);
    return rules;
}

GeneralStat TrainingOf(const GuildSiegeObjectByLV& row) {
    // The values are passed by position: strength, charisma, wisdom, dexterity, luck. A change in
    // the order of the fields of `GeneralStat` would mix them up silently.
    return {row.addStr, row.addCha, row.addWis, row.addDex, row.addLuck};
}
// Gives an object the strength that its row tells.
void Strengthen(const UnitData& unit, const GuildSiegeObjectByLV& row) {
    UserUnit& hero = unit.userUnit();
    for (const int passive : row.passiveList)
        if (auto made = SpActionBase::CreateFromPassiveList(hero, passive, SpActionBase::Origin::Job))
            hero.AddSpAction(std::move(made));
    // Training is set before the stats are worked out anew in the next step, so that the row's
    // additions count in them.
    hero.SetTrainStatByLevelMode(TrainingOf(row));
    hero.SetStat(true);
}

// Finds the script's commands of one type and leaves out those that are switched off. The pointers
// lead into the script, which must outlive them.
template <class Command>
std::vector<Command*> Enabled(const EventScenes& script) {
    std::vector<Command*> found = EventScenario::Find<Command>(script, 0);
    std::erase_if(found, [](const Command* each) { return !each->enable; });
    return found;
}

// A hero as the deck stores him. The computer's heroes come from rows that their deck names.
Deck::DefenceUnitInfo InfoOf(const UserUnit& hero) {
    // `arrange` and `pos` keep their -1, so `ArrangeUnit` looks for a default place unless the
    // caller sets one, as `Picked` does.
    Deck::DefenceUnitInfo info;
    info.unitId = hero.id;
    info.weaponTreasure = hero.weaponTre();
    info.armorTreasure = hero.armorTre();
    info.kitTreasure = hero.kitTre();
    info.skinItemId = hero.skinItemId;
    // Only the computer's heroes need this: their row ids can't be read from the hero himself, and
    // a deck saved without them couldn't be made again by `MakeNpcUnits`. For a member's deck the
    // ids stay 0.
    if (const Deck* const deck = SiegeFlow().isNpc ? SiegeFlow().targetDefenceDeck() : nullptr)
        for (const auto& known : deck->units())
            if (known->unitId == hero.id) {
                info.unitDataId = known->unitDataId;
                info.equipDataId = known->equipDataId;
            }
    return info;
}

}  // namespace

void GuildSiegeWarDefenceController::Init() {
    // Drops the plan and the placed things together, as deck entries mean nothing without the
    // slots they refer to. Clearing `m_isInitiated` lets the next `Arrange` read the script again
    // and the next `InitiateData` choose the owner again.
    m_slots.Clear();
    m_tiles.Clear();
    m_defaults.clear();
    defenseGroupUnitMax.Clear();
    m_picked.Clear();
    m_obstacles.clear();
    m_spawned.Clear();
    m_isInitiated = false;
    m_controlObjType = ObjectType::Unit;
}

// ---- The map's plan

void GuildSiegeWarDefenceController::AddSlotInfo(const GuildSiegeDefenceSlotInfo& slot) {
    // The group's maximum grows only when the slot was really added, so a slot without battle
    // indices, or one that `Add` refuses, can't raise it.
    if (slot.bfIndices.empty() || !m_slots.Add(slot.slotNumber, slot)) return;
    defenseGroupUnitMax[slot.bfGroupIdx] += static_cast<int>(slot.bfIndices.size());
}
void GuildSiegeWarDefenceController::AddSlotCoordInfo(const SiegeTilesCmd& tiles) {
    // A deck's number keeps one decimal digit for the rectangle: 3905 is slot 3, rectangle 9,
    // place 5. Index 10 can't come out of `arrange % 1000 / 100`, hence ten rectangles with the
    // indices 0 to 9.
    constexpr std::size_t most = 10;  // further rectangles have no number in a deck
    if (tiles.coords.empty()) return;
    // Several commands can add rectangles to one slot, but the direction and AI orders come from
    // the first that has rectangles. The order of the rectangles must stay as the script gives it,
    // because stored decks refer to them by index.
    if (!m_tiles.ContainsKey(tiles.slotNumber)) m_tiles[tiles.slotNumber].orders = tiles;
    std::vector<IntRect>& coords = m_tiles[tiles.slotNumber].coords;
    for (const IntRect& rect : tiles.coords)
        if (coords.size() < most) coords.push_back(rect);
}
int GuildSiegeWarDefenceController::GetBfGroup(int slotNumber) const {
    // The -1 marks a slot for which only tiles were declared. `Arrange` leaves such slots out of
    // the places and labels.
    const GuildSiegeDefenceSlotInfo* const slot = m_slots.Find(slotNumber);
    return slot ? slot->bfGroupIdx : -1;
}
int GuildSiegeWarDefenceController::GetMaxNum(ObjectType type) const {
    // Counts battle indices and not tiles: a slot with 20 tiles and 3 indices has room for 3
    // things.
    int places = 0;
    for (const auto& [number, slot] : m_slots)
        if (slot.objectType == type) places += static_cast<int>(slot.bfIndices.size());
    return places;
}

std::optional<DefencePlace> GuildSiegeWarDefenceController::GetPlace(const Deck::IDefenceInfo& info) const {
    // The number may come from a stored deck and needn't fit this map, so slot, rectangle and
    // place are checked in turn, and a mismatch gives no place.
    const Tiles* const tiles = info.validArrange() ? m_tiles.Find(info.slot()) : nullptr;
    if (!tiles || info.coordIdx() >= std::ssize(tiles->coords)) return std::nullopt;
    const IntRect& rect = tiles->coords[static_cast<std::size_t>(info.coordIdx())];
    // This also protects the divisions below: a rectangle of width 0 has no tiles, so even place 0
    // is turned away before anything is divided by the width.
    if (info.coordPos() >= rect.width * rect.height) return std::nullopt;
    // Places run along the rows. With 2107, that is slot 2, rectangle 1, place 7, and a rectangle
    // at (4, 10) that is 3 wide and 4 high, the tile is (4 + 7 % 3, 10 + 7 / 3) = (5, 12).
    return DefencePlace{
        .gridPos = {rect.x + info.coordPos() % rect.width, rect.y + info.coordPos() / rect.width},
        .group = GetBfGroup(info.slot()),
        .position = info.coordPos(),
        .direction = tiles->orders.direct,
        .slotNumber = info.slot(),
        .coordIdx = info.coordIdx()};
}
std::optional<int> GuildSiegeWarDefenceController::FreeIndex(int slotNumber) const {
    const GuildSiegeDefenceSlotInfo* const slot = m_slots.Find(slotNumber);
    if (!slot) return std::nullopt;
    // Heroes and obstacles share the battle indices, so an index is free only if neither list uses
    // it. The first free one in the slot's own order is taken; none means that the slot is full or
    // unknown.
    const auto defenders = Defenders();
    const auto isFree = [&](int index) {
        return std::ranges::none_of(defenders, [=](const auto& unit) { return unit->pos == index; }) &&
               std::ranges::none_of(m_obstacles,
                                    [=](const Obstacle& each) { return each.info.pos == index; });
    };
    const auto index = std::ranges::find_if(slot->bfIndices, isFree);
    return index == slot->bfIndices.end() ? std::nullopt : std::optional(*index);
}
// The place that `info` names, or else the first free one for things of the type, which `info` names then.
std::optional<DefencePlace> GuildSiegeWarDefenceController::FindPlace(Deck::IDefenceInfo& info, int& bfIndex,
                                                                      ObjectType type) const {
    // A named place is taken or refused, never swapped for another. `bfIndex` isn't touched here,
    // so the index that came with the deck stays valid.
    if (info.validArrange()) {
        const auto place = GetPlace(info);
        return place && IsFree(*place) ? place : std::nullopt;
    }
    // Defaults are tried in the order of the list. A position counts only if its slot is for this
    // type and has a free battle index, and if its tile exists and is free.
    for (const GuildSiegeDefenceObjInfo& position : m_defaults) {
        const GuildSiegeDefenceSlotInfo* const slot = m_slots.Find(position.slotNumber);
        const std::optional<int> index = FreeIndex(position.slotNumber);
        if (!slot || slot->objectType != type || !index) continue;
        // The candidate is built apart from `info`, so `info` and `bfIndex` are unchanged when no
        // default fits.
        Deck::IDefenceInfo wanted;
        wanted.SetArrange(position.slotNumber, position.coordIdx, position.coordPos);
        const auto place = GetPlace(wanted);
        if (!place || !IsFree(*place)) continue;
        info.arrange = wanted.arrange;
        bfIndex = *index;
        return place;
    }
    return std::nullopt;
}

// ---- The facility

std::vector<const GuildSiegeObjectByLV*> GuildSiegeWarDefenceController::GetObjTypeUnitLvDatas(
    ObjectType type) const {
    // Ties each type to the helping facility that improves it and to the column of the level row
    // that lists its variants. Types that aren't here, such as heroes, get an empty result.
    constexpr struct {
        ObjectType type;
        GuildFacilityType helper;
        Ints GuildSiegeTownFacilityByLV::*ids;
    } kinds[] = {{ObjectType::Tower, GuildFacilityType::Tower, &GuildSiegeTownFacilityByLV::tower},
                 {ObjectType::Barracks, GuildFacilityType::Barracks, &GuildSiegeTownFacilityByLV::spawner},
                 {ObjectType::Obstacle, GuildFacilityType::Obstacle, &GuildSiegeTownFacilityByLV::obstacle}};
    // The position in this list is the `subType` that decks store. Ids without a row are skipped,
    // which moves the later variants forward.
    std::vector<const GuildSiegeObjectByLV*> rows;
    for (const auto& kind : kinds) {
        if (kind.type != type) continue;
        const auto helpers = Helpers(kind.helper);
        // The first helper that still stands replaces the facility's own level row completely; the
        // two lists of variants aren't joined. If that helper has no level row, there are no
        // variants.
        const GuildSiegeTownFacilityByLV* const level = helpers.empty() ? LevelRow() : helpers[0]->levelRow();
        if (!level) break;
        for (const int id : level->*kind.ids)
            if (const GuildSiegeObjectByLV* const row = Rows<GuildSiegeObjectByLV>()[id]) rows.push_back(row);
    }
    return rows;
}

void GuildSiegeWarDefenceController::InitiateData() {
    // The flag is set in the same step as it is tested, so only the first call after `Init` does
    // the work. `ArrangeInnerCastle` and `ArrangeDeck` can thus both call this in any order.
    if (std::exchange(m_isInitiated, true)) return;
    GuildSiegeWarFlowController& flow = SiegeFlow();
    // The opponent is prepared before his data is looked up by `deckUserId` in the next step;
    // while a deck is edited there is no opponent.
    if (!IsArranging()) flow.PrepareOpponent();
    UserData* owner = UserDataSet::instance().GetUserData(flow.deckUserId);
    if (IsArranging()) owner = &Mine();
    if (IsArranging() && flow.isNpc) {
        // Decks of the computer's soldiers have heroes of their own.
        if (NPCData* const former = OwnAllyData::instance()) UserDataSet::instance().Unregister(*former);
        // Asked for after the former one was unregistered, and not taken from `former`, whose
        // heroes belong to another deck.
        owner = OwnAllyData::instance();
    }
    // Only a weak reference is kept, so the controller doesn't prolong the owner's life. Later
    // uses lock it and must expect none.
    m_owner = owner ? owner->weak_from_this() : std::weak_ptr<UserData>();
    const Deck* const deck = flow.targetDefenceDeck();
    // The check of `owner` matters: `MakeNpcUnits` uses the locked owner without testing it.
    if (flow.isNpc && deck && owner) MakeNpcUnits(*deck);
}
// The computer's soldiers own no heroes: they are made for the deck.
void GuildSiegeWarDefenceController::MakeNpcUnits(const Deck& deck) const {
    const auto owner = m_owner.lock();
    for (const auto& info : deck.units()) {
        const GuildSiegeObjectByLV* const row = Rows<GuildSiegeObjectByLV>()[info->unitDataId];
        const Unit* const unit = row ? Rows<Unit>()[row->targetUnit] : nullptr;
        // A hero whom the owner has already isn't made twice, so two deck entries with the same
        // unit share one hero, with the level and equipment of the first.
        if (!unit || owner->units->HaveUnit(unit->id)) continue;
        const int jobLevel = LevelUtil::GetJobLevelFromUnitLevel(unit->jobType, row->unitLv);
        // `AddUnit` returns the key under which the new hero is found again in the owner's units.
        UserUnit& hero =
            *(*owner->units)[owner->AddUnit(unit->id, std::string(unit->name), jobLevel, row->unitLv)];
        hero.SetTrainStatByLevelMode(TrainingOf(*row));
        // `SetAutoDefenceDeck` passes over heroes without this mark, so the computer's heroes need
        // it to be chosen there.
        hero.persist = true;
        const GuildSiegeNPCEquipSetting* const wears = Rows<GuildSiegeNPCEquipSetting>()[info->equipDataId];
        // A hero without an equipment row stays in the deck, only without treasures.
        if (!wears) continue;
        using enum UserUnit::EquipSlot;
        // One pass for each equipment slot; an item id of 0 leaves the slot empty.
        for (const auto& [slot, itemId, enhancement] :
             {std::tuple(WeaponTreasure, wears->weaponTreasure, wears->weaponLv),
              {ArmorTreasure, wears->armorTreasure, wears->armorLv},
              {KitTreasure, wears->kitTreasure, wears->kitLv}})
            if (itemId != 0)
                hero.SetEquippedTreasure(
                    slot, UserDataUtil::MakeNewEquipable(*owner->items, itemId, 1, enhancement));
    }
}

// ---- The heroes of the deck

std::vector<std::shared_ptr<Deck::DefenceUnitInfo>> GuildSiegeWarDefenceController::Defenders() const {
    // The cast relies on every recorded defender being a `UnitInfo`. `ArrangeUnit` and `Picked`
    // create them so; a plain base object added to `m_picked` would break it.
    std::vector<std::shared_ptr<UnitInfo>> defenders;
    for (const auto& [group, those] : m_picked)
        for (const Defender& defender : those)
            defenders.push_back(std::static_pointer_cast<UnitInfo>(defender));
    return defenders;
}
std::vector<UnitData*> GuildSiegeWarDefenceController::DefendingUnits() const {
    // The unit id alone isn't enough, because other units on the same side can have it too. Only
    // the one whose battle index matches the record belongs to the deck.
    std::vector<UnitData*> units;
    for (UnitData* const unit : TroopMan::instance().GetUnitsBySide(DeckSide()))
        if (const Defender defender = GetPickedDefenseUnit(unit->unitId());
            defender && defender->pos == unit->bfIndex)
            units.push_back(unit);
    return units;
}
std::vector<UnitData*> GuildSiegeWarDefenceController::GetObstacleByObjectType(ObjectType type) const {
    // Joins two sources: obstacles of the deck, by their own type, and units from the script, by
    // the type of the slot that contains their index. A spawned unit whose index is in no slot
    // doesn't appear.
    std::vector<UnitData*> units;
    for (const Obstacle& obstacle : m_obstacles)
        if (obstacle.info.unitType == type && obstacle.unit) units.push_back(obstacle.unit);
    for (const auto& [number, slot] : m_slots)
        for (const int index : slot.bfIndices)
            if (UnitData* const unit = FindSpawned(index); unit && slot.objectType == type)
                units.push_back(unit);
    return units;
}

// Creates the unit from a hero with the orders of his slot. The battle index isn't set here;
// `ArrangeUnit` has to do so, or `DefendingUnits` won't recognise him.
UnitData& GuildSiegeWarDefenceController::BringOnMap(UserUnit& hero, const DefencePlace& place) const {
    if (!IsArranging()) hero.BelongTo(m_owner);  // one of the player's own heroes can have the same serial
    const bool isLeader = hero.id == EventScenario::instance().mapVariable.nOwnLeaderID;
    NewUnit plan = NewUnit::Of(hero);
    plan.unitSide = DeckSide();
    plan.deployPos = place.gridPos;
    plan.direction = place.direction;
    plan.troopsGrade = isLeader ? Zorvik::TroopsGrade::Leader : Zorvik::TroopsGrade::Common;
    plan.group = place.group;
    const Tiles* const tiles = m_tiles.Find(place.slotNumber);
    if (tiles) plan.aiType = tiles->orders.aiType;
    UnitData& unit = MapLoader::instance().InstantiateNewUnit(plan);
    if (tiles) unit.aiOrders.target = {tiles->orders.aiTargetUnitInfo, tiles->orders.aiTargetPos};
    return unit;
}
UnitData* GuildSiegeWarDefenceController::ArrangeUnit(UnitInfo info) {
    // Works on a copy of the deck's entry, as `FindPlace` may fill in place and index. No unit
    // results if the owner lacks the hero, if he is picked already, or if there is no free place.
    const auto hero = GetUserUnitFromID(info.unitId);
    const auto place =
        hero && !IsPicked(info.unitId) ? FindPlace(info, info.pos, ObjectType::Unit) : std::nullopt;
    if (!place) return nullptr;
    // In a battle the player's own heroes can have the same serials.
    UnitData& unit = IsArranging() ? PutOnMap(*hero, *place) : BringOnMap(*hero, *place);
    // Unit and record must carry the same index, since `DefendingUnits` compares them. The entry
    // is moved away in the next step, so `info.pos` is read first.
    unit.bfIndex = info.pos;
    AddDefender(place->group, std::make_shared<UnitInfo>(std::move(info)));
    return &unit;
}

// Creates the unit only and doesn't record it: `ArrangeObstacle`, `Picked` and
// `SetObstacleSubType` put it into `m_obstacles`.
UnitData* GuildSiegeWarDefenceController::BuildObstacle(const ObstacleInfo& info,
                                                        const DefencePlace& place) const {
    const auto rows = GetObjTypeUnitLvDatas(info.unitType);
    if (rows.empty()) return nullptr;
    // A deck may name a variant that this facility doesn't offer: with 3 rows, subtype 5 falls
    // back to row 0. The stored subtype itself isn't corrected.
    const bool isKnown = info.subType >= 0 && info.subType < std::ssize(rows);
    const GuildSiegeObjectByLV& row = *rows[isKnown ? static_cast<std::size_t>(info.subType) : 0];
    const Tiles* const tiles = m_tiles.Find(place.slotNumber);
    // A place without a known slot, as for an obstacle that is still in hand, gets the default
    // orders.
    const DefenceOrders orders = tiles ? tiles->orders : DefenceOrders();
    UnitData& unit = MapLoader::instance().UnitSpawn({.unitId = row.targetUnit,
                                                      .nick = "방어 시설 ",
                                                      .unitSide = DeckSide(),
                                                      .deployPos = place.gridPos,
                                                      .direction = orders.direct,
                                                      .bfIndex = info.pos,
                                                      .group = place.group,
                                                      .aiType = orders.aiType},
                                                     {.level = row.unitLv, .forceAbsoluteLevel = true});
    unit.userUnit().BelongTo(m_owner);
    unit.aiOrders.target = {orders.aiTargetUnitInfo, orders.aiTargetPos};
    Strengthen(unit, row);
    return &unit;
}
UnitData* GuildSiegeWarDefenceController::ArrangeObstacle(ObstacleInfo info) {
    // The place is settled first, because `BuildObstacle` reads the index that `FindPlace` may
    // write into `info`.
    const auto place = FindPlace(info, info.pos, info.unitType);
    UnitData* const unit = place ? BuildObstacle(info, *place) : nullptr;
    if (unit) m_obstacles.push_back({info, unit});
    return unit;
}

// ---- The deck in a battle

// Brings the deck onto the map. In a deck that was arranged for another facility the heroes stand where this
// map's script wants them. Heroes who have fallen in this war are missing, and the others are as weak as the
// last attack has left them.
std::vector<UnitData*> GuildSiegeWarDefenceController::ArrangeDeck(const Deck& deck) {
    // The owner has to be known before `ArrangeUnit` looks up his heroes.
    InitiateData();
    const bool isForHere = deck.facilityId == SiegeFlow().controlFacilityId;
    std::vector<UnitData*> placed;
    for (const auto& stored : deck.units()) {
        UnitInfo info = *stored;
        // The number refers to another map's slots. With -1 for both, `FindPlace` takes a default
        // place and assigns a new index; the stored deck is untouched, since `info` is a copy.
        if (!isForHere) info.arrange = info.pos = -1;
        UnitData* const unit = !IsArranging() && info.isFallen() ? nullptr : ArrangeUnit(info);
        if (!unit) continue;
        placed.push_back(unit);
        using enum EnumData::UnitResType;
        UserUnit& hero = unit->userUnit();
        // Stored hit points can only lower the hero's own: with 700 of his own, a stored 300
        // leaves 300 and a stored 900 leaves 700. The value -1 skips this and he keeps them all.
        if (!IsArranging() && info.hp > 0) hero.res().Set(HP, std::min(info.hp, hero.res()[HP]));
    }
    for (const auto& stored : deck.obstacleList) {
        ObstacleInfo info = *stored;
        if (!isForHere) info.arrange = info.pos = -1;
        if (UnitData* const unit = ArrangeObstacle(info)) placed.push_back(unit);
    }
    // Automatic obstacles are appended behind those from the deck, which are in `placed` already.
    // If the deck brought 2 and 3 are added, only the entries 2 to 4 are reported now, and none
    // twice.
    const std::size_t own = m_obstacles.size();
    if (!isForHere) SetAutoObstacleDeck();
    for (std::size_t i = own; i < m_obstacles.size(); ++i) placed.push_back(m_obstacles[i].unit);
    return placed;
}

void GuildSiegeWarDefenceController::ApplyBattleFieldUnitPassives() const {
    const TroopMan& troops = TroopMan::instance();
    // Found once and used for both rules and commanders. These are only the deck's heroes, so
    // obstacles and soldiers from the script get nothing here; `SpawnOfFacility` gives its
    // soldiers the rules itself.
    const std::vector<UnitData*> defenders = DefendingUnits();
    for (const BattleRule* const rule : Rules()) {
        const auto sides = Util::ForceType2FoceFlags(EnumData::ForceType{rule->ruleTarget});
        // A rule for the own or allied side reaches all units of that side, while one for the
        // enemy reaches only the deck's heroes.
        for (const UnitSide side : {UnitSide::OWN, UnitSide::ALLY})
            if (Util::IsMatchedUnitSide(sides, side)) Apply(*rule, troops.GetUnitsBySide(side));
        if (Util::IsMatchedUnitSide(sides, UnitSide::ENEMY)) Apply(*rule, defenders);
    }
    // Each reinforcing facility that still stands adds its commander's passives, so two of them
    // add both sets. Only heroes whose job type the commander lists as a target receive them.
    for (const GuildSiegeWarFacilityWar* const helper : Helpers(GuildFacilityType::UnitReinforce)) {
        const GuildSiegeTownFacilityByLV* const level = helper->levelRow();
        const GuildSiegeCommander* const commander =
            level ? Rows<GuildSiegeCommander>()[level->commander] : nullptr;
        if (!commander) continue;
        for (const UnitData* const unit : defenders) {
            if (std::ranges::count(commander->target, unit->userUnit().jobType()) == 0) continue;
            for (int i = 0; i < std::min(commander->passiveId.size(), commander->passiveVal.size()); ++i)
                Give(*unit, commander->passiveId[i], static_cast<float>(commander->passiveVal[i]));
        }
    }
}

void GuildSiegeWarDefenceController::SerializeGuildSiegeWarResult(JsonWriter& writer) const {
    // Writes one array under each key, and an empty one when there are no such units, so the
    // reader finds all five keys in every result.
    const auto write = [&](const char* key, const std::vector<UnitData*>& units) {
        writer.Key(key);
        writer.BeginArray();
        for (const UnitData* const unit : units) unit->userUnit().SerializeDefenceInfo(writer);
        writer.EndArray();
    };
    writer.BeginObject();
    write("units", DefendingUnits());
    write("castles", GetObstacleByObjectType(ObjectType::InnerCastle));
    write("barracks", GetObstacleByObjectType(ObjectType::Barracks));
    write("towers", GetObstacleByObjectType(ObjectType::Tower));
    write("obstacles", GetObstacleByObjectType(ObjectType::Obstacle));
    writer.EndObject();
}

std::vector<UnitData*> GuildSiegeWarDefenceController::GetUnitsBySlot(
    const std::vector<UnitData*>& candidates, int slotNumber, int coordIndex) const {
    // The place recorded in the deck decides, not the tile where the unit stands now, so a unit
    // that has moved is still found under its slot.
    const auto isThere = [=](const Deck::IDefenceInfo& info) {
        return info.validArrange() && info.slot() == slotNumber && info.coordIdx() == coordIndex;
    };
    std::vector<UnitData*> units;
    for (const auto& defender : Defenders())
        for (UnitData* const unit : candidates)
            if (isThere(*defender) && unit->unitId() == defender->unitId) units.push_back(unit);
    // Obstacles are matched by the unit itself, whereas the heroes above are matched by unit id.
    for (const Obstacle& obstacle : m_obstacles)
        if (isThere(obstacle.info) && obstacle.unit &&
            std::ranges::count(candidates, obstacle.unit.get()) > 0)
            units.push_back(obstacle.unit);
    return units;
}
std::optional<IntVector2> GuildSiegeWarDefenceController::GetDefenceUnitOriginalPos(
    const UnitData& unit) const {
    // Derived from the deck's record, so it stays the same while the unit moves in battle. Units
    // outside the deck, obstacles among them, have none.
    const Defender defender = GetPickedDefenseUnit(unit.unitId());
    const auto place = defender ? GetPlace(static_cast<const UnitInfo&>(*defender)) : std::nullopt;
    return place ? std::optional(place->gridPos) : std::nullopt;
}

// ---- Units of the facility and its script

UnitData* GuildSiegeWarDefenceController::FindObstacle(int bfIndex) const {
    // Here the battle index is the key; the overload that takes a unit compares the unit itself.
    const auto found =
        std::ranges::find(m_obstacles, bfIndex, [](const Obstacle& obstacle) { return obstacle.info.pos; });
    return found == m_obstacles.end() ? nullptr : found->unit.get();
}
UnitData* GuildSiegeWarDefenceController::FindSpawned(int bfIndex) const {
    const engine::Ref<UnitData>* const unit = m_spawned.Find(bfIndex);
    return unit ? unit->get() : nullptr;
}
UnitData* GuildSiegeWarDefenceController::ArrangeObject(const Spawn& spawn, const DefenceOrders& orders) {
    const Unit* const row = Rows<Unit>()[spawn.unitId];
    // An index holds one spawned unit at a time: while one is known there, a second request gives
    // nothing.
    if (!row || FindSpawned(spawn.bfIndex)) return nullptr;
    // A side of `NUM` stands for the deck's own side, and an empty name for the name in the unit's
    // row.
    UnitData& unit =
        MapLoader::instance().UnitSpawn({.unitId = spawn.unitId,
                                         .nick = spawn.name.empty() ? std::string(row->name) : spawn.name,
                                         .unitSide = spawn.side == UnitSide::NUM ? DeckSide() : spawn.side,
                                         .deployPos = spawn.tile,
                                         .direction = orders.direct,
                                         .bfIndex = spawn.bfIndex,
                                         .aiType = orders.aiType},
                                        {.level = spawn.level, .forceAbsoluteLevel = spawn.isLevelAbsolute});
    unit.userUnit().BelongTo(m_owner);
    unit.aiOrders.target = {orders.aiTargetUnitInfo, orders.aiTargetPos};
    // Recorded so that `FindSpawned` and `GetObstacleByObjectType` can find the unit by its index
    // later.
    m_spawned[spawn.bfIndex] = &unit;
    return &unit;
}
UnitData* GuildSiegeWarDefenceController::ArrangeInnerCastle(int bfIndex, IntVector2 tile,
                                                             const DefenceOrders& orders) {
    // The index must belong to some slot, since `GetObstacleByObjectType` reaches spawned units
    // through the slots only.
    bool isPlanned = false;
    for (const auto& [number, slot] : m_slots) isPlanned |= std::ranges::count(slot.bfIndices, bfIndex) > 0;
    const GuildSiegeTownFacilityByLV* const level = LevelRow();
    const GuildSiegeObjectByLV* const row = level ? Rows<GuildSiegeObjectByLV>()[level->spcObject] : nullptr;
    if (!isPlanned || !row) return nullptr;
    InitiateData();  // sets the deck's owner, to whom all defenders belong
    UnitData* const unit = ArrangeObject({.bfIndex = bfIndex,
                                          .unitId = row->targetUnit,
                                          .level = row->unitLv,
                                          .isLevelAbsolute = false,
                                          .tile = tile},
                                         orders);
    // `ArrangeObject` gives nothing if a unit stands at this index already, so an object isn't
    // strengthened a second time.
    if (unit) Strengthen(*unit, *row);
    return unit;
}
UnitData* GuildSiegeWarDefenceController::SpawnNear(Spawn spawn, const DefenceOrders& orders) {
    const Unit* const row = Rows<Unit>()[spawn.unitId];
    if (!row) return nullptr;
    // The wished tile may not suit the unit's job, so it is replaced by one where such a unit can
    // be set. `spawn` is a copy, and the caller's tile stays as it was.
    spawn.tile = MapCommonFunc::GetSettableGridPosAsJobType(spawn.tile, row->jobType);
    return ArrangeObject(spawn, orders);
}
UnitData* GuildSiegeWarDefenceController::SpawnOfFacility(Spawn spawn, int index, bool isSpecial,
                                                          const DefenceOrders& orders) {
    // Barracks that still stand send soldiers of their own.
    const auto helpers = Helpers(GuildFacilityType::Barracks);
    const GuildSiegeTownFacilityByLV *const own = LevelRow(), *const ofHelper = helpers.empty()
                                                                                    ? nullptr
                                                                                    : helpers[0]->levelRow();
    // The first positive id wins. A special spawn asks the helper's special set, then the
    // facility's own, and last the facility's ordinary one: with 0 and 0 for the special sets and
    // 7 as the ordinary, the result is 7. An ordinary spawn asks the helper's ordinary set, then
    // the facility's own.
    int setId = 0;
    for (const GuildSiegeTownFacilityByLV* const level : {ofHelper, own})
        if (level && isSpecial && setId <= 0) setId = level->spcSpawnerSet;
    for (const GuildSiegeTownFacilityByLV* const level : {isSpecial ? nullptr : ofHelper, own})
        if (level && !level->spawnerSet.empty() && setId <= 0) setId = level->spawnerSet[0];
    const SpawnerSet* const set = Rows<SpawnerSet>()[setId];
    // `index` chooses the soldier within the set. An index past its end gives no row and so no
    // unit.
    const GuildSiegeObjectByLV* const row =
        set && index < set->unitId.size() ? Rows<GuildSiegeObjectByLV>()[set->unitId[index]] : nullptr;
    if (!row) return nullptr;
    spawn.unitId = row->targetUnit;
    spawn.level = row->unitLv;
    spawn.isLevelAbsolute = false;
    // The script's name would belong to another unit; when it is empty, `ArrangeObject` takes the
    // name from the new unit's row.
    spawn.name.clear();
    UnitData* const unit = SpawnNear(std::move(spawn), orders);
    if (!unit) return nullptr;
    Strengthen(*unit, *row);
    // These soldiers come singly, so the facility's rules are applied to each as he appears.
    for (const BattleRule* const rule : Rules()) Apply(*rule, {unit});
    return unit;
}

// ---- Arranging the deck

int GuildSiegeWarDefenceController::battleMap() const {
    // The result is 0 when the facility has no row.
    const auto* const row = Rows<GuildSiegeTownFacility>()[SiegeFlow().controlFacilityId];
    return row ? row->battleMapId : 0;
}
LocalizedText GuildSiegeWarDefenceController::title() const {
    const auto* const row = Rows<GuildSiegeTownFacility>()[SiegeFlow().controlFacilityId];
    const GuildSiegeWarFacilityWar* const facility = Facility();
    // An unknown facility is shown with level 1, and one without a row with an empty name.
    return {"LV {0} {1}", facility ? facility->level() : 1, LocalizedText(row ? row->name : Text()).Build()};
}

// Areas that meet at a corner share a label.
void GuildSiegeWarDefenceController::LabelAreas(int group, std::vector<IntRect> areas) {
    for (std::size_t i = 0; i < areas.size(); ++i) {
        const IntRect area = areas[i];
        IntVector2 corner = area.position();
        const auto joins = [&](const IntRect& other) {
            // Two areas meet if they touch on both axes. Those at (0, 0) and (2, 2), each 2 by 2,
            // do, as 0 + 2 = 2 both ways; at (0, 0) and (2, 0) they share an edge only and keep
            // separate labels.
            const bool meets = (area.x + area.width == other.x || other.x + other.width == area.x) &&
                               (area.y + area.height == other.y || other.y + other.height == area.y);
            if (meets) corner = {std::min(corner.x, other.x), std::min(corner.y, other.y)};
            return meets;
        };
        // Only the areas behind the current one are tested, as earlier ones have their labels.
        // Each that meets it is removed and pulls `corner` towards the top left.
        areas.erase(std::remove_if(areas.begin() + static_cast<std::ptrdiff_t>(i) + 1, areas.end(), joins),
                    areas.end());
        // The label goes one row above the corner: areas at (4, 4) and (2, 2) that meet have the
        // corner (2, 2) and the label at (2, 1).
        m_areaLabels.push_back({group, {corner.x, corner.y - 1}});
    }
}

std::vector<UnitData*> GuildSiegeWarDefenceController::Arrange(const EventScenes& script) {
    // Places and labels are built anew on each call, so they are emptied first to avoid
    // duplicates. The picked heroes and obstacles stay.
    m_places.clear();
    m_areaLabels.clear();
    // Must be read before anything is arranged: `ArrangeInnerCastle` and `ArrangeDeck` set the
    // flag through `InitiateData`.
    const bool isFirst = !m_isInitiated;
    if (isFirst) {
        // The plan is read only once, because `AddSlotCoordInfo` would append the same rectangles
        // again and shift the indices that decks refer to.
        for (const SiegeSlotsCmd* const slots : Enabled<SiegeSlotsCmd>(script))
            for (const GuildSiegeDefenceSlotInfo& slot : slots->slotInfos) AddSlotInfo(slot);
        for (const SiegeTilesCmd* const tiles : Enabled<SiegeTilesCmd>(script)) AddSlotCoordInfo(*tiles);
        for (const SiegeDefaultsCmd* const defaults : Enabled<SiegeDefaultsCmd>(script))
            for (const GuildSiegeDefenceObjInfo& position : defaults->defenceObjects)
                AddDefaultPosInfo(position);
    }
    std::map<int, std::vector<IntRect>> areas;  // of each group
    for (const auto& [number, tiles] : m_tiles) {
        const int group = GetBfGroup(number);
        // Tiles whose slot was never declared have no group, and nothing could be placed on them.
        if (group < 0) continue;
        areas[group].insert(areas[group].end(), tiles.coords.begin(), tiles.coords.end());
        for (int i = 0; i < std::ssize(tiles.coords); ++i)
            AddPlaces(tiles.coords[static_cast<std::size_t>(i)], {.gridPos = {},
                                                                  .group = group,
                                                                  .direction = tiles.orders.direct,
                                                                  .slotNumber = number,
                                                                  .coordIdx = i});
    }
    for (auto& [group, rects] : areas) LabelAreas(group, std::move(rects));
    // Collects only the facility's own objects that were created in this call; the deck's heroes
    // and obstacles aren't among them.
    std::vector<UnitData*> keep;
    for (const SiegeUnitCmd* const object : Enabled<SiegeUnitCmd>(script))
        if (UnitData* const unit = ArrangeInnerCastle(object->bfIndex, object->coord, *object))
            keep.push_back(unit);
    const Deck* const deck = SiegeFlow().targetDefenceDeck();
    // Comes after the plan and the facility's objects, as every place of the deck is resolved
    // against the slots and checked for being free. Later calls leave the arrangement as the
    // player has it.
    if (deck && isFirst) ArrangeDeck(*deck);
    onUpdatePickedUnitIdsCallback.Raise();
    return keep;
}
engine::RoutineOf<bool> GuildSiegeWarDefenceController::Save() {
    return SiegeFlow().RequestSetDefenceUnits();
}

bool GuildSiegeWarDefenceController::IsFitting(const DefencePlace& place) const {
    const GuildSiegeDefenceSlotInfo* const slot = m_slots.Find(place.slotNumber);
    if (!slot || slot->objectType != m_controlObjType) return false;
    // A full slot still fits if nothing is being moved. For a unit in motion the test goes on, as
    // it may hold one of the slot's indices itself.
    if (FreeIndex(place.slotNumber) || !moveUnitData()) return true;
    // A unit that is being moved leaves its old place free.
    const Obstacle* const obstacle = FindObstacle(*moveUnitData());
    const Defender defender = GetPickedDefenseUnit(moveUnitData()->unitId());
    // The index that the moved unit occupies now, or -1 if it isn't in the deck yet. In a full
    // slot it fits only if that index is one of the slot's, that is, if it moves within the slot.
    const int index = obstacle ? obstacle->info.pos : defender ? defender->pos : -1;
    return std::ranges::count(slot->bfIndices, index) > 0;
}
bool GuildSiegeWarDefenceController::IsCurrentControlBfGroup(int group) const {
    for (const auto& [number, slot] : m_slots)
        if (slot.bfGroupIdx == group && slot.objectType == m_controlObjType) return true;
    return false;
}
int GuildSiegeWarDefenceController::CalcServerStoredDepenseGroupPower() const {
    // Uses the deck as it is stored, not the current picks, so the two can be compared while
    // editing. Heroes whom the owner no longer has add nothing.
    int power = 0;
    if (const Deck* const deck = SiegeFlow().targetDefenceDeck())
        for (const auto& stored : deck->unitList)
            if (const auto hero = GetUserUnitFromID(stored->unitId)) power += hero->nonCombatPower();
    return power;
}
int GuildSiegeWarDefenceController::GetPickedDefenseUnitNum(int group) const {
    // Obstacles take up places in a group as heroes do, but the base class knows only the heroes,
    // so they are added here.
    const auto isThere = [&](const Obstacle& obstacle) { return GetBfGroup(obstacle.info.slot()) == group; };
    return BattleFieldDefenceController::GetPickedDefenseUnitNum(group) +
           static_cast<int>(std::ranges::count_if(m_obstacles, isThere));
}
int GuildSiegeWarDefenceController::GetDefUnitMaxNum() const {
    return GuildManager::GetMaxFacilityDefUnitNum(SiegeFlow().controlFacilitySlot);
}

std::vector<std::shared_ptr<UserUnit>> GuildSiegeWarDefenceController::GetUserUnits() const {
    // Without an owner, before `InitiateData` or after he is gone, the list is empty.
    const auto owner = m_owner.lock();
    if (!owner) return {};
    return {owner->units->begin(), owner->units->end()};
}
std::shared_ptr<UserUnit> GuildSiegeWarDefenceController::GetUserUnitFromID(int unitId) const {
    const auto owner = m_owner.lock();
    return owner ? owner->units->GetUserUnitFromID(unitId) : nullptr;
}
bool GuildSiegeWarDefenceController::IsOtherDefenceGroupUnit(int unitId) const {
    // Only members have several decks that compete for a hero. The deck that is being edited is
    // excluded, or its own heroes would be refused.
    const GuildMember* const member = MyGuildData::instance().GetMember(SiegeFlow().targetUserId);
    return !SiegeFlow().isNpc && member && member->siegeWarDefenceDecks &&
           member->siegeWarDefenceDecks->IsDefenceGroup(unitId, SiegeFlow().controlDefenceDeckSlot);
}
bool GuildSiegeWarDefenceController::IsEquipmentWearable(const UserUnit&) const {
    return !SiegeFlow().isNpc && m_controlObjType == ObjectType::Unit;
}
LocalizedText GuildSiegeWarDefenceController::WhyNotPick(int unitId) const {
    // Comes before the general reasons, so the player learns that the hero defends elsewhere. A
    // hero who is picked here already passes on to the base class.
    if (!IsPicked(unitId) && IsOtherDefenceGroupUnit(unitId))
        return "다른 거점의 방어 부대에 사용된 장수는 선택할 수 없습니다.";
    return BattleFieldDefenceController::WhyNotPick(unitId);
}

// The strongest heroes are placed first.
void GuildSiegeWarDefenceController::SetAutoDefenceDeck() {
    std::vector<std::shared_ptr<UserUnit>> best = GetUserUnits();
    // The sort is stable, so heroes of equal power keep the owner's order and the same heroes are
    // chosen each time.
    std::ranges::stable_sort(best, std::greater(), [](const auto& hero) { return hero->combatPower(); });
    for (const auto& hero : best) {
        if (GetRemainedSlotCount() <= 0) break;
        if (!hero->persist || IsPicked(hero->id) || IsOtherDefenceGroupUnit(hero->id)) continue;
        // `InfoOf` names no place, so the next free default one is used. A hero for whom none is
        // found is passed over, and the loop goes on with the next.
        ArrangeUnit(InfoOf(*hero));
    }
    onUpdatePickedUnitIdsCallback.Raise();
}

std::shared_ptr<UserUnit> GuildSiegeWarDefenceController::arrangedUnit() const {
    // While a place is being tried, the unit in hand counts; otherwise it is the obstacle that was
    // clicked last. An arranged unit id of 0 tells that no hero is meant, which
    // `ClickArrangedUnit` ensures for obstacles.
    const UnitData* const obstacle = triedPlace() ? moveUnitData() : arrangedObstacle();
    return arrangedUnitId() == 0 && obstacle ? obstacle->sharedUserUnit()
                                             : BattleFieldDefenceController::arrangedUnit();
}
bool GuildSiegeWarDefenceController::ClickArrangedUnit(const UnitData& unit) {
    // A click counts only when nothing else is going on, so a unit in hand isn't lost by it.
    if (controlMode() != DefenseMode::None) return false;
    const Obstacle* const obstacle = FindObstacle(unit);
    m_controlObjType = obstacle ? obstacle->info.unitType : ObjectType::Unit;
    m_arrangedObstacle = obstacle ? obstacle->unit : nullptr;
    if (!obstacle) return BattleFieldDefenceController::ClickArrangedUnit(unit);
    m_controlSubType = obstacle->info.subType;
    // Clears a hero who was chosen before; with his id still set, `arrangedUnit` would return him
    // instead of the obstacle.
    SetArrangedUnitId(0);
    onControlModeChanged.Raise();
    return true;
}

void GuildSiegeWarDefenceController::OpenUnitList() {
    m_controlObjType = ObjectType::Unit;
    onControlModeChanged.Raise();
}
void GuildSiegeWarDefenceController::ReadyArrangeUnit() {
    m_controlObjType = ObjectType::Unit;
    BattleFieldDefenceController::ReadyArrangeUnit();
}

void GuildSiegeWarDefenceController::Picked(UnitData& unit, const DefencePlace& place) {
    // Taken before the new entry is recorded, since `FreeIndex` counts recorded entries as
    // occupied. It is -1 if the slot has no index left.
    const int index = FreeIndex(place.slotNumber).value_or(-1);
    if (m_controlObjType != ObjectType::Unit) {
        ObstacleInfo info;
        info.unitType = m_controlObjType;
        info.subType = m_controlSubType;
        info.SetArrange(place.slotNumber, place.coordIdx, place.position);
        info.pos = index;
        m_obstacles.push_back({info, &unit});
        // The obstacle is placed, so the next pick is for a hero again unless another obstacle is
        // made ready.
        m_controlObjType = ObjectType::Unit;
    } else {
        UnitInfo info = InfoOf(unit.userUnit());
        info.SetArrange(place.slotNumber, place.coordIdx, place.position);
        info.pos = index;
        AddDefender(place.group, std::make_shared<UnitInfo>(info));
    }
    // Keeps unit and record in step, whichever branch made the record.
    unit.bfIndex = index;
    onUpdatePickedUnitIdsCallback.Raise();
}
void GuildSiegeWarDefenceController::RemovePicked(const UnitData& unit) {
    // Heroes are recorded in the base class, which removes them itself; only obstacles are handled
    // below.
    if (!FindObstacle(unit)) return BattleFieldDefenceController::RemovePicked(unit);
    std::erase_if(m_obstacles, [&](const Obstacle& obstacle) { return obstacle.unit.get() == &unit; });
    onUpdatePickedUnitIdsCallback.Raise();
}

// ---- Obstacles

const GuildSiegeWarDefenceController::Obstacle* GuildSiegeWarDefenceController::FindObstacle(
    const UnitData& unit) const {
    const auto found = std::ranges::find_if(
        m_obstacles, [&](const Obstacle& obstacle) { return obstacle.unit.get() == &unit; });
    return found == m_obstacles.end() ? nullptr : &*found;
}
int GuildSiegeWarDefenceController::GetPickedNum(ObjectType type) const {
    // Heroes and obstacles are kept in different lists, so the type decides which one is counted.
    if (type == ObjectType::Unit) return static_cast<int>(pickedUnitIds().size());
    return static_cast<int>(std::ranges::count_if(
        m_obstacles, [=](const Obstacle& obstacle) { return obstacle.info.unitType == type; }));
}
int GuildSiegeWarDefenceController::GetSubType(const UnitData& obstacle) const {
    const Obstacle* const known = FindObstacle(obstacle);
    return known ? known->info.subType : 0;
}

void GuildSiegeWarDefenceController::ReadyArrangeObstacle(ObjectType type, int subType) {
    if (GetPickedNum(type) >= GetMaxNum(type)) return;
    ObstacleInfo info;
    info.unitType = type;
    info.subType = subType;
    // The tile (1, 1) is only a provisional spot while the unit is in hand. It isn't in
    // `m_obstacles` until `Picked` records it with its real place.
    UnitData* const unit = BuildObstacle(info, {.gridPos = {1, 1}});
    if (!unit) return;
    // Type and variant are set before the unit is taken in hand, because `Picked` reads them when
    // it is put down. If nothing could be built, both keep their former values.
    m_controlObjType = type;
    m_controlSubType = subType;
    TakeInHand(*unit, DefenseMode::ReadyArrange);
}
// Puts another variant of the obstacle in the same place.
void GuildSiegeWarDefenceController::SetObstacleSubType(const UnitData& obstacle, int subType) {
    const auto known =
        std::ranges::find_if(m_obstacles, [&](const Obstacle& each) { return each.unit.get() == &obstacle; });
    if (known == m_obstacles.end() || known->info.subType == subType) return;
    ObstacleInfo info = known->info;
    info.subType = subType;
    // Relies on each recorded obstacle having a place that `GetPlace` can resolve on this map. The
    // copied `info` keeps place and index, so only the variant changes.
    UnitData* const unit = BuildObstacle(info, *GetPlace(info));
    if (!unit) return;
    // The old unit is switched off only once the new one exists, so a failure leaves the obstacle
    // as it was.
    known->unit->SetActive(false);
    *known = {info, unit};
    // The choice moves on to the new unit; otherwise it would still point to the one that was
    // switched off.
    m_arrangedObstacle = unit;
    onUpdatePickedUnitIdsCallback.Raise();
}
void GuildSiegeWarDefenceController::SetAutoObstacleDeck() {
    for (const ObjectType type : {ObjectType::Tower, ObjectType::Barracks, ObjectType::Obstacle})
        for (int i = GetPickedNum(type); i < GetMaxNum(type); ++i) {
            ObstacleInfo info;
            info.unitType = type;
            // The best variant that the facility's level allows is the last one.
            info.subType = std::max(0, static_cast<int>(GetObjTypeUnitLvDatas(type).size()) - 1);
            ArrangeObstacle(info);
        }
    onUpdatePickedUnitIdsCallback.Raise();
}
void GuildSiegeWarDefenceController::UnPickAllObstacles() {
    // The list is emptied before the units are switched off, so the callback below already sees a
    // deck without obstacles.
    for (const Obstacle& obstacle : std::exchange(m_obstacles, {}))
        if (obstacle.unit) obstacle.unit->SetActive(false);
    m_arrangedObstacle = nullptr;
    onUpdatePickedUnitIdsCallback.Raise();
}

void GuildSiegeWarDefenceController::WriteDefenseUnitDecks(RequestArguments& arguments) const {
    json::array units, obstacles;
    int levels = 0;
    for (const auto& info : Defenders()) {
        const auto hero = GetUserUnitFromID(info->unitId);
        // Heroes whom the owner doesn't have are left out of both the list and the average.
        if (!hero) continue;
        json::object unit{{"u", info->unitId}};
        // The computer's heroes are made again from these two row ids when the deck is next used,
        // so they have to travel with it.
        if (SiegeFlow().isNpc) {
            unit["d"] = info->unitDataId;
            unit["e"] = info->equipDataId;
        }
        unit["w"] = info->weaponTreasure;
        unit["a"] = info->armorTreasure;
        unit["k"] = info->kitTreasure;
        unit["r"] = info->arrange;
        unit["p"] = info->pos;
        unit["h"] = -1;
        units.push_back(std::move(unit));
        levels += hero->level();
    }
    for (const Obstacle& obstacle : m_obstacles)
        obstacles.push_back({{"u", ToInt(obstacle.info.unitType)},
                             {"s", obstacle.info.subType},
                             {"r", obstacle.info.arrange},
                             {"p", obstacle.info.pos}});
    // Whole-number division rounds down: levels 50 and 61 give 111 / 2 = 55. A deck without heroes
    // gets 0 and avoids a division by zero; obstacles don't count.
    const int average = units.empty() ? 0 : levels / static_cast<int>(units.size());
    arguments.emplace_back("unit_list", ToJson(units));
    arguments.emplace_back("units_ai", "[]");
    arguments.emplace_back("obstacles", ToJson(obstacles));
    arguments.emplace_back("average_lv", average);
}
