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

struct Mode {
    std::string_view name;
    bool usesEnergy = true, hasQuickDecks = false;
};

const Mode& ModeOf(BattleMode battleMode) {
    // One row for each BattleMode, in its order.
    static constexpr Mode modes[] = {
        {"연의편"},                           // Scenario
        {"공성전"},                           // Siege
        {"사건", true, true},                 // Instance
        {"모의전"},                           // Sham
        {""},                                 // DefenseDeck
        {""},                                 // Tutorial
        {"섬멸전", false, true},              // AnnihilationWar
        {"천리행", false, true},              // ThousandBattle
        {"격전지의 중립 거점", true, true},   // BattleField
        {"격전지의 중립 거점", false, true},  // BattleFieldDefenseDeck
        {"사신전", false, true},              // Raid
        {""},                                 // GuildSiegeWar
        {""},                                 // GuildSiegeWarDefenceDeck
        {""},                                 // GuildSiegeWarSham
        {"경쟁전", false, true},              // Competition_Annihilation
        {"경쟁전(난투)", false, true},        // Competition_Brawl
        {"Pelbow의 시련", false, true},       // WorldBoss
        {"인연"},                             // Relation
        {""},                                 // GuildWar
        {"무장전", false},                    // Arena
        {"", false, true},                    // InstanceExpeditionDeck
        {""},                                 // None
    };
    const auto place = static_cast<std::size_t>(ToInt(battleMode));
    return place < std::size(modes) ? modes[place] : modes[ToInt(BattleMode::None)];
}
const Mode& CurrentMode() { return ModeOf(TheBattle().battleMode()); }

}  // namespace

std::string_view Util::GetBattleModeName(BattleMode battleMode) { return ModeOf(battleMode).name; }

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

bool Util::UsesEnergy(BattleMode battleMode) { return ModeOf(battleMode).usesEnergy; }
bool Util::DoNotUseEnergy() { return !CurrentMode().usesEnergy; }
int Util::GetCurrentQuickBattleDeckAddSlotCost() {
    return CurrentMode().hasQuickDecks ? ClientConst::QUICK_BATTLEDECK_DEF_BATTLEFIELD_COST : 0;
}
