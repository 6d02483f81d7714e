#pragma once

#include <span>

#include "data/columns.h"

// A formation: its grid, the cells of the deck's slots and its effects.
struct BattleFormation {
    Text name;  // also what the player's records call the formation by
    int id;
    int width;          // columns of the formation grid
    int height;         // rows of the grid; sent with the deck
    int frontLine;      // rows of the grid in the front line
    int middleLine;     // rows in the middle line; what is left is the rear
    int rearLine;       // only sent with the deck, as the next three
    int front;          // sent with the deck, not read otherwise
    int middle;         // sent with the deck, not read otherwise
    int rear;           // sent with the deck, not read otherwise
    Ints formationIdx;  // for each deck slot, in slot order, the grid cell that its unit stands on
    int goodType;       // goods type (EnumData::GoodsType) paid to buy the formation
    int cost;           // amount of that goods paid to buy the formation; also shown on the formation presets
    Ints effectType;    // up to five effects, EnumData::BattleFormationEffectType
    Ints effectTarget;  // same positions: the units the effect reaches, EnumData::BattleFormationTarget
    Ints effectAttribute;  // same positions: what the effect changes, EnumData::BattleFormationAttribute
    Ints effectValue;      // value at level 0
    COLUMNS(name, id, width, height, frontLine, middleLine, rearLine, front, middle, rear, formationIdx,
            goodType, cost, effectType, effectTarget, effectAttribute, effectValue)
};

// A level of a formation. The rows of one formation stand in the order of its levels, from 0.
struct BattleFormationFunc {
    int id, lv;
    int formationId;  // the BattleFormations id whose level this row is; the grouping key
    Ints goodType;    // goods types (EnumData::GoodsType) of the cost of raising the formation
    Ints cost;        // paired with goodType: the amounts
    int techId;       // the research (tech id) that this level needs
    int needLv;       // the research level needed
    Ints effectType;  // effect kinds (EnumData::BattleFormationEffectType) whose value this level raises
    Ints effectVal;   // paired with effectType: what this level adds to the formation's effectValue
    COLUMNS(id, lv, formationId, goodType, cost, techId, needLv, effectType, effectVal)
};

namespace PermanentDataUtil {

// The levels of a formation, from level 0.
std::span<const BattleFormationFunc* const> GetBattleFormationFuncs(int battleFormationId);

}  // namespace PermanentDataUtil
