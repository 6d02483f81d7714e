/*
 * Feeds a siege script's plan of defence to the siege's defence controller, puts defenders and
 * later reinforcements on the map, and tests whether supporting facilities stand. The slot and
 * tile commands only add data to the controller; the command with the default places adds its own
 * and then has the deck arranged, so it must come after them. Reinforcements keep no progress
 * here: the controller is asked who has already come, and the running battle gives the turn. The
 * facility condition reads the siege flow alone and changes nothing.
 */
#include "script/commands/guild_siege_commands.h"

#include "battle/rules/sides.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/enums/world.h"
#include "guild/siege/guild_siege_war_defence_controller.h"
#include "guild/siege/guild_siege_war_facilities.h"
#include "guild/siege/guild_siege_war_flow_controller.h"

static GuildSiegeWarDefenceController& Defence() { return SiegeFlow().defenceController(); }

void EventCmd634::_Apply() {
    for (const GuildSiegeDefenceSlotInfo& slot : slotInfos) Defence().AddSlotInfo(slot);
}
// The command passes itself, because it carries both the slot's tiles and the orders it inherits
// from DefenceOrders.
void EventCmd636::_Apply() { Defence().AddSlotCoordInfo(*this); }
UnitData* EventCmd637::Place() { return Defence().ArrangeInnerCastle(bfIndex, coord, *this); }
std::vector<UnitData*> EventCmd638::PlaceAll() {
    // The default places must reach the controller before the deck is arranged, or the arranging
    // could not use them.
    for (const GuildSiegeDefenceObjInfo& position : defenceObjects) Defence().AddDefaultPosInfo(position);
    return SiegeFlow().ArrangeDefenceDeckForBattle();
}

namespace {

// A unit that comes to help once, between turnMin and turnMax: the later the turn, the more likely.
struct SpawnUnitInfo {
    // Both ends count: with 2 and 4 the unit can come in turns 2, 3 and 4.
    int turnMin = 0, turnMax = 0;  // turns counted from 0
    int charId = 0;                // Units id
    Zorvik::UnitSide unitSide = Zorvik::UnitSide::OWN;
    Zorvik::ForceFlag turnType = {};  // the side in whose turn the unit comes
    std::string nickName;
    int bfIdx = 0, unitLv = 0, aiType = 0;
    TargetInfo aiTargetUnitInfo;
    IntVector2 aiTargetPos;
    PARAMETERS(turnMin, turnMax, charId, unitSide, turnType, nickName, bfIdx, unitLv, aiType,
               aiTargetUnitInfo, aiTargetPos)

    bool CheckSpawn() const {
        const int turn = runningBattle.currentTurn;
        const std::vector<Zorvik::UnitSide> sides = Util::ForceFalgs2UnitSides(turnType);
        // Only the first side that turnType yields is compared with the owner of the turn; a
        // turnType that yields none never brings the unit.
        if (turn < turnMin || turn > turnMax || sides.empty() || sides[0] != runningBattle.currentTurnOwner)
            return false;
        // The draw is from 0 up to, but not including, the number of turns left. With turnMin 2
        // and turnMax 4 the chance is 1 in 3, then 1 in 2, then certain. The range test above
        // keeps the number at 1 or more.
        return RandomGenerater::Next(turnMax - turn + 1, false) == 0;
    }
};

// Each run of the command brings one of the units at most.
struct EventCmd635 final : PlacementCmd {
    COMMAND(EventCmd635, 635, "SpawnUnitSetting", spawnPosType, spawnCoords, spawnerBfIdx, usePermanentData,
            useSpecSpawnData, spawnUnitInfo)
    EnumData::SpawnPosType spawnPosType = {};
    std::vector<IntVector2> spawnCoords;
    int spawnerBfIdx = 0;
    bool usePermanentData = false;  // the facility's level says who comes
    bool useSpecSpawnData = false;  // one of the facility's special units comes
    std::vector<SpawnUnitInfo> spawnUnitInfo;

protected:
    UnitData* Place() override {
        // Takes the first entry whose bfIdx has not been spawned, so entries come in the order of
        // the list and a later one is not considered before those ahead of it have come. Each
        // entry needs a bfIdx of its own, or it would pass for one already there.
        const auto next = std::ranges::find_if(
            spawnUnitInfo, [](const SpawnUnitInfo& each) { return !Defence().FindSpawned(each.bfIdx); });
        // A null result means that nobody comes in this run; a later run asks the same entry
        // again.
        if (next == spawnUnitInfo.end() || !next->CheckSpawn()) return nullptr;
        IntVector2 tile;
        DefenceOrders orders{Zorvik::UnitDirection::front, next->aiType, next->aiTargetUnitInfo,
                             next->aiTargetPos};
        if (spawnPosType == EnumData::SpawnPosType::SPAWNER) {
            const UnitData* const spawner = Defence().FindObstacle(spawnerBfIdx);
            // Without the obstacle there is neither a tile nor a direction to start from, so
            // nobody comes.
            if (!spawner) return nullptr;
            tile = spawner->gridPos();
            orders.direct = spawner->faceDirection;
        } else {
            // An empty list must be caught before the draw, which needs at least one tile to
            // choose from.
            if (spawnCoords.empty()) return nullptr;
            const int drawn = RandomGenerater::Next(static_cast<int>(spawnCoords.size()), false);
            tile = spawnCoords[static_cast<std::size_t>(drawn)];
        }
        // The entry's position in the list, counted from 0; only SpawnOfFacility uses it.
        const auto index = static_cast<int>(next - spawnUnitInfo.begin());
        const GuildSiegeWarDefenceController::Spawn spawn{.bfIndex = next->bfIdx,
                                                          .unitId = next->charId,
                                                          .level = next->unitLv,
                                                          .isLevelAbsolute = usePermanentData,
                                                          .name = next->nickName,
                                                          .side = next->unitSide,
                                                          .tile = tile};
        // useSpecSpawnData matters only together with usePermanentData; without the latter the
        // unit is placed from the entry's own data.
        return usePermanentData ? Defence().SpawnOfFacility(spawn, index, useSpecSpawnData, orders)
                                : Defence().SpawnNear(spawn, orders);
    }
};

// Whether a facility that supports the attacked one still stands, or has fallen.
struct EventCmd728 final : EventCondition {
    COMMAND(EventCmd728, 728, "CheckBuildingEffect", checkType, targetFacilityCheckType, facilityType,
            facilityId)
    bool checkType = false;  // true: the facility must stand, false: it must have fallen
    EnumData::GuildSiegeBuildingEffectTargetType targetFacilityCheckType = {};
    EnumData::GuildFacilityType facilityType = {};
    int facilityId = 0;

    bool Holds() override {
        GuildSiegeWarFacilityWars* const castle = SiegeFlow().targetCastle();
        // With no castle under attack the condition fails for either checkType.
        if (!castle) return false;
        // In test mode the developers' settings alone say which facilities count, whatever checkType is.
        const auto fits = [this](const GuildSiegeWarFacilityWar& war) {
            // Outside test mode, checkType true accepts a facility that has not fallen (false !=
            // true) and checkType false one that has (true != false).
            return SiegeFlow().HasFallen(war) != (checkType && !SiegeFlow().testMode);
        };
        if (targetFacilityCheckType == EnumData::GuildSiegeBuildingEffectTargetType::ByID) {
            const GuildSiegeWarFacilityWar* const war = castle->GetFacilityById(facilityId);
            // A facility that is not found is treated as standing: the condition holds if it must
            // stand and fails if it must have fallen. The same goes below for an attacked facility
            // without supporters.
            return war ? fits(*war) : checkType;
        }
        const GuildSiegeWarFacilityWar* const attacked = (*castle)[SiegeFlow().controlFacilitySlot];
        if (!attacked || attacked->subFacilities.empty()) return checkType;
        // Every supporter of facilityType must fit. Empty entries and other types are passed over,
        // so if none is of that type the condition holds for either checkType.
        return std::ranges::all_of(attacked->subFacilities, [&](const GuildSiegeWarFacilityWar* sub) {
            return !sub || !sub->IsOf(facilityType) || fits(*sub);
        });
    }
};

}  // namespace
