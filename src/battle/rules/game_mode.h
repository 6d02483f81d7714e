// The running battle's mode, whose rules change damage and healing.
#pragma once

#include "core/battle/scene_data_pipe.h"
#include "data/tables/battle_maps.h"

// In a mode without rules every factor is 0.
inline const GameModeRule& CurrentGameModeRule() {
    static const GameModeRule none{};
    const GameModeRule* const rule = Rows<GameModeRule>()[ToInt(TheBattle().battleMode())];
    return rule ? *rule : none;
}
