// The annihilation war: a week in which players fight the stored decks of others, on formations, for points.
#pragma once

#include <optional>

#include "core/date_time.h"
#include "core/enum.h"
#include "core/enums/units.h"
#include "core/json.h"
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
    int rank = 0, anniPrevRank = 0;  // now, and of the last season, from 1; 0: none
    int tier = 0, point = 0, mmr = 0;
    std::string nationName;
    std::string formationName;  // of its row in BattleFormations
    bool isNpc = false;
    int combatPower = 0;
    UserUnitGroup::UnitList unitList;

    void Read(const JsonObject& json);
    int winningScore() const;  // what a victory brings
    DifficultyType difficulty() const;
};

struct AnnihilationWarMatchInfo {
    std::vector<AnnihilationWarEnemy> enemies;  // players first, the strongest of them before the others
    std::optional<AnnihilationWarEnemy> selectedEnemy;  // stays until another one is chosen
    int refreshGold = 0;                                // for other enemies
    int ticketFee = 0;                                  // gold
    std::uint64_t ticketCooltimeMs = 0;  // after which a ticket comes back; 0 as long as nobody has told
};

class AnnihilationWarManager {
public:
    static AnnihilationWarManager& instance() {
        static AnnihilationWarManager manager;
        return manager;
    }
    AnnihilationWarMatchInfo matchInfo;
    int selectedAnnihilationWarId = 0;  // AnnihilationWars id
    DateTime warEndTime;
    int mmr = 0;  // the player's rating

    void ReadWarInfo(const Reply& reply);
    void ReadOpponents(const Reply& reply);
    TimeSpan SeasonRemainingTime() const;
    bool CanEnterBattle() const;  // some time is left to fight in

    // The deck of the war, into SceneDataPipe: its places, and who stands there.
    void MakeSpawnInfos(const UserBattleFormation& formation) const;
    void ApplyUnitsToPickedUnit() const;
    // Who stands on a cell of somebody's formation: Units id, 0 for nobody.
    static int GetUnitIdAt(const UserData& player, int formationIndex);
    // What the formations of both sides do to those who stand on them.
    static void ApplyBattleFormationPassives();
    // … one formation to those who stand on its cells.
    struct Placed {
        int cell;
        UserUnit* unit;
    };
    static void ApplyPassives(const BattleFormation& formation, const std::vector<Placed>& units,
                              engine::Callback<int(EnumData::BattleFormationEffectType)> valueOf);
};

inline AnnihilationWarManager& WarOfAnnihilation() { return AnnihilationWarManager::instance(); }
