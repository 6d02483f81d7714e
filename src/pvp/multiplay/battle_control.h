// The controls of a match: what its players decide. Nobody carries out a control at once: it goes to the
// match's server, comes back to everybody with its place in the order, and happens there on each client
// alike.
#pragma once

#include "core/battle/running_battle.h"
#include "core/enums/units.h"
#include "core/int_vector2.h"
#include "core/json.h"

namespace BattlePlay {

ENUM(ControlType, SelectUnit, SelectTile, SetAttackState, SetPincerState, Attack, SkillAttack, AIActionMove,
     AIActionAttack, AIActionSkill, Cancel, CompleteAction, UserSpell, UserSpellCheat, UseItem, SkipTurn,
     VerifyAction, UnitTag, None)

// A unit as both clients know it: by the camp of its player, because each client sees its own player's side
// as OWN.
struct UnitInCamp {
    EnumData::CampLocation slot = EnumData::CampLocation::Left;
    int unitId = 0;  // 0: nobody
};

struct BattleControl {
    std::uint64_t uid = 0;  // the player who has decided it
    // Controls of other clients can carry a type without a member here.
    ControlType type = ControlType::None;
    int controlIdx = 0;  // place in the order of the match's controls
    int randomIdx = 0;   // position in the random list when the control was made
    ControlStatus status = ControlStatus::IDLE;
    UnitInCamp unit, target;
    int tileIdx = 0, skillId = 0, itemId = 0;
    IntVector2 mouseGridPos;
    int turnIdx = 0;      // the unit turn in which it was made
    int remainedSec = 0;  // seconds that were left of that turn
    // The units that a player's spell is aimed at, with their sides as its caster sees them.
    std::vector<int> targetUnitSides, targetUnitIds;

    bool applied = false;  // carried out on this client

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

struct BattleSticker {
    std::uint64_t uid = 0;
    int stickerId = 0, turnIdx = 0, remainedSec = 0;
    bool applied = false;  // shown on this client

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

}  // namespace BattlePlay
