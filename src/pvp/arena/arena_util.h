// The rules of a run through the arena: the server's refusals, the end of a run, its heroes and enemies.
#pragma once

#include <span>
#include <vector>

#include "core/enums/modes.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class PassiveUI;
class Reply;
class UserUnit;
struct ArenaLevel;
struct ArenaPassiveList;
struct ArenaStage;
struct ArenaSynergyList;
struct UserArenaLevel;

namespace ArenaUtil {

// True when the server has granted the request. Otherwise the player is told why, and leaves the arena after
// a grave refusal. With isEntering every refusal is grave, because there is nothing to be shown without an
// answer.
bool CheckHttpResponse(const Reply& reply, bool isEntering = false);
void LeaveArena();

enum class RunEnd { none, over, closedByAdmin };
// Finds out whether the run has ended. A run with a lost or abandoned battle is reported to the server as
// failed.
engine::RoutineOf<RunEnd> CheckEndArena();
bool CheckCoins(int cost);          // whether the run has enough coins; if not, the player is told
engine::Color CoinColor(int cost);  // the colour of a price: red if the run has too few coins
bool CheckNeedDecideScenario();
bool CheckNeedDecideSupply();  // some supplies haven't been chosen yet
void ResetPrevUnits();         // forgets heroes, treasures and passives of the last run

// ---- Heroes and enemies

// Creates the level's enemies, in place of the former ones.
void SetEnemyNpcUnits(const UserArenaLevel& level);
// Sets the hero's level to that of the arena's level, and raises his weapon and armour to their highest
// levels.
void DictateLevel(UserUnit& hero, int unitLevel);
void SetOwnUnitLevel(int unitLevel);  // for all heroes of the run
// Units ids of the enemies in the order of their turns; 0: nobody has this turn.
std::vector<int> GetEnemyNpcUnitIdOrder();
void UpdateUnitsBfIndex();  // sets bfIndex to the row in which a unit has started, as scripts expect it
int GetEnemyFaceUnitId(int level);  // Units id of the enemy whose face represents the level; 0: none
std::vector<const ArenaSynergyList*> GetPickedSynergies();  // synergies that the picked heroes reach
bool CheckApplySynergy(const UserUnit& unit, const ArenaSynergyList& synergy);

// Calls equip. If the treasure would be bound to the hero by that, the player is asked first.
void CheckLockItemEquip(std::uint64_t treasureSrl, engine::Callback<void()> equip);

// ---- Widgets of several screens

constexpr int highestCommonGroup = 3;  // presets with a higher ArenaPreset::group are special

// Shows the stage's global passives in a list of PassiveUIs. A label "Desc" beside an icon tells the
// passive's effect, and which side it concerns.
void SetGlobalPassiveUI(engine::Object* list, const ArenaStage& stage);
// Shows an arena passive in a PassiveUI; without a row the place is hidden.
PassiveUI* ShowPassive(engine::Object& place, const ArenaPassiveList* row,
                       EnumData::ArenaGloalPassiveType reach = {});
void ShowPassive(PassiveUI& icon, int passiveId, int value);  // for passives that aren't in ArenaPassiveLists
void UpdateRewardTimeBoxUI(engine::Object* box, int rewardId);  // sets the children "BoxImage" and "BoxName"
// Shows units' faces in a list of places. The player's heroes wear the skins that he has chosen for them.
void ShowFaces(engine::Object* faces, std::span<const int> unitIds, bool areEnemies = false);

}  // namespace ArenaUtil
