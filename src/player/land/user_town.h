// A player's record of a town, which may belong to another player.
#pragma once

#include "core/enums/items.h"
#include "core/enums/units.h"
#include "player/land/match_up.h"

class UserData;
class UserInfo;
class UserUnit;
struct Town;

class UserTown {
public:
    using TownBuildingType = EnumData::TownBuildingType;
    using PopularityRecoveryType = EnumData::PopularityRecoveryType;
    using GoodsType = EnumData::GoodsType;

    UserTown();
    // Creates a town that the server hasn't told of, as if it had just been harvested.
    UserTown(std::uint64_t uid, std::uint64_t srl, int townId, std::uint64_t owner);
    void Read(const JsonObject& json);

    std::uint64_t uid = 0;  // the player whose data contains this entry
    std::uint64_t srl = 0;
    int id = 0;
    const Town* townInfo;  // the Towns row; an empty one with the type -1 for an unknown id
    std::string localizedTownName() const;
    std::string localizedRegionName() const;

    // ---- Owner. While a match-up holds, owner() is the opponent

    std::uint64_t owner() const;  // 0: nobody
    void SetOwner(std::uint64_t owner) { m_owner = owner; }
    bool IsOwnTerritory() const { return m_owner != 0 && uid == m_owner; }
    bool IsNPCTown() const { return m_owner == 0; }
    bool isCastle() const;  // only castles produce goods and have popularity
    bool IsOwnCastle() const { return IsOwnTerritory() && isCastle(); }
    bool isCapital = false;
    int mayorUnitId = 0;  // Units id; 0: none
    int deckId = 0;       // the deck of soldiers who defend the town; 0: none
    EnumData::TacticsType tacticType = EnumData::TacticsType::A;  // the way through the town that is defended
    int GetDefenceSlotCount() const;
    // The owner's data may not be loaded: then the next functions return null.
    const UserData* ownerData() const;
    const UserInfo* mayorInfo() const;
    std::shared_ptr<UserUnit> mayerUnit() const;

    // ---- The player's attack on it

    // Null once the match-up has expired.
    std::shared_ptr<const MatchUp> matchUp() const { return IsMatchingExpired() ? nullptr : m_matchUp; }
    void SetMatchUp(std::shared_ptr<const MatchUp> matchUp) { m_matchUp = std::move(matchUp); }
    EnumData::townStatusType townStatus() const { return Matched().townStatus; }
    int remainSec() const { return IsMatchingExpired() ? -1 : m_matchUp->remainSec(); }
    DateTime limitTime() const { return Matched().limitTime; }
    bool IsMatchingExpired() const;
    bool isUnderAttack() const;

    // ---- Levels of buildings

    int durability = 1;  // the level of the castle
    int farm = 1, market = 1, foodStorage = 1, silverStorage = 1;
    int depository = 1;  // the level of the safe
    // The level of a building, or of one of the nation's stores.
    int GetBuildingLevel(TownBuildingType buildingType) const;
    void UpgradeBuilding(TownBuildingType buildingType);
    bool isMaxLevel(TownBuildingType buildingType) const;
    int GetFunctionId(TownBuildingType buildingType) const;  // TownFunctions id
    int GetFunctionValue(TownBuildingType buildingType) const;
    // The percentage that the owner's leaders and research add.
    int GetLeaderEffectBonus(TownBuildingType buildingType) const;

    // ---- Food and silver; the functions return 0 for other goods

    int keepingFood = 0, keepingSilver = 0;
    DateTime foodHarvestDateTime, silverHarvestDateTime;  // times of the last harvests
    int GetHarvestAmount(GoodsType type) const;           // the amount of a harvest at this moment
    int GetTownStorageMax(GoodsType type) const;
    int GetHarverstableRate(GoodsType type) const;   // how full the store is, in percent
    int GetSafePct() const;                          // the percentage of the store that attackers can't take
    int GetPlunderableAmount(GoodsType type) const;  // the amount that attackers can take

    // ---- Popularity

    int popularity = 0;
    DateTime lastPopularityDecreased, lastTributeRecieved;
    bool riotOccured = false;
    int maxPopularity() const;
    float popularityPercent() const;
    int popularityGrade() const;
    std::string_view popularityGradeState() const;  // a key
    // The days between two tributes of the town's people; 0: they pay none. A tribute is due when no time
    // remains.
    int GetPopularityRewardTerm() const;
    TimeSpan GetTributeRemainingTime() const;
    int GetMinPopularityForReward() const;  // the popularity at which tributes become more frequent
    // How often the town's popularity can be raised until it is at its maximum, and what that costs.
    int CalculatePopularityRecoverAvailableCount(PopularityRecoveryType recoverType) const;
    int GetPopularityRecoverCost(PopularityRecoveryType recoverType, int count) const;

    // ---- Sham battles; after one the town has a cool time

    std::uint64_t shamOpponentId = 0;  // the last opponent; 0: none
    DateTime lastShamBattle;
    int shamTimeBonus = 0;  // the percentage by which the cool time is shorter
    TimeSpan shamBattleCoolTime() const;
    bool isOnCoolTime() const { return shamOpponentId != 0 && shamBattleCoolTime() > TimeSpan(); }

private:
    struct Goods;
    static const Goods* GoodsOf(GoodsType type);
    const MatchUp& Matched() const;
    void SetId(int townId);

    std::uint64_t m_owner = 0;
    std::shared_ptr<const MatchUp> m_matchUp;
};
