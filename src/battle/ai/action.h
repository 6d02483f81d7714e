// An action that a unit could take, and the tiles from which it could.
#pragma once

#include <vector>

#include "core/enum.h"
#include "core/int_vector2.h"

struct TileNode;
class UnitData;

namespace nAI {

struct Action {
    CLASS_ENUM(ActionType, Move, Attack, Skill, Item)
    struct Tile {
        const TileNode* node;
        float score = 0;
    };

    ActionType type = ActionType::Move;
    int skillID = 0, itemID = 0;
    UnitData* actor = nullptr;
    UnitData* target = nullptr;                 // none for a move
    std::optional<IntVector2> teleportGridPos;  // where a skill takes the unit
    std::vector<Tile> tiles;                    // the best first, once they are scored
    float actionScore = 0;                      // points of the action itself, whatever the tile
    float randomScore = 0;

    float score() const { return actionScore + (tiles.empty() ? 0 : tiles[0].score) + randomScore; }
};

}  // namespace nAI
