// Whom the player sends into battle, and where they begin.

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/enums/world.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "core/tutorial_util.h"
#include "data/march_price.h"
#include "data/tables/competitions.h"
#include "data/tables/passives.h"
#include "data/tables/story.h"
#include "data/tables/units.h"
#include "heroes/energy_recovery.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/goods/user_runes.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/competition/competition_manager.h"
#include "script/event_scenario.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

// ---- Places

std::optional<int> SceneDataPipe::GetSquadIndex(int bfIndex) const {
    // Squads are told one higher than the groupNo of their places: groupNo 0 is squad 1. The
    // result is empty if the battle has no such place.
    const auto slot = spawnInfos.find(bfIndex);
    return slot == spawnInfos.end() ? std::nullopt : std::optional(slot->second.groupNo + 1);
}
std::optional<int> SceneDataPipe::GetSquadOfUnit(std::uint64_t srl) const {
    // A pick whose place isn't among the current spawnInfos belongs to no squad, and the search
    // goes on.
    for (const auto& [place, pick] : pickedUnitSrls)
        if (pick.srl == srl && spawnInfos.contains(place)) return GetSquadIndex(place);
    return std::nullopt;
}
int SceneDataPipe::GetNumSquads() const {
    // The set counts each group once: places with the groups 0, 0 and 1 make two squads.
    std::set<int> squads;
    for (const auto& [place, slot] : spawnInfos) squads.insert(slot.groupNo);
    return static_cast<int>(squads.size());
}
// Expects the number as GetSquadIndex tells it, not the bare groupNo.
int SceneDataPipe::GetNumSlotInSquad(int squad) const {
    return static_cast<int>(std::ranges::count_if(
        spawnInfos, [=](const auto& slot) { return slot.second.groupNo + 1 == squad; }));
}
// Goes through the places in the order of spawnInfos and returns the first without a pick. The
// places must have been made before; without them the deck counts as full.
std::optional<int> SceneDataPipe::GetEmptySlot() const {
    for (const auto& [place, slot] : spawnInfos)
        if (!pickedUnitSrls.ContainsKey(place)) return place;
    return std::nullopt;
}

// ---- Picks

void SceneDataPipe::PickUnit(std::uint64_t srl, int unitID, bool forceOrManual, int bfIndex, int order) {
    // A negative place means that any free one will do. Then a hero who is already picked, or a
    // full deck, makes the call do nothing. With a given place neither is checked, and the caller
    // has to see to it that the hero doesn't stand elsewhere.
    if (bfIndex < 0) {
        const std::optional<int> place = IsPicked(srl) ? std::nullopt : GetEmptySlot();
        if (!place) return;
        bfIndex = *place;
    }
    // Whoever held the place gives way, since a place has one pick.
    pickedUnitSrls.Remove(bfIndex);
    pickedUnitSrls.Add(bfIndex, {srl, unitID, forceOrManual, order});
}
void SceneDataPipe::UnpickUnit(std::uint64_t srl) {
    if (const std::optional<int> place = GetBFIndex(srl)) pickedUnitSrls.Remove(*place);
}
// Picks are keyed by place, so finding a hero takes a search through them.
std::optional<int> SceneDataPipe::GetBFIndex(std::uint64_t unitSrl) const {
    for (const auto& [place, pick] : pickedUnitSrls)
        if (pick.srl == unitSrl) return place;
    return std::nullopt;
}
std::optional<int> SceneDataPipe::GetPickedUnitID(int bfIndex) const {
    const UnitPickInfo* const pick = pickedUnitSrls.Find(bfIndex);
    return pick ? std::optional(pick->unitID) : std::nullopt;
}
std::optional<std::uint64_t> SceneDataPipe::GetPickedUnitSrl(int bfIndex) const {
    const UnitPickInfo* const pick = pickedUnitSrls.Find(bfIndex);
    return pick ? std::optional(pick->srl) : std::nullopt;
}
std::optional<std::uint64_t> SceneDataPipe::GetSurvivalUnitSrl(int bfIndex) const {
    // Steps down from the given place past heroes who are dead or unknown, and returns the first
    // who is alive. An unoccupied place ends the search with an empty result. If the heroes at 3
    // and 2 are dead and the one at 1 lives, a start at 3 gives the hero at 1; if nobody was
    // picked for 2, it gives nothing.
    for (; bfIndex >= 0; --bfIndex) {
        const auto srl = GetPickedUnitSrl(bfIndex);
        const auto& unit = (*Mine().units)[srl.value_or(0)];
        if (!srl || (unit && unit->isAlive())) return srl;
    }
    return std::nullopt;
}
int SceneDataPipe::GetAlivePickedUnitCount() const {
    int count = 0;
    for (const auto& [place, pick] : pickedUnitSrls) {
        const auto& unit = Mine().units->GetUserUnitFromID(pick.unitID);
        // A pick whose hero the player doesn't have counts as not alive.
        count += unit && unit->isAlive();
    }
    return count;
}

int SceneDataPipe::GetMaxUnit() const {
    if (isGuildWarMode()) return ClientConst::GuildWarMaxUnitCount;
    return static_cast<int>(spawnInfos.size());
}
// How many heroes fight, which can differ from the number of places in the modes that set their
// own count. An annihilation war whose row isn't found gives 0.
int SceneDataPipe::GetBattleUnitCount() const {
    if (isMultiplayMode()) return Competition().battleUnitCount();
    const AnnihilationWar* const war = Rows<AnnihilationWar>()[WarOfAnnihilation().selectedAnnihilationWarId];
    if (isAnnihilationWarMode()) return war ? war->unitCount : 0;
    return static_cast<int>(spawnInfos.size());
}

// ---- The picked heroes

UserUnit* SceneDataPipe::GetUserUnit(std::uint64_t srl) const {
    if (!isArenaMode()) return (*Mine().units)[srl].get();
    const std::uint64_t standIn = Mine().userArenaUnits->Srl2UnitSrl(srl);
    return (*ArenaOwnData::instance().units)[standIn].get();
}
// Leaves out picks without a hero, so the result can be shorter than pickedUnitSrls and its
// positions aren't places.
std::vector<UserUnit*> SceneDataPipe::GetPickedUserUnits() const {
    std::vector<UserUnit*> units;
    for (const auto& [place, pick] : pickedUnitSrls)
        if (UserUnit* const unit = GetUserUnit(pick.srl)) units.push_back(unit);
    return units;
}
template <class Number>
static int Sum(const std::vector<UserUnit*>& units, const Number& number) {
    // std::invoke lets the callers pass a member of UserUnit by its address.
    int sum = 0;
    for (const UserUnit* const unit : units) sum += std::invoke(number, unit);
    return sum;
}
int SceneDataPipe::GetPickedUnitCosts() const {
    return Sum(GetPickedUserUnits(), &UserUnit::unitConsumptionCost);
}
int SceneDataPipe::GetPickedUnitAverageLvel() const {
    const int picks = static_cast<int>(pickedUnitSrls.size());
    // Nothing picked gives 0 instead of a division by zero. The average is rounded down: levels 10
    // and 15 give 12.
    return picks == 0 ? 0 : Sum(GetPickedUserUnits(), &UserUnit::level) / picks;
}
int SceneDataPipe::GetPickedUnitCombatPower() const {
    return Sum(GetPickedUserUnits(), &UserUnit::nonCombatPower);
}
bool SceneDataPipe::CheckAllPickedUnitEquipmentAvailable() const {
    using enum UserUnit::EquipSlot;
    // One difference in one of the three slots is enough for false. Without picks the answer is
    // true.
    return std::ranges::all_of(GetPickedUserUnits(), [](const UserUnit* unit) {
        return unit->weaponTre() == unit->EquippedTreasureSrl(WeaponTreasure) &&
               unit->armorTre() == unit->EquippedTreasureSrl(ArmorTreasure) &&
               unit->kitTre() == unit->EquippedTreasureSrl(KitTreasure);
    });
}

// ---- The picks, as requests tell them

template <class Member>
static std::string ListOf(const Dictionary<int, SceneDataPipe::UnitPickInfo>& picks, Member member) {
    // Both lists follow the order of the picks, so the entries at the same position of the serials
    // and of the ids belong to the same hero.
    JsonWriter writer;
    writer.BeginArray();
    for (const auto& [place, pick] : picks) writer.Write(pick.*member);
    writer.EndArray();
    return writer.text();
}
std::string SceneDataPipe::GetPickedUnitSrlsString() const {
    return ListOf(pickedUnitSrls, &UnitPickInfo::srl);
}
std::string SceneDataPipe::GetPickedUnitIdsString() const {
    return ListOf(pickedUnitSrls, &UnitPickInfo::unitID);
}

// Adds to the object that the caller has begun and will end. Items, rune set and training are
// written only if there are some, so a reader must expect their keys to be absent; the passives
// are written even when empty.
static void WriteStatistics(JsonWriter& writer, const UserUnit& unit) {
    const auto treasure = [&](std::string_view key, const UserUnit::ItemPointer& item) {
        if (item) writer.Write(key, item->id);
    };
    treasure("weapon", unit.weaponTreItem());
    treasure("armor", unit.armorTreItem());
    treasure("kit", unit.kitTreItem());
    std::vector<int> passives;
    // Places without a known passive are skipped and the rest move up: with passives at 0 and 2
    // the list has two entries, and doesn't tell which place they come from.
    for (const int place : {0, 1, 2})
        if (const int id = unit.GetUnitPassive(place); Rows<PassiveList>()[id]) passives.push_back(id);
    writer.Write("passives", passives);
    if (const UserRuneSlot* const runes = unit.runeSlot())
        if (runes->runeSetId() != 0) writer.Write("runeSet", runes->runeSetId());
    const GeneralStat& trained = unit.trainStat();
    // The five values have no names in the request, so their order is part of its format.
    if (trained.sum() >= 1)
        writer.Write("trainStat",
                     std::array{trained.str, trained.wis, trained.cha, trained.dex, trained.luck});
}
std::string SceneDataPipe::GetPickedUnitCombatPowerData(bool includeStatisticsData) const {
    JsonWriter writer;
    writer.BeginArray();
    for (const UserUnit* const unit : GetPickedUserUnits()) {
        writer.BeginObject();
        writer.Write("srl", unit->srl);
        writer.Write("id", unit->id);
        // This is combatPower, whereas GetPickedUnitCombatPower sums nonCombatPower, so the two
        // needn't agree.
        writer.Write("combatPower", unit->combatPower());
        if (includeStatisticsData) WriteStatistics(writer, *unit);
        writer.EndObject();
    }
    writer.EndArray();
    return writer.text();
}

// ---- The price of sending the heroes

int SceneDataPipe::GetNeedAttackFood(bool restart) {
    // Reset first, so that the exception below doesn't leave the price of an earlier call.
    paidNeedAttackFood = 0;
    using enum BattleMode;
    // Decks that are only set up for defence, and no mode at all, have no march to pay for. Asking
    // for their price is an error of the caller.
    if (IsInMode({BattleFieldDefenseDeck, GuildSiegeWarDefenceDeck, None}))
        throw std::runtime_error("Invalid battleMode : " + EnumName(mode));
    March march{.mode = mode,
                .scenarioId = scenarioId,
                .modeLevel = scenarioModeLevel,
                .ridePercent = RideOfThousand().currentInfo.deckCostMultiplier,
                .instances = isInstanceExpeditionMode() ? Mine().instances->GetEnableExpeditionCount() : 0,
                .isRestart = restart};
    for (const auto& [place, pick] : pickedUnitSrls)
        if (const auto& unit = (*Mine().units)[pick.srl])
            march.heroes.push_back({unit->level(), unit->unitConsumptionCost()});
    // Remembers the price before the leaders' bonus, while the caller gets the reduced one. With a
    // price of 200 and a bonus of 15, 200 is kept here and 85 percent of it, 170, is returned.
    // Expeditions return the full price.
    paidNeedAttackFood = march.food();
    if (isInstanceExpeditionMode()) return paidNeedAttackFood;
    const int bonus = Mine().GetFoodCostBonus(std::array{ToInt(EnumData::LeaderEffectRange::BattleCost)});
    return Util::Percent(paidNeedAttackFood, 100 - bonus);
}

// Collects the picked heroes who are too tired, and one price for them all. Heroes with enough
// energy cost nothing, even if they aren't at their maximum.
SceneDataPipe::EnergyCost SceneDataPipe::GetNeedEnergyUnitSrlsForCostOnPickedUnits() const {
    EnergyCost cost;
    int missing = 0;
    for (const auto& [place, pick] : pickedUnitSrls) {
        const auto& unit = Mine().units->GetUserUnitFromID(pick.unitID);
        if (!unit || unit->isEnoughEnergy()) continue;
        cost.units.push_back(unit->srl);
        // Counts up to the maximum, not just to what the battle needs. Two tired heroes with 30
        // and 60 of 100 miss 70 and 40, so the price is that of 110.
        missing += unit->maxEnergy() - unit->energy();
    }
    cost.gold = EnergyRecovery::PriceOf(missing);
    return cost;
}

// ---- Heroes whom a story forces into the battle

void SceneDataPipe::AddPickUnitByScenarioEvent(int unitId) {
    // Keeps each hero once, in the order in which the story named them;
    // SetForcePickUnitOnEntryDeck gives out the places in that order.
    if (std::ranges::count(pickedByScenarioEventUnits, unitId) == 0)
        pickedByScenarioEventUnits.push_back(unitId);
}
void SceneDataPipe::AddDeadUnitList(int unitId) {
    if (!CheckDeadUnit(unitId)) deadUnits.push_back(unitId);
}
bool SceneDataPipe::IsForcePickByScenario(int unitId) const {
    // The list can also be filled in other modes: PickInitialUnits places heroes from it for a
    // siege or an instance. There they are only a suggestion, and this answers false unless a
    // tutorial is running.
    const bool hasSay = isScenarioMode() || isRelationMode() || Util::IsTutorialMode();
    return hasSay && std::ranges::count(pickedByScenarioEventUnits, unitId) > 0;
}
bool SceneDataPipe::IsBannedByScenario(int unitId) const {
    // Not the same modes as for forced picks: the world boss can ban heroes, a relation can't.
    const bool hasSay = isScenarioMode() || isWorldBossMode() || Util::IsTutorialMode();
    return hasSay && std::ranges::count(bannedByScenarioEventUnits, unitId) > 0;
}
std::vector<int> SceneDataPipe::GetAbsentUnits() const {
    // Works on a copy, since the list itself is still needed for the picks.
    std::vector<int> absent = pickedByScenarioEventUnits;
    std::erase_if(absent, [](int unitId) { return Mine().units->HaveUnit(unitId); });
    return absent;
}
std::string SceneDataPipe::GetAbsentUnitNames() const {
    std::string names;
    for (const int unitId : GetAbsentUnits())
        if (const Unit* const row = Rows<Unit>()[unitId])
            names += (names.empty() ? "" : ", ") + Localization::Get(row->name);
    return names;
}
// Returns the unit id of the first forced hero who is too tired, or 0 if there is none. Heroes
// whom the player doesn't have are passed over; GetAbsentUnits tells those.
int SceneDataPipe::CheckUnitEnergyCost() const {
    for (const int unitId : pickedByScenarioEventUnits)
        if (const auto& unit = Mine().units->GetUserUnitFromID(unitId); unit && !unit->isEnoughEnergy())
            return unitId;
    return 0;
}
std::vector<UserUnit*> SceneDataPipe::GetShowedUnitsOnDeck() const {
    std::vector<UserUnit*> units;
    for (const auto& unit : *Mine().units)
        if (unit->persist && std::ranges::count(bannedByScenarioEventUnits, unit->id) == 0)
            units.push_back(unit.get());
    return units;
}

static int ControlledTown() { return ActingTownId(); }
static int MayorOfControlledTown() {
    const auto& town = (*Mine().towns)[ControlledTown()];
    // 0 stands for an unknown town.
    return town ? town->mayorUnitId : 0;
}
bool SceneDataPipe::IsDefenseTownMayor(int unitId) const {
    return isDefenseDeckMode() && unitId == MayorOfControlledTown();
}
// True for the mayor of any town but the acting one, who can't leave that post for this deck.
bool SceneDataPipe::IsBannedByMayor(const UserUnit& unit) const {
    const auto& town = Mine().towns->GetTownWithMayorUnit(unit.id);
    return isDefenseDeckMode() && town && town->id != ControlledTown();
}
bool SceneDataPipe::IsDefenseUnit(const UserUnit& unit) const {
    const auto& defender = (*Mine().defenseDecks)[unit.id];
    return isDefenseDeckMode() && defender && defender->townID != ControlledTown();
}

// Adds to the picks without clearing them, and needs the places of the battle to be made already,
// because heroes without a fixed place take an empty one. Modes without a case begin with no picks
// from here.
void SceneDataPipe::PickInitialUnits(bool includeDefendingUnits, bool includeForcePickUnits) {
    switch (mode) {
        case BattleMode::Scenario:
        case BattleMode::Tutorial:
        case BattleMode::Relation:
            SetForcePickUnitOnEntryDeck();
            break;
        case BattleMode::Siege:
        case BattleMode::Instance:
            if (includeForcePickUnits) SetForcePickUnitFromBattleScript();
            break;
        case BattleMode::DefenseDeck:
            if (includeDefendingUnits)
                for (const auto& unit : Mine().defenseDecks->GetUnitsIn(ControlledTown()))
                    if (unit->BFIndex != -1) PickUnit(unit->unitSrl(), unit->unitID, true, unit->BFIndex);
            // The mayor defends the town in any case. One who has no place yet takes a free one, or the last.
            if (const std::uint64_t mayor = Mine().units->GetSrlFromID(MayorOfControlledTown())) {
                // Finds the highest place taken. If the deck is full without the mayor, that hero
                // has to go: with places 0 to 4 taken, 4 is freed and the mayor gets it. Without
                // this PickUnit would find no place and the town would be left without its mayor.
                int last = -1;
                for (const auto& [place, pick] : pickedUnitSrls) last = std::max(last, place);
                if (!IsPicked(mayor) && !GetEmptySlot()) pickedUnitSrls.Remove(last);
                PickUnit(mayor, MayorOfControlledTown(), true);
            }
            break;
        default:
            break;
    }
}
void SceneDataPipe::SetForcePickUnitOnEntryDeck() {
    // Heroes whom the player doesn't have yield no serial and are skipped. The -1 lets PickUnit
    // choose the place, so when there are more heroes than free places, the later ones are dropped
    // silently.
    for (const int unitId : pickedByScenarioEventUnits)
        if (const std::uint64_t srl = Mine().units->GetSrlFromID(unitId)) PickUnit(srl, unitId, false, -1, 0);
}
void SceneDataPipe::SetForcePickUnitFromBattleScript() {
    // These starting values matter, because GetScriptData leaves them as they are when it finds no
    // row.
    int mapId = 0;
    std::string script, place;
    GetScriptData(mapId, script, place);
    // The story that leads to the battle says who comes along.
    if (!script.empty() && LoadedSceneCheckUtil::isScenarioMap())
        EventScenario::ExtractForcedAndBannedUnit(EventScenario::instance().scenes());
    else
        EventScenario::ExtractForcedAndBannedUnit(mapId);
    // Has to follow the extraction, since it reads the list of forced heroes.
    SetForcePickUnitOnEntryDeck();
}
