// Carries the settings of the coming battle into its scene, and the outcome back out.
#pragma once

#include <map>
#include <set>

#include "core/battle/battle_info.h"
#include "core/date_time.h"
#include "core/dictionary.h"
#include "core/enums/battle.h"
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

class SceneDataPipe : public Singleton<SceneDataPipe> {
public:
    using BattleMode = EnumData::BattleMode;

    // ---- What kind of battle it is

    BattleMode battleMode() const { return m_battleMode; }
    void SetBattleMode(BattleMode mode);
    engine::Event<> OnBattleModeChanged;
    bool IsInMode(std::initializer_list<BattleMode> modes) const {
        return std::ranges::find(modes, m_battleMode) != modes.end();
    }
    bool isScenarioMode() const { return m_battleMode == BattleMode::Scenario; }
    bool isSiegeMode() const { return m_battleMode == BattleMode::Siege; }
    bool isInstanceMode() const { return m_battleMode == BattleMode::Instance; }
    bool isShamMode() const { return m_battleMode == BattleMode::Sham; }
    bool isDefenseDeckMode() const { return m_battleMode == BattleMode::DefenseDeck; }
    bool isTutorialMode() const { return m_battleMode == BattleMode::Tutorial; }
    bool isAnnihilationWarMode() const { return m_battleMode == BattleMode::AnnihilationWar; }
    bool isThousandBattleMode() const { return m_battleMode == BattleMode::ThousandBattle; }
    bool isBattleFieldMode() const { return m_battleMode == BattleMode::BattleField; }
    bool isBattleFieldDefenseMode() const { return m_battleMode == BattleMode::BattleFieldDefenseDeck; }
    bool isRaidMode() const { return m_battleMode == BattleMode::Raid; }
    bool isGuildSiegeWarMode() const { return m_battleMode == BattleMode::GuildSiegeWar; }
    bool isGuildSiegeWarDefenceMode() const { return m_battleMode == BattleMode::GuildSiegeWarDefenceDeck; }
    bool isGuildSiegeWarShamMode() const { return m_battleMode == BattleMode::GuildSiegeWarSham; }
    bool isCompetitionAnnihilationMode() const {
        return m_battleMode == BattleMode::Competition_Annihilation;
    }
    bool isCompetitionBrawlMode() const { return m_battleMode == BattleMode::Competition_Brawl; }
    bool isWorldBossMode() const { return m_battleMode == BattleMode::WorldBoss; }
    bool isRelationMode() const { return m_battleMode == BattleMode::Relation; }
    bool isGuildWarMode() const { return m_battleMode == BattleMode::GuildWar; }
    bool isArenaMode() const { return m_battleMode == BattleMode::Arena; }
    bool isInstanceExpeditionMode() const { return m_battleMode == BattleMode::InstanceExpeditionDeck; }
    // Against another player, in real time: all competitions are.
    static bool IsCompetitionMode(BattleMode mode) {
        return mode == BattleMode::Competition_Annihilation || mode == BattleMode::Competition_Brawl;
    }
    bool isMultiplayMode() const { return IsCompetitionMode(m_battleMode); }

    // What a mode's battles have besides. None when nobody has said.
    EnumData::BattleOption GetBattleOption(BattleMode mode) const { return m_battleOptions.Get(mode); }
    void SetBattleOption(BattleMode mode, EnumData::BattleOption option) { m_battleOptions[mode] = option; }
    bool IsOnBattleOption(EnumData::BattleOption option) const {
        return (ToInt(GetBattleOption(m_battleMode)) & ToInt(option)) != 0;
    }

    // ---- Where it is, and about what

    std::shared_ptr<UserTown> opponentTown;  // as the opponent's data tells of it; none when that has no town
    // After that data has come: the town that the world map is about, or else one that is the opponent's.
    void SetOpponentTown();

    int battlemapID = 0;
    int tutorialId = 0;         // the step that is played (TutorialFlows)
    int storybookId = 6100002;  // Storybooks id
    int scenarioId = 0;         // Scenarios id
    int relationId = 0;         // RelationLists id
    int arenaStageId = 0;       // ArenaStages id
    RaidSelectInfo raidSelectInfo;
    WorldBossInfo worldBossInfo;
    LastInstanceInfo lastInstanceInfo;
    int oldInstanceStamp = 0;  // the grade that the player had in the instance before

    // As the game data has it: its map, the script that leads it, and what the place is called. What a mode
    // doesn't have is left as it is.
    void GetScriptData(int& battleMapId, std::string& eventScript, std::string& placeName) const;
    int GetBattleLimitTurn() const;  // that of the battle itself, once it goes on
    // Incidents that the game plays one after the other, or again and again.
    EnumData::AutoInstanceType autoInstanceProcessType = EnumData::AutoInstanceType::Normal;
    bool willExpBoost = false;  // the player wants to pay for twice the experience in them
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
    bool isLoadedBattle = false;   // one that was left goes on
    bool isRestartBattle = false;  // the one before, once more

    // ---- From battle to battle

    // Before the player chooses whom to send. Somebody who fights again sends the same.
    void ClearInfo(bool restart);
    // The battle has begun, and isn't one that goes on.
    void InitBattleInfo();
    BattleMode lastBattleMode = BattleMode::None;
    EnumData::ScenarioModeLevel lastScenarioModeLevel = EnumData::ScenarioModeLevel::Normal;
    DateTime battleStartDateTime;
    // The storybook whose first ending this battle can lead to; 0 when there is none.
    void InitStoryBookFirstEnding();
    int storybookFirstEndingId = 0;

    // ---- Whom the player sends

    // The average level of those whom the player sends, by which the computer's units are as strong as they
    // are.
    int deckLevelAvg = 0;

    // The places on the map at which units can begin, by their index; each belongs to a squad.
    std::map<int, SlotInfo> spawnInfos;
    std::optional<int> GetSquadIndex(int bfIndex) const;  // from 1
    std::optional<int> GetSquadOfUnit(std::uint64_t srl) const;
    int GetNumSquads() const;
    int GetNumSlotInSquad(int squad) const;
    std::optional<int> GetEmptySlot() const;  // the first

    // Who begins there.
    struct UnitPickInfo {
        std::uint64_t srl = 0;
        int unitID = 0;
        bool forceOrManual = false;  // by the player's own hand, or because there is no choice
        int order = 0;               // -1 when none is given
    };
    Dictionary<int, UnitPickInfo> pickedUnitSrls;
    // In place of whoever is there. Without a place: in the first free one, unless the unit has one.
    void PickUnit(std::uint64_t srl, int unitID, bool forceOrManual, int bfIndex = -1, int order = -1);
    void UnpickUnit(std::uint64_t srl);
    bool IsPicked(std::uint64_t srl) const { return GetBFIndex(srl).has_value(); }
    std::optional<int> GetBFIndex(std::uint64_t unitSrl) const;
    std::optional<int> GetPickedUnitID(int bfIndex) const;
    std::optional<std::uint64_t> GetPickedUnitSrl(int bfIndex) const;
    // Of those at that place and right before it, the last one who lives.
    std::optional<std::uint64_t> GetSurvivalUnitSrl(int bfIndex) const;
    int GetAlivePickedUnitCount() const;
    int GetMaxUnit() const;  // so many at most
    int GetRemainedSlotCount() const { return GetMaxUnit() - static_cast<int>(pickedUnitSrls.size()); }
    int GetBattleUnitCount() const;  // that fight
    // The heroes whom the player has chosen for competitions, or for a friendly match.
    void ApplyMultiplayUnitsToPickedUnit();
    void ApplyCompetitionFriendlyUnitsPicked();

    // Whom the mode lets in, who of them can still be chosen, and the best of those for all free places.
    std::vector<UserUnit*> GetUnits() const;
    std::vector<UserUnit*> GetAutoAssignCandidates() const;
    bool IsUsedInMode(const UserUnit& unit) const;  // another battle of the mode keeps the hero busy
    void AutoAssignDeck(bool checkCost, EnumData::SortType sorting = EnumData::SortType::BAT);
    std::vector<int> unitsInOtherBarracks;  // Units ids, while a barracks of the guild war is arranged

    // One of the player's heroes; in the arena the serial is that of what its run has handed out.
    UserUnit* GetUserUnit(std::uint64_t srl) const;
    std::vector<UserUnit*> GetPickedUserUnits() const;
    int GetPickedUnitCosts() const;
    int GetPickedUnitAverageLvel() const;
    int GetPickedUnitCombatPower() const;
    bool CheckAllPickedUnitEquipmentAvailable() const;  // the classic scenario shuts off none of it
    // For requests.
    std::string GetPickedUnitSrlsString() const;
    std::string GetPickedUnitIdsString() const;
    std::string GetPickedUnitCombatPowerData(bool includeStatisticsData) const;

    // What it costs to send them: food, and gold for those who are too tired.
    int GetNeedAttackFood(bool restart);  // throws in modes that only arrange units
    int paidNeedAttackFood = 0;           // the same before the leader's bonus
    struct EnergyCost {
        std::vector<std::uint64_t> units;
        int gold = 0;
    };
    EnergyCost GetNeedEnergyUnitSrlsForCostOnPickedUnits() const;

    // ---- Whom a story wants to see there, or doesn't: Units ids

    std::vector<int> pickedByScenarioEventUnits, bannedByScenarioEventUnits, deadUnits;
    void AddPickUnitByScenarioEvent(int unitId);
    void AddDeadUnitList(int unitId);
    bool CheckDeadUnit(int unitId) const { return std::ranges::count(deadUnits, unitId) > 0; }
    bool IsForcePickByScenario(int unitId) const;
    bool IsBannedByScenario(int unitId) const;
    std::vector<int> GetAbsentUnits() const;  // those whom the player doesn't have
    std::string GetAbsentUnitNames() const;
    int CheckUnitEnergyCost() const;  // the first who is too tired; 0: nobody
    std::vector<UserUnit*> GetShowedUnitsOnDeck() const;
    // As the deck is opened, those about whom there is no choice are in it.
    void PickInitialUnits(bool includeDefendingUnits, bool includeForcePickUnits);

    // A town's defence takes nobody who has another town to care for.
    bool IsDefenseTownMayor(int unitId) const;
    bool IsBannedByMayor(const UserUnit& unit) const;
    bool IsDefenseUnit(const UserUnit& unit) const;

    // ---- What the server lets the player find in this battle

    std::vector<BattleReward> battleRewardItems;
    void DeserializeBattleRewards(const json::value& rewards);  // of the reply with which it begins
    // Takes the next item of that set, if one is left; and gives it back when that is undone.
    const RewardInfo* GetBattleItem(int rewardId);
    void GiveBackBattleItem(int rewardId, const RewardInfo& rewardInfo);

    // ---- A battle that is kept on the device, so that it can be left and gone on with

    bool isBattleSave() const;          // such a one is being played …
    std::uint64_t battleSrl = 0;        // its serial on the server
    std::string exceptionWhileLoading;  // why it can't go on; empty when nothing was wrong
    json::value myData;                 // the player's data as the login has told it, until it goes on
    json::value opponentData;           // of the player whose town is attacked, as the server has told it
    // All that it was begun with, for its header.
    void WriteInvariants(OptimizedBinaryWriter& writer) const;
    bool ReadInvariants(OptimizedBinaryReader& reader);
    static std::string ReadSavedAuthId(OptimizedBinaryReader& reader);  // whose it is

    // The level at which all heroes fight, in the arena and the classic scenario; 0: each at its own.
    int defaultUnitCustomLevel = 0;
    bool isUsingUnitCustomLevel() const {
        return defaultUnitCustomLevel != 0 && (isScenarioClassicMode() || isArenaMode());
    }

    // All that the classic scenario changes, and back again.
    void SetScenarioClassicMode();
    void ResetScenarioClassicMode(bool resetUnits);
    // What it shuts off: research, and kinds of treasures and all runes of some sides.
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
    int highestDamage = 0;    // that the player has dealt at once
    // Of a story: which of its branches scripts have shut, in the order in which they asked, and the
    // scenarios that this locks; where it goes on.
    std::vector<bool> scenarioBlock;
    std::vector<int> lockScenarioIds;
    int nextScenarioId = 0;

private:
    void AssignLineByLine();
    void SetForcePickUnitOnEntryDeck();
    void SetForcePickUnitFromBattleScript();

    BattleMode m_battleMode = BattleMode::Scenario;
    Dictionary<BattleMode, EnumData::BattleOption> m_battleOptions;
};

inline SceneDataPipe& TheBattle() { return SceneDataPipe::instance(); }
