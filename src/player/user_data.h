// Everything that the game server tells of one player: the account, items, heroes, towns and so on.
#pragma once

#include <memory>
#include <span>

#include "core/enums/battle.h"
#include "core/enums/items.h"
#include "core/json.h"
#include "engine/objects/callback.h"

// A part of a player's data, which is made with it and never replaced. Only the part's own source has
// PLAYER_PART(UserItems), because only there the class has to be complete. Other sources include the headers
// of the parts that they use.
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
    // A plain pointer, because smart ones for so many parts cost each source half a second of compile time.
    T* const m_part;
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

    // The data of a player who takes part in the game, by uid; 0 stands for the player who is logged in.
    // Opponents and sides that the computer plays have data, too. Null for an unknown uid.
    static UserData* Of(std::uint64_t uid = 0);

    // Takes over "myData" of a reply, or another player's data in the same form. Missing members stay as they
    // are.
    void Deserialize(const JsonObject& myData);

    // Call this after the login: it marks everything that the player has as not new.
    void TurnOffUpsertedMark();

    const bool willRegister;  // whether UserDataSet finds this data by the player's uid

    // The parts stand in the order in which Deserialize reads them.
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
    // These parts are read from replies to requests of their own.
    const PlayerPart<class UserBanContents> banContents;
    const PlayerPart<class UserSubScriptions> subScriptions;
    const PlayerPart<class UserRuneSetHistories> userRuneSetHistories;

    // ---- Heroes

    const std::shared_ptr<UserUnit>& kingUnit() const;  // the lord
    // Adds a hero that the server doesn't know, equipped for its level, and returns its serial.
    std::uint64_t AddUnit(int unitID, const std::string& nickName, int unitJobLevel, int unitLevel);

    // ---- Items, by their serials

    // The items for a slot, or for all slots. An option hides treasures that belong to other heroes.
    virtual std::vector<std::uint64_t> GetInventoryItems(EnumData::ItemSlotType slotType,
                                                         const UserUnit* userUnit, bool exceptEquipped) const;

    // ---- Bonuses of the lord and of a town's mayor, in percent

    int GetFoodHarvestBonus(int townId) const;
    int GetSilverHarvestBonus(int townId) const;
    int GetFoodStorageBonus(int townId) const;
    int GetSilverStorageBonus(int townId) const;
    int GetSafeBonus(int townId) const;
    int GetFoodPlunderBonus(int townId) const;
    int GetSilverPlunderBonus(int townId) const;
    // Bonuses of the lord outside of towns, in one of these ranges (EnumData::LeaderEffectRange).
    int GetRefreshTimeBonus(std::span<const int> effectRanges) const;
    int GetOccupationPctBonus(std::span<const int> effectRanges) const;
    int GetGoldCostBonus(std::span<const int> effectRanges) const;
    int GetSilverCostBonus(std::span<const int> effectRanges) const;
    int GetFoodCostBonus(std::span<const int> effectRanges) const;

    // ---- Towns

    std::shared_ptr<class UserUnit> GetMayorUnit(int townId) const;
    // The average level of the soldiers, and of the heroes, who defend a town.
    int GetSoldierDeckLevelAvg(int townId) const;
    int GetDefenseDeckLevelAvg(int townId) const;
    // The capacity of the nation's stores.
    int GetUserMaxFood() const;
    int GetUserMaxSilver() const;
    // Adds a town that the server hasn't told of, for an opponent from the game data.
    void AddTown(std::shared_ptr<class UserTown> userTown);

    // ---- The current battle, or the one that is being prepared

    // The player's deck for the current war, or else the deck for any war; and the deck for the competition,
    // if one is on.
    std::shared_ptr<struct UserPvpDeck> currentUserPvpDeck() const;
    std::shared_ptr<class UserUnitGroup> currentUserUnitGroup() const;
    std::shared_ptr<struct UserBattleFormation> currentUserBattleFormation() const;
    std::shared_ptr<UserPvpDeck> currentUserCompetitionDeck() const;
    // A friendly match has a group of its own.
    std::shared_ptr<UserUnitGroup> currentUserCompetitionUnitGroup() const;
    std::shared_ptr<UserBattleFormation> currentUserCompetitionBattleFormation() const;

    bool CheckMultiBattleCount() const;  // whether the player may still fight several battles in a row today
    int maxUnitCost() const;             // the highest total cost of a deck's heroes
    int MaxBattleModeUnitCost(EnumData::BattleMode battleMode) const;
    static std::vector<int> GetMissionIds();  // Missions ids; 0 in some modes for a place without a mission
    // The player's best result so far in the current scenario or instance.
    int GetMissionGrade() const;

    // Raised after each reply, with the amount that the player has now.
    engine::Event<int> OnFoodsUpdated, OnSilverUpdated, OnGoldUpdated, OnStampUpdated, OnFameUpdated;
};
