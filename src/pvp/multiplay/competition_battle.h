// The data that a competition hands to its battle: the player's heroes, their places, and the map.
#pragma once

#include "engine/objects/routine.h"
#include "pvp/competition/competition_manager.h"

struct UserBattleFormation;
namespace BattlePlay {
class BattleUser;
}

namespace CompetitionBattle {

void MakeSpawnInfos();  // a place for each hero who fights; before a match, for each who can be picked
// Gives the host the player's heroes, research and completed relations.
void SetDeck(BattlePlay::BattleUser& host);
// Units id of the hero who begins at that place; 0: none
int GetUserUnitId(std::uint64_t uid, int formationIndex);

// The formation that the player has chosen, or the first that has a place for each hero who fights.
UserBattleFormation GetFormation();
// Applies the passives of both players' formations to the heroes who stand on them.
void ApplyBattleFormationPassives();

// Sets the battle's mode, map and numbers by a match's key. False when the key names no competition.
bool SetBattleMapInfo(const std::string& battleKey, bool isReplay = false);
bool SetBattleMapInfoForFriendlyMatch();
void SetBattleMapInfo(int competitionId);

// Asks the server whether matches go by fair rules. The competition's lobby does so itself; other scenes must
// ask before a match is watched or replayed.
engine::Routine LearnFairRules();

engine::Routine GotoBattleMap();

}  // namespace CompetitionBattle
