// The rules of a run through the arena: what its requests answer, when it is over, whom the player meets.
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

// Whether it was granted. Else the player hears why; grave refusals lead back to the world map, and so does
// any by which there is nothing to be shown here.
bool CheckHttpResponse(const Reply& reply, bool isEntering = false);
void LeaveArena();

enum class RunEnd { none, over, closedByAdmin };
// A run whose battle was lost, or left, is reported as such.
engine::RoutineOf<RunEnd> CheckEndArena();
bool CheckCoins(int cost);          // of the run; else the player hears that there are too few
engine::Color CoinColor(int cost);  // of a price
bool CheckNeedDecideScenario();
bool CheckNeedDecideSupply();  // more was offered than chosen
void ResetPrevUnits();         // a new run has begun: what the last one gave is gone

// ---- Those who fight

void SetEnemyNpcUnits(const UserArenaLevel& level);  // makes the level's enemies anew
// In the arena all are alike in that, and have fully grown weapons and armour.
void DictateLevel(UserUnit& hero, int unitLevel);
void SetOwnUnitLevel(int unitLevel);  // of all in the run
// In which order the computer's units take their turns: Units ids, 0 for a turn that nobody has.
std::vector<int> GetEnemyNpcUnitIdOrder();
void UpdateUnitsBfIndex();          // scripts call units by the row in which they began
int GetEnemyFaceUnitId(int level);  // whose face stands for a level; 0: nobody's
std::vector<const ArenaSynergyList*> GetPickedSynergies();  // of those who go into the coming battle
bool CheckApplySynergy(const UserUnit& unit, const ArenaSynergyList& synergy);

// Asks the player before a treasure is bound to a hero, and goes on after a yes, or when there is nothing to
// ask.
void CheckLockItemEquip(std::uint64_t treasureSrl, engine::Callback<void()> equip);

// ---- What several screens show

constexpr int highestCommonGroup = 3;  // ArenaPreset::group: those above are special

// What acts on all, or on one side: an icon for each, into a list of PassiveUIs. A "Desc" beside it tells
// what it does, and to whom.
void SetGlobalPassiveUI(engine::Object* list, const ArenaStage& stage);
// Hides the place without one.
PassiveUI* ShowPassive(engine::Object& place, const ArenaPassiveList* row,
                       EnumData::ArenaGloalPassiveType reach = {});
void ShowPassive(PassiveUI& icon, int passiveId, int value);    // one that isn't of the arena's own
void UpdateRewardTimeBoxUI(engine::Object* box, int rewardId);  // "BoxImage", "BoxName"
// Into a list of places. Only the player's own wear the skins that he has given them.
void ShowFaces(engine::Object* faces, std::span<const int> unitIds, bool areEnemies = false);

}  // namespace ArenaUtil
