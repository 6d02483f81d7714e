// What the players of a match decide. Nobody carries out a decision at once: it goes to the match's server as
// a control, comes back to everybody with its place in their order, and happens there on each client alike.
#pragma once

#include "core/battle/running_battle.h"
#include "core/enums/units.h"
#include "core/int_vector2.h"
#include "core/json.h"

namespace BattlePlay {

ENUM(ControlType, SelectUnit, SelectTile, SetAttackState, SetPincerState, Attack, SkillAttack, AIActionMove,
     AIActionAttack, AIActionSkill, Cancel, CompleteAction, UserSpell, UserSpellCheat, UseItem, SkipTurn,
     VerifyAction, UnitTag, None)

// A unit as both clients know it: by the camp of its player, never by its side.
struct UnitInCamp {
    EnumData::CampLocation slot = EnumData::CampLocation::Left;
    int unitId = 0;  // 0: nobody
};

struct BattleControl {
    std::uint64_t uid = 0;  // whose it is
    // What comes from others can be a number that no member stands for.
    ControlType type = ControlType::None;
    int controlIdx = 0;  // its place in the order
    int randomIdx = 0;   // where the random list stood
    ControlStatus status = ControlStatus::IDLE;
    UnitInCamp unit, target;
    int tileIdx = 0, skillId = 0, itemId = 0;
    IntVector2 mouseGridPos;
    int turnIdx = 0;      // the unit turn in which it was made
    int remainedSec = 0;  // … and what was left of that
    // Whom a player's spell is aimed at, with their sides as its caster sees them.
    std::vector<int> targetUnitSides, targetUnitIds;

    bool applied = false;  // here

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

struct BattleSticker {
    std::uint64_t uid = 0;
    int stickerId = 0, turnIdx = 0, remainedSec = 0;
    bool applied = false;  // was shown here

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

}  // namespace BattlePlay
