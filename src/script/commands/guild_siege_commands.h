// Commands that say how the map of a guild's facility is defended. The script declares slots, each for units,
// towers or other things; tells where they lie; and then lets the defender's deck take its places. The scene
// in which decks are arranged reads the same commands (EventScenario::Find).
#pragma once

#include "core/enums/guild.h"
#include "script/commands/placements.h"

struct GuildSiegeDefenceSlotInfo {
    int slotNumber = 0;
    int bfGroupIdx = 0;  // the group of the map's plan to which the slot's places belong
    EnumData::GuildSiegeObjectType objectType = {};
    std::vector<int> bfIndices;  // an entry for each unit or object that can stand in the slot
    PARAMETERS(slotNumber, bfGroupIdx, objectType, bfIndices)
};
struct GuildSiegeDefenceObjInfo {
    int slotNumber = 0, coordIdx = 0, coordPos = 0;
    PARAMETERS(slotNumber, coordIdx, coordPos)
};

// The computer's orders for a defender.
struct DefenceOrders {
    Zorvik::UnitDirection direct = {};
    int aiType = 0;
    TargetInfo aiTargetUnitInfo;
    IntVector2 aiTargetPos;
};

struct EventCmd634 final : RecordedCmd {
    COMMAND(EventCmd634, 634, "GuildSiegeDefenceSlotSetting", slotInfos)
    std::vector<GuildSiegeDefenceSlotInfo> slotInfos;
    void _Apply() override;
};
using SiegeSlotsCmd = EventCmd634;

// The tiles of a slot.
struct EventCmd636 final : RecordedCmd, DefenceOrders {
    COMMAND(EventCmd636, 636, "GuildSiegeArrangeDefenceSlot", slotNumber, coords, direct, aiType,
            aiTargetUnitInfo, aiTargetPos)
    int slotNumber = 0;
    std::vector<IntRect> coords;  // only the first ten count
    void _Apply() override;
};
using SiegeTilesCmd = EventCmd636;

// A unit that belongs to the facility itself, such as its keep.
struct EventCmd637 final : PlacementCmd, DefenceOrders {
    COMMAND(EventCmd637, 637, "GuildSiegeArrangeDefenceUnit", bfIndex, coord, direct, aiType,
            aiTargetUnitInfo, aiTargetPos)
    int bfIndex = 0;
    IntVector2 coord;

protected:
    UnitData* Place() override;
};
using SiegeUnitCmd = EventCmd637;

// The default places of defenders whom nobody has arranged. The command then puts the deck onto the map.
struct EventCmd638 final : PlacementCmd {
    COMMAND(EventCmd638, 638, "GuildSiegeDefaultPositionSet", defenceObjects)
    std::vector<GuildSiegeDefenceObjInfo> defenceObjects;

protected:
    std::vector<UnitData*> PlaceAll() override;
};
using SiegeDefaultsCmd = EventCmd638;
