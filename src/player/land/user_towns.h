// The towns that a player knows, which include the player's own.
#pragma once

#include "player/land/user_town.h"
#include "player/records.h"

class UserTowns : public Records<UserTown, int> {
public:
    using TownBuildingType = EnumData::TownBuildingType;
    using PopularityRecoveryType = EnumData::PopularityRecoveryType;

    UserTowns() : Records("towns", "town_id") {}
    void Deserialize(const JsonObject& myData);
    // Gives the match-up in a reply to its town. Returns null when the player doesn't know the town.
    std::shared_ptr<const MatchUp> DeserializeMatchUp(const JsonObject& matchUpData);
    void RemoveMatchUp(int townId);

    // ---- The player's own towns

    int myTownCount() const { return Count(&UserTown::IsOwnTerritory); }
    std::vector<int> GetMyTownIDs() const;
    std::vector<int> GetMyTownIDs(int stateID) const;
    int GetMyCastleCount() const { return Count(&UserTown::IsOwnCastle); }
    int GetMyCastleCount(int stateID) const;
    std::vector<int> GetMyCastleIDs() const;
    std::vector<int> GetAssignedSoldierDeckTownList(int deckId) const;
    const Pointer& GetCapital() const { return First(&UserTown::isCapital, true); }
    int GetCapitalTownId() const { return GetCapital() ? GetCapital()->id : 0; }
    const Pointer& GetTownWithMayorUnit(int unitId) const;
    bool IsMayorUnit(int unitId) const { return GetTownWithMayorUnit(unitId) != nullptr; }

    // For a town that the player doesn't know, the deck id is 0 and every level is 1.
    int GetTownSoldierDeckId(int townId) const { return (*this)[townId] ? (*this)[townId]->deckId : 0; }
    int GetTownBuildingLevel(int townId, TownBuildingType type) const {
        return (*this)[townId] ? (*this)[townId]->GetBuildingLevel(type) : 1;
    }

    // Whether a town of the player adjoins others' towns or the map's edge, or another's town adjoins the
    // player's.
    bool IsBorder(int townId) const;
    std::vector<int> GetSearchedClouds() const;  // regions in which the player knows a town

    // The sum that a type of building yields in all castles of the player, and whether leaders or research
    // add to any of them.
    int GetSumTownFunction(TownBuildingType type) const;
    bool HasAnyTownFunctionBonus(TownBuildingType type) const;

    // ---- Popularity in the player's castles

    void UpdatePopularity(int deltaPopularity);
    // The average grade, if the popularity of each castle were higher by popularityAdd.
    int GetNationPopularityGrade(int popularityAdd = 0) const;
    // Castles that pay tributes, the number of tributes that are due, and whether a tribute was received
    // today.
    std::vector<int> GetPopularityRewardReceivableTownIds() const;
    int GetPopularityRewardReceivableCount() const;
    bool CheckPopularityRewardReceivedToday() const;
    // Raising the popularity in all castles at once: how many rounds are possible, the total price, and the
    // price of each round. A castle only takes part as long as it can gain.
    int GetMaxPopularityRecoverAvailableCount(PopularityRecoveryType recoverType) const;
    int GetTotalPopularityRecoverCost(PopularityRecoveryType recoverType, int count) const;
    std::vector<int> GetCostsByRecoverType(PopularityRecoveryType recoverType, int maxCount) const;
    // Rounds that correspond to the highest popularity among castles that can still gain, and to the highest
    // maximum among them.
    int GetCurrentPopularityRecoveredCount(PopularityRecoveryType recoverType) const;
    int GetMaximumPopularityRecoverCount(PopularityRecoveryType recoverType) const;

    // ---- Lost towns, which the player hasn't won back. `newly` has those lost since the last call

    struct LostTowns {
        std::vector<int> lost, newly;
    };
    LostTowns GetLostTowns() const;

private:
    std::vector<Pointer> Castles() const { return Where(&UserTown::IsOwnCastle); }
    std::vector<Pointer> CastlesToWinOver() const;
    static std::vector<int> IdsOf(const std::vector<Pointer>& towns);
};

namespace Util {

// The ids of the towns that the player knows, or of all towns when the player knows none. With OWN only the
// player's own towns.
std::vector<int> GetTowns(EnumData::OccupyType type);
// The amount that the player takes from a town, by the player's level and the town's grade.
int CaculateAmountPlunder(const UserTown& town, EnumData::PlunderType type);
// Whether the player knows every town in a region of the map.
bool IsValidCloud(int cloudID);

}  // namespace Util
