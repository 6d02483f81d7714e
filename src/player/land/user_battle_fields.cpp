/*
 * Holds the battle fields that a player owns and the groups of heroes sent to attack or defend
 * them, read from the server's JSON. Fields work out their production and loot from the time since
 * the owner changed. Automatic defence draws a plan from the game data with PlanDefence, and
 * GetAutoDefenseDeck fills its places with free heroes. Attack groups count only on the GMT day of
 * their last update, while most questions across all defence groups count only fields that the
 * player still holds. The last functions turn states, power and error texts into values for
 * screens.
 */
#include "player/land/user_battle_fields.h"

#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/game_time.h"
#include "data/kinds.h"
#include "data/tables/battle_fields.h"
#include "data/tables/jobs.h"
#include "net/server_time.h"
#include "player/land/user_states.h"
#include "player/my_user_data.h"
#include "player/units/effect_bonus.h"
#include "player/user_data.h"
#include "player/user_options.h"
#include "world/map/world_map_control_flow.h"

PLAYER_PART(UserBattleFields)
PLAYER_PART(UserBattleFieldAttackGroups)
PLAYER_PART(UserBattleFieldDefenseGroups)

using EnumData::BattleFieldRewardType;
using EnumData::BattleFieldUnitType;

// ---- Fields

void UserBattleField::Read(const JsonObject& json) {
    json.Read("srl", Srl);
    json.Read("pd_id", FieldId);
    json.Read("pd_index", Index);
    // A record without an owner sets the id to 0, so an earlier owner doesn't linger.
    OwnerId = json.Get("owner_id", std::uint64_t{0});
    json.Read("owner_change_date", OwnerChangeDate);
    json.Read("search_available_date", SearchAvailableDate);
    json.Read("search_date", searchDate);
    json.Read("safeguard_date", safeguardDate);
    json.Read("battle_count", BattleCount);
}
bool UserBattleField::IsSearching() const {
    // A search lasts six minutes: one begun at 12:00 is over at 12:06 exactly.
    return searchDate + TimeSpan::FromMinutes(6) > ServerTime::Now();
}
bool UserBattleField::IsSafeguard() const { return safeguardDate > ServerTime::Now(); }

UserBattleField::RewardValue UserBattleField::GetRewardValue(int productionValue, bool isLoot) const {
    constexpr int secondsPerHour = 3600;
    const BattleField* const row = Rows<BattleField>()[FieldId];
    if (!row) return {};
    // The division is between whole numbers, so only full hours count towards the limit: a
    // maxOccupation of 9000 seconds counts as 2 hours, and 100 per hour gives at most 200.
    const int maxValue = productionValue * (row->maxOccupation / secondsPerHour);
    const double made = static_cast<double>(static_cast<float>(productionValue) / secondsPerHour) *
                        (ServerTime::Now() - OwnerChangeDate).totalSeconds();
    // With 100 per hour, 90 minutes give 150, and three hours are held to the limit of 200 in the
    // example above. The limit is applied before the cast, so a very long occupation can't
    // overflow the int.
    const int nowValue = static_cast<int>(std::min(made, static_cast<double>(maxValue)));
    // Looting halves the present value and rounds down, so 151 becomes 75; the maximum is returned
    // in full either way.
    return {isLoot ? nowValue / 2 : nowValue, maxValue};
}

int UserBattleField::GetLootBonusValue(BattleFieldRewardType productionType) {
    using enum EnumData::LeaderEffectType;
    constexpr std::array ranges = {ToInt(EnumData::LeaderEffectRange::AllState),
                                   ToInt(EnumData::LeaderEffectRange::TwoZhou)};
    const auto bonus = [&](Util::LeaderEffectTypes types) {
        return Util::GetLeaderEffectValue(Mine(), 0, types, ranges);
    };
    // Food and silver each have an effect of their own besides the two general ones; other rewards
    // gain only from the effect for battle fields.
    switch (productionType) {
        case BattleFieldRewardType::FoodsHourly:
            return bonus({PlunderFoodAdd, PlunderAllAdd, PlunderBattleFieldAdd});
        case BattleFieldRewardType::SilverHourly:
            return bonus({PlunderSilverAdd, PlunderAllAdd, PlunderBattleFieldAdd});
        default:
            return bonus({PlunderBattleFieldAdd});
    }
}

// Gives an array with one object per field, such as [{"fieldId":3,"index":1}], and [] when there
// are none.
std::string UserBattleFields::SerializeToInfo() const {
    JsonWriter writer;
    writer.BeginArray();
    for (const Pointer& field : *this) {
        writer.BeginObject();
        writer.Write("fieldId", field->FieldId);
        writer.Write("index", field->Index);
        writer.EndObject();
    }
    writer.EndArray();
    return writer.text();
}

// ---- Automatic defence

namespace {

using GroupType = BattleFieldNpcGroupType;
using Group = BattleFieldNpcGroup;

// Pointers to the numbered columns of a row, so that PlanDefence can loop over them instead of
// repeating its code for each number.
struct GroupColumns {
    int GroupType::*group;
    int GroupType::*tile;
};
// The position in this array is the group's number: PlanDefence compares it with bfGroup and
// passes it on as the index into the deck. Reordering the entries would mix up the groups.
constexpr std::array<GroupColumns, 6> groupColumns = {{{&GroupType::bfGroup0, &GroupType::bfGroupTile_0},
                                                       {&GroupType::bfGroup1, &GroupType::bfGroupTile_1},
                                                       {&GroupType::bfGroup2, &GroupType::bfGroupTile_2},
                                                       {&GroupType::bfGroup3, &GroupType::bfGroupTile_3},
                                                       {&GroupType::bfGroup4, &GroupType::bfGroupTile_4},
                                                       {&GroupType::bfGroup5, &GroupType::bfGroupTile_5}}};
// The same device for the five places within a group: where a hero stands and what kind of hero is
// wanted.
struct PlaceColumns {
    int Group::*position;
    int Group::*type;
};
constexpr std::array<PlaceColumns, 5> placeColumns = {{{&Group::unitPosition1, &Group::type1},
                                                       {&Group::unitPosition2, &Group::type2},
                                                       {&Group::unitPosition3, &Group::type3},
                                                       {&Group::unitPosition4, &Group::type4},
                                                       {&Group::unitPosition5, &Group::type5}}};

template <class Row>
const Row& AnyOf(const std::vector<const Row*>& rows) {
    // The rows mustn't be empty, as there would be nothing to index; PlanDefence checks both of
    // its lists before it calls this.
    return *rows[static_cast<std::size_t>(RandomGenerater::Next(static_cast<int>(rows.size()), true))];
}

// Says whether a hero's job suits the task. A hero without job data suits every task. Tanker and
// Melee accept the same jobs and differ only in the stat that StatFor compares, while Magical and
// Healer split the magical jobs between them.
bool IsFor(BattleFieldUnitType task, const UserUnit& unit) {
    using enum EnumData::BattleOwnTeamDeckType;
    const JobType* const job = unit.jobDesc();
    if (!job) return true;
    switch (task) {
        case BattleFieldUnitType::Tanker:
        case BattleFieldUnitType::Melee:
            return job->deckType == ToInt(MELEE);
        case BattleFieldUnitType::Projectile:
            return job->deckType == ToInt(PROJECTILE);
        case BattleFieldUnitType::Magical:
            return job->deckType == ToInt(MAGICAL) && !Util::IsHealer(job->id);
        case BattleFieldUnitType::Healer:
            return job->deckType == ToInt(MAGICAL) && Util::IsHealer(job->id);
        default:
            return true;
    }
}
// Breaks ties between heroes who are equal in level and terrain. Tasks without a stat give 0,
// which leaves such ties to the order of the list.
int StatFor(BattleFieldUnitType task, const UserUnit& unit) {
    switch (task) {
        case BattleFieldUnitType::Tanker:
            return unit.cha();
        case BattleFieldUnitType::Melee:
        case BattleFieldUnitType::Projectile:
            return unit.str();
        case BattleFieldUnitType::Magical:
        case BattleFieldUnitType::Healer:
            return unit.wis();
        default:
            return 0;
    }
}

}  // namespace

UserUnits::Pointer UserBattleFields::GetBattleFieltUnitType(const UserUnits::List& units,
                                                            BattleFieldUnitType bfUnitType, int tileId) {
    // Random becomes a real task once, before the filter, so that filtering and ranking below work
    // with the same one.
    if (bfUnitType == BattleFieldUnitType::Random)
        bfUnitType = BattleFieldUnitType{RandomGenerater::Next(1, ToInt(BattleFieldUnitType::MAX), true)};
    UserUnits::List fitting;
    std::ranges::copy_if(units, std::back_inserter(fitting),
                         [&](const auto& unit) { return IsFor(bfUnitType, *unit); });
    // When no hero suits the task, any hero may take it, so a place stays empty only when no units
    // are left at all.
    const UserUnits::List& candidates = fitting.empty() ? units : fitting;
    if (candidates.empty()) return nullptr;
    const auto mode = TheBattle().battleMode();
    const int mapId = ActingFieldId();
    // Level counts first, then a good defence on the tile, then the stat for the task. A level 30
    // hero beats one of level 29 whatever the terrain; among full equals the first in the list
    // wins.
    return *std::ranges::max_element(candidates, {}, [&](const auto& unit) {
        return std::tuple(unit->level(), unit->IsTileJobDefensePositive(mode, mapId, tileId),
                          StatFor(bfUnitType, *unit));
    });
}

// Picks one of the field's plans at random, then one random variant for each group that the plan
// uses, and calls fill for every place before it returns. Two calls for the same field can
// therefore give different plans. False means that the field has no plan, and fill hasn't been
// called.
bool UserBattleFields::PlanDefence(int battleFieldId, const std::function<void(const PlannedPlace&)>& fill) {
    const auto types = Rows<BattleFieldNpcGroupType>().Where(
        [=](const GroupType& row) { return row.battleFieldId == battleFieldId; });
    if (types.empty()) return false;
    const GroupType& type = AnyOf(types);
    for (std::size_t i = 0; i < groupColumns.size(); ++i) {
        const int index = static_cast<int>(i);
        const auto groups = Rows<BattleFieldNpcGroup>().Where(
            [=](const Group& row) { return row.battleFieldId == battleFieldId && row.bfGroup == index; });
        // The group column works only as a switch: 0 leaves the group out, and any other number
        // lets the variants be found by the group's index, not by that number.
        if (type.*groupColumns[i].group == 0 || groups.empty()) continue;
        const Group& group = AnyOf(groups);
        for (const PlaceColumns& place : placeColumns)
            fill({index, group.*place.position, BattleFieldUnitType{group.*place.type},
                  type.*groupColumns[i].tile});
    }
    return true;
}

// Builds a defence for one field from heroes who aren't defending elsewhere. Nothing means that
// the field has no plan; a field with a plan always gives six texts, even when no hero is free.
std::optional<std::array<std::string, 6>> UserBattleFields::GetAutoDefenseDeck(int battleFieldId) {
    const MyUserData& mine = Mine();
    const std::vector<int> defenders = mine.battleFieldDefenseGroups->GetAllDefenseGroupUnitId();
    UserUnits::List free;
    std::ranges::copy_if(*mine.units, std::back_inserter(free), [&](const auto& unit) {
        // Leaves out heroes in the defence of any held field, including this one, so heroes who
        // already stand here aren't offered again.
        return unit->persist && !std::ranges::count(defenders, unit->id);
    });
    std::array<json::array, 6> groups;
    const bool isKnown = PlanDefence(battleFieldId, [&](const PlannedPlace& place) {
        const auto unit = GetBattleFieltUnitType(free, place.task, place.tileId);
        // With no heroes left the place is passed over, so a group can have fewer than five
        // entries.
        if (!unit) return;
        // Takes the hero out of the choice so that nobody is placed twice. Places are filled in
        // order, so earlier groups get the stronger heroes.
        std::erase(free, unit);
        groups[static_cast<std::size_t>(place.group)].push_back(
            json::object{{"p", place.position}, {"u", unit->id}});
    });
    if (!isKnown) return std::nullopt;
    std::array<std::string, 6> deck;
    // Each group becomes a text such as [{"p":1,"u":1001}], where p is the position and u the
    // hero; a group without heroes becomes [].
    std::ranges::transform(groups, deck.begin(), [](const json::array& places) { return ToJson(places); });
    return deck;
}

// ---- Attacks

void UserBattleFieldAttackGroup::Read(const JsonObject& json) {
    json.Read("srl", Srl);
    json.Read("field_id", FieldID);
    // Stored in GMT because IsOfToday compares it with a GMT date. A record without the date keeps
    // the one known before.
    if (json.Find("upd_date")) UpdateDate = Util::GetGMTTime(json.Get("upd_date", DateTime()));
    std::string units = json.Get("units", "");  // looks like "[1001,1002]"
    std::erase_if(units, [](char each) { return each == '[' || each == ']'; });
    // Cleared first, so that a record without units empties the list. The text "[1001,1002]" gives
    // 1001 and 1002, and parts that aren't numbers are dropped.
    Units.clear();
    for (const std::string_view unit : text::SplitFilled(units, ','))
        if (const auto unitId = text::Parse<int>(unit)) Units.push_back(*unitId);
}
bool UserBattleFieldAttackGroup::IsOfToday() const {
    // The day turns at midnight GMT by the server's clock, not by the player's local time. From
    // then on, yesterday's groups no longer count in the three lookups below.
    return UpdateDate >= Util::GetGMTTime(ServerTime::Now()).date();
}

const UserBattleFieldAttackGroups::Pointer& UserBattleFieldAttackGroups::GetAttackGroup(int fieldId) const {
    return First([=](const UserBattleFieldAttackGroup& group) {
        return group.FieldID == fieldId && group.IsOfToday();
    });
}
std::vector<int> UserBattleFieldAttackGroups::GetAllAttackGroupUnitId() const {
    std::vector<int> unitIds;
    for (const Pointer& group : Where(&UserBattleFieldAttackGroup::IsOfToday))
        unitIds.insert(unitIds.end(), group->Units.begin(), group->Units.end());
    return unitIds;
}
// The field that the hero has attacked today, or 0 when there is none.
int UserBattleFieldAttackGroups::GetAttackFieldId(int unitId) const {
    const Pointer& group = First([=](const UserBattleFieldAttackGroup& each) {
        return each.IsOfToday() && std::ranges::count(each.Units, unitId);
    });
    return group ? group->FieldID : 0;
}

// ---- Defences

void BattleFieldDefenseUnit::Read(const JsonObject& json) {
    UnitInfo::Read(json);
    pos = json.Get("p", 0);
}
void BattleFieldDefenseUnit::SetEquipItem(std::uint64_t weaponSrl, std::uint64_t armorSrl,
                                          std::uint64_t kitSrl) {
    weaponTreasure = weaponSrl;
    armorTreasure = armorSrl;
    kitTreasure = kitSrl;
}

namespace {

// The pointer leads into the vector itself, so it is valid only until the list is read again or
// changed.
const BattleFieldDefenseUnit* FindUnit(const std::vector<BattleFieldDefenseUnit>& units, int unitId) {
    const auto found = std::ranges::find(units, unitId, &BattleFieldDefenseUnit::unitId);
    return found == units.end() ? nullptr : &*found;
}
// Groups can remain in the data for fields that the player doesn't hold; this test keeps them out
// of the answers.
bool IsHeld(const UserBattleFieldDefenseGroup& group) {
    return (*Mine().battleFields)[group.FieldID] != nullptr;
}
void AddUnitIds(const UserBattleFieldDefenseGroup& group, std::vector<int>& unitIds) {
    // In a soldier area unitId holds the id of a soldier deck, as GetDefenseSoldierDeckId shows.
    // Adding it would make a deck look like a busy hero.
    if (group.isSoldierArea()) return;
    std::ranges::transform(group.Units, std::back_inserter(unitIds), &BattleFieldDefenseUnit::unitId);
}

}  // namespace

void UserBattleFieldDefenseGroup::Read(const JsonObject& json) {
    json.Read("srl", Srl);
    json.Read("field_id", FieldID);
    json.Read("area_id", AreaID);
    Units.clear();
    if (const json::value units = json.Nested("units"); !units.is_null()) ReadJson(units, Units);
    // Keeps the state as the server sent it, so that later changes to Units can be told apart from
    // it. GetDefenseServerUnit reads this copy, the other lookups read Units.
    ServerUnits = Units;
}
bool UserBattleFieldDefenseGroup::IsDefenseGroup(int unitId) const {
    return FindUnit(Units, unitId) != nullptr;
}
const BattleFieldDefenseUnit* UserBattleFieldDefenseGroup::GetDefenseUnitEquippedItem(
    std::uint64_t itemSrl) const {
    // Serial 0 finds nobody, even if a unit has 0 in one of its slots.
    const auto found = std::ranges::find_if(
        Units, [=](const BattleFieldDefenseUnit& unit) { return itemSrl != 0 && unit.IsEquip(itemSrl); });
    return found == Units.end() ? nullptr : &*found;
}

const UserBattleFieldDefenseGroups::Pointer& UserBattleFieldDefenseGroups::GetDefenseGroupForArea(
    int fieldId, int areaId) const {
    return First([=](const UserBattleFieldDefenseGroup& group) {
        return group.FieldID == fieldId && group.AreaID == areaId;
    });
}
// Adds the power of the defenders in all areas of the field. The heroes are looked up in the given
// userData, which needn't be the current player's, and ids that it doesn't know add nothing.
int UserBattleFieldDefenseGroups::GetDefenseGroupPower(const UserData& userData, int fieldId) const {
    int power = 0;
    for (const Pointer& group : GetDefenseGroupsForField(fieldId))
        for (const BattleFieldDefenseUnit& defender : group->Units)
            if (const auto& unit = userData.units->GetUserUnitFromID(defender.unitId))
                power += unit->nonCombatPower();
    return power;
}

std::vector<int> UserBattleFieldDefenseGroups::GetAllDefenseGroupUnitId() const {
    std::vector<int> unitIds;
    for (const Pointer& group : Where(IsHeld)) AddUnitIds(*group, unitIds);
    return unitIds;
}
// Unlike GetAllDefenseGroupUnitId, this doesn't ask whether the player holds the field.
std::vector<int> UserBattleFieldDefenseGroups::GetDefenseGroupUnitId(int fieldId) const {
    std::vector<int> unitIds;
    for (const Pointer& group : GetDefenseGroupsForField(fieldId)) AddUnitIds(*group, unitIds);
    return unitIds;
}
// The held field that the hero defends, or 0. Passing the field being edited as ignoredFieldId
// asks whether the hero is tied up elsewhere.
int UserBattleFieldDefenseGroups::GetDefenseFieldId(int unitId, int ignoredFieldId) const {
    const Pointer& group = First([=](const UserBattleFieldDefenseGroup& each) {
        return each.FieldID != ignoredFieldId && IsHeld(each) && each.IsDefenseGroup(unitId);
    });
    return group ? group->FieldID : 0;
}
const BattleFieldDefenseUnit* UserBattleFieldDefenseGroups::GetDefenseUnitEquippedItem(
    std::uint64_t itemSrl) const {
    for (const Pointer& group : Where(IsHeld))
        if (const auto* const unit = group->GetDefenseUnitEquippedItem(itemSrl)) return unit;
    return nullptr;
}
const BattleFieldDefenseUnit* UserBattleFieldDefenseGroups::GetDefenseServerUnit(int unitId,
                                                                                 int ignoredFieldId) const {
    // Goes by the state from the server, so heroes moved only in Units are still found at their
    // former place.
    for (const Pointer& group : Where(IsHeld))
        if (const auto* const unit = FindUnit(group->ServerUnits, unitId);
            unit && group->FieldID != ignoredFieldId)
            return unit;
    return nullptr;
}

int UserBattleFieldDefenseGroups::GetDefenseSoldierDeckId(int fieldId) const {
    const Pointer& group = GetDefenseGroupForArea(fieldId, ToInt(EnumData::BattleFieldAreaType::SoldierArea));
    // The deck's id stands in the unitId of the area's single entry; an area that is missing,
    // empty or has several entries gives 0.
    return group && group->Units.size() == 1 ? group->Units[0].unitId : 0;
}
// Counts how often the deck is used across the soldier areas of all held fields, so that callers
// can see how many copies are in use.
int UserBattleFieldDefenseGroups::GetAssignedSoldierDeckCount(int deckId) const {
    std::ptrdiff_t count = 0;
    for (const Pointer& group : Where(IsHeld))
        if (group->isSoldierArea())
            count += std::ranges::count(group->Units, deckId, &BattleFieldDefenseUnit::unitId);
    return static_cast<int>(count);
}

// ---- For screens

bool Util::IsPlayBattleField() {
    return Mine().states->isAllStatesConquered() && UserOptions::instance().battleFiledEnabled;
}
EnumData::BattleFieldMatchingUserPower Util::GetBattleFieldMatchingPower(int groupPower) {
    using enum EnumData::BattleFieldMatchingUserPower;
    // The enumerators' numbers are the limits, and the first is inclusive while the second isn't.
    // If Weak were 100 and Normal 200, a power of 100 would be Weak, 199 Normal and 200 Strong.
    return groupPower <= ToInt(Weak) ? Weak : groupPower < ToInt(Normal) ? Normal : Strong;
}
int Util::GetBattleFieldErrorCode(std::string_view errorType) {
    constexpr int first = 3000, unknown = 3333;
    // The position gives the error number, so "lack money" at index 4 is 3004; entries mustn't be
    // removed or reordered. The comparison is exact, so the spelling counts, and so does the
    // no-break space in the sixth text.
    static constexpr std::string_view errors[] = {"not found battlefield id",
                                                  "add wait user fail",
                                                  "not found wait user",
                                                  "not first wait user",
                                                  "lack money",
                                                  "remove\u00A0error",
                                                  "",  // the error number 3006 isn't used
                                                  "invalid units",
                                                  "alreay owned battlefield",
                                                  "failed to create npc",
                                                  "not owned",
                                                  "search user mismatch",
                                                  "invalid pd id",
                                                  "invalid soldier deck"};
    // A missing text is sorted out before the search and gives 3333, just like a text that isn't
    // in the list.
    const auto error = errorType.empty() ? std::end(errors) : std::ranges::find(errors, errorType);
    return error == std::end(errors) ? unknown : first + static_cast<int>(error - errors);
}
