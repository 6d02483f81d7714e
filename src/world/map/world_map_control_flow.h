// The place that the player acts on (a town, an instance or a battle field; 0: none), kept through all scenes
// that follow from it, and the ways from the world map into those scenes.
//
//     flow.controlTownId = town.id;
//     flow.ReconTown();
#pragma once

#include "core/enums/battle.h"
#include "core/enums/modes.h"
#include "core/singleton.h"

class Reply;
class UserTown;

class WorldMapControlFlow : public Singleton<WorldMapControlFlow> {
public:
    int controlTownId = 0;         // Towns id
    int controlInstanceId = 0;     // Instances id
    int controlBattleFieldId = 0;  // BattleFields id

    // the list of towns opens again when the player returns to the map
    bool isOpenTownList = false;

    // Raised when a search for an opponent tells that the acting town has fallen.
    engine::Event<> OnRefreshTown;

    static void ChangeScene(std::string_view sceneName, bool autoDestroy = true,
                            bool showLoadingScene = true);

    // ---- Towns: the acting one, or another one, which becomes the acting one when its scene or its deck
    // opens. When the player may not do something, the screen says why.

    void ReconTown(int townId = 0);              // looks at another player's town before the attack
    void AttackTown();                           // attacks another player's town without looking at it first
    void ReconTownOnShamBattle(int townId = 0);  // a friendly fight from one of the player's castles
    void RenewOppenentUserReconTown();           // looks for another opponent in place of the one found
    void Reclaim(int townId, std::uint64_t attackerId);  // takes a town back from the player who has won it
    void ManageTown(std::optional<int> townId = {});     // goes into one of the player's castles
    static bool CanStillFightToday();                    // counts attacks on towns only

    // ---- The acting battle field

    void ReconBattleField(EnumData::BattleFieldSearchType searchType);
    void DefenseDeckBattleField();

    static void GoToInstance(int instanceId);

    // ---- The player's castles, in the order of lists

    CLASS_ENUM(sortType, regionName, townName, status, mayor, popularity)
    static std::vector<std::shared_ptr<UserTown>> GetSortedTownList(sortType order, bool isDescending);

    // ---- Taxing several castles at once: HarvestAll answers whether it was done, sumFood and sumSilver how
    // much came in.

    static engine::RoutineOf<bool> HarvestAll(sortType order = sortType::status, bool isDescending = true);
    static engine::RoutineOf<bool> HarvestAll(std::vector<int> townIds);
    int sumFood = 0, sumSilver = 0;
    static int GetHarvestWaitTime();  // seconds until the next harvest; 0 or less: it is possible now
    static std::vector<int> GetHarvestAvailableTownIds(sortType order, bool isDescending, bool harvestFood,
                                                       bool harvestSilver);

private:
    using Step = engine::Routine (WorldMapControlFlow::*)(std::shared_ptr<UserTown> town);
    static void Search(engine::Routine search);
    static std::shared_ptr<UserTown> BeginSiege(int townId, std::string_view refusal, float duration);
    engine::Routine FindOpponent(int townId, bool renew, Step next);
    engine::Routine GetOpponent(int townId, std::uint64_t targetUserId);
    engine::Routine FindShamOpponent(int townId);
    engine::Routine ReconTownCallback(std::shared_ptr<UserTown> town);
    engine::Routine AttackTownCallback(std::shared_ptr<UserTown> town);
    engine::Routine OpenReconOf(std::shared_ptr<UserTown> town, EnumData::BattleMode mode,
                                std::uint64_t opponentId);
    int TakeMatchUp(const Reply& reply);
};

inline int& ActingTownId() { return WorldMapControlFlow::instance().controlTownId; }
inline int& ActingFieldId() { return WorldMapControlFlow::instance().controlBattleFieldId; }
std::shared_ptr<UserTown> ActingTown();  // null when the player's records don't have the town
// The town whose towers, soldiers and walls stand on the map: the opponent's, or the player's own while its
// defence is arranged. Null in battles for anything else.
std::shared_ptr<UserTown> DefendedTown();
