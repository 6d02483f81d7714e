// The battle that the player prepares: chosen as a whole, and forgotten as a whole when another one is
// chosen. A new member needs no more than its value here.
#pragma once

#include <map>
#include <vector>

#include "core/battle/battle_info.h"
#include "core/dictionary.h"
#include "core/enums/battle.h"

struct ComingBattle {
    EnumData::BattleMode mode = EnumData::BattleMode::Scenario;
    int battlemapID = 0;
    int relationId = 0;    // RelationLists id
    int arenaStageId = 0;  // ArenaStages id
    RaidSelectInfo raidSelectInfo = {};
    WorldBossInfo worldBossInfo = {};
    int oldInstanceStamp = 0;  // the player's seals in the instance before the battle

    bool isLoadedBattle = false;   // a saved battle goes on
    bool isRestartBattle = false;  // the last battle is fought again

    // What the server has told of the battle: its serial (0 before that), and items that the player can find.
    std::uint64_t battleSrl = 0;
    std::vector<BattleReward> battleRewardItems = {};

    // What the heroes are picked for: to march now, to help the guild in its siege, or to attack in it later.
    enum class For { march, lend, enlist };
    For deckIsFor = For::march;

    // The places on the map at which units can begin, by their index; each belongs to a squad.
    std::map<int, SlotInfo> spawnInfos = {};

    // A hero who begins at a slot.
    struct UnitPickInfo {
        std::uint64_t srl = 0;
        int unitID = 0;
        bool forceOrManual = false;  // picked by hand, or required by the story
        int order = 0;               // -1 without an order
        bool operator==(const UnitPickInfo&) const = default;
    };
    Dictionary<int, UnitPickInfo> pickedUnitSrls = {};

    // Units ids: heroes whom a story forces into the battle, bans, or has let die, and those in other
    // barracks, while a barracks of the guild war is arranged.
    std::vector<int> pickedByScenarioEventUnits = {}, bannedByScenarioEventUnits = {}, deadUnits = {};
    std::vector<int> unitsInOtherBarracks = {};

    bool operator==(const ComingBattle&) const = default;
};
