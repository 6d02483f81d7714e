#pragma once

#include <span>

#include "core/enums/items.h"
#include "core/enums/skills.h"
#include "core/enums/units.h"
#include "core/json.h"
#include "data/table.h"

// A formation: its grid, the cells of the deck's slots and its effects.
struct BattleFormation {
    Text name;  // also identifies the formation in the player's records
    int id;
    int width;  // cells are numbered row by row
    int height;
    int frontLine;   // rows of the grid in the front line
    int middleLine;  // rows in the middle line; what is left is the rear
    int rearLine, front, middle, rear;
    Ints formationIdx;  // the cell of each deck slot
    int goodType;       // EnumData::GoodsType of the formation's price
    int cost;
    Ints effectType;       // up to five effects, EnumData::BattleFormationEffectType
    Ints effectTarget;     // EnumData::BattleFormationTarget of each effect
    Ints effectAttribute;  // EnumData::BattleFormationAttribute of each effect
    Ints effectValue;      // value of each effect at the first level, in hundredths
    COLUMNS(name, id, width, height, frontLine, middleLine, rearLine, front, middle, rear, formationIdx,
            goodType, cost, effectType, effectTarget, effectAttribute, effectValue)
};

// A level of a formation. The rows of one formation stand in the order of its levels, from 0.
struct BattleFormationFunc {
    int id, lv;
    int formationId;  // BattleFormations id
    Ints goodType;    // EnumData::GoodsType with which the next level can be paid
    Ints cost;        // the price in each of goodType
    int techId;       // Teches id that the level needs
    int needLv;       // the level of that research
    Ints effectType;  // EnumData::BattleFormationEffectType that the level raises
    Ints effectVal;   // by how much, for each of effectType
    COLUMNS(id, lv, formationId, goodType, cost, techId, needLv, effectType, effectVal)
};

namespace PermanentDataUtil {

// The levels of a formation, from level 0.
std::span<const BattleFormationFunc* const> GetBattleFormationFuncs(int battleFormationId);
// The goods that it takes to raise a formation from one level to another.
std::vector<std::pair<EnumData::GoodsType, int>> GetBattleFormationCosts(int battleFormationId, int fromLevel,
                                                                         int toLevel);

}  // namespace PermanentDataUtil

namespace Util {

// Texts about an effect of a formation: whom it reaches, what it changes, and the passives that do so.
// Numbers that no table should hold throw.
std::string_view GetBattleFormationTargetString(EnumData::BattleFormationTarget target);
std::string_view GetBattleFormationAttributeString(EnumData::BattleFormationAttribute attribute);
std::vector<EnumData::spAction> GetPassivesForBattleFormationAttribute(
    EnumData::BattleFormationAttribute attribute);

json::object SerializeBattleFormation(const BattleFormation& formation);  // the formation as requests name it

}  // namespace Util
