// Orders to units from the player's taps, from the computer, or from the opponent of a match, whose client
// can say anything. An order is checked here, and carried out here.
#pragma once

#include <optional>

#include "core/battle/running_battle.h"
#include "core/enum.h"
#include "core/int_vector2.h"
#include "engine/objects/routine.h"

class UnitData;

struct Order {
    CLASS_ENUM(Deed, Go, Stay, Attack, Skill, Item)  // after Go the unit can still act

    Deed deed;
    UnitData& unit;
    UnitData* target = nullptr;              // none for Go and Stay
    std::optional<IntVector2> from = {};     // the tile to which the unit goes first
    int skillId = 0, itemId = 0;             // a skill that comes from an item has both
    bool isAlone = false;                    // the player has chosen that nobody joins in the attack
    std::optional<IntVector2> landing = {};  // the tile to which the skill carries the unit
};

namespace Orders {

// Why an order can't be carried out, for the log; none when it can. The check draws no random numbers.
const char* WhyNot(const Order& order);

// Lets the unit go and act; what the order brings about goes on by itself. The order must have passed WhyNot.
engine::Routine CarryOut(Order order);
// Carries the order out if WhyNot lets it pass, and else answers the reason.
const char* Start(const Order& order);
// Gives an order of the player, for which a match's server is asked first. False when nothing comes of it.
bool Give(const Order& order);

// ---- Taps on tiles

// Carries out a tap for the selected unit, depending on the control status: the unit goes there, strikes the
// unit there, or aims.
void TapTile(UnitData& unit, IntVector2 gridPos);
// The statuses in which TapTile does something. All clients of a match see those taps; what is chosen from
// lists is the player's own affair until it is an order.
bool IsShared(ControlStatus status);
// An attack or a skill that strikes an area waits for a second tap on the same target. A tap on another
// target aims at that one.
void AimAt(UnitData& target, ControlStatus status);

}  // namespace Orders
