// What the player acts on on the world map, through all scenes that follow from it, and the ways that lead
// there from a town or a battle field. 0: nothing.
//
//     flow.controlTownId = town.id;
//     flow.ReconTown();
#pragma once

#include "core/enums/modes.h"
#include "core/singleton.h"

class Reply;
class UserTown;

class WorldMapControlFlow : public Singleton<WorldMapControlFlow> {
public:
    int controlTownId = 0;         // Towns id
    int controlInstanceId = 0;     // Instances id
    int controlBattleFieldId = 0;  // BattleFields id

    // The list of towns comes back as it was left.
    bool isOpenTownList = false;

    // A search for an opponent has told that the acting town has fallen.
    engine::Event<> OnRefreshTown;

    static void ChangeScene(std::string_view sceneName, bool autoDestroy = true,
                            bool showLoadingScene = true);

    // ---- The acting town. What the player may not do is said on the screen.

    void ReconTown();                                    // looks at another player's town before the attack
    void AttackTown();                                   // … and attacks without that
    void ReconTownOnShamBattle();                        // a friendly fight, out of an own castle
    void RenewOppenentUserReconTown();                   // somebody else in place of whom was found
    void Reclaim(int townId, std::uint64_t attackerId);  // from whom has taken it
    void ManageTown(std::optional<int> townId = {});     // goes into one of the player's castles
    static bool CanStillFightToday();                    // for towns

    // ---- The acting battle field

    void ReconBattleField(EnumData::BattleFieldSearchType searchType);
    void DefenseDeckBattleField();

    static void GoToInstance(int instanceId);

    // ---- The player's castles, in the order of lists

    CLASS_ENUM(sortType, regionName, townName, status, mayor, popularity)
    static std::vector<std::shared_ptr<UserTown>> GetSortedTownList(sortType order, bool isDescending);

    // ---- Taxing them all at once: tells whether there was anything to be had. What was is kept here.

    static engine::RoutineOf<bool> HarvestAll(sortType order = sortType::status, bool isDescending = true);
    static engine::RoutineOf<bool> HarvestAll(std::vector<int> townIds);
    int sumFood = 0, sumSilver = 0;
    static int GetHarvestWaitTime();  // seconds until the next time; none at 0 and below
    static std::vector<int> GetHarvestAvailableTownIds(sortType order, bool isDescending, bool harvestFood,
                                                       bool harvestSilver);

private:
    using Step = void (WorldMapControlFlow::*)();
    std::shared_ptr<UserTown> BeginSiege(std::string_view refusal, float duration);
    engine::Routine FindOpponent(bool renew, Step next);
    engine::Routine GetOpponent(std::uint64_t targetUserId);
    engine::Routine FindShamOpponent();
    void ReconTownCallback();
    void AttackTownCallback();
    void OpenReconOf(std::uint64_t opponentId);
    int TakeMatchUp(const Reply& reply);
};

inline int& ActingTownId() { return WorldMapControlFlow::instance().controlTownId; }
inline int& ActingFieldId() { return WorldMapControlFlow::instance().controlBattleFieldId; }
std::shared_ptr<UserTown> ActingTown();  // as the player's records have it; none when it isn't known there
