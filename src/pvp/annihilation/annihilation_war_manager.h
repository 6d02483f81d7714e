// The annihilation war: for a week, players fight the stored decks of others for points. The decks stand on
// formations.
#pragma once

#include <optional>

#include "core/date_time.h"
#include "core/enum.h"
#include "core/enums/units.h"
#include "core/json.h"
#include "core/of_player.h"
#include "engine/objects/callback.h"
#include "player/units/user_unit_groups.h"

class Reply;
class UserData;
class UserUnit;
struct BattleFormation;
struct UserBattleFormation;

struct AnnihilationWarEnemy {
    CLASS_ENUM(DifficultyType, Easy, Normal, Hard)
    std::uint64_t userId = 0;
    int rank = 0, anniPrevRank = 0;  // places of this season and the last one, from 1; 0: none
    int tier = 0, point = 0, mmr = 0;
    std::string nationName;
    std::string formationName;  // BattleFormations name
    bool isNpc = false;
    int combatPower = 0;
    UserUnitGroup::UnitList unitList;

    void Read(const JsonObject& json);
    int winningScore() const;  // points that a victory brings
    DifficultyType difficulty() const;
};

struct AnnihilationWarMatchInfo {
    std::vector<AnnihilationWarEnemy> enemies;  // players before computer opponents, the most points first
    std::optional<AnnihilationWarEnemy> selectedEnemy;  // kept until another enemy is selected
    int refreshGold = 0;                                // price of finding other enemies
    int ticketFee = 0;                                  // price of a ticket in gold
    std::uint64_t ticketCooltimeMs = 0;  // time until a ticket is restored; 0 until the server has told it
};

class AnnihilationWarManager {
public:
    static AnnihilationWarManager& instance() {
        static OfPlayer<AnnihilationWarManager> manager;
        return *manager;
    }
    AnnihilationWarMatchInfo matchInfo;
    int selectedAnnihilationWarId = 0;  // AnnihilationWars id
    DateTime warEndTime;
    int mmr = 0;  // the player's rating

    void ReadWarInfo(const Reply& reply);
    void ReadOpponents(const Reply& reply);
    TimeSpan SeasonRemainingTime() const;
    bool CanEnterBattle() const;  // enough time is left for a battle

    // Copies the war's deck into SceneDataPipe: MakeSpawnInfos its places, ApplyUnitsToPickedUnit its heroes.
    void MakeSpawnInfos(const UserBattleFormation& formation) const;
    void ApplyUnitsToPickedUnit() const;
    // Units id of the hero on a cell of the player's formation; 0: none.
    static int GetUnitIdAt(const UserData& player, int formationIndex);
    // Applies the passives of both sides' formations to the heroes on them.
    static void ApplyBattleFormationPassives();
    // A hero on a cell of a formation, for ApplyPassives.
    struct Placed {
        int cell;
        UserUnit* unit;
    };
    static void ApplyPassives(const BattleFormation& formation, const std::vector<Placed>& units,
                              engine::Callback<int(EnumData::BattleFormationEffectType)> valueOf);
};

inline AnnihilationWarManager& WarOfAnnihilation() { return AnnihilationWarManager::instance(); }
