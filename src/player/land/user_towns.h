// The towns that a player knows of, the player's own among them.
#pragma once

#include "player/land/user_town.h"
#include "player/records.h"

class UserTowns : public Records<UserTown, int> {
public:
    using TownBuildingType = EnumData::TownBuildingType;
    using PopularityRecoveryType = EnumData::PopularityRecoveryType;

    UserTowns() : Records("towns", "town_id") {}
    void Deserialize(const JsonObject& myData);
    // The match-up that a reply tells by itself, given to its town; nowhere when the player doesn't know
    // that.
    std::shared_ptr<const MatchUp> DeserializeMatchUp(const JsonObject& matchUpData);
    void RemoveMatchUp(int townId);

    // ---- The player's own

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

    // Of a town that the player doesn't know, the soldiers' deck is 0 and every level 1.
    int GetTownSoldierDeckId(int townId) const { return (*this)[townId] ? (*this)[townId]->deckId : 0; }
    int GetTownBuildingLevel(int townId, TownBuildingType type) const {
        return (*this)[townId] ? (*this)[townId]->GetBuildingLevel(type) : 1;
    }

    // One's own towns that adjoin others' or the map's edge, and others' that adjoin one's own.
    bool IsBorder(int townId) const;
    std::vector<int> GetSearchedClouds() const;  // regions of which the player knows a town

    // What the castles' buildings of a type are worth together, and whether leaders add to any of them.
    int GetSumTownFunction(TownBuildingType type) const;
    bool HasAnyTownFunctionBonus(TownBuildingType type) const;

    // ---- Popularity, in the player's castles

    void UpdatePopularity(int deltaPopularity);
    // The average, after so much more popularity everywhere.
    int GetNationPopularityGrade(int popularityAdd = 0) const;
    // Castles that pay tributes, how many of them are due, and whether one was paid today.
    std::vector<int> GetPopularityRewardReceivableTownIds() const;
    int GetPopularityRewardReceivableCount() const;
    bool CheckPopularityRewardReceivedToday() const;
    // Winning the people over everywhere: how often it can be done, its price, and the price of each round
    // in which only castles take part that can still gain.
    int GetMaxPopularityRecoverAvailableCount(PopularityRecoveryType recoverType) const;
    int GetTotalPopularityRecoverCost(PopularityRecoveryType recoverType, int count) const;
    std::vector<int> GetCostsByRecoverType(PopularityRecoveryType recoverType, int maxCount) const;
    // Rounds that the most popular of those castles is worth, and that the greatest of them can be worth.
    int GetCurrentPopularityRecoveredCount(PopularityRecoveryType recoverType) const;
    int GetMaximumPopularityRecoverCount(PopularityRecoveryType recoverType) const;

    // ---- Towns that the player has lost and not won back; `newly`: since the last time that this was asked.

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

// The towns that the player knows, or all when those are none; with OWN only the player's own of them.
std::vector<int> GetTowns(EnumData::OccupyType type);
// What a player of this level takes from a town: more from larger ones.
int CaculateAmountPlunder(const UserTown& town, EnumData::PlunderType type);
// Whether the player knows every town of a region of the map.
bool IsValidCloud(int cloudID);

}  // namespace Util
