// Fills the deck of the coming battle with the player's best heroes, as far as its mode lets them in.

#include <ranges>

#include "battle/deck/deck_rules.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/jobs.h"
#include "data/tables/story.h"
#include "data/tables/thousand_battles.h"
#include "guild/guild_manager.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "modes/raids/raid_manager.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "player/contests/arena_own_data.h"
#include "player/land/user_battle_fields.h"
#include "player/my_user_data.h"
#include "player/units/compare_func.h"
#include "player/units/unit_picks.h"
#include "player/units/unit_sorting.h"
#include "player/units/user_units.h"
#include "pvp/competition/competition_manager.h"

using EnumData::BattleMode;
using Units = std::vector<UserUnit*>;

static bool IsOneOf(BattleMode mode, std::initializer_list<BattleMode> modes) {
    return std::ranges::find(modes, mode) != modes.end();
}

// Each mode with its own list replaces the whole list, so the order of the checks decides: a later
// mode wins over the heroes left in a match, and those win over all heroes. The filter for weak
// heroes comes last and so applies to whichever list is left. The result holds plain pointers,
// which don't keep the heroes alive.
Units SceneDataPipe::GetUnits() const {
    const UserUnits& mine = *Mine().units;
    UserUnits::List units(mine.begin(), mine.end());
    if (const auto left = DeckRules::GetUnitsLeftInMatch()) {
        units.clear();
        for (const int unitId : *left)
            if (const auto& hero = mine.GetUserUnitFromID(unitId)) units.push_back(hero);
    }
    if (isArenaMode()) units = ArenaOwnData::instance().GetUserUnits();
    const GuildMember* const member = GuildManager::myInfo();
    // The stored attack deck counts only for a march in the attack sequence; in any other case the
    // list stays as it was.
    if (isGuildSiegeWarMode() && deckIsFor == For::march && member && member->siegeWarAttackDeck &&
        SiegeWar().isAttackSequence())
        units = member->siegeWarAttackDeck->GetUserUnits();
    if (isRelationMode()) units = mine.GetRelationModeWhiteList(relationId);
    if (isScenarioMode()) {
        const Scenario* const row = Rows<Scenario>()[scenarioId];
        units = mine.GetScenarioModeWhteList(row ? row->StorybookId : 0);
    }
    const ThousandBattle* const stage = isThousandBattleMode() ? RideOfThousand().currentStage() : nullptr;
    Units allowed;
    for (const auto& unit : units) {
        const bool isTooWeak =
            (stage && unit->jobLevel() < stage->needUpgrade) ||
            (isInstanceExpeditionMode() && unit->level() < ClientConst::InstanceExpeditionLimitLevel);
        if (!isTooWeak) allowed.push_back(unit.get());
    }
    return allowed;
}

// Tells whether a hero is already bound elsewhere within the same mode. Battlefields count attack
// and defence groups alike, raids look at type, use and difficulty together, and modes that aren't
// listed here bind nobody.
bool SceneDataPipe::IsUsedInMode(const UserUnit& unit) const {
    const MyUserData& mine = Mine();
    switch (mode) {
        case BattleMode::BattleField:
        case BattleMode::BattleFieldDefenseDeck:
            return mine.battleFieldAttackGroups->IsAttackGroup(unit.id) ||
                   mine.battleFieldDefenseGroups->IsDefenseGroup(unit.id, 0);
        case BattleMode::ThousandBattle:
            return RideOfThousand().IsUsedUnit(unit.srl);
        case BattleMode::Raid:
            return RaidManager::IsUsedUnit(raidSelectInfo.RaidType, raidSelectInfo.UseType,
                                           raidSelectInfo.Difficulty, unit);
        case BattleMode::GuildWar:
            return std::ranges::count(unitsInOtherBarracks, unit.id) > 0;
        default:
            return false;
    }
}

Units SceneDataPipe::GetAutoAssignCandidates() const {
    using enum BattleMode;
    // Energy matters only outside of multiplayer and the four listed modes; there a tired hero
    // stays a candidate.
    const bool isTiring = !isMultiplayMode() && !IsOneOf(mode, {Tutorial, ThousandBattle, Raid, WorldBoss});
    Units units = GetUnits();
    std::erase_if(units, [&](const UserUnit* unit) {
        return !unit->persist || IsPicked(Util::GetPickSrl(*unit)) || IsUsedInMode(*unit) ||
               IsBannedByScenario(unit->id) || IsBannedByMayor(*unit) || IsDefenseUnit(*unit) ||
               (isTiring && !unit->isEnoughEnergy()) || (isScenarioMode() && CheckDeadUnit(unit->id));
    });
    return units;
}

// Fills in one of three ways: line by line for annihilation wars, by the given sort order for
// guild wars, and by combat power for the rest. Guild wars keep the present picks and fill what is
// empty, while the last way starts with PickInitialUnits.
void SceneDataPipe::AutoAssignDeck(bool checkCost, EnumData::SortType sorting) {
    using enum BattleMode;
    if (isAnnihilationWarMode()) return AssignLineByLine();
    if (isGuildWarMode()) {
        Units units = GetUnits();
        std::erase_if(units, [&](const UserUnit* unit) { return IsUsedInMode(*unit); });
        CompareFunc::Sort(units, Util::GetGuildWarSortingFunc(sorting));
        // Walked from the end of the sorted list; once no slot is empty, the remaining heroes are
        // passed over.
        for (const UserUnit* const unit : units | std::views::reverse)
            if (GetEmptySlot()) PickUnit(unit->srl, unit->id, false);
        return;
    }
    PickInitialUnits(false, false);
    const bool isSiegeWar = IsOneOf(mode, {GuildSiegeWar, GuildSiegeWarSham});
    const bool hasBudget = checkCost && DeckRules::HasBudget();
    Units units = isSiegeWar ? GetUnits() : GetAutoAssignCandidates();
    std::ranges::stable_sort(units, std::greater(), &UserUnit::combatPower);
    const int budget = Mine().maxUnitCost();
    const auto pick = [&](bool keepsMissions) {
        for (const UserUnit* const unit : units) {
            const int places = GetRemainedSlotCount();
            if (places < 1) return;
            // The search goes on here, as a cheaper hero further down may still fit. With a budget
            // of 20 and 17 spent, a hero who costs 4 is passed over and one who costs 3 is taken.
            // The costs are read again for each hero, since a pick changes them.
            if (hasBudget && unit->unitConsumptionCost() > budget - GetPickedUnitCosts()) continue;
            if (keepsMissions && DeckRules::WouldBreakMission(*unit)) continue;
            // The last place of a brawl needs a hero whose class may command it now.
            constexpr int placeOfClass = ClientConst::competitionBrawlSupportBFIndex;
            if (isCompetitionBrawlMode() && places == 1 && !pickedUnitSrls.ContainsKey(placeOfClass) &&
                !Competition().IsInBrawlRotationJobType(unit->id))
                continue;
            PickUnit(Util::GetPickSrl(*unit), unit->id, false);
        }
    };
    pick(true);
    // Goes without the mission check over the places that the first pass left empty; if it left
    // none, pick returns at once.
    if (isArenaMode()) pick(false);  // the arena takes only full line-ups
}

// The lines of a formation need different strengths, so each place gets its own best hero.
void SceneDataPipe::AssignLineByLine() {
    const Units units = GetUnits();
    const int budget = Mine().maxUnitCost();
    // Each round must fill a place, or the loop would not end. It relies on PickUnit, which is
    // given no place, to put the hero into the slot that GetEmptySlot named.
    while (const std::optional<int> place = GetEmptySlot()) {
        const auto worth = [line = spawnInfos[*place].pvpPositionType](const UserUnit& unit) {
            using enum EnumData::PvpPositionType;
            const Job* const job = unit.job();
            if (line == NONE || !job) return unit.combatPower();
            const int advantage = line == FRONT_LINE    ? job->frontAdv
                                  : line == MIDDLE_LINE ? job->middleAdv
                                                        : job->rearAdv;
            // The advantage is a percentage: a power of 1000 is worth 1200 with 120, but only 800
            // with 80. The product is taken in 64 bits, as it can outgrow an int before the
            // division.
            return static_cast<int>(std::int64_t{unit.combatPower()} * advantage / 100);
        };
        // Among heroes of equal worth the first in the list stays, since only a greater worth
        // replaces it.
        const UserUnit* best = nullptr;
        for (const UserUnit* const unit : units)
            if (!IsPicked(unit->srl) && unit->unitConsumptionCost() <= budget - GetPickedUnitCosts() &&
                (!best || worth(*unit) > worth(*best)))
                best = unit;
        if (!best) return;
        PickUnit(best->srl, best->id, false);
    }
}
