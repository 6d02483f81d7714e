// What a player knows of a town, whoever holds it.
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
    // One that the server has not told of; harvested just now.
    UserTown(std::uint64_t uid, std::uint64_t srl, int townId, std::uint64_t owner);
    void Read(const JsonObject& json);

    std::uint64_t uid = 0;  // the player whose data holds it
    std::uint64_t srl = 0;
    int id = 0;
    const Town* townInfo;  // its row; an empty one, of no kind, for an unknown id
    std::string localizedTownName() const;
    std::string localizedRegionName() const;

    // ---- Who has it. While a match-up holds, it counts as its opponent's.

    std::uint64_t owner() const;  // 0: nobody
    void SetOwner(std::uint64_t owner) { m_owner = owner; }
    bool IsOwnTerritory() const { return m_owner != 0 && uid == m_owner; }
    bool IsNPCTown() const { return m_owner == 0; }
    bool isCastle() const;  // only these produce goods and know popularity
    bool IsOwnCastle() const { return IsOwnTerritory() && isCastle(); }
    bool isCapital = false;
    int mayorUnitId = 0;                                          // Units id; 0: none
    int deckId = 0;                                               // of the soldiers who defend it; 0: none
    EnumData::TacticsType tacticType = EnumData::TacticsType::A;  // which way through the town is defended
    int GetDefenceSlotCount() const;
    // None when nothing is known of the owner.
    const UserData* ownerData() const;
    const UserInfo* mayorInfo() const;
    std::shared_ptr<UserUnit> mayerUnit() const;

    // ---- The player's attack on it

    // Points nowhere once it has expired.
    std::shared_ptr<const MatchUp> matchUp() const { return IsMatchingExpired() ? nullptr : m_matchUp; }
    void SetMatchUp(std::shared_ptr<const MatchUp> matchUp) { m_matchUp = std::move(matchUp); }
    EnumData::townStatusType townStatus() const { return Matched().townStatus; }
    int remainSec() const { return IsMatchingExpired() ? -1 : m_matchUp->remainSec(); }
    DateTime limitTime() const { return Matched().limitTime; }
    bool IsMatchingExpired() const;
    bool isUnderAttack() const;

    // ---- Buildings: their levels

    int durability = 1;  // the castle's
    int farm = 1, market = 1, foodStorage = 1, silverStorage = 1;
    int depository = 1;                                         // the safe's
    int GetBuildingLevel(TownBuildingType buildingType) const;  // also of the nation's stores
    void UpgradeBuilding(TownBuildingType buildingType);
    bool isMaxLevel(TownBuildingType buildingType) const;
    int GetFunctionId(TownBuildingType buildingType) const;  // TownFunctions id
    int GetFunctionValue(TownBuildingType buildingType) const;
    // What the leaders and the research of its owner add, in percent.
    int GetLeaderEffectBonus(TownBuildingType buildingType) const;

    // ---- Food and silver. Of other goods there is none.

    int keepingFood = 0, keepingSilver = 0;
    DateTime foodHarvestDateTime, silverHarvestDateTime;  // the last ones
    int GetHarvestAmount(GoodsType type) const;           // what a harvest would bring now
    int GetTownStorageMax(GoodsType type) const;
    int GetHarverstableRate(GoodsType type) const;   // how full the store is, in percent
    int GetSafePct() const;                          // the share that attackers can't take
    int GetPlunderableAmount(GoodsType type) const;  // what they can

    // ---- Popularity

    int popularity = 0;
    DateTime lastPopularityDecreased, lastTributeRecieved;
    bool riotOccured = false;
    int maxPopularity() const;
    float popularityPercent() const;
    int popularityGrade() const;
    std::string_view popularityGradeState() const;  // a key
    // Every so many days its people pay a tribute; 0: they don't. It is due when no time remains.
    int GetPopularityRewardTerm() const;
    TimeSpan GetTributeRemainingTime() const;
    int GetMinPopularityForReward() const;  // for more frequent tributes
    // How often the people can be won over until they can't like the player more, and what that costs.
    int CalculatePopularityRecoverAvailableCount(PopularityRecoveryType recoverType) const;
    int GetPopularityRecoverCost(PopularityRecoveryType recoverType, int count) const;

    // ---- Sham battles, after which the town rests for a while

    std::uint64_t shamOpponentId = 0;  // the last opponent; 0: none
    DateTime lastShamBattle;
    int shamTimeBonus = 0;  // percent by which the rest is shorter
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
