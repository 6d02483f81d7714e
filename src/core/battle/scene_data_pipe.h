// Carries the settings of the coming battle into its scene, and the outcome back out. What needs the player's
// records or the modes is worked out in battle/deck/.
//
// What the player chooses anew for each battle is a member of ComingBattle, and ends with the next choice.
// The members here outlast a battle: places in lobbies, the player's options, the outcome, what the server
// has told.
#pragma once

#include <set>

#include "core/battle/coming_battle.h"
#include "core/client_const.h"
#include "core/date_time.h"
#include "core/enums/items.h"
#include "core/enums/missions.h"
#include "core/enums/screens.h"
#include "core/enums/sides.h"
#include "core/enums/world.h"
#include "core/json.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

class OptimizedBinaryReader;
class OptimizedBinaryWriter;
class UserTown;
class UserUnit;

class SceneDataPipe : public Singleton<SceneDataPipe>, public ComingBattle {
public:
    using BattleMode = EnumData::BattleMode;

    // Chooses the next battle: whatever isn't named begins anew. Answers the battle that was chosen before.
    ComingBattle Prepare(ComingBattle next);

    // ---- The kind of battle

    BattleMode battleMode() const { return mode; }
    void SetBattleMode(BattleMode mode);
    engine::Event<> OnBattleModeChanged;
    bool IsInMode(std::initializer_list<BattleMode> modes) const {
        return std::ranges::find(modes, mode) != modes.end();
    }
    bool isScenarioMode() const { return mode == BattleMode::Scenario; }
    bool isSiegeMode() const { return mode == BattleMode::Siege; }
    bool isInstanceMode() const { return mode == BattleMode::Instance; }
    bool isShamMode() const { return mode == BattleMode::Sham; }
    bool isDefenseDeckMode() const { return mode == BattleMode::DefenseDeck; }
    bool isTutorialMode() const { return mode == BattleMode::Tutorial; }
    bool isAnnihilationWarMode() const { return mode == BattleMode::AnnihilationWar; }
    bool isThousandBattleMode() const { return mode == BattleMode::ThousandBattle; }
    bool isBattleFieldMode() const { return mode == BattleMode::BattleField; }
    bool isBattleFieldDefenseMode() const { return mode == BattleMode::BattleFieldDefenseDeck; }
    bool isRaidMode() const { return mode == BattleMode::Raid; }
    bool isGuildSiegeWarMode() const { return mode == BattleMode::GuildSiegeWar; }
    bool isGuildSiegeWarDefenceMode() const { return mode == BattleMode::GuildSiegeWarDefenceDeck; }
    bool isGuildSiegeWarShamMode() const { return mode == BattleMode::GuildSiegeWarSham; }
    bool isCompetitionAnnihilationMode() const { return mode == BattleMode::Competition_Annihilation; }
    bool isCompetitionBrawlMode() const { return mode == BattleMode::Competition_Brawl; }
    bool isWorldBossMode() const { return mode == BattleMode::WorldBoss; }
    bool isRelationMode() const { return mode == BattleMode::Relation; }
    bool isGuildWarMode() const { return mode == BattleMode::GuildWar; }
    bool isArenaMode() const { return mode == BattleMode::Arena; }
    bool isInstanceExpeditionMode() const { return mode == BattleMode::InstanceExpeditionDeck; }
    // Whether the mode is a real-time match against another player: all competitions are.
    static bool IsCompetitionMode(BattleMode mode) {
        return mode == BattleMode::Competition_Annihilation || mode == BattleMode::Competition_Brawl;
    }
    bool isMultiplayMode() const { return IsCompetitionMode(mode); }

    // The extra option of the mode's battles; None when nothing was set.
    EnumData::BattleOption GetBattleOption(BattleMode mode) const { return m_battleOptions.Get(mode); }
    void SetBattleOption(BattleMode mode, EnumData::BattleOption option) { m_battleOptions[mode] = option; }
    bool IsOnBattleOption(EnumData::BattleOption option) const {
        return (ToInt(GetBattleOption(mode)) & ToInt(option)) != 0;
    }

    // ---- The place and the object of the battle

    // the opponent's town, from the opponent's data; none when the opponent has no town
    std::shared_ptr<UserTown> opponentTown;
    // Chooses the opponent's town, after the opponent's data has come: the town that the world map is about,
    // or else any other.
    void SetOpponentTown();

    int tutorialId = 0;                               // TutorialFlows id of the step that is played
    int storybookId = ClientConst::STORYBOOK_ZORVIK;  // Storybooks id
    int scenarioId = 0;                               // Scenarios id
    LastInstanceInfo lastInstanceInfo;

    // The battle's map, script and place, as the game data tells them. Values that the mode doesn't have stay
    // as they are.
    void GetScriptData(int& battleMapId, std::string& eventScript, std::string& placeName) const;
    int GetBattleLimitTurn() const;  // the running battle's limit, or that of the coming battle's map
    // How instances are played: by hand, one after the other, or again and again.
    EnumData::AutoInstanceType autoInstanceProcessType = EnumData::AutoInstanceType::Normal;
    bool willExpBoost = false;  // the player pays for twice the experience in automatic runs
    bool isSequentialInstanceMode() const {
        return isInstanceMode() && autoInstanceProcessType == EnumData::AutoInstanceType::Sequential;
    }
    EnumData::ScenarioModeLevel scenarioModeLevel = EnumData::ScenarioModeLevel::Normal;
    bool isScenarioClassicMode() const {
        return isScenarioMode() && scenarioModeLevel == EnumData::ScenarioModeLevel::Classic;
    }
    bool isScenarioHardMode() const {
        return isScenarioMode() && scenarioModeLevel == EnumData::ScenarioModeLevel::Hard;
    }

    // ---- Clearing the data between battles

    // Called before the player chooses heroes. A restart keeps the choice, and what it is about.
    void ClearInfo(bool restart);
    // Called when a new battle has begun; not for a saved one.
    void InitBattleInfo();
    BattleMode lastBattleMode = BattleMode::None;
    EnumData::ScenarioModeLevel lastScenarioModeLevel = EnumData::ScenarioModeLevel::Normal;
    DateTime battleStartDateTime;
    // The storybook whose first ending this battle can lead to; 0 when there is none.
    void InitStoryBookFirstEnding();
    int storybookFirstEndingId = 0;

    // ---- Heroes whom the player sends

    // The average level of the picked heroes, which sets the level of the computer's units.
    int deckLevelAvg = 0;

    std::optional<int> GetSquadIndex(int bfIndex) const;  // from 1
    std::optional<int> GetSquadOfUnit(std::uint64_t srl) const;
    int GetNumSquads() const;
    int GetNumSlotInSquad(int squad) const;
    std::optional<int> GetEmptySlot() const;  // the first free slot

    // Replaces the hero at the slot. Without a slot the hero takes the first free one, or keeps his own.
    void PickUnit(std::uint64_t srl, int unitID, bool forceOrManual, int bfIndex = -1, int order = -1);
    void UnpickUnit(std::uint64_t srl);
    bool IsPicked(std::uint64_t srl) const { return GetBFIndex(srl).has_value(); }
    std::optional<int> GetBFIndex(std::uint64_t unitSrl) const;
    std::optional<int> GetPickedUnitID(int bfIndex) const;
    std::optional<std::uint64_t> GetPickedUnitSrl(int bfIndex) const;
    // The last survivor among the heroes at that slot and right before it.
    std::optional<std::uint64_t> GetSurvivalUnitSrl(int bfIndex) const;
    int GetAlivePickedUnitCount() const;
    int GetMaxUnit() const;  // the greatest number of heroes who can march
    int GetRemainedSlotCount() const { return GetMaxUnit() - static_cast<int>(pickedUnitSrls.size()); }
    int GetBattleUnitCount() const;  // the number of heroes who fight
    // Picks the heroes whom the player has chosen for competitions, or for a friendly match.
    void ApplyMultiplayUnitsToPickedUnit();

    // The heroes whom the mode lets in, those who can still be picked, and the best of them for all free
    // slots.
    std::vector<UserUnit*> GetUnits() const;
    std::vector<UserUnit*> GetAutoAssignCandidates() const;
    bool IsUsedInMode(const UserUnit& unit) const;  // another battle of the mode keeps the hero busy
    void AutoAssignDeck(bool checkCost, EnumData::SortType sorting = EnumData::SortType::BAT);

    // One of the player's heroes; in the arena, one of the run's.
    UserUnit* GetUserUnit(std::uint64_t srl) const;
    std::vector<UserUnit*> GetPickedUserUnits() const;
    int GetPickedUnitCosts() const;
    int GetPickedUnitAverageLvel() const;
    int GetPickedUnitCombatPower() const;
    // true when the classic scenario shuts off nothing that the heroes wear
    bool CheckAllPickedUnitEquipmentAvailable() const;
    // Lists of the picked heroes, for requests.
    std::string GetPickedUnitSrlsString() const;
    std::string GetPickedUnitIdsString() const;
    std::string GetPickedUnitCombatPowerData(bool includeStatisticsData) const;

    // The price of the march: food, and gold for heroes without energy.
    int GetNeedAttackFood(bool restart);  // throws in modes that only arrange units
    int paidNeedAttackFood = 0;           // the food before the leader's bonus
    struct EnergyCost {
        std::vector<std::uint64_t> units;
        int gold = 0;
    };
    EnergyCost GetNeedEnergyUnitSrlsForCostOnPickedUnits() const;

    // ---- Heroes whom a story forces into the battle or bans (Units ids)

    void AddPickUnitByScenarioEvent(int unitId);
    void AddDeadUnitList(int unitId);
    bool CheckDeadUnit(int unitId) const { return std::ranges::count(deadUnits, unitId) > 0; }
    bool IsForcePickByScenario(int unitId) const;
    bool IsBannedByScenario(int unitId) const;
    std::vector<int> GetAbsentUnits() const;  // heroes whom the story wants and the player doesn't have
    std::string GetAbsentUnitNames() const;
    int CheckUnitEnergyCost() const;  // the first picked hero without enough energy; 0 for none
    std::vector<UserUnit*> GetShowedUnitsOnDeck() const;
    // Picks the heroes about whom the player has no choice, when the deck opens.
    void PickInitialUnits(bool includeDefendingUnits, bool includeForcePickUnits);

    // Mayors of other towns can't defend this one.
    bool IsDefenseTownMayor(int unitId) const;
    bool IsBannedByMayor(const UserUnit& unit) const;
    bool IsDefenseUnit(const UserUnit& unit) const;

    // ---- Items that the player can find in this battle

    // takes the rewards from the reply that begins the battle
    void DeserializeBattleRewards(const json::value& rewards);
    // Takes the next item of the set, if one is left. Undo gives it back.
    const RewardInfo* GetBattleItem(int rewardId);
    void GiveBackBattleItem(int rewardId, const RewardInfo& rewardInfo);

    // ---- A battle that is kept on the device, so that it can be left and gone on with

    bool isBattleSave() const;          // whether the battle that is played is saved on the device
    std::string exceptionWhileLoading;  // why the saved battle can't go on; empty when nothing was wrong
    json::value myData;        // the player's data from the login, kept until the saved battle goes on
    json::value opponentData;  // the attacked player's data, as the server has told it
    // The settings that the battle was begun with, for its save.
    void WriteInvariants(OptimizedBinaryWriter& writer) const;
    bool ReadInvariants(OptimizedBinaryReader& reader);
    static std::string ReadSavedAuthId(OptimizedBinaryReader& reader);  // the id of the save's player

    // The level at which all heroes fight, in the arena and the classic scenario; 0 for their own levels.
    int defaultUnitCustomLevel = 0;
    bool isUsingUnitCustomLevel() const {
        return defaultUnitCustomLevel != 0 && (isScenarioClassicMode() || isArenaMode());
    }

    // Sets and takes back all that the classic scenario changes.
    void SetScenarioClassicMode();
    void ResetScenarioClassicMode(bool resetUnits);
    // Things that the classic scenario shuts off: research, kinds of treasures, and the runes of some sides.
    std::set<int> techIDsToRestrict;
    std::set<EnumData::TreasureType> treasureFilterTypeRestriction;
    std::set<Zorvik::UnitSide> treasureFilterUnitSideRestriction, runeFilterUnitSideRestriction;
    bool CanUseTech(int techId) const;
    bool CanUseTreasure(EnumData::TreasureType treasureType, Zorvik::UnitSide unitSide) const;
    bool CanUseRune(Zorvik::UnitSide unitSide) const;

    // ---- The outcome

    EnumData::BattleResult lastBattleResult = EnumData::BattleResult::NONE;
    bool isWin() const { return lastBattleResult == EnumData::BattleResult::WIN; }
    int battleDefeatSeq = 0;  // defeats in a row
    int highestDamage = 0;    // the greatest damage that the player has dealt at once
    // The outcome of a story: the branches that scripts have shut, in the order in which they asked, the
    // scenarios that this locks, and the next scenario.
    std::vector<bool> scenarioBlock;
    std::vector<int> lockScenarioIds;
    int nextScenarioId = 0;

private:
    void AssignLineByLine();
    void SetForcePickUnitOnEntryDeck();
    void SetForcePickUnitFromBattleScript();

    using ComingBattle::mode;  // changed by SetBattleMode, which tells those who wait for it
    Dictionary<BattleMode, EnumData::BattleOption> m_battleOptions;
};

inline SceneDataPipe& TheBattle() { return SceneDataPipe::instance(); }
