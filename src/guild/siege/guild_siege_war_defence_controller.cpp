#include "guild/siege/guild_siege_war_defence_controller.h"

#include "battle/field/map_common_func.h"
#include "battle/field/map_loader.h"
#include "battle/rules/sides.h"
#include "battle/units/troop_man.h"
#include "core/scene_data_pipe.h"
#include "data/level_util.h"
#include "data/permanent_data.h"
#include "data/tables/battle_maps.h"
#include "data/tables/guild_siege.h"
#include "data/tables/units.h"
#include "guild/guild_rules.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "player/my_user_data.h"
#include "player/npc_data.h"
#include "player/user_data_set.h"
#include "player/user_data_util.h"
#include "script/event_scenario.h"

using EnumData::GuildFacilityType;
using ObjectType = EnumData::GuildSiegeObjectType;
using Zorvik::UnitSide;

namespace {

const PermanentData& Tables() { return PermanentData::instance(); }
GuildSiegeWarFlowController& Flow() { return GuildSiegeWarFlowController::instance(); }
bool IsArranging() {
    return SceneDataPipe::instance().battleMode() == EnumData::BattleMode::GuildSiegeWarDefenceDeck;
}

// The facility on whose map the deck stands; none when nobody knows it.
const GuildSiegeWarFacilityWar* Facility() {
    GuildSiegeWarFacilityWars* const castle = Flow().targetCastle();
    return castle ? (*castle)[Flow().controlFacilitySlot] : nullptr;
}
// Those around a fortress that still stand help it.
std::vector<const GuildSiegeWarFacilityWar*> Helpers(GuildFacilityType type) {
    std::vector<const GuildSiegeWarFacilityWar*> helpers;
    if (const GuildSiegeWarFacilityWar* const facility = Facility())
        for (const GuildSiegeWarFacilityWar* const sub : facility->subFacilities)
            if (sub && !sub->fall && sub->IsOf(type)) helpers.push_back(sub);
    return helpers;
}
const GuildSiegeTownFacilityByLV* LevelRow() {
    const GuildSiegeWarFacilityWar* const facility = Facility();
    return facility ? facility->levelRow() : nullptr;
}

// ---- What units get

void Give(const UnitData& unit, int passive, float value) {
    UserUnit& hero = unit.userUnit();
    if (auto made = SpActionBase::Create(hero, passive, value, SpActionBase::Origin::Job))
        hero.AddSpAction(std::move(made));
}
void Apply(const BattleRule& rule, const std::vector<UnitData*>& units) {
    for (int i = 0; i < std::min(rule.passiveId.size(), rule.passiveVal.size()); ++i)
        for (const UnitData* const unit : units)
            Give(*unit, rule.passiveId[i], static_cast<float>(rule.passiveVal[i]));
}
std::vector<const BattleRule*> Rules() {
    std::vector<const BattleRule*> rules;
    if (const GuildSiegeTownFacilityByLV* const level = LevelRow())
        for (const int id : level->battleRule)
            if (const BattleRule* const rule = Tables().battleRules[id]) rules.push_back(rule);
    return rules;
}

// An object is as strong as its row says.
void Strengthen(const UnitData& unit, const GuildSiegeObjectByLV& row) {
    UserUnit& hero = unit.userUnit();
    for (const int passive : row.passiveList)
        if (auto made = SpActionBase::CreateFromPassiveList(hero, passive, SpActionBase::Origin::Job))
            hero.AddSpAction(std::move(made));
    hero.SetTrainStatByLevelMode({row.addStr, row.addCha, row.addWis, row.addDex, row.addLuck});
    hero.SetStat(true);
}

}  // namespace

void GuildSiegeWarDefenceController::Init() {
    ClearSlotInfo();
    m_isInitiated = false;
    m_owner = nullptr;
    m_units.clear();
    m_obstacles.clear();
    m_spawned.Clear();
}

UnitSide GuildSiegeWarDefenceController::DeckSide() const {
    if (!IsArranging()) return UnitSide::ENEMY;
    return Flow().isNpc ? UnitSide::ALLY : UnitSide::OWN;
}

// ---- The map's plan

void GuildSiegeWarDefenceController::ClearSlotInfo() {
    m_slots.Clear();
    m_tiles.Clear();
    m_defaults.clear();
}
void GuildSiegeWarDefenceController::AddSlotInfo(const GuildSiegeDefenceSlotInfo& slot) {
    if (!slot.bfIndices.empty()) m_slots.Add(slot.slotNumber, slot);
}
void GuildSiegeWarDefenceController::AddSlotCoordInfo(const EventCmd636& tiles) {
    constexpr std::size_t most = 10;  // those after them have no number in a deck
    if (tiles.coords.empty()) return;
    if (!m_tiles.ContainsKey(tiles.slotNumber)) m_tiles[tiles.slotNumber].orders = tiles;
    std::vector<IntRect>& coords = m_tiles[tiles.slotNumber].coords;
    for (const IntRect& rect : tiles.coords)
        if (coords.size() < most) coords.push_back(rect);
}
int GuildSiegeWarDefenceController::GetBfGroup(int slotNumber) const {
    const GuildSiegeDefenceSlotInfo* const slot = m_slots.Find(slotNumber);
    return slot ? slot->bfGroupIdx : -1;
}
int GuildSiegeWarDefenceController::GetMaxNum(ObjectType type) const {
    int places = 0;
    for (const auto& [number, slot] : m_slots)
        if (slot.objectType == type) places += static_cast<int>(slot.bfIndices.size());
    return places;
}
std::optional<IntVector2> GuildSiegeWarDefenceController::GetTile(const Deck::IDefenceInfo& place) const {
    const Tiles* const tiles = place.validArrange() ? m_tiles.Find(place.slot()) : nullptr;
    if (!tiles || place.coordIdx() >= std::ssize(tiles->coords)) return std::nullopt;
    const IntRect& rect = tiles->coords[static_cast<std::size_t>(place.coordIdx())];
    if (place.coordPos() >= rect.width * rect.height) return std::nullopt;
    return IntVector2(rect.x + place.coordPos() % rect.width, rect.y + place.coordPos() / rect.width);
}

// ---- The facility

std::vector<const GuildSiegeObjectByLV*> GuildSiegeWarDefenceController::GetObjTypeUnitLvDatas(
    ObjectType type) const {
    constexpr struct {
        ObjectType type;
        GuildFacilityType helper;
        Ints GuildSiegeTownFacilityByLV::*ids;
    } kinds[] = {{ObjectType::Tower, GuildFacilityType::Tower, &GuildSiegeTownFacilityByLV::tower},
                 {ObjectType::Barracks, GuildFacilityType::Barracks, &GuildSiegeTownFacilityByLV::spawner},
                 {ObjectType::Obstacle, GuildFacilityType::Obstacle, &GuildSiegeTownFacilityByLV::obstacle}};
    std::vector<const GuildSiegeObjectByLV*> rows;
    for (const auto& kind : kinds) {
        if (kind.type != type) continue;
        const auto helpers = Helpers(kind.helper);
        const GuildSiegeTownFacilityByLV* const level = helpers.empty() ? LevelRow() : helpers[0]->levelRow();
        if (!level) break;
        for (const int id : level->*kind.ids)
            if (const GuildSiegeObjectByLV* const row = Tables().guildSiegeObjectByLVs[id])
                rows.push_back(row);
    }
    return rows;
}

void GuildSiegeWarDefenceController::InitiateData() {
    if (std::exchange(m_isInitiated, true)) return;
    const GuildSiegeWarFlowController& flow = Flow();
    if (!IsArranging())
        m_owner = UserDataSet::instance().GetUserData(flow.deckUserId);
    else if (flow.isNpc)
        m_owner = OwnAllyData::instance();
    else
        m_owner = &MyUserData::instance();
    const Deck* const deck = flow.targetDefenceDeck();
    if (flow.isNpc && deck && m_owner) MakeNpcUnits(*deck);
}
// Nobody's heroes: they are made for the deck.
void GuildSiegeWarDefenceController::MakeNpcUnits(const Deck& deck) const {
    for (const auto& info : deck.units()) {
        const GuildSiegeObjectByLV* const row = Tables().guildSiegeObjectByLVs[info->unitDataId];
        const Unit* const unit = row ? Tables().units[row->targetUnit] : nullptr;
        if (!unit || m_owner->units->HaveUnit(unit->id)) continue;
        const int jobLevel = LevelUtil::GetJobLevelFromUnitLevel(unit->jobType, row->unitLv);
        UserUnit& hero =
            *(*m_owner->units)[m_owner->AddUnit(unit->id, std::string(unit->name), jobLevel, row->unitLv)];
        hero.SetTrainStatByLevelMode({row->addStr, row->addCha, row->addWis, row->addDex, row->addLuck});
        hero.persist = true;
        const GuildSiegeNPCEquipSetting* const wears = Tables().guildSiegeNPCEquipSettings[info->equipDataId];
        if (!wears) continue;
        using enum UserUnit::EquipSlot;
        for (const auto& [slot, itemId, level] :
             {std::tuple(WeaponTreasure, wears->weaponTreasure, wears->weaponLv),
              {ArmorTreasure, wears->armorTreasure, wears->armorLv},
              {KitTreasure, wears->kitTreasure, wears->kitLv}})
            if (itemId != 0)
                hero.SetEquippedTreasure(slot,
                                         UserDataUtil::MakeNewEquipable(*m_owner->items, itemId, level));
    }
}

// ---- The deck

bool GuildSiegeWarDefenceController::IsPicked(int bfIndex) const {
    return std::ranges::any_of(m_units, [=](const UnitInfo& unit) { return unit->pos == bfIndex; }) ||
           std::ranges::any_of(m_obstacles, [=](const Obstacle& each) { return each.info->pos == bfIndex; });
}
// The place that was chosen, or else the first free one for things of the type, which is chosen then.
std::optional<GuildSiegeWarDefenceController::Spot> GuildSiegeWarDefenceController::FindSpot(
    Deck::IDefenceInfo& place, int& bfIndex, ObjectType type) const {
    const auto spot = [this](const Deck::IDefenceInfo& wanted) -> std::optional<Spot> {
        const std::optional<IntVector2> tile = GetTile(wanted);
        if (!tile || TroopMan::instance().FindUnitOnGrid(*tile)) return std::nullopt;
        return Spot{*tile, GetBfGroup(wanted.slot()), m_tiles.Find(wanted.slot())->orders};
    };
    if (place.validArrange()) return spot(place);
    for (const GuildSiegeDefenceObjInfo& position : m_defaults) {
        const GuildSiegeDefenceSlotInfo* const slot = m_slots.Find(position.slotNumber);
        if (!slot || slot->objectType != type) continue;
        const auto free =
            std::ranges::find_if(slot->bfIndices, [this](int index) { return !IsPicked(index); });
        if (free == slot->bfIndices.end()) continue;
        Deck::IDefenceInfo wanted;
        wanted.SetArrange(position.slotNumber, position.coordIdx, position.coordPos);
        if (const auto found = spot(wanted)) {
            place.arrange = wanted.arrange;
            bfIndex = *free;
            return found;
        }
    }
    return std::nullopt;
}

UnitData* GuildSiegeWarDefenceController::ArrangeUnit(const UnitInfo& info) {
    const auto isSame = [&](const UnitInfo& other) { return other->unitId == info->unitId; };
    if (!m_owner || std::ranges::any_of(m_units, isSame) || (!IsArranging() && info->isFallen()))
        return nullptr;
    const auto& hero = m_owner->units->GetUserUnitFromID(info->unitId);
    const auto spot = hero ? FindSpot(*info, info->pos, ObjectType::Unit) : std::nullopt;
    if (!spot) return nullptr;
    const bool isLeader = hero->id == EventScenario::instance().mapVariable.nOwnLeaderID;
    NewUnit plan = NewUnit::Of(*hero);
    plan.unitSide = DeckSide();
    plan.deployPos = spot->tile;
    plan.direction = spot->orders.direct;
    plan.troopsGrade = isLeader ? Zorvik::TroopsGrade::Leader : Zorvik::TroopsGrade::Common;
    plan.bfIndex = info->pos;
    plan.group = spot->group;
    plan.aiType = spot->orders.aiType;
    UnitData& unit = MapLoader::instance().InstantiateNewUnit(plan);
    unit.aiOrders.target = {spot->orders.aiTargetUnitInfo, spot->orders.aiTargetPos};
    m_units.push_back(info);
    return &unit;
}

UnitData* GuildSiegeWarDefenceController::ArrangeObstacle(const ObstacleInfo& info) {
    const auto rows = GetObjTypeUnitLvDatas(info->unitType);
    const auto spot = rows.empty() ? std::nullopt : FindSpot(*info, info->pos, info->unitType);
    if (!spot) return nullptr;
    const bool isKnown = info->subType >= 0 && info->subType < std::ssize(rows);
    const GuildSiegeObjectByLV& row = *rows[isKnown ? static_cast<std::size_t>(info->subType) : 0];
    UnitData& unit = MapLoader::instance().UnitSpawn({.unitId = row.targetUnit,
                                                      .nick = "방어 시설 ",
                                                      .unitSide = DeckSide(),
                                                      .deployPos = spot->tile,
                                                      .direction = spot->orders.direct,
                                                      .bfIndex = info->pos,
                                                      .group = spot->group,
                                                      .aiType = spot->orders.aiType},
                                                     {.level = row.unitLv, .forceAbsoluteLevel = true});
    unit.aiOrders.target = {spot->orders.aiTargetUnitInfo, spot->orders.aiTargetPos};
    Strengthen(unit, row);
    info->arrangeSrl = static_cast<int>(unit.srl());
    m_obstacles.push_back({info, &unit});
    return &unit;
}

std::vector<UnitData*> GuildSiegeWarDefenceController::ArrangePickedUnits() {
    std::vector<UnitData*> placed;
    const Deck* const deck = Flow().targetDefenceDeck();
    if (!deck) return placed;
    for (const UnitInfo& info : deck->units())
        if (UnitData* const unit = ArrangeUnit(info)) {
            placed.push_back(unit);
            using enum EnumData::UnitResType;
            UserUnit& hero = unit->userUnit();
            if (!IsArranging() && info->hp > 0) hero.res().Set(HP, std::min(info->hp, hero.res()[HP]));
        }
    for (const ObstacleInfo& info : deck->obstacleList)
        if (UnitData* const unit = ArrangeObstacle(info)) placed.push_back(unit);
    return placed;
}

int GuildSiegeWarDefenceController::GetPickedNum(ObjectType type) const {
    if (type == ObjectType::Unit) return static_cast<int>(m_units.size());
    return static_cast<int>(std::ranges::count_if(
        m_obstacles, [=](const Obstacle& obstacle) { return obstacle.info->unitType == type; }));
}
void GuildSiegeWarDefenceController::SetAutoObstacleDeck() const {
    Deck* const deck = Flow().targetDefenceDeck();
    if (!deck) return;
    for (const ObjectType type : {ObjectType::Tower, ObjectType::Barracks, ObjectType::Obstacle})
        for (int i = GetPickedNum(type); i < GetMaxNum(type); ++i) {
            deck->obstacleList.push_back(std::make_shared<Deck::DefenceObstacleInfo>());
            deck->obstacleList.back()->unitType = type;
        }
}

void GuildSiegeWarDefenceController::ApplyBattleFieldUnitPassives() const {
    const TroopMan& troops = TroopMan::instance();
    std::vector<UnitData*> defenders;
    for (const UnitInfo& info : m_units)
        for (UnitData* const unit : troops.GetUnitsBySide(DeckSide()))
            if (unit->unitId() == info->unitId && unit->bfIndex == info->pos) defenders.push_back(unit);
    for (const BattleRule* const rule : Rules()) {
        const auto sides = Util::ForceType2FoceFlags(EnumData::ForceType{rule->ruleTarget});
        for (const UnitSide side : {UnitSide::OWN, UnitSide::ALLY})
            if (Util::IsMatchedUnitSide(sides, side)) Apply(*rule, troops.GetUnitsBySide(side));
        if (Util::IsMatchedUnitSide(sides, UnitSide::ENEMY)) Apply(*rule, defenders);
    }
    for (const GuildSiegeWarFacilityWar* const helper : Helpers(GuildFacilityType::UnitReinforce)) {
        const GuildSiegeTownFacilityByLV* const level = helper->levelRow();
        const GuildSiegeCommander* const commander =
            level ? Tables().guildSiegeCommanders[level->commander] : nullptr;
        if (!commander) continue;
        for (const UnitData* const unit : defenders) {
            if (std::ranges::count(commander->target, unit->userUnit().jobType()) == 0) continue;
            for (int i = 0; i < std::min(commander->passiveId.size(), commander->passiveVal.size()); ++i)
                Give(*unit, commander->passiveId[i], static_cast<float>(commander->passiveVal[i]));
        }
    }
}

void GuildSiegeWarDefenceController::WriteDefenseUnitDecks(RequestArguments& arguments) const {
    json::array units, obstacles;
    int levels = 0;
    for (const UnitInfo& info : m_units) {
        const auto& hero = m_owner->units->GetUserUnitFromID(info->unitId);
        if (!hero) continue;
        json::object unit{{"u", info->unitId}};
        if (Flow().isNpc) {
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
        obstacles.push_back({{"u", ToInt(obstacle.info->unitType)},
                             {"s", obstacle.info->subType},
                             {"r", obstacle.info->arrange},
                             {"p", obstacle.info->pos}});
    const int average = units.empty() ? 0 : levels / static_cast<int>(units.size());
    arguments.emplace_back("unit_list", ToJson(units));
    arguments.emplace_back("units_ai", "[]");
    arguments.emplace_back("obstacles", ToJson(obstacles));
    arguments.emplace_back("average_lv", average);
}

UnitData* GuildSiegeWarDefenceController::FindObstacle(int bfIndex) const {
    const auto found =
        std::ranges::find(m_obstacles, bfIndex, [](const Obstacle& obstacle) { return obstacle.info->pos; });
    return found == m_obstacles.end() ? nullptr : static_cast<UnitData*>(found->unit);
}
std::vector<UnitData*> GuildSiegeWarDefenceController::GetObstacleByObjectType(ObjectType type) const {
    std::vector<UnitData*> units;
    for (const Obstacle& obstacle : m_obstacles)
        if (obstacle.info->unitType == type && obstacle.unit) units.push_back(obstacle.unit);
    for (const auto& [index, unit] : m_spawned) {
        const auto isIts = [&](const auto& entry) {
            return entry.second.objectType == type && std::ranges::count(entry.second.bfIndices, index) > 0;
        };
        for (const auto& slot : m_slots)
            if (type == ObjectType::InnerCastle && unit && isIts(slot)) units.push_back(unit);
    }
    return units;
}
std::optional<IntVector2> GuildSiegeWarDefenceController::GetDefenceUnitOriginalPos(
    const UnitData& unit) const {
    for (const UnitInfo& info : m_units)
        if (info->unitId == unit.unitId()) return GetTile(*info);
    return std::nullopt;
}

// ---- What comes besides

UnitData* GuildSiegeWarDefenceController::FindSpawned(int bfIndex) const {
    const engine::Ref<UnitData>* const unit = m_spawned.Find(bfIndex);
    return unit ? static_cast<UnitData*>(*unit) : nullptr;
}
UnitData* GuildSiegeWarDefenceController::ArrangeObject(const Spawn& spawn, const DefenceOrders& orders) {
    const Unit* const row = Tables().units[spawn.unitId];
    if (!row || FindSpawned(spawn.bfIndex)) return nullptr;
    UnitData& unit =
        MapLoader::instance().UnitSpawn({.unitId = spawn.unitId,
                                         .nick = spawn.name.empty() ? std::string(row->name) : spawn.name,
                                         .unitSide = spawn.side == UnitSide::NUM ? DeckSide() : spawn.side,
                                         .deployPos = spawn.tile,
                                         .direction = orders.direct,
                                         .bfIndex = spawn.bfIndex,
                                         .aiType = orders.aiType},
                                        {.level = spawn.level, .forceAbsoluteLevel = true});
    unit.aiOrders.target = {orders.aiTargetUnitInfo, orders.aiTargetPos};
    m_spawned[spawn.bfIndex] = &unit;
    return &unit;
}
UnitData* GuildSiegeWarDefenceController::ArrangeInnerCastle(int bfIndex, IntVector2 tile,
                                                             const DefenceOrders& orders) {
    const auto hasPlace = [=](const auto& slot) {
        return std::ranges::count(slot.second.bfIndices, bfIndex) > 0;
    };
    bool isKnown = false;
    for (const auto& slot : m_slots) isKnown |= hasPlace(slot);
    const GuildSiegeTownFacilityByLV* const level = LevelRow();
    const GuildSiegeObjectByLV* const row =
        level ? Tables().guildSiegeObjectByLVs[level->spcObject] : nullptr;
    if (!isKnown || !row) return nullptr;
    UnitData* const unit = ArrangeObject(
        {.bfIndex = bfIndex, .unitId = row->targetUnit, .level = row->unitLv, .tile = tile}, orders);
    if (unit) Strengthen(*unit, *row);
    return unit;
}
UnitData* GuildSiegeWarDefenceController::SpawnNear(Spawn spawn, const DefenceOrders& orders) {
    const Unit* const row = Tables().units[spawn.unitId];
    if (!row) return nullptr;
    spawn.tile = MapCommonFunc::GetSettableGridPosAsJobType(spawn.tile, row->jobType);
    return ArrangeObject(spawn, orders);
}
UnitData* GuildSiegeWarDefenceController::SpawnOfFacility(Spawn spawn, int index, bool isSpecial,
                                                          const DefenceOrders& orders) {
    // Barracks that still stand send their own.
    const auto helpers = Helpers(GuildFacilityType::Barracks);
    const auto setOf = [&](const GuildSiegeTownFacilityByLV* level) {
        if (!level) return 0;
        const int ordinary = level->spawnerSet.empty() ? 0 : level->spawnerSet[0];
        return isSpecial && level->spcSpawnerSet > 0 ? level->spcSpawnerSet : ordinary;
    };
    const int ofHelper = helpers.empty() ? 0 : setOf(helpers[0]->levelRow());
    const SpawnerSet* const set = Tables().spawnerSets[ofHelper > 0 ? ofHelper : setOf(LevelRow())];
    const GuildSiegeObjectByLV* const row =
        set && index < set->unitId.size() ? Tables().guildSiegeObjectByLVs[set->unitId[index]] : nullptr;
    if (!row) return nullptr;
    spawn.unitId = row->targetUnit;
    spawn.level = row->unitLv;
    spawn.name.clear();
    UnitData* const unit = SpawnNear(std::move(spawn), orders);
    if (!unit) return nullptr;
    Strengthen(*unit, *row);
    for (const BattleRule* const rule : Rules()) Apply(*rule, {unit});
    return unit;
}
