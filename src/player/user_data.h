// Everything that the game server tells of one player: the account, items, heroes, towns and so on.
#pragma once

#include <memory>
#include <span>

#include "core/enums/battle.h"
#include "core/enums/items.h"
#include "core/json.h"
#include "engine/objects/callback.h"

// A part of a player's data: made with it, and never replaced. Only its own source knows its class to the
// full, and says PLAYER_PART(UserItems) for it; others include the header of the parts that they use.
template <class T>
class PlayerPart {
public:
    PlayerPart();
    ~PlayerPart();
    PlayerPart(const PlayerPart&) = delete;
    void Deserialize(const JsonObject& myData) const;

    T* operator->() const { return m_part; }
    T& operator*() const { return *m_part; }

private:
    T* const m_part;  // plain, since there are many: a smart one costs every source half a second to compile
};

#define PLAYER_PART(T)                                                \
    template <>                                                       \
    PlayerPart<T>::PlayerPart() : m_part(new T) {}                    \
    template <>                                                       \
    PlayerPart<T>::~PlayerPart() {                                    \
        delete m_part;                                                \
    }                                                                 \
    template <>                                                       \
    void PlayerPart<T>::Deserialize(const JsonObject& myData) const { \
        m_part->Deserialize(myData);                                  \
    }

class UserUnit;

class UserData : public std::enable_shared_from_this<UserData> {
public:
    explicit UserData(bool willRegister = true);
    virtual ~UserData();

    // The data of a player who takes part in the game, by id: the player's own for 0, an opponent's, a side's
    // that the computer plays. None when nothing is known of such a player.
    static UserData* Of(std::uint64_t uid = 0);

    // Takes over a reply's "myData", or the same of another player. What it leaves out stays as it is.
    void Deserialize(const JsonObject& myData);

    // After login: what the player has by now is nothing new.
    void TurnOffUpsertedMark();

    const bool willRegister;  // others find it by the player's id

    // Each has its place in the order in which Deserialize takes them over.
    const PlayerPart<class UserInfo> info;
    const PlayerPart<class UserItems> items;
    const PlayerPart<class UserTreasureSockets> treasureSockets;
    const PlayerPart<class UserRuneItems> userRuneItems;
    const PlayerPart<class UserRuneSlots> userRuneSlots;
    const PlayerPart<class UserUnits> units;
    const PlayerPart<class UserSoldiers> soldiers;
    const PlayerPart<class UserSoldierDecks> soldierDecks;
    const PlayerPart<class UserScenarios> scenarios;
    const PlayerPart<class UserTowns> towns;
    const PlayerPart<class UserDefenseDecks> defenseDecks;
    const PlayerPart<class UserSaveFlags> saveflags;
    const PlayerPart<class UserCommonMissions> commonMissions;
    const PlayerPart<class UserAchievements> achievements;
    const PlayerPart<class UserTechs> techs;
    const PlayerPart<class UserAttends> attends;
    const PlayerPart<class UserDailyCounts> dailyCounts;
    const PlayerPart<class UserHistories> histories;
    const PlayerPart<class UserUnitTreeNodes> unitTreeNodes;
    const PlayerPart<class UserUnitTrees> unitTrees;
    const PlayerPart<class UserStates> states;
    const PlayerPart<class UserInstances> instances;
    const PlayerPart<class UserStorybooks> storybooks;
    const PlayerPart<class UserStorybookRewardHistories> storybookRewardHistories;
    const PlayerPart<class UserTreasureBoxes> treasureBoxes;
    const PlayerPart<class UserBattleFormations> battleFormations;
    const PlayerPart<class UserUnitGroups> unitGroups;
    const PlayerPart<class UserPvpDecks> pvpDecks;
    const PlayerPart<class UserPvpStats> pvpStats;
    const PlayerPart<class UserCompetitionStats> competitionStats;
    const PlayerPart<class UserUnitPassiveInvens> unitPassiveInvens;
    const PlayerPart<class UserTreasureQuickSlots> treasureQuickSlots;
    const PlayerPart<class UserBattleFields> battleFields;
    const PlayerPart<class UserBattleFieldAttackGroups> battleFieldAttackGroups;
    const PlayerPart<class UserBattleFieldDefenseGroups> battleFieldDefenseGroups;
    const PlayerPart<class UserRaidInfos> raidInfos;
    const PlayerPart<class UserRaidAwakenInfos> raidAwakenInfos;
    const PlayerPart<class UserRaidAwakenAttackInfos> raidAwakenAttackInfos;
    const PlayerPart<class UserRaidAwakenReserves> raidAwakenReserves;
    const PlayerPart<class UserRetrieveDatas> userRetrieveDatas;
    const PlayerPart<class UserUnitRelations> unitRelations;
    const PlayerPart<class UserSeasonPasses> userSeasonPasses;
    const PlayerPart<class UserArenaUnitGroups> userArenaUnitGroups;
    const PlayerPart<class UserArenaLevels> userArenaLevels;
    const PlayerPart<class UserArenaTreasures> userArenaTreasures;
    const PlayerPart<class UserArenaPassives> userArenaPassives;
    const PlayerPart<class UserArenaUnits> userArenaUnits;
    const PlayerPart<class UserArenas> userArenas;
    const PlayerPart<class UserArenaRecords> userArenaRecords;
    const PlayerPart<class UserArenaScenarios> userArenaScenarios;
    const PlayerPart<class UserArenaShopItems> userArenaShopItems;
    const PlayerPart<class UserBattleDeckFormations> userBattleDeckFormations;
    const PlayerPart<class UserQuickBattleDecks> userQuickBattleDecks;
    const PlayerPart<class UserTimeBoxes> userTimeBoxes;
    const PlayerPart<class UserSelectBoxes> userSelectBoxes;
    const PlayerPart<class UserRotationTimeBoxes> userRotationTimeBoxes;
    const PlayerPart<class UserFollowUsers> followUsers;
    const PlayerPart<class UserUnitPassiveInfo> userUnitPassiveInfo;
    const PlayerPart<class UserCumulativePurchaseAmounts> userCumulativePurchaseAmounts;
    const PlayerPart<class UserInteractives> interactives;
    const PlayerPart<class UserInstanceExpedition> instanceExpedition;
    const PlayerPart<class UserDailyGiftHistorys> dailyGiftHistorys;
    const PlayerPart<class UserLinkedGoodses> userLinkedGoodses;
    const PlayerPart<class UserLinkedGoodsNodes> userLinkedGoodsNodes;
    // These come with requests of their own.
    const PlayerPart<class UserBanContents> banContents;
    const PlayerPart<class UserSubScriptions> subScriptions;
    const PlayerPart<class UserRuneSetHistories> userRuneSetHistories;

    // ---- Heroes

    const std::shared_ptr<UserUnit>& kingUnit() const;  // the lord
    // One that the server knows nothing of, equipped for the level. Its serial.
    std::uint64_t AddUnit(int unitID, const std::string& nickName, int unitJobLevel, int unitLevel);

    // ---- Items, by their serials

    // For a slot, or for all. A hero's own treasures can be hidden from others.
    virtual std::vector<std::uint64_t> GetInventoryItems(EnumData::ItemSlotType slotType,
                                                         const UserUnit* userUnit, bool exceptEquipped) const;

    // ---- What the lord and a town's mayor add there, in percent

    int GetFoodHarvestBonus(int townId) const;
    int GetSilverHarvestBonus(int townId) const;
    int GetFoodStorageBonus(int townId) const;
    int GetSilverStorageBonus(int townId) const;
    int GetSafeBonus(int townId) const;
    int GetFoodPlunderBonus(int townId) const;
    int GetSilverPlunderBonus(int townId) const;
    // … and what the lord changes elsewhere, in one of these ranges (EnumData::LeaderEffectRange).
    int GetRefreshTimeBonus(std::span<const int> effectRanges) const;
    int GetOccupationPctBonus(std::span<const int> effectRanges) const;
    int GetGoldCostBonus(std::span<const int> effectRanges) const;
    int GetSilverCostBonus(std::span<const int> effectRanges) const;
    int GetFoodCostBonus(std::span<const int> effectRanges) const;

    // ---- Towns

    std::shared_ptr<class UserUnit> GetMayorUnit(int townId) const;
    // The average level of those who defend it.
    int GetSoldierDeckLevelAvg(int townId) const;
    int GetDefenseDeckLevelAvg(int townId) const;
    // What the nation's stores hold at most.
    int GetUserMaxFood() const;
    int GetUserMaxSilver() const;
    // One that the server has not told of, for an opponent of the game data.
    void AddTown(std::shared_ptr<class UserTown> userTown);

    // ---- The battle that is being prepared or played

    // What the player sends into the war that is on, or else into any; and into the competition, if one is
    // on.
    std::shared_ptr<struct UserPvpDeck> currentUserPvpDeck() const;
    std::shared_ptr<class UserUnitGroup> currentUserUnitGroup() const;
    std::shared_ptr<struct UserBattleFormation> currentUserBattleFormation() const;
    std::shared_ptr<UserPvpDeck> currentUserCompetitionDeck() const;
    std::shared_ptr<UserUnitGroup> currentUserCompetitionUnitGroup() const;  // a friendly match has its own
    std::shared_ptr<UserBattleFormation> currentUserCompetitionBattleFormation() const;

    bool CheckMultiBattleCount() const;  // several battles in a row can still be fought today
    int maxUnitCost() const;             // of a deck's heroes together
    int MaxBattleModeUnitCost(EnumData::BattleMode battleMode) const;
    static std::vector<int> GetMissionIds();  // Missions ids; some modes have places without one: 0
    // How well the player has done before in the scenario or instance that is being played.
    int GetMissionGrade() const;

    // After each reply, with what the player now has.
    engine::Event<int> OnFoodsUpdated, OnSilverUpdated, OnGoldUpdated, OnStampUpdated, OnFameUpdated;
};
