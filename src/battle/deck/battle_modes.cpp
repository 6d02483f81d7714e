/*
 * Answers questions about battle modes: their names, budgets, use of energy, quick decks and
 * grounds. The fixed traits stand in one table, read through ModeOf; functions without a parameter
 * ask it about the running battle. The ground is no fixed trait and is read at each call from
 * whatever keeps it for the mode.
 */
#include "battle/deck/battle_modes.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/thousand_battles.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/competition/competition_manager.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

namespace {

// The defaults let a row name only what differs: a row with just a name has no budget, uses energy
// and has no quick decks.
struct Mode {
    std::string_view name;
    Util::Budget budget = Util::Budget::none;
    bool usesEnergy = true, hasQuickDecks = false;
};

// The enum's number is the index of the row, so a new mode needs its row at the same place.
const Mode& ModeOf(BattleMode battleMode) {
    using enum Util::Budget;
    // One row for each BattleMode, in its order.
    static constexpr Mode modes[] = {
        {"연의편"},                                   // Scenario
        {"공성전", ofPicks},                          // Siege
        {"사건", ofPicks, true, true},                // Instance
        {"모의전", ofPicks},                          // Sham
        {"", ofDeck},                                 // DefenseDeck
        {""},                                         // Tutorial
        {"섬멸전", ofPicks, false, true},             // AnnihilationWar
        {"천리행", none, false, true},                // ThousandBattle
        {"격전지의 중립 거점", none, true, true},     // BattleField
        {"격전지의 중립 거점", ofDeck, false, true},  // BattleFieldDefenseDeck
        {"사신전", none, false, true},                // Raid
        {""},                                         // GuildSiegeWar
        {"", ofDeck},                                 // GuildSiegeWarDefenceDeck
        {""},                                         // GuildSiegeWarSham
        {"경쟁전", ofPicks, false, true},             // Competition_Annihilation
        {"경쟁전(난투)", ofPicks, false, true},       // Competition_Brawl
        {"Pelbow의 시련", none, false, true},         // WorldBoss
        {"인연"},                                     // Relation
        {""},                                         // GuildWar
        {"무장전", ofPicks, false},                   // Arena
        {"", ofDeck, false, true},                    // InstanceExpeditionDeck
        {"", ofDeck},                                 // None
    };
    // Catches a missing or surplus row, but not two rows in the wrong order.
    static_assert(std::size(modes) == ToInt(BattleMode::None) + 1);
    // A negative number becomes a huge one in this cast, so the single comparison below covers
    // both ends; anything outside reads the row of None.
    const auto place = static_cast<std::size_t>(ToInt(battleMode));
    return place < std::size(modes) ? modes[place] : modes[ToInt(BattleMode::None)];
}
const Mode& CurrentMode() { return ModeOf(TheBattle().battleMode()); }

}  // namespace

std::string_view Util::GetBattleModeName(BattleMode battleMode) { return ModeOf(battleMode).name; }

// An empty result means that the mode has no ground. That differs from 0, which a ThousandBattle
// without a known stage returns and which callers see as a value.
std::optional<int> Util::GetBattleGround(BattleMode battleMode) {
    switch (battleMode) {
        case BattleMode::AnnihilationWar:
            return WarOfAnnihilation().selectedAnnihilationWarId;
        case BattleMode::ThousandBattle: {
            const auto& ride = RideOfThousand();
            const ThousandBattle* const stage = ride.GetStageInfo(ride.currentInfo.currentId);
            return stage ? stage->id : 0;
        }
        case BattleMode::BattleField:
        case BattleMode::BattleFieldDefenseDeck:
            return ActingFieldId();
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl:
            return Competition().competitionId();
        case BattleMode::Arena:
            return TheBattle().arenaStageId;
        default:
            return std::nullopt;
    }
}

Util::Budget Util::GetBudget() { return CurrentMode().budget; }
bool Util::UsesEnergy(BattleMode battleMode) { return ModeOf(battleMode).usesEnergy; }
bool Util::DoNotUseEnergy() { return !CurrentMode().usesEnergy; }
// Modes without quick decks cost 0, so a caller needs no check of its own.
int Util::GetCurrentQuickBattleDeckAddSlotCost() {
    return CurrentMode().hasQuickDecks ? ClientConst::QUICK_BATTLEDECK_DEF_BATTLEFIELD_COST : 0;
}
