// What a competition hands to its battle: whom the player sends, where they stand, and the map.
#pragma once

#include "engine/objects/routine.h"
#include "pvp/competition/competition_manager.h"

struct UserBattleFormation;
namespace BattlePlay {
class BattleUser;
}

namespace CompetitionBattle {

void MakeSpawnInfos();  // a place for each who fights, or is picked as long as there is no match
// The player's heroes, research and completed relations.
void SetDeck(BattlePlay::BattleUser& host);
int GetUserUnitId(std::uint64_t uid, int formationIndex);  // who begins there; 0: nobody

// The one that the player has chosen, or the first that has a place for each who fights.
UserBattleFormation GetFormation();
// What the formations of both players do to those who stand on them.
void ApplyBattleFormationPassives();

// The battle's mode, map and numbers, by a key of the server. False when it names no competition.
bool SetBattleMapInfo(const std::string& battleKey);
bool SetBattleMapInfoForFriendlyMatch();
void SetBattleMapInfo(int competitionId);

// Whether matches go by fair rules is told in the lobby, where not everybody has been who looks at one.
engine::Routine LearnFairRules();

engine::Routine GotoBattleMap();

}  // namespace CompetitionBattle
