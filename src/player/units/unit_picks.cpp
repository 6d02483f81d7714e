/*
 * Finds where a hero stands in the deck being put together. While a battlefield defence is being
 * arranged, its controller alone answers; otherwise the battle's data does, looked up by the
 * serial from GetPickSrl. Two competition modes then overwrite the squad, which decides the
 * frame's colour.
 */
#include "player/units/unit_picks.h"

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/multiplay/multiplay_manager.h"

using EnumData::BattleMode;

std::uint64_t Util::GetPickSrl(const UserUnit& unit) {
    const bool isArena = TheBattle().isArenaMode();
    return isArena ? Mine().userArenaUnits->UnitSrl2Srl(unit.srl) : unit.srl;
}

DeckPlace Util::GetUnitPickInfos(const UserUnit& unit) {
    const SceneDataPipe& battle = TheBattle();
    if (const auto* const defence = BattleFieldDefenceController::currentController()) {
        if (defence->IsPicked(unit.id)) return {unit.group, defence->GetBFIndex(unit.id), true, true};
        // The hero being placed is shown as selected without being picked yet.
        return {{}, {}, false, unit.id == defence->arrangedUnitId()};
    }
    const std::uint64_t srl = GetPickSrl(unit);
    DeckPlace place{battle.GetSquadOfUnit(srl), battle.GetBFIndex(srl)};
    // Has to come before the modes below set a squad for the colour only.
    place.picked = place.isSelected = place.squad.has_value();
    if (!place.bfIndex) return place;
    const CompetitionManager& competition = Competition();
    const BattleMode mode = competition.friendlyBattleMode();
    if (mode == BattleMode::Competition_Brawl) {
        // Places 0 to 2 become squad 2 and places from 6 on squad 3; 3 to 5 keep theirs.
        if (*place.bfIndex < 3) place.squad = 2;
        if (*place.bfIndex >= 6) place.squad = 3;
    }
    // Heroes who can't be banned have the first colour, until an opponent is found.
    const bool isOpen = runningMatch.isFriendlyBattle || !Match().IsStepGTE(MultiplayManager::Step::Match);
    if (mode == BattleMode::Competition_Annihilation && isOpen && *place.bfIndex < competition.holdCount())
        place.squad = 2;
    return place;
}
